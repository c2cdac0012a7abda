// The frame of screens, the resource panel, cells of items and heroes, rows of tasks and rankings, boxes that list.
#include "../fakeserver.h"
#include "engine/listview.h"
#include "gallery.h"
#include "link/settings.h"
#include "model/event.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/goods.h"
#include "ui/cells/claimrow.h"
#include "ui/cells/herocard.h"
#include "ui/cells/items.h"
#include "ui/cells/rankrow.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/events.h"
#include "ui/doors/heroes.h"
#include "ui/doors/lord.h"
#include "ui/doors/mail.h"
#include "ui/doors/shop.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
using Cells = Gallery;

// A plain screen of one layout. Its empty default frame lets it serve both as the screen under
// test and as another laid over it.
class Energy : public Screen {
public:
    explicit Energy(const ScreenFrame& frame = {}) : Screen("layout/Node_goods.csb", "Energy of the lord", frame) {}
};
}  // namespace

TEST_F(Cells, AScreenHasATitleAWayBackAndWhatThePlayerOwns) {
    // The two stocks show the two ways of writing a figure: 12345 is shortened to 12.3K, 1260 is
    // written out as 1,260. At castle level 9 the panels of iron and silver are missing; at 15,
    // set further down, both are there.
    userProxy.setStock(resource::food, 12345);
    userProxy.setStock(resource::gold, 1260);
    userProxy.setCastleLevel(9);
    auto& screen = client.show<Energy>(ScreenFrame{.closesAll = true, .help = "Energy comes back by itself."});
    look("screen");
    EXPECT_TRUE(client.sees("Energy of the lord") && client.sees("12.3K") && client.sees("1,260"));
    EXPECT_FALSE(robot::find("panel_iron") || robot::find("panel_silver"));

    // Changes are seen at once, also when a screen above has been closed.
    client.show<Energy>();
    // Stock and castle level change while the first screen is covered. After btn_back that same
    // screen, compared by its address, has to show 900 and the two new panels.
    userProxy.setStock(resource::food, 900);
    userProxy.setCastleLevel(15);
    client.tap("btn_back");
    EXPECT_EQ(director().running(), &screen);
    EXPECT_TRUE(client.sees("900"));
    EXPECT_TRUE(robot::find("panel_iron") && robot::find("panel_silver"));

    client.tap("btn_help");
    EXPECT_TRUE(client.sees("Energy comes back by itself."));
    look("help");
    // The help is closed first, so that the next tap meets the screen's own btn_close, which leads
    // to the root scene.
    director().back();
    client.wait();
    client.tap("btn_close");
    EXPECT_EQ(director().running(), director().rootScene());
}

TEST_F(Cells, ItemsOfAllKinds) {
    auto& row = place<Row>();
    row.setGap(8);
    showItems(row, {goodsItem(200001, 5), goodsItem(1, 99999), itemOf("food", 12345), itemOf("gold", 50),
                       itemOf("200300", 1), heroItem(70001)});
    auto& pieces = place<Row>();
    pieces.setGap(8);
    for (int quality = 0; quality <= 4; quality += 2) {
        pieces.add<ItemCell>(equipItem(500000, quality));
        pieces.add<ItemCell>(equipItem(500100, quality, 2));
    }
    auto& named = place<Row>();
    showItems(named, itemsOf(Value{{"200001", 5}, {"200300", 2}}), true);
    auto& list = place<ListView>(ScrollView::Direction::Horizontal);
    list.setSize({300, 96});
    // Semicolons part the items and commas their fields, of which tools,200300,2 has three. The
    // list is filled twice, and four rows at the end mean that showItems replaces what was there;
    // adding would give eight.
    for (int round = 0; round < 2; ++round) showItems(list, itemsOf("200001,5;food,300;gold,10;tools,200300,2"));
    EXPECT_EQ(list.rowCount(), 4);
    client.wait();
    look("items");
}

TEST_F(Cells, ATapTellsWhatAThingIs) {
    auto& row = place<Row>();
    row.setGap(8);
    showItems(row, {goodsItem(1), itemOf("food", 5), goodsItem(200001, 5), equipItem(500000, 3)});
    client.wait();
    auto tapCell = [&](size_t index) {
        robot::tap(*row.children()[index]);
        client.wait();
    };
    tapCell(0);
    tapCell(1);
    EXPECT_FALSE(robot::find("panel"));
    tapCell(2);
    look("goods_details");
    EXPECT_TRUE(client.sees(text(config::tempGoods[200001].name)));
    EXPECT_TRUE(client.sees(text(config::tempGoods[200001].description)));
    director().back();
    tapCell(3);
    look("equip_details");
    EXPECT_TRUE(client.sees(text(config::DB_tempEquips[500000].name)) && client.sees("%"));
}

TEST_F(Cells, TasksAreClaimed) {
    std::string done;
    // Both functions write into `done`, which so tells which buttons worked and in what order.
    // With no state set, the row offers btn_go.
    Claim claim{.title = "Train 500 soldiers in the barracks, the stables or the archery ground",
        .progress = "Progress: 320/500",
        .rewards = itemsOf(Value{{"200001", 5}, {"food", 5000}, {"200300", 2}, {"200310", 1}, {"gold", 50}}),
        .claim = [&] { done += "claim "; },
        .go = [&] { done += "go "; }};
    auto& row = place<ClaimRow>(claim);
    client.tap("btn_go");
    claim.state = Claim::Ready;
    auto& ready = place<ClaimRow>(claim);
    row.show(claim);
    client.wait();
    client.tap("btn_claim");
    claim.state = Claim::Taken;
    row.show(claim);
    client.wait();
    // The tap goes to the button of this very row, because `ready` still has a btn_claim that a
    // search by name could hit. What is taken can't be claimed again, so `done` doesn't grow.
    robot::tap(row.find("btn_claim"));
    EXPECT_EQ(done, "go claim ");
    claim.state = Claim::Open;
    place<ClaimRow>(claim);
    client.wait();
    look("claims");
    EXPECT_TRUE(ready.visible());
}

TEST_F(Cells, RanksAndHeroes) {
    // The second half of each pair is the text expected in txt_rank; an empty one means a medal
    // instead. Places 1 and 3 get the medal, 4 is written as a number, and place 0 reads 999+.
    const std::pair<Rank, const char*> ranks[] = {{{1, "(KNT)Aldric", "1,204,500"}, ""},
        {{3, "Berengar", "980,000"}, ""}, {{4, "A lord with a name that is far too long for it", "10"}, "4"},
        {{.place = 0, .name = "Me", .score = "0", .isOwn = true}, "999+"}};
    for (auto& [rank, shown] : ranks) {
        auto& row = place<RankRow>(rank);
        EXPECT_EQ(row.find("img_medal").visible(), !*shown);
        if (*shown) {
            EXPECT_EQ(row.find<Text>("txt_rank").text(), shown);
        }
    }
    auto& range = place<RankRow>();
    // A range gets no medal, though places 1 and 3 alone would each have one.
    showPlace(range, 1, 3);
    EXPECT_EQ(range.find<Text>("txt_rank").text(), "1-3");
    EXPECT_FALSE(range.find("img_medal").visible());

    auto& heroes = place<Row>();
    heroes.add<HeroCard>(70001, 24);
    heroes.add<HeroCard>(70003, 1);
    heroes.add<HeroCard>("Choose a hero for the wall");
    auto& head = heroes.add<Image>();
    head.setSize({96, 96});
    updateHead(head, 10003);
    client.wait();
    look("ranks");
}

namespace {
// Tests of what leads from one screen to another. The server is built after the client and the
// page of the base class, and is gone before them.
class Openers : public Cells {
protected:
    FakeServer server;
};
}  // namespace

TEST_F(Openers, AMarchNeedsAFreeSlot) {
    using Composer = Opened<SceneBase, Value, MarchSetup>;
    using Full = Opened<Popup, int>;
    // These open in place of the real screens and keep the arguments of the latest opening in
    // `last`.
    auto composer = standIn<Composer>(cls::SceneTroopMarch);
    auto full = standIn<Full>(cls::PopupOverMarch);
    userProxy.maxAction = 2;
    struct Case {
        Value reply;
        bool showFull;
        int scenes, limit;  // limit: what the popup tells, 0 without one
    };
    // With the limit of 2 from above, one march leaves room: the composer becomes the third scene.
    // Two marches leave two scenes and a popup that tells 2, or no popup if showFull is false. A
    // reply's own maxAction of 3 makes room again, and a reply without nowAction doesn't hold the
    // march back.
    const Case cases[] = {{{{"nowAction", 1}}, true, 3, 0}, {{{"nowAction", 2}}, true, 2, 2},
        {{{"nowAction", 2}}, false, 2, 0}, {{{"nowAction", 2}, {"maxAction", 3}}, true, 3, 0},
        {{{"army", Value{{"400100", 7}}}}, true, 3, 0}};
    client.show<SceneBase>();
    for (auto& each : cases) {
        // `last` outlives a case: the 2 told in the second one would otherwise still be there in
        // the third, which expects 0.
        Full::last = {0};
        server.replies["CS_GET_ARMY_REFRESH"] = each.reply;
        openNetSceneMarch({{"type", 2}, {"toPosX", 11}}, {.room = 500}, each.showFull);
        client.wait(0.1);
        EXPECT_EQ(director().scenes().size(), size_t(each.scenes)) << each.reply.json();
        EXPECT_EQ(std::get<0>(Full::last), each.limit) << each.reply.json();
        if (each.scenes == 3) director().pop();
        client.wait();
    }
    EXPECT_EQ(userProxy.maxAction, 2) << "a reply's limit has its bonus in it";
    // Only type and toPosX were given by the caller; the other four fields of the order were
    // filled in on the way.
    auto& [order, setup] = Composer::last;
    EXPECT_EQ(
        order.json(), R"({"isForceSend":true,"massActionId":0,"massLastTime":0,"state":"go","type":2,"toPosX":11})");
    EXPECT_EQ(setup.room, 500);
}

TEST_F(Openers, RootsChangeUnderACover) {
    using World = Opened<SceneBase, WorldVisit>;
    using City = Opened<SceneBase, CityVisit>;
    auto world = standIn<World>(cls::SceneWorld);
    auto city = standIn<City>(cls::SceneMain);
    client.show<SceneBase>();
    // After 0.12 seconds the clouds are still closing, after 0.42 the world is running. It is the
    // only scene left, so `page` is off the stack too, and the rest of the test asks the director
    // for the running scene.
    openWorld({.x = 512, .y = 300});
    client.wait(0.12);
    look("clouds_close");
    client.wait(0.3);
    EXPECT_TRUE(cls::SceneWorld.isRunning());
    EXPECT_EQ(director().scenes().size(), 1u);
    EXPECT_EQ(std::get<0>(World::last).x, 512);
    partClouds(*director().running());
    client.wait(0.25);
    look("clouds_part");
    client.wait(0.9);
    EXPECT_TRUE(director().running()->children().empty());

    global.view = RootView::World;
    openCity({.site = 12});
    client.wait(0.4);
    EXPECT_TRUE(cls::SceneMain.isRunning());
    EXPECT_EQ(server.last("SYN_LOCALIZE_PLAYER_INFO")["incity"].num(), 1);
    EXPECT_EQ(std::get<0>(City::last).site, 12);

    // From the city itself only what covers it goes.
    global.view = RootView::City;
    // Kept to compare by address: openCity has to come back to this scene and not to a new one.
    Scene* root = director().running();
    client.show<SceneBase>();
    openCity({.site = 3});
    client.wait();
    EXPECT_EQ(director().running(), root);
}

TEST_F(Openers, ScreensOfResourcesShowFreshFigures) {
    using Resources = Opened<SceneBase, int, Costs, std::function<void()>>;
    auto screen = standIn<Resources>(cls::SceneResource);
    // The reply has to be in place before the tap that asks for it. Its securityfood ends up as
    // food in safeStock.
    server.replies["GET_SECRUITYRES_INFO"] = {{"secruityData", Value{{"securityfood", 500}}}};
    client.show<Energy>();
    client.tap("panel_wood");
    client.wait(0.1);
    EXPECT_TRUE(cls::SceneResource.isRunning());
    EXPECT_EQ(std::get<0>(Resources::last), 2);
    EXPECT_EQ(userProxy.safeStock.food, 500);
}

TEST_F(Openers, PrizesOfRecruitingAreAskedForOnce) {
    server.replies["CS_HERO_SKILL_JACKPOL"] = {{"rewardListHero", Value::list({70019, 70007, 70001, 70013, 70025})},
        {"rewardListDebris", Value::list({201278})}, {"rewardListGoods", Value::list({200001, 200300})}};
    // The box is shown twice, but the server has one request at the end: the second showing uses
    // the prizes kept from the first.
    for (int i = 0; i < 2; ++i) {
        cls::PopupAlert_heroJackPot.show(1);
        client.wait(0.1);
        EXPECT_TRUE(client.sees(text(config::tempGoods[201278].name)));
        look("jackpot");
        director().back();
        client.wait();
    }
    EXPECT_EQ(server.sent.size(), 1u);
}

TEST_F(Cells, PicturesFromOutside) {
    auto& picture = place<Image>();
    int told = 0;
    listen(&page, notice::UPDATE_RECHARGE_STATE, [&](const Value&) { ++told; });
    updateHead(picture, 10003);
    EXPECT_EQ(told, 0);
    proxy::reChargeProxy.setData({{"eventConsumeGoldStage", 1}});
    told = 0;
    config::settings.CDN_URL = "http://127.0.0.1:1/";
    // Port 10 begins like port 1, so comparing the beginnings of the addresses without the slash
    // would take one server for the other. Here nothing may be awaited.
    updateHead(picture, 10003, "http://127.0.0.1:10/head.png");
    EXPECT_EQ(picture.awaited(), "") << "not from where another player likes";
    told = 0;
    updateHead(picture, 10003, "http://127.0.0.1:1/head.png");
    EXPECT_EQ(told, 1);
    EXPECT_EQ(picture.picture()->name(), "icon/icon_head_10003.png") << "until the other one is there";
    EXPECT_EQ(picture.awaited(), "http://127.0.0.1:1/head.png");
    config::settings.UPLOAD_URL = "http://127.0.0.1:2/upload";
    updateHead(picture, 10003, "http://127.0.0.1:2/heads/1");
    EXPECT_EQ(picture.awaited(), "http://127.0.0.1:2/heads/1") << "where they are uploaded";
    // The settings are global and would last into the next tests, so they are set back.
    config::settings.UPLOAD_URL = "";

    config::settings.CDN_URL = "";
    updateImgFromCDN(picture, "../secret.png");
    std::string shown;
    // Without a CDN_URL the client's own picture is used, and the function is called before
    // updateImgFromCDN returns: there is no wait before the checks.
    updateImgFromCDN(picture, "goods/item001.png", [&](const std::string& name) { shown = name; });
    EXPECT_EQ(picture.picture()->name(), "goods/item001.png");
    EXPECT_EQ(shown, "goods/item001.png");
    config::settings.CDN_URL = "http://127.0.0.1:1/";
    updateImgFromCDN(picture, "ui/not_here.png");
    EXPECT_EQ(picture.awaited(), "http://127.0.0.1:1/res/ui/not_here.png");
    config::settings.CDN_URL = "";
}

TEST_F(Cells, KicksAndTheirGains) {
    // Each kick is 1 or 0 and has its gain at the same index. The two ones give text 122997 twice,
    // the zero gives 122998 once.
    cls::PopupAlert_showFootballReward.show(
        Value::list({1, 0, 1}), Value::list({Value{{"200001", 1}}, Value{{"200300", 2}}, Value{{"1", 1}}}));
    client.wait();
    look("football");
    auto texts = robot::texts();
    EXPECT_EQ(std::count(texts.begin(), texts.end(), text(122997)), 2);
    EXPECT_EQ(std::count(texts.begin(), texts.end(), text(122998)), 1);
    // The first box shows 122998 already; if it stayed open, the last check would pass without the
    // second one.
    page.clearAllPanel();
    cls::PopupAlert_showFootballReward.show(0, Value::list({Value{{"200001", 1}}}));
    client.wait();
    EXPECT_TRUE(client.sees(text(122998)));
}

TEST_F(Cells, BonusesSideBySide) {
    // 0.29 is a little less than 29 percent in a computer's numbers.
    cls::PopupAlert_BattleReportBuffDetail.show(BuffSources{.buffs = {8019, 8033},
        .own = 0.5,
        .enemy = 0.1,
        .ownDetail = {{"102104", Value{{"8033", 0.29}, {"8019", 5}}}, {"101274", Value{{"8033", 0}}}},
        .enemyDetail = {{"102104", Value{{"8033", 0.05}, {"8019", 0.04}}}}});
    client.wait();
    look("buffs");
    std::vector<std::string> rows;
    for (auto& text : robot::texts())
        if (text.ends_with("%") || text == "--") rows.push_back(text);
    EXPECT_EQ(rows.size(), 6u);
    // 29% is the 0.29 itself, which would read 28% if it were cut and not rounded. The enemy's
    // 0.05 and 0.04 add up to 9%, and 21% is what 0.29 leaves of 0.5.
    for (auto figure : {"29%", "9%", "21%"}) EXPECT_TRUE(client.sees(figure)) << figure;
}

TEST_F(Cells, BoxesThatTellSomething) {
    Alert::showContent("One line\nand another one that is so long that it has to be broken before it reaches the edge");
    client.wait();
    look("content");
    client.tap("panel");
    EXPECT_TRUE(client.sees("One line"));
    director().back();
    cls::Alert_Daily.show(Value{{"info", "Your gift"}, {"image", "goods/item001.png"}, {"kind", "Wood"}, {"num", 5}});
    client.wait();
    look("daily");
    EXPECT_TRUE(client.sees("Wood × 5"));
    cls::Alert_Daily.show(Value{{"kind", "Iron"}, {"num", 1}});
    client.wait();
    EXPECT_FALSE(client.sees("X1"));
}

TEST(Format, FiguresAreGroupedAndCut) {
    // 999 and 1000 lie on both sides of the first comma. The six digits of -123456 show that no
    // comma follows the minus sign.
    for (auto [number, text] :
        {std::pair<int64_t, const char*>{9876543, "9,876,543"}, {999, "999"}, {1000, "1,000"}, {-123456, "-123,456"}})
        EXPECT_EQ(number_format(number), text);
    // 0.29 * 100 comes out just below 29, so it has to be rounded to two decimals. Decimals that
    // are zero are left out, as in -1,234.5.
    EXPECT_EQ(returnFormat2(0.29 * 100), "29");
    EXPECT_EQ(returnFormat2(100.0 / 3), "33.33");
    EXPECT_EQ(returnFormat2(7000), "7,000");
    EXPECT_EQ(returnFormat2(-1234.5), "-1,234.5");
}
