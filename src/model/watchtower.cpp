/*
 * Keeps the marches heading for the player and picks the one to warn of. A full report fills the
 * list, and two pushes then add or withdraw single marches. Arrival removes nothing: the getters
 * compare with the clock when asked. The pointers they return lead into the list, so use them
 * before it next changes.
 */
#include "model/watchtower.h"

#include "model/stateobject.h"
#include "model/system.h"
#include "model/user.h"

template WatchtowerProxy& stateObject<WatchtowerProxy>();

using proxy::watchtowerProxy;

static const PushCommand pushes[] = {
    {Push::raid, [](const Value& record) { watchtowerProxy.addAction(record); }},
    {Push::raidOver, [](const Value& record) { watchtowerProxy.removeAction(record); }},
};

static bool isUnderway(const IncomingMarch& march) { return march.arriveTime > proxy::now(); }
static bool isForeign(const IncomingMarch& march) { return march.guildId != proxy::userProxy.guildId; }

void WatchtowerProxy::setData(const Value& militaryInformation) { fill(actions, militaryInformation); }

void WatchtowerProxy::addAction(const Value& record) {
    ignored = false;
    auto march = read<IncomingMarch>(record);
    // A march already listed is replaced, not listed twice. For joinRally the same uid and type
    // are enough, even under another actionId; other types need the same uid and actionId.
    auto isTold = [&](auto& each) {  // the login may have told of it, too
        if (each.uid != march.uid) return false;
        return march.type == March::joinRally ? each.type == march.type : each.actionId == march.actionId;
    };
    if (auto told = std::ranges::find_if(actions, isTold); told != actions.end()) *told = std::move(march);
    else actions.push_back(std::move(march));
}

void WatchtowerProxy::removeAction(const Value& record) {
    auto gone = read<IncomingMarch>(record);
    auto same = [&](auto& each) { return each.uid == gone.uid && each.actionId == gone.actionId; };
    auto found = std::find_if(actions.begin(), actions.end(), same);
    if (found == actions.end()) return;
    actions.erase(found);
}

std::vector<const IncomingMarch*> WatchtowerProxy::getData() const {
    std::vector<const IncomingMarch*> underway;
    for (auto& each : actions)
        if (isUnderway(each)) underway.push_back(&each);
    return underway;
}

const IncomingMarch* WatchtowerProxy::getEffectiveAction() const {
    const IncomingMarch* last = nullptr;
    for (auto& each : actions) {
        // A foreign march is returned at once, even past its arriveTime. Friendly ones count only
        // while underway: with arrivals at 100 and 160 and the clock at 120, the one at 160 is
        // returned.
        if (isForeign(each)) return &each;  // until the server takes it back
        if (!isUnderway(each)) continue;
        if (!last || each.arriveTime > last->arriveTime) last = &each;
    }
    return last;
}
