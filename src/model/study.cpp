/*
 * Holds the level reached in each study and derives costs, duration, bonus and availability from
 * it. A code that is not in the map has level 0, so its costs and time are those of level 1. The
 * running study is not stored here but read from the college building.
 */
#include "model/study.h"

#include "model/buff.h"
#include "model/building.h"
#include "model/notices.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "rules/bonuses.h"
#include "rules/study.h"

template StudyProxy& stateObject<StudyProxy>();

void StudyProxy::upgradeSkill(int code, int level) {
    known[code] = level;
    fire(notice::COLLEGE_STUDY_SKILL);
}

void StudyProxy::setAfterStudy(const Value& reply) {
    if (reply["code"]) upgradeSkill(int(reply["code"].num()), int(reply["lv"].num()));
}

int StudyProxy::getSkillLevel(int code) const {
    auto found = known.find(code);
    return found == known.end() ? 0 : found->second;
}

// The seconds are the plain difference to the server's clock, so they reach zero or less if the
// college still counts as working after its end time.
StudyProxy::Running StudyProxy::getSkillOnUpgrade() const {
    auto* college = proxy::buildingProxy.getBuildingByCode(building::college);
    if (!college || college->status != building::working) return {};
    return {college->studyCode, college->studyEndTime - proxy::now()};
}

Costs StudyProxy::getCosts(int code) const { return study::costs(code, getSkillLevel(code) + 1, buffOf); }
int64_t StudyProxy::getSeconds(int code) const { return study::seconds(code, getSkillLevel(code) + 1, buffOf); }

// One level in each needed study is enough, and a study that needs none is open, as all_of holds
// for an empty list.
bool StudyProxy::isOpen(int code) const {
    return std::ranges::all_of(
        config::tempCollegeBuff[code].relationScience, [this](int needed) { return getSkillLevel(needed) > 0; });
}

double StudyProxy::getBuffValue(int code) const { return bonuses::ofStudy(code, getSkillLevel(code)).value; }
