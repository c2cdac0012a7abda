/*
 * Keeps the stage of the alliance event and when it ends. Once that time has passed, the getters
 * move on to the next stage by themselves until setData brings new values.
 */
#include "model/allianceevent.h"

#include "model/stateobject.h"
#include "model/system.h"
#include "rules/day.h"

template AllianceEventProxy& stateObject<AllianceEventProxy>();

using proxy::now;

void AllianceEventProxy::setData(const Value& newStage, const Value& nextStageBeginTime) {
    stage = int(newStage.num(1) % 10);
    stageEndTime = nextStageBeginTime ? secondsDown(nextStageBeginTime.num()) : now() + 1000;
}

// Stages run from 0 to 5, so after stage 5 comes 0.
int AllianceEventProxy::getStage() const { return stageEndTime > now() ? stage : (stage + 1) % 6; }

int64_t AllianceEventProxy::getEventEndTime() const {
    return stageEndTime > now() ? stageEndTime : stageEndTime + day::SECONDS;
}
