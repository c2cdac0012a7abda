// The doors of the kingdom.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

struct MapObject;

namespace cls {

inline ScreenDoor<int> SceneAppointSearch{"SceneAppointSearch"};  // a lord for that post of the court
inline ScreenDoor<> SceneSearchAward{"SceneSearchAward"};

inline ScreenDoor<> ScenePalaceRank{"ScenePalaceRank"};
inline PopupDoor<MapObject> LayerPalanceDetail{"LayerPalanceDetail"},
    LayerPalanceSolidDetail{"LayerPalanceSolidDetail"};
inline PopupDoor<MapObject> LayerHonorCitySolidDetail{"LayerHonorCitySolidDetail"};
inline PopupDoor<MapObject, Value> LayerHonorCitynpcInfo{"LayerHonorCitynpcInfo"};  // with those who are there
inline PopupDoor<Value> LayerHnorCityBefore{"LayerHnorCityBefore"};                 // its former lords
inline PopupDoor<int, int> LayerHonorCityReward{"LayerHonorCityReward"};            // its tile
inline PopupDoor<> KindomLayout{"KindomLayout"};                                    // all kingdoms on one map
inline PopupDoor<> LayerOfficialManager{"LayerOfficialManager"}, LayerHonorCityArmy{"LayerHonorCityArmy"};
inline PopupDoor<std::function<void(const std::string& name)>> PopupRenameKingdom{"PopupRenameKingdom"};  // by its king
inline PopupDoor<> LayerHonorCityRole{"LayerHonorCityRole"};

}  // namespace cls
