// The wounded: how many find a bed, and what it takes to heal them.
#pragma once
#include "rules/buff.h"
#include "tables/city.h"
#include "tables/war.h"

namespace healing {
int64_t beds(const std::vector<int>& hospitals, const Buff& buff);  // by their levels
int usualBeds(const std::vector<int>& hospitals);                   // without bonuses
Costs costs(const ArmsCounts& wounded, const Buff& buff);
int64_t seconds(const ArmsCounts& wounded, const Buff& buff);
}  // namespace healing
