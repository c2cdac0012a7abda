/*
 * Follows what changes in the city as time passes: harvests, signs over buildings, sparks, a fire,
 * recruits, greetings and a sleigh. A test prepares the proxies and, where a request has to
 * succeed, the server's player too; if it needs the city on screen, it then opens a small scene
 * with enter(). From there aSecond() moves the server's time and client.wait() lets the client
 * run, and the test looks for nodes in the city's layers. What the city should find on opening has
 * to be set before enter().
 */
#include "city/cityview.h"
#include "city/production.h"
#include "engine/image.h"
#include "engine/notice.h"
#include "engine/particles.h"
#include "engine/store.h"
#include "model/alliance.h"
#include "model/buff.h"
#include "model/defense.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/notices.h"
#include "tests/play.h"

using proxy::buildingProxy;
using proxy::userProxy;

class CityLife : public Play {
protected:
    struct Home : SceneBase {
        Home() {
            auto& header = add<Node>();
            header.setName("node_header");
            auto& icon = header.add<Image>("ui/kit/icon_food.png");
            icon.setName("icon_food");
            icon.setPosition(124, 920);
        }
        // This initializer runs before the constructor's body, so the view is added first and the
        // header after it, although the source reads the other way round.
        CityView& view = add<CityView>();
    };

    CityLife() {
        userProxy.hasReward = true;  // so that no offer greets him
        userProxy.goblinInfo.reset();
    }

    // Sets home, which is null until then, so a test has to call this before it uses home->view. A
    // second call leaves home pointing at the newer scene.
    City& enter() {
        home = &client.show<Home>();
        return home->view.city;
    }
    // As if the farms had been collected that long ago; the server, too, thinks so.
    void collected(int code, int minutes) {
        // now() counts seconds, the server's records milliseconds: 60 minutes ago is (now() -
        // 3600) * 1000. The client's Building holds lastCollectTime in seconds, as the tests below
        // set it.
        const int64_t then = (now() - minutes * 60) * 1000;
        for (auto& [id, building] : player.buildings)
            if (building.code == code) building.lastCollectTime = then;
        buildingProxy.setLastCollectTime(code, then);
    }
    // Those that no builder works at.
    static std::vector<Building*> idle(int code) {
        // The list is a copy and may be filtered, but its pointers lead to the proxy's own
        // buildings: what a test writes through them shows in the city.
        auto all = buildingProxy.getBuildingByCodeList(code);
        std::erase_if(all, [](auto* each) { return each->status != building::idle; });
        return all;
    }
    // Counts on from the time set last, so repeated calls add up. Tests call it before they look
    // at anything that follows the server's clock.
    void aSecond() { proxy::systemProxy.setServerTime(now() + 1); }
    int64_t now() { return proxy::now(); }

    Home* home = nullptr;
};

TEST_F(CityLife, AFarmFillsUpToWhatItHolds) {
    proxy::buffProxy.setData({{"8002", 0.1}, {"8135", 0.05}});
    // Minutes in an hour, for the table below: 20 * minutes is 1200 minutes, or twenty hours.
    const int64_t minutes = 60;
    // The buffs add up to 15 percent, which makes 115 an hour at level 1: 36 minutes give 69 and
    // 12 give 23. Twenty hours would give 2300, but the farm stops at 1150, the yield of ten.
    // Readiness begins somewhere between 19.17 and 23, and level 0 yields nothing.
    struct {
        int level;
        int64_t minutes;
        double holds;
        bool isReady;
    } cases[] = {
        {1, 36, 69, true}, {1, 10, 19.17, false}, {1, 12, 23, true}, {1, 20 * minutes, 1150, true}, {0, 60, 0, false}};
    for (auto& [level, ago, holds, isReady] : cases) {
        SCOPED_TRACE(ago);
        Building farm{.code = building::farm, .level = level};
        farm.lastCollectTime = now() - ago * 60;
        auto production = productionOf(farm);
        EXPECT_NEAR(production.curCapacity, holds, 0.01);
        EXPECT_EQ(production.isReady(), isReady);
    }
    // A building that isn't a producer holds nothing, however high its level and however long ago
    // it was collected.
    Building castle{.code = building::castle, .level = 12};
    castle.lastCollectTime = now() - 3600;
    EXPECT_EQ(productionOf(castle).curCapacity, 0);
}

TEST_F(CityLife, ATapOnABubbleCollectsFromAllOfTheKind) {
    collected(building::farm, 60);
    collected(building::sawmill, 60);
    City& city = enter();
    const auto farms = idle(building::farm);
    ASSERT_GT(farms.size(), 1u);
    // Bubbles are children of harvestBgr with the building's location as their tag.
    auto bubble = [&](const Building* of) { return city.harvestBgr.child(of->location); };
    for (auto* farm : farms) EXPECT_TRUE(bubble(farm)->visible());

    double holds = 0;
    // Summed before the tap, which empties the farms. The sum takes in farms that aren't idle as
    // well, while the bubbles are checked for idle ones alone.
    for (auto* farm : buildingProxy.getBuildingByCodeList(building::farm)) holds += productionOf(*farm).curCapacity;
    const int64_t before = userProxy.stock(resource::food);
    // The robot taps a place in the window, so the bubble has to be brought there first.
    home->view.moveTo(home->view.offsetFor(bubble(farms[0])->position(), 0.8f), 0.8f);
    client.wait();
    robot::tap(bubble(farms[0])->find("bgr_frame"));
    client.wait(0.2);
    // The tolerance grows with the harvest: of 4000, a difference of 4 is let pass.
    EXPECT_NEAR(double(userProxy.stock(resource::food) - before), holds, holds / 1000);
    EXPECT_TRUE(client.sees("+"));
    for (auto* farm : farms) EXPECT_FALSE(bubble(farm)->visible());
    EXPECT_TRUE(bubble(buildingProxy.getBuildingByCode(building::sawmill))->visible());

    // They fill up again.
    for (auto* farm : farms) farm->lastCollectTime = now() - 3600;
    aSecond();
    EXPECT_TRUE(bubble(farms[0])->visible());
    // A node can be visible and yet transparent, so a bubble that faded out at the harvest has to
    // be opaque again, too.
    EXPECT_EQ(bubble(farms[0])->opacity(), 255);
}

TEST_F(CityLife, ARefusedHarvestIsStillThere) {
    collected(building::farm, 60);
    City& city = enter();
    auto* farm = idle(building::farm).front();
    const int64_t before = userProxy.stock(resource::food);
    // The flag is static: it holds for the requests that follow until it is set back.
    Request::socketConnectedState = false;
    // True means that the tap was used for a harvest, even for one that was refused. False, as at
    // the end of this test, leaves the tap to the ring menu.
    EXPECT_TRUE(city.building(farm->location)->onTap());
    client.wait(0.2);
    aSecond();
    EXPECT_EQ(userProxy.stock(resource::food), before);
    EXPECT_TRUE(city.harvestBgr.child(farm->location)->visible());

    Request::socketConnectedState = true;
    EXPECT_TRUE(city.building(farm->location)->onTap());
    EXPECT_GT(userProxy.stock(resource::food), before);
    EXPECT_FALSE(city.building(farm->location)->onTap());  // nothing left: its ring menu opens
}

TEST_F(CityLife, BuildingsShowWhatWaitsThere) {
    City& city = enter();
    // Moves the clock by a second before it looks, which counts wherever a test waits for a
    // moment. It is false both without the sign and without the building.
    auto shown = [&](int code, int tag) {
        aSecond();
        auto* building = buildingProxy.getBuildingByCode(code);
        return building && city.building(building->location)->child(tag);
    };
    constexpr int LOCK = 8778, LOTTERY = 90, SLOT_MACHINE = 250, RECRUIT = 7641, HELP = 1100;
    // The two games take turns by the hour of the run time: 3700 seconds are in hour 1, which is
    // odd, so the slot machine shows; 7300 are in hour 2, the lottery's.
    const int game = int64_t(runTime()) / 3600 % 2 == 0 ? LOTTERY : SLOT_MACHINE;  // other tests let hours pass

    for (int castle : {8, 9}) {
        userProxy.setCastleLevel(castle);
        EXPECT_EQ(shown(building::blackStore, LOCK), castle < 9);
        EXPECT_EQ(shown(building::blackStore, 91), castle >= 9);
    }
    for (int castle : {5, 6}) {
        userProxy.setCastleLevel(castle);
        EXPECT_EQ(shown(building::wishingWell, LOCK), castle < 6);
        EXPECT_EQ(shown(building::wishingWell, TIP_TAG), castle >= 6);
    }

    // Three seconds pass until the free recruit: one in the next shown(), one in aSecond() and one
    // in the shown() after it. At that very second the recruit's sign takes the place of the
    // game's.
    userProxy.heroRecruitInfo = {.freeTime = now() + 3, .freeTimes = 1};
    EXPECT_TRUE(shown(building::tavern, game));
    aSecond();
    EXPECT_TRUE(shown(building::tavern, RECRUIT));
    EXPECT_FALSE(shown(building::tavern, game));

    // Helping the whole alliance pays once the server agrees.
    const Value requests = Value::parse(R"([{"id":1,"uid":"7","totalCount":5},{"id":2,"uid":"8","totalCount":5}])");
    auto& alliance = *server::allianceOf(player.uid);
    // The same requests go to the server and to the client: the sign follows the client's list,
    // the reward comes from the server.
    alliance.more.set("needHelp", requests);
    proxy::unionHelpProxy.setData(requests);
    ASSERT_TRUE(shown(building::embassy, HELP));
    const int64_t before = userProxy.stock(resource::food);
    auto* embassy = city.building(buildingProxy.getBuildingByCode(building::embassy)->location);
    home->view.moveTo(home->view.offsetFor(embassy->position(), 0.8f), 0.8f);
    client.wait();
    Request::socketConnectedState = false;
    // The refused tap has to leave the sign in place, since the next one dereferences the same
    // child.
    robot::tap(*embassy->child(HELP));
    EXPECT_EQ(userProxy.stock(resource::food), before);
    Request::socketConnectedState = true;
    robot::tap(*embassy->child(HELP));
    EXPECT_EQ(userProxy.stock(resource::food), before + 2000);
    EXPECT_FALSE(shown(building::embassy, HELP));
}

TEST_F(CityLife, TheHospitalGlittersAsLongAsThereAreWounded) {
    City& city = enter();
    auto* hospital = city.building(idle(building::hospital).front()->location);
    auto& sparks = static_cast<Particles&>(hospital->find("particle"));
    for (int wounded : {100, 0}) {
        dispatchPush(Push::strength, {{"wounded", {{"42300001", wounded}}}});
        aSecond();
        home->view.moveTo(home->view.offsetFor(hospital->position(), 0.8f), 0.8f);
        // Sparks already in the air may outlast the last wounded, so they get five seconds to burn
        // out before finished() is asked.
        client.wait(5);
        EXPECT_EQ(sparks.visible() && !sparks.finished(), wounded > 0);
    }
}

TEST_F(CityLife, TheFireGoesOutByItself) {
    City& city = enter();
    // The end is given in milliseconds, three seconds ahead. After one tick the fire burns; after
    // two more the clock has reached the end exactly, and that already puts it out.
    proxy::defenseProxy.updateBurningEndTime((now() + 3) * 1000);
    aSecond();
    EXPECT_EQ(city.deadBgr.children().size(), 1u);
    aSecond(), aSecond();
    EXPECT_TRUE(city.deadBgr.children().empty());
}

TEST_F(CityLife, AsksForTheMilitaryRanksOnceTheyOpen) {
    userProxy.setCastleLevel(5);
    enter();
    // Forgets what opening the city has sent, so that the count below is due to the new level
    // alone.
    sent.clear();
    userProxy.setCastleLevel(6);
    EXPECT_EQ(std::ranges::count(sent, "CS_GET_MATRIX_INFO"), 1);
}

TEST_F(CityLife, GreetsOnceASession) {
    constexpr int NEWER_VERSION = 101459;
    auto arrive = [&](int step) {
        // Takes back what the fixture's constructor set, or no offer would come.
        userProxy.hasReward = false;
        userProxy.nva = 1;
        proxy::guideProxy.setData(step, 0);
        enter();
        client.wait(0.5);
    };
    store::set("firstNewhero", "");
    arrive(Guide::CHANGE_STEP);
    EXPECT_TRUE(client.sees("New heroes are here!"));
    client.tap("btn_close");

    // Back from another screen nothing is offered again.
    client.show<SceneBase>();
    director().pop();
    client.wait(1);
    EXPECT_FALSE(client.sees(text(NEWER_VERSION)));

    for (int step : {int(Guide::RESEARCH), int(Guide::CHANGE_STEP)}) {
        // Starts a new session, in which the offer may come again. The user has to be fetched anew
        // before he arrives.
        resetState();
        userProxy.setData(server.ask("User_Login"));
        arrive(step);
        EXPECT_EQ(client.sees(text(NEWER_VERSION)), step == Guide::CHANGE_STEP);
    }
}

TEST_F(CityLife, RecruitsWalkToTheSquare) {
    City& city = enter();
    const size_t before = city.buildBgr.children().size();
    // The pairs lie at the edges of the steps: 90 is the last number with one figure and 91 the
    // first with three; 300 still brings six, 301 ten.
    for (auto [trained, figures] : {std::pair{90, 1u}, {91, 3u}, {300, 6u}, {301, 10u}}) {
        fire(notice::FINISH_TRAIN, {{"location", 6}, {"trainingNum", trained}});
        ASSERT_EQ(city.buildBgr.children().size(), before + 1);
        auto& children = city.buildBgr.children();
        // A group is known by its number of figures and by a first child with a body. The size is
        // compared first, so an empty node is not asked for its first child.
        bool found = std::any_of(children.begin(), children.end(), [&, figures = figures](auto& each) {
            return each->children().size() == figures && each->children()[0]->seek("body");
        });
        EXPECT_TRUE(found) << trained;
        // Within a minute the group has to be gone again; the next round counts on it when it
        // expects one more than before.
        client.wait(60);
        EXPECT_EQ(city.buildBgr.children().size(), before);
    }
}

TEST_F(CityLife, AtChristmasASleighDropsSocks) {
    EXPECT_EQ(userProxy.christmasSocksIsOpen, 0);
    constexpr int64_t CHRISTMAS = 1'703'462'400'000;
    setWallTime(CHRISTMAS);
    // Has to follow the new wall time, since the socks are still closed in the data from the first
    // login.
    login();
    // Set again, as login() brings new user data.
    userProxy.hasReward = true;
    City& city = enter();
    // Both clocks move by a second in each of the 40 rounds, the client's and the server's.
    for (int i = 0; i < 40; ++i) client.wait(1), aSecond();  // the sleigh comes and goes
    Node& socks = city.buildBgr.find("socks");
    EXPECT_EQ(socks.children().size(), 3u);
    home->view.moveTo(home->view.offsetFor(socks.position(), 0.8f), 0.8f);
    client.wait();
    const auto before = player.tools;
    robot::tap(socks);
    // The second tap comes before the client has run on; it must not send a second request.
    robot::tap(socks);
    client.wait();
    EXPECT_EQ(std::ranges::count(sent, "GET_CHRISTMAS_SOCKS"), 1);
    EXPECT_NE(player.tools, before);
    // The gift has to reach the client complete: its count of each tool is compared with the
    // server's.
    for (auto& [code, num] : player.tools) EXPECT_EQ(proxy::goodsProxy.getGoodsNum(code), num) << code;
    EXPECT_FALSE(city.buildBgr.seek("socks"));
}
