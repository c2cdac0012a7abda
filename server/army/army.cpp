// Soldiers and traps: training, dismissing, raising to the next rank.
#include "rules/training.h"
#include "rules/walls.h"
#include "server/city/jobs.h"
#include "server/world/marches.h"
#include "tables/war.h"

namespace server {

// What is left may fall below zero if the wall's capacity shrinks; train() then refuses every
// number of traps.
static int64_t trapRoom(const Player& player, const Buff& buff) {
    int64_t room = walls::traps(player.levelOf(building::wall), buff);
    for (auto& [code, num] : player.traps) room -= num;
    return room;
}

// Both the beat and muster() bring the same job here, so comesToCount() has to let it pass once
// only. Each job counts for two deeds: one by building, one by the level of what was made.
static void count(Player& player, Building& building) {
    if (!comesToCount(building)) return;
    const auto [code, num] = std::pair(building.job.code, building.job.num);
    player.did(Deed::Train, building.code, num);
    player.did(isTrap(code) ? Deed::Trap : Deed::Soldier, config::tempArms[code].level, num);
}

// Code and number are read from building.job, so whoever calls this after ending the job relies on
// them still being there. Experience is number times level: 100 soldiers of level 3 give 300.
static void muster(Player& player, Building& building) {
    const auto [code, num] = std::pair(building.job.code, building.job.num);
    (isTrap(code) ? player.traps : player.army)[code] += num;
    player.gainExp(num * config::tempArms[code].level);
    count(player, building);
    if (!isTrap(code)) player.push(Push::strength, {{"army", toValue(player.army)}});
}

// Other work can occupy a building too, so the job's code must also be found among the arms.
static bool trains(const Building& building) {
    return building.status == Building::Working && config::tempArms.find(building.job.code);
}
// Finished training counts for deeds here even before the player collects it. muster() calls
// count() again for jobs that this beat hasn't reached.
static const Beat ready([](Player& player) {
    for (auto& [id, building] : player.buildings)
        if (trains(building)) count(player, building);
    return false;
});

// This is the power of soldiers and traps that have been counted but still wait in their building.
// Each job is rounded down by itself: 15 of battle value 25 give 375 / 10 = 37.
int64_t forceReady(const Player& player) {
    int64_t force = 0;
    for (auto& [id, building] : player.buildings)
        if (trains(building) && building.job.isCounted)
            force += building.job.num * config::tempArms[building.job.code].battle / 10;
    return force;
}

static Value train(Player& player, const Value& content) {
    Building& building = player.building(content["id"]);
    int code = int(content["armyCode"].num());
    int64_t num = content["num"].num();
    auto* arms = config::tempArms.find(code);
    demand(arms && arms->buildingCode == building.code, fmt::format("{} aren't trained there", code));
    auto& open = building.row().openArms;
    // An entry opens the arms from its own level on: one with level 4 refuses them in a building
    // of level 3.
    demand(std::any_of(
               open.begin(), open.end(), [&](auto& each) { return each.arms == code && each.level <= building.level; }),
        Refusal::Locked);
    // This must come before the costs, which are multiplied by num; a negative number would turn
    // them into a gain.
    demand(num > 0, "Nobody is trained");
    const Buff buff = player.buffs();
    const training::Tents tents = player.levelsOf(building::tent);
    // The limit also keeps the products below from growing with whatever number the client sends.
    demand(num <= training::most(*arms, tents, buff), Refusal::Locked);
    demand(!isTrap(code) || num <= trapRoom(player, buff), Refusal::Locked);
    Costs costs{arms->food * num, arms->wood * num, arms->iron * num, arms->silver * num};
    const int64_t seconds = training::seconds(*arms, num, tents, buff);
    // The troops are added by the function handed to give(), not by train() itself. The reply is
    // joined afterwards so that it shows the army as give() left it.
    Value reply = give(player, building, content, {costs, seconds, code, num}, [&] { muster(player, building); });
    return join(reply, {{"army", toValue(player.army)}, {"traps", toValue(player.traps)}});
}
static const Message training("Building_Training", train);
static const Message trapMaking("Building_Fortress_Make", train);

static Value collect(Player& player, const Value& content) {
    Building& building = player.building(content["id"]);
    // The job is ended first, and muster() then takes code and number from the same building.job.
    // Swapping the two would hand out troops before endJob() has had its say.
    endJob(building);
    muster(player, building);
    return join(player.powers(),
        {{"building", building.record()}, {"army", toValue(player.army)}, {"traps", toValue(player.traps)}});
}
static const Message trained("Building_Training_Complete", collect);
static const Message trapsMade("Building_Fortress_Make_Complete", collect);

// There is no muster() here: the player still sends the completing message, which leads to
// collect().
static Value hurry(Player& player, const Value& content) {
    Building& building = player.building(content["id"]);
    speedUp(player, building);
    return join(
        join(player.stocks(), player.powers()), {{"building", building.record()}, {"workers", player.workersRecord()}});
}
static const Message trainFaster("Building_Training_SpeedUp", hurry);
static const Message makeFaster("Building_Fortress_Make_SpeedUp", hurry);

static Value armyReply(const Player& player) {
    return join(
        join(player.stocks(), player.powers()), {{"army", toValue(player.army)}, {"traps", toValue(player.traps)}});
}

static const Message dismiss("CS_FIRE_SOLDIER", [](Player& player, const Value& content) -> Value {
    int code = int(content["code"].num());
    int64_t num = content["num"].num();
    // Taking comes before the refund, so nothing is paid back for soldiers that take() refuses to
    // remove.
    take(isTrap(code) ? player.traps : player.army, code, num);
    auto& arms = config::tempArms[code];  // a fifth of what they cost comes back
    // The whole sum is divided, not the price of one: 7 soldiers at 12 food give 84 / 5 = 16,
    // while 7 times 12 / 5 would give 14.
    Costs back{arms.food * num / 5, arms.wood * num / 5, arms.iron * num / 5, arms.silver * num / 5};
    player.gain(back);
    // Here alone the resources are what he gets, not what he has.
    return join(player.powers(), {{"army", toValue(player.army)}, {"traps", toValue(player.traps)}, {"food", back.food},
                                     {"wood", back.wood}, {"iron", back.iron}, {"silver", back.silver}});
});

// The next rank costs the difference of the two.
static ArmsRow step(int code) {
    // The next rank is the following code, as long as it belongs to the same building. The highest
    // rank of a building is refused, because the code after it is missing or belongs elsewhere.
    auto *from = config::tempArms.find(code), *to = config::tempArms.find(code + 1);
    demand(from && to && to->buildingCode == from->buildingCode, Refusal::Locked);
    // The row is a copy of the higher rank with the costs reduced, so its level and buildingCode
    // are those of the new rank, which hallFor() checks.
    ArmsRow cost = *to;
    cost.food -= from->food, cost.wood -= from->wood, cost.iron -= from->iron, cost.silver -= from->silver;
    // Time is at least 1 for each soldier: 45 after 30 gives 15, and equal times give 1 instead of
    // 0.
    cost.trainingTime = std::max(1, cost.trainingTime - from->trainingTime);
    return cost;
}

static Building& hallFor(Player& player, const ArmsRow& arms) {
    auto hall = std::ranges::find(player.buildings, arms.buildingCode, [](auto& each) { return each.second.code; });
    demand(hall != player.buildings.end() && hall->second.row().openTiers(hall->second.level) >= arms.level,
        Refusal::Locked);
    return hall->second;
}

static const Message rankCost("CS_UPGRADE_ARMY_NEED_RES", [](Player& player, const Value& content) -> Value {
    ArmsRow cost = step(int(content["code"].num()));
    // Called for its refusal alone; the hall itself isn't needed. The figures in the reply are for
    // one soldier.
    hallFor(player, cost);
    return {{"food", cost.food}, {"wood", cost.wood}, {"iron", cost.iron}, {"silver", cost.silver},
        {"time", cost.trainingTime}};
});

static const Message raiseRank("CS_UPGRADE_ARMY", [](Player& player, const Value& content) -> Value {
    int code = int(content["code"].num());
    int64_t num = content["num"].num();
    ArmsRow cost = step(code);
    // The soldiers leave the army under their old code now and come back under code + 1 when
    // muster() runs. In between they are part of the job, not of player.army.
    take(player.army, code, num);
    Building& hall = hallFor(player, cost);
    Order order{
        {cost.food * num, cost.wood * num, cost.iron * num, cost.silver * num}, cost.trainingTime * num, code + 1, num};
    give(player, hall, content, order, [&] { muster(player, hall); });
    return join(armyReply(player), {{"buildingInfo", hall.record()}});
});

static const Message refresh("CS_GET_ARMY_REFRESH", [](Player& player, const Value&) {
    return join(armyReply(player), {{"nowAction", countMarches(player)}, {"maxAction", mostMarches(player)}});
});

// Troops at home and on the march are added up by kind. Traps and soldiers still in training are
// not in it, so they eat nothing.
Counts wholeArmy(const Player& player) {
    Counts army = armyAbroad(player);
    for (auto& [code, num] : player.army) army[code] += num;
    return army;
}

// Food an hour. A field kitchen halves it.
static int64_t upkeep(const Player& player) {
    constexpr int FIRST_KITCHEN = 200418, LAST_KITCHEN = 200421;
    int64_t food = 0;
    for (auto& [code, num] : wholeArmy(player)) food += num * config::tempArms[code].consume;
    // The consumption in the table is for a hundred soldiers. Dividing the sum once at the end
    // keeps small groups from being rounded away: a sum of 1500 gives 15 an hour, or 7 with a
    // kitchen.
    return food / (isInUse(player, FIRST_KITCHEN, LAST_KITCHEN) ? 200 : 100);
}

// Nobody starves when the store is empty.
void feedArmy(Player& player) {
    // Without this the time since zero would be charged at once and empty the store.
    if (!player.fedTime) player.fedTime = now();  // of a world kept from before
    const int64_t rate = upkeep(player), eaten = rate * std::max<int64_t>(0, now() - player.fedTime) / HOUR;
    // The clock moves only as far as the whole food eaten accounts for, so the fraction isn't
    // lost. At 7 an hour, half an hour costs 3 and moves fedTime by 3/7 of an hour, about 26
    // minutes; the other 4 stay for the next call. Moving it to now() each time would feed a small
    // army for nothing if calls come often.
    player.fedTime = rate ? player.fedTime + eaten * HOUR / rate : now();
    // The store stops at zero while fedTime has already moved on, so no debt waits for the next
    // harvest.
    player.food = std::max<int64_t>(0, player.food - eaten);
}

static const Message information("GET_ARMY_AND_CONSUME_INFORMATION", [](Player& player, const Value&) -> Value {
    int64_t total = 0;
    for (auto& [code, num] : wholeArmy(player)) total += num;
    // The total includes troops abroad, while army lists those at home, so the two may differ.
    return {{"totalArmyNum", total}, {"totalConsumeRate", upkeep(player)}, {"totalNumOfActions", countMarches(player)},
        {"army", toValue(player.army)}, {"armyMarshallings", player.more["formations"]}};
});

}  // namespace server
