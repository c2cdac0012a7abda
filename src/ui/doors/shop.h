// The doors of items, shop and purchases.
#pragma once
#include "tables/costs.h"
#include "ui/door.h"

namespace cls {

inline PopupDoor<> Layer_Black_Store{"Layer_Black_Store"};

inline ScreenDoor<int, Costs, std::function<void()>> SceneResource{"SceneResource"};
inline ScreenDoor<> SceneResourceCollect{"SceneResourceCollect"};
inline ScreenDoor<> SceneVIP{"SceneVIP"};
inline ScreenDoor<> SceneVipIncrease{"SceneVipIncrease"};
inline ScreenDoor<> SceneVipActivate{"SceneVipActivate"};
inline ScreenDoor<int, int> SceneGoods{"SceneGoods"};  // 0 the bag, 1 the shop; page from 0
inline ScreenDoor<int, int, std::function<void()>> SceneShop{"SceneShop"};
inline ScreenDoor<> SceneMonthlyPackage{"SceneMonthlyPackage"};
inline ScreenDoor<> SceneRecharge{"SceneRecharge"};
inline PopupDoor<> SceneEnergy{"SceneEnergy"};
// A package, its choice so far, and what gets the new one; choices count from 1.
inline PopupDoor<int, int, std::function<void(int)>> PopupSelectPackage{"PopupSelectPackage"};
inline PopupDoor<> LayerPackageDetail{"LayerPackageDetail"};  // the subscription
// One package, to buy or only to look at; what follows its purchase.
inline PopupDoor<int, bool, std::function<void()>> LayerPackage{"LayerPackage"};
inline PopupDoor<> LayerPackageNew{"LayerPackageNew"};         // the packages on offer now
inline PopupDoor<int> InitOnedollarShow{"InitOnedollarShow"};  // what a one-dollar pack holds
inline PopupDoor<> LayerEquipmentPackage{"LayerEquipmentPackage"};
inline PopupDoor<> LayerRecharge{"LayerRecharge"};  // rewards for gold that is spent

}  // namespace cls
