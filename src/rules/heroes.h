// What heroes are worth: on a march, behind the walls and at their posts in the city.
#pragma once
#include "rules/buff.h"
#include "tables/war.h"

struct HeroStats {
    int code = 0, level = 1;
    double attack = 0, defence = 0, health = 0;
    std::array<int, 3> skills{1, 1, 1};  // their levels

    const HeroRow& row() const { return config::tempHeroDetail[code]; }
    double main() const;  // the attribute that his type lives by
};

namespace heroes {
constexpr int SKILLS_OPEN_AT[] = {1, 60, 100};  // levels of the hero

HeroStats statsOf(int code, int level, int starstep);
constexpr int highestLevel(int star) { return 20 + 20 * star; }
inline int highestSkill() { return int(config::tempHeroSkillExp.size()); }

struct SkillBuff {
    int buffCode = 0;
    double buffValue = 0;  // a share, or a whole number
    int skillNum = 0;      // from 1
};
std::vector<SkillBuff> allSkills(const HeroStats& hero);  // closed ones, too
Buffs leading(const HeroStats& hero);                     // for those whom he leads

// A post is the code of its building.
std::vector<SkillBuff> skillsAt(int post, const HeroStats& hero);
double attributeAt(int post, const HeroStats& hero);  // the one that counts there
BuffValue postBuff(int post, const HeroStats& hero);  // of the post itself
Buffs buffsAt(int post, const HeroStats& hero);       // of both
double worthAt(int post, const HeroStats& hero);      // the more, the better he serves there
}  // namespace heroes
