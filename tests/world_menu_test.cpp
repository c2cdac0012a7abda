// What a tap on the world map opens, and what its buttons lead to.
#include "engine/edit.h"
#include "engine/store.h"
#include "link/settings.h"
#include "model/global.h"
#include "model/goods.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/territory.h"
#include "model/user.h"
#include "server/world/land.h"
#include "tables/war.h"
#include "tests/fakeserver.h"
#include "tests/heard.h"
#include "tests/play.h"
#include "ui/doors/army.h"
#include "ui/doors/lord.h"
#include "ui/doors/world.h"
#include "ui/guide/pointer.h"
#include "world/menu.h"

using proxy::userProxy, proxy::worldProxy;

constexpr Tile HERE{400, 400};

// Stands in for the march's composer and keeps the order that it gets.
class Composer : public SceneBase {
public:
    Composer(const Value& order, const MarchSetup&) { ordered = order; }
    // Static, because the scene is made by its door and may be gone when the order is checked. It
    // outlives a test, so the fixture empties it.
    inline static Value ordered;
};

// Opens the world map at one tile with a server that gives prepared replies. Tests put objects on
// that tile, tap it and look at the menu, the requests or the order that reached the composer.
// Server, client and composer are members, so all three are in place before the constructor opens
// the map.
class WorldMenu : public testing::Test {
protected:
    WorldMenu() {
        // He is lord 7, without an alliance, ten tiles from the tile tapped, and looks at his own
        // kingdom.
        UserProxy::uid = "7";
        fill(static_cast<Player&>(userProxy), {{"name", "Aldwin"}, {"x", 390}, {"y", 400}, {"guildId", 0}});
        userProxy.kingdom = global.toKingdomSid = 1;
        userProxy.maxAction = 2;
        // Marks the explanations as seen, or the first tap would open one instead of the menu.
        for (auto* flag : FLAGS) store::set(flag, true);
        Composer::ordered = {};
        cls::SceneWorld.push(WorldVisit{.x = HERE.x, .y = HERE.y});
        client.wait(0.1);
    }

    // An object on the tile that is tapped; without a uid it belongs to nobody.
    static MapObject object(int type, const char* uid = "", int code = 0) {
        return {.id = 5, .x = HERE.x, .y = HERE.y, .code = code, .uid = uid, .type = type, .lv = 3, .amount = 900};
    }
    static void stand(const MapObject& object) { worldProxy.addObject(object, false); }
    void tapTile(Tile tile = HERE) {
        // Goes straight to the menus by tile, without a finger on the window, and waits until the
        // menu has opened.
        TileMenus::live()->tap(tile);
        client.wait(0.4);
    }
    void tapButton(const MapObject& on, std::string_view button) {
        stand(on);
        tapTile();
        client.tap(button);
        client.wait(0.3);
    }
    static bool isOpen(std::string_view popup) { return director().running()->seek(popup); }

    static constexpr const char* FLAGS[] = {"has_clicked_resource", "has_clicked_monster", "has_clicked_castle"};
    FakeServer server;
    Client client;
    StandIn<Composer, decltype(cls::SceneTroopMarch)> composer{cls::SceneTroopMarch};
};

TEST_F(WorldMenu, TheMapIsLoadedAgainAfterALossOfConnection) {
    auto asked = [&] {
        return std::count_if(
            server.sent.begin(), server.sent.end(), [](auto& each) { return each.message == "World_Get_Items"; });
    };
    // The request that the move of the camera causes fails, and the map has to remember that.
    server.status = 0;
    TileMenus::live()->camera.setLocation({500, 500});
    client.wait(1);
    server.status = 200;
    auto before = asked();
    client.wait(10);
    // One request, not one for each frame or each failure.
    EXPECT_EQ(asked(), before + 1);
    fire(notice::LOGGED_IN_AGAIN);
    // A new login asks at once, without waiting.
    EXPECT_EQ(asked(), before + 2);
}

TEST_F(WorldMenu, WhatChangesStaysInSight) {
    stand(object(MapObject::resource, "", 10001));
    client.wait(0.4);
    auto shown = [] { return TileMenus::live()->camera.world.getObject(HERE.x, HERE.y); };
    const Node* before = shown();
    // The same field, now held by lord 9.
    worldProxy.update({}, Value::list({1, 5, HERE.x, HERE.y, 1, 10001, "9", 1, 1, 3, 900, "", "", 0, 0, 0}));
    // The old picture stays until the new one is ready, so the field doesn't flicker; a frame or
    // so later it has been exchanged.
    EXPECT_EQ(shown(), before);
    client.wait(0.05);
    ASSERT_TRUE(shown());
    EXPECT_NE(shown(), before);
    // It stands there at full strength instead of fading in anew.
    EXPECT_EQ(shown()->opacity(), 255);
}

TEST_F(WorldMenu, GoesByWhatStandsThereAndWhoseItIs) {
    constexpr int FORTRESS = 10007, MINE = 10008, SNOWMAN = 10014;
    // The key chooses the menu. Where march is given, one of his own marches in that state on the
    // tile changes the key to marchedKey; state is that of the object itself.
    struct {
        MapObject object;
        const char *key, *march = "", *marchedKey = "";
        int state = 0;
    } cases[] = {
        {object(MapObject::resource, "", 10001), "resource"},
        {object(MapObject::resource, "7", 10001), "my_resource"},
        {object(MapObject::resource, "9", 10001), "user_resource"},
        {object(MapObject::castle, "7"), "my_castle"},
        {object(MapObject::castle, "9"), "user_castle2"},
        {object(MapObject::castle, "9", 900001), "castle_resource"},
        {object(MapObject::camp, "9"), "user_camp"},
        {object(MapObject::fortress, "3", FORTRESS), "my_fortress_complete", "guildGuard",
            "my_fortress_complete_garrison", 5},
        {object(MapObject::fortress, "3", FORTRESS), "my_fortress_destroyed", "guildBuild",
            "my_fortress_destroyed_repairing", 4},
        {object(MapObject::mine, "3", MINE), "my_mine_complete", "go", "my_mine_complete_collecting", 2},
        {object(MapObject::allianceBuilding, "3", SNOWMAN), "my_snowBuild_uncomplete", "guildBuild",
            "my_snowBuild_uncomplete_building", 1},
        {object(MapObject::allianceBuilding, "3", 10012), ""},
        {object(MapObject::trebuchet), "trebuchet_empty", "", "", 1},
        {object(MapObject::trebuchet), "trebuchet_self", "", "", 2},
    };
    userProxy.guildId = 12;
    userProxy.setGuildInfo({{"guildId", 12}});
    for (auto& each : cases) {
        // Everything belongs to his alliance here, so fortresses and mines are "my", while castles
        // and camps go by the lord's uid.
        each.object.guildId = 12;
        each.object.state = each.state;
        stand(each.object);
        EXPECT_EQ(targetAt(TileMenus::live()->camera.world, HERE).key, each.key);
        // Rows without a march end here.
        if (!*each.march) continue;
        proxy::marchProxy.updateMarch(
            {.id = 3, .uid = "7", .toPosX = HERE.x, .toPosY = HERE.y, .state = each.march, .isMySelf = true});
        EXPECT_EQ(targetAt(TileMenus::live()->camera.world, HERE).key, each.marchedKey);
        proxy::marchProxy.clear();
        // Ends the march as well, so the next row starts without one.
        proxy::marchProxy.updateMarch({.id = 3, .uid = "7", .state = "over", .isMySelf = true});
    }
    userProxy.guildId = 0;
    userProxy.setGuildInfo({});
    stand(object(MapObject::castle, "9"));
    // The same castle gave user_castle2 while he was in an alliance.
    EXPECT_EQ(targetAt(TileMenus::live()->camera.world, HERE).key, "user_castle") << "who has no alliance can't rally";
    EXPECT_EQ(targetAt(TileMenus::live()->camera.world, {598, 600}).tile, (Tile{599, 599}))
        << "all of its grounds stand for the palace";
    EXPECT_EQ(targetAt(TileMenus::live()->camera.world, {0, -2}).key, "") << "there the map has ended";
}

TEST_F(WorldMenu, OffersLessInOtherKingdoms) {
    // Lists the buttons found, in this fixed order and each followed by a space, whatever their
    // order on the panel.
    auto offered = [this](const MapObject& on) {
        stand(on);
        tapTile();
        std::string names;
        for (auto* name : {"user_info", "scout", "declare", "attack", "instruct", "occupy"})
            if (robot::find(name)) names += std::string(name) + " ";
        return names;
    };
    EXPECT_EQ(offered(object(MapObject::resource, "", 10001)), "instruct occupy ");
    EXPECT_EQ(offered(object(MapObject::castle, "9")), "user_info scout attack ");
    // He looks at a kingdom that isn't his: fields can only be read about.
    global.toKingdomSid = 2;
    EXPECT_EQ(offered(object(MapObject::resource, "", 10001)), "instruct ");
    EXPECT_EQ(offered(object(MapObject::castle, "9", 900001)), "");
    EXPECT_TRUE(client.sees("X:400 Y:400")) << "the panel is there all the same";
}

TEST_F(WorldMenu, OfEarlierDaysTellsWhatAFieldIs) {
    stand(object(MapObject::resource, "", 10003));
    // Opens the menu by the name of its door instead of a tap on the tile.
    openDoor("TipTile", {});
    client.wait(0.4);
    client.tap("instruct");
    client.wait(0.3);
    EXPECT_TRUE(isOpen("PopupResourceInfo"));
    EXPECT_TRUE(client.sees(text(108922))) << "what one gathers out here";
    director().back();
    stand(object(MapObject::castle, "7"));
    openDoor("TipTile", {});
    client.wait(0.4);
    client.tap("user_info");
    client.wait(0.3);
    EXPECT_TRUE(cls::SceneMyInfo.isRunning());
}

TEST_F(WorldMenu, ATapOnFreeLandOnlyClosesTheMenu) {
    tapTile();
    EXPECT_TRUE(client.sees(text(108719)));
    // The first tap elsewhere closes the open menu and does no more; the second opens one for the
    // new tile.
    tapTile({402, 400});
    EXPECT_FALSE(client.sees(text(108719)));
    tapTile({402, 400});
    EXPECT_TRUE(client.sees("X:402 Y:400"));
    stand(object(MapObject::resource, "", 10001));
    tapTile();
    // The menu is open while the field changes hands, and must offer what suits the new owner.
    stand(object(MapObject::resource, "9", 10001));
    client.wait(0.3);
    EXPECT_TRUE(robot::find("attack")) << "someone has come to the field meanwhile";

    worldProxy.removeObject(HERE.x, HERE.y);
    tapTile({402, 400});
    // The tap comes first and finds an empty tile. When the monster appears there, its popup opens
    // in place of the menu.
    tapTile({404, 404});
    MapObject monster = object(MapObject::monster, "", config::tempMonster.begin()->code);
    monster.x = monster.y = 404;
    stand(monster);
    client.wait(0.3);
    EXPECT_TRUE(isOpen("PopupNpc")) << "it was there before the map knew";
}

TEST_F(WorldMenu, ExplainsEachKindOfThingOnce) {
    // The constructor has set them; here nothing has been explained yet.
    for (auto* flag : FLAGS) store::erase(flag);
    for (auto& each : {object(MapObject::resource, "", 10001), object(MapObject::castle, "9")}) {
        stand(each);
        tapTile();
        EXPECT_TRUE(isOpen("PopupWorldHelp"));
        director().running()->back();
        tapTile();
        // The first tap has set the flag for this kind. The next kind still explains itself.
        EXPECT_FALSE(isOpen("PopupWorldHelp"));
    }
    // On request it comes again, whatever the flags say.
    client.tap("btn_help");
    EXPECT_TRUE(isOpen("PopupWorldHelp"));
}

TEST_F(WorldMenu, TheStockOfAFieldRunsDownToNothing) {
    // 12 left at 4 a second are gone after three seconds. The test waits twice as long, so a count
    // that isn't held at zero would turn negative.
    server.replies["World_Get_Resource_Collection_Info"] = {{"currentAmount", 12}, {"speed", 4}};
    stand(object(MapObject::resource, "9", 10002));
    tapTile();
    auto& stock = client.find("txt_resource");
    client.wait(1);
    EXPECT_LT(toNumber(stock.shownText()), 12);
    client.wait(5);
    EXPECT_EQ(stock.shownText(), "0");
}

TEST_F(WorldMenu, OrdersMarches) {
    const MapObject field = object(MapObject::resource, "", 10001), city = object(MapObject::castle, "9");
    const Value place{{"toPosX", HERE.x}, {"toPosY", HERE.y}};
    // Compares only the members listed, as text, so numbers and strings may stand for each other.
    // Then it closes the composer, or the next tap would not reach the map.
    auto expect = [this](std::initializer_list<Value::Member> members) {
        for (auto& [key, value] : members) EXPECT_EQ(Composer::ordered[key].text(), value.text()) << key;
        if (cls::SceneTroopMarch.isRunning()) director().pop();
        client.wait();
    };
    tapButton(field, "occupy");
    expect({{"type", March::gather}, {"code", 10001}, {"resource", 900}, {"toPosX", HERE.x}, {"state", "go"}});
    tapButton(city, "attack");
    expect({{"type", March::attack}, {"uid", "9"}, {"size", 1}});
    tapButton(object(MapObject::ruins), "explore");
    client.tap("btn_add");
    EXPECT_EQ(client.find("edit_count").shownText(), "2") << "two beyond what he has passed";
    client.tap("btn_sub");
    client.tap("btn_ok");
    // One up and one down again leaves 1, and that is the number ordered.
    expect({{"type", March::explore}, {"exploreNum", 1}});

    // The button for a rally is only there for members of an alliance.
    userProxy.guildId = 12;
    userProxy.setGuildInfo({{"guildId", 12}});
    tapButton(city, "declare");
    client.tap("btn_30");
    client.tap("btn_ok");
    // The choice of 30 minutes is passed on in milliseconds: 30 * 60 * 1000.
    expect({{"type", 8}, {"state", "mass"}, {"massLastTime", 1800000}, {"uid", "9"}, {"size", 1}});
}

TEST_F(WorldMenu, AsksBeforeThePeaceShieldIsLost) {
    // Puts him under a shield of his own.
    applyReply({{"totalBuff", {{"8117", 1}}}});
    MapObject shielded = object(MapObject::castle, "9");
    shielded.stateProtect = 1;
    tapButton(shielded, "attack");
    // The target's shield already stops the attack, so there is no need to ask about his.
    EXPECT_TRUE(client.sees(text(-7115)));
    EXPECT_FALSE(client.sees(text(101438))) << "his own shield is safe";

    tapButton(object(MapObject::castle, "9"), "attack");
    // Nothing may be ordered before he agrees. It also shows that the attack on the shielded
    // castle never got as far as the composer.
    EXPECT_FALSE(Composer::ordered);
    EXPECT_TRUE(client.sees(text(101438)));
    client.tap("btn_ok");
    EXPECT_EQ(Composer::ordered["type"].num(), March::attack);
}

TEST_F(WorldMenu, AScoutRidesTwoSecondsATile) {
    struct {
        MapObject target;
        const char *time, *cost;
    } cases[] = {{object(MapObject::castle, "9"), "00:00:26", "550"}, {object(MapObject::statue), "00:00:26", "10"}};
    userProxy.x = HERE.x - 10, userProxy.y = HERE.y - 10;
    server.replies["World_Souct"] = {{"name", "Berengar"}, {"food", 550}, {"remainNum", 2}, {"maxNum", 3}};
    for (auto& each : cases) {
        cls::PopupScout.show(each.target);
        client.wait();
        EXPECT_TRUE(client.sees(each.time));
        // For a castle the price comes from the server's reply, for the statue it doesn't: 10 in
        // spite of the 550 there.
        EXPECT_EQ(client.find("txt_cost").shownText(), each.cost);
        // The number of visits is in both replies but must only be shown for the statue.
        EXPECT_EQ(client.sees("2/3"), each.target.type == MapObject::statue) << "so many visits are left today";
        director().running()->back();
    }
    MapObject palace = object(MapObject::palace);
    palace.size = 2;
    cls::PopupScout.show(palace);
    // Ten tiles along both axes are 14.1 in a straight line, so 28.2 seconds, shown without the
    // fraction. The targets of a single tile above are nearer, at 26.
    EXPECT_TRUE(client.sees("00:00:28")) << "to the middle of its tiles";
}

TEST_F(WorldMenu, AMonsterTooStrongLeadsToOneThatCanBeBeaten) {
    // He has beaten level 4, so 5 is the highest he may fight and the monster of level 6 sends him
    // to look for one of that level.
    userProxy.killMonsterMaxLv = 4;
    MapObject monster = object(MapObject::monster, "", config::tempMonster.begin()->code);
    monster.lv = 6;
    // Where the server knows of a suitable one.
    server.replies["CS_WORLD_GET_RESOURCE_POINT"] = {{"typeList", Value::list({Value{{"x", 404}, {"y", 404}}})}};
    stand(monster);
    tapTile();
    EXPECT_TRUE(client.sees(text(103760, 5)));
    monster.x = monster.y = 404;
    monster.lv = 5;
    // It has to stand there before the map arrives, since the map taps the tile on arrival.
    stand(monster);
    client.tap("btn_ok");
    EXPECT_EQ(server.last("CS_WORLD_GET_RESOURCE_POINT")["lv"].num(), 5);
    client.wait(1);
    // This button belongs to the second monster's popup, the one above to the first's.
    client.tap("btn_ok");
    EXPECT_EQ(Composer::ordered["toPosX"].num(), 404) << "the map has gone there and tapped it";
}

TEST_F(WorldMenu, OfTheOtherEditionAsksBeforeItIsLeft) {
    config::settings.PP = 1;
    Guide::show(Rect{0, 0, 90, 90}, [] {});
    // Back must tell of the wish to leave exactly once and open the question, even though the
    // guide lies over the map.
    EXPECT_EQ(heard(notice::EXIT_GAME_STATE, [] { director().back(); }), 1);
    client.wait(0.5);
    EXPECT_TRUE(client.sees(text(4000205))) << "though the tutorial pointed somewhere";
    // The pointer has to go, or it would cover the question.
    EXPECT_FALSE(robot::find("guide_frame"));
    director().back();
    client.wait();
    EXPECT_FALSE(client.sees(text(4000205)));

    // Its monsters can all be fought.
    MapObject monster = object(MapObject::monster, "", config::tempMonster.begin()->code);
    // The same level led to a search in the test above; here it is ordered straight away.
    monster.lv = 6;
    cls::PopupNpc.show(monster);
    client.tap("btn_ok");
    EXPECT_EQ(Composer::ordered["toPosX"].num(), HERE.x);
}

TEST_F(WorldMenu, OpensWhatItHasBeenSentToOnceThatIsKnown) {
    constexpr Tile FAR{430, 430};
    std::vector<std::function<void()>> late;
    // Wraps the transport there was: requests for the map's objects are held back, all others pass
    // at once. The held ones copy their arguments, since those are references that end with the
    // call.
    Request::transport = [&late, wire = Request::transport](auto& url, auto& body, auto answer) {
        url.ends_with("World_Get_Items") ? late.push_back([=] { wire(url, body, answer); }) : wire(url, body, answer);
    };
    TileMenus::live()->camera.scrollToPos(FAR);
    client.wait(3);
    // The slide is over, but what stands on the tile isn't known yet, so nothing may open on a
    // guess.
    EXPECT_FALSE(isOpen("PopupNpc"));
    MapObject monster = object(MapObject::monster, "", config::tempMonster.begin()->code);
    monster.x = FAR.x, monster.y = FAR.y;
    stand(monster);
    // The size is read anew each time, so requests that an answer leads to are answered as well.
    for (size_t i = 0; i < late.size(); ++i) late[i]();
    client.wait(0.5);
    EXPECT_TRUE(isOpen("PopupNpc"));
}

TEST_F(WorldMenu, ATapMeansWhatItsPictureShows) {
    constexpr int TROLL = 10000401;
    const World& world = TileMenus::live()->camera.world;
    // Lies directly above HERE on the screen, so tall pictures on HERE cover it.
    const Tile behind{HERE.x - 1, HERE.y - 1};
    // Which tile a finger means that is so far to the right of and above the point of HERE.
    auto touched = [&](float right, float up) {
        return world.touchedTile(world.toWindow(world.tileToWorld(HERE) + Vec2{right, up}));
    };
    stand(object(MapObject::castle, "9"));
    EXPECT_EQ(touched(0, 130), HERE) << "its tower";
    stand(object(MapObject::monster, "", TROLL));
    EXPECT_EQ(touched(0, 100), HERE) << "his head";
    // The finger is beyond his picture, so it means the ground that is seen there.
    EXPECT_EQ(touched(0, 160), behind) << "above him";
    MapObject camp = object(MapObject::camp);
    camp.x = behind.x, camp.y = behind.y;
    stand(camp);
    // The same point was the troll's head a moment ago; an object on the tile itself wins over a
    // picture that reaches into it.
    EXPECT_EQ(touched(0, 100), behind) << "what stands there comes first";
}

TEST_F(WorldMenu, SaysThatItDoesNotKnowAnObject) {
    stand(object(99));
    // Nothing is drawn for a type without a picture, yet a tap must still give an answer.
    EXPECT_FALSE(TileMenus::live()->camera.world.groundContainer.child(tileKey(HERE.x, HERE.y)));
    tapTile();
    EXPECT_TRUE(client.sees(text(108611)));
}

TEST_F(WorldMenu, ASlideLeavesTheOldMenuBehind) {
    tapTile();
    TileMenus::live()->camera.scrollToPos({HERE.x + 1, HERE.y});
    client.wait(1.5);
    // After the slide the menu is that of the tile reached, not the one opened before.
    EXPECT_TRUE(client.sees("X:401 Y:400"));
}

TEST_F(WorldMenu, MarksATileAndTellsOfIt) {
    tapTile();
    client.tap("btn_add");
    client.type("edit_name", "");
    static_cast<Edit&>(client.find("edit_name")).setText("");
    client.tap("btn_choice2");
    client.tap("btn_ok");
    const Value mark = server.last("World_Save_Location");
    // An empty name isn't sent; the default takes its place.
    EXPECT_EQ(mark["name"].text(), text(108103)) << "the name that it was given";
    EXPECT_EQ(mark["type"].num(), 2);
    EXPECT_FALSE(isOpen("PopupSaveLocation"));

    userProxy.setBattleField({{"status", 1}, {"fieldSid", 1}});
    // From the battlefield the place goes to that field's chat, with the tile as x:y.
    global.view = RootView::BattleField;
    cls::PopupShareLocation.show(600, 598);
    client.wait(0.3);
    client.tap("btn_ok");
    EXPECT_EQ(server.last("Send_BattleField_Chat")["content"].text(), "#:1 600:598 ");
}

TEST_F(WorldMenu, GoesToATypedTile) {
    client.tap("btn_location");
    client.type("edit_x", "1500");
    // Numbers beyond the map are cut to its last tile while typing.
    EXPECT_EQ(client.find("edit_x").shownText(), "1200");
    client.type("edit_y", "400");
    client.type("edit_x", "410");
    client.tap("btn_ok");
    EXPECT_EQ(TileMenus::live()->camera.location(), (Tile{410, HERE.y}));
}

TEST_F(WorldMenu, TellsWhatItsTroopsGather) {
    // The speed an hour goes by castle level and kind of field. Below the level that a field asks
    // for it is 0, as for 10003 at level 9, which gives 6,173 at level 10.
    struct {
        int level, code;
        const char* speed;
    } cases[] = {
        {7, 10001, "14,810"}, {10, 10001, "37,040"}, {10, 10003, "6,173"}, {10, 10004, "1,543"}, {9, 10003, "0"}};
    for (auto& each : cases) {
        userProxy.setCastleLevel(each.level);
        cls::PopupMyTroopInfo.show(object(MapObject::resource, "7", each.code));
        EXPECT_TRUE(client.sees(text(108869, each.speed))) << each.speed;
        director().running()->back();
    }
    userProxy.setCastleLevel(7);
    server.replies["World_Get_Resource_Collection_Info"] = {{"currentAmount", 900}, {"speed", 5}, {"gatherMax", 12}};
    MapObject field = object(MapObject::resource, "7", 10001);
    field.army = R"({"42300001":30,"42500002":12})";
    cls::PopupMyTroopInfo.show(field);
    client.wait(4);
    // 5 a second are 18,000 an hour, 3,190 more than the 14,810 of a castle of level 7.
    EXPECT_TRUE(client.sees("+3,190/h"));
    // Four seconds at 5 would make 20, but gatherMax stops the count at 12.
    EXPECT_TRUE(client.sees(text(108868, 12))) << "they can't carry more";
    // 30 and 12 of two kinds are added up.
    EXPECT_TRUE(client.sees(text(108638) + ": 42"));
}

TEST_F(WorldMenu, ShowsWhereACityFits) {
    MapObject neighbour = object(MapObject::castle, "9");
    neighbour.x = HERE.x + 1, neighbour.y = HERE.y + 1;
    stand(neighbour);
    cls::PopupMigrate.show(HERE.x, HERE.y);
    client.wait(0.5);
    // Reads the colours of the city's four tiles in their order: red and green together are
    // yellow, red alone is red, no red is green.
    auto tints = [] {
        std::string colors;
        for (auto& tile : director().running()->find("TipMigrate").children())
            colors += tile->tint().r ? tile->tint().g ? "yellow " : "red " : "green ";
        return colors;
    };
    // Only the last of the four, at 401, 401, is taken.
    EXPECT_EQ(tints(), "green green green red ");
    // The marks have to follow a change of territory while the popup is open, and its colour goes
    // over the red as well.
    proxy::territoryProxy.addFortress({{"castleId", 3}, {"posX", HERE.x + 10}, {"posY", HERE.y}});
    client.wait(0.1);
    EXPECT_EQ(tints(), "yellow yellow yellow yellow ");
    robot::tap({320, 820});
    client.wait();
    EXPECT_FALSE(isOpen("PopupMigrate")) << "a touch above or below gives up";
    EXPECT_FALSE(isOpen("TipMigrate"));
}

TEST_F(WorldMenu, HidesGames) {
    auto shoot = standIn<SceneBase>(cls::SceneShoot);
    auto cat = standIn<SceneBase>(cls::SceneCat);
    // Taps tiles in one quick row and tells which scene runs then. It leaves a game that was
    // opened and waits 1.1 seconds, so that taps of one row don't count for the next.
    auto taps = [this](std::initializer_list<Tile> tiles) {
        for (Tile tile : tiles) TileMenus::live()->tap(tile);
        client.wait();
        const std::string shown = director().running()->name();
        if (shown != "SceneWorld") director().pop();
        client.wait(1.1);
        return shown;
    };
    // Four taps are one too few, and they must be forgotten before the five that follow.
    EXPECT_EQ(taps({{25, 25}, {25, 25}, {25, 25}, {25, 25}}), "SceneWorld");
    EXPECT_EQ(taps({{25, 25}, {25, 25}, {25, 25}, {25, 25}, {25, 25}}), "SceneShoot");
    // A tap on ordinary land between the two corners spoils the row.
    EXPECT_EQ(taps({{24, 24}, {25, 25}, {26, 26}}), "SceneWorld");
    EXPECT_EQ(taps({{24, 24}, {598, 600}, {26, 26}}), "SceneCat") << "the palace's grounds don't count";
}

TEST_F(WorldMenu, ASecondTapInHasteDragsButTapsNothing) {
    constexpr Tile GAME{25, 25};
    auto shoot = standIn<SceneBase>(cls::SceneShoot);
    auto& camera = TileMenus::live()->camera;
    const Size window = director().window();
    // The tile the camera looks at lies here, so each tap hits GAME.
    const Vec2 middle{window.width / 2, window.height / 2};
    camera.setLocation(GAME);
    client.wait(1);
    robot::tap(middle);
    client.wait(0.1);
    ASSERT_TRUE(TileMenus::live()->isInView());
    // Too soon after the first to count as a tap for the menu.
    robot::tap(middle);
    client.wait(0.1);
    EXPECT_TRUE(TileMenus::live()->isInView()) << "it would have closed it again";
    // Only the tap is dropped, the finger itself isn't: a drag right after must move the map.
    robot::drag(middle, middle + Vec2{0, 300});
    client.wait(0.1);
    EXPECT_NE(camera.location(), GAME);

    // Long enough for the taps above to be forgotten; otherwise the game would open before the
    // fifth.
    client.wait(1.5);
    camera.setLocation(GAME);
    client.wait(0.5);
    // Taps too quick for the menu still count towards the hidden game, which may not open before
    // the fifth.
    for (int tap = 0; tap < 5; ++tap) {
        EXPECT_NE(director().running()->name(), "SceneShoot") << tap;
        robot::tap(middle);
        client.wait(0.15);
    }
    EXPECT_EQ(director().running()->name(), "SceneShoot");
}

TEST_F(WorldMenu, AMissionLeadsBackOnceItsTroopsHaveSetOut) {
    cls::SceneWorld.push(WorldVisit{.x = HERE.x, .y = HERE.y, .leadsBack = true});
    client.wait(0.1);
    // A minute ahead in milliseconds, so the march is still under way when it is reported.
    const int64_t later = (proxy::now() + 60) * 1000;
    // Reports a march of his as the server would and tells whether a popup has opened. Each call
    // needs an id of its own to be a new march.
    auto leadsBack = [&](int id, const char* state) {
        dispatchPush(Push::march, {{"id", id}, {"uid", "7"}, {"type", March::attack}, {"state", state},
                                      {"goTime", later}, {"arriveTime", later}, {"workEndTime", later},
                                      {"backTime", later}, {"army", "{}"}, {"hero", "{}"}, {"income", "{}"}});
        client.wait(0.1);
        return openPopup(*director().running()) != nullptr;
    };
    EXPECT_FALSE(leadsBack(1, "back")) << "others come home";
    // Only troops that set out complete the mission and bring up the popup.
    EXPECT_TRUE(leadsBack(2, "go"));
}

// --- Moving the city, on the local game server

class MovingCity : public Play {
protected:
    // The map is opened without a place of its own choice, on top of what Play has set up.
    MovingCity() {
        cls::SceneWorld.push(WorldVisit{});
        client.wait(0.3);
    }

    // Where a city has room, or has none.
    Tile place(bool isFree) {
        // Looks along his own row from 3 to 29 tiles away and returns the first tile where the
        // server's answer is the one wanted.
        for (int far = 3; far < 30; ++far)
            if (const Tile tile{userProxy.x + far, userProxy.y}; server::cityFits(player, tile.x, tile.y) == isFree)
                return tile;
        ADD_FAILURE() << "no such place";
        return {};
    }
    // Half a second lets the popup settle before its button is pressed.
    void choose(Tile tile) {
        cls::PopupMigrate.show(tile.x, tile.y);
        client.wait(0.5);
        tap("btn_ok");
    }
};

TEST_F(MovingCity, AFortressBeginsApartFromOthers) {
    // So near that the tile he asks for can't take another fortress; the map has to move to one
    // that can.
    proxy::territoryProxy.addFortress({{"castleId", 99}, {"posX", userProxy.x + 5}, {"posY", userProxy.y}});
    cls::PopupBuildMine.show(int(territory::FORTRESS), userProxy.x, userProxy.y);
    client.wait(1);
    const Tile found = TileMenus::live()->camera.location();
    EXPECT_TRUE(proxy::territoryProxy.buildFortressAvailable(found.x, found.y));
}

TEST_F(MovingCity, TakesAnItemOrGoldAndAFreePlace) {
    const Tile before{userProxy.x, userProxy.y};
    // The server refuses, so his place must be unchanged in the client, too, and the popup stays
    // to be cancelled.
    choose(place(false));
    EXPECT_EQ((Tile{userProxy.x, userProxy.y}), before);
    EXPECT_TRUE(client.sees(text(108732)));
    client.tap("btn_cancel");

    // He has exactly one item, so the first move uses it and the second has to be paid for.
    ASSERT_EQ(proxy::goodsProxy.getGoodsNum(goods::migration), 1);
    const int64_t gold = userProxy.stock(resource::gold);
    const Tile first = place(true);
    choose(first);
    EXPECT_EQ((Tile{userProxy.x, userProxy.y}), first);
    EXPECT_EQ(proxy::goodsProxy.getGoodsNum(goods::migration), 0);
    EXPECT_EQ(userProxy.stock(resource::gold), gold);
    // The city covers more than the tile chosen, and each of its tiles must lead to it.
    EXPECT_TRUE(worldProxy.getObject(first.x + 1, first.y + 1)) << "it stands there";
    EXPECT_FALSE(worldProxy.getObject(before.x, before.y));

    choose(place(true));
    // With no item left its price is taken in gold, once.
    EXPECT_EQ(userProxy.stock(resource::gold), gold - config::tempGoods[goods::migration].price);
}
