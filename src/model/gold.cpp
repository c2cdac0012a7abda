/*
 * Turns waiting time, missing resources and missing items into gold, each with its own rounding,
 * and adds them up.
 */
#include "model/gold.h"

#include "model/user.h"
#include "tables/city.h"
#include "tables/goods.h"

int64_t GoldProxy::calculateGold(int64_t seconds) {
    if (seconds <= 0) return 0;
    // Up to a row's time its rate holds, counted from the row before; behind the last row its own goes on.
    GoldToTimeRow from;
    int rate = 1;
    // The rows must ascend by timeLeft, since the loop stops at the first one beyond the wait.
    for (auto& row : config::tempGoldToTime) {
        rate = row.goldToTime;
        if (row.timeLeft > seconds) break;
        from = row;
    }
    // 200 seconds, with a passed row of 60 seconds for 1 gold and a rate of 60, give 1 + 140 / 60
    // = 3.
    int64_t gold = from.goldNeed + (seconds - from.timeLeft) / std::max(1, rate);
    auto& user = proxy::userProxy;
    if (user.channelSid == 1002) gold = std::llround(double(gold) * user.channelGoodsMultiple);
    return std::max<int64_t>(1, gold);
}

// Only full spans of 36 seconds count: 35 seconds cost nothing, and from 1800 on the price stays
// at 50.
int64_t GoldProxy::calculateGoldForFire(int64_t seconds) { return std::clamp<int64_t>(seconds / 36, 0, 50); }

int64_t GoldProxy::calculateGoldFromResource(const Missing& resources) {
    int64_t gold = 0;
    for (auto& [code, amount] : resources) {
        int bought = std::max(1, config::tempResource[code].num);
        // Rounds up for each resource: 1001 missing, at 1000 for one gold, cost 2.
        gold += (amount + bought - 1) / bought;
    }
    return gold;
}

int64_t GoldProxy::calculateGoldFromItem(const Missing& items) {
    int64_t gold = 0;
    for (auto& [code, count] : items) gold += count * config::tempGoods[code].price;
    return gold;
}

int64_t GoldProxy::calculateTotalGold(int64_t seconds, const Missing& resources, const Missing& items) {
    return calculateGoldFromItem(items) + calculateGoldFromResource(resources) + calculateGold(seconds);
}
