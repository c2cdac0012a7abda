// Rankings, achievements and the day's quests, played against the local server.
#include "engine/button.h"
#include "model/missions.h"
#include "model/rank.h"
#include "server/realm.h"
#include "tests/play.h"
#include "ui/cells/mission.h"
#include "ui/doors/events.h"
#include "ui/doors/lord.h"
#include "ui/doors/popups.h"
#include "ui/doors/world.h"

using proxy::honorProxy, proxy::userProxy;

namespace {
// Begins on a base scene, so that each screen has something to lie on.
class Honours : public Play {
protected:
    Honours() { client.show<SceneBase>(); }
};
// Takes the place of the world map and keeps nothing but the type it was asked to show. The field
// is static because the door builds the scene, and the test has no object to ask.
struct World : Scene {
    explicit World(const WorldVisit& visit) { type = visit.type; }
    static inline int type = 0;
};
}  // namespace

TEST_F(Honours, ARankingNamesThePlayerAtHisPlace) {
    auto& lords = server::realm().lords;
    const int64_t power = userProxy.getPower();
    // Equal power doesn't count as stronger: with three lords above him the player is fourth.
    const auto stronger = std::ranges::count_if(lords, [&](auto& each) { return each.second.force > power; });
    cls::SceneRank.push();
    client.wait();
    tap("btn_rank_1");
    EXPECT_TRUE(client.sees(fmt::format("{}: {}", text(105816), stronger + 1)));
    EXPECT_TRUE(client.sees("(OWL)Leonor"));

    // A list is kept for half an hour; one that is refused leaves the old one.
    tap("tab_2");
    tap("tab_1");
    // The first ranking was asked for when it was opened; coming back to its tab takes the kept
    // list.
    EXPECT_EQ(std::ranges::count(sent, "Rank_Lord_Power"), 1);
    // A feedback of -2103 makes the server refuse, where 1000 would mean success.
    server.additions["Rank_Lord_Castle_Level"] = {{"feedback", -2103}};
    tap("tab_3");
    // The button of the chosen tab is disabled, so this shows that the refused tab was not
    // switched to.
    EXPECT_FALSE(dynamic_cast<Button&>(client.find("tab_1")).enabled()) << "still chosen";
    // 1801 seconds are one more than the half hour, so the next visit has to ask again.
    proxy::systemProxy.setServerTime(proxy::now() + 1801);
    tap("tab_2");
    EXPECT_EQ(std::ranges::count(sent, "Rank_Lord_Kills"), 2);
}

TEST_F(Honours, AlliancesHaveTheirOwnRanking) {
    // Opened directly on one ranking, so there are no tabs to change between.
    cls::SceneRankDetail.push(int(Ranking::AllianceKills));
    client.wait(0.5);
    EXPECT_TRUE(client.sees("(OAK)Oakshield"));
    EXPECT_TRUE(client.sees(text(115015, "Rowan")));
    EXPECT_FALSE(robot::find("tab_1"));
}

TEST_F(Honours, AnAchievementIsClaimedGradeByGrade) {
    constexpr int CASTLE = 9001;  // level 5, 10, 15, …
    cls::SceneHonor.push();
    client.wait(0.5);
    EXPECT_TRUE(client.sees(text(137062, 10)));
    // Taken before the claim, which pays 20.
    const int64_t gold = userProxy.stock(resource::gold);
    tap("achievement_9001/btn_claim");
    client.wait(0.2);
    EXPECT_EQ(userProxy.stock(resource::gold), gold + 20);
    EXPECT_EQ(honorProxy.getAchievement(CASTLE)->level, 2);
    // With level 10 claimed the next goal is 15, and the castle stands at 12.
    EXPECT_TRUE(client.sees("12/15"));
    // Grade 1 is the one just claimed; asking the server directly shows that it refuses to pay
    // twice, whatever the screen allows.
    EXPECT_EQ(server.ask("Achievement_Complete", {{"achievementCode", CASTLE}, {"level", 1}})["feedback"].num(), -2103);
}

TEST_F(Honours, AchievementsGrowWithDeeds) {
    constexpr int MONSTERS = 9006;
    EXPECT_EQ(honorProxy.getAchievement(MONSTERS)->num, 46);
    const int waiting = honorProxy.getCompletedCount();
    // 46 + 4 = 50 completes one more grade. The deed happens on the server, so a request and
    // hear() are needed before the client knows.
    player.did(Deed::Monsters, 0, 4);
    server.ask("User_Refresh_Buff");
    hear();
    EXPECT_EQ(honorProxy.getCompletedCount(), waiting + 1);
}

TEST_F(Honours, WhatWasReachedStaysReached) {
    constexpr int SOLDIERS_OF_LEVEL_4 = 9005, SOLDIERS = 2520531;  // 3,000 of them, in the first days
    // The event runs only in a player's first days, so he has to be new.
    player.firstLoadTime = wallTime();
    player.army = {{42300004, 3000}};
    // This request makes the server note the army at its largest. The one after the army is gone
    // must not lower that mark.
    server.ask("User_Refresh_Buff");
    player.army.clear();
    server.ask("User_Refresh_Buff");
    EXPECT_EQ(server.ask("Activity_Finish", {{"eventCode", SOLDIERS}})["feedback"].num(), 1000);
    auto claim = [&](int grade) {
        return server.ask("Achievement_Complete", {{"achievementCode", SOLDIERS_OF_LEVEL_4}, {"level", grade}});
    };
    // 3,000 soldiers reach the first grade but not the second.
    EXPECT_EQ(claim(0)["feedback"].num(), 1000);
    EXPECT_EQ(claim(1)["feedback"].num(), -2103);
}

TEST_F(Honours, AGatheringMissionLeadsToItsResource) {
    constexpr int GATHER_WOOD = 2204201, WOOD = 10002;
    // Has to be in place before the mission is followed, or the real map would open.
    const auto world = standIn<World>(cls::SceneWorld);
    goToMission(GATHER_WOOD);
    client.wait(2);
    EXPECT_EQ(World::type, WOOD);
}

TEST_F(Honours, AFingerShowsTheFirstChest) {
    cls::SceneDailyReward.push();
    client.wait(0.5);
    Node& first = client.find("dailyboxbg_1");
    // Counted before the claim: the finger is a child of the chest, so one child fewer means that
    // it has moved on.
    const size_t parts = first.children().size();
    tap("dailyboxbg_1");
    tap("btn_claim");
    EXPECT_LT(first.children().size(), parts) << "it points at the next one";
    EXPECT_TRUE(proxy::dailyRewardProxy.getBoxState(1));

    bool isDone = false;
    // The callback must have run by the time the claim closes the window.
    cls::RewardPop.show("Spoils", Value{{"200201", 3}, {"gold", 20}}, [&] { isDone = true; });
    client.wait(0.5);
    EXPECT_TRUE(client.sees("Spoils"));
    tap("RewardPop/btn_claim");
    EXPECT_TRUE(isDone);
    EXPECT_FALSE(robot::find("RewardPop"));
}
