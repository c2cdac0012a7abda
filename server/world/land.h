// What stands on the world map.
#pragma once
#include "model/world.h"
#include "server/player.h"
#include "server/realm.h"

namespace server {

uint32_t chance(int x, int y, int question, uint32_t below);  // that a place always has, for each question another one

constexpr int HOME_X = 384, HOME_Y = 400;  // where lords begin

MapObject cityOf(const Player& player);
MapObject castleOf(const Lord& lord);
Value told(const MapObject& object);  // as pushes bring it
std::vector<MapObject> objectsNear(const Player& player, int x, int y, int reach);
std::optional<MapObject> objectAt(const Player& player, int x, int y);  // that begins at this tile
std::vector<MapObject> worldBosses();                                   // while their event runs
// What stands on the map by the rule of an area: static const Standing landmarks(landmarksNear);
// The small gives way to the large.
class Standing {
public:
    using Near = std::vector<MapObject> (*)(int x, int y, int reach);
    explicit Standing(Near near);
};
bool cityFits(const Player& player, int x, int y);    // his may move there
bool cityIsSeen(const Player& player, int x, int y);  // and no other one hides it
std::pair<int, int> castleRoomNear(int x, int y);     // land on which a castle can stand
std::optional<std::pair<int, int>> nearestPlace(int x, int y, const std::function<bool(int x, int y)>& fits);
std::vector<Lord> strangersNear(const Player& player, int x, int y, int reach);  // whom the realm doesn't know yet
std::optional<Lord> lordByPlace(std::string_view uid);  // of the many whose names follow from their place
std::vector<Lord> lordsByPlace(const std::function<bool(const std::string& name)>& fits);
bool isRaiders(const Lord& lord);
bool haveRaidersHoarded();  // while their event runs
bool overlap(const MapObject& a, const MapObject& b);

std::vector<Value> firstMarks(const Player& player, std::string_view key);
inline const Part<std::vector<Value>> marksOf("collectionCoordinates", firstMarks);  // the places that he has marked
Value markRecord(const Player& player);                                              // as the client reads them

}  // namespace server
