// What lords have in store: how much of it is safe, and what a market sends on its way.
#pragma once
#include "rules/buff.h"
#include "tables/city.h"

namespace stores {
Costs safe(int storehouse, const Buff& buff);  // from robbers, by the storehouse's level

struct Market {
    int64_t load = 0;  // of food; of what is rarer less
    int tax = 0;       // percent that doesn't arrive
};
Market market(int level, const Buff& buff);
}  // namespace stores
