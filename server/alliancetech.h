// The technology of alliances, and what their members donate to it.
#pragma once
#include "server/realm.h"
#include "server/world.h"

namespace server {

int roomIn(const Alliance& alliance);  // for members
void addAllianceBuffs(const Player& player, Buffs& buffs);
Value donationRecord(const Player& player);  // for the login
int64_t earnHonor(Player& player, int64_t points);

}  // namespace server
