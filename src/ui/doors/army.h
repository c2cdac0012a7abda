// The doors of troops, their training and their marches.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

struct MarchSetup {
    bool toWorld = false;      // when it has set out
    int64_t room = 0;          // soldiers that it may have at most; 0: as many as the player can send
    bool isTimeArray = false;  // a trial of the formation
    std::function<void(const Value& result)> sent = {};
};

namespace cls {

inline ScreenDoor<std::function<void()>> SceneHospital{"SceneHospital"};  // begun
inline PopupDoor<std::function<void()>> SceneHeal{"SceneHeal"};           // the treatment has begun
inline ScreenDoor<> SceneTroopDetails{"SceneTroopDetails"};
inline ScreenDoor<> SceneTroopDetailsNew{"SceneTroopDetailsNew"}, SceneTroopDetails_pp{"SceneTroopDetails_pp"};
inline ScreenDoor<int> SceneTroopMarshalling{"SceneTroopMarshalling"};  // a formation, from 1
inline ScreenDoor<Value, MarchSetup> SceneTroopMarch{"SceneTroopMarch"}, SceneMarch{"SceneMarch"};
// The request that orders troops or traps, and what gets its reply.
inline PopupDoor<int, std::string, std::function<void(const Value&)>, int> NodeTrain{
    "NodeTrain"};  // for soldiers of that level, 0: the best
inline ScreenDoor<> SceneMarchSize{"SceneMarchSize"};
inline ScreenDoor<> SceneMilitaryInfo{"SceneMilitaryInfo"};
inline PopupDoor<int> PopupOverMarch{"PopupOverMarch"};  // how many marches are possible
inline PopupDoor<std::function<void(const std::string&)>, std::string> PopupChangeArmyMarName{"PopupChangeArmyMarName"};
inline PopupDoor<int> PopupHealDismiss{"PopupHealDismiss"};  // wounded of that arms code
// An arms code, those to page through; whether it is opened by the training panel, which then stays open.
inline PopupDoor<int, std::vector<int>, bool> PopupAlert_ArmyInfo{"PopupAlert_ArmyInfo"};
inline PopupDoor<int> PopupAlert_ArmyFired{"PopupAlert_ArmyFired"};
inline PopupDoor<int, bool> PopupAlert_ArmyUpgrade{"PopupAlert_ArmyUpgrade"};

}  // namespace cls
