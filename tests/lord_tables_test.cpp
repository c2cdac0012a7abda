/*
 * Checks the config tables against each other, without a server or a screen: message numbers, the
 * chain of main missions, the castle levels that missions and chapters ask for, and the bounds of
 * the military ranks. A failure mostly names the row to look at.
 */
#include "model/building.h"
#include "tables/city.h"
#include "tables/lord.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>

TEST(LordTables, OnlyTheStudySpeedUpsShareAMessageNumber) {
    std::map<int, std::vector<std::string>> names;
    for (auto& row : config::Protocols) names[row.messageId].push_back(row.name);
    for (auto& [id, same] : names) EXPECT_EQ(same.size(), id == 16005 ? 2 : 1) << id << " " << same.back();
}

TEST(LordTables, TheMainLineOfMissionsIsOneChain) {
    int linked = 0, all = 0, last = 0;
    for (int code = 2100101; code; code = config::taskConfig[code].nextCode, ++linked) {
        // Each row must point back to the one it was reached from, 0 for the first. This also ends
        // the walk if the chain ever runs in a circle.
        ASSERT_EQ(config::taskConfig[code].lastCode, last);
        ASSERT_EQ(config::taskConfig[code].order, 1) << code;
        last = code;
    }
    // Equal counts mean that no row of order 1 lies outside the chain.
    for (auto& row : config::taskConfig) all += row.order == 1;
    EXPECT_EQ(linked, all);
}

TEST(LordTables, NothingAsksForAClosedBuilding) {
    const std::map<int, int> castles = {
        {building::tavern, 2}, {building::wishingWell, 6}, {building::blackStore, 9}, {building::blacksmith, 10}};
    auto check = [&](auto& tasks) {
        for (auto& row : tasks) {
            // A mission that leads to a listed building may not come before its castle level; for
            // other targets 0 lets any level from 0 up pass.
            auto gate = castles.find(row.go);
            EXPECT_GE(row.lv, gate == castles.end() ? 0 : gate->second) << row.code;
        }
    };
    check(config::taskConfig);
    check(config::tempDailyQuest);
}

// Each mission of a chapter needs nothing beyond the castle that the chapter ends with.
TEST(LordTables, ChaptersAskForWhatTheirCastleOpens) {
    // Follows the needs of every level up to the wanted one, down to the castle, and keeps the
    // highest. If level 1 needs castle 3 and level 2 a building that needs castle 5, the answer is
    // 5. It ends only while needs don't run in a circle.
    std::function<int(int, int)> castleFor = [&](int code, int level) {
        if (code == building::castle) return level;
        int castle = 1;
        for (int each = 1; each <= level; ++each)
            for (auto& need : config::tempBuilding[code].needs(each))
                if (need.level) castle = std::max(castle, castleFor(need.code, need.level));
        return castle;
    };
    int castle = 0;
    for (int first = 3000001; config::taskConfig.find(first); first += 6) {
        // Found in a pass of its own, since the castle mission may stand behind others of its
        // chapter.
        for (int code = first; code < first + 6; ++code)
            if (auto& row = config::taskConfig[code]; row.completeType == 1 && row.go == building::castle)
                castle = row.para2;
        for (int code = first; code < first + 6; ++code) {
            auto& row = config::taskConfig[code];
            const int hall = row.completeType == 3 ? row.completeValue2 : row.go;
            if (row.completeType != 4 && config::tempBuilding.find(hall)) {
                EXPECT_LE(castleFor(hall, row.completeType == 1 ? row.para2 : 1), castle) << code;
            }
            if (row.completeType != 4) continue;
            // For this type go is a location, which must be open by the chapter's castle level.
            for (auto& land : config::tempUnlockPosition) {
                const bool isNeeded = std::ranges::count(land.location, row.go) > 0;
                EXPECT_TRUE(!isNeeded || land.lv <= castle) << code;
            }
        }
    }
}

TEST(LordTables, AScoreGivesAMilitaryRank) {
    // 50 still belongs to the first rank; a score below 0 has none.
    EXPECT_EQ(findMilitaryRankData(50)->code, 1);
    EXPECT_EQ(findMilitaryRankData(51)->code, 2);
    EXPECT_EQ(findMilitaryRankData(-1), nullptr);
}
