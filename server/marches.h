// Who marches over the land: the player's troops, and lords of his neighbourhood.
#pragma once
#include "model/world.h"
#include "server/world.h"

namespace server {

// Does what has come to pass since the last time, and pushes it. Tells whether there was anything.
bool advanceMarches(Player& player);

void bringAllHome(Player& player);  // at once, with all that they have

constexpr int BASE_MARCHES = 2;  // at a time, without buffs
int mostMarches(const Player& player);
int countMarches(const Player& player);
Counts armyAbroad(const Player& player);

Value incomingMarches(const Player& player);  // as the watchtower reports them
// A neighbour scouts or attacks his city, or his troops who gather or camp.
void sendRaid(Player& player, int type, bool toCity = true);

// Marches leave their marks on the land: a beaten monster stays away for a while, a field has someone on it and less to
// give, and a camp is where nothing was.
void leaveMarks(const Player& player, std::vector<MapObject>& objects);

}  // namespace server
