// What it takes to raise a building by a level, with the player's bonuses.
#pragma once
#include "tables/city.h"

struct Building;

int costBuff(int code);  // makes the upgrades of that kind of building cheaper, below castle level 19
Costs upgradeCosts(const Building& of);
int64_t upgradeSeconds(const Building& of);
