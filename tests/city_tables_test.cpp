/*
 * Checks the building table by itself, without any proxies: single values at the ends of its
 * ranges, then the table as a whole by playing it through from nothing. Levels run up to topLevel,
 * and lookups beyond them have to give a defined answer.
 */
#include "tables/city.h"

#include <gtest/gtest.h>

#include <map>

TEST(BuildingTable, CostTimeAndNeedsOfALevel) {
    auto& castle = config::tempBuilding[400000];
    EXPECT_EQ(castle.costs(2).food, 3920);
    EXPECT_EQ(castle.costs(30).wood, 300350344);
    // Beyond the last level the costs stay those of level 30, while needs() turns empty.
    EXPECT_EQ(castle.costs(35).wood, castle.costs(30).wood);
    EXPECT_EQ(castle.seconds(2), 280);
    ASSERT_EQ(castle.needs(4).size(), 2u);
    EXPECT_EQ(castle.needs(4)[1].code, 413000);
    EXPECT_EQ(castle.needs(4)[1].level, 3);
    EXPECT_TRUE(castle.needs(31).empty());
    EXPECT_EQ(castle.figure(30, 2), 233280);
    EXPECT_EQ(castle.figure(0, 2), 0);
}

TEST(BuildingTable, TroopsOpenWithTheLevel) {
    auto& barracks = config::tempBuilding[423000];
    EXPECT_EQ(barracks.defaultArms(0), 42300001);
    EXPECT_EQ(barracks.defaultArms(3), 42300001);
    // A new troop opens at level 4 and the next at 7; level 0 already names the first.
    EXPECT_EQ(barracks.defaultArms(4), 42300002);
    EXPECT_EQ(barracks.defaultArms(30), 42300010);
    EXPECT_EQ(barracks.openTiers(12), 4);
    EXPECT_EQ(barracks.nextArms(4)->level, 7);
    EXPECT_EQ(barracks.nextArms(30), nullptr);
    EXPECT_EQ(config::tempBuilding[400000].defaultArms(5), 0);
}

TEST(BuildingTable, EveryLevelCanBeReached) {
    // Whoever raises what can be raised, and produces a resource only with its mines, ends with everything at the top.
    std::map<int, int> levels;
    for (bool raised = true; raised;) {
        // Passes repeat until one raises nothing. Needs that form a ring would stop the climb
        // early, and the final loop would show which codes got stuck.
        raised = false;
        for (auto& row : config::tempBuilding) {
            int next = levels[row.code] + 1;
            if (row.building.empty() || next > topLevel) continue;
            auto costs = row.costs(next);
            bool met = next == 1 || ((!costs.iron || levels[414000]) && (!costs.silver || levels[412000]));
            for (auto& need : row.needs(next)) met = met && levels[need.code] >= need.level;
            if (!met) continue;
            levels[row.code] = next;
            raised = true;
        }
    }
    for (auto& [code, level] : levels)
        EXPECT_EQ(level, config::tempBuilding[code].building.empty() ? 0 : topLevel) << code;
}
