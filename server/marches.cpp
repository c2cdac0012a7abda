/*
 * Moves the player's troops over the map as records that pass from state to state: go, then work,
 * explore, camp or straight back, then returned. They lie together in one Campaign in the player's
 * record, which is read as a copy and written back whole. An order adds a march, advanceMarches
 * moves on those whose time has come, and messages call home, recall or hurry a single one. Ends
 * are planned ahead in milliseconds, so that a long absence can be caught up step by step. The
 * rides of neighbouring lords are not kept but worked out anew from the clock, for players who
 * have the map open.
 */
#include "server/marches.h"

#include "model/march.h"
#include "server/aid.h"
#include "server/equip.h"
#include "server/land.h"
#include "server/mail.h"
#include "server/message.h"
#include "tables/goods.h"
#include "tables/war.h"

namespace server {

using Type = ::March::Type;

namespace {
// The state decides which of the times counts: arriveTime for "go", workEndTime for "work" and
// "explore", backTime for "back". A "camp" has no end of its own and stays until it is called
// home. `code` is set on arrival at a field and gives the weight of the load.
struct March {
    int64_t id = 0;
    int type = 0, x = 0, y = 0, size = 1, code = 0;
    std::string state = "go";
    // On the way back workEndTime holds the moment at which that way began. preSpeedUpTime is the
    // end as it was before an item shortened the way, and 0 again once the next stretch begins.
    int64_t goTime = 0, arriveTime = 0, workEndTime = 0, backTime = 0, preSpeedUpTime = 0;
    Counts army;
    int hero = 0, resultState = 0, explorations = 0;
    Counts income;  // what it brings home, by the code of the field
    FIELDS(id, type, x, y, size, code, state, goTime, arriveTime, workEndTime, backTime, preSpeedUpTime, army, hero,
           resultState, explorations, income)
};

// `fallen` holds moments, `taken` sums, both by tile key. lastId is raised before it is used, so
// the first march gets 1000001.
struct Campaign {  // of a player, kept under "campaign"
    std::map<int64_t, March> marches;
    Counts fallen, taken;  // by tile: when a monster comes again; what a field has given
    int64_t lastId = 1'000'000;
    FIELDS(marches, fallen, taken, lastId)
};

// The refusals' texts
constexpr Refusal NO_TROOPS{105112}, TOO_MANY{122228}, NO_ENERGY{4000148}, NOTHING_THERE{-7117};

// The three add up to the moment kept in `fallen`, 607 seconds after the fight. leaveMarks hides
// the monster for the last 600 of them, so it still stands on the map for the first 7, while the
// fight and the fall are shown.
constexpr int64_t FIGHT = 5000, FALL = 2000, ABSENCE = 600'000;  // of a beaten monster
// The first of five codes in a row. A code less this one is an index into food, wood, iron,
// silver, gold: 10003 gives 2, iron. finishWork and comeHome both count on that order.
constexpr int FOOD_FIELD = 10001;
}  // namespace

// This is a copy: what is changed in it is lost without keep, and of two copies held at once the
// one kept last wins. Hence the functions below hand one Campaign on by reference.
static Campaign campaignOf(const Player& player) { return read<Campaign>(player.more["campaign"]); }
static void keep(Player& player, const Campaign& campaign) { player.remember("campaign", toValue(campaign)); }

int mostMarches(const Player& player) { return BASE_MARCHES + int(player.buff(buff::extraMarches)); }
int countMarches(const Player& player) { return int(campaignOf(player).marches.size()); }

// The form in which a march goes to the client, for his own marches and the lords' rides alike.
// worldLogin picks the members by name, so a renamed key would be missing there.
static Value record(const MapObject& home, const March& march) {
    return {{"id", march.id},
            {"uid", home.uid},
            {"userName", home.name},
            {"image", 10001},
            {"guildShortName", home.guildShortName},
            {"fromPosX", home.x},
            {"fromPosY", home.y},
            {"toPosX", march.x},
            {"toPosY", march.y},
            {"type", march.type},
            {"goTime", march.goTime},
            {"arriveTime", march.arriveTime},
            {"workEndTime", march.workEndTime},
            {"backTime", march.backTime},
            {"preSpeedUpTime", march.preSpeedUpTime},
            {"army", toValue(march.army).json()},
            {"state", march.state},
            {"size", march.size},
            {"income", toValue(march.income).json()},
            {"hero", march.hero ? Value{{"code", march.hero}}.json() : ""},
            {"resultState", march.resultState},
            {"blackKnightNextTime", -1}};
}

// --- The way

static int64_t travelTime(const Player& player, const March& march) {
    // The slowest kind sets the pace, in tiles a minute, and 100 is the upper bound for any army.
    // Scouts have no army and keep their 30: ten tiles take them 20 seconds, or 16 with buffs of
    // 0.25 together, since buffs are added up before they divide.
    constexpr double SCOUT = 30;
    double speed = march.type == Type::scout ? SCOUT : 100,
           factor = 1 + player.buff(buff::marchSpeed) + player.buff(buff::troopSpeed);
    for (auto& [code, num] : march.army) speed = std::min<double>(speed, config::tempArms[code].speed);
    // From the corner tile to the middle of the target: 0 for size 1, 0.5 for size 2, 1 for size
    // 3. The city's own middle lies 0.5 from its corner. setOut must therefore set the size before
    // it asks for the time.
    const double middle = march.size / 2.0 - 0.5;
    double seconds = std::hypot(march.x + middle - player.x - 0.5, march.y + middle - player.y - 0.5) * 60 / speed;
    if (march.type == Type::attack)
        factor += player.buff(buff::huntingSpeed) + player.buff(buff::speedAgainstMonsters), seconds /= 2;
    return int64_t(seconds / factor * 1000);
}

// `from` may lie in the past, when a march is caught up after an absence. backTime may then have
// passed as well, and the next advance brings the troops home in the same pass.
static void goHome(March& march, int64_t from, int64_t travel) {
    march.state = "back";
    march.workEndTime = from;
    march.backTime = from + travel;
    march.preSpeedUpTime = 0;
}

// --- The order

static int64_t capacity(const Player& player, int code) {
    // at() needs a hero whom the player has, so muster looks him up before it asks for the
    // capacity.
    const Hero& hero = player.heros.at(code);
    const int level = player.levelOf(building::square);
    const double base = level ? config::tempBuilding[building::square].codeFigure(level) : 1000;
    // The share applies to the base and the flat buff together: 1000 and 200 with a share of 0.1
    // make 1320. What the hero's skills add comes afterwards and is not raised by it.
    double most = std::floor((base + player.buff(buff::marchTroops)) * (1 + player.buff(buff::marchShare)));
    for (auto& skill : config::tempHeroDetail[code].skills)
        for (size_t i = 0; i < skill.buff.size(); ++i)
            if (skill.lv && skill.lv <= hero.level && skill.buff[i] == buff::marchTroops) {
                // A skill without an entry counts as level 1 and gives its plain `add`. With 100
                // to add and 20 for each upgrade, level 3 gives 100 + 2 * 20 = 140.
                auto known = hero.skills.find(skill.skill);
                most += skill.add[i] + (known == hero.skills.end() ? 0 : known->second - 1) * skill.UpgradeValue[i];
            }
    return int64_t(most);
}

// What stands there and can be marched at for that; type 0 for a free tile.
static MapObject targetOf(const Player& player, int type, int x, int y) {
    // Settling maps to 0, the type of a free tile, so the comparison below demands that nothing
    // stands there. A type not in this table is refused.
    static const std::map<int, int> KINDS = {{Type::gather, MapObject::resource},
                                             {Type::attack, MapObject::monster},
                                             {Type::explore, MapObject::ruins},
                                             {Type::scout, MapObject::castle},
                                             {Type::settle, 0}};
    demand(isTile(x, y), "There is no such tile");
    const auto target = objectAt(player, x, y).value_or(MapObject{});
    auto kind = KINDS.find(type);
    // The order of the demands picks the text he reads: first whether there is anything, then
    // whether it suits the order and is not his own, last whether someone is already at work on
    // the field.
    demand(target.type || type == Type::settle, NOTHING_THERE);
    demand(kind != KINDS.end() && kind->second == target.type && target.uid != player.uid, Refusal::Locked);
    demand(target.type != MapObject::resource || target.uid.empty(), Refusal::AtWork);
    return target;
}

// What has grown back since the last time is counted in first, or he could be refused with energy
// he already has.
static void payEnergy(Player& player, int points) {
    growEnergy(player);
    demand(player.energy >= points, NO_ENERGY);
    player.energy -= points;
    player.push(12004, {{"manual", player.energy}, {"manualLastRefreshTime", player.energyTime}});
}

// Status 0 is a hero at home, 2 one on a march; comeHome sets it back. The troops are taken out of
// the city while they are counted, before the total is checked, so this relies on a refusal
// leaving the player unchanged. An empty order ends in NO_TROOPS.
static void muster(Player& player, March& march, const Counts& army) {
    auto hero = player.heros.find(march.hero);
    demand(hero != player.heros.end() && hero->second.status == 0, Refusal::NoHero);
    int64_t total = 0;
    for (auto& [code, num] : army) take(player.army, code, num), total += num;
    demand(total > 0, NO_TROOPS);
    demand(total <= capacity(player, march.hero), TOO_MANY);
    hero->second.status = 2;
    march.army = army;
}

// Shared by the order and by World_Souct, so that the price shown is the price paid: 700 food for
// level 7.
static int64_t scoutingCost(const MapObject& target) { return target.lv * 100; }

// The campaign is kept last, after whatever can refuse. The travel time comes after muster,
// because the army in the march decides the speed. An order without exploreNum counts as one
// exploration, and more than 10 become 10.
static void setOut(Player& player, const Value& order) {
    Campaign campaign = campaignOf(player);
    March march{.id = ++campaign.lastId,
                .type = int(order["type"].num()),
                .x = int(order["toPosX"].num()),
                .y = int(order["toPosY"].num()),
                .goTime = now(),
                .hero = int(order["heroCode"].num()),
                .explorations = int(std::clamp<int64_t>(order["exploreNum"].num(1), 1, 10))};
    const MapObject target = targetOf(player, march.type, march.x, march.y);
    march.size = target.size;
    demand(int(campaign.marches.size()) < mostMarches(player), Refusal::AtWork);

    if (march.type == Type::scout) player.pay({.food = scoutingCost(target)});
    else muster(player, march, read<Counts>(Value::parse(order["army"].view())));
    if (march.type == Type::attack) payEnergy(player, 5);

    march.arriveTime = march.goTime + travelTime(player, march);
    campaign.marches[march.id] = march;
    keep(player, campaign);
    player.push(12002, record(cityOf(player), march));
}
static const Command order(12001, setOut);

// --- What happens at the target

static int64_t soldiersOf(const March& march) {
    int64_t sum = 0;
    for (auto& [code, num] : march.army) sum += num;
    return sum;
}

// What the reports of fights and explorations have in common. The goods come into the bag with the report.
static Value report(Player& player, const March& march, int64_t sent, const Counts& goods) {
    // Since the goods are added here, a report must be made just once for each fight or
    // exploration. `sent` is counted before the losses: 500 sent and 440 left make 60 injured.
    for (auto& [code, num] : goods) player.tools[code] += num;
    const int64_t left = soldiersOf(march);
    return {{"x", march.x},
            {"y", march.y},
            {"image", 10001},
            {"totalArmyNum", sent},
            {"leftArmyNum", left},
            {"injuredNum", sent - left},
            {"income", toValue(goods).json()}};
}

// Until he has beaten a stronger one, the level comes from the fixed reply with which such a
// player begins.
static int64_t strongestBeaten(const Player& player) {
    const Value kept = player.more["killMonsterMaxLv"];
    return (kept ? kept : fixedReply(player.more["isNew"] ? "newplayer" : "player")["killMonsterMaxLv"]).num();
}

// No chance is involved: the side with more strength wins, and a tie goes to the player. A monster
// of 5000 against 100 soldiers of 100 each gives odds of 0.5 and losses of 7.5 percent, rounded up
// to 8 wounded and a lost force of 80. A defeat costs 40 percent.
static void fight(Player& player, Campaign& campaign, March& march, const MapObject& monster) {
    enum Result { standsFirm = 1, falls = 2 };
    auto& enemy = config::tempMonster[monster.code];
    double strength = 0;
    for (auto& [code, num] : march.army) strength += double(num) * config::tempArms[code].battle;
    // The lower bound of 1 keeps an army without strength from dividing by zero.
    const double odds = enemy.battle / std::max(strength, 1.0);
    const double losses = odds <= 1 ? 0.15 * odds : 0.4;
    const int64_t sent = soldiersOf(march);
    int64_t lostForce = 0;
    march.resultState = odds <= 1 ? falls : standsFirm;
    for (auto& [code, num] : march.army) {
        const int64_t hurt = int64_t(std::ceil(double(num) * losses));
        num -= hurt;
        player.wounded[code] += hurt;
        lostForce += hurt * config::tempArms[code].battle / 10;
    }
    // Here the army may become empty. The way home is therefore measured from the times of the way
    // there, in arrive, and not by travelTime, which needs the troops for the speed.
    std::erase_if(march.army, [](auto& each) { return each.second == 0; });

    const bool isWon = march.resultState == falls;
    // This must be asked before killMonsterMaxLv is overwritten below. An equal level is no first
    // win.
    const bool isFirstWin = isWon && enemy.level > strongestBeaten(player);
    Counts loot;
    // The id picks the prize, so the same march would find the same again: 1000007 with three
    // goods leaves 2, the third of them.
    if (isWon && !enemy.screen.empty()) loot[enemy.screen[size_t(march.id) % enemy.screen.size()]] = 1;
    deliver(player, "mailFightMonster",
            join(report(player, march, sent, loot), {{"monsterCode", monster.code},
                                                     {"isWin", int(isWon)},
                                                     {"isFirstWin", int(isFirstWin)},
                                                     {"lostForce", lostForce},
                                                     {"exp", isWon ? enemy.exp : 0}}));
    player.push(18012, {{"wounded", toValue(player.wounded)}, {"force", player.powers()["force"]}});
    // After a defeat the monster stays on the map, and there is neither experience nor a deed.
    if (!isWon) return;

    campaign.fallen[monster.key()] = now() + FIGHT + FALL + ABSENCE;
    if (isFirstWin) player.remember("killMonsterMaxLv", enemy.level);
    player.gainExp(enemy.exp);
    player.did(Deed::Monsters);
    player.did(Deed::Monster, enemy.level);
}

// A field gives as much as they can carry, the rarer the resource the less.
static int64_t weightOf(int field) {
    // Fields not listed weigh 1. A carrying power of 1000 holds 1000 food, but 166 of 10003, 41 of
    // 10004 and a single one of 10005.
    static const std::map<int, int64_t> WEIGHTS = {{10003, 6}, {10004, 24}, {10005, 1000}};
    auto weight = WEIGHTS.find(field);
    return weight == WEIGHTS.end() ? 1 : weight->second;
}
static int64_t loadOf(const March& march) {
    int64_t load = 0;
    for (auto& [code, num] : march.army) load += num * config::tempArms[code].heavy;
    return load / weightOf(march.code);
}
constexpr int64_t GATHERED = 100;  // of a load, in a second

// What stands on the target is looked up again, as it may have changed since the order. What
// follows is reckoned from arriveTime and not from now(), so that time gone by in an absence
// counts as work or as way home.
static void arrive(Player& player, Campaign& campaign, March& march) {
    const int64_t travel = march.arriveTime - march.goTime;
    const auto target = objectAt(player, march.x, march.y);
    march.preSpeedUpTime = 0;
    if (march.type == Type::settle && !target) {
        march.state = "camp";
    } else if (march.type == Type::attack && target && target->type == MapObject::monster) {
        fight(player, campaign, march, *target);
        goHome(march, march.arriveTime + FIGHT, travel);
    } else if (march.type == Type::gather && target && target->uid.empty() && target->type == MapObject::resource) {
        // The code must be set before loadOf, which divides by its weight.
        march.code = target->code;
        march.state = "work";
        const int64_t load = std::min(loadOf(march), target->amount);
        // The weight returns as time, since 100 units of carrying power are filled in a second:
        // 166 of weight 6 take 9960 milliseconds. finishWork reckons back by the same figures.
        march.workEndTime = march.arriveTime + load * weightOf(march.code) * 1000 / GATHERED;
    } else if (march.type == Type::explore && target && target->type == MapObject::ruins) {
        march.state = "explore";
        march.workEndTime = march.arriveTime + march.explorations * config::tempExplore.begin()->time * 1000;
    } else {
        // Scouts have no branch above, so they too turn round as soon as they arrive.
        goHome(march, march.arriveTime, travel);  // someone else was faster
    }
}

// `time` is the planned end when the work is done, or now() when the march is called home early.
// An exploration broken off brings nothing, and a camp just goes home. The way back is measured
// anew, so an item used on the way there does not shorten it.
static void finishWork(Player& player, Campaign& campaign, March& march, int64_t time) {
    const int64_t travel = travelTime(player, march);
    if (march.state == "work") {
        // The reverse of the reckoning in arrive: 9960 milliseconds give 996, and by weight 6
        // again 166. Called home after half the time, they bring 83.
        const int64_t load = (time - march.arriveTime) * GATHERED / 1000 / weightOf(march.code);
        march.income[march.code] = load;
        // Taken off the field as soon as the work ends, while the player receives it in comeHome,
        // when the march is back.
        campaign.taken[tileKey(march.x, march.y)] += load;
        static constexpr const char* KINDS[] = {"food", "wood", "iron", "silver", "gold"};
        const auto field = objectAt(player, march.x, march.y);
        deliver(player, "mailGather",
                {{"x", march.x},
                 {"y", march.y},
                 {"lv", field ? field->lv : 1},
                 {"resource", {{KINDS[std::clamp(march.code - FOOD_FIELD, 0, 4)], load}}},
                 {"item", Value::map({})}});
        player.did(Deed::Gather, march.code, load);
        findSoulStones(player, load);
    } else if (march.state == "explore" && time >= march.workEndTime) {
        auto& found = config::tempExplore.begin()->screen;
        Counts goods;
        // Successive entries, round and round: id 1000002 with three explorations and four goods
        // takes the entries 2, 3 and 0.
        for (int i = 0; i < march.explorations; ++i) ++goods[found[size_t(march.id + i) % found.size()]];
        const Value told = report(player, march, soldiersOf(march), goods);
        deliver(player, "mailExplore", told.with("exploreId", config::tempExplore.begin()->level));
        player.did(Deed::Ruins);
    }
    goHome(march, time, travel);
}

// Gives back what the march still holds: troops, hero and load. The wounded left the army in the
// fight. It must run once for a march, which the state "returned" ensures until advanceMarches
// removes it.
static void comeHome(Player& player, March& march) {
    march.state = "returned";
    for (auto& [code, num] : march.army) player.army[code] += num;
    if (auto hero = player.heros.find(march.hero); hero != player.heros.end()) hero->second.status = 0;
    int64_t* const stocks[] = {&player.food, &player.wood, &player.iron, &player.silver, &player.gold};
    for (auto& [code, num] : march.income) *stocks[std::clamp(code - FOOD_FIELD, 0, 4)] += num;
    player.push(18004, {{"resource", player.stocks()}});
}

// One step at most, and true as long as another may follow. Each step pushes the new record, and
// advanceMarches tells by the pushes whether anything has happened.
static bool advance(Player& player, Campaign& campaign, March& march) {
    const bool works = march.state == "work" || march.state == "explore";
    if (march.state == "go" && march.arriveTime <= now()) arrive(player, campaign, march);
    else if (works && march.workEndTime <= now()) finishWork(player, campaign, march, march.workEndTime);
    else if (march.state == "back" && march.backTime <= now()) comeHome(player, march);
    else return false;
    player.push(12002, record(cityOf(player), march));
    return march.state != "returned";
}

// --- Lords of the neighbourhood

// Each rides out now and then, to a monster near him. When and where follows from the time.
static std::optional<March> ride(const MapObject& lord, const std::vector<MapObject>& objects) {
    constexpr int64_t ROUND = 150'000;
    constexpr int FARTHEST = 9, SECONDS = 7;  // tiles, and for each of them
    // Each lord's clock is shifted by an amount drawn from his place, so that they do not all set
    // out together. With a shift of 40000, now() at 1000000 falls into round 6, which began at
    // 860000. The draws depend on lord, round and question, so asking again in the same round
    // gives the same ride.
    const int64_t time = now() + chance(lord.x, lord.y, 20, ROUND), round = time / ROUND, begin = now() - time % ROUND;
    auto draw = [&](int question, uint32_t below) { return chance(lord.key(), int(round), question, below); };
    std::vector<const MapObject*> targets;
    for (auto& each : objects)
        if (each.type == MapObject::monster && std::hypot(each.x - lord.x, each.y - lord.y) <= FARTHEST)
            targets.push_back(&each);
    // Empty is asked first, as the draw below needs at least one target. Three of ten outcomes
    // keep him at home for the round.
    if (targets.empty() || draw(1, 10) < 3) return {};
    auto& target = *targets[draw(2, uint32_t(targets.size()))];

    // Nine tiles take 63 seconds; there, fight and back make 131, so a ride is over before its
    // round of 150 ends.
    const auto way = int64_t(std::hypot(target.x - lord.x, target.y - lord.y) * SECONDS * 1000);
    // The round in the id makes the next ride of the same lord a new march for the client.
    March march{.id = lord.key() * int64_t{1000} + round % 1000,
                .type = Type::attack,
                .x = target.x,
                .y = target.y,
                .goTime = begin,
                .arriveTime = begin + way,
                .army = {{42300001, 200}}};
    if (draw(3, 2)) march.army[42400001] = 100;
    if (draw(4, 2)) march.army[42500001] = 100;
    if (draw(5, 4) == 0) march.army[42600001] = 20;
    if (march.arriveTime <= now()) {
        march.resultState = 1;  // the monster stands firm
        goHome(march, march.arriveTime + FIGHT, way);
    }
    return march.state == "back" && march.backTime <= now() ? std::nullopt : std::optional(march);
}

namespace {
// `shown` is what his client has last been told of the rides; showRides sends just the differences
// from it. An entry lasts from World_Login until he is back in the city, and is held in memory,
// not in his record.
struct Watcher {  // who has the map open
    int x = 0, y = 0;
    int64_t time = 0;
    std::map<int64_t, Value> shown;
};
}  // namespace
static std::map<std::string, Watcher> watchers;  // by player

static std::map<int64_t, Value> ridesNear(const Player& player, const Watcher& watcher) {
    constexpr int REACH = 16;
    std::map<int64_t, Value> rides;
    const auto objects = objectsNear(player, watcher.x, watcher.y, REACH);
    for (auto& lord : objects)
        if (lord.type == MapObject::castle && lord.uid != player.uid)
            if (auto march = ride(lord, objects)) rides[march->id] = record(lord, *march);
    return rides;
}

// New rides and those whose state has changed are pushed. One that is no longer there is sent a
// last time as "returned", which needs its old record, so `shown` is replaced at the very end.
static void showRides(Player& player, Watcher& watcher) {
    constexpr int64_t PAUSE = 1000;
    if (now() - watcher.time < PAUSE) return;
    watcher.time = now();
    auto rides = ridesNear(player, watcher);
    for (auto& [id, ride] : rides)
        if (auto before = watcher.shown.find(id);
            before == watcher.shown.end() || before->second["state"].view() != ride["state"].view())
            player.push(12002, ride);
    for (auto& [id, ride] : watcher.shown)
        if (!rides.contains(id)) player.push(12002, ride.with("state", "returned"));
    watcher.shown = std::move(rides);
}

// ---

bool advanceMarches(Player& player) {
    // Before the question about the campaign, since a player who has never sent a march sees the
    // lords ride too.
    if (auto watcher = watchers.find(player.uid); watcher != watchers.end()) showRides(player, watcher->second);
    if (!player.more["campaign"]) return false;
    Campaign campaign = campaignOf(player);
    // Counted after the rides, whose pushes change nothing in the campaign and must not cause it
    // to be written.
    const size_t pushed = player.pushes.size();
    // A march may pass through several states at once: after a long absence it arrives, works and
    // comes home in one call. Those returned are removed after the loop, as erasing within it
    // would break the iteration.
    for (auto& [id, march] : campaign.marches)
        while (advance(player, campaign, march)) {
        }
    if (player.pushes.size() == pushed) return false;
    std::erase_if(campaign.marches, [](auto& each) { return each.second.state == "returned"; });
    std::erase_if(campaign.fallen, [](auto& each) { return each.second <= now(); });
    keep(player, campaign);
    return true;
}

void leaveMarks(const Player& player, std::vector<MapObject>& objects) {
    if (!player.more["campaign"]) return;
    const Campaign campaign = campaignOf(player);
    // With a monster beaten at 0, the moment kept is 607000: it is hidden from 7000 until then.
    // The time is checked here because old entries are cleared just when some march has moved.
    std::erase_if(objects, [&](auto& each) {
        auto fallen = campaign.fallen.find(each.key());
        return fallen != campaign.fallen.end() && fallen->second > now() && fallen->second <= now() + ABSENCE;
    });
    for (auto& object : objects)
        if (auto taken = campaign.taken.find(object.key()); taken != campaign.taken.end())
            object.amount -= taken->second;
    // After the subtraction above, so that a field with nothing left disappears.
    std::erase_if(objects, [](auto& each) { return each.type == MapObject::resource && each.amount <= 0; });
    for (auto& [id, march] : campaign.marches) {
        // The camp is added before the loop below, which then finds it by its tile and gives it
        // owner, army and hero like a field at work. For targetOf and arrive, a field with a uid
        // is taken.
        if (march.state == "camp")
            objects.push_back({.id = id, .x = march.x, .y = march.y, .type = MapObject::camp, .name = player.name});
        if (march.state != "work" && march.state != "explore" && march.state != "camp") continue;
        for (auto& object : objects)
            if (object.x == march.x && object.y == march.y) {
                object.uid = player.uid;
                object.army = toValue(march.army).json();
                object.hero = Value{{"code", march.hero}}.json();
            }
    }
}

// The reply carries these rides already, so they are noted as shown and not pushed again. The list
// is flat: the values of one march after another without keys, in the order of fieldNames, which
// alone tells them apart.
static const Message worldLogin("World_Login", [](Player& player, const Value& content) -> Value {
    Watcher& watcher = watchers[player.uid];
    watcher = {.x = int(content["x"].num()), .y = int(content["y"].num()), .time = now()};
    watcher.shown = ridesNear(player, watcher);
    std::vector<Value> list;
    auto add = [&](const Value& march) {
        for (auto name : ::March::fieldNames()) list.push_back(march[name]);
    };
    for (auto& [id, march] : campaignOf(player).marches) add(record(cityOf(player), march));
    for (auto& [id, ride] : watcher.shown) add(ride);
    return {{"actionList", Value::list(list)}};
});

static const Message inCity("SYN_LOCALIZE_PLAYER_INFO", [](Player& player, const Value&) -> Value {
    watchers.erase(player.uid);
    return Value::map({});
});

static const Message scouting("World_Souct", [](Player& player, const Value& content) -> Value {
    const auto target = objectAt(player, int(content["toPosX"].num()), int(content["toPosY"].num()));
    demand(target && target->type == MapObject::castle, NOTHING_THERE);
    return {{"name", target->name},
            {"guildShortName", target->guildShortName},
            {"image", 10001},
            {"head", ""},
            {"food", scoutingCost(*target)}};
});

// `taken` grows when the work ends, so what a march of his has gathered up to now is subtracted
// here: at weight 1 that is 6000 after a minute. Without one the amount stands still, at speed 0.
static const Message collection(
    "World_Get_Resource_Collection_Info", [](Player& player, const Value& content) -> Value {
        const int key = int(content["mapId"].num());
        const auto field = objectAt(player, key % worldWidth, key / worldWidth);
        demand(field && field->type == MapObject::resource, NOTHING_THERE);
        for (auto& [id, march] : campaignOf(player).marches)
            if (march.state == "work" && tileKey(march.x, march.y) == key) {
                const double speed = double(GATHERED) / double(weightOf(march.code));
                return {{"currentAmount", field->amount - int64_t(double(now() - march.arriveTime) / 1000 * speed)},
                        {"speed", speed}};
            }
        return {{"currentAmount", field->amount}, {"speed", 0}};
    });

// --- Orders on the way

static Value change(Player& player, const Value& content, const std::function<void(Campaign&, March&)>& act) {
    Campaign campaign = campaignOf(player);
    auto march = campaign.marches.find(content["actionId"].num());
    demand(march != campaign.marches.end(), "There is no such march");
    act(campaign, march->second);
    keep(player, campaign);
    player.push(12002, record(cityOf(player), march->second));
    return {{"gold", player.gold}, {"tools", player.toolList()}};
}

// Bought and used at once, the item costs its price in gold and does not pass through the bag;
// otherwise one is taken from there.
static void payItem(Player& player, const Value& content, std::string_view kind) {
    const int code = int(content["code"].num());
    auto* item = config::tempGoods.find(code);
    demand(item && item->useType == kind, "That item is for something else");
    if (content["isPurchaseAndUse"].num()) player.payGold(item->price);
    else player.payTool(code);
}

static const Message callHome("World_Go_Home", [](Player& player, const Value& content) -> Value {
    // The id may belong to aid on its way; then there is no march of his to change and the reply
    // stays empty.
    if (sendAidHome(player, content["actionId"].num())) return {};
    return change(player, content, [&](Campaign& campaign, March& march) {
        demand(march.state == "work" || march.state == "explore" || march.state == "camp", Refusal::NotYet);
        finishWork(player, campaign, march, now());
    });
});

static const Message recall("World_Recall", [](Player& player, const Value& content) {
    return change(player, content, [&](Campaign&, March& march) {
        // The way back ends at twice now() less goTime. Set out at 0 to arrive at 60000 and
        // recalled at 20000, the troops are home at 40000.
        demand(march.state == "go", Refusal::NotYet);
        payItem(player, content, "recall");
        // As if it had been there and were as far on the way back as it is now.
        goHome(march, 2 * now() - march.arriveTime, march.arriveTime - march.goTime);
    });
});

static const Message hurry("World_SpeedUp", [](Player& player, const Value& content) {
    return change(player, content, [&](Campaign&, March& march) {
        demand(march.state == "go" || march.state == "back", Refusal::NotYet);
        payItem(player, content, "march");
        int64_t& end = march.state == "go" ? march.arriveTime : march.backTime;
        march.preSpeedUpTime = end;
        // The item takes its percentage off what remains, not off the whole way: with 40 seconds
        // left, 50 percent saves 20. payItem has run before, so the code is known to be in the
        // table.
        end -= (end - now()) * config::tempGoods[int(content["code"].num())].para.amount / 100;
    });
});

// finishWork comes first, since it puts the load into the march that comeHome then unloads.
// Explorations under way bring nothing, and marches already going back have their income with
// them. The fallen monsters and emptied fields stay recorded.
void bringAllHome(Player& player) {
    Campaign campaign = campaignOf(player);
    for (auto& [id, march] : campaign.marches) {
        if (march.state == "work") finishWork(player, campaign, march, now());
        comeHome(player, march);
    }
    campaign.marches.clear();
    keep(player, campaign);
}

}  // namespace server
