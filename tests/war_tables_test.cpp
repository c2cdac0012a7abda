/*
 * Checks that rows of the game's config tables agree with each other, so that a bad table edit is
 * caught without playing. Each test walks one table, follows the codes in its rows into other
 * tables and compares what it finds there. The failure messages carry the code or id of the row to
 * look up. The tests share no state beyond the loaded tables and run in any order.
 */
#include "tables/city.h"
#include "tables/dragon.h"
#include "tables/goods.h"
#include "tables/war.h"

#include <gtest/gtest.h>

TEST(WarTables, AFullMarchBeatsAMonsterOfTheCastlesLevel) {
    for (int hall : {423000, 424000, 425000, 426000}) {
        for (auto& monster : config::tempMonster) {
            auto& best = config::tempArms[config::tempBuilding[hall].defaultArms(monster.level)];
            // Widened before the multiplication, which could overflow an int.
            int64_t march = int64_t(config::tempBuilding[427000].codeFigure(monster.level)) * best.battle;
            EXPECT_GT(march, 2 * monster.battle) << hall << " against " << monster.code;
            EXPECT_LT(march, 20 * int64_t(monster.battle)) << hall << " against " << monster.code;
        }
    }
}

TEST(WarTables, HeroSkillsAndShardsFit) {
    for (auto& hero : config::tempHeroDetail) {
        for (auto& skill : hero.skills) {
            EXPECT_EQ(skill.add.size(), skill.buff.size()) << hero.code;
            EXPECT_EQ(skill.UpgradeValue.size(), skill.buff.size()) << hero.code;
        }
        EXPECT_EQ(config::tempGoods[hero.analysis.code].color, hero.color)
            << hero.code;  // shards of one colour are exchanged
    }
}

TEST(WarTables, AStarMakesAHeroStronger) {
    for (auto& hero : config::tempHeroDetail) {
        if (hero.star == 5) continue;
        // The same hero with one more star has the next code, so a hero's rows must follow each
        // other without a gap.
        auto& next = config::tempHeroDetail[hero.code + 1];
        EXPECT_EQ(next.name, hero.name);
        // One point is left for rounding: from wb 100 and wg 10 the next row needs at least 149.
        EXPECT_GE(next.wb, hero.wb + 5 * hero.wg - 1) << hero.code;  // what its five steps have brought stays
        EXPECT_GE(next.db, hero.db + 5 * hero.dg - 1) << hero.code;
        EXPECT_GE(next.hb, hero.hb + 5 * hero.hg - 1) << hero.code;
    }
}

TEST(WarTables, DragonsGrowAndTheirTalentsLeadSomewhere) {
    for (auto& level : config::tempDragonBaseDetails) {
        // Zero ends the chain.
        if (!level.nextLevelItemId) continue;
        auto& next = config::tempDragonBaseDetails[level.nextLevelItemId];
        EXPECT_EQ(next.base_id, level.base_id) << level.id;
        EXPECT_EQ(next.level, level.level + 1) << level.id;
        EXPECT_GT(next.exp, level.exp) << level.id;
    }
    // Every place named must belong to exactly one talent: none is a dead end, two would be
    // ambiguous.
    for (auto& talent : config::tempDragonTalent)
        for (auto& place : talent.relation)
            EXPECT_EQ(std::ranges::count(config::tempDragonTalent, place, &DragonTalentRow::position), 1)
                << talent.code;
}
