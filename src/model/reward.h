// Gains as tables and replies write them in one text: "200100,1;gold,50" or "tools,200201,1;res,food,500".
#pragma once
#include "engine/value.h"

struct Reward {
    enum Kind { Item, Amount, Lottery, Military };  // Amount: resources, gold, experience, …
    Kind kind = Item;
    int code = 0;     // of an item
    std::string key;  // "food", "gold", …; of military points their picture
    int64_t num = 0;
    int index = 0;  // its place, as in "tools,200300,2;5"

    int name() const;  // text id; 0 for none
};

std::vector<Reward> readRewards(std::string_view text);
std::vector<Reward> readRewards(const Value& texts);  // a list of such texts

// Adds them to what the player has, after a reply that tells no totals.
void collectRewards(const std::vector<Reward>& rewards);
