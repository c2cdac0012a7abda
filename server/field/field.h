// The battle field, where lords of several kingdoms meet. The server counts its rows of tiles on from those of the
// kingdom, so that land, marches and battles know one map; what goes to the client bears the row as he knows it.
#pragma once
#include "server/world/land.h"

namespace server {

constexpr int FIELD = 2000, FIELD_WIDTH = 300;  // its first row, its tiles in both directions
constexpr int FIELD_SID = 900;                  // what the client calls it
constexpr bool isOnField(int row) { return row >= FIELD; }
constexpr int shownRow(int row) { return row % FIELD; }
constexpr int mapOf(int row) { return isOnField(row) ? FIELD_SID : 0; }  // "toSid" in what the client reads
bool isPlace(int x, int row);                                            // on either map
int rowOf(const Value& content, std::string_view name);                  // as the client has sent it

bool takesPart(const Player& player);
std::pair<int, int> cityTile(const Player& player, int row);  // on the map to which that row belongs
std::pair<int, int> cityTile(const Lord& lord, int row);
void moveCity(Player& player, int x, int row);
std::pair<int, int> moveByChance(Player& player, int firstRow = 0);  // that of the kingdom, or the field's
std::vector<MapObject> castlesOnField(const Player& player);         // of those who live in this kingdom

}  // namespace server
