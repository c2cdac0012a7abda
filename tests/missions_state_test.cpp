/*
 * Feeds the client's proxies with what a server would say and checks what they make of it: lists
 * and their order, counts, boxes that can be opened, stages and times. Data comes in by setData,
 * by pushes through dispatchPush, or by replies that must be laid ready before the call that asks
 * for them. The server sends times in milliseconds while the getters answer in seconds, and tests
 * move the clock with setServerTime.
 */
#include "model/event.h"
#include "model/missions.h"
#include "model/system.h"
#include "model/user.h"
#include "model/welfare.h"
#include "tests/fakeserver.h"
#include "tests/now.h"

#include <gtest/gtest.h>

using namespace proxy;

struct MissionsState : testing::Test {
    MissionsState() {}
    // Answers a request by its name from replies, with the given status, and keeps what was asked
    // in sent.
    FakeServer server;
};

TEST_F(MissionsState, MissionsAreSortedAndFinished) {
    // Some mission must be complete by the time this returns, as the first complete one is read at
    // once.
    auto push = [](const Value& mission) {
        dispatchPush(13002, mission);
        return missionsProxy.getFirstComplete()->code;
    };
    // Code 1 is left out of the list and is not taken as complete, though its step is -1. The
    // order follows neither code nor step: 2105301 comes second.
    missionsProxy.setData(Value::parse(R"({"2100105": 2, "2100103": 1, "1": -1, "2100102": 0, "2105301": 0,
        "2100104": 0})"));
    std::string order;
    for (auto& mission : missionsProxy.getMissions()) order += std::to_string(mission.code) + " ";
    EXPECT_EQ(order, "2100102 2105301 2100103 2100104 2100105 ");
    EXPECT_FALSE(missionsProxy.getFirstComplete());

    // The first that is complete is the one to claim.
    EXPECT_EQ(push({{"code", 2100104}, {"step", -1}}), 2100104);
    // 2100105 stands behind 2100104 in the list, so the answer stays; 2100103 stands before both
    // and takes over.
    EXPECT_EQ(push({{"code", 2100105}, {"step", -1}}), 2100104);
    EXPECT_EQ(push({{"code", 2100103}, {"step", -1}}), 2100103);
    push({{"code", 5}, {"step", -1}});
    EXPECT_EQ(missionsProxy.getFinishMissionsCount(), 3);
    push({{"capitalInfo", Value{{"state", 1}}}});
    EXPECT_TRUE(userProxy.isShowCapitalInfo());
}

TEST_F(MissionsState, DailyPointsOpenBoxes) {
    // The points come from this reply, not from the push, which says 30. Two boxes are already
    // marked true, so 125 points leave just the third to open.
    server.replies["Get_DailyReward_Info"] = Value::parse(R"({"dailyEvents": {"points": 125, "state": [true, true],
        "items": {"5000001": {"value": 40}}, "nextRefreshTime": 1700000009999}})");
    dispatchPush(18010, {{"points", 30}});
    EXPECT_EQ(dailyRewardProxy.getPoints(), 125);
    EXPECT_EQ(dailyRewardProxy.getFinishDailyReward(), std::vector{3});
    EXPECT_EQ(dailyRewardProxy.getItemByCode(5000001), 40);
    EXPECT_FALSE(dailyRewardProxy.getItemByCode(5000002));
    EXPECT_EQ(dailyRewardProxy.getRefreshTime(), NOW + 9);
}

TEST_F(MissionsState, AchievementsAreCountedWhenTheyAreHere) {
    honorProxy.initData({{"achieveCompletedCount", 4}});
    EXPECT_EQ(honorProxy.getCompletedCount(), 4);
    server.replies["GET_PLAYER_INFO"] = Value::parse(R"({"achievements": {"9000": {"step": -1, "level": 2},
        "9010": {"step": -1, "level": 3}, "9001": {"step": 3, "level": 4}, "1": {"step": -1}}})");
    dispatchPush(16002, {{"code", 9000}, {"step", 1}});
    userProxy.setCastleLevel(1);
    EXPECT_EQ(honorProxy.getCompletedCount(), 1);
    size_t listed = honorProxy.getAchievement().size();
    userProxy.setCastleLevel(30);
    EXPECT_EQ(honorProxy.getCompletedCount(), 2);
    EXPECT_GT(honorProxy.getAchievement().size(), listed);
    EXPECT_EQ(honorProxy.getCompletedAchievementCount(), 9);
    EXPECT_EQ(honorProxy.getMedalCount(), 2);
    // The list is loaded now, so the push changes it in place: 9000 is no longer complete and the
    // count falls from 2 to 1. The single request in sent shows that it was not fetched again.
    dispatchPush(16002, {{"code", 9000}, {"step", 1}});
    EXPECT_EQ(honorProxy.getCompletedCount(), 1);
    EXPECT_EQ(server.sent.size(), 1u);
}

TEST_F(MissionsState, EventsEndWithTheirStage) {
    eventProxy.setData(23, (NOW + 10) * 1000);
    // An empty first value leaves the stage and its end as they were.
    eventProxy.setData({}, 5);
    EXPECT_EQ(eventProxy.getStage(), 3);
    EXPECT_EQ(eventProxy.getEventEndTime(), NOW + 10);
    systemProxy.setServerTime(NOW + 10);
    EXPECT_EQ(eventProxy.getStage(), 0);
    EXPECT_EQ(eventProxy.getEventEndTime(), NOW + 10 + 86400);

    int ready = 0;
    server.status = 500;
    // The failed request calls nobody back and is not remembered, so the next call asks again. The
    // one after it is served without a request: three calls, two requests, two callbacks.
    eventProxy.initLimitComp([&] { ++ready; });
    server.status = 200;
    server.replies["LimitComp_Message"] = Value::parse(R"({"tempLimitedComp": [{}], "tempLimitedCompReward": [{}]})");
    for (int i = 0; i < 2; ++i) eventProxy.initLimitComp([&] { ++ready; });
    EXPECT_EQ(ready, 2);
    EXPECT_EQ(server.sent.size(), 2u);
}

TEST_F(MissionsState, SpentGoldOpensBoxes) {
    reChargeProxy.setData(Value::parse(R"({"eventConsumeGoldStage": 1, "eventConsumeGoldEndTime": 5999,
        "eventTotalConsumeGold": 50, "consumeGold": {"7": {"state": 1}}})"));
    // Only the fields present are replaced: the total becomes 60 and box 7 is claimed, while the
    // end time of 5999 ms stays and reads as 5 s.
    reChargeProxy.setData(Value::parse(R"({"eventTotalConsumeGold": 60, "consumeGold": {"7": {"state": 2}}})"));
    EXPECT_EQ(reChargeProxy.getBoxState(7), ReChargeProxy::claimed);
    EXPECT_EQ(reChargeProxy.getBoxState(8), ReChargeProxy::ahead);
    EXPECT_EQ(reChargeProxy.getEventTotalConsumeGold(), 60);
    EXPECT_EQ(reChargeProxy.getEventConsumeGoldEndTime(), 5);
}

TEST_F(MissionsState, FreeRewardsWaitForTheirTime) {
    timeRewardProxy.setData({{"code", 200300}, {"num", 2}, {"nextTime", NOW * 1000 + 500}});
    EXPECT_FALSE(timeRewardProxy.canReceive());
    systemProxy.setServerTime(NOW + 1);
    EXPECT_TRUE(timeRewardProxy.canReceive());
}

TEST_F(MissionsState, ClaimedWelfareSinks) {
    EXPECT_FALSE(welfareProxy.isShowEightLogin());
    // Entry 1, with receive 0, goes last. The others go by number: 2 comes before 10, though as
    // text "10" would be first.
    welfareProxy.eightDay = Value::parse(
        R"({"days": 2, "eightDayLogin": {"1": {"receive": 0}, "10": {"receive": 2}, "2": {"receive": 1}}})");
    std::string order;
    for (auto& entry : welfareProxy.getEightDayList()) order += std::to_string(entry.index) + " ";
    EXPECT_EQ(order, "2 10 1 ");
    EXPECT_TRUE(welfareProxy.isShowEightLogin());
    EXPECT_FALSE(welfareProxy.isBuyGrowthFund());
    welfareProxy.growthFund = Value::parse(R"({"growthFund": {"isBuy": 0}, "fundInfo": {"code": 5, "cny": 1}})");
    EXPECT_TRUE(welfareProxy.isBuyGrowthFund());
    EXPECT_EQ(welfareProxy.getGrowthFundProductId()["cny"].num(), 648);
}
