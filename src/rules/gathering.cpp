#include "rules/gathering.h"

int64_t gathering::weightOf(int field) {
    static const std::map<int, int64_t> WEIGHTS = {{iron, 6}, {silver, 24}, {gold, 1000}};
    auto weight = WEIGHTS.find(field);
    return weight == WEIGHTS.end() ? 1 : weight->second;
}

int64_t gathering::weightOf(const Costs& costs) {
    return costs.food + costs.wood + costs.iron * weightOf(iron) + costs.silver * weightOf(silver);
}

double gathering::loadOf(int armsCode, const Buff& buff) {
    return config::tempArms[armsCode].heavy * (1 + buff(buff::troopLoad));
}

int64_t gathering::loadOf(const ArmsCounts& army, const Buff& buff) {
    double load = 0;
    for (auto& [code, count] : army) load += double(count) * loadOf(code, buff);
    return int64_t(load + 1e-6);
}

double gathering::usualHourly(int field, int castleLevel) {
    constexpr int GOLD = 2;
    const int grain = castleLevel <= 6 ? 11110 : castleLevel <= 12 ? 14810 + (castleLevel - 7) * 7410 : 51860;
    if (field == gold) return GOLD;
    return weightOf(field) > 1 && castleLevel < MINES_OPEN_AT ? 0 : double(grain / weightOf(field));
}

double gathering::hourly(int field, int castleLevel, const Buff& buff) {
    static const std::map<int, int> OWN = {{food, buff::foodGathering}, {wood, buff::woodGathering},
        {iron, buff::ironGathering}, {silver, buff::silverGathering}, {gold, buff::goldGathering}};
    auto own = OWN.find(field);
    const double bonus = buff(buff::gatheringSpeed) + (own == OWN.end() ? 0 : buff(own->second));
    return usualHourly(field, castleLevel) * std::max(0.1, 1 + bonus);
}
