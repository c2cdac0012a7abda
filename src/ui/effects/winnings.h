// What the player has just won bursts from where he has tapped, can be read on a band, and flies to where it is kept.
//   showWinnings(itemsOf(reply["addGoods"]));
// It only shows: the state has it already. What opens meanwhile isn't covered: the prizes fly home at once.
#pragma once
#include "ui/cells/items.h"

#include <optional>

struct Flight {
    std::optional<Vec2> from = {};      // in the window; without it the last tap
    std::function<void()> landed = {};  // the player can't tap anything before
};
void showWinnings(Items items, Flight flight = {});

// As submit, for what brings something: what the reply tells of it under that key is in the bag then, and is shown.
//   submitFor("reward", {.message = "CS_GET_DAY_REWARD"});
void submitFor(std::string_view gains, Order order);
bool areWinningsShown();

// Some pictures of a resource, from that point of the window to its counter.
void harvestProducts(std::string_view kind, int count, Vec2 from);
