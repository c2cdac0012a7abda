// The lord's energy, which hunts take and time gives back.
#pragma once
#include "rules/buff.h"

#include <cstdint>

struct Energy {
    int points = 0;
    int64_t since = 0;  // when the next one began to grow
};

namespace energy {
constexpr int FULL = 100, MOST = 500;  // by itself, with items

int interval(const Buff& buff);                             // seconds a point
Energy grown(Energy known, int64_t now, int64_t interval);  // all in one unit of time
}  // namespace energy
