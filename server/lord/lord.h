// The goblins of the lord's city.
#pragma once
#include "server/player.h"

namespace server {

struct Goblins {
    std::map<int, int> points = {{1, 1}, {3, 1}, {5, 2}};  // where they are, and of which kind; 0 when caught
    int64_t lastRefreshTime = now();
    int wave = 1, waveTimes = 3;
    FIELDS(points, lastRefreshTime, wave, waveTimes)
};
inline const Part<Goblins> goblinsOf("goblin");

}  // namespace server
