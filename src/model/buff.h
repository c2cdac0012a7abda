// The player's bonuses, as the server sums them up.
#pragma once
#include "model/state.h"

class BuffProxy : public Owner {
public:
    void setData(const Value& totalBuff);
    double getBuff(int code) const;  // 0.2 for 20 percent; of some buffs a whole number

private:
    std::unordered_map<int, double> totals;
};

namespace proxy {
inline BuffProxy& buffProxy = stateObject<BuffProxy>();
}
