// What waiting, missing resources and missing items cost in gold. The server charges its own price.
#pragma once
#include <cstdint>
#include <map>

struct GoldProxy {
    using Missing = std::map<int, int64_t>;  // by code

    static int64_t calculateGold(int64_t seconds);
    static int64_t calculateGoldForFire(int64_t seconds);
    static int64_t calculateGoldFromResource(const Missing& resources);
    static int64_t calculateGoldFromItem(const Missing& items);
    static int64_t calculateTotalGold(int64_t seconds, const Missing& resources = {}, const Missing& items = {});
};
