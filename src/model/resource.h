// What the resource buildings bring an hour; a kind is its building::Code.
#pragma once
#include "model/building.h"

class ResourceProxy : public Owner {
public:
    int64_t getIncome(int kind) const;  // without any bonus
    static int getOneBuildingBasicIncome(const Building& of);
    double getIncomeBuff(int kind) const;              // 0.25: a quarter more
    int64_t getBuildingTotalBonus(int kind) const;     // with the buff and boosts
    int64_t getBuildingIncomeSpeedUp(int kind) const;  // what boosts add
    // The parts of the buff that research, also that of the alliance, and talents bring.
    double getScienceIncomeBuff(int kind) const;
    double getLordSkillIncomeBuff(int kind) const;

private:
    int64_t withBuff(int kind, int64_t income) const;
};

namespace proxy {
inline ResourceProxy& resourceProxy = stateObject<ResourceProxy>();
}
