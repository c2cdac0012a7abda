#include "model/study.h"

#include "model/building.h"
#include "model/notices.h"
#include "model/system.h"

void StudyProxy::upgradeSkill(int code, int level) {
    studys[code] = level;
    fire(notice::COLLEGE_STUDY_SKILL);
}

int StudyProxy::getSkillLevel(int code) const {
    auto found = studys.find(code);
    return found == studys.end() ? 0 : found->second;
}

StudyProxy::Running StudyProxy::getSkillOnUpgrade() const {
    auto* college = proxy::buildingProxy.getBuildingByCode(building::college);
    if (!college || college->status != building::working) return {};
    return {college->studyCode, college->studyEndTime - proxy::systemProxy.getServerTime()};
}

template <class T, char Separator>
static T ofLevel(const List<T, Separator>& list, int level) {
    return level >= 1 && level <= int(list.size()) ? list[size_t(level) - 1] : T{};
}

int StudyProxy::getUpgradeToNextLevelTime(int code, int level) {
    return ofLevel(config::tempCollegeBuff[code].time, level);
}

BuffValue StudyProxy::getBuffCodeAndValue(int code, int level) {
    auto buff = ofLevel(config::tempCollegeBuff[code].buff, level);
    return {buff.buff, buff.value / 100};
}
