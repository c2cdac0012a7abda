// What alliances build on the world map, and the troops that work there.
#pragma once
#include "server/world/campaign.h"

namespace server {

inline const Part<int64_t, Alliance> snowballsOf("guildSnowmanValue");  // for a snowman

Buffs fortressBuffs(const Player& player);  // when he lives near one of his alliance
void addFirstSites(Realm& fresh);           // that have stood for long

// What the server's lords do by themselves
void buildTogether(Player& player, Alliance& alliance);  // what it is ready for, unless the player may do it
void rollSnow(Alliance& alliance);

std::optional<Side> guardsAt(int x, int y);           // of a fortress that still stands; nobody need be there
void loseGuards(int x, int y, const Side& garrison);  // who fell there
void tearDown(Player& player, March& victors);        // until it has fallen
bool isAtSite(const March& march);
// When its work there ends, 0 for never; nothing when there is no more to do. It changes as others come and go.
std::optional<int64_t> workEndOf(const March& march);
void leaveSite(Player& player, March& march, int64_t time);

}  // namespace server
