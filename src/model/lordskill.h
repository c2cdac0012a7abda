// The lord's talents.
#pragma once
#include "model/state.h"

#include <map>

enum class TalentTree { Combat, Develop, Support };

constexpr TalentTree talentTree(int code) { return TalentTree(code / 10000 % 10); }

struct ActiveSkill {          // a talent that the lord casts
    JobTime cdTime, endTime;  // when he can cast it again, and when its effect ends
    FIELDS(cdTime, endTime)
};

class LordSkillProxy : public Owner {
public:
    void setData(const Value& lordSkill);
    int getSkillLevel(int code) const;
    int getCount(TalentTree tree) const;  // all levels of a tree
    bool isOpen(int code) const;          // can be learnt
    double getBuffValue(int code) const;  // 0.2 for 20 percent

    void setPoints(int unspent);
    void updatePointsByLevel(int level);  // the lord has risen to it
    int getPoints() const { return points; }

    void setActiveSkillData(const Value& skills);
    const std::map<int, ActiveSkill>& getActiveSkills() const { return active; }  // those that were cast
    ActiveSkill getActiveSkill(int code) const;

private:
    std::map<int, int> levels;
    std::map<int, ActiveSkill> active;
    int points = 0, countedLevel = 0;  // the points are those of all levels up to that
};

namespace proxy {
inline LordSkillProxy& lordSkillProxy = stateObject<LordSkillProxy>();
}
