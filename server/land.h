// What stands on the world map.
#pragma once
#include "model/world.h"
#include "server/world.h"

namespace server {

uint32_t chance(int x, int y, int question, uint32_t below);  // that a place always has, for each question another one

MapObject cityOf(const Player& player);
std::vector<MapObject> objectsNear(const Player& player, int x, int y, int reach);
std::optional<MapObject> objectAt(const Player& player, int x, int y);  // that begins at this tile
bool cityFits(const Player& player, int x, int y);                      // his may move there

}  // namespace server
