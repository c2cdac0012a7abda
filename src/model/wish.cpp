/*
 * Answers questions about the wishing well from the last wishTimes record, the building's level
 * and the wish table.
 */
#include "model/wish.h"

#include "model/building.h"
#include "model/stateobject.h"
#include "tables/city.h"
#include "tables/resources.h"

template WishProxy& stateObject<WishProxy>();

static const ReplyKey key("wishTimes", [](const Value& wishTimes) { proxy::wishProxy.setData(wishTimes); });

void WishProxy::setData(const Value& record) { wishTimes = record; }

int WishProxy::getWishingWellLevel() const { return proxy::buildingProxy.getLevel(building::wishingWell); }

int WishProxy::getFreeWishes() const {
    // Without a well there is no level to look up, so a fixed number is given.
    if (!proxy::buildingProxy.getBuildingByCode(building::wishingWell)) return 3;
    int64_t left = config::tempWish[getWishingWellLevel()].free;
    for (auto* each : WishRow::KINDS) left -= wishTimes[each->key].num();
    // The floor of 0 comes before the extra wishes are added, so overuse can't eat them: 5 free, 6
    // used and 1 extra leave 1.
    return int(std::max<int64_t>(0, left) + wishTimes["extraFreeWish"].num());
}

int64_t WishProxy::getResWish(std::string_view resource) const {
    return wishTimes[fmt::format("{}Wish", resource)].num();
}

int WishProxy::getWishGold(std::string_view resource) const {
    return int(wishTimes[fmt::format("{}WishGold", resource)].num());
}
