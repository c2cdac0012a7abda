// What the login tells of chat: the newest lines of both rooms, and whom the player has blocked.
#pragma once
#include "server/player.h"

namespace server {
struct Lord;

Value chatRecord(Player& player);
void sayJoinUs(Player& player);  // his alliance looks for members
void writeLetter(Player& to, const Lord& from, std::string_view words);
}  // namespace server
