/*
 * Declares the doors to the march screens; the template arguments are what each is opened with.
 */
#pragma once
#include "ui/cls.h"
namespace cls_march {
inline ScreenDoor<int64_t> SceneRecall{"SceneRecall"};
inline PopupDoor<int64_t> SceneSpeedUp{"SceneSpeedUp"};
inline PopupDoor<std::string, Value, int> PopupTroopInfo{"PopupTroopInfo"};
inline PopupDoor<Value> PopupReinforceInfo{"PopupReinforceInfo"};
}  // namespace cls_march
