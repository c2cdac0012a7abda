// Rewards for coming every day and for a growing castle.
#pragma once
#include "server/world.h"

namespace server {

void refreshWishes(Player& player);    // on a new day
Value benefitsRecord(Player& player);  // what the login tells; it counts the days, too
int highestCastle();                   // in the present age

}  // namespace server
