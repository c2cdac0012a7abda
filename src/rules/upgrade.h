// What it takes to put up a building and to raise it.
#pragma once
#include "rules/buff.h"
#include "tables/city.h"

namespace upgrade {
Costs costs(int code, int level, int castleLevel, const Buff& buff);  // from that level to the next
int64_t seconds(int code, int level, const Buff& buff);
Costs firstCosts(int code);
int64_t firstSeconds(int code, const Buff& buff);
int64_t freeSeconds(const Buff& buff);  // the last ones of any work on a building cost no gold
}  // namespace upgrade
