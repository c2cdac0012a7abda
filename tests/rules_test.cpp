// Every bonus that a table promises changes what some rule says.
#include "rules/alliances.h"
#include "rules/battle.h"
#include "rules/energy.h"
#include "rules/gathering.h"
#include "rules/harvest.h"
#include "rules/healing.h"
#include "rules/heroes.h"
#include "rules/marching.h"
#include "rules/stores.h"
#include "rules/study.h"
#include "rules/training.h"
#include "rules/upgrade.h"
#include "rules/walls.h"
#include "tables/buildings.h"
#include "tables/goods.h"
#include "tables/lord.h"
#include "tables/offers.h"
#include "tables/realm.h"
#include "tables/resources.h"

#include <gtest/gtest.h>

using Codes = std::map<int, std::string>;  // who promises it

// Maps each bonus code to one who promises it. A code found in several tables keeps the name that
// was added last, which only serves the failure message.
static Codes promised() {
    Codes codes;
    auto add = [&](const char* who, int code) {
        // Zero is skipped as no bonus, which leaves figures(0, 0) free to serve as the baseline.
        if (code) codes[code] = who;
    };
    for (auto& row : config::tempCollegeBuff)
        for (auto& each : row.buff) add("a study", each.buff);
    for (auto& row : config::tempAllianceScience)
        for (auto& each : row.buff) add("the alliance", each.buff);
    for (auto& row : config::tempLordScience) add("a talent", row.buff);
    for (auto& row : config::tempVIP)
        for (auto& each : row.buff) add("VIP", each.buff);
    for (auto& row : config::tempAppoint) add("a post", row.buffCode);
    for (auto& row : config::tempHeroDetail)
        for (auto& skill : row.skills)
            for (int code : skill.buff) add("a hero", code);
    for (auto& row : config::DB_tempEquips)
        for (auto& quality : row.bufflist)
            for (auto& each : quality) add("equipment", each.buff);
    for (auto& row : config::DB_tempEquipSets)
        for (int quality = 0; quality < 6; ++quality)
            for (auto& each : row.bonuses(quality)) add("a set", each.buff);
    for (auto& row : config::tempGoods)
        for (auto& each : row.para.effects.each) add("a crystal", each.buff);
    return codes;
}

// What the rules say to a lord with that bonus.
static std::vector<double> figures(int code, double value) {
    // Gives the value for the one code under test and nothing for the others, except savedMost,
    // which stands at 100. The tested code is matched first, so savedMost too is tried with its
    // own value against the 100 of the baseline.
    const Buff buff = [=](int asked) { return asked == code ? value : asked == buff::savedMost ? 100 : 0; };
    constexpr int STUDY = 700100;
    const ArmsCounts army{{42300001, 1000}};
    std::vector<double> all;
    // Appends in the order of the arguments, so the lists for two bonuses line up and can be
    // compared whole. A rule that is the only one to heed some bonus has to be asked here, or the
    // promise counts as broken.
    auto add = [&](auto... figure) { (all.push_back(double(figure)), ...); };
    auto addCosts = [&](const Costs& costs) { add(costs.food, costs.wood, costs.iron, costs.silver); };

    add(upgrade::seconds(building::wall, 10, buff), upgrade::firstSeconds(building::farm, buff),
        upgrade::freeSeconds(buff));
    addCosts(upgrade::costs(building::wall, 10, 10, buff));
    add(study::seconds(STUDY, 5, buff), healing::seconds(army, buff), healing::beds({10}, buff),
        energy::interval(buff));
    addCosts(study::costs(STUDY, 5, buff));
    addCosts(healing::costs(army, buff));
    addCosts(stores::safe(10, buff));
    add(walls::defence(10, buff), walls::traps(10, buff), alliances::members(buff));
    for (int kind : {building::farm, building::sawmill, building::ironMine, building::mithrilMine})
        add(harvest::hourly(kind, 10, buff));
    // Walks the fields by number, so food to gold have to stay an unbroken, rising run.
    for (int field = resource::food.field; field <= resource::gold.field; ++field)
        add(gathering::hourly(field, 20, buff));
    add(gathering::loadOf(army, buff), marching::atATime(2, buff), marching::room(10, buff, {}),
        marching::alliedRoom(10, buff), marching::rallyRoom(10, buff));
    // The hunt is set here and in the strength below so that bonuses bound to it can show.
    add(marching::seconds({.tiles = 100, .isHunt = true}, army, buff));
    for (auto& row : config::tempArms) add(training::seconds(row, 1000, {}, buff), training::most(row, {}, buff));
    for (int kind = 1; kind <= battle::KINDS; ++kind)
        add(battle::strength(kind, {.isAtHome = true, .isHunt = true}, buff));
    add(battle::saved(1000, buff));
    return all;
}

TEST(Rules, KeepWhatTheTablesPromise) {
    const auto usual = figures(0, 0);
    // A code of type 1 is tried at 0.5, any other at 7. One figure that differs from the baseline
    // is enough, whichever rule it comes from.
    for (auto& [code, who] : promised())
        EXPECT_NE(figures(code, config::tempBuffList[code].type == 1 ? 0.5 : 7), usual)
            << code << ", promised by " << who;
}

// Yields are counted in hours of plain harvest: a boosted hour counts double, and the field holds
// ten hours' worth. In "over by now" two of four hours are boosted: 2 * 2 + 2 = 6. A boost that
// lasts the whole day doubles the room too, so 24 hours give 20; one that begins at hour twelve
// finds the field full and adds nothing to the 10.
TEST(Rules, AFieldPaysByTheTimeOfItsBoost) {
    constexpr int64_t HOUR = 3600, DAY = 24 * HOUR;
    const double hourly = harvest::hourly(building::farm, 5, Buffs{});
    struct {
        const char* what;
        // Seconds counted from the last harvest; negative ones lie before it.
        int64_t begin, end, now;
        double hours;
    } cases[] = {{"none", 0, 0, 4 * HOUR, 4}, {"all the time", -HOUR, DAY, 4 * HOUR, 8},
        {"over by now", -HOUR, 2 * HOUR, 4 * HOUR, 6}, {"only just begun", 3 * HOUR, DAY, 4 * HOUR, 5},
        {"over before the last harvest", -DAY, -HOUR, 4 * HOUR, 4}, {"the barn is full after ten hours", 0, 0, DAY, 10},
        {"and holds twice as much", 0, DAY, DAY, 20}, {"a boost of a full one", 12 * HOUR, DAY, DAY, 10}};
    // Far enough from zero that a boost begun a day earlier, at 1'000'000 - 86'400, still has a
    // positive time.
    constexpr int64_t SINCE = 1'000'000;
    for (auto& each : cases)
        EXPECT_NEAR(
            harvest::ready({building::farm, 5, SINCE, SINCE + each.begin, SINCE + each.end}, SINCE + each.now, Buffs{}),
            each.hours * hourly, 1)
            << each.what;
}
