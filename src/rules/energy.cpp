/*
 * Computes how long a point of energy takes and how many have grown since the last known state.
 */
#include "rules/energy.h"

#include "tables/bonuses.h"

#include <algorithm>
#include <cmath>

// A bonus of 0.2 gives 360 / 1.2 = 300 seconds.
int energy::interval(const Buff& buff) { return int(std::ceil(360 / (1 + buff(buff::energyRecovery)))); }

Energy energy::grown(Energy known, int64_t now, int64_t interval) {
    // Points above FULL are kept, but none grow. The start moves to now, so time spent full does
    // not count later.
    if (known.points >= FULL) return {known.points, now};
    if (now - known.since <= interval) return known;
    const int64_t gained = (now - known.since) / interval;
    if (known.points + gained >= FULL) return {FULL, now};
    // The start moves on by whole intervals only, so the rest is not lost: after 700 seconds at
    // 300 a point, 2 are gained and 100 seconds stay.
    return {int(known.points + gained), known.since + gained * interval};
}
