// What is told of a lord, the player himself or another, and the parts of screens that show it.
#pragma once
#include "engine/fields.h"
#include "engine/listview.h"
#include "ui/form.h"

struct LordRecord {  // the reply to Lord_Info
    std::string uid, name, head, guildShortName;
    int64_t guildId = 0;
    int image = 10001, sid = 0, lv = 0, medalNum = 0, completedAchievementsDegree = 0;
    int64_t force = 0, killingNum = 0;
    int64_t attackCityWinNum = 0, attackCityLoseNum = 0, defenseCityWinNum = 0, defenseCityLoseNum = 0;
    int64_t scoutNum = 0, lossArmyNum = 0, treatArmyNum = 0;
    int isShowEquip = 0;
    FIELDS(uid, name, head, guildShortName, guildId, image, sid, lv, medalNum, completedAchievementsDegree, force,
        killingNum, attackCityWinNum, attackCityLoseNum, defenseCityWinNum, defenseCityLoseNum, scoutNum, lossArmyNum,
        treatArmyNum, isShowEquip)
};
LordRecord ownRecord();

void showLord(Node& card, const LordRecord& lord);  // a layout's <Include layout="Node_LordCard"/>

// A heading with lines below it.
struct InfoLine {
    Words label;
    std::string value;
};
void addSection(ListView& list, const Words& title, const std::vector<InfoLine>& lines);
void addStatistics(ListView& list, const LordRecord& lord);
