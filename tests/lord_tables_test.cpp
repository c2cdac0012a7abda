#include "tables/goods.h"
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

TEST(LordTables, AScoreGivesAMilitaryRank) {
    EXPECT_EQ(findMilitaryRankData(50)->code, 1);
    EXPECT_EQ(findMilitaryRankData(51)->code, 2);
    EXPECT_EQ(findMilitaryRankData(-1), nullptr);
}

TEST(LordTables, EveryRewardIsAnItem) {
    auto expectItem = [](int code) { EXPECT_TRUE(config::tempGoods.find(code)) << code; };
    for (auto& row : config::tempLordExp)
        for (auto& gift : row.reward) expectItem(gift.code);
    for (auto& row : config::tempMilitaryRank)
        for (auto& gift : row.rewards) expectItem(gift.code);
    for (auto& row : config::tempDailyQuestReward)
        for (int number = 1; number <= 9; ++number)
            for (auto& gift : row.box(number))
                if (int code = int(toReal(gift.kind, 0))) expectItem(code);
}
