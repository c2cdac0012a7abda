// What can be won at an event, or has been.
#pragma once
#include "engine/listview.h"
#include "ui/cells/items.h"
#include "ui/colors.h"

struct Prize {
    std::string title;
    Items items;
    int place = 0;          // of the first three: a medal stands in place of the title
    std::string mark = {};  // at the other end of the line
    Color color = COLOR_INK;
};
using Prizes = std::vector<Prize>;

void addPrizes(ListView& list, const Prizes& prizes);  // rows, 544 by 152: the title above the items
void addGoods(ListView& list, const Items& items);     // a row each, with name and count

std::string placesOf(int first, int last = 0);  // Rank 4, Rank 11-20
