/*
 * Wall figures by level, from the building table and the buffs.
 */
#include "rules/walls.h"

#include "tables/bonuses.h"
#include "tables/buildings.h"
#include "tables/city.h"

static int figure(int level, int cell) { return config::tempBuilding[building::wall].figure(level, cell); }

int walls::defence(int level, const Buff& buff) { return figure(level, 3) + int(buff(buff::wallDefence)); }

int walls::standing(int defence, int64_t burnt) {
    // 40 seconds burn away 40 / 18 = 2 points, and a negative time counts as no fire.
    return int(std::max<int64_t>(0, defence - std::max<int64_t>(0, burnt) / BURNS_A_POINT));
}

int walls::traps(int level, const Buff& buff) {
    const int usual = figure(level, 2);
    // A level without traps in the table gets none from the buff either.
    return usual ? usual + int(buff(buff::trapCapacity)) : 0;
}
