// What the world's file holds may be no world of this game any more: files suffer, and tables change.
#pragma once
#include "server/player.h"

namespace server {

Value withinBounds(const Value& kept);                          // no number as no game has it
bool canBeEntered(const Value& world);                          // by each of its players
void keepWithinBounds(std::map<std::string, Player>& players);  // of the game, and of its tables

}  // namespace server
