// The player's bonuses, as the server sums them up.
#pragma once
#include "model/state.h"
#include "rules/buff.h"

struct BuffText {
    int name = 0;       // text id
    std::string value;  // "+12.50%"
};

class BuffProxy : public Owner {
public:
    BuffProxy();  // asks for new totals whenever VIP, a boost or an active skill ends

    void setData(const Value& totalBuff);
    double getBuff(int code) const;  // 0.2 for 20 percent; of some buffs a whole number
    int getBuildFreeTime() const;    // the last seconds of a building time, which are free

    static BuffText getBuffName(int code, double value);

private:
    std::unordered_map<int, double> totals;
    int64_t checkedTime = 0;
};

struct CityBuffProxy {
    static std::vector<const struct CityBuffRow*> getData();  // the boosts that the castle level allows
};

namespace proxy {
inline BuffProxy& buffProxy = stateObject<BuffProxy>();
}
inline double buffOf(int code) { return proxy::buffProxy.getBuff(code); }  // as the rules ask for it
