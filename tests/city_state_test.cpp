/*
 * Feeds the model's global proxies with data shaped like the server's (login lists, replies
 * through applyReply, numbered pushes through dispatchPush) and checks what they derive from it:
 * sites, room, troops, incomes, prices. The proxies read one another, so a test often sets one and
 * asks another, as when a castle in the building list gives userProxy its level. CityState has the
 * helpers that lay out a city; build() empties it first, so a second call replaces the buildings
 * of the first. Times arrive in milliseconds and are kept in seconds, counted against NOW.
 */
#include "model/army.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/defense.h"
#include "model/gold.h"
#include "model/goods.h"
#include "model/hospital.h"
#include "model/lordskill.h"
#include "model/resource.h"
#include "model/study.h"
#include "model/system.h"
#include "model/unlock.h"
#include "model/user.h"
#include "model/wish.h"
#include "model/worker.h"
#include "tables/city.h"
#include "tests/heard.h"
#include "tests/now.h"

#include <gtest/gtest.h>

using namespace proxy;

// Holds no data of its own: what the helpers change lies in the shared proxies, so a test that
// moves the clock also sets it back.
class CityState : public testing::Test {
protected:
    // An idle building as the login's flat list has it, with what follows for its code.
    static std::vector<Value> idle(int id, int code, int level, int site, std::vector<Value> tail = {}) {
        // Six zeros stand between the site and the fields that depend on the code, so the tail
        // starts at the eleventh value.
        std::vector<Value> values{id, code, level, site, 0, 0, 0, 0, 0, 0};
        values.insert(values.end(), tail.begin(), tail.end());
        return values;
    }
    // The number of buildings comes first, then their values without separators. A tail of the
    // wrong length would shift every building behind it.
    static Value cityOf(std::initializer_list<std::vector<Value>> buildings) {
        std::vector<Value> list{int(buildings.size())};
        for (auto& each : buildings) list.insert(list.end(), each.begin(), each.end());
        return Value::list(list);
    }
    // One building of each code, on the sites from 20 on.
    static void build(std::initializer_list<std::pair<int, int>> codesAndLevels) {
        // Id and site get the same number, so 20 is the first building listed and 21 the second,
        // whether a call takes an id or a site.
        int site = 20;
        buildingProxy.setData(Value::list({0}));
        for (auto [code, level] : codesAndLevels) {
            buildingProxy.setBuilding({{"id", site}, {"code", code}, {"level", level}, {"location", site}});
            ++site;
        }
    }
};

TEST_F(CityState, TheFlatListOfBuildingsIsRead) {
    // Anything but 0 will do here: the check below shows that a new list clears it.
    buildingProxy.preBuiltCode = building::farm;
    buildingProxy.setData(cityOf({
        idle(1, building::college, 3, 7, {NOW * 1000 + 1, NOW * 1000 + 5001, 700100}),
        idle(2, building::farm, 4, 20, {0, NOW * 1000 + 2500, NOW * 1000 - 1}),
        idle(3, building::wall, 2, 2, {NOW * 1000}),
        idle(4, building::warHall, 1, 16),
        idle(5, building::castle, 9, 1),
        idle(6, building::hospital, 1, 99),
    }));
    auto* college = buildingProxy.getBuildingById(1);
    ASSERT_TRUE(college);
    // Milliseconds become seconds in two ways. The end of a study is rounded up, so 5001 ms give 6
    // seconds; the other two times are rounded down, so 2500 ms give 2 and -1 ms gives -1.
    EXPECT_EQ(college->studyEndTime, NOW + 6);
    EXPECT_EQ(college->studyCode, 700100);
    EXPECT_EQ(buildingProxy.getBuilding(20)->speedUpEndTime, NOW + 2);
    EXPECT_EQ(buildingProxy.getBuilding(20)->lastCollectTime, NOW - 1);
    EXPECT_EQ(buildingProxy.getBuilding(2)->endUpgradeTime, NOW);
    EXPECT_EQ(buildingProxy.getLevel(building::warHall), 1);
    EXPECT_EQ(userProxy.getLevel(), 9);
    EXPECT_EQ(buildingProxy.preBuiltCode, 0);
    // Site 99 doesn't exist, so the hospital is dropped. Five of the six listed buildings remain,
    // which makes 8 with the additional three.
    EXPECT_FALSE(buildingProxy.getBuildingByCode(building::hospital));
    EXPECT_EQ(buildingProxy.getBuildings().size(), 8u);  // with the three that the server doesn't know

    // The count promises three buildings, but the values end within the first. Reading has to stop
    // there and add none of them, which leaves just the three additional ones.
    buildingProxy.setData(Value::list({3, 7, building::farm}));
    EXPECT_EQ(buildingProxy.getBuildings().size(), 3u);
    EXPECT_EQ(buildingProxy.statusAt(58), 1000);
}

TEST_F(CityState, RepliesChangeTheirBuildingAlone) {
    build({{building::barracks, 2}, {building::tent, 1}});
    // This pointer is used again after the reply, so the reply has to change the building in
    // place. The reply has no level, and the old 2 must stay.
    auto* barracks = buildingProxy.getBuilding(20);
    Value reply{{"building", {{"id", 20}, {"location", 20}, {"status", 2}, {"trainningEndTime", NOW * 1000 + 59'001}}}};
    applyReply(reply);
    EXPECT_EQ(barracks->level, 2);
    // 59'001 ms are rounded up to 60 seconds.
    EXPECT_EQ(buildingProxy.getTimeLeft(*barracks).seconds, 60);
    EXPECT_EQ(buildingProxy.getTimeLeft(*barracks).speedUp, "Building_Training_SpeedUp");

    // Another building on the same site has nothing of the old one.
    buildingProxy.setBuilding({{"id", 77}, {"code", building::farm}, {"location", 20}});
    EXPECT_EQ(buildingProxy.getBuilding(20)->level, 0);
    EXPECT_FALSE(buildingProxy.getBuildingById(20));
    EXPECT_EQ(buildingProxy.countBuildings(building::farm), 1);

    buildingProxy.removeBuildingById(77);
    // Id 0 must not match anything: site 55 is occupied although build() put nothing there, and
    // that building has to survive.
    buildingProxy.removeBuildingById(0);
    EXPECT_FALSE(buildingProxy.getBuilding(20));
    EXPECT_TRUE(buildingProxy.getBuilding(55));
}

TEST_F(CityState, BusyBuildingsTellWhatSpeedsThemUp) {
    // A hospital's end comes from healProxy and not from the building, which is why its row
    // expects 30 seconds where the others expect the 10 that are filled in below.
    healProxy.setData({{"treatBeginTime", NOW * 1000}, {"treatEndTime", NOW * 1000 + 30'000}});
    struct {
        int code, status;
        const char *end, *message;
        int64_t seconds;
    } cases[] = {
        {building::farm, building::upgrading, "endUpgradeTime", "Building_Upgrade_SpeedUp", 10},
        {building::trapWorkshop, building::working, "productEndTime", "Building_Fortress_Make_SpeedUp", 10},
        {building::college, building::working, "studyEndTime", "Building_College_Study_SpeedUp", 10},
        {building::hospital, building::working, "", "Building_Firstaid_Treat_SpeedUp", 30},
        {building::blacksmith, building::working, "workEndTime", "CS_EQUIPMENT_MANUFACTURE_SPEEDUP", 10},
        {building::blacksmith, building::working, "", "", 0},
        {building::college, building::idle, "studyEndTime", "", 0},
    };
    // Status and end time are both needed: the last two rows, a working blacksmith without an end
    // and an idle college with one, give no message and 0 seconds.
    for (auto& each : cases) {
        Building busy{.code = each.code, .status = each.status};
        fill(busy, Value{{each.end, NOW * 1000 + 10'000}});
        auto left = buildingProxy.getTimeLeft(busy);
        EXPECT_EQ(left.speedUp, each.message);
        EXPECT_EQ(left.seconds, each.seconds) << each.message;
        // By now all the ends have passed, and the time left stops at 0 instead of turning
        // negative. The clock then goes back for the next row.
        systemProxy.setServerTime(NOW + 100);
        EXPECT_EQ(buildingProxy.getTimeLeft(busy).seconds, 0);
        systemProxy.setServerTime(NOW);
    }
}

TEST_F(CityState, ABuildingFindsItsSite) {
    build({{building::farm, 2}, {building::farm, 5}});
    // Of two farms the one at level 5 is chosen, not the first. A type that isn't built yet gets
    // an empty site, 22 for the sawmill, even though no land counts as cleared at this point.
    EXPECT_EQ(buildingProxy.siteFor(building::farm), 21);
    EXPECT_EQ(buildingProxy.siteFor(building::sawmill), 22);
    EXPECT_EQ(buildingProxy.siteFor(building::trapWorkshop), 12);
    EXPECT_EQ(buildingProxy.siteFor(418000), 5);

    // The groups 9990 (21 to 24) and 9991 (20, 25 to 28): only cleared sites are offered.
    EXPECT_EQ(buildingProxy.freeOuterSite(), noSite);
    // Site 20 is cleared but has a farm on it, so 25 is the first that is both cleared and empty.
    // Once 9990 is cleared too, 21 is passed over for the same reason and 22 is next.
    unlockPositionProxy.setData({{"9990", 0}, {"9991", 1}});
    EXPECT_EQ(buildingProxy.freeOuterSite(), 25);
    unlockPositionProxy.unlock(9990);
    EXPECT_EQ(buildingProxy.freeOuterSite(), 22);
    EXPECT_EQ(unlockPositionProxy.getLockStatusByLoc(40), -1);

    for (int site = 5; site <= 54; ++site)
        buildingProxy.setBuilding({{"id", 100 + site}, {"code", building::tent}, {"location", site}});
    // Id 112 stood on site 12, now the one empty site between 5 and 54.
    buildingProxy.removeBuildingById(112);
    EXPECT_EQ(buildingProxy.siteFor(building::sawmill), noSite);
    EXPECT_EQ(buildingProxy.siteFor(418000), noSite);  // 12 is kept for the trap workshop
}

TEST_F(CityState, MissionsLeadToTheirSite) {
    // These levels decide the rows below. The farm on 21 already has level 3, so a mission for
    // that level asks for another farm; the sawmill on 23, at level 3, is the closest to level 4.
    build({{building::castle, 5}, {building::farm, 3}, {building::sawmill, 0}, {building::sawmill, 3}});
    // Of this group's sites the castle holds 20, so missions that need cleared land lead to 25.
    unlockPositionProxy.setData({{"9991", 1}});
    std::pair<int, int> sites[] = {
        {3000036, 20},      // raise the castle
        {2104206, 22},      // a sawmill
        {3000031, 25},      // build an iron mine
        {3000012, 38},      // a site
        {2105301, 25},      // raise a farm to level 3: a new one, on cleared land
        {2105401, 23},      // raise the best sawmill below level 4
        {3000010, noSite},  // research without a college
        {3000034, noSite},
    };
    for (auto [mission, site] : sites) EXPECT_EQ(buildingProxy.siteForMission(mission), site) << mission;
}

TEST_F(CityState, BuiltTypesAreNoLongerOffered) {
    auto codes = [](const std::vector<ToBeBuilt>& rows) {
        std::vector<int> codes;
        for (auto& row : rows) codes.push_back(row.code);
        return codes;
    };
    build({{building::market, 1}, {building::barracks, 0}});
    auto inner = codes(buildingProxy.getInnerToBeBuilt());
    EXPECT_EQ(inner.size(), 8u);
    EXPECT_EQ(inner.front(), building::stable);
    EXPECT_EQ(codes(buildingProxy.getOuterToBeBuilt()).size(), 6u);
    // The limit is read from the table, so the check still holds when the table changes. The farms
    // start on site 20, in place of the market, and once the limit is reached the list starts with
    // the sawmill.
    int most = config::tempBuilding[building::farm].num;
    for (int site = 20; site < 20 + most; ++site)
        buildingProxy.setBuilding({{"id", 100 + site}, {"code", building::farm}, {"location", site}});
    EXPECT_EQ(codes(buildingProxy.getOuterToBeBuilt()).front(), building::sawmill);
}

TEST_F(CityState, UpgradesNeedResourcesABuilderAndOtherBuildings) {
    // canUpgrade is asked after each step: first there is no builder, then the castle is too low,
    // then all is met, and at last a single unit of food is missing.
    build({{building::wall, 1}, {building::castle, 1}});
    auto& wall = *buildingProxy.getBuilding(20);
    auto costs = config::tempBuilding[building::wall].costs(2);
    // Sets the stock to exactly the cost of level 2, less `missing` food, so pay(0) also shows
    // that the bare amount is enough.
    auto pay = [&](int64_t missing) {
        userProxy.setStock(resource::food, costs.food - missing);
        userProxy.setStock(resource::wood, costs.wood);
        userProxy.setStock(resource::iron, costs.iron);
        userProxy.setStock(resource::silver, costs.silver);
    };
    pay(0);
    EXPECT_FALSE(buildingProxy.canUpgrade(wall));
    // A workEndTime of 0 is long past, so this builder is idle. He is hired until twice NOW,
    // written in milliseconds.
    workerProxy.setData({{"1", {{"id", "1"}, {"workEndTime", 0}, {"exceedTime", NOW * 2000}}}});
    EXPECT_FALSE(buildingProxy.canUpgrade(wall));  // the castle has to be at level 2
    buildingProxy.setLv(21, 2);
    EXPECT_TRUE(buildingProxy.canUpgrade(wall));
    pay(1);
    EXPECT_FALSE(buildingProxy.canUpgrade(wall));

    Building warHall{.code = building::warHall, .level = 1};  // one needs an item as well
    EXPECT_FALSE(buildingProxy.hasUpgradeItem(warHall));
    goodsProxy.updateGoods(Value::list({77, 200009, 1}));
    EXPECT_TRUE(buildingProxy.hasUpgradeItem(warHall));
}

TEST_F(CityState, TroopsLeaveComeHomeAndAreReplaced) {
    userProxy.uid = "7";
    // Kinds with no troops are left out, so two of the three remain. The order sent doesn't count:
    // 42300001 comes first among the soldiers and 41600002 among the traps, though both were sent
    // second.
    armsProxy.setData({{"42300002", 5}, {"42300001", 10}, {"42400001", 0}}, {{"41600001", 3}, {"41600002", 4}});
    auto soldiers = armsProxy.getAvailableArms();
    ASSERT_EQ(soldiers.size(), 2u);
    EXPECT_EQ(soldiers[0].armsCode, 42300001);
    EXPECT_EQ(armsProxy.getAvailableTraps()[0].armsCode, 41600002);

    // An army in a push replaces the old one whole: the 5 of 42300002 are gone and 8 remain. Traps
    // aren't mentioned, so all 7 stay.
    dispatchPush(18012, {{"army", {{"42300001", 8}}}});
    EXPECT_EQ(armsProxy.getAvailableArmsTotalNum(), 8);
    EXPECT_EQ(armsProxy.getAvailableTrapsTotalNum(), 7);
    // Soldiers and traps share one map here and are told apart by their codes. The single trap
    // replaces the 7 and isn't added to them.
    armsProxy.updateArmy({{"42300001", 8}, {"41600001", 1}});
    EXPECT_EQ(armsProxy.getAvailableTrapsTotalNum(), 1);
    // An empty map of traps differs from a missing one: it means that none are left.
    dispatchPush(18012, {{"army", {{"42300001", 8}}}, {"traps", Value::map({})}});
    EXPECT_EQ(armsProxy.getAvailableTrapsTotalNum(), 0) << "all used up";

    // The troops travel as JSON text inside the push, three of 42300001 each time. The calls below
    // build on one another, starting from 8.
    auto march = [](const char* uid, const char* state, int type = 1, int rally = 0) {
        dispatchPush(12002,
            {{"uid", uid}, {"state", state}, {"type", type}, {"massActionId", rally}, {"army", "{\"42300001\":3}"}});
        return armsProxy.getArmsHave(42300001);
    };
    // The first three calls must leave the 8 alone: the march of another uid, one of type 9 and
    // the rally. After that each departure takes 3, giving 5 and then 2, and the return brings 3
    // back.
    EXPECT_EQ(march("8", "go"), 8);
    EXPECT_EQ(march("7", "go", 9), 8);
    EXPECT_EQ(march("7", "go", 20, 5), 8) << "a rally against the palace";
    EXPECT_EQ(march("7", "go"), 5);
    EXPECT_EQ(march("7", "mass"), 2);
    EXPECT_EQ(march("7", "returned"), 5);
}

TEST_F(CityState, TentsAndHospitalsGiveRoomByLevel) {
    build({{building::tent, 0}, {building::tent, 1}, {building::tent, 2}});
    EXPECT_EQ(trainProxy.getMaxCapacity(), 10 + 20 + 40);
    // The tents are gone with the old city. A hospital still at level 0 adds no room, so just the
    // other two count.
    build({{building::hospital, 0}, {building::hospital, 1}, {building::hospital, 2}});
    EXPECT_EQ(healProxy.getMaxCapacity(), 220 + 480);
}

TEST_F(CityState, ArmsHavePictures) {
    // A picture isn't always named after its own code: 41600008 borrows the icon of 41600002, and
    // 41600009 has an icon file as its img.
    EXPECT_EQ(trainProxy.getArmsImage(42300010).img, "army/42300010.png");
    EXPECT_EQ(trainProxy.getArmsImage(41600008).icon, "icon/army_41600002");
    EXPECT_EQ(trainProxy.getArmsImage(41600009).img, "icon/army_41600009_icon1.png");
}

TEST_F(CityState, BuildersWorkWhileTheyAreHired) {
    build({{building::farm, 1}});
    // The worker's data below has no start of work, so startTime() has to get it from the building
    // he works on.
    buildingProxy.getBuilding(20)->beginUpgradeTime = NOW - 50;
    auto worker = [](int id, int buildingId, int64_t workLeft, int64_t hireLeft) {
        return Value{{"id", std::to_string(id)}, {"buildingId", buildingId}, {"workEndTime", (NOW + workLeft) * 1000},
            {"exceedTime", (NOW + hireLeft) * 1000}};
    };
    // Worker 1 finished 5 seconds ago and is idle, though his data still names building 20. Worker
    // 2 is busy for another minute.
    workerProxy.setData({{"1", worker(1, 20, -5, 9999)}, {"2", worker(2, 20, 60, 100)}});
    EXPECT_TRUE(workerProxy.hasIdleWorker());
    EXPECT_EQ(workerProxy.getGoldWorker()->startTime(), NOW - 50);

    // Now worker 1 is busy, and worker 2 has finished but his hire ran out a second ago, so nobody
    // is free. finishWork then frees worker 1 by the building's id, before his time is up.
    workerProxy.setData({{"1", worker(1, 20, 60, 9999)}, {"2", worker(2, 3, -5, -1)}});
    EXPECT_FALSE(workerProxy.hasIdleWorker());
    EXPECT_EQ(workerProxy.getShortestWorker(), workerProxy.getNormalWorker());
    workerProxy.finishWork(20);
    EXPECT_TRUE(workerProxy.hasIdleWorker());
}

TEST_F(CityState, TheWoundedAreCounted) {
    healProxy.setData({{"wounded", {{"42400001", 2}, {"42300001", 5}, {"42500001", 0}}}, {"treatEndTime", 1001}});
    ASSERT_EQ(healProxy.wounded.size(), 2u);
    EXPECT_EQ(healProxy.wounded[0].armsCode, 42300001);
    // The new list of wounded replaces the old one, while the end of treatment, absent here, is
    // kept: 1001 ms, rounded up to 2 seconds. The total below is therefore 2 + 4, without the
    // earlier 5.
    healProxy.setData({{"wounded", {{"42400001", 2}}}});
    EXPECT_EQ(healProxy.getTreatEndTime(), 2);
    healProxy.addNewWounded(42300001, 4);
    EXPECT_EQ(healProxy.getTotalWoundedNum(), 6);
}

TEST_F(CityState, TheWallBurnsAndIsRepaired) {
    build({{building::wall, 1}});  // holds 6000
    EXPECT_EQ(buildingProxy.getOldMaxDefenseValue(), 0);
    auto burn = [](int64_t begin, int64_t end, double value) {
        dispatchPush(18006, {{"burningBeginTime", (NOW + begin) * 1000}, {"burningEndTime", (NOW + end) * 1000},
                                {"defenseValue", value}});
        return defenseProxy.getDefenseValue();
    };
    // Fire takes one point in 18 seconds: 36 seconds cost 2, and 98.7 is rounded down to 98.
    EXPECT_EQ(burn(-36, 100, 100.7), 98);
    EXPECT_TRUE(defenseProxy.isOnFire());
    // An hour of fire would cost 200 points, but the value stops at 0, and reaching 0 here doesn't
    // make the city fall.
    EXPECT_EQ(burn(-3600, 100, 5), 0);
    EXPECT_FALSE(defenseProxy.hasFallen());
    // This fire went out 20 seconds ago, so 180 of the 200 seconds count: 100 - 10 = 90.
    EXPECT_EQ(burn(-200, -20, 100), 90);
    EXPECT_FALSE(defenseProxy.isOnFire());
    applyReply({{"defenseValue", 100}});
    EXPECT_EQ(defenseProxy.getDefenseValue(), 100);  // the fire that is over counts no more

    // The value is capped at what the wall holds. A wall of level 2 holds more, so the same 6000
    // then counts as broken.
    defenseProxy.updateDefense(99999);
    EXPECT_EQ(defenseProxy.getDefenseValue(), 6000);
    EXPECT_FALSE(defenseProxy.isBroken());
    buildingProxy.setLv(20, 2);
    EXPECT_TRUE(defenseProxy.isBroken());
}

TEST_F(CityState, ResearchGivesItsBuff) {
    studyProxy.setData({{"700100", 2}});
    EXPECT_DOUBLE_EQ(studyProxy.getBuffValue(700100), 0.08);
    studyProxy.setData({{"700100", 4}});
    EXPECT_EQ(studyProxy.getSeconds(700100), 5063);
    studyProxy.setData({{"700100", 5}});
    EXPECT_EQ(studyProxy.getSeconds(700100), 0);

    build({{building::college, 1}});
    EXPECT_EQ(studyProxy.getSkillOnUpgrade().code, 0);
    // The research under way is read from the college, not from the levels given to studyProxy.
    // The reply finds the college by its site alone.
    buildingProxy.setBuilding(
        {{"location", 20}, {"status", 2}, {"studyCode", 700200}, {"studyEndTime", (NOW + 9) * 1000}});
    EXPECT_EQ(studyProxy.getSkillOnUpgrade().code, 700200);
    EXPECT_EQ(studyProxy.getSkillOnUpgrade().seconds, 9);
}

TEST_F(CityState, FreeWishesAreCounted) {
    EXPECT_EQ(wishProxy.getFreeWishes(), 3);
    build({{building::wishingWell, 3}});
    // Amount and price are looked up by keys made from the resource's name: "steel" leads to
    // steelWish and steelWishGold.
    wishProxy.setData({{"food", 2}, {"wood", 1}, {"extraFreeWish", 1}, {"steelWish", 50}, {"steelWishGold", 4}});
    EXPECT_EQ(wishProxy.getFreeWishes(), 2);
    EXPECT_EQ(wishProxy.getResWish("steel"), 50);
    EXPECT_EQ(wishProxy.getWishGold("steel"), 4);
    wishProxy.setRemainTimes(-1);
    EXPECT_EQ(wishProxy.getRemainTimes(), 0);
}

TEST_F(CityState, BoostedBuildingsBringTwice) {
    build({{building::farm, 1}, {building::farm, 2}});
    // The two buffs are added before they are applied: 330 * 1.15 = 379.5, rounded down to 379.
    buffProxy.setData({{"8002", 0.1}, {"8135", 0.05}});
    EXPECT_EQ(resourceProxy.getIncome(building::farm), 100 + 230);
    EXPECT_EQ(resourceProxy.getBuildingTotalBonus(building::farm), 379);
    EXPECT_EQ(resourceProxy.getBuildingIncomeSpeedUp(building::farm), 0);
    // One second of boost left is enough. The farm's 100 count once more and get the buffs too:
    // 430 * 1.15 = 494.5 gives 494, of which 100 * 1.15 = 115 come from the boost.
    buildingProxy.getBuilding(20)->speedUpEndTime = NOW + 1;
    EXPECT_EQ(resourceProxy.getBuildingTotalBonus(building::farm), 494);
    EXPECT_EQ(resourceProxy.getBuildingIncomeSpeedUp(building::farm), 115);
    studyProxy.setData({{"700200", 1}});
    EXPECT_DOUBLE_EQ(resourceProxy.getScienceIncomeBuff(building::farm), 0.04);
    lordSkillProxy.setData({{"610200", 2}});
    EXPECT_DOUBLE_EQ(resourceProxy.getLordSkillIncomeBuff(building::farm), 0.04);
}

TEST_F(CityState, WaitingAndMissingThingsHaveAPriceInGold) {
    // Up to 600 seconds the prices fit one gold for 20 seconds, rounded down (599 gives 29), yet a
    // single second still costs 1. Longer waits are cheaper by the second: the 3000 seconds from
    // 600 to 3600 add 138, not 150.
    std::pair<int, int> prices[] = {
        {0, 0}, {1, 1}, {300, 15}, {599, 29}, {600, 30}, {700, 34}, {3600, 168}, {86412, 2173}, {100000, 2372}};
    for (auto [seconds, gold] : prices) EXPECT_EQ(GoldProxy::calculateGold(seconds), gold) << seconds;
    EXPECT_EQ(GoldProxy::calculateGoldForFire(1799), 49);
    EXPECT_EQ(GoldProxy::calculateGoldForFire(2000), 50);
    EXPECT_EQ(GoldProxy::calculateGoldForFire(-1), 0);
    EXPECT_EQ(GoldProxy::calculateGoldFromResource({{300001, 241}, {300002, 1}}), 3);
    userProxy.channelSid = 1002;
    userProxy.channelGoodsMultiple = 1.5;
    // The multiple applies to time and resources together: (30 + 1) * 1.5 = 46.5, rounded down.
    EXPECT_EQ(GoldProxy::calculateTotalGold(600, {{300001, 1}}), 46);
}
