/*
 * Plays the city's information screens as a user would, opening them, tapping and comparing what
 * is shown with the state behind it. `player` and `server` are the server's side, the proxies and
 * `global` the client's; a change to `player` shows up in the client after a login() or an answer
 * from the server. Most taps are followed by a wait, as the client has to run on before the next
 * screen can be checked. CastleSkins adds helpers for the panel with the castle's looks.
 */
#include "city/cityview.h"
#include "engine/bars.h"
#include "engine/button.h"
#include "engine/listview.h"
#include "engine/tableview.h"
#include "model/buff.h"
#include "model/global.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/city.h"
#include "tests/play.h"
#include "ui/doors/city.h"
#include "ui/doors/world.h"
#include "ui/popups/alert.h"

using proxy::userProxy;

class CityServices : public Play {
protected:
    CityServices() {
        login();
        cls::SceneMain.push();
        client.wait(0.1);
    }

    // Hides Play::login(), so the flag is set after every login. Tests change `player` and call
    // this again to bring the client up to date.
    void login() {
        Play::login();
        userProxy.hasReward = true;  // it would come before any greeting
    }
    Node& scene() { return *director().running(); }
    bool isOn(const std::string& screen) { return scene().name() == screen; }
    std::string textOf(std::string_view name) { return scene().find<Text>(name).text(); }
    void tapCell(int index) {
        robot::tap(*scene().find<TableView>("list").cell(index));
        client.wait(0.5);
    }
    // Args is deduced from the door and from the arguments, and both must agree exactly, so a
    // caller converts an argument to the door's type first.
    template <class... Args>
    void open(const ScreenDoor<Args...>& door, Args... args) {
        door.push(args...);
        client.wait(0.5);
    }
    int64_t now() { return proxy::now(); }
};

// Takes the place of the world screen. The constructor has to accept the visit that the door
// passes on, though it isn't used.
class WorldStandIn : public SceneBase {
public:
    explicit WorldStandIn(const WorldVisit&) {}
};

// --- Boosts

TEST_F(CityServices, BoostsOpenWithTheCastle) {
    // Level 4 adds 10017 to the four boosts of level 1, and at level 30 there are nine. Each code
    // is followed by a space, the last one too.
    for (auto [level, codes] : {std::pair{1, "10014 10020 10026 10027 "}, {4, "10014 10017 10020 10026 10027 "},
             {30, "10014 10015 10016 10017 10018 10019 10020 10026 10027 "}}) {
        userProxy.setCastleLevel(level);
        std::string listed;
        for (auto* boost : CityBuffProxy::getData()) listed += std::to_string(boost->code) + " ";
        EXPECT_EQ(listed, codes) << level;
    }
}

TEST_F(CityServices, ABoostShowsTheTimeThatItHasLeft) {
    constexpr int DAY_OF_ATTACK = 200415;
    const int64_t end = now() + 43200;
    // Items in use are kept by their code, with the end in milliseconds. 43200 seconds are 12 of
    // 24 hours, so the bar has to stand at 50.
    player.usingGoods[DAY_OF_ATTACK] = end * 1000;
    login();
    proxy::systemProxy.setServerTime(end - 43200);
    open(cls::SceneCityBuff);
    look("boosts");
    EXPECT_TRUE(client.sees("Time left: 12:00:00"));
    EXPECT_NEAR(static_cast<Bar&>(client.find("loadingBar")).percent(), 50, 0.1);
    // The screen stays open, so the line has to go by itself once the end has passed.
    proxy::systemProxy.setServerTime(end + 1);
    client.wait();
    EXPECT_FALSE(client.sees("Time left"));
}

TEST_F(CityServices, ABoostIsBoughtAndWorksAtOnce) {
    const int64_t gold = userProxy.stock(resource::gold);
    open(cls::SceneCityBuff);
    tapCell(1);
    ASSERT_TRUE(isOn("SceneCityBuffInfo"));
    look("boost");
    // The gold is taken away on the server alone: the client still believes that it can pay. The
    // refusal must leave its own stock as it was and start no boost.
    player.gold = 0;
    client.tap("btn_buy");
    client.tap("btn_ok");
    EXPECT_EQ(userProxy.stock(resource::gold), gold);
    EXPECT_FALSE(client.sees("Time left"));
    director().back();  // the offer of gold

    player.gold = gold;
    client.tap("btn_buy");
    client.tap("btn_ok");
    EXPECT_EQ(userProxy.stock(resource::gold), gold - 350);
    EXPECT_TRUE(client.sees("Time left"));
    director().back();
    client.wait(0.5);
    EXPECT_TRUE(isOn("SceneCityBuff"));
    EXPECT_TRUE(client.sees("Time left"));
}

TEST_F(CityServices, ShieldsLeadToTheWorld) {
    auto world = standIn<WorldStandIn>(cls::SceneWorld);
    player.tools = {{200411, 2}};
    // The first round uses a shield that the player owns, the second buys one. The first ends with
    // the world as the only screen, so each round logs in again and puts the main screen back.
    for (const char* button : {"btn_use", "btn_buy"}) {
        login();
        cls::SceneMain.replace();
        // 93784 seconds are 86400 + 2 * 3600 + 3 * 60 + 4, shown as 1d 02:03:04.
        global.peaceTime = now() + 93784;
        open(cls::SceneCityBuff);
        tapCell(0);
        look("shields");
        EXPECT_EQ(scene().find<TableView>("list").count(), 5);
        EXPECT_TRUE(client.sees("1d 02:03:04"));
        client.tap(button);
        client.tap(button == std::string("btn_use") ? "btn_use" : "btn_ok");
        client.wait(0.5);
        EXPECT_TRUE(isOn("SceneWorld")) << button;
        EXPECT_EQ(director().scenes().size(), 1u);
    }
    EXPECT_EQ(player.usingGoods.size(), 2u);
}

// --- Yields and the defender

TEST_F(CityServices, YieldsOpenWithTheCastle) {
    struct {
        int level;
        const char *iron, *silver;
    } cases[] = {{9, "Opens at castle Lv.10", "Opens at castle Lv.15"}, {10, "/h", "Opens at castle Lv.15"},
        {14, "/h", "Opens at castle Lv.15"}, {15, "/h", "/h"}};
    // The levels lie just below and at the two limits, 10 for iron and 15 for silver. An open row
    // shows an income and leads to its screen; a closed one names the level and leads nowhere.
    for (auto& [level, iron, silver] : cases) {
        userProxy.setCastleLevel(level);
        open(cls::SceneCityInfo);
        look("cityinfo" + std::to_string(level));
        auto& list = scene().find<ListView>("list");
        for (auto [row, shown] : {std::pair{2, iron}, {3, silver}}) {
            EXPECT_TRUE(list.row(row)->find<Text>("text_shuzi").text().ends_with(shown)) << level;
            robot::tap(*list.row(row));
            client.wait(0.5);
            const bool isOpen = shown == std::string("/h");
            EXPECT_EQ(isOn("SceneCityIncome"), isOpen) << level;
            if (isOpen) director().back();
            client.wait(0.5);
        }
        director().popToRoot();
        client.wait(0.5);
    }
}

TEST_F(CityServices, OneHeroDefends) {
    open(cls::SceneCityInfo);
    // Collects all marked rows and not just the first, so the comparison below also fails if the
    // old defender keeps his mark.
    auto marked = [&] {
        std::vector<int> places;
        auto& heroes = scene().find<ListView>("list_heroes");
        for (int i = 0; i < heroes.rowCount(); ++i)
            if (heroes.row(i)->find("mark").visible()) places.push_back(i);
        return places;
    };
    auto heroes = proxy::heroProxy.getDefendableHeros();
    // The hero's code is looked up by the row's number, so the list and getDefendableHeros() must
    // have the same order.
    const int before = marked().at(0), other = before == 0 ? 1 : 0, code = heroes[size_t(other)]->code;
    robot::tap(*scene().find<ListView>("list_heroes").row(other));
    client.wait(0.1);
    EXPECT_EQ(marked(), std::vector{other});
    EXPECT_EQ(player.heros[code].status, 1);
    EXPECT_TRUE(client.sees("This hero now defends your city"));
}

TEST_F(CityServices, AnIncomeIsMadeOfItsParts) {
    // The player's own sawmills would count in the sums, so they go first.
    std::erase_if(player.buildings, [](auto& each) { return each.second.code == building::sawmill; });
    player.build(building::sawmill, 21, 1);
    const int best = player.build(building::sawmill, 23, 2).id;
    struct {
        bool isBoosted;
        std::map<std::string_view, std::string> texts;
        float vip, boosts;  // percent
        std::string line;
    } cases[] = {{false,
                     {{"text_chanliangshijian", "363/h"}, {"text_jibenchanliangshijian", "330/h"},
                         {"text_jiachengshijian", "33/h"}, {"shijian_1", "16/h"}, {"shijian_4", "0/h"}},
                     50, 0, "+23/h"},
        {true, {{"text_chanliangshijian", "616/h"}, {"text_jiachengshijian", "286/h"}, {"shijian_4", "253/h"}}, 5, 88,
            "+276/h"}};
    // Levels 1 and 2 yield 100 + 230 = 330, and the buffs of 3, 5 and 2 percent add 33. The boost
    // brings the better sawmill's 230 again with those 10 percent, 253 in all, so the extra is 286
    // and the total 616. The bars show shares of the extra: 16.5 of 33 is 50 percent, 253 of 286
    // is 88.
    for (auto& [isBoosted, texts, vip, boosts, line] : cases) {
        player.buildings[best].speedUpEndTime = isBoosted ? (now() + 3600) * 1000 : 0;
        login();
        // Has to follow login(), so that these three buffs are the ones in force.
        proxy::buffProxy.setData({{"8001", 0.03}, {"8135", 0.05}, {"8354", 0.02}});
        open(cls::SceneCityIncome, int(building::sawmill));
        look(isBoosted ? "income_boosted" : "income");
        for (auto& [name, text] : texts) EXPECT_EQ(textOf(name), text) << name;
        EXPECT_EQ(scene().find<Bar>("jiacheng_1").percent(), vip);
        EXPECT_EQ(scene().find<Bar>("jiacheng_4").percent(), boosts);
        auto& list = scene().find<ListView>("list");
        EXPECT_EQ(list.row(1)->find<Text>("text_dengji").text(), "Lv.2");
        EXPECT_EQ(list.row(1)->find<Text>("text_shijian_buff").text(), line);
    }

    // A line leads to its building.
    robot::tap(*scene().find<ListView>("list").row(1));
    client.wait(1.5);
    ASSERT_TRUE(isOn("SceneMain"));
    // The city has moved until site 23 is at the middle of the window, x = 320.
    EXPECT_NEAR(City::live()->buildBgr.toWindow(City::spot(23)).x, 320, 1);
}

// --- Looks of the castle

class CastleSkins : public CityServices {
protected:
    static constexpr int SKIN = 200862, CASTLE = 1, LOOK = 4567;

    void openPanel() {
        cls::NodeSkin.show(9);
        client.wait(0.5);
    }
    // Empty when the castle shows its own layout. A look that is put on has its layout as the
    // first child.
    std::string worn() {  // the layout that the castle shows in place of its own
        Node* look = City::live()->building(CASTLE)->child(LOOK);
        return look ? look->children().front()->name() : "";
    }
    // child() goes by the cell's number and not by its position among the children, so a number
    // can be missing in between.
    Node& cell(int index) { return *scene().find<ScrollView>("NodeSkin/list").content().child(index); }
};

TEST_F(CastleSkins, OneIsBoughtAndWorn) {
    openPanel();
    look("skins");
    EXPECT_EQ(worn(), "Node_Skin_H_dress");
    client.tap("btn_world");
    look("skins_world");
    client.tap("btn_buy");
    client.tap("btn_ok");
    EXPECT_EQ(userProxy.stock(resource::gold), 12500 - 1800);
    director().back();
    client.wait(0.5);
    // Buying doesn't put the skin on: with the panel closed, the look that was being tried is
    // gone.
    EXPECT_EQ(worn(), "");

    openPanel();
    client.tap("btn_owned");
    EXPECT_EQ(worn(), "");
    EXPECT_FALSE(scene().find<Button>("btn_use").enabled());  // nothing is chosen yet
    // Cell 0 is the skin just bought, cell 1 the plain castle.
    robot::tap(cell(0));
    client.wait();
    client.tap("btn_use");
    client.tap("btn_ok");
    client.wait(3);
    look("skins_owned");
    EXPECT_EQ(global.castleSkin, SKIN);
    EXPECT_TRUE(client.sees("In use"));
    // Choosing the plain castle only tries it on. Leaving the panel without using it brings back
    // the skin in use.
    robot::tap(cell(1));
    client.wait();
    EXPECT_EQ(worn(), "");
    director().back();
    client.wait(0.5);
    EXPECT_EQ(worn(), "Node_Skin_H_dress");
    look("castle");
    // The item's amount is its duration in seconds, and the clock jumps by all of it; the castle
    // then has to drop the look while the client runs.
    setWallTime(wallTime() + config::tempGoods[SKIN].para.amount * int64_t{1000});
    live(2);
    EXPECT_EQ(worn(), "") << "its time is over";
}

TEST_F(CastleSkins, TheListShowsWhatTheClientKnows) {
    const int64_t end = now() + 90061;
    auto list = [&](std::vector<Value> owned) {
        // The right side is built completely before it is assigned, so it can still read the old
        // `each`.
        for (auto& each : owned)
            each = {{"id", each["code"]}, {"skinCode", each["code"]}, {"skinEndTime", each["end"]}};
        server.additions["CS_GET_CASTLE_SKINS"] = {{"mycastleskins", Value::list(owned)}};
        // Leaving the tab and coming back has the list drawn again with the skins just added.
        client.tap("btn_owned");
        client.tap("btn_shop");
        client.tap("btn_owned");
    };
    openPanel();
    // 299999 is a skin that the client doesn't know. It gets no cell, but its number 1 stays
    // unused, so the cells are 0, 2 and 3.
    list({{{"code", 200859}, {"end", end * 1000}}, {{"code", 299999}, {"end", end * 1000}},
        {{"code", 200866}, {"end", end * 1000}}});
    EXPECT_TRUE(client.sees("1d 01:01:01"));
    auto& content = scene().find<ScrollView>("NodeSkin/list").content();
    EXPECT_EQ(content.children().size(), 3u);  // two skins and the plain castle
    EXPECT_FALSE(content.child(1));
    // Four places: the upper row is full.
    EXPECT_GT(cell(3).position().y, cell(0).position().y);
    EXPECT_EQ(cell(3).position().y, cell(2).position().y);
    EXPECT_EQ(cell(3).position().x, cell(0).position().x);
}
