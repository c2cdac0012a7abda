// The bag and the item shop, played against the local server.
#include "model/goods.h"
#include "model/guide.h"
#include "model/shop.h"
#include "model/user.h"
#include "tests/play.h"
#include "ui/cells/goodslist.h"
#include "ui/doors/city.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/popups/toast.h"

using proxy::goodsProxy, proxy::userProxy;

namespace {
// Unscoped, so that the codes turn into the int keys of hold() and the proxies without a cast.
enum Code {
    food = 200330,  // a pack, on the first page
    migration = 200002,
    migrationPart = 200007,  // 50 make one
    horn = 200006,
    hornPart = 200011,  // 10 of them and 20 of the wood
    hornWood = 2000010,
    gift = 200590,     // as all below: on the last page
    ration = 200802,   // can be opened or sold
    giftBox = 200805,  // of a key and a box
    giftKey = 200803,
    emptyBox = 200804,
};

class Bag : public Play {
protected:
    // Starts each test with an empty bag, whatever tools the default player has.
    Bag() { hold({}); }

    // Replaces the tools on the server's player and in the client's proxy together. If only one
    // were set, the screen and the server would disagree about what can be used.
    void hold(const std::map<int, int64_t>& tools) {
        player.tools = tools;
        goodsProxy.setData(player.toolList());
    }
    // View 0 is the bag and view 1 the shop. Pages count from 0 but the tabs from 1, so page 3 is
    // tab_4.
    void open(int view = 0, int page = 0) {
        cls::SceneGoods.push(view, page);
        client.wait(0.5);
    }
    static std::string cell(int code) { return fmt::format("goods_{}", code); }
};
}  // namespace

TEST_F(Bag, ShowsWhatIsHeldByKind) {
    hold({{food, 3}, {migration, 1}, {ration, 2}});
    // Added after the bag was filled, so this item counts as new, while those given to hold()
    // don't.
    goodsProxy.addGoods({{std::to_string(migration), 1}});
    open();
    EXPECT_TRUE(shows(cell(food)));
    EXPECT_FALSE(shows(cell(ration)));
    EXPECT_TRUE(client.find("tab_3").child(-112));  // something new there
    client.tap("tab_3");
    EXPECT_TRUE(shows(cell(migration)));
    EXPECT_TRUE(shows("img_new"));
    client.tap("tab_2");
    // The second page holds nothing and shows a text in place of cells.
    EXPECT_TRUE(client.sees(text(109241)));

    auto swipe = [this](float way) {
        robot::drag({320, 300}, {320 + way, 300});
        client.wait(0.5);
    };
    // A drag of 190 is too short to turn the page and 210 is enough, so the limit lies between
    // them.
    swipe(-190);
    EXPECT_TRUE(client.sees(text(109241)));
    swipe(-210);
    EXPECT_TRUE(shows(cell(migration)));
    swipe(-210);
    swipe(-210);  // there is no further page
    EXPECT_TRUE(shows(cell(ration)));

    director().back();
    client.wait(0.5);
    // Leaving the bag clears the marks of what is new.
    EXPECT_EQ(goodsProxy.getUpCount(), 0);
}

TEST_F(Bag, TellsWhatAnItemIsAndCanDo) {
    hold({{ration, 2}, {giftKey, 1}, {emptyBox, 1}, {200859, 1}, {200031, 1}, {gift, 1}});
    open(0, 3);
    struct {
        int code;
        bool canUse, canSell;
    } cases[] = {{ration, true, true}, {giftKey, true, false}, {200859, false, false}, {gift, true, false}};
    // Going from cell to cell moves the introduction along, so each round finds the buttons of its
    // own item.
    for (auto& each : cases) {
        client.tap(cell(each.code) + "/txt_name");
        client.wait(0.5);
        EXPECT_TRUE(client.sees(text(config::tempGoods[each.code].description))) << each.code;
        EXPECT_EQ(shows("btn_use"), each.canUse) << each.code;
        EXPECT_EQ(shows("btn_sell"), each.canSell) << each.code;
    }
    // A second tap on the same cell closes its introduction.
    client.tap(cell(gift));
    EXPECT_FALSE(shows("introduction"));
}

TEST_F(Bag, UsesAndSells) {
    hold({{food, 5}, {ration, 3}});
    const int64_t before = userProxy.stock(resource::food);
    open();
    tap(cell(food));
    tap("btn_use");
    client.type("edit_count", "2");
    // The path is needed because the introduction has a btn_use of its own; that one only opens
    // this popup.
    tap("GoodsUseItem/btn_use");
    // Two packs of 10'000 each, which leaves 3 of the 5.
    EXPECT_EQ(userProxy.stock(resource::food), before + 20'000);
    EXPECT_EQ(client.find(cell(food)).find<Text>("txt_num").text(), "3");

    tap("tab_4");
    tap(cell(ration));
    tap("btn_use");
    tap("GoodsUseItem/btn_use");
    EXPECT_TRUE(client.sees(text(107502)));  // what was in it
    EXPECT_TRUE(client.sees("+2"));
    // Closes the list of gains, so that the introduction's sell button can be reached.
    director().back();
    client.wait();
    tap("btn_sell");
    tap("btn_ok");
    EXPECT_EQ(goodsProxy.getGoodsNum(ration), 0);
    EXPECT_EQ(goodsProxy.getGoodsNum(200361), 2);
    EXPECT_TRUE(client.sees(text(config::tempGoods[200361].name)));
}

TEST_F(Bag, SpendsWhatHasItsOwnWay) {
    constexpr int MOVE = 200001, FEAST = 200800, STEEL = 201208;
    const int64_t steel = userProxy.stock(resource::steel);
    const auto home = std::pair(userProxy.x, userProxy.y);
    // Each of these has an effect of its own: one moves the city, one adds steel, and the feast is
    // only checked for being spent. The popup is shown directly, without the bag.
    for (int code : {MOVE, FEAST, STEEL}) {
        hold({{code, 1}});
        cls::GoodsUseItem.show(code, 1);
        client.wait();
        client.tap("GoodsUseItem/btn_use");
        EXPECT_EQ(goodsProxy.getGoodsNum(code), 0) << code;
        EXPECT_FALSE(shows("GoodsUseItem"));
    }
    EXPECT_GT(userProxy.stock(resource::steel), steel);
    EXPECT_NE(std::pair(userProxy.x, userProxy.y), home);
}

TEST_F(Bag, Composes) {
    struct {
        std::map<int, int64_t> held;
        int material, made;
        const char* need;
        // The scarcest material decides the count: 120 parts at 50 make 2, 19 and 39 at 10 and 20
        // make 1, and 3 keys with 5 boxes make 3. Too few parts, or keys without a box, make 0.
        int64_t count;
    } cases[] = {{{{migrationPart, 120}}, migrationPart, migration, "/ 50", 2},
        {{{migrationPart, 30}}, migrationPart, migration, "/ 50", 0},
        {{{hornPart, 19}, {hornWood, 39}}, hornPart, horn, "/ 20", 1},
        {{{giftKey, 3}, {emptyBox, 5}}, giftKey, giftBox, "/ 3", 3}, {{{giftKey, 3}}, giftKey, giftBox, "/ 1", 0}};
    for (auto& each : cases) {
        hold(each.held);
        // Keys lie on the last page, the other materials on the one before.
        open(0, each.material == giftKey ? 3 : 2);
        tap(cell(each.material));
        tap("btn_use");
        EXPECT_TRUE(client.sees(each.need));
        tap("btn_compose");
        EXPECT_EQ(goodsProxy.getGoodsNum(each.made), each.count) << each.need;
        EXPECT_EQ(client.sees(fmt::format("+{}", each.count)), each.count > 0);
        // The button remains in just one case, the keys without a box; the 30 migration parts end
        // without it although nothing was made.
        EXPECT_EQ(shows("btn_compose"), each.count == 0 && each.material == giftKey);
        // Drops the bag and its popups, so the next case opens on its own goods.
        director().popToRoot();
        client.wait();
    }
}

TEST_F(Bag, TradesSnow) {
    constexpr int SNOW = 201150, LOOK = 200859;
    hold({{SNOW, 30}});
    open(0, 3);
    tap(cell(SNOW));
    tap("btn_use");
    // The look costs 20: the first trade leaves 10 of 30, and those 10 can't pay for a second, so
    // both counts stay as they are.
    for (int left : {10, 10}) {  // the second is refused
        tap(fmt::format("offer_{}", LOOK));
        tap("btn_ok");
        EXPECT_EQ(goodsProxy.getGoodsNum(SNOW), left);
        EXPECT_EQ(goodsProxy.getGoodsNum(LOOK), 1);
    }
    EXPECT_TRUE(shows("img_owned"));
}

TEST_F(Bag, SellsForGold) {
    const GoodsRow& row = config::tempGoods[migration];
    const std::string buy = fmt::format("sold_{}/btn_buy", migration);
    // The same gold goes to server and client. It pays for two and leaves 1 over, which is why the
    // popup offers "/ 2".
    userProxy.setStock(resource::gold, server.player().gold = row.price * 2 + 1);
    open(1, 2);
    tap(buy);
    EXPECT_TRUE(client.sees("/ 2"));
    tap("GoodsBuyItem/btn_use");
    EXPECT_EQ(goodsProxy.getGoodsNum(migration), 1);
    EXPECT_EQ(userProxy.stock(resource::gold), row.price + 1);
    // One short of the price, so the buying popup must not open at all.
    userProxy.setStock(resource::gold, row.price - 1);
    tap(buy);
    EXPECT_FALSE(shows("GoodsBuyItem"));
    director().back();
    client.wait();
    tap("tab_bag");
    EXPECT_TRUE(shows(cell(migration)));
}

TEST_F(Bag, LeadsToTheFirstGift) {
    hold({{gift, 1}, {food, 1}});
    userProxy.hasReward = true;  // so that no offer greets him
    cls::SceneMain.push();
    proxy::guideProxy.setStep(Guide::USE_GOODS);
    // Repeats until the gift is used up. Each round waits, then taps the guide's words if they
    // show, or else the frame around what to touch, so the test fails if the guide ever points the
    // wrong way.
    client.waitFor([this] {  // from the city, by nothing but what he is told to touch
        client.wait(0.5);
        for (auto* name : {"txt_content", "guide_frame"})
            if (shows(name)) return client.tap(name), goodsProxy.getGoodsNum(gift) == 0;
        return false;
    });
    client.wait(0.5);
    EXPECT_TRUE(client.sees(text(107502)));
    // Using the gift must also carry the guide on to its next step.
    EXPECT_EQ(proxy::guideProxy.getStep(), Guide::CHANGE_STEP);
}

TEST_F(Bag, ShowsGainsAndWhatArrives) {
    int closed = 0;
    open();
    // Only real gains are listed: the code 999 matches no goods and the food is 0, so just the
    // packs and the wood appear.
    showPopup<PopupGoodsList>(Value{{"200330", 2}, {"999", 1}, {"food", 0}, {"wood", 500}}, [&] { ++closed; });
    client.wait();
    EXPECT_TRUE(client.sees("+500"));
    EXPECT_TRUE(client.sees("+2"));
    EXPECT_FALSE(client.sees("+1"));
    director().back();
    EXPECT_EQ(closed, 1);

    int received = 0;
    proxy::shopProxy.setPackagePush(Value::map({}));
    // The first round has no package and is closed with back(); the second has one, shows btn_buy
    // and stays open for the tap after the loop.
    for (bool isOffered : {false, true}) {
        if (isOffered) proxy::shopProxy.setPackagePush({{"30002", Value{{"lv", 1}}}});
        cls::PopupGetItem.show(int(food), 4, [&] { ++received; });
        client.wait();
        EXPECT_TRUE(client.sees("× 4"));
        EXPECT_EQ(shows("btn_buy"), isOffered);
        if (!isOffered) director().back();
    }
    client.tap("btn_get");
    // Only btn_get runs the callback; closing the first popup with back() didn't count.
    EXPECT_EQ(received, 1);
    client.wait(3);
    EXPECT_FALSE(shows("PopupGetItem"));
}

TEST_F(Bag, ALongNoticeStaysAboveTheStocks) {
    open();
    // Grows to 149 characters, 9 and four times 35, long enough to need a tall notice.
    std::string words = "Your ally";
    while (words.size() < 120) words += " can take in no more of your troops";
    Toast::show(words);
    client.wait(0.5);
    // Both boxes are in window coordinates with y growing upwards, so the notice's lower edge must
    // not fall below the top of the stocks, nor its upper edge leave the window.
    const Rect notice = client.find("toast/text").windowBox(), stock = client.find("resources/txt_food").windowBox();
    EXPECT_GE(notice.y, stock.y + stock.height);
    EXPECT_LE(notice.y + notice.height, director().window().height);
}
