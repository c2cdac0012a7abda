/*
 * Adds up the beds of all hospitals and derives the cost and time of healing from what training
 * the same soldiers takes. Costs are collected per resource over the whole army before they are
 * reduced and rounded.
 */
#include "rules/healing.h"

#include "tables/bonuses.h"
#include "tables/buildings.h"
#include "tables/resources.h"

int healing::usualBeds(const std::vector<int>& hospitals) {
    int beds = 0;
    for (int level : hospitals) beds += config::tempBuilding[building::hospital].figure(level, 2);
    return beds;
}

// Only hospitalShare multiplies; the other bonuses are whole beds added afterwards. 1000 beds with
// a share of 0.1 and 50 more make 1150.
int64_t healing::beds(const std::vector<int>& hospitals, const Buff& buff) {
    return int64_t(std::floor(usualBeds(hospitals) * (1 + buff(buff::hospitalShare)) + buff(buff::woundedPlaces) +
                              buff(buff::hospitalBeds) + buff(buff::heroBeds) + 1e-6));
}

// Half of what their training has cost, and a tenth of its time.
Costs healing::costs(const ArmsCounts& wounded, const Buff& buff) {
    Costs costs;
    for (auto& [code, count] : wounded)
        for (auto& each : COSTS) costs.*each.amount += config::tempArms[code].*each.amount * count;
    // A bonus of 0.2 leaves 0.8 / 2 = 0.4, so 1000 wood becomes 400. Past 1 healing is free, never
    // negative.
    const double share = std::max(0.0, 1 - buff(buff::healingCost)) / 2;
    // Rounds up, once for each resource; the small subtraction keeps an exact result from rising
    // by one through a floating point error.
    for (auto& each : COSTS) costs.*each.amount = int64_t(std::ceil(double(costs.*each.amount) * share - 1e-6));
    return costs;
}

int64_t healing::seconds(const ArmsCounts& wounded, const Buff& buff) {
    int64_t training = 0;
    for (auto& [code, count] : wounded) training += config::tempArms[code].trainingTime * count;
    // 3000 seconds of training with bonuses of 0.5 together take 300 / 1.5 = 200. The division by
    // 1 plus the bonuses relies on their sum staying above -1.
    return int64_t(std::ceil(double(training) / 10 / (1 + buff(buff::healingSpeed) + buff(buff::heroHealing))));
}
