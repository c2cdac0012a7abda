// The doors of boxes that many features open.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

struct Lack {                           // of what something costs
    std::map<int, int64_t> resources;   // by code, as in tempResource
    int info = 0, title = 0;            // text ids, as 102312 and 4000188
    std::map<int, int64_t> items = {};  // these aren't listed, but paid, too
};

struct ItemOffer {
    std::string title, button;  // the usual ones, if empty
    std::string info;           // what it is for, where there is no item
    bool isSale = false;
    FIELDS(title, button, info, isSale)
};

namespace cls {

// An item, how many at most, what gets the reply, the amount to cover.
inline PopupDoor<int, int, std::function<void(const Value&)>, int64_t> GoodsUseItem{"GoodsUseItem"};
inline PopupDoor<int, int, std::function<void(int64_t)>> GoodsBuyItem{"GoodsBuyItem"};  // an item, how many at most
inline PopupDoor<int, std::function<void(int64_t)>> PopupBuyItem{"PopupBuyItem"};       // an item, for all his gold
// As GoodsUseItem, in the opener's words, or to buy it. Without an item it only asks how many, which comes as "useNum".
inline PopupDoor<int, int, std::function<void(const Value&)>, int64_t, ItemOffer> PopupUseItem{"PopupUseItem"};
inline PopupDoor<int> LayerGoodItem{"LayerGoodItem"};         // what an item is
inline PopupDoor<int, int> LayerEquipItem{"LayerEquipItem"};  // the same of a piece of equipment, and its quality
inline PopupDoor<> PopupCloud{"PopupCloud"};
// Finish the running job of a building for gold or with items; then what follows each success.
inline PopupDoor<int64_t, std::function<void()>> PopupSpeedUp{"PopupSpeedUp"}, PopupSpeedUpGoods{"PopupSpeedUpGoods"};
inline PopupDoor<Lack, std::function<void()>> PopupLackResource{"PopupLackResource"};  // and what buys it
// A title, rewards as itemsOf takes them, what follows the button.
inline PopupDoor<std::string, Value, std::function<void()>> RewardPop{"RewardPop"};
// Counts by item, text ids of explanation and title (0: "You receive", "Confirm"), what follows the button.
inline PopupDoor<Value, int, int, std::function<void()>> PopupRewardGoods{"PopupRewardGoods"};

inline PopupDoor<int, int64_t, std::function<void()>> PopupGetItem{"PopupGetItem"};  // an item, how many, what gets it

}  // namespace cls
