// What the buttons of the ring menu do.
#pragma once
#include "model/building.h"

void pressRingButton(int id, const Building& of);

struct Boost {  // what makes a farm, sawmill or mine bring more for a day
    int item = 0;
    int64_t held = 0;
    int gold = 0;  // the price without an item
};
Boost boostOf(const Building& record);  // no item: the building brings nothing

bool isCollectButton(int id);
bool isBoostButton(int id);
