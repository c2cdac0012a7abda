/*
 * Builds the sides of a battle out of what a player or a lord of the server has, reckons the
 * plunder, and books a defender's losses. A side grows in two steps: hostOf makes the leading
 * fighter with his army, hero and buffs, and garrisonOf adds traps, helpers and the wall. The
 * owner is the first fighter of such a side, and lose relies on that when it reads the tolls.
 * Lords of the server have no stored troops here: theirs follow from castle level, position and
 * the share asked for. Stocks, safe amounts and plunder share the resource field as key, so they
 * can be subtracted from each other.
 */
#include "server/army/host.h"

#include "rules/gathering.h"
#include "rules/healing.h"
#include "rules/stores.h"
#include "server/alliance/aid.h"
#include "server/message.h"
#include "server/world/land.h"
#include "tables/bonuses.h"
#include "tables/resources.h"
#include "tables/war.h"

namespace server {

Value byName(const Counts& resources) {
    Value named = Value::map({});
    // A field that belongs to no resource is left out.
    for (auto& [field, amount] : resources)
        if (auto* resource = findGain(&Resource::field, field)) named = named.with(resource->key, amount);
    return named;
}

static Counts byField(const Costs& costs) {
    Counts counts;
    for (auto& each : COSTS) counts[each.field] = costs.*each.amount;
    return counts;
}

Counts safeStock(int storehouse, const Buff& buff) { return byField(stores::safe(storehouse, buff)); }

// Takes the same share of each unsafe amount. If food and wood both weigh 1, a stock of 1000 and
// 500 with 400 food safe leaves 600 and 500 open; a load of 550 then takes half, 300 and 250.
// Rounding down keeps the result within the load.
Counts plunder(const Counts& stock, const Counts& safe, int64_t load) {
    Counts open;
    double weight = 0;
    for (auto& [field, amount] : stock) {
        auto kept = safe.find(field);
        const int64_t left = amount - (kept == safe.end() ? 0 : kept->second);
        if (left > 0) open[field] = left, weight += double(left * gathering::weightOf(field));
    }
    // With nothing open the weight is 0, and the share is set to 0 instead of dividing by it.
    const double share = weight > 0 ? std::min(1.0, double(load) / weight) : 0;
    for (auto& [field, amount] : open) amount = int64_t(double(amount) * share);
    std::erase_if(open, [](auto& each) { return each.second == 0; });
    return open;
}

// Behind an unbroken wall.
static double wallBonus(int level) { return 0.01 * level; }

// --- Players

int64_t freeBeds(const Player& player) {
    // Soldiers under treatment hold their beds as the waiting wounded do. There may be more of
    // them than beds, so the result stops at 0.
    int64_t beds = healing::beds(player.levelsOf(building::hospital), player.buffs());
    for (auto* counts : {&player.wounded, &player.treatArmy})
        for (auto& [code, num] : *counts) beds -= num;
    return std::max<int64_t>(0, beds);
}

Side hostOf(const Player& player, const Counts& army, int hero) {
    constexpr int HEROES = 102375;
    Side side{.fighters = {{.uid = player.uid, .name = player.name, .army = army, .beds = freeBeds(player)}},
        .buffSources = player.buffSources()};
    // A code that the player has no hero for, such as 0, gives a side without a leader or his
    // buffs; garrisonOf counts on that when nobody defends.
    if (auto leader = player.heros.find(hero); leader != player.heros.end()) {
        side.fighters[0].hero = hero;
        side.fighters[0].stats = leader->second;
        side.buffSources[HEROES] = heroes::leading(leader->second.figures(hero));
    }
    return side;
}

Side garrisonOf(const Player& player) {
    int defender = 0;
    for (auto& [code, hero] : player.heros)
        if (hero.status == 1) defender = code;
    Side side = hostOf(player, player.army, defender);
    side.fighters[0].traps = player.traps;
    // Allies lend soldiers and a hero known by code and level alone; a missing level counts as 1.
    for (auto& each : aidOf(player))
        side.fighters.push_back({.uid = each["uid"].text(),
            .name = each["name"].text(),
            .army = read<Counts>(each["army"]),
            .hero = int(each["hero"]["code"].num()),
            .stats = {.level = int(each["hero"]["level"].num(1))}});
    side.isAtHome = true;
    // The bonus shrinks with the damage: a wall of level 20 at half its defense gives 0.1 instead
    // of 0.2.
    side.wall = wallBonus(player.levelOf(building::wall)) * standingWall(player) / std::max(1, player.maxDefense());
    return side;
}

Counts stockOf(const Player& player) { return byField(player); }

void lose(Player& player, const Battle& battle) {
    const Fighter& own = battle.defenders.fighters[0];
    for (auto& [code, toll] : own.tolls) {
        // Both the lost and the wounded leave the army, but only the wounded can come back, by way
        // of the hospital.
        player.army[code] -= toll.lost + toll.wounded;
        player.wounded[code] += toll.wounded;
    }
    for (auto& [code, toll] : own.trapTolls) player.traps[code] -= toll.lost, player.brokenTraps[code] += toll.lost;
    for (Value& each : aidOf(player)) {
        // Matched by uid, so the order of the fighters after the owner doesn't matter. The
        // survivors replace the army in the ally's record.
        auto ally = std::ranges::find(battle.defenders.fighters, each["uid"].text(), &Fighter::uid);
        Counts left;
        if (ally != battle.defenders.fighters.end())
            for (auto& [code, toll] : ally->tolls) left[code] = toll.survival;
        each = each.with("army", toValue(left));
    }
    for (auto* counts : {&player.army, &player.traps, &player.wounded})
        std::erase_if(*counts, [](auto& each) { return each.second <= 0; });
}

// --- Lords of the server

static Counts armyOf(const Lord& lord, double share) {
    constexpr int KINDS[] = {42300001, 42400001, 42500001, 42600001};
    const double soldiers = 25 * std::pow(lord.castleLevel, 1.65) * share;
    const int best = std::min(10, 1 + lord.castleLevel / 4);
    Counts army;
    for (int kind = 0; kind < 4; ++kind) {
        // The fourth kind gets a far smaller base. At castle level 10 and share 1 there are about
        // 1116 soldiers and the best rank is 3; a part of 0.25 gives 167 of rank 3 and 111 of rank
        // 2.
        const double part = (kind == 3 ? 0.02 : 0.2) + chance(lord.x, lord.y, 40 + kind, 15) / 100.0;
        // Below castle level 4 the best rank is 1, and the check on rank skips the one beneath it.
        for (int rank : {best, best - 1})
            if (const auto num = int64_t(soldiers * part * (rank == best ? 0.6 : 0.4)); num > 0 && rank > 0)
                army[KINDS[kind] + rank - 1] += num;
    }
    return army;
}

static Hero leaderOf(const Lord& lord) { return {.level = lord.castleLevel + 2}; }

Side hostOf(const Lord& lord, double share) {
    constexpr int RESEARCH = 102175, LEADERS[] = {70007, 70019, 70025, 70037};
    const double studied = lord.castleLevel * 0.01;
    Side side{.fighters = {{.uid = lord.uid,
                  .name = lord.name,
                  .army = armyOf(lord, share),
                  .hero = LEADERS[chance(lord.x, lord.y, 45, 4)],
                  .stats = leaderOf(lord)}}};
    for (int code = buff::infantryAttack; code <= buff::siegeAttack; ++code) side.buffSources[RESEARCH][code] = studied;
    for (int code = buff::infantryDefence; code <= buff::siegeDefence; ++code)
        side.buffSources[RESEARCH][code] = studied;
    return side;
}

Side garrisonOf(const Lord& lord, double share) {
    Side side = hostOf(lord, share);
    for (int trap : {41600001, 41600002, 41600003})
        if (const auto num = int64_t(share * lord.castleLevel * (5 + chance(lord.x, lord.y, trap, 10))); num > 0)
            side.fighters[0].traps[trap] = num;
    // Each helper brings a tenth of his army at this share. Only his fighter is taken over, not
    // the buffs of his side.
    if (const Alliance* alliance = allianceOf(lord.uid))  // a neighbour helps some
        for (auto& [uid, member] : alliance->members)
            if (auto ally = findLord(uid);
                ally && !ally->isPlayer && uid != lord.uid && chance(lord.x, lord.y, ally->x, 8) == 0)
                side.fighters.push_back(hostOf(*ally, 0.1 * share).fighters[0]);
    side.isAtHome = true;
    side.wall = share * wallBonus(lord.castleLevel);
    return side;
}

Counts stockOf(const Lord& lord, bool isBurnt) {
    Counts stock = safeStock(lord.castleLevel);
    // A burnt lord has just what the storehouse keeps safe; otherwise a part of that amount comes
    // on top, so 1000 with a chance of 50 becomes 1500, or 2500 for hoarding raiders.
    if (isBurnt) return stock;
    const int times = isRaiders(lord) && haveRaidersHoarded() ? 3 : 1;
    for (auto& [field, amount] : stock) amount += times * amount * chance(lord.x, lord.y, field, 200) / 100;
    return stock;
}

}  // namespace server
