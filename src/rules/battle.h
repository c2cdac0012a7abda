// Which bonuses count in a battle, for each kind of soldier: fights go by them, reports compare them.
#pragma once
#include "rules/buff.h"
#include "tables/bonuses.h"

#include <vector>

namespace battle {
constexpr int KINDS = 8;  // as ArmsRow::armytype counts them, from 1

enum class Figure { attack, defence, health, reduction };
inline constexpr Figure FIGURES[] = {Figure::attack, Figure::defence, Figure::health, Figure::reduction};

// Codes of the buff table; the last one names the line in a report.
std::vector<int> buffs(int kind, Figure figure);

// Those of a garrison: they count for who is attacked in his city.
constexpr bool isOfGarrison(int code) { return code == buff::garrisonAttack || code == buff::garrisonDefence; }

struct Occasion {
    bool isAtHome = false, isHunt = false;  // behind his walls; against monsters
};
double strength(int kind, Occasion where, const Buff& buff);  // 1.2: a fifth stronger
int64_t saved(int64_t dead, const Buff& buff);                // those who get up again
}  // namespace battle
