// Rules of alliances that the client and the local server share.
#pragma once
#include <algorithm>
#include <cctype>
#include <cstdint>
#include <string_view>

namespace unions {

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

}  // namespace unions
