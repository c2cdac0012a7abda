// The pages of the bag and of the item shop. They follow what the player holds.
#pragma once
#include "engine/node.h"
#include "model/goods.h"

#include <functional>

// What he holds: a tap on an item opens what it is and can do. `findMaterials` leads to what composing lacks.
void addBagPage(Node& in, GoodsTab tab, std::function<void()> findMaterials);
void addShopPage(Node& in, GoodsTab tab);  // what gold buys
