// The lord's first gift: a step of the tutorial leads him through his bag to its use.
#pragma once
#include "model/goods.h"
#include "model/guide.h"

namespace Guide {
inline constexpr int GIFT = 200590;
inline bool leadsToGift() {
    return proxy::guideProxy.getStep() == USE_GOODS && proxy::goodsProxy.getGoodsNum(GIFT) > 0;
}
}  // namespace Guide
