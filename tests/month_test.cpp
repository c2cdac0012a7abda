// A lord who looks in every six hours for thirty days. Resources and soldiers he has in plenty, and gold for a second
// builder; all else he earns. What the kingdom asks of him in that time must be done by then, or still be on its way.
#include "engine/timer.h"
#include "rules/forging.h"
#include "rules/heroes.h"
#include "rules/marching.h"
#include "server/lord/missions.h"
#include "server/message.h"
#include "server/world/campaign.h"
#include "tables/buildings.h"
#include "tables/lord.h"
#include "tables/realm.h"
#include "tests/localserver.h"

#include <gtest/gtest.h>

using server::Type;

namespace {
// Plays the lord by sending the requests a client would send. Most are tried without knowing
// whether they are allowed: a refusal is an ordinary answer, and the loops use it to stop or to
// try the next thing. visit() does all he does at one look, pass() lets the world move on, and
// both work on the server's own player through lord.
class Month : public testing::Test {
protected:
    // Anything but feedback 1000 counts as refused.
    bool ask(std::string_view message, const Value& content = Value::map({})) {
        return server.ask(message, content)["feedback"].num() == 1000;
    }

    // --- The city

    // What it needs rises first.
    bool raise(int code, int depth = 0) {
        // The highest idle building of that kind is chosen. All but the castle and the wall must
        // also stand below the castle's level.
        server::Building* best = nullptr;  // that can still rise
        for (auto& [id, each] : lord.buildings)
            if (each.code == code && each.status == server::Building::Idle && (!best || each.level > best->level) &&
                (each.level < lord.castleLevel() || code == building::castle || code == building::wall))
                best = &each;
        // The depth limit ends a long chain of needs; the caller then sees the same false as for a
        // refusal.
        if (!best || depth > 6) return false;
        // With a need unmet, the need is raised in place of the building. True therefore means
        // that something began to rise, not always what was asked for, and callers must call again
        // later.
        for (auto& need : best->row().needs(best->level + 1))
            if (lord.levelOf(need.code) < need.level) return raise(need.code, depth + 1);
        const int id = best->id;  // a refused request leaves the lord anew, as he was
        return ask("Building_Upgrade", {{"id", id}}) ||
               ask("Building_Upgrade", {{"id", id}, {"usingGold", true}});  // an order or standard is missing
    }

    void build() {
        // The second number is the site, and a site that holds a building is passed over, so this
        // can run on every visit.
        for (auto& [id, each] : server::Counts{{building::stable, 5}, {building::barracks, 6}, {building::college, 7},
                 {building::square, 9}, {building::archeryRange, 10}, {building::trapWorkshop, 12},
                 {building::chariotWorkshop, 13}, {building::embassy, 14}, {building::market, 15},
                 {building::warHall, 16}})
            if (!lord.at(int(each))) ask("Building_Build", {{"code", id}, {"location", each}});
        for (auto& group : config::tempUnlockPosition)
            if (lord.sites[group.code] != 1) ask("Building_Unlock_Position", {{"positionCode", group.code}});
        static constexpr int OUTSIDE[] = {building::farm, building::sawmill, building::tent, building::hospital,
            building::farm, building::sawmill, building::ironMine, building::mithrilMine};
        // The kind follows from the site number, so a site gets the same kind whenever it is
        // tried: 20 % 8 is 4, a farm, and 23 % 8 is 7, a mithril mine. Farms and sawmills stand
        // twice in the table and so come up twice as often.
        for (int site = 20; site <= 54; ++site)
            if (!lord.at(site) && server::siteIsClear(lord, site))
                ask("Building_Build", {{"code", OUTSIDE[site % std::size(OUTSIDE)]}, {"location", site}});
        if (lord.workers[2].exceedTime < wallTime()) ask("User_Buy_Worker", {{"num", 1}});
        // The loop runs over a copy, since raise() sends requests that may change the missions or
        // replace the lord. The building to raise may stand in either value: the second is used if
        // it is large enough to be a building's code, else the first. If neither names a building,
        // raise() finds none and does nothing.
        for (auto& [code, step] : server::Counts(lord.missions))
            if (auto& task = config::taskConfig[code]; step >= 0)
                raise(task.completeValue2 >= building::castle ? task.completeValue2 : task.completeValue1);
        // The castle goes before the loops below because its level caps the other buildings.
        while (raise(building::castle)) {
        }
        for (int code : {building::farm, building::sawmill, building::ironMine, building::mithrilMine, building::tent})
            while (lord.levelOf(code) < lord.castleLevel() && raise(code)) {
            }
    }

    void finish() {
        // A copy again, as the requests change the buildings. Both tests below read the status
        // from the copy, so a building gets one request at most in a round, even if its state
        // changes in between.
        for (auto& [id, each] : std::map<int, server::Building>(lord.buildings)) {
            // Any other building at work is taken to be training soldiers.
            const char* job = each.code == building::college        ? "Building_College_Study_Complete"
                              : each.code == building::hospital     ? "Building_Firstaid_Treat_Complete"
                              : each.code == building::trapWorkshop ? "Building_Fortress_Make_Complete"
                              : each.code == building::blacksmith   ? "CS_EQUIPMENT_MANUFACTURE_COMPLETE"
                                                                    : "Building_Training_Complete";
            if (each.status == server::Building::Rising) ask("Building_Upgrade_Complete", {{"id", id}});
            if (each.status == server::Building::Working) ask(job, {{"id", id}});
        }
        for (int code : {building::farm, building::sawmill, building::ironMine, building::mithrilMine})
            ask("Building_One_Collect", {{"code", code}});
    }

    void order() {
        for (auto& [id, each] : std::map<int, server::Building>(lord.buildings)) {
            // Level 0 is a building whose first rise isn't finished.
            if (each.status != server::Building::Idle || each.level < 1) continue;
            const char* job = each.code == building::trapWorkshop ? "Building_Fortress_Make" : "Building_Training";
            // The count is halved until the server accepts it: 400, 200, 100, 50, 25, 12, then it
            // gives up for this visit.
            if (auto& open = each.row().openArms; !open.empty())
                for (int count = 400; count >= 10; count /= 2)
                    if (ask(job, {{"id", id}, {"armyCode", int(open[0].arms)}, {"num", count}})) break;
            // The first study that is accepted ends the search, since the college is busy from
            // then on.
            if (each.code == building::college)
                for (auto& row : config::tempCollegeBuff)
                    if (ask("Building_College_Study", {{"code", row.code}})) break;
        }
        if (!lord.wounded.empty()) ask("Building_Firstaid_Treat", {{"soldiers", server::toValue(lord.wounded)}});
    }

    // --- The map

    std::optional<MapObject> find(int type, int level = 0) {
        const Value place = server.ask("CS_WORLD_GET_RESOURCE_POINT",
            {{"type", type}, {"lv", level}, {"x", lord.x}, {"y", lord.y}})["typeList"][0];
        return place ? server::objectAt(lord, int(place["x"].num()), int(place["y"].num())) : std::nullopt;
    }

    // Whom he may attack.
    std::optional<MapObject> findEnemy() {
        constexpr int REACH = 25;
        // A lord without an alliance can be attacked even if ours has none either; without the
        // first half of that test, two missing alliances would count as the same one.
        std::vector<MapObject> enemies;
        for (auto& each : server::objectsNear(lord, lord.x, lord.y, REACH))
            if (each.type == MapObject::castle && each.uid != lord.uid && !each.stateProtect && !each.stateFire &&
                (!server::allianceIdOf(each.uid) || server::allianceIdOf(each.uid) != server::allianceIdOf(lord.uid)))
                enemies.push_back(each);
        // The visit number picks the target, so raids move from one castle to another: with 4
        // enemies, visit 7 takes index 3.
        return enemies.empty() ? std::nullopt : std::optional(enemies[size_t(visits) % enemies.size()]);
    }

    bool march(int type, const std::optional<MapObject>& target) {
        if (!target) return false;
        // The last hero in the map whose status isn't 2 leads. Only scouts may leave without one.
        int hero = 0;
        for (auto& [code, each] : lord.heros)
            if (each.status != 2) hero = code;
        if (!hero && type != Type::scout) return false;
        // The hero's own buffs count towards how many soldiers fit, so he must be chosen before
        // this.
        const int64_t room = marching::room(lord.levelOf(building::square), lord.buffs(),
            hero ? heroes::leading(lord.heros[hero].figures(hero)) : Buffs{});
        // The handler is called directly here, not through ask(), so a refusal arrives as an
        // exception and may leave the lord half changed. The copy puts him back as he was.
        const server::Player before = lord;
        try {
            (*server::Command::find(Push::setOut))(lord,
                {{"type", type}, {"state", "go"}, {"toPosX", target->x}, {"toPosY", target->y}, {"heroCode", hero},
                    {"exploreNum", 30}, {"army", server::toValue(server::Counts{{best(), room}}).json()}});
            return true;
        } catch (const server::Refused&) {
            lord = before;
            return false;
        }
    }
    // A higher code is taken as the better soldier. visit() fills up the same code that march()
    // sends, so both must get it from here.
    int best() const {  // his best soldiers
        int code = 42300001;
        for (auto& [id, each] : lord.buildings)
            if (each.code == building::barracks)
                for (auto& open : each.row().openArms)
                    if (open.level <= each.level) code = std::max(code, int(open.arms));
        return code;
    }

    void ride() {
        // The kinds of march take turns over six visits. Turns 3 and 4 gather 10001 and 10002;
        // from castle level 15 every other round of six adds 2, so visit 9 (turn 3, round 1) looks
        // for 10003.
        const int64_t turn = visits % 6;
        // Even visits try one level above the strongest monster beaten, odd ones repeat that
        // level.
        march(Type::attack, find(MapObject::monster, server::strongestBeaten(lord) + int(visits % 2 == 0)));
        if (turn == 0) march(Type::explore, find(MapObject::ruins));
        else if (turn == 1) march(Type::attack, findEnemy());
        else if (turn == 2) march(Type::scout, findEnemy());
        else if (turn == 5) march(Type::attack, find(MapObject::monster));
        else march(Type::gather, find(int(10001 + turn - 3 + (lord.castleLevel() >= 15 ? 2 * (visits / 6 % 2) : 0))));
    }

    // --- What else there is to do

    void claim() {
        // Claiming changes the missions, hence the copy.
        for (auto& [code, step] : server::Counts(lord.missions)) {
            const Value mission{{"missionCode", code}};
            // This comes before the check for DONE, which reads the step afresh, so a mission
            // finished here can be claimed in the same visit.
            if (!config::taskConfig[code].completeType) ask("FinishFaceBookTask", mission);
            if (lord.missions[code] == server::DONE)
                ask(code / 1'000'000 == 3 ? "CS_GET_GUILD_REWARD_ONE" : "Mission_Complete", mission);
        }
        ask("CS_GET_GUILD_REWARD");
        for (int box = 1; box <= 9; ++box) ask("Get_DailyReward", {{"index", box}});
        // The |= keeps a quest true once it was counted on any visit, and one never counted stays
        // in the map as false, where the test finds it.
        for (auto [quest, state] : server::dailyRecord(lord)["items"].members())
            quests[std::string(quest)] |= state["value"].num() > 0;
        // The goals are claimed before the chests of their days. Only accepted chests add to
        // weekdays, and the test expects each just once.
        for (int quest = 1; quest <= 24; ++quest) ask("CS_SEVENDAY_REWARD", {{"taskCode", quest}});
        for (int day = 1; day <= 7; ++day) weekdays += ask("CS_SEVENDAY_REWARD", {{"numberOfDay", day}});
        if (visits == 27)  // the last of the week
            for (int day = 1; day <= 7; ++day)
                for (Value quest : server.ask("CS_SEVENDAY_TASK_INFO", {{"numberDay", day}})["taskList"])
                    if (quest["state"].num() != server::CLAIMED)
                        leftOfWeek += fmt::format(
                            "day {}, goal {}: {}; ", day, quest["completeType"].num(), quest["state"].num());
        ask("Mail_Read_All", {{"types", Value::list({"mailAJiaSha", "mailActivity"})}});
    }

    void live() {
        if (!server::allianceOf(lord.uid)) ask("Guild_Ask_For", {{"guildId", 14}});
        for (auto& row : config::tempAllianceScience)
            if (ask("Guild_Donation", {{"code", row.code}, {"donationType", 1}})) break;
        ask("Guild_Market_Help", {{"id", -1}});
        for (int i = 0; i < 2; ++i) ask("Building_Fountain_Wish", {{"resName", "food"}});
        ask("CS_HERO_RECRUIT", {{"index", 1}, {"type", false}});
        ask("Time_Reward");
        ask("Reward_Continue_Login");
        ask("CS_GET_ACTIVITY_INFO");
        // Each talent gets one level at most per visit, for as long as points are left.
        for (auto& row : config::tempLordScience)
            if (server::talentPoints(lord) > 0) ask("LordSkill_LevelUp", {{"code", row.code}});
        ask("CS_WORKSHOP_GET_MATERIAL");
        // The line of materials changes with the visit, so that all of them are gathered in time.
        ask("CS_WORKSHOP_ADD_MATERIAL", {{"code", workshop::material(int(visits) % workshop::LINES, 0)}});
        for (auto& equip : config::DB_tempEquips) {  // the first that it takes
            if (lord.at(18)->status != server::Building::Idle) break;
            // Equipment that is made from other equipment is passed over.
            if (lord.level < equip.level || equip.makeEquip.size()) continue;
            std::vector<Value> materials;
            // Each need takes the first tool of its type that he has enough of. If one need finds
            // none, the list stays shorter than the recipe and the request isn't sent.
            for (auto& need : equip.makematerials)
                for (auto& [code, num] : lord.tools)
                    if (config::tempGoods[code].para.amount == need.type && num >= need.count) {
                        materials.emplace_back(code);
                        break;
                    }
            if (materials.size() == equip.makematerials.size() &&
                ask("CS_EQUIPMENT_MANUFACTURE", {{"code", equip.code}, {"materialCodes", Value::list(materials)}}))
                break;
        }
        for (int item : {11, 12}) ask("CS_BLACK_MARKET_BUY", {{"item", item}});
        for (int i = 0; i < 5; ++i) ask("Purchase_And_Use_Goods", {{"code", 200201}, {"id", 7001}});
    }

    void visit() {
        lord.food = lord.wood = lord.iron = lord.silver = lord.steel = 200'000'000;
        lord.army[best()] = 300'000;
        lord.gold = std::max<int64_t>(lord.gold, 1000);  // the second builder's wage
        // Logs in on the first visit and every sixth after it. The number goes up here, so the
        // rest of the visit counts from 1.
        if (visits++ % 6 == 0) ask("User_Login");
        // Each round ends what is under way and starts anew, so a building can rise several levels
        // in one visit. finish() must come first, because build() wants idle buildings and free
        // workers.
        for (int i = 0; i < 4; ++i) {  // he has hourglasses enough
            for (auto& [id, each] : lord.buildings) each.endUpgradeTime = std::min(each.endUpgradeTime, wallTime());
            for (auto& [id, worker] : lord.workers) worker.workEndTime = std::min(worker.workEndTime, wallTime());
            finish();
            build();
        }
        // Training comes after building: it occupies a building, and raise() takes only idle ones.
        order();
        live();
        ride();
        claim();
        // The time is set anew only when the step changes, so it tells how long a mission has
        // stood still.
        for (auto& [code, step] : lord.missions)
            if (auto& known = seen[code]; !known.first || known.second != step) known = {wallTime(), step};
        std::erase_if(seen, [&](auto& each) { return !lord.missions.contains(each.first); });
    }
    // Time moves in thirds, an hour as three times 20 minutes, so that marches and other lords act
    // in between and not all at the end. The pushes are dropped, as no client reads them here.
    void pass(int64_t time) {
        constexpr int STEPS = 3;
        for (int i = 0; i < STEPS; ++i) {
            setWallTime(wallTime() + time / STEPS);
            server.poll();
            (*server::Command::find(Push::heartbeat))(lord, {});
            server.pushes.clear();
        }
    }

    LocalServer server{"7monthnewfree"};
    // A reference, so assigning to lord writes to the server's own player.
    server::Player& lord = server.player();
    int64_t visits = 0;
    int weekdays = 0;  // of the first week, whose chest he has won
    std::string leftOfWeek;
    std::map<std::string, bool> quests;               // of the days: whether any of it was ever counted
    std::map<int, std::pair<int64_t, int64_t>> seen;  // missions: since when they stand at that step
};
}  // namespace

TEST_F(Month, WhatIsAskedOfALordCanBeDone) {
    ask("User_Login");
    // A copy of the lords as they began, to compare with at the end.
    const auto others = server::realm().lords;
    // 120 visits, each followed by 1 + 5 hours, make 720 hours or thirty days. The second ride
    // falls under the same visit number and so sends the same kinds of march.
    while (visits < 120) {
        visit();
        pass(1 * HOUR);
        ride();
        pass(5 * HOUR);
    }
    // A mission is stuck if it isn't claimed and its step hasn't moved for more than ten days; a
    // slow one that still moves is fine.
    std::string stuck;
    for (auto& [code, since] : seen)
        if (auto& task = config::taskConfig[code];
            since.second != server::CLAIMED && wallTime() - since.first > 10 * DAY)
            stuck += fmt::format("{}, of kind {} ({}, {}), stands at {} of {}\n", code, task.completeType,
                task.completeValue1, task.completeValue2, since.second, task.para2);
    EXPECT_EQ(stuck, "") << "at castle level " << lord.castleLevel();
    EXPECT_GE(lord.castleLevel(), 20);
    EXPECT_EQ(weekdays, 7) << "each day of the first week has its chest; these were left: " << leftOfWeek;
    for (auto& [quest, isCounted] : quests) EXPECT_TRUE(isCounted) << "the day's quest " << quest;

    // He isn't alone.
    for (auto* uid : {"1000500", "1000207", "1000422"})
        EXPECT_GT(server::realm().lords[uid].castleLevel, others.at(uid).castleLevel) << uid;
    EXPECT_GT(server::allianceOf(lord.uid)->members.size(), 20u);
    EXPECT_TRUE(find(10001)) << "fields grow back";
    EXPECT_LT(server::toValue(server::realm()).json().size(), 600'000u);
}
