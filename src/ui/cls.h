// Every screen that others open, with the types of its arguments.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

struct Claim;
struct EquipSetEffect;
struct Mail;
struct MapObject;

struct WorldVisit {
    int x = -1, y = -1;  // the tile in the middle; without one the player's city
    int type = 0;        // to look for from the city: the nearest MapObject of that type; or one that is at that tile
    int level = 0;       // 0: any
    std::function<void(Scene& world)> opened = {};
    bool burns = false, migrates = false;  // shows how the cover burns away, how the city has moved
};

struct MarchSetup {
    bool toWorld = false;      // when it has set out
    int64_t room = 0;          // soldiers that it may have at most; 0: as many as the player can send
    bool isTimeArray = false;  // a trial of the formation
    std::function<void(const Value& result)> sent = {};
};

struct BuffSources {  // of one line of a battle report
    std::vector<int> buffs;
    double own = 0, enemy = 0;     // in all: 0.2 is 20 percent
    Value ownDetail, enemyDetail;  // by source, a text: values by buff
};

struct Lack {                           // of what something costs
    std::map<int, int64_t> resources;   // by code, as in tempResource
    int info = 0, title = 0;            // text ids, as 102312 and 4000188
    std::map<int, int64_t> items = {};  // these aren't listed, but paid, too
};

namespace cls {

// Base and city
inline ScreenDoor<bool> SceneMain{"SceneMain"};  // whether a cover burns away
inline ScreenDoor<std::function<void()>, std::function<void()>> SceneHospital{"SceneHospital"};  // begun, done at once
inline ScreenDoor<> SceneCollege{"SceneCollege"};
inline ScreenDoor<int> SceneCollegeResource{"SceneCollegeResource"};  // the first two digits of its researches
inline ScreenDoor<> SceneCityInfo{"SceneCityInfo"};
inline ScreenDoor<int> SceneCityIncome{"SceneCityIncome"};  // what brings it: building::farm, …
inline ScreenDoor<> SceneCityBuff{"SceneCityBuff"};
inline PopupDoor<std::function<void()>> SceneHeal{"SceneHeal"};  // the treatment has begun
inline ScreenDoor<> SceneTroopDetails{"SceneTroopDetails"};
inline ScreenDoor<> SceneTroopDetailsNew{"SceneTroopDetailsNew"}, SceneTroopDetails_pp{"SceneTroopDetails_pp"};
inline ScreenDoor<int> SceneTroopMarshalling{"SceneTroopMarshalling"};  // a formation, from 1
inline ScreenDoor<Value, MarchSetup> SceneTroopMarch{"SceneTroopMarch"}, SceneMarch{"SceneMarch"};

// Panels over the city's map, for a site or for a group of sites. They fire GO_BACK when they close.
inline PopupDoor<int> NodeBuild{"NodeBuild"};
inline PopupDoor<int> NodeUpgrade{"NodeUpgrade"};
inline PopupDoor<int> NodeUnlockPosition{"NodeUnlockPosition"};
inline PopupDoor<int> NodeDetails{"NodeDetails"}, NodeDetails_backup{"NodeDetails_backup"};
inline PopupDoor<int> NodeSkin{"NodeSkin"};
inline PopupDoor<> SceneCityDefense{"SceneCityDefense"};
inline PopupDoor<> SceneWish{"SceneWish"}, NodeWishDetails{"NodeWishDetails"};
inline PopupDoor<std::string> NodeWishPop{"NodeWishPop"};  // a wish for gold: "food", …
// The request that orders troops or traps, and what gets its reply.
inline PopupDoor<int, std::string, std::function<void(const Value&)>> NodeTrain{"NodeTrain"};

// What other buildings of the city open
inline PopupDoor<> Layer_Black_Store{"Layer_Black_Store"};
inline PopupDoor<> Layer_Workshop{"Layer_Workshop"};
inline PopupDoor<> LayerSlotmachine{"LayerSlotmachine"};
inline PopupDoor<bool> layeruniontreasure{"layeruniontreasure"};      // on its help tab
inline PopupDoor<Value, bool> LayerLuckyRecord{"LayerLuckyRecord"};   // the cards of a game; those of another lord
inline DoorTo<Node, int64_t> NodeJoinUnionMain{"NodeJoinUnionMain"};  // the mail that invites into an alliance

// The lord's equipment. Pieces and crystals that he has go by their ids, others by their codes.
inline PopupDoor<> Layer_Equipment_Box{"Layer_Equipment_Box"};
inline PopupDoor<> Layer_Equipment_Select{"Layer_Equipment_Select"};
// 1 the sets, 2 to 7 the pieces of a part; the level of the sets to mark
inline PopupDoor<int, int> Layer_Equipment_Part{"Layer_Equipment_Part"};
inline PopupDoor<int> LayerEquipmentSet{"LayerEquipmentSet"};
inline PopupDoor<int> Layer_Equipment_Forge{"Layer_Equipment_Forge"};
inline PopupDoor<> Layer_Equipment_Steel{"Layer_Equipment_Steel"};
inline PopupDoor<int, int> Layer_Equipment_Get{"Layer_Equipment_Get"};           // an EquipSource; the kind of material
inline PopupDoor<Value, bool> Layer_Equipment_Detail{"Layer_Equipment_Detail"};  // {id}, or a record only to look at
inline PopupDoor<int64_t> Layer_Equipment_Wash{"Layer_Equipment_Wash"},
    Layer_Equipment_Analysis{"Layer_Equipment_Analysis"}, Layer_Equipment_Integrate{"Layer_Equipment_Integrate"};
inline PopupDoor<int> Layer_Equipment_Compose{"Layer_Equipment_Compose"};  // a material
inline PopupDoor<int64_t, int> Layer_Crystal_Add{"Layer_Crystal_Add"};     // a piece; its socket, from 0
inline PopupDoor<int64_t> Layer_CrystalUpgrade{"Layer_CrystalUpgrade"};
inline PopupDoor<> Layer_Crystal_Tu{"Layer_Crystal_Tu"};
inline PopupDoor<int> Layer_Head_Equip_Add{"Layer_Head_Equip_Add"};  // 1 weapon to 6 leggings
inline PopupDoor<std::vector<EquipSetEffect>> Layer_EquipmentSetEffect{"Layer_EquipmentSetEffect"};

// World and marches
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
inline ScreenDoor<> SceneMarchSize{"SceneMarchSize"};
inline ScreenDoor<> SceneMilitaryInfo{"SceneMilitaryInfo"};
inline ScreenDoor<> SceneReinforce{"SceneReinforce"};
inline ScreenDoor<int> SceneAppointSearch{"SceneAppointSearch"};  // a lord for that post of the court
inline ScreenDoor<> SceneSearchAward{"SceneSearchAward"};
inline ScreenDoor<bool> SceneFlag{"SceneFlag"};  // of the kingdom, by its king; else the player's own
inline ScreenDoor<> SceneShoot{"SceneShoot"}, SceneCat{"SceneCat"}, SceneRat{"SceneRat"};  // games that the map hides

// What one can do with what stands on the world map
inline PopupDoor<MapObject> PopupNpc{"PopupNpc"};  // a monster; leads to one that the player can beat, too
inline PopupDoor<MapObject> PopupScout{"PopupScout"}, PopupDeclare{"PopupDeclare"}, PopupExplore{"PopupExplore"};
inline PopupDoor<MapObject, Value> PopupWishing{"PopupWishing"};  // {remainNum, maxNum} of the wishes
inline PopupDoor<MapObject> PopupMyTroopInfo{"PopupMyTroopInfo"}, PopupResourceInfo{"PopupResourceInfo"};
// Troops: whose, counts by arms code, the hero's code or 0
inline PopupDoor<std::string, Value, int> PopupTroopInfo{"PopupTroopInfo"};
inline PopupDoor<Value> PopupReinforceInfo{"PopupReinforceInfo"};       // a march's massArmy
inline PopupDoor<int> PopupWorldHelp{"PopupWorldHelp"};                 // a topic, from 1
inline PopupDoor<bool> PopupWorldInstruction{"PopupWorldInstruction"};  // sieges, or monsters
// Tiles
inline PopupDoor<int, int> PopupLocation{"PopupLocation"};                         // asks for one to go to
inline PopupDoor<int, int, std::string> PopupShareLocation{"PopupShareLocation"};  // with a comment
using AfterSaving = std::function<void()>;
inline PopupDoor<int, int, std::string, AfterSaving> PopupSaveLocation{"PopupSaveLocation"};  // under a name
// Over the world map: the player looks for a place. It begins at that tile.
inline PopupDoor<int, int, int> PopupMigrate{"PopupMigrate"};      // for his city; the item that moves it, 0: any
inline PopupDoor<int, int, int> PopupBuildMine{"PopupBuildMine"};  // for an alliance's building of that code

// Items, shop and purchases
inline ScreenDoor<int, int64_t, std::function<void()>> SceneResource{"SceneResource"};
inline ScreenDoor<> SceneResourceCollect{"SceneResourceCollect"};
inline ScreenDoor<> SceneVIP{"SceneVIP"};
inline ScreenDoor<> SceneVipIncrease{"SceneVipIncrease"};
inline ScreenDoor<> SceneVipActivate{"SceneVipActivate"};
inline ScreenDoor<int, int> SceneGoods{"SceneGoods"};  // 0 the bag, 1 the shop; page from 0
inline ScreenDoor<int, int, std::function<void()>> SceneShop{"SceneShop"};
inline ScreenDoor<> SceneMonthlyPackage{"SceneMonthlyPackage"};
inline ScreenDoor<> SceneRecharge{"SceneRecharge"};
inline PopupDoor<> SceneEnergy{"SceneEnergy"};

// Lord, settings and tasks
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

// Events
inline ScreenDoor<> SceneFanActivities{"SceneFanActivities"};
inline ScreenDoor<> SceneDailyActivity{"SceneDailyActivity"}, SceneEvent{"SceneEvent"};
inline ScreenDoor<bool> SceneDailyReward{"SceneDailyReward"};  // whether back leads to SceneDailyActivity
inline ScreenDoor<> SceneTimeArray{"SceneTimeArray"};
inline ScreenDoor<> SceneMilitaryRank{"SceneMilitaryRank"};
// The challenge as the server tells it, and what happens after a fight.
inline ScreenDoor<Value, std::function<void(const Value&)>> SceneTimeArrayDetail{"SceneTimeArrayDetail"};
inline ScreenDoor<int, int> SceneActivityCenter{"SceneActivityCenter"};  // an event, the page of its panel
inline ScreenDoor<int> SceneWelfareCenter{"SceneWelfareCenter"};         // a page, from 1
inline ScreenDoor<> SceneActivity{"SceneActivity"};                      // the opening tasks of a new lord
inline ScreenDoor<> SceneDailySupplies{"SceneDailySupplies"};
inline PopupDoor<Claim> PopupCommonReward{"PopupCommonReward"};  // a reward, and the button that its state gives it
inline PopupDoor<std::string> LayerListView{"LayerListView"};    // ways to earn points: "47000,47001"
// Of the contests: of lords, or of alliances. The state has what they show.
inline PopupDoor<bool> PopupEventStageRank{"PopupEventStageRank"}, PopupEventLordRank{"PopupEventLordRank"};
inline PopupDoor<bool, bool> PopupEventReward{"PopupEventReward"};  // and whether of the present stage or of all
inline PopupDoor<int64_t> BlackKnightLayer{"BlackKnightLayer"};     // when his event ends
inline PopupDoor<bool> PopupEventPrepare{"PopupEventPrepare"}, PopupLimitedEvent{"PopupLimitedEvent"};
inline PopupDoor<> PopupDailyEvent{"PopupDailyEvent"}, PopupDailyRewardTip{"PopupDailyRewardTip"};
// The text that tells what an event is about
inline PopupDoor<int> Layer_New_archon{"Layer_New_archon"}, LayerNewAlliance{"LayerNewAlliance"},
    LayerNewFlower{"LayerNewFlower"};
inline PopupDoor<> LayerNewCastle{"LayerNewCastle"}, LayerNewHebdo{"LayerNewHebdo"};
// What events pay out: replies of the server, whether the alliances' ranks come first, the own and the alliance's score
inline PopupDoor<Value> PopupWorldBossReward{"PopupWorldBossReward"};
inline PopupDoor<Value, bool> PopupRuinTrialRankReward{"PopupRuinTrialRankReward"};
inline PopupDoor<Value, int64_t, int64_t> PopupRuinTrialScoreReward{"PopupRuinTrialScoreReward"};
inline PopupDoor<> PopupMilitaryRankRewards{"PopupMilitaryRankRewards"};
inline PopupDoor<Value> PopupLimitedActivity{"PopupLimitedActivity"};  // an entry of the server's list of events
inline PopupDoor<int, Value> TrialLayer{"TrialLayer"};  // the Black Knight's event, or that of a code in such a list

// Alliance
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
inline ScreenDoor<> SceneUnionMember{"SceneUnionMember"};
inline ScreenDoor<> SceneUnionManor{"SceneUnionManor"}, SceneUnionMessage{"SceneUnionMessage"};
inline ScreenDoor<Value> SceneUnionMemberNew{"SceneUnionMemberNew"};  // of the alliance with that record; or his own
inline ScreenDoor<> ScenePermission{"ScenePermission"};
inline ScreenDoor<> SceneUnionShop{"SceneUnionShop"};
inline ScreenDoor<> SceneUnionHelp{"SceneUnionHelp"};
inline ScreenDoor<> SceneUnionBox{"SceneUnionBox"};
inline ScreenDoor<> SceneUnionTreasury{"SceneUnionTreasury"};
inline ScreenDoor<> SceneUnionManager{"SceneUnionManager"};
inline ScreenDoor<Value> SceneUnionInfo{"SceneUnionInfo"};  // the alliance's record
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
inline PopupDoor<> LayerUnionHonorCity{"LayerUnionHonorCity"};
inline PopupDoor<Value> PopupUnionTreasury{"PopupUnionTreasury"};  // a chest of the treasury
// When a dig ends; what pays the price given to end it at once
inline PopupDoor<int64_t, std::function<void(int64_t)>> LayerTreasureSpeedup{"LayerTreasureSpeedup"};
inline ScreenDoor<int64_t, bool> SceneUnionMass{"SceneUnionMass"};  // a rally; a march from there leads to the world
inline PopupDoor<std::string, bool> SoldierAid{"SoldierAid"};  // sends troops to that member; goes to the world then
// Where to build, 0, 0 for near the own castle; 1 fortresses, 2 fields, 3 the snowman
inline ScreenDoor<int, int, int> SceneTerritory{"SceneTerritory"};
inline PopupDoor<int> PopupFortressCondition{"PopupFortressCondition"};  // fortress 1 to 5, or the snowman's code
inline PopupDoor<> DonationSnowball{"DonationSnowball"};
// An alliance's building, and what the server tells of it
inline PopupDoor<MapObject, Value, bool> SceneTerritoryInfo{"SceneTerritoryInfo"};  // of another alliance
inline PopupDoor<MapObject, Value> SceneTerritoryFunction{"SceneTerritoryFunction"}, SceneMineInfo{"SceneMineInfo"};
inline PopupDoor<Value> PopupTerritoryBuildInfo{"PopupTerritoryBuildInfo"};
inline PopupDoor<MapObject> SnowmanEarning{"SnowmanEarning"};

// Kingdom: the palace with its trebuchets, and the honor cities
inline ScreenDoor<> ScenePalaceRank{"ScenePalaceRank"};
inline PopupDoor<MapObject> LayerPalanceDetail{"LayerPalanceDetail"},
    LayerPalanceSolidDetail{"LayerPalanceSolidDetail"};
inline PopupDoor<MapObject> LayerHonorCitySolidDetail{"LayerHonorCitySolidDetail"};
inline PopupDoor<MapObject, Value> LayerHonorCitynpcInfo{"LayerHonorCitynpcInfo"};  // with those who are there
inline PopupDoor<Value> LayerHnorCityBefore{"LayerHnorCityBefore"};                 // its former lords
inline PopupDoor<int, int> LayerHonorCityReward{"LayerHonorCityReward"};            // its tile
inline PopupDoor<> KindomLayout{"KindomLayout"};                                    // all kingdoms on one map
inline PopupDoor<> LayerOfficialManager{"LayerOfficialManager"}, LayerHonorCityArmy{"LayerHonorCityArmy"};

// Mail and reports
inline ScreenDoor<> MainEmail{"MainEmail"};
inline ScreenDoor<> SceneEmail{"SceneEmail"};
inline ScreenDoor<> SceneEmailNew{"SceneEmailNew"};
inline ScreenDoor<int> SceneChildEmail{"SceneChildEmail"};  // a category of MainEmail, by its text id; 0: all
inline ScreenDoor<std::string> SceneNotice{"SceneNotice"}, SceneEmailWar{"SceneEmailWar"};  // all of a kind: "mailWar"
inline ScreenDoor<> SceneEmailActivity{"SceneEmailActivity"}, SceneEmailGather{"SceneEmailGather"};
inline ScreenDoor<> SceneEmailFightMonster{"SceneEmailFightMonster"};
inline ScreenDoor<> SceneMoveCity{"SceneMoveCity"};
inline ScreenDoor<> SceneNoticeUpdate{"SceneNoticeUpdate"};
inline ScreenDoor<> SceneLoginReward{"SceneLoginReward"};
inline ScreenDoor<Mail> SceneSystem{"SceneSystem"};
inline ScreenDoor<Mail> SceneAJiaShaNew{"SceneAJiaShaNew"}, SceneAJiaSha{"SceneAJiaSha"};  // one with gifts
inline ScreenDoor<Mail> SceneWarTip{"SceneWarTip"};
inline ScreenDoor<Mail> SceneBattleSpy{"SceneBattleSpy"}, SceneBattleSpy2{"SceneBattleSpy2"};  // foreign scouts; failed
// What scouts saw in a city or an alliance's castle. Of a shared report: the levels of his watchtower and castle who
// shares it; it has no id.
inline ScreenDoor<Mail, int, int> SceneBattleSpy3{"SceneBattleSpy3"}, SceneBattleSpy4{"SceneBattleSpy4"};
inline ScreenDoor<Mail> SceneBattleReport{"SceneBattleReport"};
inline ScreenDoor<Mail> SceneBattleReport2{"SceneBattleReport2"};  // nobody came back
inline ScreenDoor<Mail> SceneOccupyReport{"SceneOccupyReport"};
inline ScreenDoor<> SceneBlackReport{"SceneBlackReport"};
inline ScreenDoor<> SceneResColReport{"SceneResColReport"};
inline ScreenDoor<> SceneInvitation{"SceneInvitation"};
inline ScreenDoor<int64_t> SceneOutUnion{"SceneOutUnion"};  // a mail of an alliance
inline ScreenDoor<> SceneMonsterReport{"SceneMonsterReport"};
inline ScreenDoor<> SceneExploreReport{"SceneExploreReport"};

// Chat
inline DoorTo<Node> SceneFooterNode{"SceneFooterNode"};  // the newest lines, in a bar over the map
inline ScreenDoor<Value> SceneChat{"SceneChat"};         // with a lord {uid, name}; uid 0 is the moderator
inline ScreenDoor<bool, bool> SceneChatRoomKingdom{"SceneChatRoomKingdom"};  // with a horn; of the battle field
inline ScreenDoor<bool> SceneChatRoomAlliance{"SceneChatRoomAlliance"};      // of the battle field
inline ScreenDoor<bool> SceneChatAlliance{"SceneChatAlliance"};  // letters to all its members, or to the whole kingdom
inline ScreenDoor<> SceneBlock{"SceneBlock"};

// Heroes
inline ScreenDoor<> ScenePub{"ScenePub"}, SceneHeroes{"SceneHeroes"};
inline ScreenDoor<> ScenePub_pp{"ScenePub_pp"}, SceneHeroes_pp{"SceneHeroes_pp"};  // of the other edition
inline ScreenDoor<> SceneNewHeroes{"SceneNewHeroes"};
inline ScreenDoor<> SceneNewHeroesShow{"SceneNewHeroesShow"};
inline ScreenDoor<> SceneNewHeroesShowWill{"SceneNewHeroesShowWill"};
inline ScreenDoor<> SceneNewPub{"SceneNewPub"};
inline ScreenDoor<> SceneHeroesWork{"SceneHeroesWork"};
inline ScreenDoor<> SceneLuckyRoll{"SceneLuckyRoll"};
// A hero whom the player has just won, or the shards that came in his place; what follows.
inline PopupDoor<int, bool, std::function<void()>> LayerNewHeroheroshow{"LayerNewHeroheroshow"};
inline PopupDoor<int, int, int> PopupHeroDetails{"PopupHeroDetails"};       // a hero, the level to tell of, his own
inline PopupDoor<int, Vec2, std::function<void()>> PopupHero{"PopupHero"};  // flies out of there; what follows

// Start-up
inline ScreenDoor<std::string> SceneLoading{"SceneLoading"};
inline PopupDoor<std::function<void()>> LyaerGdpr{"LyaerGdpr"};                         // what follows consent
inline PopupDoor<std::string, std::function<void()>> LayerLoginFail{"LayerLoginFail"};  // what it says, the retry
inline PopupDoor<> PopupUpdate{"PopupUpdate"};

// Popups that several features open
// An item, how many at most, what gets the reply, the amount to cover.
inline PopupDoor<int, int, std::function<void(const Value&)>, int64_t> GoodsUseItem{"GoodsUseItem"};
inline PopupDoor<int, int, std::function<void(int64_t)>> GoodsBuyItem{"GoodsBuyItem"};  // an item, how many at most
// Only asks how many: a title, what for, the most, what gets the answer.
inline PopupDoor<std::string, std::string, int64_t, std::function<void(int64_t)>> PopupUseItem{"PopupUseItem"};
inline PopupDoor<int> LayerGoodItem{"LayerGoodItem"};         // what an item is
inline PopupDoor<int, int> LayerEquipItem{"LayerEquipItem"};  // the same of a piece of equipment, and its quality
inline PopupDoor<> PopupCloud{"PopupCloud"};
inline PopupDoor<int> PopupOverMarch{"PopupOverMarch"};                  // how many marches are possible
inline PopupDoor<int> PopupAlert_heroJackPot{"PopupAlert_heroJackPot"};  // the prizes of recruiting of that type
// The result of a kick or a list of them, and the gains of each by item. The reply has put them into the bag.
inline PopupDoor<Value, Value> PopupAlert_showFootballReward{"PopupAlert_showFootballReward"};
inline PopupDoor<BuffSources> PopupAlert_BattleReportBuffDetail{"PopupAlert_BattleReportBuffDetail"};
// Finish the running job of a building for gold or with items; then what follows each success.
inline PopupDoor<int64_t, std::function<void()>> PopupSpeedUp{"PopupSpeedUp"}, PopupSpeedUpGoods{"PopupSpeedUpGoods"};
inline PopupDoor<Lack, std::function<void()>> PopupLackResource{"PopupLackResource"};  // and what buys it
// A title, rewards as itemsOf takes them, what follows the button.
inline PopupDoor<std::string, Value, std::function<void()>> RewardPop{"RewardPop"};
// Counts by item, text ids of explanation and title (0: "You receive", "Confirm"), what follows the button.
inline PopupDoor<Value, int, int, std::function<void()>> PopupRewardGoods{"PopupRewardGoods"};
// A package, its choice so far, and what gets the new one; choices count from 1.
inline PopupDoor<int, int, std::function<void(int)>> PopupSelectPackage{"PopupSelectPackage"};
inline PopupDoor<> PopupLevelUp{"PopupLevelUp"};  // if UserProxy::levelReward isn't empty
inline PopupDoor<> PopupLike{"PopupLike"};
inline PopupDoor<std::function<void()>> PopupRename{"PopupRename"}, PopupChangeHead{"PopupChangeHead"};  // of the lord
inline PopupDoor<std::function<void()>> PopupUpload{"PopupUpload"};  // a picture of his own
inline PopupDoor<std::function<void(const std::string& name)>> PopupRenameKingdom{"PopupRenameKingdom"};  // by its king
inline PopupDoor<> LayerPackageDetail{"LayerPackageDetail"};  // the subscription
inline PopupDoor<> PopupActiveSkill{"PopupActiveSkill"};
// One package, to buy or only to look at; what follows its purchase.
inline PopupDoor<int, bool, std::function<void()>> LayerPackage{"LayerPackage"};
inline PopupDoor<> LayerPackageNew{"LayerPackageNew"};         // the packages on offer now
inline PopupDoor<int> InitOnedollarShow{"InitOnedollarShow"};  // what a one-dollar pack holds
inline PopupDoor<> LayerEquipmentPackage{"LayerEquipmentPackage"};
inline PopupDoor<> LayerRecharge{"LayerRecharge"};  // rewards for gold that is spent
inline PopupDoor<> LayerVerChange{"LayerVerChange"};
inline PopupDoor<> LayerHonorCityRole{"LayerHonorCityRole"};
inline PopupDoor<Vec2> LayerNewGuideTask{"LayerNewGuideTask"};  // of the chapter; grows out of that point
// A new chapter begins: its number, its name (a text id; 0: that of the number), what follows.
inline PopupDoor<int, int, std::function<void()>> LayerNewGuideChapter{"LayerNewGuideChapter"};
inline PopupDoor<int> TaskDetail{"TaskDetail"};                       // a mission
inline PopupDoor<> PopupTaskReward{"PopupTaskReward"};                // what the recommended mission brings
inline PopupDoor<int> DetailReward{"DetailReward"};                   // a daily quest
inline PopupDoor<int, std::function<void()>> RewardBox{"RewardBox"};  // a chest of the day, what follows its claim
inline PopupDoor<> TipJoinUnion{"TipJoinUnion"};                      // alliances to join
inline PopupDoor<Value, Value> SceneOpenCastleLevel{"SceneOpenCastleLevel"};  // openCastleInfo, receiveFlag
inline PopupDoor<std::function<void(const std::string&)>, std::string> PopupChangeArmyMarName{"PopupChangeArmyMarName"};
inline PopupDoor<int, int> PopupHeroInfo{"PopupHeroInfo"};  // a hero, his level
// What gets the hero who is to lead; whether those on a march can be chosen, too; the one chosen so far.
inline PopupDoor<std::function<void(int)>, bool, int> PopupChoseHero{"PopupChoseHero"};
inline PopupDoor<int, std::function<void()>> PopupHealDismiss{"PopupHealDismiss"};  // wounded of that arms code
// An arms code, those to page through; whether it is opened by the training panel, which then stays open.
inline PopupDoor<int, std::vector<int>, bool> PopupAlert_ArmyInfo{"PopupAlert_ArmyInfo"};
inline PopupDoor<int> PopupAlert_ArmyFired{"PopupAlert_ArmyFired"};
inline PopupDoor<int, bool> PopupAlert_ArmyUpgrade{"PopupAlert_ArmyUpgrade"};
inline PopupDoor<Value> Alert_Daily{"Alert_Daily"};  // {info, image, kind, num}

// Popups
inline PopupDoor<int, int64_t, std::function<void()>> PopupGetItem{"PopupGetItem"};  // an item, how many, what gets it
inline PopupDoor<Value> Layer_Obtain{"Layer_Obtain"};  // a piece of equipment, just forged
inline PopupDoor<> LayerFootballCup{"LayerFootballCup"};
inline PopupDoor<> Layer_Settlement{"Layer_Settlement"};

}  // namespace cls
