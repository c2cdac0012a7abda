/*
 * Keeps the wounded and the single treatment that all hospitals share. Login, replies and pushes
 * of help feed it through the setters, and data that is lacking leaves the former state. The beds
 * aren't stored but reckoned from the levels of the hospitals on each call.
 */
#include "model/hospital.h"

#include "model/buff.h"
#include "model/building.h"
#include "model/stateobject.h"
#include "rules/healing.h"

template HealProxy& stateObject<HealProxy>();

static const ReplyKey wounded("wounded", [](const Value& counts) { proxy::healProxy.setWounded(counts); });

void HealProxy::setData(const Value& reply) {
    // Cleared so that the end of the next treatment can be sent again.
    justHealed = false;
    setWounded(reply["wounded"]);
    if (Value healed = reply["treatArmy"]) fill(treatArmy, healed);
    if (Value begin = reply["treatBeginTime"]) fill(treatBeginTime, begin);
    setTreatEndTime(reply["treatEndTime"]);
}

void HealProxy::setWounded(const Value& counts) {
    if (!counts) return;
    ArmsCounts sorted;
    fill(sorted, counts);
    wounded.clear();
    for (auto& [code, count] : sorted)
        if (count > 0) wounded.push_back({code, count});
}

void HealProxy::addNewWounded(int armsCode, int64_t count) {
    if (count <= 0) return;
    auto same = std::find_if(wounded.begin(), wounded.end(), [&](auto& each) { return each.armsCode == armsCode; });
    if (same == wounded.end()) wounded.push_back({armsCode, count});
    else same->num += count;
}

void HealProxy::setTreatEndTime(const Value& milliseconds) {
    if (milliseconds) fill(treatEndTime, milliseconds);
}

int64_t HealProxy::getTotalWoundedNum() const {
    int64_t sum = 0;
    for (auto& each : wounded) sum += each.num;
    return sum;
}

static std::vector<int> hospitals() { return proxy::buildingProxy.levelsOf(building::hospital); }
int HealProxy::getMaxCapacity() const { return healing::usualBeds(hospitals()); }
int64_t HealProxy::getBeds() const { return healing::beds(hospitals(), buffOf); }

void HealProxy::setHospitals(int status) {
    // A hospital that is being raised keeps both its status and its canAskForHelp.
    for (auto* each : proxy::buildingProxy.getBuildingByCodeList(building::hospital))
        if (each->status != building::upgrading) each->status = status, each->canAskForHelp = true;
}
