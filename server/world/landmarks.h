// Statues and winter trees: who visits one finds something there.
#pragma once
#include "server/world/campaign.h"

namespace server {

std::vector<MapObject> landmarksNear(int x, int y, int reach);
inline bool isLandmark(const MapObject& object) {
    return object.type == MapObject::statue || object.type == MapObject::festiveTree;
}
void demandVisit(Player& player, const MapObject& landmark);  // refuses when he has been there too often today
void visit(Player& player, const MapObject& landmark);

}  // namespace server
