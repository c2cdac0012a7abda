/*
 * Holds the timed reward and the three reward lists of the welfare centre. The timed reward
 * arrives under a reply key, while load requests the lists and stores each reply as it came. The
 * getters work on those raw values when asked, so they give empty results until a reply is there.
 */
#include "model/welfare.h"

#include "link/request.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "model/user.h"

template TimeRewardProxy& stateObject<TimeRewardProxy>();
template WelfareProxy& stateObject<WelfareProxy>();

static const ReplyKey key("timeReward", [](const Value& reward) { proxy::timeRewardProxy.setData(reward); });

void TimeRewardProxy::setData(const Value& timeReward) { fill(data, timeReward); }

bool TimeRewardProxy::canReceive() const { return proxy::now() >= getNextTime(); }

void WelfareProxy::load(std::function<void()> then) {
    constexpr std::pair<const char*, Value WelfareProxy::*> PARTS[] = {
        {"CS_GIFT_GROWTH_FUNK_INFO", &WelfareProxy::growthFund}, {"CS_EIGHT_DAY_LOGIN", &WelfareProxy::eightDay},
        {"CS_CASTLE_UPGRADE_REWARD_INFO", &WelfareProxy::kingHonor}};
    // Shared by the three callbacks, which outlive this call; it falls from 3 to 0 as the requests
    // finish in whatever order.
    auto left = std::make_shared<size_t>(std::size(PARTS));
    for (auto& [message, part] : PARTS)
        Request::send(message, {},
            {.success = on(this, [this, part = part](const Value& reply) { this->*part = reply; }),
                .finished = [this, left, then] {
                    // Only the last request to finish goes on, so then runs once. A count that is
                    // absent from the reply keeps the value the user already has.
                    if (--*left > 0) return;
                    auto& user = proxy::userProxy;
                    user.growthFundCount = int(growthFund["growthFundCount"].num(user.growthFundCount));
                    user.kingHonorCount = int(kingHonor["kingSevenDayRewardCount"].num(user.kingHonorCount));
                    then();
                }});
}

void WelfareProxy::deliver(std::string_view productId) {
    if (productId == getGrowthFundProductId()["pelmora_product_id"].view())
        growthFund = growthFund.with("growthFund", growthFund["growthFund"].with("isBuy", 1));
}

std::vector<WelfareProxy::Entry> WelfareProxy::list(const Value& rewards) {
    std::vector<Entry> entries;
    for (auto [index, value] : rewards.members()) entries.push_back({int(toNumber(index)), value});
    // False sorts before true, so unclaimed entries lead, each group by number: if day 1 is
    // claimed and 2 and 3 aren't, the order is 2, 3, 1.
    auto place = [](const Entry& entry) { return std::pair(entry.value["receive"].num() == 0, entry.index); };
    std::sort(entries.begin(), entries.end(), [&](auto& a, auto& b) { return place(a) < place(b); });
    return entries;
}

bool WelfareProxy::isBuyGrowthFund() const {
    Value fund = growthFund["growthFund"];
    return fund && fund["isBuy"].num() != 1;
}

Value WelfareProxy::getGrowthFundProductId() const {
    Value product = growthFund["fundInfo"];
    if (const Value id = product["Pelmora_product_id"]) product = product.with("pelmora_product_id", id);  // either way
    return product ? product.with("cny", 648) : product;
}

bool WelfareProxy::isShowEightLogin() const {
    auto days = getEightDayList();
    // Claimed entries come last, so the front one answers for the whole list.
    return !days.empty() && days.front().value["receive"].num() != 0;
}
