/*
 * Tests chapters, missions and daily chests, from the client's side and from the server's. The
 * client tests put ready replies into FakeServer, tap and check the request that went out, the
 * stocks and the texts; the MissionServer tests send requests to a LocalServer and look at its
 * replies and its player's counts. On both sides a task's state of -1 means done and waiting to be
 * claimed, -2 claimed, and 0 or more how far it has come. On the server the counts are read after
 * a request that follows the deeds.
 */
#include "engine/bars.h"
#include "engine/button.h"
#include "engine/timer.h"
#include "model/global.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/missions.h"
#include "model/notices.h"
#include "model/user.h"
#include "server/world/campaign.h"
#include "tests/client.h"
#include "tests/fakeserver.h"
#include "tests/localserver.h"
#include "ui/cells/mission.h"
#include "ui/doors/city.h"
#include "ui/doors/lord.h"

using namespace proxy;

struct Chapter : testing::Test {
    Chapter() {
        global.view = RootView::City;
        guideProxy.setData(Guide::CHAPTER_END, 1);
        client.show<SceneBase>();
    }
    // With the tasks that a real server would send.
    void open(const std::string& missions, int state = 1) {
        Value info{{"code", 108957}, {"desc", 6509001}, {"state", state}, {"total", 6}};
        server.replies["New_Guide_Mission"] = Value{{"capitalInfo", info}, {"indexInt", 1}, {"totalInt", 3},
            {"unlocklv", 4}, {"missions", Value::parse(missions)}, {"rewards", {{"200201", 5}, {"gold", 50}}}};
        cls::LayerNewGuideTask.show(Vec2{100, 200});
        client.wait(0.5);
    }
    Button& button(std::string_view name) { return static_cast<Button&>(client.find(name)); }

    Client client;
    FakeServer server;
};

TEST_F(Chapter, ItsTasksLeadOnOrAreClaimed) {
    open(
        R"([{"3000007": {"state": -1, "reward": {"exp": 360}}}, {"3000002": {"state": -2}}, {"3000004": {"state": 1}}])");
    EXPECT_TRUE(client.sees("A New Lord"));
    EXPECT_TRUE(client.sees("(3/3)"));
    EXPECT_TRUE(client.sees("(1/2)"));
    EXPECT_FALSE(button("receiveall_btn").enabled()) << "one is under way";
    director().back();
    client.wait(0.5);
    ASSERT_TRUE(robot::find("receiveall_btn")) << "the back key leaves it open";

    // What flies is the gain, not the new total that the reply carries.
    userProxy.setStock(resource::gold, 1000);
    Node& header = director().running()->add<Node>();
    header.setName("node_header");
    for (auto* counter : {"icon_gold", "icon_food", "progress_exp"}) header.add<Node>().setName(counter);
    server.replies["CS_GET_GUILD_REWARD_ONE"] = Value::parse(R"({"gold": 1040, "food": 2500, "exp": 60, "lv": 2,
        "tools": [{"code": 200201, "num": 3}], "capital": 6, "total": 6})");
    client.tap("task_lj");
    EXPECT_EQ(server.last("CS_GET_GUILD_REWARD_ONE")["missionCode"].num(), 3000007);
    EXPECT_EQ(userProxy.stock(resource::gold), 1040);
    EXPECT_EQ(userProxy.getUserLevel(), 2);
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), 3);
    client.wait(0.6);
    // Gold goes from 1,000 to 1,040, hence +40. The reply's exp of 60 is no gain either; the 360
    // come from the reward named with the task.
    EXPECT_TRUE(client.sees("+40"));
    EXPECT_TRUE(client.sees("+360"));
    EXPECT_TRUE(client.sees("+2,500"));
    client.wait(4);

    server.replies["New_Guide_Mission"] = server.replies["New_Guide_Mission"].with(
        "missions", Value::parse(R"([{"3000001": {"state": -2}}, {"3000004": {"state": 1}}])"));
    // The push tells that a task is done; the open layer has to ask for its tasks again and so
    // gets the changed reply.
    dispatchPush(13002, {{"code", 3000001}, {"step", -1}, {"capitalInfo", {{"code", 108957}, {"state", 2}}}});
    client.wait();
    EXPECT_TRUE(client.sees("(2/2)")) << "it was done meanwhile";
    client.wait(1);

    // visitCity takes a plain function, so its lambda can't capture and needs a static to write
    // to. The old function goes back in at the end, for the tests that follow.
    static int wanted;
    auto* before = std::exchange(visitCity, [](const CityVisit& visit) { wanted = visit.build; });
    client.tap("task_lj");  // the next one is still to be done
    client.wait(0.5);
    EXPECT_FALSE(robot::find("receiveall_btn"));
    EXPECT_EQ(wanted, 415000);
    visitCity = before;
}

TEST_F(Chapter, ItsRewardComesWithTheNextOne) {
    open(R"([{"3000001": {"state": -1}}, {"3000002": {"state": -2}}])");
    server.status = 500;
    client.tap("receiveall_btn");
    ASSERT_TRUE(button("receiveall_btn").enabled()) << "after a failure it can be tried again";
    server.status = 200;
    // The reply names the same five items twice, as added and as reward, and the gold as a total
    // of 550 with 50 of it new. They may be counted once: five items, not ten.
    server.replies["CS_GET_GUILD_REWARD"] = Value::parse(R"({"addTools": {"200201": 5}, "gold": 550, "steel": 7,
        "capitalInfo": {"code": 108958, "state": 0}, "capitalChange": 2, "rewards": {"200201": 5, "gold": 50}})");
    client.wait(3);
    client.tap("receiveall_btn");
    client.wait(1);
    EXPECT_EQ(server.last("CS_GET_GUILD_REWARD")["capital"].num(), 108957);
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), 5);
    EXPECT_EQ(userProxy.stock(resource::steel), 7);
    EXPECT_EQ(userProxy.getCapitalInfo()["code"].num(), 108958);
    EXPECT_TRUE(client.sees("Chapter finished!"));
    client.tap("btn_confirm");
    client.wait(0.7);
    EXPECT_TRUE(client.sees("Chapter 2")) << "announced once the city is back";
    client.wait(3);
    EXPECT_FALSE(client.sees("Chapter 2"));
}

TEST_F(Chapter, ALockedOneShowsWhatItNeeds) {
    open("[]", -2);
    EXPECT_TRUE(client.sees("Raise your castle to level 4 (now 1)"));
    EXPECT_FALSE(robot::find("receiveall_btn"));
}

TEST_F(Chapter, IsAnnouncedOnce) {
    guideProxy.setData(Guide::CHAPTER_END, 2);
    guideProxy.setChapterStep(2);
    EXPECT_FALSE(client.sees("Chapter 2"));
    dispatchPush(13002, {{"capitalInfo", {{"code", 109231}, {"state", 0}, {"capitalChange", 3}}}});
    client.wait(0.7);
    EXPECT_TRUE(client.sees("The First March"));
    client.wait(3);
    // A step within a chapter is reported to the server but announces nothing, though the
    // chapter's number is new.
    guideProxy.setChapterStep(7, Guide::CASTLE_LEVEL_UP, 1);
    client.wait(0.5);
    EXPECT_FALSE(client.sees("Chapter 7"));
    client.wait(2);
    EXPECT_EQ(server.last("Guide_Step_Change")["nextGuideID"].num(), Guide::CASTLE_LEVEL_UP);
    EXPECT_EQ(server.last("Guide_Step_Change")["guideChapter"].num(), 7);
}

// Whoever taps the announcement away must not wait in vain for what follows it.
TEST_F(Chapter, WhatFollowsItsAnnouncementComesAlsoAfterATap) {
    int followed = 0;
    cls::LayerNewGuideChapter.show(1, 0, [&] { ++followed; });
    client.wait(0.7);
    // The tap comes while the announcement stands, and its own end would come later: the callback
    // must run for one of the two, not for both and not for neither.
    robot::tap({320, 800});
    client.wait(4);
    EXPECT_EQ(followed, 1);
}

struct Missions : Chapter {
    static void have(const std::string& missions) { missionsProxy.setData(Value::parse(missions)); }
};

TEST_F(Missions, AreClaimedAgainAfterAFailure) {
    have(R"({"2300102": -1, "2100103": 1})");
    cls::SceneTask.push(1);
    client.wait(0.1);
    EXPECT_TRUE(client.sees("Recommended"));
    EXPECT_TRUE(client.sees("1/3"));
    server.status = 500;
    client.tap("btn_claim");
    client.wait(3);
    server.status = 200;
    // showMissions replaces the whole list, so the claimed mission vanishes by being left out and
    // the next one takes its place.
    server.replies["Mission_Complete"] =
        Value::parse(R"({"food": 4000, "gold": 40, "exp": 5, "lv": 1, "showMissions": {"2300103": -1, "2100103": 1}})");
    client.tap("btn_claim");
    EXPECT_EQ(server.last("Mission_Complete")["missionCode"].num(), 2300102);
    EXPECT_EQ(userProxy.stock(resource::food), 4000);
    client.wait(3);
    EXPECT_TRUE(client.sees("Raise the castle to level 3"));
    client.tap("btn_claim");  // the same button, of the mission that took the place
    EXPECT_EQ(server.last("Mission_Complete")["missionCode"].num(), 2300103);
}

// The popup is gone by the time of the reply, and so may be the screen.
TEST_F(Missions, TheClaimOfADetailCountsWithoutTheScreen) {
    have(R"({"2105501": -1, "2100103": 1})");
    cls::TaskDetail.show(2105501);
    client.wait(0.1);
    // Requests are caught and held in arrive, to be sent on after the popup has closed. The inner
    // lambda copies its parameters, which are references and may be gone by then.
    auto transport = Request::transport;
    std::function<void()> arrive;
    Request::transport = [&](const std::string& url, const std::string& body, const Request::Answer& reply) {
        arrive = [=] { transport(url, body, reply); };
    };
    server.replies["Mission_Complete"] = Value::parse(R"({"wood": 900, "showMissions": {"2100103": 1}})");
    client.tap("btn_claim");
    EXPECT_FALSE(robot::find("btn_claim"));
    arrive();
    // Put back before the test ends, as the catching lambda refers to arrive, a local variable.
    Request::transport = transport;
    EXPECT_EQ(userProxy.stock(resource::wood), 900);
    EXPECT_EQ(missionsProxy.getMissions().size(), 1u);
}

TEST_F(Missions, AskForAVisit) {
    // At 0 the button sends the visit instead of a claim; the reply turns the state to -1, and the
    // same button then claims.
    have(R"({"2900102": 0, "2100103": 1})");
    cls::TaskDetail.show(2900102);
    client.wait(0.1);
    server.replies["FinishFaceBookTask"] = Value::parse(R"({"showMissions": {"2900102": -1, "2100103": 1}})");
    client.tap("btn_claim");
    EXPECT_EQ(server.last("FinishFaceBookTask")["missionCode"].num(), 2900102);
    EXPECT_TRUE(client.sees("Claim"));
    client.tap("btn_claim");
    EXPECT_EQ(server.last("Mission_Complete")["missionCode"].num(), 2900102);

    cls::TaskDetail.show(2100103);
    client.wait(0.1);
    size_t before = server.sent.size();
    client.tap("btn_claim");
    EXPECT_EQ(server.sent.size(), before) << "not done yet";
}

TEST_F(Missions, ChestsOfTheDayOpenAtTheirPoints) {
    // One chest is open and 75 points are there: enough for the second, not for the third with its
    // 180. A chest that is out of reach can still be looked at, but its button sends nothing.
    dailyRewardProxy.setData(Value::parse(R"({"points": 75, "state": [1], "items": {"5000002": {"value": 130}}})"));
    userProxy.setCastleLevel(1);
    cls::SceneTask.push(2);
    client.wait(0.1);
    EXPECT_TRUE(client.sees("40%"));
    server.replies["Get_DailyReward"] =
        Value::parse(R"({"dailyEvents": {"points": 75, "state": [1, 1]}, "reward": {"food": 500, "200201": 2}})");
    client.tap("dailyboxbg_3");
    client.tap("btn_claim");
    EXPECT_FALSE(server.last("Get_DailyReward")) << "180 points are needed";
    client.tap("btn_close");
    client.tap("dailyboxbg_2");
    client.tap("btn_claim");
    EXPECT_EQ(server.last("Get_DailyReward")["index"].num(), 2);
    EXPECT_EQ(userProxy.stock(resource::food), 500);
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), 2);
    EXPECT_TRUE(dailyRewardProxy.getBoxState(2));
}

// The server counts what the player does, and pays once.
TEST(MissionServer, CountsDeedsForChaptersAndDays) {
    LocalServer server("9new");
    userProxy.setData(server.ask("User_Login"));
    ASSERT_EQ(userProxy.getCapitalInfo()["state"].num(), 0);
    // Nothing is done yet, so both the task and the chapter are refused with -2103, the same
    // answer as for claiming twice.
    EXPECT_EQ(server.ask("CS_GET_GUILD_REWARD_ONE", {{"missionCode", 3000001}})["feedback"].num(), -2103);
    EXPECT_EQ(server.ask("CS_GET_GUILD_REWARD")["feedback"].num(), -2103);

    auto& player = server.player();
    player.at(1)->level = 2;  // the castle
    player.did(Deed::Train, 424000, 20);
    server.ask("Get_DailyReward_Info");
    EXPECT_EQ(player.missions[3000001], -1);
    EXPECT_EQ(player.missions[3000003], -1);
    int64_t gold = player.gold;
    // The reply carries the new total, not the gain of 40.
    EXPECT_EQ(server.ask("CS_GET_GUILD_REWARD_ONE", {{"missionCode", 3000001}})["gold"].num(), gold + 40);
    EXPECT_EQ(server.ask("CS_GET_GUILD_REWARD_ONE", {{"missionCode", 3000001}})["feedback"].num(), -2103);
    // The chapter pays once all its six tasks are claimed, so they are marked as such by hand.
    for (int code = 3000001; code <= 3000006; ++code) player.missions[code] = -2;
    Value reply = server.ask("CS_GET_GUILD_REWARD");
    EXPECT_EQ(reply["capitalChange"].num(), 2);
    EXPECT_EQ(reply["capitalInfo"]["code"].num(), 108958);

    EXPECT_EQ(server.ask("Get_DailyReward", {{"index", 1}})["feedback"].num(), -2103);
    player.did(Deed::Train, 423000, 250);
    player.did(Deed::Monster, 1);
    EXPECT_EQ(server.ask("Get_DailyReward_Info")["dailyEvents"]["points"].num(), 31);
    EXPECT_EQ(server.ask("Get_DailyReward", {{"index", 1}})["reward"]["food"].num(), 18000);
    EXPECT_EQ(server.ask("Get_DailyReward", {{"index", 1}})["feedback"].num(), -2103);
}

TEST_F(Missions, OfTheOtherEditionLeadIntoTheSmithyItself) {
    config::settings.PP = 1;
    constexpr int AT_THE_FORGE = 5000024;
    for (bool isDaily : {false, true}) {
        client.show<SceneBase>();
        if (isDaily) cls::DetailReward.show(AT_THE_FORGE);
        else goToMission(2205101);  // forge something
        client.wait(0.3);
        if (isDaily) client.tap("btn_go");
        client.wait(0.3);
        EXPECT_TRUE(robot::find("Layer_Equipment_Select")) << isDaily;
    }
}

TEST(MissionServer, CountsMarchesAndVisits) {
    LocalServer server("9new");
    server.ask("User_Login");
    auto& player = server.player();
    // Levels 3 and 1 add up to the 4 studies expected below.
    player.research = {{700100, 3}, {700200, 1}};
    // Gathered before the missions exist. The 700 have to turn up in the one that is added
    // afterwards, so the deeds must be kept apart from the missions.
    player.did(Deed::Gather, 10002, 700);
    player.missions = {{3000016, 0}, {3000023, 0}, {3000028, 0}, {2204101, 0}, {2402601, 0}};
    // 4 isn't enough and 5 is: the task goes from 0 to -1 without a count in between.
    server::strongestBeaten(player) = 4;
    server.ask("Get_DailyReward_Info");
    EXPECT_EQ(player.missions[3000016], 700) << "what he did before it was shown counts, too";
    EXPECT_EQ(player.missions[2204101], 0) << "wood is no food";
    EXPECT_EQ(player.missions[2402601], 4) << "studies";
    EXPECT_EQ(player.missions[3000023], 0);
    server::strongestBeaten(player) = 5;
    server.ask("Get_DailyReward_Info");
    EXPECT_EQ(player.missions[3000023], -1);
    // The first of these requests after a login, or a relogin, is the client's own and doesn't
    // count; the second in a row is taken as a visit.
    server.ask("CS_GET_ACTIVITY_INFO");
    EXPECT_EQ(player.missions[3000028], 0) << "the client asks by itself when it enters";
    server.ask("User_Login", {{"relogin", 1}});  // also after a lost line
    server.ask("CS_GET_ACTIVITY_INFO");
    EXPECT_EQ(player.missions[3000028], 0);
    server.ask("CS_GET_ACTIVITY_INFO");
    EXPECT_EQ(player.missions[3000028], -1);
}

TEST(MissionServer, SendsGuestsToTheTavernForNothingEachDay) {
    resetState();
    LocalServer server("9new");
    constexpr int64_t PAUSE = 600'000;
    const int64_t start = wallTime();
    auto free = [&] { return server.ask("CS_HERO_RECRUIT")["heroRecruitInfo"]["freeTimes"].num(); };
    for (int left = 4; left >= 0; --left) {
        // Ten minutes lie between the visits, so they take place from 0:10 to 0:50 of one day and
        // leave 4, 3, 2, 1 and 0 free ones.
        setWallTime(day::midnight(20'000) + (5 - left) * PAUSE);
        EXPECT_EQ(free(), left);
    }
    // The next midnight gives all five back, and the login already says so.
    setWallTime(day::midnight(20'001));
    EXPECT_EQ(server.ask("User_Login")["player"]["heroRecruitInfo"]["freeTimes"].num(), 5);
    EXPECT_EQ(free(), 4);
    setWallTime(start);
}

TEST(MissionServer, GrantsFreeWishesEachDay) {
    LocalServer server("9new");
    auto wish = [&] { return server.ask("Building_Fountain_Wish", {{"resName", "steel"}}); };
    const int64_t gold = server.player().gold;
    for (int i = 0; i < 4; ++i) wish();
    // The fourth wish is the first to be paid, with 2 gold; a day later the free ones are back and
    // the sum stays.
    EXPECT_EQ(server.player().gold, gold - 2) << "three are free";
    setWallTime(wallTime() + DAY);
    wish();
    EXPECT_EQ(server.player().gold, gold - 2);
}
