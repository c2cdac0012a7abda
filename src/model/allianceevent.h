// The limited event of alliances.
#pragma once
#include "model/event.h"

class AllianceEventProxy : public Owner, public EventScores {
public:
    void setData(const Value& stage, const Value& nextStageBeginTime);
    int getStage() const;  // 1 to 5; 0 between two events
    int64_t getEventEndTime() const;

private:
    int stage = 0;
    int64_t stageEndTime = 0;
};

namespace proxy {
inline AllianceEventProxy& allianceEventProxy = stateObject<AllianceEventProxy>();
}
