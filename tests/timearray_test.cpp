// The trial of arms and the military ranks, played against the local server.
#include "event/timearray.h"

#include "model/goods.h"
#include "server/activity/activities.h"
#include "server/message.h"
#include "tests/play.h"
#include "ui/doors/events.h"

using proxy::goodsProxy, proxy::userProxy;

namespace {
// player is the local server's record, and the proxies are what the client knows. Tests change the
// first, let the client log in or ask, and check that both agree.
class TimeArray : public Play {
protected:
    TimeArray() { client.show<SceneBase>(); }

    // claimed maps a rank to 1 if its reward is taken and to 0 if not. The client's data is set at
    // once, before a page reads it.
    void serve(int64_t points, const Value& claimed) {
        player.more.set("military", {{"points", points}, {"rewards", claimed}});
        userProxy.setMilitaryData();
    }
    void expectSameBag() {
        for (auto [code, count] : player.tools) EXPECT_EQ(goodsProxy.getGoodsNum(code), count) << code;
        EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
        EXPECT_EQ(userProxy.stock(resource::food), player.food);
    }
    // The first stage, with everybody there is.
    void fight() {
        tap("stage_1/plate");
        tap("btn_attack");
        tap("btn_march");
        client.wait(2);
    }
};
}  // namespace

TEST_F(TimeArray, EachMilitaryRankRewardsOnce) {
    serve(120, {{"1", 1}, {"2", 0}});
    // The points reach three ranks; the first is taken, and the third counts as open though it has
    // no entry.
    EXPECT_EQ(userProxy.getMilitaryRankRewardCount(), 2);
    cls::SceneMilitaryRank.push();
    client.wait(0.5);
    look("military_ranking");
    EXPECT_TRUE(client.sees(userProxy.name));
    tap("tab_ladder");
    look("military_ladder");

    tap("rank_1/btn_chest");  // taken
    EXPECT_EQ(std::ranges::count(sent, "CS_GET_MILITARY_REWARD_MATRIX"), 0);
    tap("rank_2/btn_chest");
    client.wait(4);
    expectSameBag();
    EXPECT_EQ(userProxy.getMilitaryRankRewardCount(), 1);
    tap("rank_2/btn_chest");
    // Still one: after the reward the chest sends no second request.
    EXPECT_EQ(std::ranges::count(sent, "CS_GET_MILITARY_REWARD_MATRIX"), 1);

    tap("rank_4/btn_chest");  // ahead: it only tells what is in it, all of it
    look("military_preview");
    EXPECT_TRUE(shows("RewardPop"));
    EXPECT_EQ(std::ranges::count(sent, "CS_GET_MILITARY_REWARD_MATRIX"), 1);
    // Asked past the client, the server refuses a rank not yet reached as well.
    EXPECT_FALSE(server.ask("CS_GET_MILITARY_REWARD_MATRIX", {{"index", 4}})["rewards"]);
}

TEST_F(TimeArray, ABeatenStageLeavesAChest) {
    player.army = {{42300005, 200'000}};
    login();
    cls::SceneTimeArray.push();
    client.wait(0.5);
    look("trial");
    // Stage 2 cannot be fought before stage 1; the touch only brings a message.
    tap("stage_2/plate");
    EXPECT_TRUE(client.sees(text(109381)));
    fight();
    look("trial_won");
    EXPECT_TRUE(cls::SceneTimeArray.isRunning());
    EXPECT_TRUE(client.sees(text(102139)));
    EXPECT_EQ(server.ask("CS_GET_MATRIX_INFO")["matrixRankScore"].num(), 15);
    tap("btn_ok");
    client.wait(1);
    look("trial_chest");
    tap("stage_1/btn_chest");
    client.wait(4);
    expectSameBag();
    // 2 is a chest taken, 1 a stage beaten with its chest left, 0 one not beaten.
    EXPECT_EQ(server.ask("CS_GET_MATRIX_INFO")["matrixData"]["states"][0].num(), 2);

    // He leaves the next chest shut; the trial ends, and another begins.
    server.ask("CS_FIGHT_MATRIX", {{"armys", R"({"42300005": 150000})"}});
    server::Event::find(40009)->hasten(1);
    live(2);
    const Value next = server.ask("CS_GET_MATRIX_INFO");
    EXPECT_EQ(next["matrixData"]["curIndex"].num(), 0);
    // The score outlives the trial: 15 for the first stage and 16 for the second.
    EXPECT_EQ(next["matrixRankScore"].num(), 31);
    std::vector<Value> prizes;
    for (Value mail : player.more["mails"])
        if (mail["title"].num() == 122252) prizes.push_back(mail);
    // ASSERT, since both are indexed below; the chest's mail comes first in the list.
    ASSERT_EQ(prizes.size(), 2u) << "of his place, and the chest";
    EXPECT_EQ(prizes[1]["para1"].num(), next["myRank"].num());
    EXPECT_EQ(prizes[1]["gift"]["200302"].num(), 2);
    EXPECT_EQ(prizes[0]["gift"]["wood"].num(), 10'000);
}

// The empty storage of crystals leads to the trial.
TEST_F(TimeArray, BringsCrystals) {
    player.army = {{42300005, 200'000}};
    login();
    auto crystals = [this] {
        // The request comes first, so that whatever the server changes on it is in the count.
        server.ask("CS_GET_PLAYER_ONE_INFO", {{"typeName", "storage"}});
        return player.crystals.size();
    };
    const size_t before = crystals();
    // Each stage is fought before its chest is asked for. Five chests give one crystal in all.
    for (int stage = 1; stage <= 5; ++stage) {
        server.ask("CS_FIGHT_MATRIX", {{"armys", R"({"42300005": 100000})"}});
        server.ask("CS_GET_REWARD_MATRIX", {{"index", stage}});
    }
    EXPECT_EQ(crystals(), before + 1);
}

TEST_F(TimeArray, WhatHasFallenInADefeatStaysFallen) {
    player.army = {{42300001, 200}};
    login();
    const Value before = server.ask("CS_GET_MATRIX_INFO")["matrixData"];
    cls::SceneTimeArray.push();
    client.wait(0.5);
    fight();
    look("trial_lost");
    EXPECT_TRUE(client.sees(text(122267)));
    const Value after = server.ask("CS_GET_MATRIX_INFO");
    EXPECT_EQ(after["matrixRankScore"].num(), 0);
    // The losses in curArmy stay though he was beaten, while armySum keeps the strength from the
    // beginning.
    EXPECT_NE(after["matrixData"]["curArmy"].json(), before["curArmy"].json());
    EXPECT_EQ(after["matrixData"]["armySum"].num(), before["armySum"].num());
}

TEST_F(TimeArray, OnlyTheFirstOtherFormationIsFree) {
    cls::SceneTimeArray.push();
    client.wait(0.5);
    tap("stage_1/plate");
    look("formation");
    const int64_t gold = player.gold;
    const std::string total = read("txt_total");
    tap("btn_change");
    EXPECT_EQ(player.gold, gold);
    EXPECT_NE(read("txt_total"), total);
    EXPECT_EQ(read("txt_price"), "20");
    tap("btn_change");
    EXPECT_EQ(player.gold, gold);  // it asks first
    tap("btn_ok");
    EXPECT_EQ(player.gold, gold - 20);
    expectSameBag();
}

TEST(TimeArrayStages, ThoseWithChestsLeftStayInView) {
    struct {
        // Stages are shown in fives, so first is 1, 6, 11 and so on. At index 5 the current stage
        // is 6, but a third state of 1 is a chest left, which keeps 1 to 5 in view; once all five
        // are 2, the view moves to 6.
        int index;
        std::vector<int> states;
        int first;
    } const cases[] = {{0, {0}, 1}, {4, {1, 1, 1, 1, 0}, 1}, {5, {2, 2, 1, 2, 2, 0}, 1}, {5, {2, 2, 2, 2, 2, 0}, 6},
        {10, {1, 2, 2, 2, 2, 2, 2, 2, 2, 2, 0}, 11},  // only the group before counts
        {30, std::vector<int>(31, 2), 26}};           // all beaten
    for (auto& each : cases) {
        // There are 30 stages. With all beaten, index 30 lies past the end: current is 31, yet the
        // view stays on 26 to 30.
        const StageView view = stagesInView({{"curIndex", each.index}, {"states", server::toValue(each.states)}}, 30);
        EXPECT_EQ(view.first, each.first) << each.index;
        EXPECT_EQ(view.current, each.index + 1);
    }
}

TEST(TimeArrayStages, EachLostFightCostsPointsDownToTheBase) {
    // In this sample a lost fight costs 2: 20 + 10 - 3 * 2 = 24. Eight would give 14, which is
    // raised to the base of 20.
    auto points = [](int fights) { return pointsOfStage({{"basePoint", 20}, {"addPoint", 10}, {"fightNum", fights}}); };
    EXPECT_EQ(points(0), 30);
    EXPECT_EQ(points(3), 24);
    EXPECT_EQ(points(8), 20);
}
