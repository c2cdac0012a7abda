/*
 * Prices and times building work from the building table. A raise is looked up at level + 1, with
 * buffs making it cheaper or faster and the help for newcomers stopping at level 19. Putting up a
 * new building goes by firstCosts and firstSeconds instead, where of the buffs only building speed
 * counts.
 */
#include "rules/upgrade.h"

#include "tables/bonuses.h"
#include "tables/buildings.h"
#include "tables/resources.h"

#include <algorithm>
#include <cmath>

static constexpr int ADVANCED = 19;  // from this level on the help for newcomers ends

int upgrade::ageFor(int castle) {
    // Picks the first age whose castle limit isn't below the level: 20 gives 137201, 21 gives
    // 137202. Capping at topLevel, the last limit, means that one is always found, and AGES must
    // stay in rising order.
    return std::ranges::lower_bound(AGES, std::min(castle, topLevel), {}, &Age::castle)->name;
}

static int costBuff(int code) {
    using namespace building;
    static const std::map<int, int> buffs = {{castle, 8216}, {barracks, 8217}, {stable, 8218}, {archeryRange, 8219},
        {chariotWorkshop, 8220}, {trapWorkshop, 8221}, {college, 8222}, {market, 8223}, {square, 8224},
        {storehouse, 8225}, {blacksmith, 8226}, {warHall, 8227}, {embassy, 8228}, {wall, 8229}, {watchtower, 8230},
        {tent, 8231}, {hospital, 8232}, {farm, 8233}, {sawmill, 8234}, {ironMine, 8235}, {mithrilMine, 8236}};
    auto found = buffs.find(code);
    return found == buffs.end() ? 0 : found->second;
}

Costs upgrade::costs(int code, int level, int castleLevel, const Buff& buff) {
    Costs costs = config::tempBuilding[code].costs(level + 1);
    // Here the castle's level ends the help, while seconds goes by the level of the building
    // itself.
    if (castleLevel >= ADVANCED) return costs;
    const double share = 1 - buff(costBuff(code));
    for (auto& each : COSTS)
        costs.*each.amount = int64_t(std::ceil(double(costs.*each.amount) * share - 1e-6));  // 0.8 isn't exact
    return costs;
}

int64_t upgrade::seconds(int code, int level, const Buff& buff) {
    double seconds = std::floor(config::tempBuilding[code].seconds(level + 1) / (1 + buff(buff::buildingSpeed)));
    if (level < ADVANCED) seconds -= buff(buff::buildingHours) * 3600;  // hours
    return int64_t(std::max(0.0, seconds));
}

// New buildings take no iron and silver.
Costs upgrade::firstCosts(int code) {
    auto& row = config::tempBuilding[code];
    return {.food = row.food, .wood = row.wood};
}

int64_t upgrade::firstSeconds(int code, const Buff& buff) {
    return int64_t(config::tempBuilding[code].seconds(1) / (1 + buff(buff::buildingSpeed)));
}

int64_t upgrade::freeSeconds(const Buff& buff) {
    const double minutes = buff(buff::freeMinutes);
    // Without the buff, 5 minutes are free; with it, its minutes replace them rather than add to
    // them.
    return minutes > 0 ? int64_t(minutes * 60) : 300;
}
