#include "model/goods.h"

static const ReplyKey key("tools", [](const Value& tools) { proxy::goodsProxy.updateGoods(tools); });

void GoodsProxy::updateGoods(const Value& tools) {
    if (!tools) return;
    counts.clear();
    for (FlatList list(tools); list.has(3);) {
        list.skip(1);
        int code = int(list.num());
        counts[code] = list.num();
    }
}

int64_t GoodsProxy::getGoodsNum(int code) const {
    auto held = counts.find(code);
    return held == counts.end() ? 0 : held->second;
}
