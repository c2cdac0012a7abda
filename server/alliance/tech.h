// The technology of alliances, and what their members donate to it.
#pragma once
#include "server/player.h"
#include "server/realm.h"

namespace server {

void beginTechnology(Alliance& alliance);  // of a new one
int64_t levelsOf(const Alliance& alliance);
int64_t firstScore(const Alliance& alliance, std::string_view key);
inline const Part<int64_t, Alliance> scoreOf("score", firstScore);  // points that its officers spend
Value technologyRecord(const Alliance& alliance);                   // with its shop

int64_t givenBy(const Alliance::Member& member);
void restock(Alliance& alliance);  // an officer orders something that its shop lacks

int roomIn(const Alliance& alliance);         // for members
int placesInRally(const Alliance& alliance);  // for armies
void addAllianceBuffs(const Player& player, Buffs& buffs);
Value donationRecord(const Player& player);  // for the login
int64_t earnHonor(Player& player, int64_t points);
void gainHonor(Player& player, std::string_view kind, int64_t count);  // "honor", "alliscore", …

}  // namespace server
