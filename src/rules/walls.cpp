#include "rules/walls.h"

#include "tables/city.h"

static int figure(int level, int cell) { return config::tempBuilding[building::wall].figure(level, cell); }

int walls::defence(int level, const Buff& buff) { return figure(level, 3) + int(buff(buff::wallDefence)); }

int walls::traps(int level, const Buff& buff) {
    const int usual = figure(level, 2);
    return usual ? usual + int(buff(buff::trapCapacity)) : 0;
}
