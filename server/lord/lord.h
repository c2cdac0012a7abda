// The goblins of the lord's city.
#pragma once
#include "server/player.h"

namespace server {

struct Goblins {
    std::map<int, int> points = {{1, 1}, {3, 1}, {5, 2}};  // where they are, and of which kind; 0 when caught
    int64_t lastRefreshTime = now();
    int wave = 0, waveTimes = 0;  // waveTimes: how many have come today; wave: tens of them
    int64_t day = today();
    FIELDS(points, lastRefreshTime, wave, waveTimes, day)
};
Goblins& goblinsOf(Player& player);

}  // namespace server
