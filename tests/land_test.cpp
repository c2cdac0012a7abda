// What lives on the map beside the player: monsters of every level, lords who gather, fields that grow back.
#include "engine/timer.h"
#include "server/activity/activities.h"
#include "server/army/host.h"
#include "server/message.h"
#include "server/world/campaign.h"
#include "server/world/landmarks.h"
#include "tables/terrain.h"
#include "tests/localserver.h"

#include <gtest/gtest.h>

// Works on the server, with no client: find asks for a target, send orders the troops there, pass
// lets time go by, and wasTold looks for what came by mail.
class Countryside : public testing::Test {
protected:
    Countryside() {
        setWallTime(1'700'000'000'000);
        server.ask("User_Login");
        lord.army[42300003] = 20'000;
        lord.heros[70019].level = 60;
        lord.fedTime = INT64_MAX;  // they eat nothing: what is there can be counted
    }
    // Level 0 means that any will do. If nothing stands on the tile that the server names, an
    // empty MapObject comes back, and the test fails on its type or level.
    MapObject find(int type, int level) {
        const Value place = server.ask("CS_WORLD_GET_RESOURCE_POINT",
            {{"type", type}, {"lv", level}, {"x", lord.x}, {"y", lord.y}})["typeList"][0];
        return server::objectAt(lord, int(place["x"].num()), int(place["y"].num())).value_or(MapObject{});
    }
    void send(int type, const MapObject& to, const char* army = R"({"42300003":2000})") {
        (*server::Command::find(Push::setOut))(
            lord, {{"type", type}, {"state", "go"}, {"toPosX", to.x}, {"toPosY", to.y}, {"heroCode", 70019},
                      {"exploreNum", 2}, {"army", army}});
    }
    // Goes in steps of ten minutes and lets the server act after each, so that arrivals and
    // returns are handled in turn. Other lengths are rounded up: 15 minutes become 20.
    void pass(int64_t minutes) {
        for (int64_t i = 0; i < minutes; i += 10) {
            setWallTime(wallTime() + 10 * 60'000);
            server.poll();
        }
    }
    bool wasTold(int words) const {  // by mail
        const Value mails = lord.more["mails"];
        for (Value mail : mails)
            if (mail["content"].num() == words) return true;
        return false;
    }

    LocalServer server;
    // Refers into server and so has to stand below it: members are set up in the order of their
    // declaration.
    server::Player& lord = server.player();
};

TEST_F(Countryside, AMonsterOfEachLevelIsFound) {
    for (int level = 1; level <= 30; ++level) {
        const MapObject monster = find(MapObject::monster, level);
        EXPECT_EQ(monster.type, MapObject::monster) << level;
        EXPECT_EQ(monster.lv, level);
    }
    for (auto [beaten, level] : {std::pair{0, 1}, {17, 17}}) {
        server::strongestBeaten(lord) = beaten;
        EXPECT_EQ(find(MapObject::monster, 0).lv, level) << "where any will do, one that he can beat";
    }
}

TEST_F(Countryside, WhatHisTroopsHaveSetOutForIsNotFoundAgain) {
    const MapObject first = find(MapObject::monster, 5);
    send(server::Type::attack, first);
    const MapObject next = find(MapObject::monster, 5);
    EXPECT_EQ(next.lv, 5);
    EXPECT_NE(next.key(), first.key());
}

TEST_F(Countryside, OtherLordsGatherAndCanBeDrivenAway) {
    const auto objects = server::objectsNear(lord, lord.x, lord.y, 40);
    auto field = std::ranges::find_if(objects, [&](auto& each) {
        return each.type == MapObject::resource && !each.uid.empty() && !server::allianceIdOf(each.uid);
    });
    ASSERT_NE(field, objects.end());
    // While another lord's troops are there, gathering is refused by an exception. The hero is
    // then set free by hand, status 0, as the attack needs the same one.
    EXPECT_THROW(send(server::Type::gather, *field), server::Refused);
    lord.heros[70019].status = 0;
    const int64_t food = lord.food + lord.wood + lord.iron + lord.silver;
    send(server::Type::attack, *field);
    pass(60);
    EXPECT_GT(lord.food + lord.wood + lord.iron + lord.silver, food) << "he takes what they had gathered";
    EXPECT_EQ(server::objectAt(lord, field->x, field->y)->uid, "");
}

TEST_F(Countryside, WhoComesTooLateIsTold) {
    constexpr int GONE = 3110120;
    const MapObject monster = find(MapObject::monster, 1);
    send(server::Type::attack, monster);
    // Marked as fallen only after the troops have left, since the order was given for a monster
    // that was there; they arrive and find nothing.
    server::campaignOf(lord).fallen[monster.key()] =
        server::now() + 2 * server::ABSENCE;  // ten minutes later he is still away
    pass(10);
    EXPECT_TRUE(wasTold(GONE));
}

TEST_F(Countryside, AMonsterThatWasTrackedDownFallsOnceAndForAll) {
    MapObject den;
    // Tries one x after another until a tile has room and bears no object, so that what stands
    // there later comes from the entry in tracked. While den.x is 0 nothing has been tried, which
    // makes the first round run.
    for (int x = lord.x; !den.x || server::objectAt(lord, den.x, den.y); ++x)
        std::tie(den.x, den.y) = server::castleRoomNear(x, lord.y);
    server::campaignOf(lord).tracked[den.key()] = 1;
    send(server::Type::attack, den);
    const int64_t fight = server::campaignOf(lord).marches.begin()->second.arriveTime;
    // Seconds after the arrival: the monster is still seen at 4, gone at 8, and has not come back
    // an hour later.
    for (auto [seconds, isThere] : {std::pair{0, true}, {4, true}, {8, false}, {3600, false}}) {
        setWallTime(fight + seconds * 1000);
        server.poll();
        EXPECT_EQ(server::objectAt(lord, den.x, den.y).has_value(), isThere) << seconds;
    }
}

TEST_F(Countryside, GuardsKeepTheWeakOutOfRuins) {
    constexpr int TOO_STRONG = 3110122;
    const MapObject ruins = find(MapObject::ruins, 0);
    // The figure read is the lord's and not that of one march, so the armies have to grow from
    // call to call. The hour also brings the hero home for the next one.
    auto passed = [&](const char* army) {
        send(server::Type::explore, ruins, army);
        pass(60);
        return server.ask("User_Login")["player"]["passExploreMax"].num();
    };
    EXPECT_EQ(passed(R"({"42300003":1})"), 0);
    EXPECT_TRUE(wasTold(TOO_STRONG));
    EXPECT_EQ(passed(R"({"42300003":40})"), 1);
    EXPECT_EQ(passed(R"({"42300003":200})"), 2);
}

TEST_F(Countryside, RobberBaronsLoseWhatTheyHaveHoarded) {
    server::Event::find(90027)->hasten(0);
    const auto objects = server::objectsNear(lord, lord.x, lord.y, 60);
    auto castle = std::ranges::find(objects, MapObject::RAIDERS, &MapObject::code);
    ASSERT_NE(castle, objects.end());
    const server::Lord baron = server::findLord(castle->uid).value();
    const server::Counts safe = server::safeStock(baron.castleLevel);
    EXPECT_FALSE(server::plunder(server::stockOf(baron), safe, 1'000'000).empty());
    // With true this is the stock of a castle already plundered: just what is safe from plunder.
    EXPECT_EQ(server::stockOf(baron, true), safe) << "who comes again finds nothing";

    auto way = [this] {
        const Value place = server.ask("CS_GOTO_RESOURCE_CASTLE");
        return tileKey(int(place["x"].num()), int(place["y"].num()));
    };
    const int nearest = way();
    server::campaignOf(lord).burning[nearest] = server::now() + HOUR;
    EXPECT_NE(way(), nearest) << "the event leads where there is something left";
}

TEST_F(Countryside, SoldiersWhoFellAtACastleComeBackByAndBy) {
    auto objects = server::objectsNear(lord, lord.x, lord.y, 20);
    auto castle = std::ranges::find_if(objects, [this](auto& each) {
        return each.type == MapObject::castle && each.uid != lord.uid && !each.stateProtect &&
               !server::areAllies(lord.uid, each.uid);
    });
    ASSERT_NE(castle, objects.end());
    auto guards = [&] {
        // The garrison is built from the share of soldiers still fit at this castle, so the count
        // follows both losses and recovery.
        const double share = server::fitShare(server::campaignOf(lord), castle->key());
        const server::Side garrison = server::garrisonOf(*server::findLord(castle->uid), share);
        int64_t count = 0;
        for (auto& [code, num] : garrison.fighters[0].army) count += num;
        return count;
    };
    const int64_t all = guards();
    send(server::Type::attack, *castle, R"({"42300003":1000})");
    pass(10);
    EXPECT_LT(guards(), all) << "beating an attack back costs him some";
    EXPECT_GT(guards(), all * 3 / 4);
    pass(60);
    send(server::Type::attack, *castle);
    pass(10);
    EXPECT_LT(guards(), all / 10) << "nobody can be beaten again and again";
    pass(120);
    // With 1,000 guards at first, fewer than 100 are fit after the defeat, 400 to 600 some two
    // hours later, and 1,000 again after four.
    EXPECT_NEAR(double(guards()), double(all) / 2, double(all) / 10);
    pass(120);
    EXPECT_EQ(guards(), all);
}

TEST_F(Countryside, FieldsGrowBack) {
    pass(10);
    const MapObject field = find(10001, 0);
    const int64_t whole = field.amount;
    // Of these 10,000 half are still missing after an hour and none after two, so 5,000 grow back
    // in an hour.
    server::campaignOf(lord).taken[field.key()] = 10'000;
    EXPECT_EQ(server::objectAt(lord, field.x, field.y)->amount, whole - 10'000);
    pass(60);
    EXPECT_EQ(server::objectAt(lord, field.x, field.y)->amount, whole - 5'000);
    pass(60);
    EXPECT_EQ(server::objectAt(lord, field.x, field.y)->amount, whole);
}

TEST_F(Countryside, ALandmarkHearsSomeWishesADay) {
    const auto landmarks = server::landmarksNear(lord.x, lord.y, 60);
    auto tree = std::ranges::find(landmarks, int(MapObject::festiveTree), &MapObject::type);
    ASSERT_NE(tree, landmarks.end());
    auto left = [&] { return server.ask("GET_CHRITREE_WISHING_REMAIN_NUM")["remainNum"].num(); };
    EXPECT_EQ(left(), 3);
    send(server::Type::scout, *tree);
    // The wish counts as soon as the troops set out; the answer comes by mail, once they have had
    // time to arrive.
    EXPECT_EQ(left(), 2);
    pass(20);
    EXPECT_TRUE(wasTold(6403035));
}

TEST(Terrain, ACliffThatNobodySeesBlocksNothing) {
    // Each of these tiles must count as free ground. The text tells how its cliff faces and is
    // printed if the check fails.
    for (auto [x, y, what] : {std::tuple{394, 396, "looks away"}, {383, 415, "looks to the left"},
             {384, 413, "looks aside"}, {397, 397, "looks aside"}})
        EXPECT_TRUE(TileMap::get("world/WorldMap").isSpace(x, y)) << what;
}
