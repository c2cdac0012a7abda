// The monthly cards, a row each: the price of one that the player lacks, today's reward of one that he has. The rows
// follow what he buys and claims by themselves.
//   showMonthlyCards(layout.find<ListView>("list"));
#pragma once
#include "engine/listview.h"

void showMonthlyCards(ListView& in);  // 608 wide
