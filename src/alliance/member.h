// What the player can do with a member of an alliance.
#pragma once
#include "model/alliance.h"

// Or with one who asks to join. `changed`: his place among the members is another one now.
void showMember(const Member& member, bool isAlly, std::function<void()> changed);
