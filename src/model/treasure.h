// What the alliance's treasures cost, for the client and the local server.
#pragma once
#include <algorithm>
#include <cstdint>

namespace treasure {

inline int64_t refreshPrice(int64_t refreshes) {  // the next one, after so many
    constexpr int64_t PRICES[] = {0, 0, 10, 20, 30, 50, 100, 200};
    return PRICES[std::clamp<int64_t>(refreshes, 0, 7)];
}
inline int64_t digPrice(int64_t paidBefore) {
    return paidBefore > 3 ? 100 : 25 * paidBefore;
}  // 0: there are free ones

}  // namespace treasure
