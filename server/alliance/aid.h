// Troops of his allies in the player's city.
#pragma once
#include "server/player.h"
#include "server/realm.h"

namespace server {

std::vector<Value> firstAid(const Player& player, std::string_view);
inline const Part<std::vector<Value>> aidOf("aid", firstAid);  // each {actionId, uid, name, army, hero, …}
bool sendAidHome(Player& player, int64_t actionId);            // false: no ally's
bool canTakeIn(const Player& player, const Lord& lord, int64_t soldiers);  // the player's, into that lord's embassy

}  // namespace server
