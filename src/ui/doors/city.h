// The doors of the home city: panels over its map, and what its buildings open.
#pragma once
#include "tables/lord.h"
#include "ui/door.h"

struct CityVisit {
    int site = -1;             // to look at; none: the player's castle
    Deed deed = {};            // points at the button of its ring menu that a mission needs
    int build = 0, level = 0;  // what he is to build there, of what level to train soldiers
    bool isPointed = true;     // a hand shows the site
    bool clouded = false;      // clouds part over it
};
inline void (*visitCity)(const CityVisit& visit);  // the city that is open already; filled in by its map

namespace cls {

inline ScreenDoor<CityVisit> SceneMain{"SceneMain"};
inline ScreenDoor<> SceneCollege{"SceneCollege"};
inline ScreenDoor<int> SceneCollegeResource{"SceneCollegeResource"};  // the first two digits of its researches
inline PopupDoor<int> LayerSkillInfo{"LayerSkillInfo"}, LayerSkillInfo_backUp{"LayerSkillInfo_backUp"};  // a research
inline ScreenDoor<> SceneCityInfo{"SceneCityInfo"};
inline ScreenDoor<int> SceneCityIncome{"SceneCityIncome"};  // what brings it: building::farm, …
inline ScreenDoor<> SceneCityBuff{"SceneCityBuff"};

// Panels over the city's map, for a site or for a group of sites. They fire GO_BACK when they close.
inline PopupDoor<int, int> NodeBuild{"NodeBuild"};        // and what to offer first, 0: what he has built last
inline PopupDoor<int, Value> NodeUpgrade{"NodeUpgrade"};  // and the way on which he came from panels of its kind
inline PopupDoor<int> NodeUnlockPosition{"NodeUnlockPosition"};
inline PopupDoor<int> NodeDetails{"NodeDetails"}, NodeDetails_backup{"NodeDetails_backup"};
inline PopupDoor<int> NodeSkin{"NodeSkin"};
inline PopupDoor<> SceneCityDefense{"SceneCityDefense"};
inline PopupDoor<> SceneWish{"SceneWish"}, NodeWishDetails{"NodeWishDetails"};
inline PopupDoor<std::string> NodeWishPop{"NodeWishPop"};  // a wish for gold: "food", …

}  // namespace cls
