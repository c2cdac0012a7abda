/*
 * Holds the bonus totals that the server sends and asks for new ones when a timed bonus has run
 * out. Each change of the server time looks for a VIP time, city boost or active skill that ended
 * since the last look. If there is one, a request goes out, and its reply comes back through the
 * totalBuff key into setData.
 */
#include "model/buff.h"

#include "link/request.h"
#include "model/lordskill.h"
#include "model/notices.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/upgrade.h"
#include "tables/war.h"

template BuffProxy& stateObject<BuffProxy>();

using proxy::userProxy;

static const ReplyKey keys[] = {
    {"totalBuff",
        [](const Value& totalBuff) {
            proxy::buffProxy.setData(totalBuff);
            userProxy.refreshEnergy();  // one of them quickens it
        }},
    {"usingGoods", [](const Value& ends) { fill(userProxy.cityBuff, ends); }},
};
static const PushCommand push(Push::bonuses, applyReply);

// Whether something ended after one time and before another.
static bool anyEnded(int64_t after, int64_t before) {
    // The start counts and the end does not, so successive looks neither miss an end nor see it
    // twice: between 100 and 105 an end at 100 counts, one at 105 waits for the next look.
    auto ended = [&](int64_t end) { return end >= after && end < before; };
    if (ended(userProxy.getVipEndTime())) return true;
    for (auto& [code, end] : userProxy.cityBuff)
        if (ended(end)) return true;
    for (auto& [code, skill] : proxy::lordSkillProxy.getActiveSkills())
        if (ended(skill.endTime)) return true;
    return false;
}

BuffProxy::BuffProxy() {
    listenAlways(this, notice::SERVER_TIME_CHANGED, [this](const Value&) {
        if (!Request::socketConnectedState) return;  // what ends meanwhile is asked for afterwards
        int64_t now = proxy::now();
        // While the connection is down checkedTime stays as it was, so the first look afterwards
        // covers the whole gap. The very first look only notes the time, as last is still 0.
        int64_t last = std::exchange(checkedTime, now);
        if (!last || !anyEnded(last, now)) return;
        constexpr double PAUSE = 30;
        // Puts the mark back after an error, so the next look finds the same end again and repeats
        // the request. The smaller time wins if another retry has already set it further back.
        auto again = [this, last] { checkedTime = std::min(checkedTime, last); };
        Request::send("User_Refresh_Buff", {},
            {.success = applyReply,
                .failure = [](const Value&) {},  // nobody has tapped for it
                .error = on(this, [this, again](int) { after(this, PAUSE, again); })});
    });
}

void BuffProxy::setData(const Value& totalBuff) {
    if (!totalBuff) return;
    fill(totals, totalBuff);
}

double BuffProxy::getBuff(int code) const {
    auto total = totals.find(code);
    return total == totals.end() ? 0 : total->second;
}

int BuffProxy::getBuildFreeTime() const { return int(upgrade::freeSeconds(buffOf)); }

BuffText BuffProxy::getBuffName(int code, double value) {
    auto& buff = config::tempBuffList[code];
    return {buff.name, buff.gain(value)};
}

std::vector<const CityBuffRow*> CityBuffProxy::getData() {
    std::vector<const CityBuffRow*> allowed;
    for (auto& row : config::tempCityBuff)
        if (row.lv <= userProxy.getLevel()) allowed.push_back(&row);
    return allowed;
}
