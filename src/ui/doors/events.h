// The doors of events.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

struct Claim;

namespace cls {

inline PopupDoor<> LayerSlotmachine{"LayerSlotmachine"};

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
inline PopupDoor<Value> PopupLimitedActivity{
    "PopupLimitedActivity"};  // an entry of the server's list of events, or the code of one that is always there
inline PopupDoor<int, Value> TrialLayer{"TrialLayer"};  // the Black Knight's event, or that of a code in such a list
// The result of a kick or a list of them, and the gains of each by item. The reply has put them into the bag.
inline PopupDoor<Value, Value> PopupAlert_showFootballReward{"PopupAlert_showFootballReward"};
inline PopupDoor<Value, Value> SceneOpenCastleLevel{"SceneOpenCastleLevel"};  // openCastleInfo, receiveFlag
inline PopupDoor<> LayerFootballCup{"LayerFootballCup"};
inline PopupDoor<> Layer_Settlement{"Layer_Settlement"};

}  // namespace cls
