// The doors of the home city: panels over its map, and what its buildings open.
#pragma once
#include "ui/door.h"

namespace cls {

inline ScreenDoor<bool> SceneMain{"SceneMain"};  // whether a cover burns away
inline ScreenDoor<> SceneCollege{"SceneCollege"};
inline ScreenDoor<int> SceneCollegeResource{"SceneCollegeResource"};  // the first two digits of its researches
inline ScreenDoor<> SceneCityInfo{"SceneCityInfo"};
inline ScreenDoor<int> SceneCityIncome{"SceneCityIncome"};  // what brings it: building::farm, …
inline ScreenDoor<> SceneCityBuff{"SceneCityBuff"};

// Panels over the city's map, for a site or for a group of sites. They fire GO_BACK when they close.
inline PopupDoor<int> NodeBuild{"NodeBuild"};
inline PopupDoor<int> NodeUpgrade{"NodeUpgrade"};
inline PopupDoor<int> NodeUnlockPosition{"NodeUnlockPosition"};
inline PopupDoor<int> NodeDetails{"NodeDetails"}, NodeDetails_backup{"NodeDetails_backup"};
inline PopupDoor<int> NodeSkin{"NodeSkin"};
inline PopupDoor<> SceneCityDefense{"SceneCityDefense"};
inline PopupDoor<> SceneWish{"SceneWish"}, NodeWishDetails{"NodeWishDetails"};
inline PopupDoor<std::string> NodeWishPop{"NodeWishPop"};  // a wish for gold: "food", …

}  // namespace cls
