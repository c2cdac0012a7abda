/*
 * Defines the tables of a lord's progress and the message numbers, and finds the military rank
 * that a score falls in.
 */
#include "tables/lord.h"

namespace config {
const Table<ProtocolRow> Protocols("Protocols");
const Table<TaskRow> taskConfig("taskConfig");
const Table<DailyQuestRow> tempDailyQuest("tempDailyQuest");
const Table<DailyQuestRewardRow> tempDailyQuestReward("tempDailyQuestReward");
const Table<AchievementRow> tempAchievement("tempAchievement");
const Table<LordExpRow> tempLordExp("tempLordExp");
const Table<LordScienceRow> tempLordScience("tempLordScience");
const Table<ActiveSkillRow> activeSkills("activeSkills");
const Table<MilitaryRankRow> tempMilitaryRank("tempMilitaryRank");
const Table<NotificationRow> tempNotification("tempNotification");
}  // namespace config

const MilitaryRankRow* findMilitaryRankData(int64_t score) {
    // Bands are tried in table order, so where two share a score the earlier row wins. The result
    // points into the table; don't delete it.
    for (auto& row : config::tempMilitaryRank)
        if (score >= row.ranknum.low && score <= row.ranknum.high) return &row;
    return nullptr;
}
