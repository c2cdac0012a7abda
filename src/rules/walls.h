// What a wall of a level is good for.
#pragma once
#include "rules/buff.h"

namespace walls {
int defence(int level, const Buff& buff);
int traps(int level, const Buff& buff);  // that stand before it
}  // namespace walls
