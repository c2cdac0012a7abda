// The research of the college.
#pragma once
#include "model/state.h"
#include "tables/city.h"

class StudyProxy : public Owner {
public:
    void setData(const Value& levels) { fill(known, levels); }
    void upgradeSkill(int code, int level);
    void setAfterStudy(const Value& reply);  // to a study that has begun or is over
    int getSkillLevel(int code) const;

    struct Running {
        int code = 0;  // 0: none
        int64_t seconds = 0;
    };
    Running getSkillOnUpgrade() const;

    // The next level of a study, with the player's bonuses; nothing past the last one.
    Costs getCosts(int code) const;
    int64_t getSeconds(int code) const;
    bool isOpen(int code) const;          // all that it builds on is known
    double getBuffValue(int code) const;  // 0.04: four percent

private:
    std::map<int, int> known;
};

namespace proxy {
inline StudyProxy& studyProxy = stateObject<StudyProxy>();
}
