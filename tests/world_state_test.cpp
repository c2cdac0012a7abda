/*
 * Feeds map lists, server pushes and canned replies to the shared proxies, then checks both what
 * these hold and what they tell the scene. The callbacks given in openMap append short words to
 * one string, so a test can compare which calls were made and in what order. Most input is built
 * by small helpers that mimic the server's two forms: flat lists, where the position gives the
 * meaning, and records with named fields. Tests of drawing call openMap first, as the callbacks
 * are set there; those of the palace, watchtower, territory, help and event do without a scene.
 * Time comes from NOW, and moves when a test sets the server's time or advances the timers.
 */
#include "model/allianceevent.h"
#include "model/building.h"
#include "model/help.h"
#include "model/hospital.h"
#include "model/location.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/palace.h"
#include "model/system.h"
#include "model/territory.h"
#include "model/user.h"
#include "model/watchtower.h"
#include "model/worker.h"
#include "model/world.h"
#include "tests/fakeserver.h"
#include "tests/heard.h"
#include "tests/now.h"

#include <gtest/gtest.h>

using namespace proxy;

// The player is "me" in alliance 7 unless a test changes it. Objects and marches with that uid or
// guildId count as his own, while "ada" and alliance 8 stand for others.
class WorldState : public testing::Test {
protected:
    WorldState() {
        UserProxy::uid = "me";
        userProxy.guildId = 7;
    }

    // What the map and the marches' scene are told, in short.
    void openMap() {
        // Map objects are told by key, not by id. In row 0 the key equals x, so most tests of
        // drawing put their objects at y 0: the castle with id 3 at (4, 0) is told as "+4".
        worldProxy.setWorld(
            scene, {
                       .updateObjects =
                           [this](auto& gone, auto& come) {
                               for (int key : gone) told += fmt::format("-{} ", key);
                               for (int key : come) told += fmt::format("+{} ", key);
                           },
                       .addObject = [this](auto& object, bool moved) { tell(moved ? "arrives" : "add", object.key()); },
                       .removeObject = [this](int key) { tell("remove", key); },
                       .refreshObject = [this](auto& object) { tell("refresh", object.key()); },
                       .onMigrate = [this](int x, int y) { told += fmt::format("migrate {},{} ", x, y); },
                   });
        // The marches get the same owner as the map but callbacks of their own, which tell march
        // ids. Both write to one string, so the order between map and marches shows as well.
        marchProxy.setWorld(
            scene, {
                       .updateTiles = [this] { told += "reload "; },
                       .checkAndUpdate = [this](int x, int y) { told += fmt::format("check {},{} ", x, y); },
                       .addTip = [this](auto& march) { tell("+tip", march.id); },
                       .removeTip = [this](auto& march) { tell("-tip", march.id); },
                       .addTrack = [this](auto& march) { tell("+track", march.id); },
                       .removeTrack = [this](auto& march) { tell("-track", march.id); },
                   });
    }
    void tell(std::string_view what, int64_t id) { told += fmt::format("{} {} ", what, id); }
    // Clearing first leaves out whatever the preparation of a test has told, so the result holds
    // just the calls made during act.
    std::string toldBy(const std::function<void()>& act) {
        told.clear();
        act();
        return told;
    }

    // A map object as the flat list has it, with what follows for its type.
    static std::vector<Value> object(
        int id, int x, int y, int type, std::vector<Value> tail = {}, int size = 1, const char* uid = "") {
        // These 15 values come first for each type, and the tail starts at index 15. Tests change
        // single values by index: 6 is the type, 9 the amount, 13 the shield. A value added or
        // dropped here shifts them all.
        std::vector<Value> values{id, x, y, size, 10001, uid, type, 0, 3, 500, "{}", "{}", 0, 0, 0};
        values.insert(values.end(), tail.begin(), tail.end());
        return values;
    }
    // The size of 2 makes a castle cover four tiles, from (x, y) to (x + 1, y + 1). With the 15
    // values before it, "ABC" has index 18 and the flag "fr" index 20.
    static std::vector<Value> castle(int id, int x, int y, const char* uid) {
        return object(id, x, y, MapObject::castle, {"Ada", 2, 0, "ABC", 12, "fr", 1}, 2, uid);
    }
    // The number of objects comes first, then their values without separators. The reader finds
    // the next object by the length that belongs to the type, so a tail of the wrong length would
    // spoil those after it.
    static Value mapOf(const std::vector<std::vector<Value>>& objects) {
        std::vector<Value> list{int(objects.size())};
        for (auto& each : objects) list.insert(list.end(), each.begin(), each.end());
        return Value::list(list);
    }

    // Times are in milliseconds and end in 999 to show that they are cut to whole seconds, not
    // rounded: 1999 has to become 1.
    static Value march(int id, const char* uid, const char* state, int type = March::gather, Value more = {}) {
        Value record{{"id", id}, {"uid", uid}, {"state", state}, {"type", type}, {"fromPosX", 5}, {"fromPosY", 6},
            {"toPosX", 10}, {"toPosY", 20}, {"massTime", 1999}, {"goTime", 2999}, {"arriveTime", 3999},
            {"workEndTime", 4999}, {"backTime", 5999}};
        // The extra fields are set last and so replace a default of the same name.
        for (auto [key, value] : more.members()) record = record.with(key, value);
        return record;
    }
    static void push(const Value& march) { dispatchPush(12002, march); }
    // The reply of World_Login.
    static Value listOf(const std::vector<Value>& marches) {
        // Unlike the map's list, this one has no count in front. Each march takes as many values
        // as there are field names, so a field it lacks becomes 0; leaving it out would shift all
        // later ones.
        std::vector<Value> list;
        for (auto& each : marches)
            for (auto key : March::fieldNames()) list.push_back(each[key] ? each[key] : Value(0));
        return Value::list(list);
    }

    FakeServer server;
    Owner scene;
    std::string told;
};

TEST_F(WorldState, TheMapKnowsWhatCoversATile) {
    openMap();
    worldProxy.setData(mapOf({
        object(1, 3, 4, MapObject::resource),
        castle(2, 10, 10, "ada"),
        object(3, 30, 30, MapObject::fortress, {7, 2, "ABC", 4}),
        object(4, 40, 40, MapObject::trebuchet, {7, 2, Value{{"occupyId", "ada"}, {"flag", 3}}}),
        object(5, 50, 50, MapObject::worldBoss, {NOW * 1000 + 5999, 100, 40}),
        object(6, 1200, 1200, MapObject::camp, {}, 2),
        object(7, 1201, 0, MapObject::camp),
        object(8, 60, 60, MapObject::camp, {}, 5000),
        object(9, 70, 70, MapObject::mine, {7, 1, "ABC"}),
    }));
    // A castle of size 2 at (10, 10) has to be found from each of its four tiles, while x 12 is
    // already outside.
    for (auto [x, y] : {std::pair(10, 10), {11, 10}, {10, 11}, {11, 11}}) {
        ASSERT_TRUE(worldProxy.getObject(x, y)) << x << "," << y;
        EXPECT_EQ(worldProxy.getObject(x, y)->userflag, "fr");
    }
    EXPECT_FALSE(worldProxy.getObject(12, 10));
    EXPECT_EQ(worldProxy.getObject(30, 30)->serialNum, 4);
    EXPECT_EQ(read<Occupier>(worldProxy.getObject(40, 40)->occupyInfo).flag, 3);
    // 5999 milliseconds after NOW are cut to 5 seconds.
    EXPECT_EQ(worldProxy.getObject(50, 50)->expireTime, NOW + 5);
    // With size 2 this camp reaches past the last tile, 1200, on both axes. It is kept for the
    // tile that lies on the map.
    EXPECT_EQ(worldProxy.getObject(1200, 1200)->id, 6);
    EXPECT_FALSE(worldProxy.getObject(0, 1));  // the row after 1200, 0
    EXPECT_FALSE(worldProxy.getObject(60, 60));
    // The mine comes last in the list, so finding it shows that the refused camps before it were
    // still read to their full length.
    EXPECT_EQ(worldProxy.getObject(70, 70)->guildId, 7);

    // The list promises three objects but doesn't hold even one in full. What was on the map goes
    // all the same.
    worldProxy.setData(Value::list({3, 1, 2}));  // cut off
    EXPECT_FALSE(worldProxy.getObject(3, 4));
}

TEST_F(WorldState, TheMapDrawsOnlyWhatChanged) {
    openMap();
    auto field = object(1, 1, 0, MapObject::resource), other = object(2, 2, 0, MapObject::resource);
    EXPECT_EQ(toldBy([&] { worldProxy.setData(mapOf({field, other, castle(3, 4, 0, "ada")})); }), "+1 +2 +4 ");
    field[9] = 400;  // its amount
    other[6] = MapObject::monster;
    auto shielded = castle(3, 4, 0, "ada");
    shielded[13] = 1;
    // A new amount is stored without drawing the field again. A new type or a shield changes the
    // looks, so these objects are removed and added under the same key.
    EXPECT_EQ(toldBy([&] { worldProxy.setData(mapOf({field, other, shielded})); }), "-2 -4 +2 +4 ");
    EXPECT_EQ(worldProxy.getObject(1, 0)->amount, 400);
    auto leaves = shielded;
    leaves[18] = "";  // his alliance
    // Unlike setData, update leaves alone what its list doesn't name: objects 1 and 2 are still
    // there to be removed at the end.
    EXPECT_EQ(toldBy([&] { worldProxy.update({}, mapOf({leaves})); }), "-4 +4 ");
    // No list at all changes nothing, whereas a list with the count 0, as in the next line,
    // empties the map.
    EXPECT_EQ(toldBy([&] { worldProxy.setData({}); }), "");
    EXPECT_EQ(toldBy([&] { worldProxy.setData(mapOf({})); }), "-1 -2 -4 ");

    worldProxy.clear();
    EXPECT_EQ(toldBy([&] { worldProxy.setData(mapOf({field})); }), "");  // a late reply
    EXPECT_FALSE(worldProxy.getObject(1, 0));
}

TEST_F(WorldState, PushesChangeSingleObjects) {
    openMap();
    worldProxy.setData(mapOf({castle(1, 10, 0, "ada"), object(2, 20, 0, MapObject::resource),
        object(3, 30, 0, MapObject::worldBoss, {0, 100, 100})}));
    Value moved{{"id", 1}, {"x", 20}, {"y", 0}, {"size", 2}, {"type", 3}, {"uid", "ada"}};
    // The castle lands on a tile that is taken, so the resource at 20 has to go before the castle
    // arrives there. Its old tiles become free, also (11, 1), which it covered by its size.
    EXPECT_EQ(toldBy([&] { dispatchPush(12008, {{"migrateInfo", moved}}); }), "remove 10 remove 20 arrives 20 ");
    EXPECT_FALSE(worldProxy.getObject(11, 1));
    EXPECT_EQ(worldProxy.getObject(21, 1)->id, 1);

    EXPECT_EQ(toldBy([&] { dispatchPush(12010, {{"objectInfo", moved.with("userflag", "de")}}); }), "refresh 20 ");
    EXPECT_EQ(worldProxy.getObject(20, 0)->userflag, "de");
    // The type differs from that of the castle at key 20, so the scene isn't told to refresh it.
    EXPECT_EQ(toldBy([&] { dispatchPush(12010, {{"objectInfo", moved.with("type", 9)}}); }), "");

    Value damage{{"x", 30}, {"y", 0}, {"maxHp", 100}, {"curentHp", 60}, {"damage", 40}};
    EXPECT_EQ(heard(notice::UPDATE_WORLD_BOSS, [&] { dispatchPush(12013, damage); }), 1);
    EXPECT_EQ(worldProxy.getObject(30, 0)->curentHp, 60);
    // No boss stands at (31, 0), so the damage changes nothing and no notice goes out.
    EXPECT_EQ(heard(notice::UPDATE_WORLD_BOSS, [&] { dispatchPush(12013, damage.with("x", 31)); }), 0);
}

TEST_F(WorldState, ThePlayersCastleMoves) {
    userProxy.x = 10, userProxy.y = 0;
    openMap();
    worldProxy.setData(mapOf({castle(1, 10, 0, "me"), object(2, 20, 0, MapObject::resource)}));
    Value moved{{"id", 1}, {"x", 20}, {"y", 0}, {"size", 2}, {"type", 3}, {"uid", "me"}};
    // The player's own castle is taken from its old tile, but the scene hears of a migration
    // instead of an arrival. The new place is kept in his location, and the map still has object 2
    // at (20, 0).
    EXPECT_EQ(toldBy([&] { dispatchPush(12008, {{"migrateInfo", moved}}); }), "remove 10 migrate 20,0 ");
    EXPECT_TRUE(worldProxy.isMyLocation(20, 0));
    EXPECT_EQ(worldProxy.getObject(20, 0)->id, 2);
    // The middle of a castle of size 2: its four tiles have their centres at 20 and 21, and at 0
    // and 1, which gives (20.5, 0.5).
    EXPECT_EQ(worldProxy.getMyTile(), (Vec2{20.5, 0.5}));

    worldProxy.clear();  // in the city, too
    dispatchPush(12008, {{"migrateInfo", moved.with("x", 40)}});
    EXPECT_TRUE(worldProxy.isMyLocation(40, 0));
}

TEST_F(WorldState, SearchesGoOnToTheNextObject) {
    openMap();
    std::vector<std::vector<Value>> camps{object(1, 9, 9, MapObject::camp), object(2, 5, 5, MapObject::camp)};
    worldProxy.setData(mapOf(camps));
    // Each search goes on after the last hit and starts over at the end. The camp at (9, 9) comes
    // first although (5, 5) is nearer to the corner, so the position doesn't decide.
    for (int id : {1, 2, 1}) EXPECT_EQ(worldProxy.searchItemByType(MapObject::camp)->id, id);
    worldProxy.setData(mapOf(camps));
    EXPECT_EQ(worldProxy.searchItemByCode(10001)->id, 1);
    EXPECT_FALSE(worldProxy.searchItemByType(MapObject::ruins));
}

TEST_F(WorldState, AllianceBuildingsComeAfterTheirRecords) {
    openMap();
    // A fortress in the flat form of 16 values: the id 5 at index 1, the alliance 7 at index 2.
    // The push alone doesn't bring this record; it makes the proxy ask for it.
    server.replies["Get_Fortress"] = {
        {"info", Value::list({"u", 5, 7, "ABC", 1, "Keep", 2, 0, 0, 0, 30, 30, 0, 9, 9, 0})}};
    server.replies["Get_Mine"] = {{"guildMine", Value{{"code", 10008}}}};
    Value built{{"id", 5}, {"x", 30}, {"y", 0}, {"type", 6}, {"guildId", 7}};
    EXPECT_EQ(toldBy([&] { dispatchPush(17006, {{"guildCastleInfo", built}}); }), "arrives 30 ");
    EXPECT_TRUE(territoryProxy.getFortress(5));
    dispatchPush(17010, {{"guildMineInfo", built.with("type", 7)}});
    EXPECT_EQ(territoryProxy.getMine().code, 10008);

    // Forgets the requests made for the player's own alliance, so that the check below sees just
    // those caused by the push for alliance 8. That building is drawn, but its record isn't asked
    // for.
    server.sent.clear();
    EXPECT_EQ(toldBy([&] {
        dispatchPush(17010, {{"guildMineInfo", built.with("guildId", 8)}});
    }),
        "remove 30 arrives 30 ");
    EXPECT_TRUE(server.sent.empty());
}

TEST_F(WorldState, MarchesAreDrawnByTheirState) {
    openMap();
    // The times are the march's own in seconds: "go" runs from goTime 2999 to arriveTime 3999,
    // hence 2 to 3. staying is the id found at the target, 1 while the march stands there and 0
    // while it is on the road.
    struct {
        const char *state, *told;
        int64_t start, end, staying;
    } cases[] = {
        {"mass", "+tip 1 ", 1, 2, 0},
        {"go", "+tip 1 +track 1 reload ", 2, 3, 0},
        {"work", "+tip 1 -track 1 check 10,20 ", 3, 4, 1},
        {"explore", "+tip 1 -track 1 ", 3, 4, 1},
        {"camp", "+tip 1 -track 1 check 10,20 ", 0, 0, 1},
        {"dancing", "", 0, 0, 1},
        {"back", "+tip 1 +track 1 check 10,20 ", 4, 5, 0},
    };
    for (auto& each : cases) {
        EXPECT_EQ(toldBy([&] { push(march(1, "me", each.state)); }), each.told) << each.state;
        EXPECT_EQ(marchProxy.getActionId(10, 20), each.staying) << each.state;
        // An unknown state is passed over and leaves the march as the case before set it, so
        // "camp" still holds the target and there are no times to compare.
        if (std::string_view(each.told).empty()) continue;
        EXPECT_EQ(marchProxy.getMarch(1)->startTime, each.start) << each.state;
        EXPECT_EQ(marchProxy.getMarch(1)->endTime, each.end) << each.state;
    }
    EXPECT_EQ(toldBy([&] { push(march(1, "me", "back")); }), "check 10,20 ");  // it is drawn already
    // The push names 0 as its target's x, and yet the march is found by its id, removed and
    // reported with a toast.
    EXPECT_EQ(heard(notice::TOAST, [&] { push(march(1, "me", "returned").with("toPosX", 0)); }), 1);
    EXPECT_FALSE(marchProxy.getMarch(1));
    EXPECT_FALSE(marchProxy.getAction(10, 20));
    EXPECT_EQ(toldBy([&] { push(march(1, "me", "del")); }), "");
    EXPECT_EQ(toldBy([&] { push(march(2, "ada", "go")); }), "+track 2 ");
    // A target at x 1201 is off the map, and the record in the next line lacks its owner and
    // target. Neither draws anything.
    EXPECT_EQ(toldBy([&] { push(march(3, "me", "go").with("toPosX", 1201)); }), "");
    EXPECT_EQ(toldBy([&] { push(Value{{"id", 3}, {"state", "go"}}); }), "");
}

TEST_F(WorldState, TheServersListReplacesTheMarches) {
    openMap();
    auto load = [&](const std::vector<Value>& marches) { return toldBy([&] { marchProxy.setData(listOf(marches)); }); };
    // What the server says of "isMySelf" doesn't count.
    EXPECT_EQ(load({march(1, "me", "go"), march(2, "ada", "go", 1, {{"isMySelf", true}}), march(3, "ada", "work")}),
        "+tip 1 +track 1 +track 2 -track 3 ");
    // Only the player's marches count, so it is 1 although three are known.
    EXPECT_EQ(marchProxy.getCount(), 1);
    EXPECT_EQ(marchProxy.getAction(10, 20, "work")->id, 3);
    EXPECT_EQ(marchProxy.getMyAction(10, 20)->id, 1);

    Value collects = march(1, "me", "work", March::collect);
    // March 3 is missing from the new list and loses its track. March 2 is unchanged and isn't
    // drawn twice.
    EXPECT_EQ(load({collects, march(2, "ada", "go")}), "+tip 1 -track 1 -track 3 ");
    // Collecting begins on arrival: arriveTime 3999 gives 3.
    EXPECT_EQ(marchProxy.getCollectBeginTime(), 3);

    std::vector<Value> cut;
    for (Value each : listOf({march(4, "ada", "go"), march(5, "ada", "go")})) cut.push_back(each);
    // Three values short, the second march is incomplete and is dropped, while the first is still
    // read.
    cut.resize(cut.size() - 3);
    EXPECT_EQ(readMarches(Value::list(cut)).size(), 1u);
    EXPECT_NE(load({}).find("-tip 1 -track 1"), std::string::npos);
    EXPECT_EQ(marchProxy.getCount(), 0);
    // Both marches have the same target. The ids are swapped in the second round to show that the
    // state decides and not the smaller id.
    for (int guard : {1, 2}) {
        load({march(guard, "me", "guildGuard"), march(3 - guard, "me", "back")});
        EXPECT_EQ(marchProxy.getMyAction(10, 20)->id, guard) << "the other is on its way home";
    }
}

TEST_F(WorldState, ThePlayersMarchesOutliveTheMap) {
    openMap();
    push(march(1, "me", "go"));
    push(march(2, "ada", "go"));
    // Leaving the map forgets the marches of others but keeps the player's, which go on changing
    // with nothing drawn. Pushes about others are ignored until a scene is set again.
    marchProxy.clear();
    EXPECT_EQ(marchProxy.getCount(), 1);
    EXPECT_FALSE(marchProxy.getMarch(2));
    EXPECT_EQ(toldBy([&] { push(march(1, "me", "work")); }), "");
    push(march(2, "ada", "go"));
    EXPECT_FALSE(marchProxy.getMarch(2));
    openMap();
    EXPECT_EQ(toldBy([&] { marchProxy.setData(listOf({march(1, "me", "work")})); }), "+tip 1 -track 1 ");
    push(march(1, "me", "returned"));
    EXPECT_EQ(marchProxy.getCount(), 0);

    {
        // This owner ends with the block, before the next push. The march has to be kept and
        // counted even so.
        Owner closed;
        marchProxy.setWorld(closed, {});
    }
    push(march(3, "me", "go"));  // calls nothing of the closed scene
    EXPECT_EQ(marchProxy.getCount(), 1);
}

TEST_F(WorldState, ThePlayerRidesWithARally) {
    openMap();
    // massArmy is JSON inside a text, keyed by uid. As "me" is among the keys, ada's march counts
    // as the player's too, but just on the way there: going back it loses its tip and leaves the
    // count.
    Value members{{"massArmy", R"({"me": {"army": "{}"}})"}, {"massActionId", 8}};
    EXPECT_EQ(toldBy([&] { push(march(9, "ada", "go", March::rally, members)); }), "+tip 9 +track 9 ");
    EXPECT_TRUE(marchProxy.getMarch(9)->isMySelf);
    EXPECT_EQ(toldBy([&] { push(march(9, "ada", "back", March::rally, members)); }), "-tip 9 +track 9 ");
    EXPECT_EQ(marchProxy.getCount(), 0);
    EXPECT_EQ(toldBy([&] {
        // The text breaks off in the middle of a key, so the player isn't taken for a member. The
        // march is drawn like anybody's.
        push(march(10, "ada", "go", March::palace, {{"massArmy", "{\"me"}, {"massActionId", 8}}));
    }),
        "+track 10 ");

    // Who leaves a rally shows his way home a little later, if he is still on it.
    push(march(11, "ada", "back", March::joinRally));
    push(march(12, "ada", "back", March::joinRally));
    push(march(12, "ada", "returned", March::joinRally));
    // The delay lies between 4.9 and 5.1 seconds. March 12 has returned by then, so 11 alone gets
    // its track.
    EXPECT_EQ(toldBy([&] { advanceTimers(4.9); }), "");
    EXPECT_EQ(toldBy([&] { advanceTimers(0.2); }), "+track 11 ");

    EXPECT_TRUE(marchProxy.getMarch(10));
    dispatchPush(Push::thrownOut, {});
    EXPECT_FALSE(marchProxy.getMarch(10)) << "the rallies of those whom he has left are no longer his";
}

TEST_F(WorldState, ThePalaceAndTheHonorCitiesHaveHolders) {
    // The type comes from the coordinates alone, as no map has been loaded here.
    EXPECT_EQ(getObjectType(599, 599), MapObject::palace);
    EXPECT_EQ(getObjectType(601, 605), MapObject::trebuchet);
    EXPECT_EQ(getObjectType(605, 599), 0);

    EXPECT_FALSE(palaceProxy.isPeace() || palaceProxy.isSelf());
    // The palace is the player's if he holds it himself, even without an alliance, or if someone
    // of his alliance does. Two zeros don't make a common alliance, and without a holder the guild
    // id doesn't count.
    struct {
        const char* holder;
        int guild, own;
        bool self;
    } cases[] = {
        {"me", 0, 0, true}, {"ada", 7, 7, true}, {"ada", 8, 7, false}, {"ada", 0, 0, false}, {"", 7, 7, false}};
    for (auto& each : cases) {
        userProxy.guildId = each.own;
        Value record{{"type", 8}, {"state", 2}, {"guildId", each.guild}, {"countDown", 60},
            {"occupyInfo", Value{{"occupyId", each.holder}}}};
        dispatchPush(12009, {{"kingdomInfo", record}});
        EXPECT_EQ(palaceProxy.isSelf(), each.self) << each.holder << each.guild;
    }
    EXPECT_EQ(palaceProxy.getData()->stateEndTime, NOW + 60);
    EXPECT_TRUE(palaceProxy.isOccupied());

    for (int i = 0; i < 3; ++i) spaProxy.getData();
    EXPECT_EQ(server.sent.size(), 1u);  // who tells nothing isn't asked all the time
    // A minute later the proxy may ask again, and this time a reply is ready.
    proxy::systemProxy.setServerTime(NOW + 60);
    server.sent.clear();
    // "count" stands among the cities without being one and has to be skipped. One position comes
    // as text and the other as a number; both are read.
    server.replies["CS_FAMOUS_CITY_GET_INFO"] =
        Value::parse(R"({"cities": {"1": {"posX": "600", "posY": 900, "state": 1, "delay": 5001}, "count": 4}})");
    spaProxy.getData();
    ASSERT_EQ(spaProxy.getData().size(), 1u);
    EXPECT_EQ(server.sent.size(), 1u);
    spaProxy.updateData(600, 900, "special", "first");
    EXPECT_EQ(spaProxy.getCity(600, 900)->firstRewards.text(), "first");
    // The delay is rounded up, so 5001 milliseconds make 6 seconds.
    EXPECT_EQ(spaProxy.getCity(600, 900)->stateEndTime, proxy::now() + 6);
    auto* city = SpaProxy::getHonorCity(600, 900);
    // The key is made of both coordinates, each filled up to four digits: 0600 and 0900.
    EXPECT_EQ(fmt::format("{} {} {}", int(city->name), city->index, city->key), "122288 2 06000900");
    EXPECT_FALSE(SpaProxy::getHonorCity(601, 900));
}

TEST_F(WorldState, TheWatchtowerReportsWhoComes) {
    // Each march has the same actionId, so the tests tell them apart by uid and type.
    auto incoming = [](const char* uid, int type, int guild, int seconds) {
        return Value{
            {"uid", uid}, {"actionId", 1}, {"type", type}, {"guildId", guild}, {"arriveTime", (NOW + seconds) * 1000}};
    };
    auto add = [&](const Value& march) { dispatchPush(17002, march); };
    watchtowerProxy.ignore();
    // Marches that come in end the player's ignoring. This one arrived a second ago, so it is no
    // longer listed, but it still counts as an action until push 17004 removes it.
    add(incoming("foe", 2, 8, -1));
    EXPECT_FALSE(watchtowerProxy.isIgnore());
    EXPECT_TRUE(watchtowerProxy.getData().empty());  // it has arrived
    EXPECT_TRUE(watchtowerProxy.hasAction()) << "until the server takes it back";
    dispatchPush(17004, incoming("foe", 2, 8, -1));
    EXPECT_FALSE(watchtowerProxy.hasAction());
    add(incoming("friend", 7, 7, 30));
    add(incoming("late", 7, 7, 90));
    // Of two friendly marches the later one wins, 90 seconds against 30.
    EXPECT_EQ(watchtowerProxy.getEffectiveAction()->uid, "late");

    add(incoming("bandit", 2, 8, 40));
    add(incoming("bandit", 8, 8, 50));
    add(incoming("bandit", 8, 8, 60));  // the same rally, changed
    // The bandit arrives before "late" does and is chosen nevertheless, so the arrival isn't all
    // that counts.
    EXPECT_EQ(watchtowerProxy.getEffectiveAction()->uid, "bandit");
    add(incoming("bandit", 2, 8, 40));  // which the login has told before
    // friend, late and two of the bandit: type 2 told twice is one entry, and so is type 8.
    EXPECT_EQ(watchtowerProxy.getData().size(), 4u);
    dispatchPush(17004, incoming("bandit", 2, 8, 40));
    EXPECT_EQ(watchtowerProxy.getData().size(), 3u);
    dispatchPush(17004, incoming("no one", 2, 8, 40));
    EXPECT_EQ(watchtowerProxy.getData().size(), 3u);
}

TEST_F(WorldState, BookmarksAreSortedByKind) {
    locationProxy.setData(Value::parse(R"([{"x": 1, "y": 2, "type": 3, "name": "foe"}, {"x": 3, "y": 4, "type": 1},
                                           {"x": -3, "y": 4, "type": 1}, {"x": 5, "y": 6, "type": 9}])"));
    // The entry at x -3 is dropped, which also leaves a single favorite. The one of type 9 stays
    // in the whole list.
    EXPECT_EQ(locationProxy.get().size(), 3u);
    EXPECT_EQ(locationProxy.get(Bookmark::favorite).size(), 1u);
    EXPECT_EQ(locationProxy.get(Bookmark::enemy)[0].name, "foe");
    EXPECT_TRUE(locationProxy.get(Bookmark::friendly).empty());
}

TEST_F(WorldState, TheTerritoryDecidesWhatCanBeBuilt) {
    auto fortress = [](int id, int guild, int x, int state) {
        return std::vector<Value>{"u", id, guild, "ABC", 1, "Keep", state, 0, 0, 0, x, 100, 0, 9, 9, 0};
    };
    std::vector<Value> list = fortress(1, 7, 100, 1);
    auto second = fortress(2, 8, 200, 2);
    list.insert(list.end(), second.begin(), second.end());
    // The start of a third record that never follows; the two complete ones have to be read
    // regardless.
    list.push_back("u");
    EXPECT_FALSE(territoryProxy.hasFortresses());
    territoryProxy.setFortresses(Value::list(list));
    EXPECT_EQ(territoryProxy.getAllianceFortresses().size(), 1u);
    EXPECT_TRUE(territoryProxy.isAllianceFortress(100, 100));
    EXPECT_FALSE(territoryProxy.isAllianceFortress(200, 100));
    // Both 113 and 87 are 13 tiles from the fortress at (100, 100), which is too near. 14 tiles
    // along one axis are enough, even with no distance on the other.
    EXPECT_FALSE(territoryProxy.buildFortressAvailable(113, 87));
    EXPECT_TRUE(territoryProxy.buildFortressAvailable(114, 100));

    EXPECT_FALSE(territoryProxy.canBuildMine());
    // The same id replaces the old record, so the fortress is now at x 120 and no longer at 100.
    // State 2 is what lets a mine be built; the fortress of alliance 8 had it before and didn't
    // help.
    territoryProxy.addFortress({{"castleId", 1}, {"guildId", 7}, {"posX", 120}, {"posY", 100}, {"state", 2}});
    EXPECT_FALSE(territoryProxy.isAllianceFortress(100, 100));
    EXPECT_TRUE(territoryProxy.canBuildMine());
    territoryProxy.setMine({{"code", 10008}});
    EXPECT_FALSE(territoryProxy.canBuildMine());

    std::vector<Value> members;
    for (int uid = 1; uid <= 60; ++uid) members.push_back({{"uid", uid}, {"force", 200000}});
    userProxy.setGuildInfo({{"members", Value::list(members)}, {"guildSnowmanValue", 168000},
        {"skill", R"({"250000": {"level": 30}, "250001": {"level": 9}})"}});
    EXPECT_TRUE(territoryProxy.canBuildFortress(2).allowed);
    auto third = territoryProxy.canBuildFortress(3);
    EXPECT_FALSE(third.allowed);
    ASSERT_EQ(third.conditions.size(), 3u);
    // The sum of the skill levels, 30 and 9.
    EXPECT_EQ(third.conditions[2].currentValue, 39);
    EXPECT_TRUE(territoryProxy.canBuildSnowMan().allowed);
    territoryProxy.setSnowMan({{"code", 10014}});
    EXPECT_FALSE(territoryProxy.canBuildSnowMan().allowed);
}

TEST_F(WorldState, HelpShortensAJob) {
    userProxy.setGuildInfo({{"name", "Lions"}, {"members", Value::list({Value{{"uid", "ada"}, {"name", "Ada"}}})}});
    int site = 20;
    // The sites are numbered in this order: farm 20, college 21, blacksmith 22. The checks below
    // rely on these ids.
    for (int code : {building::farm, building::college, building::blacksmith})
        buildingProxy.setBuilding({{"id", site}, {"code", code}, {"location", site}}), ++site;
    proxy::workerProxy.setWorker({{"id", 1}, {"buildingId", 20}, {"workEndTime", (NOW + 90) * 1000}});
    std::string toast;
    Owner ear;
    listen(&ear, notice::TOAST, [&](const Value& data) { toast = data["text"].text(); });
    auto help = [&](const char* uid, int type, int task) {
        // Without this the toast of the help before would remain, and help that shows none
        // couldn't be told from it.
        toast.clear();
        dispatchPush(14002, {{"helpUid", uid}, {"type", type}, {"taskId", task}, {"time", NOW * 1000 + 1}, {"level", 4},
                                {"equipCode", 500000}});
        return toast;
    };
    // For type 1 the task is the building's id. The one millisecond past NOW is rounded up to a
    // second, and the worker busy at the farm is freed at the same time as the building.
    EXPECT_EQ(help("ada", 1, 20), "Ada helped you to reach level 4: Farm");
    EXPECT_EQ(buildingProxy.getBuildingById(20)->endUpgradeTime, NOW + 1);
    EXPECT_EQ(proxy::workerProxy.getNormalWorker()->workEndTime, NOW + 1);
    // "gone" isn't among the members, so the alliance's name takes the place of the helper's.
    EXPECT_EQ(help("gone", 2, 0), "Lions helped you to treat the wounded");
    EXPECT_EQ(healProxy.getTreatEndTime(), NOW + 1);
    // This task isn't a building's id; the time goes to the college. Type 4 goes to the blacksmith
    // in the same way.
    EXPECT_NE(help("ada", 3, 700100), "");
    EXPECT_EQ(buildingProxy.getBuildingById(21)->studyEndTime, NOW + 1);
    EXPECT_NE(help("ada", 4, 0), "");
    EXPECT_EQ(buildingProxy.getBuildingById(22)->workEndTime, NOW + 1);
    // There is no building 99, so nothing is shown.
    EXPECT_EQ(help("ada", 1, 99), "");
}

TEST_F(WorldState, TheAllianceEventGoesOnByTheClock) {
    allianceEventProxy.setData(15, (NOW + 10) * 1000);
    EXPECT_EQ(allianceEventProxy.getStage(), 5);
    EXPECT_EQ(allianceEventProxy.getEventEndTime(), NOW + 10);
    // Reaching the end time is enough to change the stage, without new data from the server. The
    // next end is then a day later, 86400 seconds.
    systemProxy.setServerTime(NOW + 10);
    EXPECT_EQ(allianceEventProxy.getStage(), 0);
    EXPECT_EQ(allianceEventProxy.getEventEndTime(), NOW + 10 + 86400);
    allianceEventProxy.setData({}, {});
    EXPECT_EQ(allianceEventProxy.getStage(), 1);
}
