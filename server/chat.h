// What the login tells of chat: the newest lines of both rooms, and whom the player has blocked.
#pragma once
#include "server/world.h"

namespace server {
Value chatRecord(Player& player);
void sayJoinUs(Player& player);  // his alliance looks for members
}  // namespace server
