// The limited event of alliances.
#pragma once
#include "model/event.h"

// The stage and its end are set together by setData; both getters compare that end with the
// current time at each call.
class AllianceEventProxy : public RankedEvent {
public:
    void setData(const Value& stage, const Value& nextStageBeginTime) override;
    int getStage() const override;
    int64_t getEventEndTime() const override;

private:
    int stage = 0;
    int64_t stageEndTime = 0;
};

namespace proxy {
inline AllianceEventProxy& allianceEventProxy = stateObject<AllianceEventProxy>();
}
