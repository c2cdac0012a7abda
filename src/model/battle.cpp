#include "model/battle.h"

// Two kinds at a time share a bonus: infantry, cavalry, engines, archers. Each has further ones of its own.
std::vector<int> battle::buffs(int kind, Figure figure) {
    constexpr int SHARED[] = {8030, 8030, 8031, 8031, 8033, 8033, 8032, 8032};
    const int at = kind - 1, shared = SHARED[at];
    switch (figure) {
        case Figure::attack: return {shared, 8357 + at, 8019, 8118, 8304 + at};
        case Figure::defence: return {8357 + at, shared + 7, 8020, 8119, 8312 + at};
        case Figure::health: return {shared + 12, 8320 + at};
        case Figure::reduction: return {shared + 20};
    }
    return {};
}
