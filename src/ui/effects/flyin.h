// Rewards that fly in from the middle of the screen, for who has just got something. They only show: the state has it
// already. `gifts` are counts by the code of the item, as replies bring them.
#pragma once
#include "engine/node.h"
#include "engine/value.h"

#include <functional>
#include <vector>

// One at a time: while one flies, the next is left out unless forced.
void collectGoodsAnimal(const Value& gifts, bool force = false);
void collectGoodsAnimalNum(const Value& gifts, bool force = false);  // with the counts
void playGetGoodsAnim(const std::vector<int>& codes);                // in any case

struct EquipGift {
    int code = 0, quality = 0;
};
void collectEquipsAnimalNum(const std::vector<EquipGift>& equips, bool force = false);

// Over a veil that takes all touches; without `over` on the running scene.
void collectGoods(const std::vector<int>& codes, std::function<void()> landed = {}, Node* over = nullptr);
void collectAllGoods(const Value& rewards);  // also "food", "gold", "allihonor", …
void collectItems(const std::vector<struct Item>& items);

// A strip that climbs.
void collectGoods2(const Value& gifts, Node* over = nullptr);
void collectGoods3(const std::vector<int>& codes, Node* over = nullptr);

void palacePushAnimal(const Value& push);  // news of the palace, from the top
