/*
 * Checks the tables and maps of the realm by themselves, without a server or a client. The
 * technology must be reachable floor by floor, the world map must have open ground where castles
 * and cities stand, and rivers and roads must join from tile to tile.
 */
#include "tables/realm.h"
#include "tables/terrain.h"

#include <gtest/gtest.h>

// A row's points may not exceed the levels that all lower floors offer together: two technologies
// of 5 levels below allow at most 10. Bonuses and costs need an entry for each level, as a shorter
// list would be read past its end.
TEST(RealmTables, EveryFloorOfTheAllianceTechnologyCanBeReached) {
    for (auto& row : config::tempAllianceScience) {
        int below = 0;
        for (auto& other : config::tempAllianceScience)
            if (other.floor < row.floor) below += other.max_lv;
        EXPECT_LE(row.points, below) << row.code;
        EXPECT_EQ(row.buff.size(), size_t(row.max_lv)) << row.code;
        EXPECT_EQ(row.dom.size(), size_t(row.max_lv)) << row.code;
    }
}

TEST(Land, LeavesRoomForThePalaceTheCitiesAndTheirLords) {
    auto& world = TileMap::get("world/WorldMap");
    ASSERT_EQ(world.width, 1201);
    ASSERT_EQ(world.height, 1201);
    // A castle covers two by two tiles, counted from x, y upwards.
    auto open = [&](int x, int y) {
        return world.isSpace(x, y) && world.isSpace(x + 1, y) && world.isSpace(x, y + 1) && world.isSpace(x + 1, y + 1);
    };
    for (auto [x, y] : {std::pair{599, 599}, {595, 600}, {600, 595}, {605, 601}, {601, 605}}) {
        EXPECT_TRUE(open(x, y)) << x << ", " << y;
        EXPECT_TRUE(world.isNeutral(x, y)) << x << ", " << y;
    }
    for (auto [x, y] : {std::pair{575, 575}, {625, 575}, {575, 625}, {625, 625}}) EXPECT_TRUE(world.isNeutral(x, y));
    for (auto& city : config::honorCities) EXPECT_TRUE(open(city.x, city.y)) << city.index;

    int room = 0;
    // The loops stop one short of the map's 1201 tiles because open looks at the next tile too. At
    // least 480,801 places must be free.
    for (int y = 0; y < 1200; ++y)
        for (int x = 0; x < 1200; ++x) room += open(x, y);
    EXPECT_GT(room, 1201 * 1201 / 3);
    EXPECT_FALSE(world.isSpace(25, 25));
    // Tiles outside the map count as taken, so callers can ask near its edge.
    EXPECT_FALSE(world.isSpace(-1, 5));
    EXPECT_FALSE(world.isSpace(1201, 0));
}

TEST(Land, JoinsItsWaysAndKeepsThemFree) {
    // The four low bits of a river or road name its sides: bit 0 leads to x + 1, bit 1 to y + 1,
    // and bits 2 and 3 lead back. Looking ahead in two directions is enough, as each pair of
    // neighbours is then met once.
    constexpr int AHEAD[][2] = {{1, 0}, {0, 1}};
    for (auto name : {"world/WorldMap", "world/battleField1"}) {
        auto& map = TileMap::get(name);
        ASSERT_GT(map.width, 0) << name;
        for (int y = 0; y < map.height; ++y)
            for (int x = 0; x < map.width; ++x) {
                const int river = map.river(x, y), road = map.road(x, y), thing = map.thing(x, y);
                // Assertions end the test at the first bad tile instead of reporting it for more
                // than a million.
                ASSERT_LT(map.ground(x, y), TileMap::grounds) << name << " " << x << ", " << y;
                ASSERT_LE(thing, TileMap::things) << name << " " << x << ", " << y;
                ASSERT_FALSE(thing && (river || road)) << name << " " << x << ", " << y;
                // 5 is bits 0 and 2, a straight way along x; 10 is bits 1 and 3, along y. So a
                // river and a road may share a tile just where they cross at right angles.
                const bool isBridge = (river == 5 && road == 10) || (river == 10 && road == 5);
                ASSERT_TRUE(!river || !road || isBridge) << name << " " << x << ", " << y;
                for (int side = 0; side < 2; ++side) {
                    const int nextX = x + AHEAD[side][0], nextY = y + AHEAD[side][1];
                    // A river of 5 has bit 0 set, so the tile at x + 1 must have bit 2 set, and
                    // the other way round.
                    ASSERT_EQ(river >> side & 1, map.river(nextX, nextY) >> (side + 2) & 1) << x << ", " << y;
                    ASSERT_EQ(road >> side & 1, map.road(nextX, nextY) >> (side + 2) & 1) << x << ", " << y;
                }
            }
    }
}
