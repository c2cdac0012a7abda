// The items that the player holds.
#pragma once
#include "model/state.h"

class GoodsProxy : public Owner {
public:
    void updateGoods(const Value& tools);  // all of them: a flat list of id, code and count
    int64_t getGoodsNum(int code) const;

private:
    std::unordered_map<int, int64_t> counts;
};

namespace proxy {
inline GoodsProxy& goodsProxy = stateObject<GoodsProxy>();
}
