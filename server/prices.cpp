/*
 * Turns waiting time and missing resources into gold, from config tables or a fixed rate.
 */
#include "server/prices.h"

#include "tables/city.h"

namespace server {

int64_t GoldProxy::calculateGold(int64_t seconds) {
    if (seconds <= 0) return 0;
    GoldToTimeRow from;
    int rate = 1;
    for (auto& row : config::tempGoldToTime) {
        // The base is the last row reached, the rate that of the row after it, so rows must ascend
        // by timeLeft.
        rate = row.goldToTime;
        if (row.timeLeft > seconds) break;
        from = row;
    }
    return std::max<int64_t>(1, from.goldNeed + (seconds - from.timeLeft) / std::max(1, rate));
}

int64_t GoldProxy::calculateGoldForFire(int64_t seconds) {
    return std::clamp<int64_t>(seconds / 36, 0, 50);
}

int64_t GoldProxy::calculateGoldFromResource(const Missing& resources) {
    int64_t gold = 0;
    for (auto& [code, amount] : resources) {
        int bought = std::max(1, config::tempResource[code].num);
        // Rounds up: 101 at 100 a piece costs 2.
        gold += (amount + bought - 1) / bought;
    }
    return gold;
}

}  // namespace server
