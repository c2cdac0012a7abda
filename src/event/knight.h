// What the Black Knight's event pays out.
#pragma once
#include "ui/cells/items.h"

Items knightReward(const Value& rewards, const Value& id);  // of monsterRewardItems
std::vector<Value> byId(const Value& entries);
