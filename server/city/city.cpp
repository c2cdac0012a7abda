// Building, upgrading, tearing down, and what the buildings bring in.
#include "model/gold.h"
#include "rules/harvest.h"
#include "rules/stores.h"
#include "rules/upgrade.h"
#include "rules/walls.h"
#include "server/activity/benefits.h"
#include "server/city/jobs.h"
#include "server/field/field.h"
#include "server/lord/missions.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "tables/goods.h"
#include "tables/resources.h"

namespace server {

static bool hasNeeds(const Player& player, const BuildingRow& row, int level) {
    // Without needs this is true. One building of the needed level is enough for each need.
    return std::ranges::all_of(row.needs(level), [&](auto& need) { return player.levelOf(need.code) >= need.level; });
}

static bool isNextOpen(const Player& player, const Building& building) {
    const int next = building.level + 1;
    // A row without a building time is not for the player to raise. The castle alone must also
    // wait for the age that its next level belongs to.
    return next <= topLevel && building.row().time > 0 &&
           (building.code != building::castle || upgrade::ageFor(next) <= ageName()) &&
           hasNeeds(player, building.row(), next);
}

// Finishes a building or an upgrade, whether it was paid, claimed or simply ran out. The callers
// have checked that it is due; nothing is tested here.
static void rise(Player& player, Building& building) {
    // Read before the level changes, as the difference is needed at the end.
    int before = building.code == building::wall ? player.maxDefense() : 0;
    // A new building starts to produce now; otherwise its first harvest would reach back to an
    // earlier time.
    if (++building.level == 1) building.lastCollectTime = now();
    // For gold it rises while it works; that goes on. A hospital joins those that heal.
    const bool heals = building.code == building::hospital && !player.treatArmy.empty();
    if (building.status == Building::Rising) {
        building.status = heals ? Building::Working : Building::Idle;
        building.canAskForHelp = false;
    }
    building.endUpgradeTime = std::min(building.endUpgradeTime, now());  // its last minutes may have been free
    player.endWork(building.id);
    player.gainExp(20 * building.level);
    // Adds only what the new level brings, so damage remains: with 700 of 1000 and a new limit of
    // 1200 the wall stands at 900.
    if (building.code == building::wall) player.defenseValue += player.maxDefense() - before;
}

static Value risen(const Player& player, const Building& building) {
    return join(join(player.stocks(), player.powers()), {{"building", building.record()}});
}

// Takes costs and time; with `isNow` all of it is paid in gold at once.
static Value raise(Player& player, Building& building, const Value& content, const Costs& costs, int64_t seconds,
    const BuildingRow::Item& item) {
    // With isNow, missing resources and items are replaced by gold even if usingGold isn't set.
    bool atOnce = content["isNow"].flag(), forGold = atOnce || content["usingGold"].flag();
    // Adds up the gold spent at each step; the client gets the sum as needGold.
    int64_t paid = player.pay(costs, forGold);
    countQuest(player, Quest::Raise);
    if (item.count > 0) {
        // Items in the bag are used first and gold covers the rest: if 5 are needed and 3 are
        // there, 2 are paid at their price and 3 are taken.
        int64_t lacking = std::max<int64_t>(0, item.count - player.tools[item.code]);
        demand(lacking == 0 || forGold, Refusal::Items);
        int64_t price = lacking * config::tempGoods[item.code].price;
        player.payGold(price);
        paid += price;
        if (item.count > lacking) player.payTool(item.code, item.count - lacking);
        // Reading with [] above creates an entry of 0 for an item that the player doesn't have. It
        // is removed so that it doesn't show up in the list of tools.
        if (player.tools[item.code] == 0) player.tools.erase(item.code);
    }
    if (atOnce) {
        // The seconds that the player has free are not charged.
        int64_t price = GoldProxy::calculateGold(seconds - freeSeconds(player));
        player.payGold(price);
        paid += price;
        rise(player, building);
    } else {
        building.status = Building::Rising;
        building.beginUpgradeTime = now();
        building.endUpgradeTime = now() + seconds * 1000;
        building.canAskForHelp = true;
        // The end time must be set by now, since the builder is booked until then.
        player.startWork(building, building.endUpgradeTime);
    }
    Value reply = join(risen(player, building), {{"tools", player.toolList()}, {"needGold", paid}});
    return atOnce ? reply : reply.with("worker", player.workerOf(building.id));
}

static const Message build("Building_Build", [](Player& player, const Value& content) -> Value {
    int code = int(content["code"].num()), location = int(content["location"].num());
    auto* row = config::tempBuilding.find(code);
    demand(row && row->time > 0, fmt::format("Nobody builds {}", code));
    // Sites 20 to 54 lie outside and take the codes from tent to farm; other buildings go on 1 to
    // 19.
    bool outer = code >= building::tent && code <= building::farm;
    demand(outer ? location >= 20 && location <= 54 : location >= 1 && location <= 19,
        fmt::format("{} can't stand on site {}", code, location));
    demand(!player.at(location), Refusal::AtWork);
    int standing = 0;
    for (auto& [id, each] : player.buildings) standing += each.code == code;
    // The row limits how many of one kind may stand, and buildings still under construction count
    // too.
    demand(standing < row->num, Refusal::Locked);
    if (outer) demand(siteIsClear(player, location), Refusal::Locked);
    demand(hasNeeds(player, *row, 1), Refusal::Locked);

    const int64_t seconds = upgrade::firstSeconds(code, player.buffs());
    // The new building goes the same way as an upgrade, with an empty item because the first level
    // needs none.
    return raise(player, player.build(code, location), content, upgrade::firstCosts(code), seconds, {});
});

static const Message upgrade("Building_Upgrade", [](Player& player, const Value& content) -> Value {
    Building& building = player.building(content["id"]);
    // A building that is at work can be raised only at once, which leaves its work running. One
    // that is already rising is refused either way.
    demand(building.status == Building::Idle || content["isNow"].flag(), Refusal::AtWork);
    demand(building.status != Building::Rising, Refusal::AtWork);
    demand(isNextOpen(player, building), Refusal::Locked);

    const Buff buff = player.buffs();
    const Costs costs = upgrade::costs(building.code, building.level, player.castleLevel(), buff);
    const int64_t seconds = upgrade::seconds(building.code, building.level, buff);
    return raise(player, building, content, costs, seconds, building.row().itemToLeave(building.level));
});

static Value complete(Player& player, const Value& content) {
    Building& building = player.building(content["id"]);
    // The beat may have finished it before the client asks, so this is answered like a success.
    if (building.status != Building::Rising) return risen(player, building);  // it has come by itself
    // Being torn down is also kept as Rising, so it has to be excluded here. The client may claim
    // a building early once the rest fits into the free seconds.
    demand(!building.isTornDown() && secondsLeft(building.endUpgradeTime) <= freeSeconds(player), Refusal::NotYet);
    rise(player, building);
    return risen(player, building);
}
static const Message completeBuild("Building_Complete", complete);
static const Message completeUpgrade("Building_Upgrade_Complete", complete);

static const Message hurry("Building_Upgrade_SpeedUp", [](Player& player, const Value& content) -> Value {
    Building& building = player.building(content["id"]);
    demand(building.status == Building::Rising && !building.isTornDown(), Refusal::NotYet);
    // The price is reckoned from the time left, so it must be read before rise moves the end time.
    player.payGold(GoldProxy::calculateGold(secondsLeft(building.endUpgradeTime)));
    rise(player, building);
    return join(risen(player, building), {{"workers", player.workersRecord()}});
});

static const Message destroy("Building_Destroy", [](Player& player, const Value& content) -> Value {
    Building& building = player.building(content["id"]);
    demand(building.location >= 20 && building.location <= 54, fmt::format("{} can't be torn down", building.code));
    demand(building.status == Building::Idle, Refusal::AtWork);
    // Tearing down takes half the time of the present level, so 600 seconds become 300. A building
    // below level 1 is treated as level 1.
    double seconds = building.row().seconds(std::max(1, building.level)) / 2;
    building.beginDestroyTime = now();
    building.endDestroyTime = now() + seconds * 1000;
    // The same status as for building, which keeps it from being upgraded or collected from
    // meanwhile; isTornDown tells the two apart.
    building.status = Building::Rising;
    player.startWork(building, building.endDestroyTime);
    return {{"building", building.record()}, {"worker", player.workerOf(building.id)}};
});

static const Message destroyed("Building_Destroy_Complete", [](Player& player, const Value& content) -> Value {
    const int id = int(content["id"].num());
    // After the beat has removed it the id is unknown, and player.building must not be asked for
    // it.
    if (!player.buildings.contains(id)) return player.powers().with("worker", player.workerOf(id));  // by itself
    Building& building = player.building(content["id"]);
    demand(building.isTornDown(), Refusal::NotYet);
    demand(secondsLeft(building.endDestroyTime) <= freeSeconds(player), Refusal::NotYet);
    player.endWork(building.id);
    // Taken before the erase, because building refers into the map and is gone afterwards.
    Value worker = player.workerOf(building.id);
    player.buildings.erase(building.id);
    return player.powers().with("worker", worker);
});

// Handles one finished building per call and returns true if there was one; further ones are left
// for later calls. It must return right after the erase, which ends the validity of the loop's
// position.
static const Beat unasked([](Player& player) {
    for (auto& [id, each] : player.buildings) {
        if (each.status != Building::Rising ||
            !isOverdue(each.isTornDown() ? each.endDestroyTime : each.endUpgradeTime))
            continue;
        if (!each.isTornDown()) return rise(player, each), true;
        player.endWork(id);
        return player.buildings.erase(id) > 0;
    }
    return false;
});

static const Message buyWorker("User_Buy_Worker", [](Player& player, const Value& content) -> Value {
    int64_t terms = content["num"].num(1);  // of two days
    demand(terms > 0 && terms < 1000, "A builder is hired for some days");
    player.payGold(250 * terms);
    Worker& worker = player.workers[2];
    // Counts on from the end of a running contract, or from now if it has lapsed. Three terms cost
    // 750 gold and add six days.
    worker.exceedTime = std::max(worker.exceedTime, now()) + terms * 2 * DAY;
    return {{"gold", player.gold}, {"workers", player.workersRecord()}};
});

static const Message clearSites("Building_Unlock_Position", [](Player& player, const Value& content) -> Value {
    int code = int(content["positionCode"].num());
    auto* row = config::tempUnlockPosition.find(code);
    demand(row, fmt::format("There are no sites {}", code));
    // Sites that are already cleared are refused too, so nobody pays twice.
    demand(player.castleLevel() >= row->lv && player.sites[code] != 1, Refusal::Locked);
    player.pay({.food = row->food, .wood = row->wood, .iron = row->iron, .silver = row->silver});
    player.sites[code] = 1;
    return player.stocks();
});

// What keeps a building from being raised, the most troublesome last.
enum class Lack { Nothing, Resources, Item, Condition };
// Tests the worst lack first and returns it, so a building that misses both an item and resources
// counts as missing the item. whatNext compares the values, so their order in the enum matters.
static Lack lackOf(const Player& player, const Building& building, const Buff& buff) {
    if (!isNextOpen(player, building)) return Lack::Condition;
    const auto item = building.row().itemToLeave(building.level);
    // Looked up with find, since the player is const and a missing item must not leave an entry.
    auto held = player.tools.find(item.code);
    if (item.count > 0 && (held == player.tools.end() || held->second < item.count)) return Lack::Item;
    const Costs costs = upgrade::costs(building.code, building.level, player.castleLevel(), buff);
    const bool isPaid =
        std::ranges::all_of(COSTS, [&](auto& each) { return costs.*each.amount <= player.*each.amount; });
    return isPaid ? Lack::Nothing : Lack::Resources;
}

// Where a builder's hammer leads: to his work, or to the lowest of what can be raised the soonest.
static const Message whatNext("CS_BUILDING_BUILD_GUIDE", [](Player& player, const Value& content) -> Value {
    auto builder = player.workers.find(int(content["item"].num()));
    // A builder whose time is up counts as free even if he is still booked.
    if (builder != player.workers.end() && builder->second.workEndTime > now())
        return {{"location", player.building(builder->second.buildingId).location}};
    // Tuples compare lack first, then level, then site, so a building of level 3 that lacks
    // resources comes before one of level 1 that lacks an item. If nothing is smaller than this
    // start, the answer is site 1.
    std::tuple best{Lack::Condition, topLevel, 1};
    for (const Buff buff = player.buffs(); auto& [id, each] : player.buildings)
        if (each.row().time > 0 && each.status == Building::Idle)
            best = std::min(best, {lackOf(player, each, buff), each.level, each.location});
    return {{"location", std::get<2>(best)}};
});

// --- Production

static Quest questOf(const Resource& produce) {
    constexpr Quest QUESTS[] = {Quest::Food, Quest::Wood, Quest::Iron, Quest::Silver};
    // The distance from the first resource is the index, so produce must be a reference into that
    // table, not a copy, and the quests must keep the table's order.
    return QUESTS[&produce - &resource::food];
}

static int64_t collect(Player& player, Building& building, const Resource& produce) {
    // Not yet built or being torn down: there is nothing to collect, and collectAll simply goes on
    // to the next.
    if (building.level < 1 || building.isTornDown()) return 0;
    // Times are kept in milliseconds, while the harvest reckons in seconds.
    const harvest::Field field{building.code, building.level, building.lastCollectTime / 1000,
        building.speedUpBeginTime / 1000, building.speedUpEndTime / 1000};
    const auto amount = int64_t(harvest::ready(field, now() / 1000, player.buffs()));
    // Returns before the time is reset, so that asking too often doesn't throw away what has grown
    // so far.
    if (amount < 1) return 0;
    // Growth starts anew here, and the fraction is lost: of 7.8 the player gets 7.
    building.lastCollectTime = now();
    player.*produce.amount += amount;
    countQuest(player, questOf(produce), amount);
    countQuest(player, Quest::Collect);
    return amount;
}

// Adds the output of so many hours straight to the stocks. The time of the last harvest stays, so
// what waits in the fields isn't touched. Each building is rounded down on its own.
void bringIn(Player& player, int hours) {
    const Buff buff = player.buffs();
    for (auto& [id, building] : player.buildings)
        if (auto* produce = findGain(&Resource::building, building.code); produce && building.level > 0)
            player.*produce->amount += int64_t(hours * harvest::hourly(building.code, building.level, buff));
}

static const Resource& produceOf(int code) {
    auto* produce = findGain(&Resource::building, code);
    // Callers get a reference, so a code without produce must be refused here.
    demand(produce, fmt::format("{} brings in nothing", code));
    return *produce;
}

static const Message collectOne("Building_Collect", [](Player& player, const Value& content) -> Value {
    Building& building = player.building(content["id"]);
    auto& produce = produceOf(building.code);
    collect(player, building, produce);
    return {{produce.key, player.*produce.amount}, {"building", building.record()}};
});

static const Message collectAll("Building_One_Collect", [](Player& player, const Value& content) -> Value {
    auto& produce = produceOf(int(content["code"].num()));
    int64_t sum = 0;
    for (auto& [id, building] : player.buildings)
        if (building.code == produce.building) sum += collect(player, building, produce);
    return {{produce.key, player.*produce.amount}, {"collectSum", sum}, {"lastCollectTime", now()}};
});

// From the bag no building is named: then it is the highest one that the item suits.
static Building& toBoost(Player& player, const Value& content) {
    if (content["id"].num() > 0) return player.building(content["id"]);
    auto* boosted = findGain(&Resource::booster, int(content["code"].num()));
    Building* best = nullptr;
    // Of several with the same level the first stays chosen. A code that boosts nothing finds no
    // building and is refused below.
    for (auto& [id, each] : player.buildings)
        if (boosted && each.code == boosted->building && (!best || each.level > best->level)) best = &each;
    demand(best, Refusal::Locked);
    return *best;
}

static const Message boost("Use_Goods_Produce_Speedup", [](Player& player, const Value& content) -> Value {
    const Building& building = toBoost(player, content);
    // Called only for its check: a building that produces nothing is refused before anything is
    // paid.
    produceOf(building.code);
    const bool isForAll = content["isUsingGoods"].flag();  // of that kind; gold helps one of them
    if (isForAll) player.payTool(int(content["code"].num()));
    else player.payGold(2 * building.level);
    for (auto& [id, each] : player.buildings) {
        if (each.id != building.id && !(isForAll && each.code == building.code)) continue;
        // A boost that still runs keeps its beginning, as the harvest counts the whole span; only
        // one that has lapsed starts over. With 5 hours left the new end is 29 hours away.
        if (each.speedUpEndTime <= now()) each.speedUpBeginTime = now();
        each.speedUpEndTime = std::max(each.speedUpEndTime, now()) + DAY;
    }
    return {{"tools", player.toolList()}, {"gold", player.gold}, {"building", building.record()},
        {"buildings", player.buildingsRecord()}};
});

static const Message safe("GET_SECRUITYRES_INFO", [](Player& player, const Value&) -> Value {
    const Costs safe = stores::safe(player.levelOf(building::storehouse), player.buffs());
    Value record = Value::map({});
    for (auto& each : COSTS) record = record.with(fmt::format("security{}", each.key), safe.*each.amount);
    return {{"secruityData", record}};
});

// The client asks every few seconds.
static const Message stocks("User_Refresh_Food", [](Player& player, const Value&) {
    // Comes first, so that the stocks in the reply are those after the feeding.
    feedArmy(player);
    return player.stocks();
});

// --- The wall

// The wall's value is the one from before the fire, as long as that burns.
int standingWall(const Player& player) {
    // The fire counts from its beginning to now, or to its end if that has passed. Without a fire
    // both times are 0, and so are the seconds.
    return walls::standing(
        player.defenseValue, (std::min(now(), player.burningEndTime) - player.burningBeginTime) / 1000);
}

// What the fire has eaten is gone. It is out, or goes on until then.
static void endFire(Player& player, int64_t goesOnUntil = 0) {
    // Must come before the times change, since standingWall reads them. A fire that goes on then
    // begins now, so what it has already eaten isn't subtracted a second time.
    player.defenseValue = standingWall(player);
    player.burningBeginTime = goesOnUntil ? now() : 0;
    player.burningEndTime = goesOnUntil;
}

Value wallRecord(const Player& player) {
    // The client gets the value from before the fire together with its times, not the present one;
    // only a wall that has burnt down is told as 0.
    const int told = standingWall(player) > 0 ? player.defenseValue : 0;  // 0: the castle moves away
    return {{"defenseValue", told}, {"burningBeginTime", player.burningBeginTime},
        {"burningEndTime", player.burningEndTime}, {"burnSpeedTime", walls::BURNS_A_POINT * 1000},
        {"addDefenseValueEndTime", player.addDefenseValueEndTime}};
}

void setOnFire(Player& player, int64_t begin, int64_t lasts) {
    // Books the damage of an earlier fire before its times are overwritten. The new fire replaces
    // the old one; their lengths don't add up.
    endFire(player);
    player.burningBeginTime = begin;
    player.burningEndTime = begin + lasts;
    player.push(Push::fire, wallRecord(player));
}

static const Message repair("Building_Wall_Increase_Defense", [](Player& player, const Value&) -> Value {
    demand(player.addDefenseValueEndTime <= now(), Refusal::NotYet);
    // Settles the damage so far, so that the repair adds to what really stands. A fire that still
    // burns keeps its end.
    endFire(player, player.burningEndTime > now() ? player.burningEndTime : 0);
    // A tenth of the limit each time, but not beyond it: of 1000, 600 becomes 700 and 950 becomes
    // 1000.
    player.defenseValue = std::min(player.maxDefense(), player.defenseValue + player.maxDefense() / 10);
    player.addDefenseValueEndTime = now() + 30 * MINUTE;
    return wallRecord(player);
});

static const Message quench("Building_Wall_Out_Fire", [](Player& player, const Value&) -> Value {
    demand(player.burningEndTime > now(), Refusal::NotYet);
    // Paid first, because endFire clears the end time from which the price is reckoned.
    player.payGold(GoldProxy::calculateGoldForFire(secondsLeft(player.burningEndTime)));
    endFire(player);
    return wallRecord(player).with("gold", player.gold);
});

static const Message defend("Hero_Defense", [](Player& player, const Value& content) -> Value {
    auto chosen = player.heros.find(int(content["code"].num()));
    demand(chosen != player.heros.end() && chosen->second.status != 2, Refusal::Locked);
    for (auto& [code, hero] : player.heros)
        if (hero.status == 1) hero.status = 0;
    chosen->second.status = 1;
    return {{"heros", player.herosRecord()}};
});

static const Message moveAway("User_Reset_Defense", [](Player& player, const Value&) -> Value {
    // The fire must be out before the wall is made whole, or it would go on eating from the full
    // value.
    endFire(player);
    player.defenseValue = player.maxDefense();
    const auto [x, y] = moveByChance(player);
    deliver(player, "mailAJiaSha", {{"subtype", "flyAway"}});
    return wallRecord(player).with("x", x).with("y", y);
});

}  // namespace server
