#include "server/player.h"

#include "engine/timer.h"
#include "model/gold.h"
#include "model/hero.h"
#include "rules/bonuses.h"
#include "rules/walls.h"
#include "server/alliance/tech.h"
#include "server/alliance/territory.h"
#include "server/chance.h"
#include "server/equip/equip.h"
#include "server/kingdom/court.h"
#include "server/kingdom/strongholds.h"
#include "server/shop/shop.h"
#include "server/world/marches.h"
#include "tables/goods.h"
#include "tables/lord.h"
#include "tables/offers.h"
#include "tables/resources.h"
#include "tables/war.h"

#include <random>

namespace server {

static std::mt19937 dice{std::random_device{}()};
void seedChance(unsigned seed) { dice.seed(seed); }
int below(size_t count) { return int(std::uniform_int_distribution<size_t>(0, count - 1)(dice)); }

std::string digits(int count) {
    std::string text;
    while (count--) text += char('0' + below(10));
    return text;
}

static bool trains(int code) { return code >= building::barracks && code <= building::chariotWorkshop; }
static bool produces(int code) { return code >= building::mithrilMine && code <= building::farm; }

void take(Counts& from, int code, int64_t count) {
    auto held = from.find(code);
    demand(count > 0 && held != from.end() && held->second >= count, Refusal::Items);
    if ((held->second -= count) == 0) from.erase(held);
}

// Each kind of building names its job in its own way.
Value Building::record() const {
    std::vector<Value::Member> members = {{"id", id}, {"code", code}, {"level", level}, {"location", location},
        {"beginUpgradeTime", beginUpgradeTime}, {"endUpgradeTime", endUpgradeTime},
        {"beginDestroyTime", beginDestroyTime}, {"endDestroyTime", endDestroyTime}, {"status", status},
        {"canAskForHelp", canAskForHelp}};
    auto add = [&](std::initializer_list<Value::Member> more) { members.insert(members.end(), more); };
    if (trains(code))
        add({{"trainningBeginTime", job.begin}, {"trainningEndTime", job.end}, {"trainningNum", job.num},
            {"trainningCode", job.code}});
    if (produces(code))
        add({{"speedUpBeginTime", speedUpBeginTime}, {"speedUpEndTime", speedUpEndTime},
            {"lastCollectTime", lastCollectTime}});
    if (code == building::embassy) add({{"aidInfo", ""}});
    if (code == building::college)
        add({{"studyBeginTime", job.begin}, {"studyEndTime", job.end}, {"studyCode", job.code}});
    if (code == building::trapWorkshop)
        add({{"productBeginTime", job.begin}, {"productEndTime", job.end}, {"productId", job.code},
            {"productNum", job.num}});
    if (code == building::blacksmith)
        add({{"makeEquipCode", job.code}, {"needEquip", ""}, {"materialCodes", ""}, {"workBeginTime", job.begin},
            {"workEndTime", job.end}});
    const Value queue = toValue(workshop);
    if (code == building::materialWorkshop)
        for (auto [key, value] : queue.members()) members.emplace_back(key, value);
    return Value::map(members);
}

// The login packs all buildings into one list: the fields of each in the order of its record.
Value Player::buildingsRecord() const {
    std::vector<Value> list = {Value(int(buildings.size()))};
    for (auto& [id, building] : buildings) {
        for (auto [key, value] : building.record().members()) list.push_back(value);
        bool plainEnd = building.code == building::storehouse || building.code == building::watchtower ||
                        building.code == building::wall;
        if (plainEnd) list.push_back(building.endUpgradeTime);
    }
    return Value::list(list);
}

Building& Player::building(const Value& id) {
    auto found = buildings.find(int(id.num()));
    demand(found != buildings.end(), fmt::format("There is no building {}", id.text()));
    return found->second;
}

Building* Player::at(int location) {
    for (auto& [id, building] : buildings)
        if (building.location == location) return &building;
    return nullptr;
}

int Player::levelOf(int buildingCode) const {
    int level = 0;
    for (auto& [id, building] : buildings)
        if (building.code == buildingCode) level = std::max(level, building.level);
    return level;
}

Building& Player::build(int code, int location, int level) {
    int id = buildings.empty() ? 7001 : buildings.rbegin()->first + 1;
    return buildings[id] = {.id = id, .code = code, .level = level, .location = location, .lastCollectTime = now()};
}

Worker& Player::startWork(const Building& building, int64_t end) {
    for (auto& [id, worker] : workers)
        if (worker.workEndTime <= now() && worker.exceedTime > now()) {
            worker.buildingId = building.id;
            worker.workEndTime = end;
            return worker;
        }
    throw Refused{Refusal::AtWork, {}};
}

void Player::endWork(int buildingId) {
    for (auto& [id, worker] : workers)
        if (worker.buildingId == buildingId) worker.workEndTime = 0;
}

std::vector<int> Player::levelsOf(int buildingCode) const {
    std::vector<int> levels;
    for (auto& [id, building] : buildings)
        if (building.code == buildingCode) levels.push_back(building.level);
    return levels;
}

int Player::maxDefense() const { return walls::defence(levelOf(building::wall), buffs()); }

bool siteIsClear(const Player& player, int location) {
    for (auto& group : config::tempUnlockPosition)
        for (int site : group.location)
            if (site == location) {
                auto clear = player.sites.find(group.code);
                return clear != player.sites.end() && clear->second == 1;
            }
    return true;  // nothing ever grew there
}

int64_t Player::pay(const Costs& costs, bool lackForGold) {
    GoldProxy::Missing missing;
    for (auto& each : RESOURCES) {
        if (each.amount == &Costs::gold) continue;
        int64_t& held = this->*each.amount;
        const int64_t cost = costs.*each.amount;
        if (held < cost) {
            demand(lackForGold && each.code, Refusal::Resources);
            missing[each.code] = cost - held;
        }
        held = std::max<int64_t>(0, held - cost);
    }
    const int64_t price = GoldProxy::calculateGoldFromResource(missing);
    payGold(costs.gold + price);
    return price;
}

void Player::payGold(int64_t amount) {
    demand(gold >= amount, Refusal::Gold);
    gold -= amount;
    if (amount > 0) countSpentGold(*this, amount);
}

bool Player::serves(const HeroRow& hero) const {
    return std::ranges::any_of(heros, [&](auto& each) { return config::tempHeroDetail[each.first].name == hero.name; });
}

void Player::gain(const Costs& stock) {
    for (auto& each : RESOURCES) this->*each.amount += stock.*each.amount;
}

int64_t* Player::stock(std::string_view kind) {
    auto* resource = findGain(&Resource::key, kind);
    return resource && resource->amount ? &(this->*resource->amount) : nullptr;
}

void Player::gain(std::string_view kind, int64_t count) {
    std::string_view quality = kind;
    const int code = int(toNumber(Cell::cut(quality, '|')));  // "500002|2" is a piece of equipment
    if (kind == "exp") gainExp(count);
    else if (int64_t* held = stock(kind)) *held += count;
    else if (findGain(&Resource::key, kind)) gainHonor(*this, kind, count);
    else if (!quality.empty())
        for (; count > 0; --count) gainEquip(*this, code, int(toNumber(quality)));
    else if (auto* hero = config::tempHeroDetail.find(code)) {
        int64_t shards = HeroProxy::SHARDS_OF_A_HERO;  // and those that lead to his stars
        for (HeroRow before = *hero; --before.star > 0;)
            shards += HeroProxy::STEPS_OF_A_STAR * HeroProxy::getStarShards(before);
        for (; count > 0; --count)
            if (serves(*hero)) tools[hero->analysis.code] += shards;
            else heros[code] = {};
    } else {
        demand(config::tempGoods.find(code), fmt::format("Nobody can gain {}", kind));
        tools[code] += count;
    }
}

std::map<int, Buffs> Player::buffSources() const {
    enum Source {
        Research = 102175,
        Talents = 102109,
        Skills = 118000,
        Vip = 102189,
        Boosts = 102282,
        Allies = 102161,
        Court = 110026,
        HonorCities = 123108,
        Equipment = 109248,
        Heroes = 108633
    };
    std::map<int, Buffs> sources;
    auto add = [&](Source source, int code, double value) {
        if (code) sources[source][code] += value;
    };
    auto addAll = [&](Source source, const Counts& levels, BuffValue (*bonusOf)(int code, int level)) {
        for (auto& [code, level] : levels) {
            const auto [buff, value] = bonusOf(code, int(level));
            add(source, buff, value);
        }
    };
    addAll(Research, research, bonuses::ofStudy);
    addAll(Talents, talents, bonuses::ofTalent);
    if (vipEndTime > now())
        for (auto& each : config::tempVIP[vipLevel].buff) add(Vip, each.buff, each.value);
    addBoosts(*this, sources[Boosts]);
    addPosts(*this, sources[Heroes]);
    addSubscription(*this, sources[Boosts]);
    addSkills(*this, sources[Skills]);
    for (auto& [code, value] : officeBuffs(uid)) add(Court, code, value);
    for (auto& [code, value] : cityBuffs(uid)) add(HonorCities, code, value);
    addAllianceBuffs(*this, sources[Allies]);
    for (auto& [code, value] : fortressBuffs(*this)) add(Allies, code, value);
    addEquipment(*this, sources[Equipment]);
    return sources;
}

Buffs Player::buffs() const {
    Buffs sums;
    for (auto& [source, values] : buffSources())
        for (auto& [code, value] : values) sums[code] += value;
    return sums;
}

Value Player::stocks() const {
    Value stocks = Value::map({});
    for (auto& each : RESOURCES) stocks = stocks.with(each.key, this->*each.amount);
    return stocks;
}

HeroStats Hero::figures(int code) const {
    HeroStats stats = heroes::statsOf(code, level, starstep);
    for (size_t i = 0; i < stats.skills.size(); ++i)
        if (auto known = skills.find(stats.row().skills[i].skill); known != skills.end())
            stats.skills[i] = known->second;
    return stats;
}

static int64_t power(const Hero& hero, int code) {
    return std::llround(
        heroes::statsOf(code, hero.level, hero.starstep).main() * config::tempHeroDetail[code].powerrate);
}

Value Player::powers() const {
    int64_t lord = config::tempLordExp[level].power, troops = 0, city = 0, science = 0, heroes = 0;
    for (auto& counts : {wholeArmy(*this), traps})
        for (auto& [code, num] : counts) troops += num * config::tempArms[code].battle / 10;
    for (auto& [id, building] : buildings) {
        auto& levels = building.row().information;
        if (building.level > 0 && building.level < int(levels.size()))
            city += levels[size_t(building.level)].back().value;
    }
    for (auto& [code, studied] : research) science += 150 * studied * studied;
    for (auto& [code, hero] : heros) heroes += power(hero, code);
    return {{"force", lord + troops + city + science + heroes + equipPower(*this)}, {"lordForce", lord},
        {"armyForce", troops}, {"amyForce", troops},  // so spelt in the hospital's replies
        {"buildingForce", city}, {"scienceForce", science}, {"heroForce", heroes}, {"exp", exp}, {"lv", level},
        {"level", level}};
}

Value Player::toolList() const {
    std::vector<Value> list;
    for (auto& [code, num] : tools) list.insert(list.end(), {Value(code), Value(code), Value(num)});
    return Value::list(list);
}

static Value workerRecord(const Player& player, int id, const Worker& worker) {
    auto building = player.buildings.find(worker.buildingId);
    return {{"id", id}, {"buildingId", worker.buildingId},
        {"buildingCode", building == player.buildings.end() ? 0 : building->second.code},
        {"workEndTime", worker.workEndTime}, {"exceedTime", worker.exceedTime}};
}

Value Player::workerOf(int buildingId) const {
    for (auto& [id, worker] : workers)
        if (worker.buildingId == buildingId) return workerRecord(*this, id, worker);
    return {};
}

Value Player::workersRecord() const {
    Value records = Value::map({});
    for (auto& [id, worker] : workers) records = records.with(std::to_string(id), workerRecord(*this, id, worker));
    return records;
}

Value Player::herosRecord() const {
    std::vector<Value> list;
    for (auto& [code, hero] : heros) {
        auto& row = config::tempHeroDetail[code];
        const HeroStats stats = hero.figures(code);
        Value record{{"code", code}, {"level", hero.level}, {"exp", hero.exp}, {"starstep", hero.starstep},
            {"status", hero.status}, {"force", power(hero, code)}, {"ak", stats.attack}, {"dp", stats.defence},
            {"hp", stats.health}};
        for (auto& skill : row.skills) {
            if (!skill.skill) continue;
            auto of = [&](const std::map<int, int>& by, int otherwise) {
                auto known = by.find(skill.skill);
                return known == by.end() ? otherwise : known->second;
            };
            record =
                record.with(std::to_string(skill.skill), {{"lv", of(hero.skills, 1)}, {"exp", of(hero.skillExp, 0)}});
        }
        list.push_back(record);
    }
    return Value::list(list);
}

Value Player::hospital() const {
    return {{"wounded", toValue(wounded)}, {"treatArmy", toValue(treatArmy)}, {"treatBeginTime", treatBeginTime},
        {"treatEndTime", treatEndTime}};
}

}  // namespace server
