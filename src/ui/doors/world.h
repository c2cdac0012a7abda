// The doors of the world map.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

struct MapObject;

struct WorldVisit {
    int x = -1, y = -1;  // the tile in the middle; without one the player's city
    int type = 0;        // to look for from the city: the nearest MapObject of that type; or one that is at that tile
    int level = 0;       // 0: any
    std::function<void(Scene& world)> opened = {};
    bool leadsBack = false;                  // for a mission: shows the way home once his troops have set out
    bool clouded = false, migrates = false;  // clouds part over it; shows how the city has moved
};

namespace cls {

inline ScreenDoor<WorldVisit> SceneWorld{"SceneWorld"};
inline ScreenDoor<WorldVisit> SceneBattleField{"SceneBattleField"};
inline PopupDoor<> layer_world_search{"layer_world_search"};
inline ScreenDoor<> SceneThumb{"SceneThumb"};
inline ScreenDoor<> SceneLocations{"SceneLocations"};
inline ScreenDoor<int, int> SceneAttack{"SceneAttack"};  // the tile that the troops shall march to
inline ScreenDoor<> SceneExploring{"SceneExploring"};
// A march of the player, by its id
inline ScreenDoor<int64_t> SceneExplore{"SceneExplore"}, SceneRecall{"SceneRecall"};
inline PopupDoor<int64_t> SceneSpeedUp{"SceneSpeedUp"}, TipMarchArmy{"TipMarchArmy"};
inline ScreenDoor<> SceneReinforce{"SceneReinforce"};
inline ScreenDoor<bool> SceneFlag{"SceneFlag"};  // of the kingdom, by its king; else the player's own
inline ScreenDoor<> SceneShoot{"SceneShoot"}, SceneCat{"SceneCat"}, SceneRat{"SceneRat"};  // games that the map hides

// What one can do with what stands on the world map
inline PopupDoor<MapObject> PopupNpc{"PopupNpc"};  // a monster; leads to one that the player can beat, too
inline PopupDoor<MapObject> PopupScout{"PopupScout"}, PopupDeclare{"PopupDeclare"}, PopupExplore{"PopupExplore"};
inline PopupDoor<MapObject, Value> PopupWishing{"PopupWishing"};  // {remainNum, maxNum} of the wishes
inline PopupDoor<MapObject> PopupMyTroopInfo{"PopupMyTroopInfo"}, PopupResourceInfo{"PopupResourceInfo"};
// Troops: whose, counts by arms code, the hero's code or 0
inline PopupDoor<std::string, Value, int> PopupTroopInfo{"PopupTroopInfo"};
inline PopupDoor<Value> PopupReinforceInfo{"PopupReinforceInfo"};                  // a march's massArmy
inline PopupDoor<int> PopupWorldHelp{"PopupWorldHelp"};                            // a topic, from 1
inline PopupDoor<bool> PopupWorldInstruction{"PopupWorldInstruction"};             // sieges, or monsters
inline PopupDoor<int, int> PopupLocation{"PopupLocation"};                         // asks for one to go to
inline PopupDoor<int, int, std::string> PopupShareLocation{"PopupShareLocation"};  // with a comment
using AfterSaving = std::function<void()>;
inline PopupDoor<int, int, std::string, AfterSaving> PopupSaveLocation{"PopupSaveLocation"};  // under a name
// Over the world map: the player looks for a place. It begins at that tile.
inline PopupDoor<int, int, int> PopupMigrate{"PopupMigrate"};      // for his city; the item that moves it, 0: any
inline PopupDoor<int, int, int> PopupBuildMine{"PopupBuildMine"};  // for an alliance's building of that code

}  // namespace cls
