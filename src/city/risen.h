// What a building has just brought its lord stands over its roof, and then flies to the header.
#pragma once
#include "city/city.h"

struct Brought {
    int64_t exp = 0, power = 0;
};
// Of a reply that tells the totals, and of what there was before it.
Brought broughtBy(const Value& exp, int64_t expBefore, const Value& power, int64_t powerBefore);

void showBrought(City& city, int site, const Brought& brought);
void celebrateLevel(City& city, int site, const Brought& brought);  // it has been built, or has risen to its level
void sendPower(City& city, int site);                               // sparks alone
bool isRiseShown();                                                 // what a building has brought still stands over it
