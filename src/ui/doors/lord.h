// The doors of the lord, his missions and the settings.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

namespace cls {

inline ScreenDoor<> SceneHead{"SceneHead"};
// What a lord wears, 608 by 216: another's pieces as Lord_Info brings them, or none for the player's own.
inline DoorTo<Node, Value> NodeLordEquip{"NodeLordEquip"};
inline PopupDoor<Value> PopupLordPanel{"PopupLordPanel"};  // what one can do with another lord {uid, name}
inline ScreenDoor<> SceneRank{"SceneRank"};
inline ScreenDoor<int> SceneRankDetail{"SceneRankDetail"};  // a Ranking
inline ScreenDoor<> SceneHonor{"SceneHonor"};
inline ScreenDoor<> SceneBuff{"SceneBuff"};
inline ScreenDoor<> SceneMyInfo{"SceneMyInfo"};
inline ScreenDoor<Value> SceneUserInfo{"SceneUserInfo"};            // of the own alliance: the reply to Lord_Info
inline ScreenDoor<Value> SceneOtherUserInfo{"SceneOtherUserInfo"};  // the reply to Lord_Info
inline ScreenDoor<int> SceneLordSkill{"SceneLordSkill"};            // its tab, from 1
inline ScreenDoor<> SceneSetting{"SceneSetting"};
inline ScreenDoor<> SceneAccount{"SceneAccount"};
inline ScreenDoor<> SceneSwitchAccount{"SceneSwitchAccount"};
inline ScreenDoor<> SceneLanguage{"SceneLanguage"};
inline ScreenDoor<> SceneNotification{"SceneNotification"};
inline ScreenDoor<> SceneOptions{"SceneOptions"};
inline ScreenDoor<> SceneSearch{"SceneSearch"};
inline ScreenDoor<> SceneContactMod{"SceneContactMod"};
inline ScreenDoor<> SceneBecomeMod{"SceneBecomeMod"};
inline ScreenDoor<> SceneModLanguage{"SceneModLanguage"};
inline ScreenDoor<> SceneInvite{"SceneInvite"};
inline PopupDoor<> PopupActivationCode{"PopupActivationCode"};
inline ScreenDoor<int> SceneTask{"SceneTask"};                        // 1 the missions, 2 the daily quests
inline ScreenDoor<Value> LayerNewGuideReward{"LayerNewGuideReward"};  // of a chapter: {"gold": 50, …}
inline PopupDoor<> PopupLevelUp{"PopupLevelUp"};                      // if UserProxy::levelReward isn't empty
inline PopupDoor<> PopupLike{"PopupLike"};
inline PopupDoor<std::function<void()>> PopupRename{"PopupRename"}, PopupChangeHead{"PopupChangeHead"};  // of the lord
inline PopupDoor<std::function<void()>> PopupUpload{"PopupUpload"};  // a picture of his own
inline PopupDoor<> PopupActiveSkill{"PopupActiveSkill"};
inline PopupDoor<Vec2> LayerNewGuideTask{"LayerNewGuideTask"};  // of the chapter; grows out of that point
// A new chapter begins: its number, its name (a text id; 0: that of the number), what follows.
inline PopupDoor<int, int, std::function<void()>> LayerNewGuideChapter{"LayerNewGuideChapter"};
inline PopupDoor<int> TaskDetail{"TaskDetail"};                       // a mission
inline PopupDoor<> PopupTaskReward{"PopupTaskReward"};                // what the recommended mission brings
inline PopupDoor<int> DetailReward{"DetailReward"};                   // a daily quest
inline PopupDoor<int, std::function<void()>> RewardBox{"RewardBox"};  // a chest of the day, what follows its claim
inline PopupDoor<Value> Alert_Daily{"Alert_Daily"};                   // {info, image, kind, num}

}  // namespace cls
