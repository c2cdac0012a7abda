#include "tables/text.h"
#include "tables/war.h"

#include <gtest/gtest.h>

TEST(WarTables, TheTroopsOfACastleBeatAMonsterOfItsLevel) {
    constexpr int openedAt[] = {1, 4, 7, 10, 13, 16, 19, 22, 26, 30};
    for (int hall : {423000, 424000, 425000, 426000}) {
        int rank = 0, before = 0;
        for (auto& monster : config::tempMonster) {
            while (rank < 10 && monster.level >= openedAt[rank]) ++rank;
            int strength = config::tempArms[hall * 100 + rank].battle * 200 * monster.level;
            EXPECT_GT(strength, monster.battle) << hall << " against " << monster.code;
            EXPECT_LT(strength, 3 * monster.battle) << hall << " against " << monster.code;
            EXPECT_GE(monster.battle, before) << monster.code;
            before = monster.battle;
        }
    }
}

TEST(WarTables, HeroesAndPostsGiveKnownBuffs) {
    for (auto& hero : config::tempHeroDetail) {
        for (auto& skill : hero.skills) {
            EXPECT_TRUE(hasText(skill.skill) && hasText(skill.buffdes)) << hero.code;
            EXPECT_EQ(skill.add.size(), skill.buff.size()) << hero.code;
            EXPECT_EQ(skill.UpgradeValue.size(), skill.buff.size()) << hero.code;
            for (int buff : skill.buff) EXPECT_TRUE(config::tempBuffList.find(buff)) << hero.code << " " << buff;
        }
        EXPECT_TRUE(hasText(hero.name)) << hero.code;
    }
    for (auto& post : config::tempAppoint) EXPECT_TRUE(config::tempBuffList.find(post.buffCode)) << post.code;
}

TEST(WarTables, AStarMakesAHeroStronger) {
    for (auto& hero : config::tempHeroDetail) {
        if (hero.star == 5) continue;
        auto& next = config::tempHeroDetail[hero.code + 1];
        EXPECT_EQ(next.name, hero.name);
        EXPECT_GE(next.wb, hero.wb + 5 * hero.wg - 1) << hero.code;  // what its five steps have brought stays
        EXPECT_GE(next.db, hero.db + 5 * hero.dg - 1) << hero.code;
        EXPECT_GE(next.hb, hero.hb + 5 * hero.hg - 1) << hero.code;
    }
}
