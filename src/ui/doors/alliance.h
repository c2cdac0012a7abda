// The doors of alliances.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

struct MapObject;

namespace cls {

inline PopupDoor<bool> layeruniontreasure{"layeruniontreasure"};      // on its help tab
inline DoorTo<Node, int64_t> NodeJoinUnionMain{"NodeJoinUnionMain"};  // the mail that invites into an alliance

inline ScreenDoor<> SceneUnion{"SceneUnion"};
inline ScreenDoor<> SceneJoinUnion{"SceneJoinUnion"};
inline ScreenDoor<> SceneOtherUnion{"SceneOtherUnion"};
inline PopupDoor<> CreateUnion{"CreateUnion"}, UnionFlag{"UnionFlag"};
// Whether a march from there leads to the world; shows the Black Knights first.
inline ScreenDoor<bool, bool> SceneUnionWar{"SceneUnionWar"};
inline ScreenDoor<> SceneUnionEvent{"SceneUnionEvent"};
inline ScreenDoor<> SceneUnionTech{"SceneUnionTech"};
// Of the other edition
inline ScreenDoor<> SceneUnion_pp{"SceneUnion_pp"}, SceneUnionManager_pp{"SceneUnionManager_pp"};
inline PopupDoor<> MemberLeader{"MemberLeader"}, MemberLeader2{"MemberLeader2"}, MemberOther{"MemberOther"},
    MemberOwn{"MemberOwn"};
inline ScreenDoor<> SceneUnionManor{"SceneUnionManor"}, SceneUnionMessage{"SceneUnionMessage"};
// The members of the alliance with that record, or of his own; the first is the other edition's page.
inline ScreenDoor<Value> SceneUnionMember{"SceneUnionMember"}, SceneUnionMemberNew{"SceneUnionMemberNew"};
inline ScreenDoor<> ScenePermission{"ScenePermission"};
inline ScreenDoor<> SceneUnionShop{"SceneUnionShop"};
inline ScreenDoor<> SceneUnionHelp{"SceneUnionHelp"};
inline ScreenDoor<> SceneUnionBox{"SceneUnionBox"};
inline ScreenDoor<> SceneUnionTreasury{"SceneUnionTreasury"};
inline ScreenDoor<> SceneUnionManager{"SceneUnionManager"};
inline ScreenDoor<Value> SceneUnionInfo{"SceneUnionInfo"};  // the alliance's record; "isAbroad": of another kingdom
inline ScreenDoor<> SceneMyUnionInfo{"SceneMyUnionInfo"};
inline ScreenDoor<> SceneInviteEntry{"SceneInviteEntry"};
inline ScreenDoor<Value> SceneUnionWarRecord{"SceneUnionWarRecord"};  // the battles
inline ScreenDoor<> SceneDonationList{"SceneDonationList"};
inline ScreenDoor<> SceneInfoChange{"SceneInfoChange"};
inline ScreenDoor<> SceneInfoChange2{"SceneInfoChange2"};
inline ScreenDoor<> SceneChangeLanguage{"SceneChangeLanguage"};
inline ScreenDoor<> SceneChangeLanguage2{"SceneChangeLanguage2"};
inline ScreenDoor<> SceneChangeTitle{"SceneChangeTitle"};
inline ScreenDoor<> SceneRemoveShield{"SceneRemoveShield"};
inline ScreenDoor<std::string, bool> SceneResHelp{"SceneResHelp"};
inline ScreenDoor<int64_t> SceneAllianceMessage{"SceneAllianceMessage"};  // whose board: an alliance's id
inline PopupDoor<int, int> LayerUnionHonorCity{"LayerUnionHonorCity"};    // the tile of one; 0, 0 for any of its own
inline PopupDoor<Value> PopupUnionTreasury{"PopupUnionTreasury"};         // a chest of the treasury
// When a dig ends; what pays the price given to end it at once
inline PopupDoor<int64_t, std::function<void(int64_t)>> LayerTreasureSpeedup{"LayerTreasureSpeedup"};
inline ScreenDoor<int64_t, bool> SceneUnionMass{"SceneUnionMass"};  // a rally; a march from there leads to the world
inline PopupDoor<MapObject, bool> SoldierAid{"SoldierAid"};  // sends troops to a member's city; goes to the world then
// Where to build, 0, 0 for near the own castle; 1 fortresses, 2 fields, 3 the snowman
inline ScreenDoor<int, int, int> SceneTerritory{"SceneTerritory"};
inline PopupDoor<int> PopupFortressCondition{"PopupFortressCondition"};  // fortress 1 to 5, or the snowman's code
inline PopupDoor<> DonationSnowball{"DonationSnowball"};
// An alliance's building, and what the server tells of it
inline PopupDoor<MapObject, Value, bool> SceneTerritoryInfo{"SceneTerritoryInfo"};  // of another alliance
inline PopupDoor<MapObject, Value> SceneTerritoryFunction{"SceneTerritoryFunction"}, SceneMineInfo{"SceneMineInfo"};
inline PopupDoor<Value> PopupTerritoryBuildInfo{"PopupTerritoryBuildInfo"};
inline PopupDoor<MapObject> SnowmanEarning{"SnowmanEarning"};
inline PopupDoor<> TipJoinUnion{"TipJoinUnion"};  // alliances to join

}  // namespace cls
