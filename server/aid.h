// Troops of his allies in the player's city, and his in theirs.
#pragma once
#include "server/realm.h"
#include "server/world.h"

namespace server {

inline const Part<std::vector<Value>> aidOf("aid");          // each {actionId, uid, name, army, hero, …}
bool sendAidHome(Player& player, int64_t actionId);          // false: no ally's
int64_t roomForAid(const Player& player, const Lord& lord);  // in his embassy, for troops of his allies

}  // namespace server
