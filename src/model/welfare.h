// Free rewards: one on a timer, and those of the welfare centre.
#pragma once
#include "model/state.h"

class TimeRewardProxy : public Owner {
public:
    void setData(const Value& timeReward);
    int getItemCode() const { return data.code; }
    int64_t getItemCount() const { return data.num; }
    int64_t getNextTime() const { return data.nextTime; }
    bool canReceive() const;

private:
    struct Data {
        int code = 0;
        int64_t num = 0;
        JobTime nextTime;
        FIELDS(code, num, nextTime)
    } data;
};

class WelfareProxy : public Owner {
public:
    void load(std::function<void()> then);     // asks for all of them, then goes on with what has come
    void deliver(std::string_view productId);  // a purchase has arrived: the growth fund is sold once

    // What the server tells of each.
    Value growthFund;  // CS_GIFT_GROWTH_FUNK_INFO
    Value eightDay;    // CS_EIGHT_DAY_LOGIN
    Value kingHonor;   // CS_CASTLE_UPGRADE_REWARD_INFO

    struct Entry {
        int index = 0;  // a day or a level
        Value value;    // its `receive` is 0 once it has been claimed
    };
    std::vector<Entry> getGrowthFundList() const { return list(growthFund["growthFund"]["growthList"]); }
    std::vector<Entry> getEightDayList() const { return list(eightDay["eightDayLogin"]); }
    std::vector<Entry> getKingHonorList() const { return list(kingHonor["kingSevenDayReward"]); }

    bool isBuyGrowthFund() const;          // it can still be bought
    Value getGrowthFundProductId() const;  // its product
    bool isShowEightLogin() const;         // there is something to claim
    int getEightDayNum() const { return int(eightDay["days"].num()); }

private:
    static std::vector<Entry> list(const Value& rewards);  // claimed ones last
};

namespace proxy {
inline TimeRewardProxy& timeRewardProxy = stateObject<TimeRewardProxy>();
inline WelfareProxy& welfareProxy = stateObject<WelfareProxy>();
}  // namespace proxy
