// The events and the benefits, played against the local server.
#include "server/activity/activities.h"

#include "activity/activity.h"
#include "engine/button.h"
#include "engine/notice.h"
#include "model/event.h"
#include "model/global.h"
#include "model/goods.h"
#include "model/hero.h"
#include "model/missions.h"
#include "model/notices.h"
#include "rules/events.h"
#include "tests/play.h"
#include "ui/doors/city.h"
#include "ui/doors/events.h"
#include "ui/doors/lord.h"
#include "ui/doors/shop.h"

using proxy::goodsProxy, proxy::userProxy;

namespace {
// The tests let the player act on the server through player.did, let time pass with live or pass,
// and then look at what the client shows. The helpers wait 0.3 seconds after opening something, so
// that the screen is there before it is touched.
class Activities : public Play {
protected:
    using Play::Play;

    void openEvent(int code) {
        cls::SceneActivityCenter.push(code);
        client.wait(0.3);
    }
    void openBenefit(int page) {
        cls::SceneWelfareCenter.push(page);
        client.wait(0.3);
    }
    // The badge hangs on the entry's icon under a tag of its own, and its first child holds the
    // number. No badge counts as 0, so a test can compare without asking whether there is one.
    int badge(int entry) {
        Node* badge = client.find(fmt::format("entry_{}/img_icon", entry)).child(-112);
        return badge ? int(toNumber(badge->children()[0]->shownText())) : 0;
    }
    void pass(double days) {  // the calendar goes on
        // Parts of a second are cut off: 1.001 days are 86486 seconds. The small surplus carries a
        // test safely over a turn that falls on the full day.
        const int seconds = int(days * day::SECONDS);
        live(seconds, seconds);
    }
    void choose(int words) {
        Node* node = robot::findLabelled(text(words));
        // A failed assertion leaves only this helper, not the test that called it.
        ASSERT_TRUE(node) << text(words);
        robot::tap(*node);
        client.wait(0.3);
    }
};
// The same helpers, but Play is started with another argument, for tests of a player's first seven
// days.
class FirstWeek : public Activities {
protected:
    FirstWeek() : Activities("77newfree") {}
};
}  // namespace

TEST_F(Activities, ListsWhatRunsNow) {
    const int64_t now = proxy::now() * 1000;
    // Times are in milliseconds from now. With 5000 to prepare, an event that begins in 4000 is
    // listed and one that begins in 5000 is not yet; one that ends at 0 is already over.
    struct {
        const char* key;
        int64_t begin, end;  // from now on
        // Entries that aren't timed get neither code nor prepareTime. Of these 100006 is listed
        // although its end has passed, while 90007 and "feast" are not although they are running.
        bool isListed, isTimed = true;
    } cases[] = {{"90001", -1000, 1000, true}, {"90002", 4000, 9000, true},  // it is being prepared
        {"90003", 5000, 9000, false}, {"90004", -1000, 0, false},            // it is over
        {"100005", -9000, -1000, false}, {"100006", -9000, -1000, true, false}, {"90007", -1000, 1000, false, false},
        {"feast", -1000, 1000, false, false}};
    for (auto& each : cases) {
        Value entry{{"beginTime", now + each.begin}, {"endTime", now + each.end}};
        if (each.isTimed) entry = entry.with("code", toNumber(each.key)).with("prepareTime", 5000);
        // Each case is asked alone, so the size is 0 or 1 and can be compared with isListed.
        const auto running = runningActivities({{"activity", Value::map({{each.key, entry}})}});
        EXPECT_EQ(running.size(), each.isListed) << each.key;
        for (auto& activity : running) EXPECT_EQ(activity.code, toNumber(each.key));
    }
}

TEST_F(Activities, OpensThePanelAskedFor) {
    // One panel has to replace the other: after the tap the button of the first must be gone.
    openEvent(90030);
    EXPECT_TRUE(shows("btn_draw"));
    tap("entry_100001");
    EXPECT_TRUE(shows("btn_go"));
    EXPECT_FALSE(shows("btn_draw"));
    openEvent(90777);  // isn't held now
    EXPECT_FALSE(shows("entry_100001"));
    EXPECT_TRUE(client.sees(text(4300034)));
}

TEST_F(Activities, PaysForTasks) {
    constexpr int HUNT = 100001, STEADY = 900001, SPEED_UP = 200201;
    player.did(Deed::Monsters, 0, 20);  // two of its tasks
    // The deed happens on the server; this second lets the client hear of it.
    live(1);
    EXPECT_EQ(global.taskCompleteCount, 2);

    client.show<Scene>();
    openEvent(HUNT);
    // The same count is checked in three places: in the global sum, on the badge, and in the goods
    // of client and server. One claim has to move them all.
    EXPECT_EQ(badge(HUNT), 2);
    const int64_t held = goodsProxy.getGoodsNum(SPEED_UP);
    tap("btn_claim");
    EXPECT_GT(goodsProxy.getGoodsNum(SPEED_UP), held);
    EXPECT_EQ(player.tools[SPEED_UP], goodsProxy.getGoodsNum(SPEED_UP));
    EXPECT_EQ(global.taskCompleteCount, 1);
    EXPECT_EQ(badge(HUNT), 1);
    EXPECT_TRUE(client.sees(text(101226)));

    // A goal that is always there is shared first; it doesn't count among the events'.
    tap(fmt::format("entry_{}", STEADY));
    const int ready = badge(STEADY);
    EXPECT_GT(ready, 0);
    choose(109411);
    // Sharing leads out of the activity centre, so it has to be opened again before the claim.
    EXPECT_FALSE(cls::SceneActivityCenter.isRunning());
    openEvent(STEADY);
    choose(133005);
    EXPECT_EQ(badge(STEADY), ready - 1);
    // The claim takes one off its own badge but leaves the sum of the events alone.
    EXPECT_EQ(global.taskCompleteCount, 1);
}

TEST_F(Activities, SendsNobodyToTasksThatDontCountYet) {
    constexpr int HUNT = 100001;
    server::Event::find(HUNT)->hasten(60);
    // One second past the turn the old round is over and the new one hasn't begun, so a text
    // stands where the button would be.
    live(61);  // its next round is announced
    openEvent(HUNT);
    EXPECT_TRUE(client.sees(text(-2103)));
    EXPECT_FALSE(shows("btn_go"));
    live(day::SECONDS, day::SECONDS);
    client.wait(1.5);
    // The panel isn't opened again: the one already open has to notice the beginning.
    EXPECT_TRUE(shows("btn_go"));
}

TEST_F(Activities, DrawsTheWholeTreasure) {
    openEvent(90030);
    auto& button = static_cast<Button&>(client.find("btn_draw"));
    client.tap("btn_draw");  // without a key
    // A tap without a key must not lock the button, as no draw follows that would free it.
    EXPECT_TRUE(button.enabled());
    for (size_t won = 0; won < treasure::KEYS.size(); ++won) {
        // The player gets exactly the keys that the next draw costs. None may be left afterwards,
        // which proves the price of each step.
        player.tools[treasure::KEY] = treasure::keysFor(won);
        // The tools were changed behind the client's back, so it is handed the new list.
        goodsProxy.setData(player.toolList());
        client.tap("btn_draw");
        // While the draw runs the button is locked, so a second tap can't spend more.
        EXPECT_FALSE(button.enabled());
        // The draw has to be over by then, or the next round would tap a locked button.
        client.wait(5.5);
        EXPECT_EQ(goodsProxy.getGoodsNum(treasure::KEY), 0);
        EXPECT_EQ(userProxy.heavenRewardsWon.size(), won + 1);
    }
    // After the last prize it stays locked, since nothing is left to win.
    EXPECT_FALSE(button.enabled());
}

TEST_F(Activities, RewardsThreeDaysOfBuyingGold) {
    constexpr int RELAY = 90029;
    // It starts one second into a new day, so that the purchases of one round can't fall on two
    // days.
    setWallTime(day::end(wallTime()) + 1000);
    for (int day = 1; day <= 3; ++day) {
        // The goal is 3000 a day: 2999 must not be enough, and one more has to be.
        player.did(Deed::BuyGold, 0, 2999);
        openEvent(RELAY);
        EXPECT_EQ(badge(RELAY), 0);
        player.did(Deed::BuyGold, 0, 1);
        openEvent(RELAY);
        EXPECT_EQ(badge(RELAY), 1);
        // On the third day the list has to be dragged before the button can be tapped.
        if (day == 3) robot::drag({320, 150}, {320, 450});
        choose(133005);
        EXPECT_EQ(badge(RELAY), 0);
        EXPECT_TRUE(client.sees(fmt::format("{}/3", day)));
        // No day passes after the third, so the last request still falls on the day that completes
        // the row.
        if (day < 3) pass(1);
    }
    const int64_t held = player.tools[200002];
    // This goes straight to the server, so the gain is looked up in player.tools and not in the
    // client's goods.
    EXPECT_TRUE(server.ask("CS_GET_CONTINUOUS_RECHARGE_REWARD", {{"index", 6}})["rewards"]);
    EXPECT_EQ(player.tools[200002], held + 1);
}

TEST_F(Activities, SendsThePrizesOfAContest) {
    constexpr int LORDS = 50000, ALLIANCES = 60000, SHIELD = 200413;
    for (int contest : {LORDS, ALLIANCES}) server::Event::find(contest)->hasten(0);
    player.usingGoods[SHIELD] = INT64_MAX;  // defending his city would count in another stage
    pass(2.001);                            // its rest is over, and it is the first day: gathering counts
    player.did(Deed::Gather, 10001, 200'000);
    player.did(Deed::Monster, 5, 10);  // doesn't, today
    openEvent(LORDS);
    // Gathering gives one point apiece here, and the ten monsters add nothing, so the score is
    // exactly what was gathered.
    EXPECT_EQ(proxy::eventProxy.score, 200'000);
    EXPECT_EQ(proxy::eventProxy.getStage(), 1);
    EXPECT_TRUE(client.sees("100%"));
    EXPECT_TRUE(client.sees("39.2%"));

    // The prizes come by mail and are told apart by the title. Each call reads the mails anew, so
    // it can be repeated after time has passed.
    auto prizes = [&](int contest) {
        std::vector<Value> found;
        for (Value mail : player.more["mails"])
            if (mail["title"].num() == contest) found.push_back(mail["gift"]);
        return found;
    };
    constexpr int OF_LORDS = 105842, OF_ALLIANCES = 6403020;
    EXPECT_TRUE(prizes(OF_LORDS).empty());
    // The alliance may have prizes from before, so only the increase is checked later.
    const size_t before = prizes(OF_ALLIANCES).size();
    player.did(Deed::Gather, 10001, 100'000'000);
    pass(1);
    // This has to stop the test if it fails, since the next line reads the first prize.
    ASSERT_EQ(prizes(OF_LORDS).size(), 1u);
    EXPECT_GE(prizes(OF_LORDS)[0]["200028"].num(), 1);
    client.wait(2);
    EXPECT_EQ(proxy::eventProxy.getStage(), 2);  // its page goes on by itself
    EXPECT_TRUE(shows("btn_points"));
    pass(4);
    // The second look comes half a day later and must find the same numbers: no prize may be sent
    // twice.
    for (int look = 0; look < 2; ++look, pass(0.5)) {
        EXPECT_EQ(prizes(OF_LORDS).size(), 2u) << "of the only stage in which he has moved, and of the whole";
        EXPECT_EQ(prizes(OF_ALLIANCES).size(), before + 6) << "his allies have moved in all of them";
    }
    const Value past = server.ask("Event_Get_Total_Rank")["rankInfo"][0]["info"];
    EXPECT_EQ(past[0]["name"].text(), player.name);
    openEvent(LORDS);  // it rests
    EXPECT_TRUE(client.sees(text(105847)));
}

// The server's answers are overlaid with a hugely negative number, and each screen still has to
// come up with its button.
TEST_F(Activities, AbsurdAnswersAreShownSomehow) {
    constexpr int64_t ABSURD = -2'000'000'000;
    const Value state{{"state", ABSURD}};
    server.additions = {{"CS_GET_CONTINUOUS_RECHARGE_INFO", {{"states", Value::list({state, state, state})}}},
        {"CS_GET_SUB_REWARD", {{"subCard", {{"30004", state}}}}}};
    openEvent(90029);
    EXPECT_TRUE(shows("btn_box"));
    cls::LayerPackageDetail.show();
    client.wait(0.3);
    EXPECT_TRUE(shows("btn_action"));
    constexpr int QUEST = 5000009;
    proxy::dailyRewardProxy.setData({{"items", {{std::to_string(QUEST), {{"value", ABSURD}}}}}});
    cls::DetailReward.show(QUEST);
    EXPECT_TRUE(shows("btn_go"));
}

// However far the client's clock is ahead.
TEST_F(Activities, AContestTurnsWithTheServersClock) {
    constexpr int LORDS = 50000;
    const auto* contest = server::Event::find(LORDS);
    contest->hasten(0);
    proxy::systemProxy.start();
    // Four clocks and three turns make twelve rounds. The client must not stay in the old stage
    // because its own clock reached the turn before the server's did.
    for (int ahead = 0; ahead <= 3; ++ahead)
        for (auto [turn, stage] : {std::pair{contest->begin(), 1}, {contest->begin() + DAY, 2}, {contest->end(), 0}}) {
            SCOPED_TRACE(fmt::format("{} s ahead, stage {}", ahead, stage));
            // The round starts 3.9 seconds before the turn, or 3.0 when the client is 3 seconds
            // ahead. The eight seconds that follow lead past the turn in each case.
            setWallTime(turn - 3900 + ahead * 300);
            login();
            openEvent(LORDS);
            // It comes after the login, so that the client counts on from the shifted time.
            proxy::systemProxy.setServerTime(wallTime() / 1000 + ahead);
            for (int tenth = 0; tenth < 80; ++tenth) {
                // Both clocks go on in equal steps of a tenth, so the lead stays the same.
                setWallTime(wallTime() + 100);
                client.wait(0.1);
            }
            EXPECT_EQ(proxy::eventProxy.getStage(), stage);
            EXPECT_EQ(shows("btn_points"), stage > 0);
            // Stage 0 is the rest after the contest: no points to show, but the text about the
            // next one.
            EXPECT_EQ(client.sees(text(105847)), stage == 0) << "a new contest is near";
        }
}

TEST_F(Activities, HarvestBasketsLieInFullLoads) {
    constexpr int BASKET = 200806;
    server::Event::find(90008)->hasten(0);
    const int64_t held = player.tools[BASKET];
    player.did(Deed::Gather, resource::food.field, 1'000'000);
    // A million gathered gives ten baskets, one for each 100,000.
    EXPECT_EQ(player.tools[BASKET], held + 10);
}

TEST_F(Activities, FreeFlowersLeadToTheLastChest) {
    server::Event::find(40004)->hasten(0);
    pass(1.001);  // its rest is over
    int64_t given = 0;
    // Each day all free flowers are used up before the next begins. The count in the reply is a
    // running total, so only the last one is kept: 25 after five days.
    for (int day = 0; day < 5; ++day, pass(1))
        while (server.ask("CS_FLOWER_INFO")["freeCount"].num() > 0)
            given = server.ask("CS_FLOWER_CLICK")["count"].num();
    EXPECT_EQ(given, 25);
    EXPECT_GE(player.tools[200414], 1);
}

TEST_F(Activities, PaysBenefits) {
    // The numbers are those of the entries, so "entry_4" below is Days and "entry_5" is Castle.
    enum Page { Cards = 1, Supplies, Fund, Days, Castle };
    // Some days bring more than goods.
    const Value piece = server.ask("CS_EIGHT_DAY_LOGIN_RE", {{"item", 3}}),
                hero = server.ask("CS_EIGHT_DAY_LOGIN_RE", {{"item", 8}});
    EXPECT_EQ(piece["equip"]["quality"].num(), 2);
    // The client hasn't heard of the new hero yet, so the reply has to hold more heroes than it
    // knows. The login below brings it up to date.
    EXPECT_GT(hero["heros"].size(), proxy::heroProxy.getHeros().size());
    EXPECT_EQ(hero["tools"].json(), player.toolList().json());
    hear();
    login();

    openBenefit(Supplies);
    EXPECT_EQ(badge(Supplies), 1);
    const int64_t held = goodsProxy.getGoodsNum(200201);
    tap("btn_collect");
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), held + 2);
    EXPECT_EQ(badge(Supplies), 0);
    // The second tap must change nothing: supplies are given once a day.
    tap("btn_collect");  // nothing more today
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), held + 2);
    client.wait(3);

    tap("entry_4");
    const int days = badge(Days);
    tap("btn_claim");
    EXPECT_EQ(badge(Days), days - 1);
    tap("entry_5");
    const int ready = badge(Castle);
    tap("btn_claim");
    EXPECT_EQ(badge(Castle), ready - 1);

    tap("entry_3");
    EXPECT_EQ(badge(Fund), 0);
    tap("btn_buy");
    tap("btn_pay");
    // The purchase takes a while, so the test waits for the button that it brings instead of for a
    // fixed time.
    client.waitFor([this] { return shows("btn_claim"); });
    EXPECT_FALSE(shows("btn_buy"));
    const int levels = badge(Fund);
    const int64_t gold = userProxy.stock(resource::gold);
    tap("btn_claim");
    EXPECT_EQ(badge(Fund), levels - 1);
    EXPECT_GT(userProxy.stock(resource::gold), gold);
    // The client's gold has to agree with the server's after the claim, not merely have grown.
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
}

TEST_F(FirstWeek, HasSevenDaysOfQuests) {
    player.did(Deed::Monsters, 0, 5);
    live(1);
    EXPECT_EQ(userProxy.getSevenTaskCompleteCount(), 1);
    openEvent(0);
    EXPECT_EQ(badge(SEVEN_DAYS), 1);
    tap("btn_day3");  // still locked
    // The tap on the locked day has to leave the open page where it was, with its reward still to
    // be claimed.
    EXPECT_TRUE(shows("btn_claim"));
    tap("btn_claim");
    EXPECT_EQ(badge(SEVEN_DAYS), 0);
    EXPECT_EQ(userProxy.sevenCompleteCount, 0);

    pass(2);
    login();
    // The page stays open across the login, and this notice is what tells it to show the new day.
    fire(notice::LOGGED_IN_AGAIN);
    client.wait();
    EXPECT_TRUE(client.sees("5/5"));  // monsters of the first days count
    tap("btn_day1");
    tap("btn_day3");
    EXPECT_TRUE(shows("btn_claim"));
    // Eight days have passed in all, so the week is over and its entry has to be gone.
    pass(6);
    login();
    openEvent(0);
    EXPECT_FALSE(shows(fmt::format("entry_{}", SEVEN_DAYS)));
}

// Whether the server tells the new count after a claim or not.
TEST_F(FirstWeek, EachClaimTakesOneOffTheBadge) {
    constexpr int HUNT = 100001;
    player.did(Deed::Monsters, 0, 20);
    player.did(Deed::Gather, resource::wood.field, 1000);
    live(1);
    // The deeds complete four tasks, two of each event. The sum of both counts has to fall by
    // exactly one with every claim, down to 0.
    int waiting = 4;
    auto claimOne = [&](int event) {
        openEvent(event);
        tap("btn_claim");
        live(1);
        EXPECT_EQ(userProxy.getSevenTaskCompleteCount() + global.taskCompleteCount, --waiting) << event;
    };
    for (int event : {HUNT, SEVEN_DAYS}) claimOne(event);
    // From here on the client hears nothing from the server unasked, so it has to lower the count
    // by itself.
    server.onPush = [](int, const Value&) {};
    for (int event : {HUNT, SEVEN_DAYS}) claimOne(event);
}

TEST_F(FirstWeek, TheSuppliesBeginAnewAfterIt) {
    for (int day = 1; day <= 7; ++day) {
        // The days are counted from 1 to 7 as long as he logs in on each of them, and after the
        // seventh the client starts from 0.
        EXPECT_EQ(server.ask("Reward_Continue_Login")["continuousLoginRewardCount"].num(), day);
        pass(1);
        login();
    }
    EXPECT_EQ(userProxy.continuousLoginRewardCount, 0);
}

TEST_F(FirstWeek, WhatHeHasReachedComesByMailWhenTheTimeIsUp) {
    constexpr int QUESTS = 133218, OPENING = 2000288, HUNT = 6403011, HUNT_EVENT = 100001;
    // Three ends are spread over the days: the opening after three, the hunt after four and the
    // week after seven. The looks at 2.9, 3.1 and 8.1 days fall between them or after them.
    server::Event::find(HUNT_EVENT)->hasten(4 * day::SECONDS);
    live(1);
    player.did(Deed::Monsters, 0, 10);
    player.did(Deed::Raid);
    server.ask("CS_SEVENDAY_REWARD", {{"taskCode", 2}});  // of the first day: three monsters
    // It gives an empty value while no such mail has come, so that can be checked as well.
    auto left = [&](int title) {
        for (Value mail : player.more["mails"])
            if (mail["title"].num() == title) return mail["gift"];
        return Value();
    };
    pass(2.9);
    EXPECT_FALSE(left(OPENING));
    pass(0.2);
    EXPECT_EQ(left(OPENING)["200201"].num(), 10);
    EXPECT_FALSE(left(HUNT));
    pass(5);
    EXPECT_EQ(left(HUNT)["200201"].num(), 2);
    EXPECT_EQ(left(QUESTS)["200061"].num(), 5) << "five monsters";
    EXPECT_FALSE(left(QUESTS)["200330"]) << "he had claimed it";
}

TEST_F(FirstWeek, WinsHisOpeningTasks) {
    constexpr int RAID = 2520528;
    cls::SceneMain.push();
    cls::SceneActivity.push();
    client.wait(0.3);
    EXPECT_FALSE(shows("btn_finish"));
    player.did(Deed::Raid);
    live(1);
    client.wait();
    const int64_t held = goodsProxy.getGoodsNum(200201);
    tap("btn_finish");
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), held + 10);
    // The client marks the claimed task with -2.
    EXPECT_EQ(userProxy.events[RAID], -2);
    // Only the client's clock is moved, to the very end of the opening; its page then has to give
    // way to the main scene.
    proxy::systemProxy.setServerTime(userProxy.firstLoadTime + OPENING_TIME);
    client.wait(1.5);
    EXPECT_TRUE(cls::SceneMain.isRunning());
}

TEST_F(Activities, TellsOfTheKingdomsAge) {
    Value reply = server.ask("GET_OPEN_CASTLE_LEL_INFO");
    cls::SceneOpenCastleLevel.show(reply["openCastleInfo"], reply["receiveFlag"]);
    client.wait();
    const int64_t held = goodsProxy.getGoodsNum(200202);
    tap("SceneOpenCastleLevel/btn_claim");
    // Two come with the claim, and the state goes to 0, so it can't be claimed again.
    EXPECT_EQ(goodsProxy.getGoodsNum(200202), held + 2);
    EXPECT_EQ(userProxy.kingLevelState, 0);
    client.wait(3);
    tap("SceneOpenCastleLevel/btn_close");
    EXPECT_GT(userProxy.kingLevelCode, 0);

    // The server's calendar is set forward to a later age, and the same screen is opened with the
    // new reply.
    server::realm().calendar[137201].number = 3;
    reply = server.ask("GET_OPEN_CASTLE_LEL_INFO");
    cls::SceneOpenCastleLevel.show(reply["openCastleInfo"], reply["receiveFlag"]);
    client.wait();
    tap("SceneOpenCastleLevel/btn_claim");
    // In the first round the code stayed above 0 after closing; here it falls to 0 with the claim.
    EXPECT_EQ(userProxy.kingLevelCode, 0) << "nothing more is to come";
    client.wait(3);
    tap("SceneOpenCastleLevel/btn_close");

    // An empty reply must still give a screen: it shows 99 in its text and has no button to a next
    // age.
    cls::SceneOpenCastleLevel.show(Value::map({}), Value());  // the last age, of which nothing is known
    client.wait();
    EXPECT_TRUE(client.sees(text(137027)));
    EXPECT_TRUE(client.sees(text(109401, 99)));
    EXPECT_FALSE(shows("btn_next"));
}
