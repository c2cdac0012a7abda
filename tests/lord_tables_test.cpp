#include "model/building.h"
#include "tables/lord.h"

#include <gtest/gtest.h>

#include <map>

TEST(LordTables, OnlyTheStudySpeedUpsShareAMessageNumber) {
    std::map<int, std::vector<std::string>> names;
    for (auto& row : config::Protocols) names[row.messageId].push_back(row.name);
    for (auto& [id, same] : names) EXPECT_EQ(same.size(), id == 16005 ? 2 : 1) << id << " " << same.back();
}

TEST(LordTables, TheMainLineOfMissionsIsOneChain) {
    int linked = 0, all = 0, last = 0;
    for (int code = 2100101; code; code = config::taskConfig[code].nextCode, ++linked) {
        ASSERT_EQ(config::taskConfig[code].lastCode, last);
        ASSERT_EQ(config::taskConfig[code].order, 1) << code;
        last = code;
    }
    for (auto& row : config::taskConfig) all += row.order == 1;
    EXPECT_EQ(linked, all);
}

TEST(LordTables, NothingAsksForAClosedBuilding) {
    const std::map<int, int> castles = {
        {building::tavern, 2}, {building::wishingWell, 6}, {building::blackStore, 9}, {building::blacksmith, 10}};
    auto check = [&](auto& tasks) {
        for (auto& row : tasks) {
            auto gate = castles.find(row.go);
            EXPECT_GE(row.lv, gate == castles.end() ? 0 : gate->second) << row.code;
        }
    };
    check(config::taskConfig);
    check(config::tempDailyQuest);
}

TEST(LordTables, AScoreGivesAMilitaryRank) {
    EXPECT_EQ(findMilitaryRankData(50)->code, 1);
    EXPECT_EQ(findMilitaryRankData(51)->code, 2);
    EXPECT_EQ(findMilitaryRankData(-1), nullptr);
}
