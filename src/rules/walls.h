// What a wall of a level is good for.
#pragma once
#include "rules/buff.h"

#include <cstdint>

namespace walls {
inline constexpr int BURNS_A_POINT = 18;  // a fire, in seconds
int defence(int level, const Buff& buff);
int standing(int defence, int64_t burnt);  // what a fire of so many seconds has left of it
int traps(int level, const Buff& buff);    // that stand before it
}  // namespace walls
