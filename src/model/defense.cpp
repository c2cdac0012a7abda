/*
 * Works out the wall's defence from a stored value and the time that a fire has been eating at it.
 * Replies and pushes write the value and the fire's times; getDefenseValue() takes off the burnt
 * points when asked and stores nothing. A value and the times beside it therefore have to fit
 * together, or a fire counts twice.
 */
#include "model/defense.h"

#include "model/buff.h"
#include "model/building.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "rules/walls.h"

template DefenseProxy& stateObject<DefenseProxy>();

using proxy::defenseProxy;

static const ReplyKey keys[] = {
    {"defenseValue", [](const Value& value) { defenseProxy.updateDefense(value); }},
    {"burningBeginTime", [](const Value& time) { defenseProxy.updateBurningBeginTime(time); }},
    {"burningEndTime", [](const Value& time) { defenseProxy.updateBurningEndTime(time); }},
    {"burnSpeedTime", [](const Value& time) { defenseProxy.updateBurnSpeedTime(time); }},
    {"addDefenseValueEndTime", [](const Value& time) { defenseProxy.updateAddDefenseValueEndTime(time); }},
};

static const PushCommand push(Push::fire, applyFire);

using proxy::now;

void DefenseProxy::setData(const Value& player) {
    wallsDefense = int(player["defenseValue"].num());
    fill(burningBeginTime, player["burningBeginTime"]);
    fill(burningEndTime, player["burningEndTime"]);
    fill(addDefenseValueEndTime, player["addDefenseValueEndTime"]);
    // The default of 54000 milliseconds is the 54 seconds a point that the member starts with.
    fill(burnSpeedTime, player["burnSpeedTime"].num(54000));
}

void applyFire(const Value& reply) {
    applyReply(reply);
    // Suppose the begin is read first, the value then clears it because the old fire is over, and
    // the end comes last: the fire would seem to burn since 0. Setting both again restores the
    // begin.
    defenseProxy.updateBurningBeginTime(reply["burningBeginTime"]);  // the value may have come after them
    defenseProxy.updateBurningEndTime(reply["burningEndTime"]);
}

void DefenseProxy::updateDefense(const Value& value) {
    if (!value) return;
    // The upper limit follows the wall's level and the buffs, so those have to be up to date
    // before a value is applied.
    wallsDefense = int(std::clamp<double>(value.real(), 0, getMaxValue()));
    if (!isOnFire()) burningBeginTime = burningEndTime = 0;  // the new value knows of that fire
}

void DefenseProxy::restoreDefense() { updateDefense(getMaxValue()); }
// The cap applies to the stored value, not to what is left of it: with a maximum of 1000, 900
// stored and 100 burnt, raising by 200 stores 1000 and leaves 900 standing.
void DefenseProxy::raise(int points) { wallsDefense = std::min(wallsDefense + points, getMaxValue()); }

void DefenseProxy::updateBurningBeginTime(const Value& milliseconds) {
    if (milliseconds) fill(burningBeginTime, milliseconds);
}

void DefenseProxy::updateBurningEndTime(const Value& milliseconds) {
    if (!milliseconds) return;
    fill(burningEndTime, milliseconds);
}

void DefenseProxy::updateBurnSpeedTime(const Value& milliseconds) {
    if (milliseconds) fill(burnSpeedTime, milliseconds);
}

void DefenseProxy::updateAddDefenseValueEndTime(const Value& milliseconds) {
    if (milliseconds) fill(addDefenseValueEndTime, milliseconds);
}

int DefenseProxy::getDefenseValue() const {
    // For a fire from 1000 to 1600, 300 seconds count at 1300 and 600 at 2000. With both times at
    // 0 the difference is 0.
    return walls::standing(wallsDefense, std::min<int64_t>(now(), burningEndTime) - burningBeginTime);
}

int DefenseProxy::getMaxValue() const { return walls::defence(proxy::buildingProxy.getLevel(building::wall), buffOf); }

bool DefenseProxy::isOnFire() const { return burningEndTime > now(); }
bool DefenseProxy::isBroken() const { return getDefenseValue() < getMaxValue(); }
bool DefenseProxy::isIncreasingDefenseValue() const { return addDefenseValueEndTime > now(); }
