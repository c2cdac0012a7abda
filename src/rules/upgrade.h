// What it takes to put up a building and to raise it.
#pragma once
#include "rules/buff.h"
#include "tables/city.h"

namespace upgrade {
// The ages of the kingdom, in their order, by the texts that name them. Each lets castles grow further.
struct Age {
    int name, castle;
};
inline constexpr Age AGES[] = {{137201, 20}, {137202, 25}, {137203, topLevel}};
int ageFor(int castle);  // the first with castles of that level

Costs costs(int code, int level, int castleLevel, const Buff& buff);  // from that level to the next
int64_t seconds(int code, int level, const Buff& buff);
Costs firstCosts(int code);
int64_t firstSeconds(int code, const Buff& buff);
int64_t freeSeconds(const Buff& buff);  // the last ones of any work on a building cost no gold
}  // namespace upgrade
