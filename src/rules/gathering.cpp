/*
 * Measures loads and gathering speed in units of food, so that resources of different weight can
 * be compared. The speed without bonuses follows from the castle's level and the weight of the
 * resource, and the lord's bonuses then scale it.
 */
#include "rules/gathering.h"

#include "tables/bonuses.h"
#include "tables/resources.h"

// An unknown field weighs 1, like food, which also keeps the division in usualHourly valid.
int64_t gathering::weightOf(int field) {
    auto* resource = findGain(&Resource::field, field);
    return resource ? resource->weight : 1;
}

int64_t gathering::weightOf(const Costs& costs) {
    int64_t weight = 0;
    for (auto& each : RESOURCES) weight += costs.*each.amount * each.weight;
    return weight;
}

double gathering::loadOf(int armsCode, const Buff& buff) {
    return config::tempArms[armsCode].heavy * (1 + buff(buff::troopLoad));
}

// The sum stays a double until the end, so fractions of single kinds add up. The small addition
// keeps a product like 28.9999999 from being cut to 28.
int64_t gathering::loadOf(const ArmsCounts& army, const Buff& buff) {
    double load = 0;
    for (auto& [code, count] : army) load += double(count) * loadOf(code, buff);
    return int64_t(load + 1e-6);
}

double gathering::usualHourly(int field, int castleLevel) {
    constexpr int GOLD = 2;
    // Level 8 gives 14810 + 7410 = 22220. Level 12 reaches 51860, the value that holds from there
    // on.
    const int grain = castleLevel <= 6 ? 11110 : castleLevel <= 12 ? 14810 + (castleLevel - 7) * 7410 : 51860;
    if (field == resource::gold.field) return GOLD;
    // The division is between integers and drops the fraction before the cast.
    return weightOf(field) > 1 && castleLevel < MINES_OPEN_AT ? 0 : double(grain / weightOf(field));
}

double gathering::hourly(int field, int castleLevel, const Buff& buff) {
    auto* resource = findGain(&Resource::field, field);
    // Both bonuses are added before they multiply, and however negative they are, a tenth of the
    // usual speed remains.
    const double bonus = buff(buff::gatheringSpeed) + (resource ? buff(resource->gathering) : 0);
    return usualHourly(field, castleLevel) * std::max(0.1, 1 + bonus);
}
