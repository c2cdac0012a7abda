/*
 * Drives the map of the city with taps, drags, the wheel and notices, and checks buildings, ring
 * menu, offset and zoom. The fixture opens its scene in the constructor, so a test that changes
 * records later has to refresh the building, fire a notice or open another scene before the change
 * can show. tap() brings a site to the middle of the window and touches it there. Where a tap asks
 * the server for something, the server's player and the client's proxies are first given the same
 * state.
 */
#include "city/cityview.h"
#include "city/jobs.h"
#include "engine/image.h"
#include "engine/notice.h"
#include "engine/timeline.h"
#include "model/army.h"
#include "model/buff.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/unlock.h"
#include "model/welfare.h"
#include "model/worker.h"
#include "tables/city.h"
#include "tests/play.h"

using proxy::buildingProxy;
using proxy::userProxy;

class CityMap : public Play {
protected:
    struct Home : SceneBase {
        CityView& view = add<CityView>();
    };

    CityMap() {
        userProxy.hasReward = true;  // so that no offer greets him
        view = &client.show<Home>().view;
    }

    City& city() { return view->city; }
    static bool isOpen(const char* panel) { return director().running()->seek(panel) != nullptr; }
    // The middle of the window of 640 by 960, where tap() brings the site it is to touch.
    static constexpr Vec2 CENTER{320, 480};
    // Clears the log before the touch, so that it holds what this tap brought about. The zoom is
    // 0.8 afterwards, whatever it was before.
    void tap(int site) {
        view->moveTo(view->offsetFor(City::spot(site), 0.8f), 0.8f);
        client.wait(0.3);  // he looks before he taps
        client.log.clear();
        robot::tap(CENTER);
        client.wait(0.1);
    }
    // As if it had been so since the login.
    Building& change(int site, const Value& record) {
        // The site has to be built, as the pointer is dereferenced unchecked. The client's record
        // alone changes; fields that record doesn't name stay as they were, and the server learns
        // nothing.
        Building& building = *buildingProxy.getBuilding(site);
        fill(building, record);
        city().refreshBuilding(site);
        return building;
    }
    int64_t now() { return proxy::now(); }

    // Leads into the scene that the constructor showed. A test that shows another Home has to use
    // that one's view.
    CityView* view;
};

// Sites on the map, not codes of buildings.
constexpr int CASTLE = 1, FARM = 20, LOCKED = 54;

TEST_F(CityMap, OpensOnTheWharfWhenSomethingWaitsThere) {
    proxy::timeRewardProxy.setData({{"nextTime", 1000}});
    // Where the view begins is settled when it opens, so the reward is set first and a second
    // scene shown; the constructor's came too early.
    auto& town = client.show<Home>().view.city;
    const Vec2 middle = town.toWindow(CityView::WHARF);
    EXPECT_NEAR(middle.x, 320, 1);
    EXPECT_NEAR(middle.y, 480, 1);
}

TEST_F(CityMap, ShowsWhatTheRecordsSay) {
    auto* castle = city().building(CASTLE);
    EXPECT_EQ(castle->find<Text>("txt_level").text(), "12");
    EXPECT_TRUE(castle->find("stage_2").visible());
    EXPECT_FALSE(castle->find("stage_1").visible());

    change(CASTLE, {{"level", 30}, {"status", building::upgrading}, {"endUpgradeTime", (now() + 100) * 1000}});
    // A refresh updates the node it finds instead of replacing it, so the pointer from above stays
    // good.
    EXPECT_EQ(city().building(CASTLE), castle);
    EXPECT_TRUE(castle->find("stage_4").visible());
    EXPECT_EQ(castle->body().timeline().clip(), "1");

    buildingProxy.removeBuildingById(buildingProxy.getBuilding(FARM)->id);
    city().refreshBuilding(FARM);
    EXPECT_EQ(city().building(FARM), nullptr);

    // Two of the limits from both sides: the picture changes from level 9 to 10 and again from 29
    // to 30.
    struct {
        int level;
        const char* picture;
    } walls[] = {{9, "wall_2"}, {10, "wall_3"}, {29, "wall_4"}, {30, "wall_5"}};
    for (auto [level, picture] : walls) {
        change(2, {{"level", level}});
        EXPECT_EQ(
            city().building(2)->find<Image>("4_20").picture()->name(), fmt::format("city/building/{}/4.png", picture));
    }
}

TEST_F(CityMap, ATapDoesWhatItsPlaceIsFor) {
    userProxy.setCastleLevel(5);
    // Frees the site: on empty ground a tap offers what can be built.
    buildingProxy.removeBuildingById(buildingProxy.getBuilding(FARM)->id);
    city().refreshBuilding(FARM);
    // A case names the panel that opens or a piece of the text that appears. With neither, the
    // ring menu of the site has to open.
    struct {
        int site;
        const char *opens, *says;
    } cases[] = {
        {FARM, "NodeBuild", nullptr}, {LOCKED, nullptr, "castle"},  // woods that a higher castle may clear
        {8, nullptr, "6"},                                          // the wishing well opens later
        {18, nullptr, "10"},                                        // so does the blacksmith
        {7, nullptr, nullptr},                                      // the ring menu of the college
    };
    for (auto& [site, opens, says] : cases) {
        SCOPED_TRACE(site);
        // Lets the message of the case before disappear, or sees() could take it for the new one.
        client.wait(5);
        tap(site);
        EXPECT_TRUE(!opens || isOpen(opens));
        EXPECT_TRUE(!says || client.sees(says)) << testing::PrintToString(robot::texts());
        // The menu's site is 0 while it is closed.
        EXPECT_EQ(city().tipMenu.site(), opens || says ? 0 : site);
        if (opens) director().back();
    }
    userProxy.setCastleLevel(30);
    tap(LOCKED);
    EXPECT_TRUE(isOpen("NodeUnlockPosition"));
}

TEST_F(CityMap, OneRingMenuIsOpenAtATime) {
    tap(7);
    tap(3);
    EXPECT_EQ(city().tipMenu.site(), 3);
    // The first menu needs a moment to leave; after that a single one may be left in the layer.
    client.wait(0.3);
    EXPECT_EQ(city().menuBgr.children().size(), 1u);
    tap(18);  // the blacksmith only closes that of another
    EXPECT_EQ(city().tipMenu.site(), 0);
    tap(18);
    // This touch follows 0.1 seconds after the one that opened the menu and leaves it open. The
    // next tap() waits at least 0.3 seconds before it touches, and closes it.
    robot::tap(CENTER);  // in a hurry
    EXPECT_EQ(city().tipMenu.site(), 18);
    tap(18);
    EXPECT_EQ(city().tipMenu.site(), 0);
}

TEST_F(CityMap, ADragMovesTheMapAndIsNoTap) {
    tap(7);
    client.wait(0.3);
    Vec2 before = view->offset();
    director().press(0, {320, 480});
    // Ten steps of 10 lead from 480 down to 380, where the finger is lifted.
    for (int i = 1; i <= 10; ++i) director().move(0, {320, 480.f - float(i) * 10});
    client.wait(1);
    look("names");
    EXPECT_TRUE(client.sees("Market") || client.sees("College")) << testing::PrintToString(robot::texts());
    director().release(0, {320, 380});
    client.wait();
    EXPECT_LT(view->offset().y, before.y);
    // Had the release counted as a tap, the menu of the college would have closed or given way to
    // another.
    EXPECT_EQ(city().tipMenu.site(), 7);
}

TEST_F(CityMap, TheWheelZoomsItUnlessAPopupLiesOverIt) {
    // Really turns the wheel, so each call that succeeds leaves the map closer than before.
    auto zoomed = [this] {
        const float before = view->zoom();
        director().wheel({320, 480}, 1);
        return view->zoom() > before;
    };
    EXPECT_TRUE(zoomed());
    showPopup(std::make_unique<Popup>());
    EXPECT_FALSE(zoomed());
}

TEST_F(CityMap, TheLastMinutesOfAJobAreFree) {
    int free = proxy::buffProxy.getBuildFreeTime();
    // The limit itself is free: with one second more the tap opens the ring menu and the castle
    // stays at 12, with exactly the free time left it finishes the job and makes it 13.
    for (int left : {free + 1, free}) {
        auto& castle = player.at(CASTLE)[0];
        castle.status = 1;
        castle.endUpgradeTime = (now() + left) * 1000;
        // Releases the builder of the round before, so that the castle doesn't occupy two.
        player.endWork(castle.id);
        player.startWork(castle, castle.endUpgradeTime);
        // Building and workers go together, so that the client knows both of the job and of who
        // does it.
        applyReply(Value{{"building", castle.record()}, {"workers", player.workersRecord()}});
        city().refreshBuilding(CASTLE);
        tap(CASTLE);
        EXPECT_EQ(city().tipMenu.site(), left > free ? CASTLE : 0);
        EXPECT_EQ(buildingProxy.getBuilding(CASTLE)->level, left > free ? 12 : 13);
    }
    EXPECT_EQ(city().building(CASTLE)->find<Text>("txt_level").text(), "13");
    EXPECT_EQ(city().building(CASTLE)->body().timeline().clip(), "0");
    client.wait(1);
    EXPECT_TRUE(client.sees("Lv.13"));
}

TEST_F(CityMap, WhatWasTrainedWaitsForATap) {
    auto& barracks = *player.at(6);
    barracks.status = 2;
    // Begun five seconds ago and over for one, in milliseconds, with 10 soldiers of the kind
    // counted below. The building still counts as working until they are fetched.
    barracks.job = {now() * 1000 - 5000, now() * 1000 - 1000, 42300001, 10};
    applyReply(Value{{"building", barracks.record()}});
    int64_t before = proxy::armsProxy.getArmsHave(42300001);

    Request::socketConnectedState = false;  // nothing is sent: it goes on waiting
    tap(6);
    EXPECT_EQ(buildingProxy.getBuilding(6)->status, building::working);
    Request::socketConnectedState = true;
    tap(6);
    EXPECT_EQ(buildingProxy.getBuilding(6)->status, building::idle);
    EXPECT_EQ(proxy::armsProxy.getArmsHave(42300001), before + 10);
}

TEST_F(CityMap, TheViewComesBackFromAPanel) {
    Node controls;
    view->layout = controls;
    view->moveTo({-1500, -1400}, 1.2f);
    // Keeps offset and zoom, to which GO_BACK returns below. It has to come before openPanel(),
    // which moves the view.
    view->remember();
    // The function opens the panel and returns it. With null, as further down, the view takes it
    // that there is none and leaves the controls alone.
    view->openPanel(*city().building(3), [] { return &showPopup<Popup>(); });
    client.wait(0.5);
    EXPECT_FALSE(controls.visible());
    EXPECT_EQ(view->zoom(), 1);
    fire(notice::GO_BACK);
    client.wait(0.5);
    EXPECT_TRUE(controls.visible());
    EXPECT_EQ(view->offset(), (Vec2{-1500, -1400}));
    EXPECT_FLOAT_EQ(view->zoom(), 1.2f);

    // Without a panel nothing moves.
    view->openPanel(*city().building(3), [] { return nullptr; });
    EXPECT_TRUE(controls.visible());
}

TEST_F(CityMap, GoesToWhereItIsSent) {
    view->visit({.site = 7});
    client.wait(0.6);
    Vec2 at = city().buildBgr.toWindow(City::spot(7));
    EXPECT_NEAR(at.x, 320, 1);
    EXPECT_NEAR(at.y, 480, 1);
    // The pointer doesn't run out with time; a tap on the building takes it away.
    client.wait(10);
    EXPECT_TRUE(city().isPointing());
    tap(7);
    EXPECT_FALSE(city().isPointing()) << "he has found it";

    // Offsets are held within the map, so that it covers the window. At zoom 0.8 its width of 4608
    // is 3686.4, so x can't go below 640 - 3686.4 = -3046.4.
    EXPECT_EQ(view->posToCenter({0, 0}), (Vec2{0, 0}));
    EXPECT_EQ(view->posToCenter({9999, 9999}), (Vec2{640 - 4608 * 0.8f, 960 - 4343.6f * 0.8f}));
}

TEST_F(CityMap, AGoblinIsCaughtOnce) {
    userProxy.goblinInfo = Goblins{{{7, 1}}, now(), 1, 1};
    // The server gets the same goblin at the same point, since it has to grant the reward.
    player.more.set("goblin", {{"points", {{"7", 1}}}, {"wave", 1}, {"waveTimes", 1}});
    auto& there = city().tipBgr.children();
    size_t others = there.size();
    fire(notice::SERVER_TIME_CHANGED);
    ASSERT_EQ(there.size(), others + 1);
    // The newcomer is the last child of its layer.
    Node& goblin = *there.back();
    view->moveTo(view->offsetFor(goblin.position(), 0.8f), 0.8f);
    client.wait(1);
    int64_t before = proxy::goodsProxy.getGoodsNum(200201);
    robot::tap(goblin);
    // A second tap before any answer was waited for; the goods may still grow by just one.
    robot::tap(goblin);
    client.wait(1);
    EXPECT_EQ(proxy::goodsProxy.getGoodsNum(200201), before + 1);
    EXPECT_EQ(there.size(), others);
}

TEST_F(CityMap, TheArmyStandsOnItsSquare) {
    view->moveTo(view->offsetFor({700, 1400}, 0.5f), 0.5f);
    client.wait();
    // Counts figures by the quads they cost: a frame with the army less a frame without it. What
    // the rest of the map draws cancels out.
    auto figures = [&](const Value& army) {
        auto quads = [] {
            Painter& painter = Canvas::current().begin();
            director().draw(painter, Canvas::current().view());
            Canvas::current().present();
            return painter.quads;
        };
        proxy::armsProxy.setData({}, {});
        show();
        int empty = quads();
        proxy::armsProxy.setData(army, {});
        show();
        return quads() - empty;
    };
    EXPECT_EQ(figures({{"42300001", 5000}, {"42400001", 1000}}), 60 + 8);
    // 20000 in 240 figures are 83 1/3 for each, which also gives the 60 for 5000 above. One
    // soldier more doubles the share to 166 2/3, and 20001 then needs 120.006 figures, rounded up
    // to 121.
    EXPECT_EQ(figures({{"42300001", 20000}}), 240);
    EXPECT_EQ(figures({{"42300001", 20001}}), 121);  // each figure stands for twice as many
    EXPECT_EQ(figures({{"41600001", 500}}), 0);      // traps
}
