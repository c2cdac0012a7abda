/*
 * Holds the lord's talent levels, his unspent points and the talents he has cast. Server replies
 * enter by their keys, and a push of a new level adjusts the points. The queries read the stored
 * maps; a talent absent from them counts as level 0 or as a default cast.
 */
#include "model/lordskill.h"

#include "model/stateobject.h"
#include "model/user.h"
#include "rules/bonuses.h"
#include "tables/lord.h"

template LordSkillProxy& stateObject<LordSkillProxy>();

using proxy::lordSkillProxy;

static const ReplyKey keys[] = {
    {"lordSkill", [](const Value& levels) { lordSkillProxy.setData(levels); }},
    {"skillPoint", [](const Value& points) { lordSkillProxy.setPoints(points.num()); }},
    {"lordActiveSkill", [](const Value& skills) { lordSkillProxy.setActiveSkillData(skills); }},
};
static const PushCommand push(Push::lordLevel, [](const Value& body) {
    if (Value level = body["level"]) lordSkillProxy.updatePointsByLevel(int(level.num()));
});

void LordSkillProxy::setData(const Value& lordSkill) {
    if (lordSkill) fill(levels, lordSkill);
}

int LordSkillProxy::getSkillLevel(int code) const {
    auto found = levels.find(code);
    return found == levels.end() ? 0 : found->second;
}

int LordSkillProxy::getCount(TalentTree tree) const {
    int sum = 0;
    for (auto [code, level] : levels)
        if (talentTree(code) == tree) sum += level;
    return sum;
}

bool LordSkillProxy::isOpen(int code) const {
    return config::tempLordScience[code].opens([this](int needed) { return getSkillLevel(needed); });
}

double LordSkillProxy::getBuffValue(int code) const { return bonuses::ofTalent(code, getSkillLevel(code)).value; }

void LordSkillProxy::setPoints(int unspent) {
    points = unspent;
    countedLevel = proxy::userProxy.getUserLevel();
}

void LordSkillProxy::updatePointsByLevel(int level) {
    // The table's points are running totals, and a level of 0 or less counts as none. With 3
    // points counted at level 10 and totals of 10 and 12 for levels 10 and 11, rising to 11 gives
    // 3 + 12 - 10 = 5.
    auto total = [](int of) { return of > 0 ? config::tempLordExp[of].skillpoints : 0; };
    setPoints(points + total(level) - total(countedLevel));
    // setPoints has just noted the user's level, which need not be the pushed one yet.
    countedLevel = level;
}

void LordSkillProxy::setActiveSkillData(const Value& skills) {
    if (skills) fill(active, skills);
}

ActiveSkill LordSkillProxy::getActiveSkill(int code) const {
    auto cast = active.find(code);
    return cast == active.end() ? ActiveSkill() : cast->second;
}
