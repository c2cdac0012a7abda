// What it takes to raise a building from one level to the next, with the player's buffs. The local server counts by the
// same.
#pragma once
#include "tables/city.h"

#include <functional>

namespace upgrade {
using Buff = std::function<double(int code)>;  // the value of a buff, 0 without it

Costs costs(int code, int level, int castleLevel, const Buff& buff);
int64_t seconds(int code, int level, const Buff& buff);
}  // namespace upgrade
