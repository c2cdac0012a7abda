/*
 * Derives a hero's attributes from his level and stars, and from them the bonuses he gives. A
 * skill's worth grows with his main attribute, and both uses of him build on that: leading troops
 * sums the skills open at his level, while a post takes the open skills meant for it and adds a
 * bonus of its own.
 */
#include "rules/heroes.h"

#include "tables/bonuses.h"

double HeroStats::main() const { return row().type == 1 ? attack : row().type == 2 ? defence : health; }

HeroStats heroes::statsOf(int code, int level, int starstep) {
    auto& row = config::tempHeroDetail[code];
    // Table values hold for level 1, so growth counts from there.
    const int gained = level - 1;
    return {code, level, row.wb + row.wk * gained + row.wg * starstep, row.db + row.dk * gained + row.dg * starstep,
        row.hb + row.hk * gained + row.hg * starstep};
}

// Gives one bonus of a skill; skill and at are indexes from 0, while the skillNum returned counts
// from 1.
static heroes::SkillBuff worth(const HeroStats& hero, size_t skill, size_t at) {
    auto& row = hero.row().skills[skill];
    // With add 100, UpgradeValue 20, skill level 3 and a main attribute of 50 it is (100 + 2 * 20)
    // * 50 / 10000 = 0.7. A skill level below 1 counts as 1.
    const double share =
        (row.add[at] + (std::max(hero.skills[skill], 1) - 1) * row.UpgradeValue[at]) * hero.main() / 10000;
    // If a skill has several bonuses and its first is savedTroops, that one is the upper limit, a
    // whole number, and goes under savedMost. battle::saved reads the two codes apart.
    const bool isMost = row.buff[at] == buff::savedTroops && at == 0 && row.count() > 1;
    const bool isShare = config::tempBuffList[row.buff[at]].type == 1 && !isMost;
    return {isMost ? int(buff::savedMost) : int(row.buff[at]),
        isShare ? share : std::floor(share * 100 + 1e-6),  // 0.29 * 100 is a little less than 29
        int(skill) + 1};
}

std::vector<heroes::SkillBuff> heroes::allSkills(const HeroStats& hero) {
    std::vector<SkillBuff> all;
    for (size_t skill = 0; skill < hero.skills.size(); ++skill)
        for (size_t i = 0; i < hero.row().skills[skill].count(); ++i) all.push_back(worth(hero, skill, i));
    return all;
}

static bool isOpen(const HeroStats& hero, int skillNum) {
    return hero.level >= heroes::SKILLS_OPEN_AT[size_t(skillNum) - 1];
}

// Skills with the same code add up here, unlike in buffsAt.
Buffs heroes::leading(const HeroStats& hero) {
    Buffs buffs;
    for (auto& [code, value, skill] : allSkills(hero))
        if (isOpen(hero, skill)) buffs[code] += value;
    return buffs;
}

std::vector<heroes::SkillBuff> heroes::skillsAt(int post, const HeroStats& hero) {
    std::vector<SkillBuff> buffs;
    // Stops at the first closed skill, which works because the levels in SKILLS_OPEN_AT ascend.
    for (size_t skill = 0; skill < hero.skills.size() && isOpen(hero, int(skill) + 1); ++skill) {
        auto& row = hero.row().skills[skill];
        // Conditions and bonuses go by the same index, so only those that have both are looked at.
        for (size_t i = 0; i < std::min(row.count(), row.condition.size()); ++i)
            if (std::ranges::count(row.condition[i], post)) buffs.push_back(worth(hero, skill, i));
    }
    return buffs;
}

// Attack counts at no post; types other than 1 and 2 give 0.
double heroes::attributeAt(int post, const HeroStats& hero) {
    const int type = config::tempAppoint[post].type;
    return type == 1 ? hero.defence : type == 2 ? hero.health : 0;
}

BuffValue heroes::postBuff(int post, const HeroStats& hero) {
    auto& row = config::tempAppoint[post];
    // An attribute of 30 at a rate of 0.5 gives 0.15.
    return {row.buffCode, attributeAt(post, hero) * row.buffRate / 100};
}

Buffs heroes::buffsAt(int post, const HeroStats& hero) {
    Buffs buffs;
    for (auto& skill : skillsAt(post, hero)) buffs[skill.buffCode] = skill.buffValue;
    const auto [own, bonus] = postBuff(post, hero);
    // Without a fitting skill the post's own code is entered with 0, so that the loop below has
    // something to add the bonus to. With skills, the bonus goes to each of their codes instead.
    if (buffs.empty()) buffs[own] = 0;
    for (auto& [code, value] : buffs) value += bonus;
    return buffs;
}

// Takes the highest single bonus, not the sum, and never less than 0.
double heroes::worthAt(int post, const HeroStats& hero) {
    double best = 0;
    for (auto [code, value] : buffsAt(post, hero)) best = std::max(best, value);
    return best;
}
