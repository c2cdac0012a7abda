// The battle field: the player enters it, moves, fights and leaves.
#include "server/field/field.h"

#include "hud/hud.h"
#include "model/alliance.h"
#include "model/chat.h"
#include "model/global.h"
#include "model/goods.h"
#include "server/activity/activities.h"
#include "server/world/marches.h"
#include "tests/marches.h"
#include "ui/doors/alliance.h"
#include "ui/doors/lord.h"
#include "ui/doors/popups.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "world/menu.h"

using proxy::userProxy, proxy::worldProxy;

// Puts the player on the battle field and checks that the server and the client agree on what
// happens there. Before a test the constructor asks to join, stores the place the server gave and
// opens the map; the test then sends orders or taps through the screens. The player has two places
// at once: userProxy.x and y stay in the kingdom, while home() is the place on the field. An order
// goes out on the field when withField() wraps it and otherwise in the kingdom, which decides the
// map whose march list shows it.
class Field : public Marches {
protected:
    Field() {
        // Stored before the map opens, since home() and the places reckoned from it read this
        // record.
        userProxy.setBattleField(server.ask("SERVERS_WAR_APPLY")["battleField"]);
        enter();
    }
    ~Field() override { server.ask("SYN_LOCALIZE_PLAYER_INFO"); }  // the next test's lord looks at no map yet
    void enter() {
        leaveCity();
        client.wait(1.5);  // the cover burns away
    }
    // Needs an open map, as live() is followed without a check.
    static WorldCamera& camera() { return TileMenus::live()->camera; }
    static Tile home() { return {userProxy.getBattleField().x, userProxy.getBattleField().y}; }
    // The weakest lord's castle near the player's; with shields it can't be attacked.
    static const MapObject* rival() {
        constexpr int REACH = 14;
        const MapObject* weakest = nullptr;
        for (int dy = -REACH; dy <= REACH; ++dy)
            for (int dx = -REACH; dx <= REACH; ++dx) {
                auto* there = worldProxy.getObject(home().x + dx, home().y + dy);
                // Only a lower level replaces the one found, so among equals the first in row
                // order stays: levels 7, 5 and 5 give the second.
                if (there && there->type == MapObject::castle && relationTo(there->uid) == Relation::Other &&
                    !there->stateProtect && (!weakest || there->lv < weakest->lv))
                    weakest = there;
            }
        // Null when the square holds no such castle; the tests dereference the result at once and
        // so rely on there being one.
        return weakest;
    }
};

TEST_F(Field, IsAMapOfItsOwn) {
    EXPECT_TRUE(cls::SceneBattleField.isRunning());
    EXPECT_EQ(camera().location(), home());
    EXPECT_EQ(camera().world.map.land.width, 300);
    auto* own = worldProxy.getObject(home().x, home().y);
    ASSERT_TRUE(own);
    EXPECT_EQ(own->uid, UserProxy::uid);
    EXPECT_FALSE(robot::find("btn_search"));
    // The search starts on the player's own castle, which is taken, and so goes at least one tile
    // to the left.
    Tile free{home().x, home().y};
    while (worldProxy.getObject(free.x, free.y)) --free.x;
    // The push names a place in the kingdom. The same numbers name a free tile here, and a map
    // that took them as its own would draw her castle on it.
    server.player().push(Push::castle, {{"migrateInfo", {{"uid", "ada"}, {"x", free.x}, {"y", free.y}, {"type", 3}}}});
    client.wait(0.1);
    EXPECT_FALSE(worldProxy.getObject(free.x, free.y)) << "she has moved at home";

    // Columns run from 0 to 299, so 900 is cut to 299 while row 150 stays.
    camera().setLocation({900, 150});
    EXPECT_EQ(camera().location(), (Tile{299, 150})) << "the map ends there";
    client.wait(0.1);
    robot::tap(client.find("btn_thumb"));
    client.wait(1);
    client.tap("btn_back");
    client.wait(1);
    EXPECT_TRUE(cls::SceneBattleField.isRunning());

    userProxy.guildId = 12;
    userProxy.setGuildInfo({{"guildId", 12}});
    EXPECT_EQ(targetAt(camera().world, free).key, "space");
}

TEST_F(Field, IsWhereItsTilesLead) {
    auto go = [this](auto open) {
        open();
        client.wait(1.5);
        return camera().location();
    };
    EXPECT_EQ(go([] { openWorld({.x = 120, .y = 130}); }), (Tile{120, 130}));
    EXPECT_TRUE(cls::SceneBattleField.isRunning()) << "a place that his reports there name";
    // Column 400 lies beyond the field's 300, which sends the call to the kingdom; 120 fitted the
    // field and stayed here.
    EXPECT_EQ(go([] { openWorld({.x = 400, .y = 130}); }), (Tile{400, 130}));
    EXPECT_TRUE(cls::SceneWorld.isRunning()) << "the field has no such tile";
    EXPECT_EQ(global.toKingdomSid, userProxy.kingdom);
    EXPECT_EQ(go([] { openKingdom(server::FIELD_SID, {.x = 120, .y = 130}); }), (Tile{120, 130}));
    EXPECT_TRUE(cls::SceneBattleField.isRunning()) << "who tells of a place there names the field";

    go([] { openMonster(); });
    EXPECT_TRUE(cls::SceneWorld.isRunning()) << "the field has no monsters";
    EXPECT_FALSE(robot::find("guide_frame"));
    while (openPopup(*director().running())) director().back(), client.wait();  // who it is, and what it is good for
    // Not wrapped in withField(), so these troops march in the kingdom, where the monster is.
    send(order(March::attack, nearest(MapObject::monster, 1)));
    client.wait(0.5);
    EXPECT_TRUE(robot::find("guide_frame")) << "he is shown the way home";
}

TEST_F(Field, HasFightsOfItsOwn) {
    const Tile city{userProxy.x, userProxy.y};
    const MapObject target = *rival();
    send(userProxy.withField(order(March::attack, target)));
    ASSERT_EQ(rows().size(), 1u);
    EXPECT_EQ((Tile{march().fromPosX, march().fromPosY}), home());
    EXPECT_EQ((Tile{march().toPosX, march().toPosY}), (Tile{target.x, target.y}));

    openKingdom(userProxy.kingdom, {});
    client.wait(1.5);
    EXPECT_TRUE(cls::SceneWorld.isRunning());
    EXPECT_EQ(camera().location(), city) << "his city is still at home";
    EXPECT_TRUE(rows().empty()) << "they march elsewhere";

    enter();
    ASSERT_EQ(rows().size(), 1u);
    // The result is read on the way back, as the march is gone from the list once the troops are
    // home.
    waitFor("back");
    EXPECT_GT(march().resultState, 0);
    waitFor("");
    EXPECT_TRUE(rows().empty());
}

TEST_F(Field, AlliesGetHelpWhereTheyAre) {
    const auto castles = server::castlesOnField(server.player());
    auto found = std::ranges::find(castles, Relation::Friend, [](auto& castle) { return relationTo(castle.uid); });
    ASSERT_NE(found, castles.end());
    MapObject ally = *found;
    // The server keeps the field's castles in rows of their own, from server::FIELD on; the
    // screens show the row within the field, which placeText() needs below.
    ally.y = server::shownRow(ally.y);
    auto compose = [this](const MapObject& city, bool isFromElsewhere) {
        cls::SoldierAid.show(city, isFromElsewhere);
        client.wait(0.5);
        client.tap("btn_ok");
        client.wait(0.5);
        EXPECT_TRUE(client.sees(placeText(city.x, city.y)));
        return client.find("txt_time").shownText();
    };
    // Times of this fixed form compare as text just as they do as numbers: "00:09:59" comes before
    // "00:10:00".
    EXPECT_LT(compose(ally, false), "00:10:00");
    const auto* member = proxy::unionMemberProxy.getMemberByUid(ally.uid);
    const MapObject atHome{.x = member->x, .y = member->y, .uid = ally.uid};
    EXPECT_LT(compose(atHome, true), "00:10:00") << "from the player's own city in the kingdom";
}

TEST_F(Field, TheCityMovesThere) {
    const Tile city{userProxy.x, userProxy.y}, before = home();
    const int64_t items = proxy::goodsProxy.getGoodsNum(goods::migration);
    Tile free = before;
    // The server is asked with its own row, while the popup gets the field's. The first step
    // leaves the castle's tile before anything is tried.
    for (++free.y; !server::cityFits(server.player(), free.x, server::FIELD + free.y);) ++free.y;
    cls::PopupMigrate.show(free.x, free.y);
    client.wait(0.5);
    client.tap("btn_ok");
    client.wait(5);
    EXPECT_EQ(home(), free);
    EXPECT_EQ((Tile{userProxy.x, userProxy.y}), city);
    EXPECT_EQ(proxy::goodsProxy.getGoodsNum(goods::migration), items - 1);
    EXPECT_TRUE(cls::SceneBattleField.isRunning());
    EXPECT_EQ(worldProxy.getObject(free.x, free.y)->uid, UserProxy::uid);
    auto* there = worldProxy.getObject(before.x, before.y);
    EXPECT_TRUE(!there || there->uid != UserProxy::uid);
}

TEST_F(Field, TheCityMovesThereByChance) {
    const Tile city{userProxy.x, userProxy.y}, before = home();
    server.player().tools[200001] = 1;
    cls::GoodsUseItem.show(200001, 1);
    client.wait(0.5);
    client.tap("btn_use");
    client.wait(1);
    EXPECT_NE(home(), before);
    EXPECT_EQ(camera().location(), home());
    EXPECT_EQ((Tile{userProxy.x, userProxy.y}), city);
}

TEST_F(Field, IsLeftForGoodWithAllTroops) {
    const int64_t soldiers = proxy::armsProxy.getArmsHave(42300001);
    // The troops must be out when the player leaves, or the counts below would hold without
    // bringing anyone back.
    send(userProxy.withField(order(March::attack, *rival())));
    client.tap("btn_quit");
    client.wait(0.5);
    client.tap("btn_ok");
    client.wait(1.5);
    EXPECT_TRUE(cls::SceneWorld.isRunning());
    EXPECT_FALSE(userProxy.isInBattleField());
    EXPECT_EQ(server.player().army[42300001], soldiers);
    EXPECT_EQ(proxy::armsProxy.getArmsHave(42300001), soldiers);
    EXPECT_EQ(proxy::heroProxy.getHeroByCode(70019)->status, Hero::idle);
    EXPECT_EQ(global.toKingdomSid, userProxy.kingdom);
    const Value late = order(March::settle, {.x = 150, .y = 150}).with("toSid", server::FIELD_SID);
    EXPECT_THROW(send(late), server::Refused) << "who has left marches there no more";
}

TEST_F(Field, EndsForAll) {
    const int64_t soldiers = server.player().army[42300001];
    send(userProxy.withField(order(March::attack, *rival())));
    // Brings the event's end within the five seconds waited below.
    server::Event::find(90031)->hasten(2);
    client.wait(5);
    EXPECT_TRUE(cls::SceneWorld.isRunning());
    EXPECT_FALSE(userProxy.isInBattleField());
    EXPECT_EQ(server.player().army[42300001], soldiers);
}

TEST_F(Field, NeighboursStay) {
    server::Player& player = server.player();
    auto isThere = [&](const MapObject& castle) {
        return std::ranges::count(server::castlesOnField(player), castle.uid, &MapObject::uid) == 1;
    };
    const auto castle = server::castlesOnField(player).front();
    // Both places are in the server's rows, so server::FIELD isn't added as in TheCityMovesThere.
    server::moveCity(player, castle.x + 2, castle.y + 2);
    EXPECT_TRUE(isThere(castle)) << "however near he moves";
}

TEST_F(Field, TroopsComeHomeUnseen) {
    send(userProxy.withField(order(March::attack, *rival())));
    openKingdom(userProxy.kingdom, {});
    // Gives up after 600 steps of half a second, 300 seconds in all, so a march that doesn't end
    // fails the test instead of hanging it.
    for (int left = 600; left > 0 && server::countMarches(server.player()); --left) client.wait(0.5);
    // The server counts no march any more; this gives the client time to hear of it before the two
    // are compared.
    client.wait(0.5);
    EXPECT_EQ(proxy::armsProxy.getArmsHave(42300001), server.player().army[42300001]);
    EXPECT_EQ(proxy::heroProxy.getHeroByCode(70019)->status, Hero::idle);
}

TEST_F(Field, TheCityHearsOfMarchesOnBothMaps) {
    send(order(March::attack, nearest(MapObject::monster, 1)));
    EXPECT_EQ(proxy::marchProxy.getCount(), 0) << "the kingdom's aren't shown here";
    openCity();
    client.wait(1.5);
    EXPECT_EQ(proxy::marchProxy.getCount(), 1);
}

TEST_F(Field, OpensTheRankingsByTheCastle) {
    server.player().level = 1;
    // The client learns the lowered level from the login's reply; without it the button would be
    // tried at the old one.
    userProxy.setData(server.ask("User_Login"));
    client.tap("btn_rank");
    client.wait(0.5);
    EXPECT_TRUE(cls::SceneRank.isRunning());
}

TEST_F(Field, SpeaksInItsOwnRooms) {
    bool isLoaded = false;
    proxy::chatRoomProxy.loadBattleField([&] { isLoaded = true; });
    ASSERT_TRUE(isLoaded);
    EXPECT_NE(proxy::chatRoomProxy.battleField.getMessage(), text(105310));
    server.ask("Send_BattleField_Chat", {{"type", 1}, {"content", "To the bridge!"}, {"protocolId", 11003}});
    client.wait(0.1);
    EXPECT_NE(proxy::chatRoomProxy.battleField.getMessage().find("To the bridge!"), std::string::npos);
}
