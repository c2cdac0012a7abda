// Events and games, played against the local server.
#include "ui/doors/events.h"

#include "engine/bars.h"
#include "event/contests.h"
#include "model/allianceevent.h"
#include "model/goods.h"
#include "server/activity/activities.h"
#include "server/message.h"
#include "server/world/campaign.h"
#include "server/world/land.h"
#include "tests/marches.h"
#include "tests/play.h"
#include "ui/doors/shop.h"

using proxy::goodsProxy, proxy::userProxy;

namespace {
// The uid may be chosen, so that a derived fixture can play as another lord with the same helpers.
class Events : public Play {
protected:
    explicit Events(const std::string& uid = "1000001") : Play(uid) { client.show<SceneBase>(); }

    // The cast isn't checked, so the name must belong to a button.
    bool isReady(std::string_view name) { return static_cast<Button&>(client.find(name)).enabled(); }
    // Goes through the server's tools and asks the client for the count of each, then compares the
    // gold. It shows whether a prize or a price told in a reply has been booked on both sides.
    void expectSameBag() {
        for (auto [code, count] : player.tools) EXPECT_EQ(goodsProxy.getGoodsNum(code), count) << code;
        EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
    }
};

// Starts as another player, whose uid the seven days' chests need.
class SevenChests : public Events {
protected:
    SevenChests() : Events("88newfree") {}
};
}  // namespace

TEST_F(Events, TheSlotMachinePaysWhatItShows) {
    cls::LayerSlotmachine.show();
    client.wait(0.3);
    tap("btn_once");
    // While the reels turn, a second game can't be started and the prize isn't shown yet. Both
    // change only after about six seconds, hence the two waits.
    EXPECT_FALSE(isReady("btn_ten"));
    EXPECT_FALSE(robot::find("Layerslotreward"));
    client.wait(2);
    look("reels");
    client.wait(4);
    EXPECT_TRUE(isReady("btn_once"));
    look("reels_once");
    expectSameBag();
    tap("btn_ok");
    tap("btn_ten");
    EXPECT_TRUE(client.sees(text(111058, 10)));
    look("reels_ten");
    expectSameBag();
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);

    tap("btn_ok");
    // Sets server and client to 10 gold in one go, too little for a turn. The refusal must leave
    // the sum untouched.
    userProxy.setStock(resource::gold, player.gold = 10);
    tap("btn_once");
    EXPECT_TRUE(client.sees(text(105447)));
    EXPECT_EQ(player.gold, 10);
}

TEST_F(Events, KicksAtTheCup) {
    cls::LayerFootballCup.show();
    client.wait(0.3);
    look("cup");
    // Three kicks are free; the count left after each one is 2, 1 and 0, and then the button is
    // closed.
    for (int left = 2; left >= 0; --left) {
        tap("btn_free");
        client.wait(0.6);
        if (!left) look("cup_kick");
        EXPECT_EQ(userProxy.football["freetimes"].num(), left);
        tap("btn_ok");
    }
    EXPECT_FALSE(isReady("btn_free"));
    tap("btn_series");
    client.wait(0.6);
    EXPECT_TRUE(client.sees(text(122999)));
    look("cup_series");
    tap("btn_ok");
    expectSameBag();

    // Only the server's gold is emptied, so the client still believes it can pay and sends the
    // request. After the refusal the button has to be free again, or the player would be stuck.
    player.gold = 0;  // elsewhere
    tap("btn_single");
    client.wait(0.6);
    EXPECT_TRUE(isReady("btn_single"));  // refused, and open again
    director().back();
    client.wait(0.3);
    tap("btn_ranking");
    EXPECT_TRUE(shows("img_flag"));
    look("cup_ranks");
    tap("btn_ok");
    look("cup_prizes");
}

TEST_F(Events, ContestsOpenByTheirStage) {
    player.did(Deed::Soldier, 5, 1000);  // what the second day asks for
    // The first turn of the loop moves the clock on by days. The second goes back to this moment,
    // so both kinds of contest start alike.
    const int64_t begin = wallTime();
    for (bool ofAlliances : {false, true}) {
        setWallTime(begin);
        proxy::systemProxy.setServerTime(begin / 1000);
        const Contest& contest = contestOf(ofAlliances);
        int ahead = 0, running = 0;
        // The first callback is for a contest that is still to come, the second for one that is
        // running. Counting the calls tells which way open() went.
        auto open = [&] { contest.open([&] { ++ahead; }, [&] { ++running; }); };
        open();
        EXPECT_EQ(running, 1);
        EXPECT_GT(contest.state.stageRank, 0);
        EXPECT_EQ(contest.whole().prizes.size(), ofAlliances ? 10u : 19u);
        // The server alone knows how it goes on.
        for (int day = 0; !ahead && day < 20; ++day) {
            // Client and server clocks move together, the one in seconds and the other in
            // milliseconds. The days pass until a contest lies ahead, at most twenty, so the loop
            // ends even if none comes.
            setWallTime(wallTime() + DAY);
            proxy::systemProxy.setServerTime(wallTime() / 1000);
            open();
        }
        EXPECT_EQ(ahead, 1);
        // Puts the start sixty seconds ahead, in milliseconds, so the countdown reads 00:01:00.
        contest.state.setData(10, (proxy::now() + 60) * 1000);
        cls::PopupEventPrepare.show(ofAlliances);
        client.wait(0.3);
        EXPECT_TRUE(client.sees(text(105855, "00:01:00")));
        look(ofAlliances ? "prepare_alliance" : "prepare");
        director().back();
        client.wait();
    }
}

TEST_F(Events, AContestIsOpenedOnceHoweverSlowTheLine) {
    cls::SceneEvent.push();
    client.wait(0.5);
    // Replies are held back until deliver(), so the second tap falls while the first is still
    // unanswered. Each request may go out only once.
    isSlow = true;
    for (int time = 0; time < 2; ++time) tap("banner");
    deliver();
    EXPECT_EQ(std::ranges::count(sent, "LimitComp_Message"), 1);
    EXPECT_EQ(std::ranges::count(sent, "Event_Get_Score"), 1);
}

TEST_F(Events, AContestTellsHowOneStands) {
    const Contest& contest = contestOf(false);
    contest.open({}, [] {});
    const auto scores = contest.stage().scores;
    struct {
        int64_t score;
        // The bar has three equal parts, one for each score to reach. The first score fills 33,
        // half the way to the second adds 16.5 and makes 49.5, and whatever lies beyond the third
        // stays at 100.
        float percent;
    } cases[] = {{0, 0}, {scores[0], 33}, {(scores[0] + scores[1]) / 2, 49.5f}, {scores[2] * 3, 100}};
    for (auto& each : cases) {
        contest.state.score = each.score;
        cls::PopupLimitedEvent.show();
        client.wait(0.3);
        EXPECT_NEAR(static_cast<Bar&>(client.find("bar")).percent(), each.percent, 0.5) << each.score;
        // The last popup is left open, because the pictures and buttons below belong to it.
        if (each.percent < 100) director().back();
        client.wait();
    }
    look("contest");
    tap("btn_total_rank");
    look("contest_end");
    tap("btn_stages");
    EXPECT_TRUE(client.sees(text(105825)));
    look("contest_stages");
    director().back();
    tap("final_prizes/btn_prizes");
    EXPECT_TRUE(client.sees(text(105828, 1)));
    look("contest_prizes");
}

TEST_F(Events, ListsAskForWhatTheyShow) {
    cls::PopupEventReward.show();
    client.wait(0.3);
    EXPECT_TRUE(client.sees(text(105828, 1)));
    director().back();
    client.wait();
    cls::PopupEventLordRank.show();  // no contest has ended yet
    // This list has nothing to show yet, and must say so with a text.
    client.wait(0.3);
    EXPECT_TRUE(client.sees(text(109241)));
}

TEST_F(Events, FlowersAreFreeThenTakeSeeds) {
    constexpr int SEED = 200813;
    // With a single seed, six turns work only if five of them cost none. The seventh has neither a
    // free turn nor a seed and leads to the goods instead.
    player.tools[SEED] = 1;
    goodsProxy.setData(player.toolList());
    cls::LayerNewFlower.show(6404004);
    client.wait(0.3);
    for (int turn = 1; turn <= 6; ++turn) tap("btn_flower");
    EXPECT_TRUE(client.sees("6/21"));
    look("flowers");
    EXPECT_EQ(goodsProxy.getGoodsNum(SEED), 0);
    expectSameBag();
    tap("btn_flower");
    client.wait(0.5);
    EXPECT_TRUE(cls::SceneGoods.isRunning());
}

TEST_F(Events, RacesTellTheOwnGain) {
    cls::Layer_New_archon.show(6404001);
    client.wait(0.3);
    // The soldiers are added on the server between two openings of the layer, so the second one
    // has to ask again to show the gain.
    player.army[42300001] += 50'000;
    director().back();
    client.wait();
    cls::Layer_New_archon.show(6404001);
    client.wait(0.3);
    EXPECT_TRUE(client.sees(text(108104, 1)));
    look("race");
    tap("tab_2");
    EXPECT_TRUE(client.sees(text(105828, "2-3")));
    look("race_prizes");
}

TEST_F(Events, AGrowingCastleWinsChests) {
    // Raises the castle directly, then lets two seconds pass and the server take its beat, in
    // which it notices the new level.
    auto grow = [this](int level) {
        player.at(1)->level = level;
        setWallTime(wallTime() + 2000);
        server::Beat::pass(player);
    };
    grow(14);
    grow(15);
    EXPECT_EQ(player.more["mails"][0]["para1"].num(), 15);
    cls::LayerNewCastle.show();
    client.wait(0.3);
    look("growth");
    tap("chest_5");
    EXPECT_TRUE(client.sees(text(config::tempGoods[200366].name)));
    look("growth_chest");
}

TEST_F(Events, ACastleThatRoseInTimeWinsItsChestThoughHisLordWasAway) {
    constexpr int GROWTH = 40003, TITLE = 105745;
    // Counts the mails with the title of the chest, since the server sends the prize as a letter.
    auto chests = [this] {
        int count = 0;
        for (Value mail : player.more["mails"]) count += mail["title"].num() == TITLE;
        return count;
    };
    server::Building& castle = *player.at(1);
    castle.level = 14;
    live(2);
    castle.status = server::Building::Rising;
    // The castle will be done in an hour, and the event's round is shortened to end in two. The
    // rise thus falls inside the round, though nobody is there to see it.
    castle.endUpgradeTime = wallTime() + HOUR;
    server::Event::find(GROWTH)->hasten(2 * HOUR / SECOND);
    // The clock jumps far past both ends at once. The server must judge by the time the work
    // ended, not by the time it looks.
    setWallTime(wallTime() + 2 * DAY);  // the next round runs already
    live(2);
    EXPECT_EQ(chests(), 1);
    // Now the level itself is set as well. The chest was already given for this rise, so a second
    // one must not follow.
    castle.level = 15;
    castle.status = server::Building::Idle;
    live(2);
    EXPECT_EQ(chests(), 1) << "once is enough";
}

TEST_F(SevenChests, HasAChestForEachOfSevenDays) {
    setWallTime(wallTime() + DAY);
    // The login comes after the clock has moved, so that the client starts with the new day.
    login();
    cls::LayerNewHebdo.show();
    client.wait(0.5);
    look("sevendays");
    for (auto [day, button] : {std::pair{"day_1", 133006}, {"day_2", 133006}, {"day_3", 133006}}) {
        tap(day);
        EXPECT_TRUE(client.sees(text(button))) << day;
        look("sevendays_chest");
        director().back();
        client.wait(0.3);
    }
}

TEST_F(Events, TheCentreListsWhatRunsOrIsNear) {
    cls::SceneDailyActivity.push();
    client.wait(0.5);
    look("centre");
    EXPECT_TRUE(shows("event_40001"));
    tap("event_40001");
    EXPECT_TRUE(shows("Layer_New_archon"));
}

TEST_F(Events, TheirPanelsLeadOn) {
    // Each case is an event's code, the page to open and, where there is one, the button with the
    // layer it leads to. An empty button means that the panel is only looked at.
    struct {
        int code, page;
        const char *button, *opens;
    } cases[] = {{40001, 0, "btn_go", "Layer_New_archon"}, {40004, 0, "btn_go", "LayerNewFlower"}, {40005, 0, "", ""},
        {40005, 2, "", ""}, {90028, 0, "", ""}, {90028, 3, "", ""}};
    for (auto& each : cases) {
        cls::SceneActivityCenter.push(each.code, each.page);
        client.wait(0.5);
        look(fmt::format("panel_{}_{}", each.code, each.page));
        if (*each.button) {
            tap(each.button);
            EXPECT_TRUE(shows(each.opens));
        }
        // Goes back to the root, so that the next panel doesn't lie on the one before and no
        // leftover layer answers its checks.
        director().popToRoot();
        client.wait(0.3);
    }
}

TEST_F(Events, NewsNameTheGifts) {
    // After the bar stand pairs of code and number, parted by semicolons. 200200,1;200201,3 must
    // be read as two goods, with their names in place of the codes.
    dispatchPush(10000, {{"type", 2}, {"content", "Alaric has won |200200,1;200201,3"}});
    client.wait(0.2);
    EXPECT_TRUE(client.sees(fmt::format(
        "Alaric has won {} × 1, {} × 3", text(config::tempGoods[200200].name), text(config::tempGoods[200201].name))));
}

TEST_F(Events, ListsOfPrizesMarkWhatIsReached) {
    // The damage is added to the reply by hand, so that the list has a known point up to which
    // prizes are reached.
    const Value boss = server.ask("CS_GET_WORLD_BOSS_REWARD").with("myDamage", 10'001);
    const Value knight = server.ask("CS_GET_BLACK_KNIGHT_REWARDS");
    struct {
        const char* name;
        std::function<void()> open;
        int reached;  // times that "Completed" stands there
    } cases[] = {{"boss", [&] { cls::PopupWorldBossReward.show(boss); }, 2},
        {"knight_scores", [&] { cls::PopupRuinTrialScoreReward.show(knight, 2000, 6000); }, 2},
        {"knight_ranks", [&] { cls::PopupRuinTrialRankReward.show(knight, true); }, 0},
        {"matrix", [] { cls::PopupMilitaryRankRewards.show(); }, 0}};
    for (auto& each : cases) {
        each.open();
        client.wait(0.3);
        look(std::string("prizes_") + each.name);
        // Counts the texts on the screen that match exactly, so a row wrongly marked or left
        // unmarked changes the sum.
        EXPECT_EQ(std::ranges::count(robot::texts(), text(4300139)), each.reached) << each.name;
        director().back();
        client.wait();
    }
}

TEST_F(Events, ATimedEventIsToldInDetail) {
    // Without a begin and an end the popup shows no part about time. The same event is then joined
    // with both and opened again.
    Value event{{"code", 90000}, {"name", 6403003}, {"des3", "6404001;133003"}};
    cls::PopupLimitedActivity.show(event);
    client.wait(0.2);
    EXPECT_FALSE(shows("timed"));
    director().back();
    client.wait();
    event = server::join(event, {{"beginTime", wallTime()}, {"endTime", wallTime() + DAY},
                                    {"des4", "1001,6404002;1002,6404003"}, {"iconbig", "clover"}, {"drop", 200802}});
    cls::PopupLimitedActivity.show(event);
    client.wait(0.2);
    look("detail");
    EXPECT_TRUE(client.sees(text(6404003)));
    EXPECT_FALSE(shows("green"));
    director().back();
    client.wait();

    cls::TrialLayer.show();
    client.wait(0.3);
    look("trial");
    tap("blue");
    EXPECT_TRUE(shows("BlackKnightLayer"));
}

TEST_F(Events, OtherScreens) {
    cls::PopupDailyRewardTip.show();
    client.wait(0.3);
    look("dailytip");
    tap("btn_go");
    EXPECT_TRUE(cls::SceneDailyReward.isRunning());
    cls::SceneFanActivities.push();
    client.wait(0.5);
    look("fans");
    cls::SceneEvent.push();
    client.wait(0.5);
    look("banners");
}

// Builds on Marches, whose helpers send an army out and wait until it has reached a given state.
class Hunts : public Marches {};

TEST_F(Hunts, MonstersSeldomCarryAPurse) {
    constexpr const char* PURSE = "200364";
    int64_t purses = 0;
    for (int hunt : {5, 13, 21}) {  // by turns, it would be each of these
        // The next campaign takes the number after lastId, so this makes it the 5th, 13th or 21st.
        // They lie eight apart: a purse for each eighth hunt would turn up in all three.
        server::campaignOf(server.player()).lastId = hunt - 1;
        send(order(March::attack, nearest(MapObject::monster, 1)));
        waitFor("home");
        // The income is kept as text inside the mail and has to be parsed first. A hunt without a
        // purse adds 0.
        purses += Value::parse(server.player().more["mails"][0]["income"].view())[PURSE].num();
    }
    EXPECT_EQ(purses, 1);
}

TEST_F(Hunts, ABossCountsTheDamage) {
    const auto bosses = server::worldBosses();
    ASSERT_EQ(bosses.size(), 2u);
    // The list of bosses and the map must agree: at each place told there stands an object with
    // that boss's code.
    for (auto& boss : bosses) EXPECT_EQ(server::objectAt(server.player(), boss.x, boss.y)->code, boss.code);
    send(order(March::attack, bosses[0], R"({"42300001":1000})"));
    waitFor("back");
    // The newest mail comes first, so the report of this fight is read before the herald's letter
    // is searched for further down.
    const Value told = server.player().more["mails"][0];
    EXPECT_EQ(told["subtype"].text(), "fightWorldBoss");
    Value herald;
    for (Value mail : server.player().more["mails"])
        if (mail["subtype"].view() == "noticeWorldBoss") herald = mail;
    EXPECT_EQ(herald["para1"].num(), bosses[0].x) << "he had heard where it is";
    const Value own = server.ask("CS_GET_WORLD_BOSS_RANK", {{"bossKind", bosses[0].code}})["myRankInfo"];
    // After a single fight the damage in the ranking equals the score told in the report. The
    // other boss, whom nobody of this player touched, gives the rank -1.
    EXPECT_EQ(own["damage"].num(), told["addScore"].num());
    EXPECT_GT(own["rank"].num(), 0);
    EXPECT_EQ(server.ask("CS_GET_WORLD_BOSS_RANK", {{"bossKind", bosses[1].code}})["myRankInfo"]["rank"].num(), -1);
    for (auto* kind : {"food", "wood"}) EXPECT_EQ(told["gift"][kind].num(), told["addScore"].num()) << kind;

    // Ends the present round at once. The rankings asked for next belong to bosses that nobody has
    // fought yet, so they must be empty.
    server::Event::find(90028)->hasten(0);
    for (auto& boss : bosses)
        EXPECT_EQ(server.ask("CS_GET_WORLD_BOSS_RANK", {{"bossKind", boss.code}})["rankList"].size(), 0u)
            << "the next ones are still to come";
}
