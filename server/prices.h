// What waiting, missing resources and missing items cost in gold.
#pragma once
#include <cstdint>
#include <map>

namespace server {

struct GoldProxy {
    using Missing = std::map<int, int64_t>;  // by code
    static int64_t calculateGold(int64_t seconds);
    static int64_t calculateGoldForFire(int64_t seconds);
    static int64_t calculateGoldFromResource(const Missing& resources);
};

}  // namespace server
