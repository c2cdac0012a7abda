// The wishing well.
#pragma once
#include "model/state.h"

class WishProxy : public Owner {
public:
    void setData(const Value& wishTimes);
    int getFreeWishes() const;
    void setRemainTimes(const Value& count) { remainTimes = std::max(0, int(count.num())); }
    int getRemainTimes() const { return remainTimes; }
    int getWishingWellLevel() const;

    // By resource, "food", "wood", "iron", "silver" or "steel".
    int64_t getResWish(std::string_view resource) const;  // added to what the table gives
    int getWishGold(std::string_view resource) const;     // price of the next paid wish

private:
    Value wishTimes;
    int remainTimes = 0;  // of all wishes
};

namespace proxy {
inline WishProxy& wishProxy = stateObject<WishProxy>();
}
