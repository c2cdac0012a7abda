// The lord's talents.
#pragma once
#include "model/state.h"

class LordSkillProxy : public Owner {
public:
    void setData(const Value& lordSkill) { fill(levels, lordSkill); }
    int getSkillLevel(int code) const;
    static double getBuffValue(int code, int level);  // 0.2 for 20 percent

private:
    std::unordered_map<int, int> levels;
};

namespace proxy {
inline LordSkillProxy& lordSkillProxy = stateObject<LordSkillProxy>();
}
