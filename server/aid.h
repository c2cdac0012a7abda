// Troops of his allies in the player's city.
#pragma once
#include "server/world.h"

namespace server {

Value aidOf(const Player& player);                   // a list of {actionId, uid, name, army, hero, …}
bool sendAidHome(Player& player, int64_t actionId);  // false: no ally's

}  // namespace server
