// Rewards for coming every day and for a growing castle.
#pragma once
#include "server/world.h"

namespace server {

Value benefitsRecord(Player& player);                          // what the login tells; it counts the days, too
bool buyGrowthFund(Player& player, std::string_view product);  // false: that is something else
int highestCastle();                                           // in the present age

}  // namespace server
