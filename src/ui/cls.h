// Every screen that others open, with the types of its arguments.
#pragma once
#include "ui/door.h"

namespace cls {

// Base and city
inline ScreenDoor<> SceneMain{"SceneMain"};
inline ScreenDoor<> SceneHospital{"SceneHospital"};
inline ScreenDoor<> SceneCollege{"SceneCollege"};
inline ScreenDoor<> SceneWish{"SceneWish"};
inline ScreenDoor<> SceneCityInfo{"SceneCityInfo"};
inline ScreenDoor<> SceneCityIncome{"SceneCityIncome"};
inline ScreenDoor<> SceneCityDefense{"SceneCityDefense"};
inline ScreenDoor<> SceneCityBuff{"SceneCityBuff"};
inline ScreenDoor<> SceneHeal{"SceneHeal"};
inline ScreenDoor<> SceneTroopDetails{"SceneTroopDetails"};
inline ScreenDoor<> SceneTroopDetailsNew{"SceneTroopDetailsNew"};
inline ScreenDoor<> SceneTroopMarshalling{"SceneTroopMarshalling"};
inline ScreenDoor<> SceneTroopMarch{"SceneTroopMarch"};

// World and marches
inline ScreenDoor<bool> SceneWorld{"SceneWorld"};  // whether the castle has to move
inline ScreenDoor<> SceneBattleField{"SceneBattleField"};
inline ScreenDoor<> SceneThumb{"SceneThumb"};
inline ScreenDoor<> SceneLocations{"SceneLocations"};
inline ScreenDoor<> SceneMarch{"SceneMarch"};
inline ScreenDoor<> SceneAttack{"SceneAttack"};
inline ScreenDoor<> SceneExploring{"SceneExploring"};
inline ScreenDoor<> SceneExplore{"SceneExplore"};
inline ScreenDoor<> SceneTransit{"SceneTransit"};
inline ScreenDoor<> SceneRecall{"SceneRecall"};
inline ScreenDoor<> SceneSpeedUp{"SceneSpeedUp"};
inline ScreenDoor<> SceneMarchSize{"SceneMarchSize"};
inline ScreenDoor<> SceneMilitaryInfo{"SceneMilitaryInfo"};
inline ScreenDoor<> SceneMilitaryDetail{"SceneMilitaryDetail"};
inline ScreenDoor<> SceneReinforce{"SceneReinforce"};
inline ScreenDoor<> SceneAppointSearch{"SceneAppointSearch"};
inline ScreenDoor<> SceneSearchAward{"SceneSearchAward"};
inline ScreenDoor<> SceneFlag{"SceneFlag"};

// Items, shop and purchases
inline ScreenDoor<> SceneResource{"SceneResource"};
inline ScreenDoor<> SceneResourceCollect{"SceneResourceCollect"};
inline ScreenDoor<> SceneVIP{"SceneVIP"};
inline ScreenDoor<> SceneVipIncrease{"SceneVipIncrease"};
inline ScreenDoor<> SceneVipActivate{"SceneVipActivate"};
inline ScreenDoor<> SceneGoods{"SceneGoods"};
inline ScreenDoor<> SceneShop{"SceneShop"};
inline ScreenDoor<> SceneMonthlyPackage{"SceneMonthlyPackage"};
inline ScreenDoor<> SceneRecharge{"SceneRecharge"};
inline ScreenDoor<> SceneEnergy{"SceneEnergy"};

// Lord, settings and tasks
inline ScreenDoor<> SceneHead{"SceneHead"};
inline ScreenDoor<> SceneRank{"SceneRank"};
inline ScreenDoor<> SceneRankDetail{"SceneRankDetail"};
inline ScreenDoor<> SceneHonor{"SceneHonor"};
inline ScreenDoor<> SceneMyInfo{"SceneMyInfo"};
inline ScreenDoor<> SceneUserInfo{"SceneUserInfo"};
inline ScreenDoor<> SceneLordSkill{"SceneLordSkill"};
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
inline ScreenDoor<> SceneTask{"SceneTask"};

// Events
inline ScreenDoor<> SceneFanActivities{"SceneFanActivities"};
inline ScreenDoor<> SceneTimeArray{"SceneTimeArray"};
inline ScreenDoor<> SceneMilitaryRank{"SceneMilitaryRank"};
inline ScreenDoor<> SceneTimeArrayDetail{"SceneTimeArrayDetail"};
inline ScreenDoor<> SceneActivityCenter{"SceneActivityCenter"};
inline ScreenDoor<> SceneWelfareCenter{"SceneWelfareCenter"};

// Alliance
inline ScreenDoor<> SceneUnion{"SceneUnion"};
inline ScreenDoor<> SceneJoinUnion{"SceneJoinUnion"};
inline ScreenDoor<> SceneOtherUnion{"SceneOtherUnion"};
inline ScreenDoor<> SceneUnionWar{"SceneUnionWar"};
inline ScreenDoor<> SceneUnionEvent{"SceneUnionEvent"};
inline ScreenDoor<> SceneUnionTech{"SceneUnionTech"};
inline ScreenDoor<> SceneUnionMember{"SceneUnionMember"};
inline ScreenDoor<> SceneUnionMemberNew{"SceneUnionMemberNew"};
inline ScreenDoor<> SceneUnionShop{"SceneUnionShop"};
inline ScreenDoor<> SceneUnionHelp{"SceneUnionHelp"};
inline ScreenDoor<> SceneUnionBox{"SceneUnionBox"};
inline ScreenDoor<> SceneUnionTreasury{"SceneUnionTreasury"};
inline ScreenDoor<> SceneUnionManager{"SceneUnionManager"};
inline ScreenDoor<> SceneUnionInfo{"SceneUnionInfo"};
inline ScreenDoor<> SceneMyUnionInfo{"SceneMyUnionInfo"};
inline ScreenDoor<> SceneInviteEntry{"SceneInviteEntry"};
inline ScreenDoor<> SceneUnionWarRecord{"SceneUnionWarRecord"};
inline ScreenDoor<> SceneDonationList{"SceneDonationList"};
inline ScreenDoor<> SceneInfoChange{"SceneInfoChange"};
inline ScreenDoor<> SceneInfoChange2{"SceneInfoChange2"};
inline ScreenDoor<> SceneChangeLanguage{"SceneChangeLanguage"};
inline ScreenDoor<> SceneChangeLanguage2{"SceneChangeLanguage2"};
inline ScreenDoor<> SceneChangeTitle{"SceneChangeTitle"};
inline ScreenDoor<> SceneRemoveShield{"SceneRemoveShield"};
inline ScreenDoor<> SceneResHelp{"SceneResHelp"};
inline ScreenDoor<> SceneUnionMass{"SceneUnionMass"};
inline ScreenDoor<> SceneAllianceMessage{"SceneAllianceMessage"};
inline ScreenDoor<> SceneTerritory{"SceneTerritory"};
inline ScreenDoor<> SceneTerritoryInfo{"SceneTerritoryInfo"};
inline ScreenDoor<> SceneMineInfo{"SceneMineInfo"};

// Mail and reports
inline ScreenDoor<> MainEmail{"MainEmail"};
inline ScreenDoor<> SceneEmail{"SceneEmail"};
inline ScreenDoor<> SceneEmailNew{"SceneEmailNew"};
inline ScreenDoor<> SceneChildEmail{"SceneChildEmail"};
inline ScreenDoor<> SceneAJiaShaNew{"SceneAJiaShaNew"};
inline ScreenDoor<> SceneNotice{"SceneNotice"};
inline ScreenDoor<> SceneNoticeUpdate{"SceneNoticeUpdate"};
inline ScreenDoor<> SceneLoginReward{"SceneLoginReward"};
inline ScreenDoor<> SceneAJiaSha{"SceneAJiaSha"};
inline ScreenDoor<> SceneSystem{"SceneSystem"};
inline ScreenDoor<> SceneWarTip{"SceneWarTip"};
inline ScreenDoor<> SceneBattleSpy{"SceneBattleSpy"};
inline ScreenDoor<> SceneBattleSpy2{"SceneBattleSpy2"};
inline ScreenDoor<> SceneBattleSpy3{"SceneBattleSpy3"};
inline ScreenDoor<> SceneBattleSpy4{"SceneBattleSpy4"};
inline ScreenDoor<> SceneBattleReport{"SceneBattleReport"};
inline ScreenDoor<> SceneBattleReport2{"SceneBattleReport2"};
inline ScreenDoor<> SceneOccupyReport{"SceneOccupyReport"};
inline ScreenDoor<> SceneResColReport{"SceneResColReport"};
inline ScreenDoor<> SceneInvitation{"SceneInvitation"};
inline ScreenDoor<> SceneOutUnion{"SceneOutUnion"};
inline ScreenDoor<> SceneMonsterReport{"SceneMonsterReport"};
inline ScreenDoor<> SceneExploreReport{"SceneExploreReport"};

// Chat
inline ScreenDoor<> SceneChat{"SceneChat"};
inline ScreenDoor<> SceneChatPrivate{"SceneChatPrivate"};
inline ScreenDoor<> SceneChatRoom{"SceneChatRoom"};
inline ScreenDoor<> SceneChatRoomKingdom{"SceneChatRoomKingdom"};
inline ScreenDoor<> SceneChatRoomAlliance{"SceneChatRoomAlliance"};
inline ScreenDoor<> SceneChatAlliance{"SceneChatAlliance"};
inline ScreenDoor<> SceneBlock{"SceneBlock"};

// Heroes
inline ScreenDoor<> ScenePub{"ScenePub"};
inline ScreenDoor<> SceneHeroes{"SceneHeroes"};
inline ScreenDoor<> SceneNewHeroes{"SceneNewHeroes"};
inline ScreenDoor<> SceneNewHeroesShow{"SceneNewHeroesShow"};
inline ScreenDoor<> SceneNewHeroesShowWill{"SceneNewHeroesShowWill"};
inline ScreenDoor<> SceneNewPub{"SceneNewPub"};
inline ScreenDoor<> SceneHeroesWork{"SceneHeroesWork"};
inline ScreenDoor<> SceneLuckyRoll{"SceneLuckyRoll"};

// Start-up
inline ScreenDoor<> SceneLoading{"SceneLoading"};
inline PopupDoor<std::function<void()>> LyaerGdpr{"LyaerGdpr"};                         // what follows consent
inline PopupDoor<std::string, std::function<void()>> LayerLoginFail{"LayerLoginFail"};  // what it says, the retry
inline PopupDoor<> PopupUpdate{"PopupUpdate"};

// Popups that several features open
// An item, how many at most, what gets the reply, the amount to cover.
inline PopupDoor<int, int, std::function<void(const Value&)>, int64_t> GoodsUseItem{"GoodsUseItem"};

// Popups
inline PopupDoor<> Layer_Settlement{"Layer_Settlement"};

}  // namespace cls
