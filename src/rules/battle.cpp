#include "rules/battle.h"

// Two kinds at a time share a bonus. Each has further ones of its own.
std::vector<int> battle::buffs(int kind, Figure figure) {
    using namespace buff;
    constexpr int SHARED[] = {infantryAttack, infantryAttack, cavalryAttack, cavalryAttack, siegeAttack, siegeAttack,
        archerAttack, archerAttack};
    const int at = kind - 1, family = SHARED[at] - infantryAttack;
    switch (figure) {
        case Figure::attack: return {infantryAttack + family, 8357 + at, garrisonAttack, troopAttack, 8304 + at};
        case Figure::defence: return {8357 + at, infantryDefence + family, garrisonDefence, troopDefence, 8312 + at};
        case Figure::health: return {infantryHealth + family, troopHealth, 8320 + at};
        case Figure::reduction: return {8050 + family};
    }
    return {};
}

// Each percent of a bonus makes a soldier a percent stronger. Traps, of kind 0, have none.
double battle::strength(int kind, Occasion where, const Buff& buff) {
    double sum = 1;
    if (!kind) return sum;
    for (auto figure : FIGURES)
        for (int code : buffs(kind, figure))
            if (where.isAtHome || !isOfGarrison(code)) sum += buff(code);
    if (where.isHunt) sum += buff(buff::attackOnMonsters) + buff(buff::defenceAgainstMonsters);
    return sum;
}

int64_t battle::saved(int64_t dead, const Buff& buff) {
    return std::min(int64_t(buff(buff::savedMost)), int64_t(double(dead) * buff(buff::savedTroops)));
}
