// How many soldiers and traps are made at a time, and how fast.
#pragma once
#include "rules/buff.h"
#include "tables/war.h"

namespace training {
using Tents = std::vector<int>;  // their levels

int places(const Tents& tents, const Buff& buff);  // in one order, of any kind
int most(const ArmsRow& arms, const Tents& tents, const Buff& buff);
double tentSpeed(const Tents& tents);  // 0.05: five percent
int64_t seconds(const ArmsRow& arms, int64_t count, const Tents& tents, const Buff& buff);
}  // namespace training
