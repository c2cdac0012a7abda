// Which bonuses count in a battle, for each kind of soldier. The local server fights by them, reports compare them.
#pragma once
#include "model/buff.h"

#include <vector>

namespace battle {
constexpr int KINDS = 8;  // as ArmsRow::armytype counts them, from 1

enum class Figure { attack, defence, health, reduction };
inline constexpr Figure FIGURES[] = {Figure::attack, Figure::defence, Figure::health, Figure::reduction};

// Codes of the buff table; the last one names the line in a report.
std::vector<int> buffs(int kind, Figure figure);

// Those of a garrison: they count for who is attacked in his city.
constexpr bool isOfGarrison(int code) { return code == buff::garrisonAttack || code == buff::garrisonDefence; }
}  // namespace battle
