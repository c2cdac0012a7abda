// What the player's buffs add to the making of soldiers and traps. The local server counts by the same.
#pragma once
#include "tables/war.h"

#include <functional>

namespace training {
using Buff = std::function<double(int code)>;  // the value of a buff, 0 without it

int batch(const ArmsRow& arms, const Buff& buff);     // so many more at a time
double speed(const ArmsRow& arms, const Buff& buff);  // 0.05: five percent faster
}  // namespace training
