#pragma once
#include "engine/fields.h"

// So much of each: what something costs, or what somebody has.
struct Costs {
    int64_t food = 0, wood = 0, iron = 0, silver = 0, gold = 0, steel = 0, stone = 0, ball = 0;
    FIELDS(food, wood, iron, silver, gold, steel, stone, ball)
};
