// What troops carry, and how fast they gather. A field is told by its code on the map, which is that of its resource.
#pragma once
#include "rules/buff.h"
#include "tables/city.h"
#include "tables/war.h"

namespace gathering {
int64_t weightOf(int field);  // of what it gives; that of food is 1
int64_t weightOf(const Costs& costs);
double loadOf(int armsCode, const Buff& buff);  // what one of them carries of food
int64_t loadOf(const ArmsCounts& army, const Buff& buff);

constexpr int MINES_OPEN_AT = 10;                // the castle's level
double usualHourly(int field, int castleLevel);  // without bonuses; 0 as long as nobody mines there
double hourly(int field, int castleLevel, const Buff& buff);
}  // namespace gathering
