/*
 * Plays the home city through its buttons against a server in the same program and compares what
 * the client shows and stores with what the server's player holds. A test changes player, calls
 * login to bring the change to the client, opens a building's ring or a panel, taps and then
 * checks both sides. A change to player without a login leaves the client on its old view, which
 * one test uses on purpose to have a request refused. Server times are in milliseconds, the
 * client's in seconds. With isSlow set, answers are held back until the test lets them through.
 */
#include "city/cityview.h"
#include "city/jobs.h"
#include "engine/button.h"
#include "link/settings.h"
#include "model/buff.h"
#include "model/defense.h"
#include "model/gold.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/unlock.h"
#include "model/worker.h"
#include "start/login.h"
#include "tables/city.h"
#include "tests/heard.h"
#include "tests/play.h"
#include "ui/doors/city.h"
#include "ui/doors/heroes.h"
#include "ui/doors/popups.h"
#include "ui/format.h"

#include <set>

using proxy::buildingProxy;
using proxy::userProxy;

class Buildings : public Play {
protected:
    struct Home : SceneBase {
        Home() { view.layout = controls; }
        CityView& view = add<CityView>();
        Node& controls = add<Node>();
    };

    Buildings() {
        login();
        home = &client.show<Home>();
    }

    // Hides the login of Play and adds what the city needs: while Home is shown, its buildings are
    // drawn anew from the fresh data. In the constructor no city is there yet, hence the check.
    void login() {
        Play::login();
        userProxy.hasReward = true;  // it would come before any greeting
        if (City* city = City::live()) city->refreshBuildings();
    }
    // Changes the server's workers alone; the client learns of it at the next login.
    void freeBuilders() {
        for (auto& [id, worker] : player.workers) worker.workEndTime = 0;
    }
    City& city() { return home->view.city; }
    // The view is moved onto the building first, at scale 0.8, then the menu opens; the half
    // second gives it time before its buttons are read or tapped.
    Node& ring(int site) {
        home->view.moveTo(home->view.offsetFor(City::spot(site), 0.8f), 0.8f);
        city().tipMenu.add(site);
        client.wait(0.5);
        return *city().tipMenu.shown()->child(RingMenu::PANEL);
    }
    // Buttons go by their tags: 1 opens the details, 2 the upgrade, 22 collects, 21 boosts with an
    // item and 25 for gold.
    void pressRing(int site, int button) {
        robot::tap(*ring(site).child(button));
        client.wait(0.5);
    }
    bool isOpen(const std::string& name) { return home->seek(name) != nullptr; }
    int64_t count(const std::string& message) { return std::ranges::count(sent, message); }
    // Holds the client's buildings, wood and gold against the server's. A bar has to stand over a
    // building exactly while it isn't idle, so a bar left behind fails as well as a missing one.
    void expectServersCity() {
        for (auto& [id, theirs] : player.buildings) {
            SCOPED_TRACE(theirs.location);
            EXPECT_EQ(buildingProxy.levelAt(theirs.location), theirs.level);
            EXPECT_EQ(buildingProxy.statusAt(theirs.location), theirs.status);
            ASSERT_TRUE(city().building(theirs.location));
            const bool hasBar = city().tipBgr.child(theirs.location) != nullptr;
            EXPECT_EQ(hasBar, theirs.status != server::Building::Idle);
        }
        EXPECT_EQ(userProxy.stock(resource::wood), player.wood);
        EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
    }
    Home* home = nullptr;
};

constexpr int CASTLE = 1, WALL = 2, STOREHOUSE = 3, BUSY_FARM = 20, SAWMILL = 21, FARM = 22;

TEST_F(Buildings, TheRingHoldsWhatCanBeDoneNow) {
    auto buttons = [&](int site) {
        std::vector<int> ids;
        for (auto& button : ring(site).children()) ids.push_back(button->tag());
        return ids;
    };
    using Ids = std::vector<int>;
    EXPECT_EQ(buttons(CASTLE), (Ids{1, 2, 6, 7}));
    const Vec2 first = ring(CASTLE).child(1)->position(), last = ring(CASTLE).child(7)->position();
    // The two outermost buttons mirror each other about x = 270: one at 170 needs the other at
    // 370, 540 together.
    EXPECT_NEAR(first.x + last.x, 2 * 270, 1) << "it stands evenly below the building";
    EXPECT_GT((ring(CASTLE).child(2)->position() - first).length(), 100) << "each can be tapped";
    look("ring_castle");
    EXPECT_EQ(buttons(BUSY_FARM), (Ids{1, 8, 9}));
    // Changes the client alone, while the ring stays open; it has to notice by itself within the
    // 1.1 seconds, since ring isn't called again.
    buildingProxy.setStatus(BUSY_FARM, building::idle);
    client.wait(1.1);
    EXPECT_TRUE(city().tipMenu.shown()->child(RingMenu::PANEL)->child(2)) << "it is done, so it can be raised again";
    // Without items button 9 goes, and at the top level button 2 does. The login also undoes the
    // status set by hand, so the farm is at work again.
    player.tools.clear();
    player.at(CASTLE)->level = topLevel;
    login();
    EXPECT_EQ(buttons(BUSY_FARM), (Ids{1, 8}));
    EXPECT_EQ(buttons(CASTLE), (Ids{1, 6, 7}));
}

TEST_F(Buildings, SomeBuildsGuideWhoRaisesHisFirstHero) {
    constexpr int TAVERN = 17, HEROES = 36;
    config::settings.remote_guide_hero = true;
    proxy::heroProxy.isFirstLvUp = false;
    proxy::guideProxy.setFlag(0);
    pressRing(TAVERN, HEROES);
    EXPECT_TRUE(cls::SceneHeroes.isRunning());
    EXPECT_EQ(proxy::guideProxy.getStep(), Guide::UPGRADEHERO);
    director().back();
    client.wait(0.5);
    proxy::guideProxy.finishStep();
    pressRing(TAVERN, HEROES);
    EXPECT_TRUE(cls::SceneNewHeroes.isRunning());
}

TEST_F(Buildings, TheOtherEditionHasARingOfItsOwn) {
    config::settings.PP = true;
    constexpr int SMITHY = 18, PROVING_GROUND = 57;
    std::vector<int> ids;
    for (int site : {CASTLE, SMITHY, PROVING_GROUND})
        for (auto& button : ring(site).children()) ids.push_back(button->tag());
    EXPECT_EQ(ids, (std::vector{7, 6, 2, 1, 2, 1, 43, 44}));
    look("ring_pp");
}

TEST_F(Buildings, AFarmIsEmptiedOnce) {
    const int64_t before = userProxy.stock(resource::food);
    ring(FARM);
    look("ring_farm");
    // The answer now waits for deliver, which lets the test look in between: the ring has closed
    // at the tap, but the stock mustn't grow before the server has agreed.
    isSlow = true;
    pressRing(FARM, 22);
    EXPECT_FALSE(city().tipMenu.shown());
    EXPECT_EQ(userProxy.stock(resource::food), before);
    deliver();
    EXPECT_GT(userProxy.stock(resource::food), before);
    EXPECT_EQ(userProxy.stock(resource::food), player.food);

    pressRing(FARM, 22);  // nothing there yet
    EXPECT_EQ(count("Building_Collect"), 1);
}

TEST_F(Buildings, ABoostTakesAnItemOrGold) {
    const int64_t gold = userProxy.stock(resource::gold);
    pressRing(FARM, 21);
    EXPECT_EQ(proxy::goodsProxy.getGoodsNum(200028), 1);
    for (auto* farm : buildingProxy.getBuildingByCodeList(building::farm))
        EXPECT_TRUE(buildingProxy.isSpeedState(farm->location)) << "the item says: your farms";
    pressRing(FARM, 21);
    EXPECT_EQ(count("Use_Goods_Produce_Speedup"), 1);

    player.tools.clear();
    login();
    // Paying with gold goes through a question that btn_ok answers. The price is twice the level:
    // 20 gold at level 10.
    pressRing(SAWMILL, 25);
    EXPECT_EQ(count("Use_Goods_Produce_Speedup"), 1);
    client.tap("btn_ok");
    EXPECT_TRUE(buildingProxy.isSpeedState(SAWMILL));
    EXPECT_EQ(userProxy.stock(resource::gold), gold - 2 * player.at(SAWMILL)->level);
}

TEST_F(Buildings, ABuilderRaisesABuilding) {
    freeBuilders();
    // With this worker's time run out, the storehouse takes the last free builder, and so the
    // arrow over the sawmill has to vanish at the end.
    player.workers[2].exceedTime = 0;
    login();
    Node& arrow = city().building(SAWMILL)->find("img_levelup");
    EXPECT_TRUE(arrow.visible());
    pressRing(STOREHOUSE, 2);
    ASSERT_TRUE(isOpen("NodeUpgrade"));
    EXPECT_FALSE(home->controls.visible());
    look("upgrade");
    const int64_t wood = userProxy.stock(resource::wood);
    isSlow = true;
    client.tap("btn_upgrade");
    client.tap("btn_upgrade");
    EXPECT_EQ(count("Building_Upgrade"), 1);
    director().back();  // the answer comes when the panel is gone
    EXPECT_TRUE(home->controls.visible());
    // Lets the first held answer through by hand. Its handler runs with the panel gone, and must
    // still take over the new stock and status.
    late.front()();
    EXPECT_LT(userProxy.stock(resource::wood), wood);
    EXPECT_EQ(userProxy.stock(resource::wood), player.wood);
    EXPECT_EQ(buildingProxy.statusAt(STOREHOUSE), building::upgrading);
    EXPECT_TRUE(city().tipBgr.child(STOREHOUSE));
    client.wait();
    EXPECT_FALSE(arrow.visible()) << "nobody is free to raise it";
}

TEST_F(Buildings, GoldNeedsNoBuilder) {
    player.workers[2].exceedTime = 0;
    login();
    pressRing(STOREHOUSE, 2);
    look("upgrade_busy");
    EXPECT_TRUE(client.sees("Still at work: Farm"));
    // Nobody is free, so this tap sends nothing; btn_upgradeNow pays gold instead and raises the
    // level at once, from 11 to 12.
    client.tap("btn_upgrade");
    client.wait(3);
    EXPECT_EQ(count("Building_Upgrade"), 0);
    client.tap("btn_upgradeNow");
    client.tap("btn_ok");
    client.wait(0.5);
    EXPECT_EQ(buildingProxy.levelAt(STOREHOUSE), 12);
    EXPECT_EQ(home->find<Text>("text_flagLv").text(), "Lv.12");  // ready for the next one
}

TEST_F(Buildings, WorkGoesOnWhenItsHouseRisesForGold) {
    constexpr int STABLE = 5, COLLEGE = 7;
    player.gold = 1'000'000;
    player.at(CASTLE)->level = player.at(WALL)->level = topLevel;
    player.treatArmy = {{42300001, 5}};
    player.treatEndTime = wallTime() + 3'600'000;
    for (auto& [id, each] : player.buildings)
        if (each.code == building::hospital) each.status = server::Building::Working;
    login();
    for (int site : {STABLE, COLLEGE, buildingProxy.getBuildingByCode(building::hospital)->location}) {
        const int level = buildingProxy.levelAt(site);
        cls::NodeUpgrade.show(site);
        client.wait();
        client.tap("btn_upgradeNow");
        client.tap("btn_ok");
        EXPECT_EQ(buildingProxy.levelAt(site), level + 1);
        // Raising for gold must hand back the status the house had before: one that falls to idle
        // here would lose its bar and hide the work that still runs.
        EXPECT_EQ(buildingProxy.statusAt(site), building::working);
        home->clearAllPanel();
    }
    expectServersCity();

    server::Building& hospital = *player.at(buildingProxy.getBuildingByCode(building::hospital)->location);
    hospital.status = server::Building::Rising;
    // Its time is over as of now, so that jobs::finish can close the upgrade; the treatment has
    // most of its hour left, and the status has to return to working instead of idle.
    hospital.endUpgradeTime = wallTime();
    login();
    jobs::finish(hospital.location);
    client.wait(0.5);
    EXPECT_EQ(hospital.status, server::Building::Working) << "it helps to heal";
    expectServersCity();
}

TEST_F(Buildings, FinishingCostsAllTheTimeLeft) {
    freeBuilders();
    login();
    cls::PopupSpeedUp.show(buildingProxy.getBuilding(STOREHOUSE)->id);
    client.wait();
    EXPECT_FALSE(robot::find("PopupSpeedUp")) << "nothing is there to finish";
    pressRing(STOREHOUSE, 2);
    client.tap("btn_upgrade");
    const int64_t gold = userProxy.stock(resource::gold);
    const Building& storehouse = *buildingProxy.getBuilding(STOREHOUSE);
    cls::PopupSpeedUp.show(storehouse.id);
    client.wait();
    // The price is read before the tap, as what is shown has to be what is charged: first it is
    // held against the formula for the seconds left, then against the gold that goes.
    const std::string price = home->find<Text>("btn_speedUp/text_gold").text();
    EXPECT_EQ(price, std::to_string(GoldProxy::calculateGold(buildingProxy.getTimeLeft(storehouse).seconds)));
    client.tap("btn_speedUp");
    EXPECT_EQ(std::to_string(gold - userProxy.stock(resource::gold)), price);
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
}

TEST_F(Buildings, AHigherWallKeepsItsDamage) {
    freeBuilders();
    player.at(CASTLE)->level = topLevel;
    player.gold = 1'000'000;
    player.defenseValue = 5000;
    // In milliseconds: the fire began 30 minutes and 9 seconds ago and burns for 30 minutes more.
    // After the rise the client has to arrive at the same wall as standingWall reckons for the
    // server.
    player.burningBeginTime = wallTime() - 1'809'000;
    player.burningEndTime = wallTime() + 1'800'000;
    login();
    cls::NodeUpgrade.show(WALL);
    client.wait();
    client.tap("btn_upgradeNow");
    client.tap("btn_ok");
    EXPECT_EQ(proxy::defenseProxy.getDefenseValue(), server::standingWall(player));

    server::Building& wall = *player.at(WALL);
    const int level = wall.level;
    wall.status = server::Building::Rising;
    wall.endUpgradeTime = wallTime() + 1'000'000;
    player.tools = {{200201, 100}};
    login();
    cls::PopupSpeedUpGoods.show(wall.id);
    client.wait();
    client.type("edit_count", "100");
    client.tap("btn_use");
    client.tap("btn_ok");
    client.wait(2);
    EXPECT_EQ(buildingProxy.levelAt(WALL), level + 1);
    EXPECT_EQ(proxy::defenseProxy.getDefenseValue(), server::standingWall(player));
}

TEST_F(Buildings, SpeedingUpGoesByTheTimeThatIsLeft) {
    auto* farm = buildingProxy.getBuilding(FARM);
    farm->status = building::upgrading;
    // These are the client's own times, in seconds. 3,000 seconds less 600 leave about 40 minutes
    // for the first popup, and another 600 less about 30 for the second; each has to follow while
    // it is open.
    farm->beginUpgradeTime = proxy::now();
    farm->endUpgradeTime = proxy::now() + 3000;
    for (auto& way : {cls::PopupSpeedUp, cls::PopupSpeedUpGoods}) {
        way.show(farm->id);
        client.wait(0.5);
        farm->endUpgradeTime = farm->endUpgradeTime - 600;  // an ally has helped
        show();
        const std::string left = clockText(farm->endUpgradeTime - proxy::now());
        EXPECT_TRUE(read(fmt::format("{}/text_timer", way.name)).ends_with(left));
    }

    auto& use = static_cast<Button&>(client.find("btn_use"));
    EXPECT_TRUE(use.enabled());
    client.type("edit_count", "0");
    EXPECT_FALSE(use.enabled());
}

TEST_F(Buildings, GoldPaysForWhatIsMissing) {
    freeBuilders();
    // Without wood the tap on btn_upgrade leads to an offer, and nothing is sent. btn_trade then
    // buys what is missing and starts the work in one go.
    player.wood = 0;
    login();
    const int64_t gold = userProxy.stock(resource::gold);
    pressRing(STOREHOUSE, 2);
    client.tap("btn_upgrade");
    client.wait(0.5);
    look("upgrade_lack");
    EXPECT_EQ(count("Building_Upgrade"), 0);
    client.tap("btn_trade");
    EXPECT_EQ(buildingProxy.statusAt(STOREHOUSE), building::upgrading);
    EXPECT_LT(userProxy.stock(resource::gold), gold);
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
}

TEST_F(Buildings, ARefusalLeavesThePanelAsItWas) {
    freeBuilders();
    login();
    pressRing(STOREHOUSE, 2);
    // Taken from the server after the login, so the client still believes in its wood and sends
    // the request, which the server then refuses.
    const int64_t wood = std::exchange(player.wood, 0);
    client.tap("btn_upgrade");
    EXPECT_EQ(count("Building_Upgrade"), 1);
    EXPECT_EQ(buildingProxy.statusAt(STOREHOUSE), building::idle);
    EXPECT_EQ(userProxy.stock(resource::wood), 0);  // it has asked what there is
    player.wood = wood;
    login();
    client.wait(3);
    client.tap("btn_upgrade");
    EXPECT_EQ(buildingProxy.statusAt(STOREHOUSE), building::upgrading);
    EXPECT_FALSE(isOpen("NodeUpgrade"));
}

TEST_F(Buildings, AMissingNeedLeadsThereAndBack) {
    // One level short of what the castle asks for: the wall needs 12. btn_go opens the wall's
    // panel, and once the wall has risen the castle's comes back by itself.
    player.at(WALL)->level = 11;
    player.gold = 1'000'000;
    login();
    pressRing(CASTLE, 2);
    EXPECT_FALSE(home->find<Button>("btn_upgrade").enabled());
    look("upgrade_needs");
    client.tap("btn_go");
    client.wait(0.5);
    EXPECT_EQ(home->find<Text>("text_flagName").text(), "City Wall");

    client.tap("btn_upgradeNow");
    client.tap("btn_ok");
    client.wait(0.5);
    EXPECT_EQ(buildingProxy.levelAt(WALL), 12);
    EXPECT_EQ(home->find<Text>("text_flagName").text(), "Castle");
    EXPECT_TRUE(home->find<Button>("btn_upgradeNow").enabled());
}

TEST_F(Buildings, TheHiredBuilderStaysAsLongAsHeIsNeeded) {
    // One minute is left of his hire, too short for this work. The first tap therefore leads to an
    // offer to prolong it for 250 gold, and the second one sends the order.
    player.workers[2].exceedTime = (proxy::now() + 60) * 1000;
    login();
    const int64_t gold = userProxy.stock(resource::gold);
    pressRing(STOREHOUSE, 2);
    client.tap("btn_upgrade");
    EXPECT_EQ(count("Building_Upgrade"), 0);
    client.tap("btn_ok");
    EXPECT_EQ(userProxy.stock(resource::gold), gold - 250);
    client.tap("btn_upgrade");
    EXPECT_EQ(count("Building_Upgrade"), 1);
}

TEST_F(Buildings, ACastleWaitsForTheNextAge) {
    freeBuilders();
    player.food = player.wood = player.iron = player.silver = 1'000'000'000;
    // Everything stands at 20 and the stocks are full, so that the age is the one thing left to
    // stop the castle.
    for (auto& [id, each] : player.buildings) each.level = 20;
    login();
    auto rises = [&] { return buildingProxy.canUpgrade(*buildingProxy.getBuilding(CASTLE)); };
    // Asks the server past the client's own check, as both have to hold the same rule: -7104
    // refuses, 1000 accepts.
    auto upgrade = [&] { return server.ask("Building_Upgrade", {{"id", player.at(CASTLE)->id}})["feedback"].num(); };
    pressRing(CASTLE, 2);
    look("age");
    EXPECT_TRUE(client.sees("Age of Steel"));
    EXPECT_FALSE(home->find<Button>("btn_upgrade").enabled());
    EXPECT_FALSE(rises());
    EXPECT_EQ(upgrade(), -7104);
    userProxy.kingLevelCode = 3;
    EXPECT_TRUE(rises()) << "an age that the game doesn't know";

    constexpr int64_t AN_AGE = 20 * 86'400'000LL;
    setWallTime(wallTime() + AN_AGE);
    login();
    EXPECT_TRUE(rises());
    EXPECT_EQ(upgrade(), 1000);
}

TEST_F(Buildings, AFreeSiteIsBuiltOn) {
    freeBuilders();
    login();
    const int site = buildingProxy.freeOuterSite();
    ASSERT_NE(site, noSite);
    home->view.openPanel(*city().buildBgr.child(config::pitConfig[site].code),
        [&] { return cls::NodeBuild.show(site, int(building::sawmill)); });
    client.wait(0.5);
    EXPECT_EQ(home->find<Text>("txt_building").text(), "Sawmill");
    city().refreshBuildings();  // as a repeated login does
    EXPECT_TRUE(city().buildBgr.child(CityView::PREVIEW));
    look("build");
    robot::drag({400, 500}, {400, 400});  // the wheel, down by one
    client.wait(0.5);
    EXPECT_EQ(home->find<Text>("txt_building").text(), "Military Tent");
    robot::drag({400, 400}, {400, 500});
    client.wait(0.5);
    client.tap("btn_build");
    EXPECT_FALSE(isOpen("NodeBuild"));
    ASSERT_TRUE(city().building(site));
    EXPECT_EQ(city().building(site)->code, building::sawmill);
    EXPECT_EQ(player.at(site)->code, building::sawmill);
    EXPECT_TRUE(city().tipBgr.child(site));

    // An inner site offers each building once, and the player has them all.
    cls::NodeBuild.show(11);
    client.wait();
    EXPECT_FALSE(home->find<Button>("btn_build").enabled());
}

TEST_F(Buildings, WoodsAreCleared) {
    constexpr int GROUP = 9992;
    player.at(CASTLE)->level = topLevel;
    login();
    cls::NodeUnlockPosition.show(GROUP);
    client.wait();
    EXPECT_FALSE(home->find<Button>("btn_unlock").enabled());
    look("unlock");
    player.food = player.wood = player.iron = player.silver = 100'000'000;
    login();
    home->find("NodeUnlockPosition").remove();
    cls::NodeUnlockPosition.show(GROUP);
    client.tap("btn_unlock");
    EXPECT_EQ(player.sites[GROUP], 1);
    EXPECT_EQ(proxy::unlockPositionProxy.unlockPositions[GROUP], 1);
    EXPECT_FALSE(isOpen("NodeUnlockPosition"));
    client.wait(2.1);
    EXPECT_FALSE(city().buildBgr.child(GROUP));
}

TEST_F(Buildings, DetailsCountTheBonuses) {
    freeBuilders();
    player.at(FARM)->level = 3;
    login();
    // The two bonuses are added up before they are applied: 430 times 0.5 gives the 215 below,
    // where one upon the other would give about 242.
    proxy::buffProxy.setData({{"8002", 0.25}, {"8135", 0.25}});
    pressRing(FARM, 1);
    look("details");
    EXPECT_TRUE(client.sees("430"));
    EXPECT_TRUE(client.sees("+ 215"));
    client.tap("btn_moreInfo");
    client.wait(0.5);
    look("moreinfo");
    EXPECT_TRUE(client.sees("Farm by level"));
    client.tap("btn_close");

    for (int status : {building::upgrading, building::idle}) {  // its builder is done meanwhile
        buildingProxy.getBuilding(FARM)->status = status;
        show();
        EXPECT_EQ(static_cast<Button&>(client.find("btn_another")).enabled(), status == building::idle);
    }
    client.tap("btn_another");
    EXPECT_FALSE(isOpen("NodeDetails"));
    EXPECT_GT(buildingProxy.getBuilding(FARM)->endDestroyTime, 0);
    EXPECT_TRUE(city().tipBgr.child(FARM));
    EXPECT_EQ(ring(FARM).children().size(), 1);  // nothing hurries that
    pressRing(STOREHOUSE, 1);
    EXPECT_FALSE(robot::find("btn_another"));
    ++player.at(STOREHOUSE)->level;  // its builder is done meanwhile
    login();
    client.wait();
    EXPECT_EQ(read("text_flagLv"), levelText(player.at(STOREHOUSE)->level));
}

TEST_F(Buildings, AStorehousePromisesWhatItsLordKnows) {
    freeBuilders();
    // One level below, between and at the bounds: iron joins from castle level 10, silver from 15,
    // so at 12 there is iron but no silver.
    for (int castle : {9, 12, 15}) {
        player.at(CASTLE)->level = castle;
        login();
        cls::NodeUpgrade.show(STOREHOUSE);
        client.wait(0.5);
        look(fmt::format("storehouse_{}", castle));
        std::set<std::string> gains;
        for (auto& gain : client.find("gains").children())
            if (auto* what = gain->seek<Text>("txt_what")) gains.insert(what->text());
        EXPECT_TRUE(gains.contains(text(resource::food.name)));
        EXPECT_EQ(gains.contains(text(resource::iron.name)), castle >= 10) << castle;
        EXPECT_EQ(gains.contains(text(resource::silver.name)), castle >= 15) << castle;
        director().back();
        client.wait(0.5);
    }
}

TEST_F(Buildings, ALostAnswerIsMadeUpFor) {
    connectLogin();
    freeBuilders();
    login();
    pressRing(STOREHOUSE, 2);
    server.answersArrive = false;
    // The first request reaches the server, but its answer is swapped for status 0 and an empty
    // body, as if the line had broken; later ones pass. The old transport is kept in wire.
    Request::transport = [wire = Request::transport, isLost = true](auto& url, auto& body, auto answer) mutable {
        if (!std::exchange(isLost, false)) return wire(url, body, answer);
        wire(url, body, [answer](int, const std::string&) { answer(0, ""); });
    };
    // The work is done on the server though the tap heard nothing of it. The client has to find
    // that out within the second that follows, and during the tap its wood changes once, not back
    // and forth.
    EXPECT_EQ(heard(resource::wood.changed, [&] { client.tap("btn_upgrade"); }), 1);
    EXPECT_EQ(player.at(STOREHOUSE)->status, server::Building::Rising);
    client.wait(1);
    expectServersCity();
    EXPECT_FALSE(isOpen("NodeUpgrade"));
}

TEST_F(Buildings, ARestartFindsWhatWentOnMeanwhile) {
    freeBuilders();
    login();
    pressRing(STOREHOUSE, 2);
    client.tap("btn_upgrade");
    // Goes the way of a fresh start: scenes and state are cleared first, then the clock is set,
    // and the login comes before the scene. home has to be set anew, as the old one went with the
    // scenes.
    auto restart = [&] {
        director().clear();
        resetState();
        proxy::systemProxy.setServerTime(wallTime() / 1000);
        proxy::systemProxy.start();
        login();
        home = &client.show<Home>();
        client.wait(2.5);
    };
    restart();
    EXPECT_EQ(buildingProxy.statusAt(STOREHOUSE), building::upgrading);
    expectServersCity();

    // The work ended a second ago, while the client was away; the level has to be there at the
    // login without anything being tapped.
    player.at(STOREHOUSE)->endUpgradeTime = wallTime() - 1000;
    restart();
    EXPECT_EQ(buildingProxy.levelAt(STOREHOUSE), 12);
    expectServersCity();
}
