// The screens round the world map.
#include "engine/edit.h"
#include "engine/label.h"
#include "engine/listview.h"
#include "engine/store.h"
#include "link/commands.h"
#include "model/building.h"
#include "model/goods.h"
#include "model/location.h"
#include "model/march.h"
#include "model/watchtower.h"
#include "server/alliance/aid.h"
#include "server/message.h"
#include "tests/now.h"
#include "tests/play.h"
#include "ui/bases.h"
#include "ui/doors/army.h"
#include "ui/doors/world.h"
#include "world/menu.h"

using proxy::userProxy;

// Each test starts on the world map with a lord whom Play has logged in. watch() may be called for
// several messages, and asked then holds the contents of them all in the order they were sent.
class Places : public Play {
protected:
    Places() {
        proxy::systemProxy.start();
        for (auto* flag : {"has_clicked_thumb", "has_clicked_resource", "has_clicked_monster", "has_clicked_castle"})
            store::set(flag, true);
        cls::SceneWorld.push(WorldVisit{});
        client.wait(0.5);
    }

    static Tile center() { return TileMenus::live()->camera.location(); }
    // Rows that are hidden or lack the label are left out, so places in the result needn't match
    // those in the list.
    std::vector<std::string> rows(std::string_view text) {  // of the list, from the top
        std::vector<std::string> texts;
        for (auto& row : static_cast<ScrollView&>(client.find("list")).content().children())
            if (auto* label = row->visible() ? row->seek<Text>(text) : nullptr) texts.push_back(label->text());
        return texts;
    }
    // Keeps what is asked from now on.
    void watch(std::string_view message) {
        // Puts itself before the transport that is set, a copy of which it keeps and calls, so the
        // server still gets the request and isSlow still holds it back. The content is noted
        // first, even if no answer comes.
        Request::transport = [this, message, before = Request::transport](
                                 const std::string& url, const std::string& body, const Request::Answer& reply) {
            if (url.ends_with(message)) asked.push_back(Value::parse(body)["content"]);
            before(url, body, reply);
        };
    }

    std::vector<Value> asked;
};

TEST_F(Places, MarchesAreKnownEvenIfTheMapWasLeftBeforeTheAnswer) {
    // From here on Play keeps back whole requests, not just answers: the server sees them in
    // deliver(), when the march is already under way, and tells of it though the map that asked
    // has gone.
    isSlow = true;
    TileMenus::live()->camera.setLocation({500, 500});
    client.wait(0.1);
    director().replace(std::make_unique<SceneBase>());
    client.wait();
    (*server::Command::find(Push::setOut))(player, {{"type", March::settle}, {"toPosX", 388}, {"toPosY", 408},
                                                       {"heroCode", 70019}, {"army", R"({"42300001": 100})"}});
    // Without the push, the client can learn of the march only from the late answer.
    server.pushes.clear();
    EXPECT_EQ(proxy::marchProxy.getCount(), 0);
    deliver();
    EXPECT_EQ(proxy::marchProxy.getCount(), 1);
}

TEST_F(Places, SeekAKindAndALevelAndRememberThem) {
    const Tile found{390, 412};
    constexpr const char* MESSAGE = "CS_WORLD_GET_RESOURCE_POINT";
    server.additions[MESSAGE] = {{"typeList", Value::list({Value{{"x", found.x}, {"y", found.y}}})}};
    watch(MESSAGE);
    // Another entry in the same record, which the searches must leave in place; its 5 is checked
    // below.
    store::set("worldSearchRecords", R"({"another": [5, 1, 1, 1, 1, 1, 1]})");
    // What is typed is brought into range: 45 becomes 7 and 0 becomes 1, while btn_explore sends 0
    // though 3 was typed.
    struct {
        const char *kind, *typed;
        int type, level;
    } cases[] = {{"btn_food", "45", 10001, 7}, {"btn_explore", "3", 10006, 0}, {"btn_monster", "0", 2, 1}};
    for (auto& each : cases) {
        // Away from the place to be found, so that center() proves the jump in each round.
        TileMenus::live()->camera.setLocation({400, 400});
        cls::layer_world_search.show();
        EXPECT_FALSE(robot::find("btn_silver")) << "the castle is too low";
        if (std::string_view(each.kind) != "btn_monster" || asked.size()) client.tap(each.kind);
        client.type("edit_count", each.typed);
        client.tap("btn_search");
        EXPECT_EQ(asked.back()["type"].num(), each.type);
        EXPECT_EQ(asked.back()["lv"].num(), each.level) << each.kind;
        client.wait(0.7);
        EXPECT_EQ(center(), found);
    }
    cls::layer_world_search.show();
    client.tap("btn_food");
    // Remembered is the level that was sent, 7, not the 45 typed.
    EXPECT_EQ(read("edit_count"), "7");
    EXPECT_EQ(Value::parse(store::text("worldSearchRecords"))["another"][0].num(), 5);

    server.additions[MESSAGE] = {{"typeList", Value::list({})}};
    client.tap("btn_search");
    EXPECT_TRUE(client.sees(text(-7117)));
    EXPECT_FALSE(robot::find("edit_count"));
}

TEST_F(Places, KeepMarksByTheirKind) {
    // A name of his own is kept, while "Saved place" gives way to what the mark tells: kind and
    // level, or guild, lord and level. The last mark has neither, so its name stays.
    proxy::locationProxy.setData(Value::parse(R"([
        {"x": 10, "y": 20, "type": 1, "name": "Saved place", "id": 1, "status": 10001, "lv": 4},
        {"x": 11, "y": 20, "type": 1, "name": "My field", "id": 1, "status": 10001, "lv": 4},
        {"x": 500, "y": 520, "type": 3, "name": "Saved place", "id": 3, "lv": 9, "uname": "Edda", "guildShortName": "FOX"},
        {"x": 13, "y": 20, "type": 2, "name": "Saved place", "id": 77}])"));
    cls::SceneLocations.push();
    client.wait();
    EXPECT_EQ(
        rows("txt_name"), (std::vector<std::string>{"Farmland Lv.4", "My field", "(FOX)Edda Lv.9", "Saved place"}));

    client.tap("tab_like");
    // The answer brings what is left and replaces the client's marks as a whole, so the friend,
    // who isn't in it, is gone too and the foe has a new name.
    server.additions["World_Delete_Location"] = {
        {"collectionCoordinates", Value::parse(R"([{"x": 11, "y": 20, "type": 1, "name": "My field"},
                                                   {"x": 500, "y": 520, "type": 3, "name": "Foe"}])")}};
    watch("World_Delete_Location");
    robot::tap(client.find("list").find("btn_delete"));
    client.wait();
    client.tap("btn_ok");
    client.wait(0.5);
    EXPECT_EQ(asked.back()["x"].num(), 10);
    EXPECT_EQ(rows("txt_name"), std::vector<std::string>{"My field"});
    client.tap("tab_friend");
    EXPECT_TRUE(rows("txt_name").empty());
    client.tap("tab_enemy");
    watch("World_Save_Location");
    client.tap("btn_edit");
    client.wait(0.5);
    EXPECT_EQ(static_cast<Edit&>(client.find("edit_name")).text(), "Foe");
    client.tap("btn_ok");
    EXPECT_EQ(asked.back()["type"].num(), Bookmark::enemy) << "as long as he doesn't choose another";
    client.wait(0.5);
    client.tap("txt_location");
    client.wait(0.7);
    EXPECT_EQ(center(), (Tile{500, 520}));
}

TEST_F(Places, JumpFromTheThumbnailMap) {
    server.additions["CS_GET_SMALLWORLD_POSITION"] = {{"bossPosition", Value::list({400, 402, 14, 410, 402, 3})}};
    cls::SceneThumb.push();
    client.wait(1);
    EXPECT_EQ(center(), (Tile{userProxy.x, userProxy.y}));
    robot::tap({600, 900});  // the sea
    client.wait(1);
    EXPECT_TRUE(cls::SceneThumb.isRunning());

    // Moved away first, so that a jump shows. The first tap starts it, and the second comes before
    // the screen has closed.
    TileMenus::live()->camera.setLocation({700, 700});
    robot::tap({320, 480});
    robot::tap({320, 600});  // too late
    client.wait(1);
    EXPECT_FALSE(cls::SceneThumb.isRunning());
    EXPECT_NE(center(), (Tile{700, 700}));
}

TEST_F(Places, ShowWhatTheWatchtowerSees) {
    // Times are in milliseconds. He set out 10 seconds ago and is 60 from arriving, so the screen
    // reads 00:01:00. Army and buff are JSON once more, packed as text.
    const Value attack = Value::parse(R"({"uid": "7", "type": 2, "guildShortName": "", "fromPosX": 390, "fromPosY": 396,
        "enemyInfo": {"7": {"userName": "Edda", "lv": 17, "army": "{\"42300001\":1200}",
                            "buff": "{\"8044\":0.1,\"8139\":0.05,\"8039\":0.1,\"8119\":-0.1,\"8101\":0.2}"}}})")
                             .with("goTime", (NOW - 10) * 1000)
                             .with("arriveTime", (NOW + 60) * 1000);
    auto* tower = proxy::buildingProxy.getBuildingByCode(building::watchtower);
    // At each level the screen must show sees and still withhold not_yet: 3 tells the place but no
    // time, 5 the time but no troops, 26 names the bonus and 30 gives 0.2 as +20%.
    struct {
        int level;
        const char *sees, *not_yet;
    } levels[] = {{2, "Unknown", "X:390"}, {3, "X:390 Y:396", "00:0"}, {5, "00:01:00", "Total troops"},
        {7, "1,200", "Lv.17"}, {9, "Lv.17", "Militia"}, {11, "Militia", "Bonuses"}, {26, "Archer health", "+20%"},
        {30, "+20%", "Archer defence"}};
    for (auto& each : levels) {
        tower->level = each.level;
        proxy::watchtowerProxy.setData(Value::list({attack}));
        cls::SceneMilitaryInfo.push();
        client.wait();
        client.tap("txt_name");
        EXPECT_TRUE(client.sees(each.sees)) << each.level << testing::PrintToString(robot::texts());
        EXPECT_FALSE(client.sees(each.not_yet)) << each.level;
        director().popToRoot();
        client.wait(0.4);  // a tap in a hurry would count for the screen that has gone
        // The waits have moved the clock on; set back, the attack is again 60 seconds away in the
        // next round.
        proxy::systemProxy.setServerTime(NOW);
    }
    cls::SceneMilitaryInfo.push();
    client.wait();
    client.tap("txt_name");
    // Goes past the arrival at 60: the screen stays open, but there is nothing left to ignore.
    client.wait(62);
    EXPECT_TRUE(cls::SceneMilitaryInfo.isRunning());
    EXPECT_TRUE(client.sees(text(108647)));
    EXPECT_FALSE(robot::find("btn_ignore"));
}

TEST_F(Places, FollowExplorersFromLevelToLevel) {
    const Value march{{"id", 5}, {"uid", UserProxy::uid}, {"type", March::explore}, {"state", "explore"},
        {"fromPosX", 400}, {"fromPosY", 400}, {"toPosX", 410}, {"toPosY", 400},
        {"army", R"({"42300001": 20000, "42400001": 5000})"}, {"arriveTime", (NOW - 45) * 1000},
        {"workEndTime", (NOW + 100) * 1000}};
    // Hands the march to the client anew and returns the texts of the events, so that two visits
    // can be compared.
    auto open = [&] {
        dispatchPush(12002, march);
        cls::SceneExplore.push(5);
        client.wait();
        EXPECT_EQ(read("txt_level"), "Lv.5");
        // Any rest from 10 to 19 seconds passes.
        EXPECT_EQ(read("txt_time").substr(0, 7), "00:00:1");
        std::vector<std::string> events;
        for (auto& row : static_cast<ListView&>(client.find("list_event")).content().children())
            events.push_back(row->find<Text>("txt_event").text());
        return events;
    };
    const auto events = open();
    EXPECT_EQ(events.size(), 4u);
    EXPECT_EQ(director().running()->find("army").children()[0]->children().size(), 4u + 4 + 3);
    director().pop();
    client.wait();
    EXPECT_EQ(open(), events) << "they have met what they have met";
    // One second past workEndTime the screen has closed by itself, and pushing it again ends on
    // the world map.
    client.wait(101);
    EXPECT_FALSE(cls::SceneExplore.isRunning());
    cls::SceneExplore.push(5);  // just too late
    client.wait(0.1);
    EXPECT_TRUE(cls::SceneWorld.isRunning());
}

TEST_F(Places, SendAlliesHomeOneByOne) {
    cls::SceneReinforce.push();
    client.wait();
    const std::string all = read("txt_count");
    EXPECT_FALSE(all.starts_with("0/"));
    // This aid goes home on the server alone, so the client still lists it when he taps. Rowan
    // must stay.
    server::sendAidHome(server.player(), 71);  // the server knows better
    client.tap("btn_repatrate");
    EXPECT_EQ(rows("txt_name"), std::vector<std::string>{"Rowan"}) << "only who went is gone";
    EXPECT_NE(read("txt_count"), all);
}

TEST_F(Places, TakeMoreTroopsAlongForAnItem) {
    // The item is given to the server's player and then told to the client, since both keep a
    // count.
    server.player().tools = {{200450, 1}};
    proxy::goodsProxy.setData(server.player().toolList());
    cls::SceneMarchSize.push();
    client.wait();
    client.tap("btn_use");
    EXPECT_FALSE(cls::SceneMarchSize.isRunning());
    EXPECT_EQ(proxy::goodsProxy.getGoodsNum(200450), 0);
    EXPECT_GT(proxy::userProxy.cityBuff[200450], NOW);
}

TEST_F(Places, SendAllAlliesHomeAtOnce) {
    cls::SceneReinforce.push();
    client.wait();
    // The same tap as in SendAlliesHomeOneByOne, but here nobody has left on the server before, so
    // all go and the button with them.
    client.tap("btn_repatrate");
    EXPECT_EQ(read("txt_count").substr(0, 2), "0/");
    EXPECT_FALSE(robot::find("btn_repatrate"));
}
