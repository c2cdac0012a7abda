#include "model/lordskill.h"

#include "tables/lord.h"

int LordSkillProxy::getSkillLevel(int code) const {
    auto found = levels.find(code);
    return found == levels.end() ? 0 : found->second;
}

double LordSkillProxy::getBuffValue(int code, int level) {
    auto* talent = config::tempLordScience.find(code);
    if (!talent || level <= 0) return 0;
    double value = talent->base + (level - 1) * talent->add;
    return value / (talent->bufftype == 1 ? 10000 : 100);
}
