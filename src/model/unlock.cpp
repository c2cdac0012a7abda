/*
 * Marks a group of sites as cleared and answers for one site by searching the groups the player
 * has. A group not among them is ignored, not added.
 */
#include "model/unlock.h"

#include "model/stateobject.h"
#include "tables/city.h"

template UnlockPositionProxy& stateObject<UnlockPositionProxy>();

void UnlockPositionProxy::unlock(int group) {
    if (auto found = unlockPositions.find(group); found != unlockPositions.end()) found->second = 1;
}

int UnlockPositionProxy::getLockStatusByLoc(int site) const {
    for (auto& [group, unlocked] : unlockPositions) {
        auto& sites = config::tempUnlockPosition[group].location;
        if (std::find(sites.begin(), sites.end(), site) != sites.end()) return unlocked;
    }
    return -1;
}
