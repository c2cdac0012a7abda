#include "model/battle.h"

// Two kinds at a time share a bonus. Each has further ones of its own.
std::vector<int> battle::buffs(int kind, Figure figure) {
    using namespace buff;
    constexpr int SHARED[] = {infantryAttack, infantryAttack, cavalryAttack, cavalryAttack, siegeAttack, siegeAttack,
        archerAttack, archerAttack};
    const int at = kind - 1, family = SHARED[at] - infantryAttack;
    switch (figure) {
        case Figure::attack: return {infantryAttack + family, 8357 + at, garrisonAttack, troopAttack, 8304 + at};
        case Figure::defence: return {8357 + at, infantryDefence + family, garrisonDefence, troopDefence, 8312 + at};
        case Figure::health: return {infantryHealth + family, 8320 + at};
        case Figure::reduction: return {8050 + family};
    }
    return {};
}
