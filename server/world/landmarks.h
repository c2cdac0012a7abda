// Statues and winter trees: who visits one finds something there.
#pragma once
#include "server/world/land.h"

namespace server {

std::vector<MapObject> landmarksNear(int x, int y, int reach);
Value visitsLeft(Player& player, int type);  // today, to those of one kind: {remainNum, maxNum}

}  // namespace server
