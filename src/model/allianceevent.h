// The limited event of alliances.
#pragma once
#include "model/state.h"

class AllianceEventProxy : public Owner {
public:
    void setData(const Value& stage, const Value& nextStageBeginTime);
    int getStage() const;  // 1 to 5; 0 between two events
    int64_t getEventEndTime() const;

    // As screens have loaded them.
    int64_t score = 0;
    int stageRank = 0, totalRank = 0, historyRank = 0;

private:
    int stage = 0;
    int64_t stageEndTime = 0;
};

namespace proxy {
inline AllianceEventProxy& allianceEventProxy = stateObject<AllianceEventProxy>();
}
