// Who marches over the land: the player's troops, and lords of his neighbourhood.
#pragma once
#include "model/world.h"
#include "server/player.h"

namespace server {

// Does what has come to pass since the last time, and pushes it. Tells whether there was anything.
bool advanceMarches(Player& player);
void tellArrivals(const Player& player, Next& next);  // of his troops, and of who comes for him

// At once, with all that they have; or only those on the battle field.
void bringAllHome(Player& player, bool fromField = false);

inline const Part<bool> hasAttacked("truceEnded");  // another lord

constexpr int BASE_MARCHES = 2;  // at a time, without buffs
int mostMarches(const Player& player);
int countMarches(const Player& player);
void keepPace(Player& player);  // of those who gather, when his bonuses have changed
Counts armyAbroad(const Player& player);
Counts wholeArmy(const Player& player);            // in the city, too
int64_t forceReady(const Player& player);          // of those who are trained but not yet called out
void tellNewHome(Player& player, int x, int row);  // to those who are out on the same map

bool isInView(const Player& player, const Value& march);  // on the map that he looks at, or home again
Value incomingMarches(const Player& player);              // as the watchtower reports them
// A neighbour scouts or attacks his city, or his troops who gather or camp.
void sendRaid(Player& player, int type, bool toCity = true);

// Marches leave their marks on the land: a beaten monster stays away for a while, a field has someone on it and less to
// give, and a camp is where nothing was.
void leaveMarks(const Player& player, std::vector<MapObject>& objects);

}  // namespace server
