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

TEST(LordTables, NoMissionAsksForAClosedBuilding) {
    for (auto [building, castle] : {std::pair{building::wishingWell, 6}, {building::blacksmith, 10}})
        for (auto& row : config::taskConfig)
            if (row.go == building) EXPECT_GE(row.lv, castle) << row.code;
}

TEST(LordTables, AScoreGivesAMilitaryRank) {
    EXPECT_EQ(findMilitaryRankData(50)->code, 1);
    EXPECT_EQ(findMilitaryRankData(51)->code, 2);
    EXPECT_EQ(findMilitaryRankData(-1), nullptr);
}
