/*
 * Reads the protected amount of each resource and a market's load and tax from the building table,
 * then applies the lord's buffs.
 */
#include "rules/stores.h"

#include "tables/bonuses.h"
#include "tables/buildings.h"
#include "tables/resources.h"

Costs stores::safe(int storehouse, const Buff& buff) {
    auto& row = config::tempBuilding[building::storehouse];
    Costs safe;
    int cell = 2;
    for (auto& each : COSTS) {
        const double usual = row.figure(storehouse, cell++);
        // With 1000 usual, a share of 0.1 and 50 more goods, 1150 are safe; the tiny addend keeps
        // 1149.9999999 from being cut to 1149.
        safe.*each.amount = int64_t(usual + usual * buff(buff::protectedShare) + buff(buff::protectedGoods) + 1e-6);
    }
    return safe;
}

stores::Market stores::market(int level, const Buff& buff) {
    auto& levels = config::tempBuilding[building::market].currentInfo;
    if (level < 1 || level > int(levels.size())) return {};
    auto& usual = levels[size_t(level) - 1];
    return {usual[0].value + int64_t(buff(buff::marketLoad)), std::max(0, usual[1].value - int(buff(buff::marketTax)))};
}
