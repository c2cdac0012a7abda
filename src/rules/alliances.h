// Rules of alliances.
#pragma once
#include "rules/buff.h"
#include "tables/bonuses.h"

#include <algorithm>
#include <cctype>
#include <cstdint>
#include <string_view>

namespace alliances {
inline int members(const Buff& buff) { return 50 + int(buff(buff::allianceMembers)); }

constexpr int WAR_BANNER = 253000;  // the technology that makes places for armies in a rally

constexpr int FLAGS = 15;
// In gold. The first change of a short name is free.
constexpr int64_t FOUND = 200, RENAME = 500, ABBREVIATE = 200, FLY_FLAG = 1000, ANNOUNCE = 200, REPLACE_LEADER = 1000;

constexpr int64_t CHEST_POINTS[] = {0, 200, 600, 1300, 2200, 3600};  // that earn the chests of a day

inline bool isName(std::string_view name) {
    return name.size() >= 3 && name.size() <= 20 &&
           std::ranges::all_of(name, [](unsigned char c) { return c < 128 && (std::isalnum(c) || std::isspace(c)); });
}
inline bool isShortName(std::string_view name) {
    return name.size() == 3 && std::ranges::all_of(name, [](unsigned char c) { return c < 128 && std::isalnum(c); });
}

// Treasures that members dig for
inline int64_t refreshPrice(int64_t refreshes) {  // the next one, after so many
    constexpr int64_t PRICES[] = {0, 0, 10, 20, 30, 50, 100, 200};
    return PRICES[std::clamp<int64_t>(refreshes, 0, 7)];
}
inline int64_t digPrice(int64_t paidBefore) {  // at first there are free ones
    return paidBefore > 3 ? 100 : 25 * paidBefore;
}
}  // namespace alliances
