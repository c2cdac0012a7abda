/*
 * Computes what a field produces in an hour, what it can hold, and what is ready to collect. The
 * last builds on the other two: it turns the room into a time until the field is full, and counts
 * boosted time twice.
 */
#include "rules/harvest.h"

#include "tables/bonuses.h"
#include "tables/city.h"
#include "tables/resources.h"

// A building that yields no resource has a bonus of 0.
double harvest::bonus(int kind, const Buff& buff) {
    auto* resource = findGain(&Resource::building, kind);
    return resource ? buff(resource->bonus) + buff(buff::resourceOutput) + buff(buff::fieldOutput) : 0;
}

// Output and room are scaled by the same factor, so a bonus does not change how long a field takes
// to fill.
static double withBonus(int kind, int level, int cell, const Buff& buff) {
    return config::tempBuilding[kind].figure(level, cell) * std::max(0.0, 1 + harvest::bonus(kind, buff));
}

double harvest::hourly(int kind, int level, const Buff& buff) { return withBonus(kind, level, 2, buff); }
double harvest::room(int kind, int level, const Buff& buff) { return withBonus(kind, level, 3, buff); }

double harvest::ready(const Field& field, int64_t now, const Buff& buff) {
    const double hourly = harvest::hourly(field.code, field.level, buff);
    // This also protects the division by hourly below.
    if (hourly <= 0 || field.since <= 0) return 0;
    // A boost counts by the time that it ran, as long as the field was at work.
    const double full = room(field.code, field.level, buff) / hourly * 3600,
                 worked = std::clamp(double(now - field.since), 0.0, full),
                 boosted = std::min(double(field.boostEnd - field.since), worked) -
                           std::clamp(double(field.boostBegin - field.since), 0.0, worked);
    // At 100 an hour, collected 2 hours ago and boosted for the last of them, it is (7200 + 3600)
    // / 3600 * 100 = 300. A boost that ended before the collection comes out negative and is cut
    // to 0.
    return (worked + std::max(0.0, boosted)) / 3600 * hourly;
}
