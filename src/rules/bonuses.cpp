/*
 * Turns a level into the bonus it brings, from the tables of studies, talents and alliance
 * technologies. Studies and technologies list a value for each level, which is picked and then
 * converted from percent to a share. Talents are computed from a base and a step instead.
 */
#include "rules/bonuses.h"

#include "tables/city.h"
#include "tables/lord.h"
#include "tables/realm.h"
#include "tables/war.h"

// Tables write them as texts have them.
static BuffValue inForce(BuffValue told) {
    // Type 1 marks percentages: 4 becomes 0.04. Other values stay whole, and code 0 is not looked
    // up at all.
    if (told.buff && config::tempBuffList[told.buff].type == 1) told.value /= 100;
    return told;
}

// Level 1 is the first entry, and levels past the end get the last: level 7 of 5 entries reads
// index 4. The test for levels below 1 must come before the cast to size_t, which would make a
// negative one huge.
template <class Levels>
static BuffValue ofLevel(const Levels& levels, int level) {
    return level < 1 || levels.empty() ? BuffValue{} : levels[std::min(size_t(level), levels.size()) - 1];
}

BuffValue bonuses::ofStudy(int code, int level) { return inForce(ofLevel(config::tempCollegeBuff[code].buff, level)); }

BuffValue bonuses::ofTalent(int code, int level) {
    auto& talent = config::tempLordScience[code];
    if (level < 1) return {};
    // With base 500, step 100 and bufftype 1, level 3 gives 700 / 10000 = 0.07; with another
    // bufftype it gives 7.
    return {talent.buff, double(talent.base + (level - 1) * talent.add) / (talent.bufftype == 1 ? 10000 : 100)};
}

BuffValue bonuses::toldOfTechnology(int code, int level) {
    auto& levels = config::tempAllianceScience[code].buff;
    // At level 0 the code of the first entry is still returned, with value 0, so that callers
    // learn which bonus it would be. An entry without a code gives one less than its first value:
    // 3 becomes 2.
    if (level > 0) return ofLevel(levels, level);
    const BuffValue first = ofLevel(levels, 1);
    return {first.buff, first.buff ? 0 : first.value - 1};  // places for armies: the first ones are always there
}

BuffValue bonuses::ofTechnology(int code, int level) { return inForce(toldOfTechnology(code, level)); }
