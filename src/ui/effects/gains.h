// What the player has just got flies to where the home city counts it. It only shows: the state has it already.
#pragma once
#include "engine/geometry.h"

#include <string_view>
#include <vector>

struct Gain {
    std::string_view kind;  // "exp", "food", "wood", "iron", "silver" or "gold"
    int64_t amount = 0;     // 0: left out
};
void showGains(const std::vector<Gain>& gains, Vec2 at);  // side by side about that point of the window

// Some pictures of a resource, from there.
void harvestProducts(std::string_view kind, int count, Vec2 from);
