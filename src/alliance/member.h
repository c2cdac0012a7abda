// What the player can do with a member of an alliance.
#pragma once
#include "model/alliance.h"

void showMember(const Member& member, bool isAlly);  // or one who asks to join
