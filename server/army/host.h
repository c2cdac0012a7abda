// Whom lords bring into battle, on a march or behind their walls, and what can be taken from them. Resources are
// counted by the code of the field that gives them.
#pragma once
#include "server/army/battle.h"
#include "server/realm.h"

namespace server {

Value byName(const Counts& resources);  // {"food": 500, …}

int64_t freeBeds(const Player& player);                           // for his wounded; those who find none die
Side hostOf(const Player& player, const Counts& army, int hero);  // that he sends out
Side garrisonOf(const Player& player);
Counts stockOf(const Player& player);
void lose(Player& player, const Battle& battle);  // who fell at his city: soldiers, traps, allies

// A lord whom the server plays has what his castle's level makes likely.
Side hostOf(const Lord& lord, double share);          // that he sends out: so much of his army
Side garrisonOf(const Lord& lord, double share = 1);  // less than all of it after a defeat
Counts stockOf(const Lord& lord, bool isBurnt = false);

// What victors carry home: of each as much as its share of what isn't safe in the storehouse.
Counts plunder(const Counts& stock, const Counts& safe, int64_t load);
Counts safeStock(int storehouse, const Buff& buff = Buffs{});

}  // namespace server
