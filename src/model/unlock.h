// Which groups of outer sites the player has cleared.
#pragma once
#include "model/state.h"

class UnlockPositionProxy : public Owner {
public:
    void setData(const Value& groups) { fill(unlockPositions, groups); }
    void unlock(int group);
    int getLockStatusByLoc(int site) const;  // 1 cleared, 0 not yet, -1 in no group

    std::map<int, int> unlockPositions;  // by group (config::tempUnlockPosition): 1 cleared
    int justUnlockedCode = 0;            // the group cleared last
};

namespace proxy {
inline UnlockPositionProxy& unlockPositionProxy = stateObject<UnlockPositionProxy>();
}
