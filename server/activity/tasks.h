// What events and new lords are asked to do, and how far the player is.
#pragma once
#include "server/activity/activities.h"

namespace server {

Value taskSteps(Player& player, const Event& event);  // by task: -1 to claim, -2 claimed
int readyTasks(Player& player);                       // of all events

bool tellTasks(Player& player);  // pushes what has changed since the last time

Value openingTasks(Player& player);  // steps by code; empty when their time is over
Value sevenDays(Player& player);     // what the login tells of the first week

// Counts by "200001", "gold", "500002|2" for equipment of quality 2, "70101" for a hero. Gives what the reply tells
// beside them.
Value payReward(Player& player, const Value& reward);

}  // namespace server
