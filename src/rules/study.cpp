/*
 * Takes cost, time and needed college of a research level from per-level lists, with buffs easing
 * the first two.
 */
#include "rules/study.h"

#include "tables/bonuses.h"

template <char Separator>
static int ofLevel(const List<int, Separator>& list, int level) {
    // Level 1 is the first item; a level outside the list gives 0, hence no cost and no time.
    return level >= 1 && level <= int(list.size()) ? list[size_t(level) - 1] : 0;
}

Costs study::costs(int code, int level, const Buff& buff) {
    auto& row = config::tempCollegeBuff[code];
    const double share = std::max(0.0, 1 - buff(buff::researchCost));
    auto cost = [&](auto& list) { return int64_t(std::ceil(ofLevel(list, level) * share - 1e-6)); };
    return {cost(row.food), cost(row.wood), cost(row.iron), cost(row.silver)};
}

int64_t study::seconds(int code, int level, const Buff& buff) {
    const double seconds =
        ofLevel(config::tempCollegeBuff[code].time, level) / (1 + buff(buff::researchSpeed) + buff(buff::heroResearch));
    // The hours come off after the speed: 7200 seconds at a speed of 1 and half an hour less leave
    // 1800.
    return int64_t(std::ceil(std::max(0.0, seconds - buff(buff::researchHours) * 3600)));
}

int study::collegeLevel(int code, int level) { return ofLevel(config::tempCollegeBuff[code].collegeLv, level); }
