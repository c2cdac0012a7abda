/*
 * Fights small battles with the server's Battle and checks who wins and whether the losses add up.
 * Each test builds fighters with lord, sets them on two sides and calls fight; the verdict is its
 * return value, and the tolls it leaves in the fighters of both sides are then read back and
 * compared with the armies that went in.
 */
#include "server/army/battle.h"

#include "rules/battle.h"

#include <gtest/gtest.h>

using namespace server;

// Every lord gets the uid 1, on either side. A test that looks a fighter up by uid has to name the
// enemy otherwise.
static Fighter lord(Counts army, Counts traps = {}) {
    return {.uid = "1", .army = std::move(army), .traps = std::move(traps)};
}

constexpr int SWORDS = 42300001, BOWS = 42500001, LOGS = 41600001;

TEST(Battle, IsWonByTheStronger) {
    struct {
        const char* what;
        Side attackers, defenders;
        bool isWon;
    } cases[] = {
        {"more soldiers", {{lord({{SWORDS, 600}})}}, {{lord({{SWORDS, 500}})}}, true},
        {"a draw is the defender's", {{lord({{SWORDS, 500}})}}, {{lord({{SWORDS, 500}})}}, false},
        {"traps", {{lord({{SWORDS, 600}})}}, {{lord({{SWORDS, 500}}, {{LOGS, 200}})}}, false},
        {"a wall", {{lord({{SWORDS, 600}})}}, {.fighters = {lord({{SWORDS, 500}})}, .wall = 0.3}, false},
        {"a bonus of that kind", {{lord({{SWORDS, 600}})}},
            {.fighters = {lord({{SWORDS, 500}})}, .buffSources = {{1, {{8030, 0.3}}}}}, false},
        {"one of another kind", {{lord({{SWORDS, 600}})}},
            {.fighters = {lord({{SWORDS, 500}})}, .buffSources = {{1, {{8031, 0.3}}}}}, true},
        {"a rally", {{lord({{SWORDS, 300}}), lord({{BOWS, 300}})}}, {{lord({{SWORDS, 500}})}}, true},
        {"nobody at home", {{lord({{SWORDS, 1}})}}, {{lord({})}}, true},
    };
    for (auto& each : cases) {
        Battle battle{each.attackers, each.defenders};
        EXPECT_EQ(battle.fight(), each.isWon) << each.what;
    }
}

TEST(Battle, CountsEverySoldierOnce) {
    Battle battle{{{lord({{SWORDS, 1003}, {BOWS, 77}}), lord({{SWORDS, 401}})}}, {{lord({{BOWS, 801}}, {{LOGS, 33}})}}};
    battle.attackers.fighters[0].hero = 70019;
    battle.defenders.fighters[0].beds = 50;
    ASSERT_TRUE(battle.fight());
    int64_t fell[2] = {}, killed[2] = {};
    for (int side : {0, 1})
        for (auto& each : (side ? battle.defenders : battle.attackers).fighters) {
            killed[side] += each.heroKill + sumOf(each.trapTolls).kill;
            for (auto& [code, toll] : each.tolls) {
                EXPECT_EQ(toll.survival + toll.lost + toll.wounded, each.army.at(code));
                fell[side] += toll.lost + toll.wounded;
                killed[side] += toll.kill;
            }
        }
    // Kills are booked with the killer, whether soldier, trap or hero, and falls with the victim,
    // so each side's kills have to match the other side's dead and wounded.
    EXPECT_EQ(killed[0], fell[1]);
    EXPECT_EQ(killed[1], fell[0]);
    EXPECT_GT(fell[1], fell[0]);
    EXPECT_GT(battle.attackers.fighters[0].heroKill, 0);
    EXPECT_EQ(sumOf(battle.defenders.fighters[0].tolls).wounded, 50) << "without a bed they die";
}

TEST(Battle, KnowsALordOnceHoweverManyArmiesHeHas) {
    Fighter first = lord({{SWORDS, 500}}), second = lord({{SWORDS, 300}, {BOWS, 200}});
    // Both armies bring 40 beds, but they are the same beds of one lord: 40 wounded in all, not
    // 80.
    first.beds = second.beds = 40;
    Battle battle{{{{.uid = "2", .army = {{SWORDS, 900}}}}}, {{first, second}}};
    battle.fight();
    const Toll all = sumOf(battle.fighter("1")->tolls);
    EXPECT_EQ(all.survival + all.lost + all.wounded, 1000);
    EXPECT_EQ(all.wounded, 40) << "he has no more beds than these";
}
