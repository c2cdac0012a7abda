/*
 * Holds the offer tables against each other and against fixed codes, so that a changed row shows
 * up here.
 */
#include "tables/offers.h"

#include "model/shop.h"

#include <gtest/gtest.h>

// The shop heads its strip of kinds by `sort`, but fills the pages below from these codes.
TEST(Offers, PackageKindsStandInTheOrderOfTheShopsPages) {
    // The map sorts the groups by `sort`, while codes within a group keep the order of the table;
    // both orders must match the pages.
    std::map<int, std::vector<int>> kinds;
    for (auto& row : config::tempPackage)
        if (row.type < 6 || row.type == 11 || (row.type >= 32 && row.type <= 35)) kinds[row.sort].push_back(row.code);

    std::vector<std::vector<int>> pages;
    for (int first : PACKAGE_KINDS) pages.push_back({first, first + 1, first + 2, first + 3, first + 4});
    std::vector<std::vector<int>> strip;
    for (auto& [sort, codes] : kinds) strip.push_back(codes);
    EXPECT_EQ(strip, pages);
}

TEST(Offers, TheStoreKnowsProductsByTheirRows) {
    int row = 12;
    // The codes run on through the five amounts: 15821 to 15825 are rows 12 to 16, 15836 to 15840
    // rows 17 to 21, and 15806 to 15810 rows 22 to 26.
    for (int first : {15821, 15836, 15806})
        for (int amount : {700, 1456, 2860, 7150, 14300})
            EXPECT_EQ(config::payMoney[fmt::format("prop.tvl.{}.{}", amount, first++)].code, row++);
}

TEST(Offers, TheVipPageShowsWhateverALevelBrings) {
    for (auto& level : config::tempVIP)
        for (auto& gain : level.buff)
            EXPECT_TRUE(config::tempVIPIcon.find(gain.buff)) << gain.buff << " of VIP" << level.lv;
}

TEST(Offers, ChoicesAndGradedEquipmentReadFromTheirCells) {
    auto& choose = config::tempPackage[30148].choose;  // wood, food, iron, silver
    ASSERT_EQ(choose.size(), 4u);
    EXPECT_EQ(choose[2][0].thing.code, 200321);
    EXPECT_EQ(choose[2][0].count, 20);
    auto& first = config::tempPackage[30046].content;
    EXPECT_EQ(first[1].thing.code, 500000);
    EXPECT_EQ(first[1].thing.quality, 3);
}
