/*
 * Plays through the shop's screens and payments from the tap to the goods, with a test server
 * behind them. The player is the server's side and the proxies are the client's, so comparing the
 * two shows whether a purchase arrived on both. Tests change the player, log in to pass the change
 * on, open a screen, wait for it and tap. Payments go through a dialog of their own, and their
 * answers can be lost on the way to see that orders are repeated without being credited twice.
 */
#include "model/shop.h"

#include "model/equip.h"
#include "model/goods.h"
#include "tests/play.h"
#include "ui/cells/packages.h"
#include "ui/doors/events.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/purchase.h"

using proxy::goodsProxy, proxy::shopProxy, proxy::userProxy;

class Shop : public Play {
protected:
    Shop() {
        // Unlike a request that fails at once, this one still reaches the server, which does its
        // work and is told beforehand that its answer won't arrive. The flag is read again when
        // the reply comes, so what counts for the client is its value at that moment.
        Request::transport = [this, wire = Request::transport](auto& url, auto& body, auto answer) {
            server.answersArrive = !losesAnswers;
            wire(url, body, [this, answer](int status, const std::string& reply) {
                losesAnswers ? answer(0, "") : answer(status, reply);
            });
        };
        client.show<SceneBase>();
    }

    // Buying takes two taps: the button opens the payment dialog, and btn_pay in it completes the
    // payment.
    void pay(std::string_view button) {
        tap(button);
        tap("btn_pay");
    }
    // Counts what the client believes it has; player.tools is the server's own count.
    static int64_t held(int code) { return goodsProxy.getGoodsNum(code); }

    bool losesAnswers = false;
};

TEST_F(Shop, GoldBringsMoreTheFirstTime) {
    const GoldPriceRow& pack = *config::tempGoldPrice.begin();
    openNetSceneShop();
    client.wait(0.5);
    look("gold");
    EXPECT_TRUE(client.sees(text(105070, pack.sale1)));
    int64_t gold = userProxy.stock(resource::gold);
    // The first round expects the bonus on top of the pack, the second none. The expected gold
    // grows inside the comparison, so each round builds on the one before, and the label that
    // promises the bonus must be gone after the first.
    for (int extra : {pack.sale1, 0}) {
        pay("gold_1");
        EXPECT_EQ(userProxy.stock(resource::gold), gold += pack.gold + pack.addgold + extra);
        EXPECT_EQ(player.gold, gold);
        EXPECT_FALSE(client.sees(text(105070, pack.sale1)));
    }
}

TEST_F(Shop, WhatWasPaidArrivesOnceThoughItsAnswerIsLost) {
    const PackageRow& package = config::tempPackage[30002];
    const int64_t gold = player.gold, hours = player.tools[200200];
    int bought = 0, failed = 0;
    auto buy = [&] {
        payMoney(
            productOf(package), [&] { ++bought; }, [&] { ++failed; });
    };
    // From here the server credits payments but the client doesn't hear of it. Both purchases are
    // in the player's gold after four seconds, though neither callback need have run yet.
    losesAnswers = true;
    buy();
    client.tap("btn_pay");
    buy();  // he pays for another one while the first is open
    client.wait(0.3);
    client.tap("btn_pay");
    client.wait(4);
    EXPECT_EQ(player.gold, gold + 2 * package.coin);
    losesAnswers = false;
    // Once answers get through, the repeated orders are confirmed. Both callbacks have run, and
    // the gold is still that of two packages, so repeating an order didn't credit it again.
    client.wait(3);
    EXPECT_EQ(bought, 2);
    EXPECT_EQ(player.gold, gold + 2 * package.coin);
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);

    losesAnswers = true;  // until the client is closed
    buy();
    client.tap("btn_pay");
    // After 32 seconds without an answer the client has given up and reports a failure, yet the
    // order must not be forgotten, because it was paid for.
    client.wait(32);
    EXPECT_EQ(failed, 1);
    losesAnswers = false;
    // Resetting the state and logging in stands for a new start of the client. resumeOrders() then
    // finds the unfinished order and brings it to its end.
    resetState();
    login();
    resumeOrders();
    client.wait(0.1);
    EXPECT_EQ(player.gold, gold + 3 * package.coin);
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
    // Three packages with 5 of this item each make 15, which shows that the goods, like the gold,
    // came once for each payment.
    EXPECT_EQ(held(200200), hours + 15);
    sent.clear();
    // With the last order settled nothing may be left to send.
    resumeOrders();
    EXPECT_TRUE(sent.empty());
}

TEST_F(Shop, ADeclinedPaymentGivesNothingAndSaysWhy) {
    const int64_t gold = player.gold;
    int failed = 0;
    const PackageRow& purse = *packagesOf(9).front();
    payMoney(productOf(purse), {}, [&] { ++failed; });
    client.wait();
    // Cleared so that whatever is sent from here on comes from closing the dialog. Closing counts
    // as a failure but asks nothing of the server.
    sent.clear();
    client.tap("btn_close");
    EXPECT_EQ(failed, 1);
    EXPECT_TRUE(sent.empty());
    EXPECT_TRUE(client.sees(text(4000143)));

    // The first round buys the package and failed stays at 1. The second is refused by the server
    // and raises it to 2, while the gold stays at one purchase.
    for (int refused : {0, 1}) {  // one a day
        payMoney(productOf(purse), {}, [&] { ++failed; });
        client.wait(0.3);
        client.tap("btn_pay");
        client.wait(0.1);
        EXPECT_EQ(failed, 1 + refused);
        EXPECT_EQ(player.gold, gold + purse.coin);
    }
    EXPECT_TRUE(client.sees(text(int(server::Refusal::Bought))));
}

// The chosen content belongs to the package: the choice is kept under its code, and the purchase
// brings the goods of that choice, here 20 more of 200321.
TEST_F(Shop, PackagesAreChosenByKindLevelAndContent) {
    openNetSceneShop(4, 7);
    client.wait(0.5);
    look("packs");
    EXPECT_TRUE(client.sees(number_format(config::tempPackage[30007].coin)));
    client.tap("kind_4");
    client.wait(0.5);
    look("storehouse");
    const int64_t iron = held(200321);
    client.tap("btn_choose");
    client.wait(0.3);
    look("choice");
    client.tap("choice_3");
    client.tap("PopupSelectPackage/btn_choose");
    client.wait(0.3);
    pay("btn_buy");
    EXPECT_EQ(held(200321), iron + 20);
    EXPECT_EQ(shopProxy.getChoice(30148), 3);
}

TEST_F(Shop, SomeDaysAKindOfPackageComesDouble) {
    constexpr int KIND = 30148;  // the fourth of the shop
    // The doubling depends on how long ago the player first came, so his first day is moved back
    // by 11 days. The login and the offers must follow, since the client learns of both from the
    // server.
    player.firstLoadTime = wallTime() - 11 * DAY;
    login();
    shopProxy.setOffers(server.ask("User_Login"));
    // An assertion that ends the test, because the kind opened below is only meaningful on such a
    // day.
    ASSERT_TRUE(userProxy.canOpenRandomDoublePackage());
    openNetSceneShop(4, userProxy.randomDoubleCode);
    client.wait();
    EXPECT_TRUE(shows("kind_4/img_double"));
    EXPECT_FALSE(shows("kind_3/img_double"));
    const int64_t gold = player.gold, steel = player.tools[201208];
    pay("btn_buy");
    // Gold and goods both have to be doubled on the server, not just announced by the mark on the
    // tab.
    EXPECT_EQ(player.gold, gold + 2 * config::tempPackage[KIND].coin);
    EXPECT_EQ(player.tools[201208], steel + 10);
}

TEST_F(Shop, AOneDollarPackIsSoldOnceADay) {
    const std::string button = fmt::format("pack_{}/btn_buy", packagesOf(9).front()->code);
    openNetSceneShop(3);
    client.wait();
    // The answer to the first payment is held back. During that time a second tap must show that
    // the order is on its way instead of opening the payment dialog again.
    isSlow = true;
    pay(button);
    client.tap(button);
    EXPECT_FALSE(shows("btn_pay")) << "a second payment would bring nothing";
    EXPECT_TRUE(client.sees(text(ON_ITS_WAY)));
    deliver();
    hear();
    client.wait();
    EXPECT_FALSE(static_cast<Button&>(client.find(button)).enabled());
    shopProxy.setOffers(server.ask("User_Login"));
    EXPECT_TRUE(shopProxy.isBoughtToday(packagesOf(9).front()->code));
    // A whole day goes by in the client, after which the mark of today's purchase must be gone
    // without a new login.
    live(24 * 3600, 3600);
    EXPECT_FALSE(shopProxy.isBoughtToday(packagesOf(9).front()->code));
}

TEST_F(Shop, TheGrowthFundIsSoldOnceThoughItsPageWasLeft) {
    constexpr int FUND = 3;
    cls::SceneWelfareCenter.push(FUND);
    client.wait(0.5);
    // Each request now fails at once with status 0, and the former transport is kept in line to be
    // put back later. The payment thus stays open while the page is replaced.
    const auto line = std::exchange(Request::transport, [](auto&, auto&, auto answer) { answer(0, ""); });
    pay("btn_buy");
    // The new page knows nothing of the tap on the old one. It must learn from the pending order
    // that the fund is already paid for.
    cls::SceneWelfareCenter.replace(FUND);
    client.wait(0.5);
    EXPECT_TRUE(client.sees(text(ON_ITS_WAY)));
    Request::transport = line;
    // Time for the order to be sent again over the restored transport. The page then offers the
    // claim instead of the purchase.
    client.wait(3);
    EXPECT_FALSE(shows("btn_buy")) << "a second payment would bring nothing";
    const int64_t gold = player.gold;
    client.tap("btn_claim");
    EXPECT_GT(player.gold, gold);
}

TEST_F(Shop, TheDailyGiftComesOnceADay) {
    openNetSceneShop();
    client.wait(0.5);
    client.tap("tab_dollar");
    client.wait(2);
    look("dollar");
    const int64_t points = held(200350);
    client.tap("btn_gift");
    client.wait(0.2);
    EXPECT_EQ(held(200350), points + 1);
    // The second tap on the same day must bring nothing, even after three seconds in which an
    // answer could have come.
    client.tap("btn_gift");
    client.wait(3);
    EXPECT_EQ(held(200350), points + 1);
    client.tap("pack_30032/img_chest");
    client.wait(0.3);
    look("purse");
}

TEST_F(Shop, OffersEndWithTheirPurchase) {
    // A copy, so that its size still tells how many offers there were before the purchase.
    const auto offered = shopProxy.getPackagePush();
    ASSERT_FALSE(offered.empty());
    cls::LayerPackageNew.show();
    client.wait(0.5);
    look("offers");
    pay("btn_buy");
    EXPECT_FALSE(robot::find("LayerPackageNew"));
    EXPECT_EQ(shopProxy.getPackagePush().size(), offered.size() - 1);

    cls::LayerPackage.show(30046);
    // An empty map is an explicit statement that nothing is on offer any more, and it closes the
    // open popup. A push without this entry would leave the offers alone.
    dispatchPush(18018, {{"eventPackagePush", Value::map({})}});
    EXPECT_FALSE(robot::find("LayerPackage"));
    cls::Layer_Black_Store.show();  // with nothing on offer it praises one of its own goods
    client.wait(0.5);
    look("special");
    EXPECT_TRUE(shows("today"));
    tap("btn_back");

    cls::LayerEquipmentPackage.show();
    client.wait(0.5);
    tap("kind_3");
    look("equipment");
    EXPECT_TRUE(client.sees(text(config::tempPackage[30123].name)));
    tap("btn_back");

    cls::LayerPackage.show(30046);
    client.wait(0.5);
    look("first");
    // Loads the equipment before the purchase, so that the comparison below shows whether the
    // client's list grew along with the server's.
    proxy::equipProxy.load();
    EXPECT_TRUE(client.sees(text(101209)));
    pay("btn_buy");
    EXPECT_TRUE(userProxy.getFirstEventPackage());
    EXPECT_TRUE(player.heros.contains(70013));
    EXPECT_EQ(proxy::equipProxy.getEquips().size(), player.equips.size());
    // Shown again now that the hero already serves. The popup must name his shards instead, since
    // he can't join twice.
    cls::LayerPackage.show(30046);
    client.wait(0.5);
    EXPECT_TRUE(client.sees(text(config::tempGoods[config::tempHeroDetail[70013].analysis.code].name)))
        << "who serves already brings shards";
}

TEST_F(Shop, ResourcesTellWhatIsSafeAndBringWhatLacks) {
    player.wood = 3800;
    player.tools[200300] = 6;
    login();
    // He has 3,800 of the 25,000 wood he needs, so 21,200 are missing. Packs of 10,000 make that
    // three, and the popup proposes three of the six he owns, which leaves him with 33,800.
    openNetSceneResource(1, {.wood = 25'000});
    client.wait(0.5);
    client.tap("tab_wood");
    client.wait(0.5);
    look("resource");
    client.tap("pack_200300/btn_use");
    client.wait(0.3);
    client.tap("GoodsUseItem/btn_use");
    client.wait(0.3);
    EXPECT_EQ(userProxy.stock(resource::wood), 3800 + 3 * 10'000);  // as many as he is after
    client.tap("tab_silver");
    client.wait(0.2);
    look("silver");
    // Opening the silver tab has chosen the fourth content of this package by itself, without a
    // tap on a choice.
    EXPECT_EQ(shopProxy.getChoice(30148), 4);
}

TEST_F(Shop, VipLevelsAreComparedAndTheirPackagesBoughtInTurn) {
    cls::SceneVIP.push();
    client.wait(0.5);
    look("vip");
    // The two packages of a level have an order: the free one is refused with a message until the
    // paid one has been bought. The gold is then read after the payment, so its later rise comes
    // from the free one alone.
    client.tap("free/btn_buy");  // the other one first
    EXPECT_TRUE(client.sees(text(-9018)));
    pay("paid/btn_buy");
    const int64_t gold = player.gold;
    client.tap("free/btn_buy");
    client.wait(0.2);
    EXPECT_GT(player.gold, gold);
    look("vip_bought");
    client.tap("btn_right");
    client.wait(0.5);
    EXPECT_TRUE(client.sees("VIP6"));
    EXPECT_TRUE(client.sees(text(123401)));

    client.tap("btn_points");
    client.wait(0.5);
    look("points");
    // One point below a whole 4000, so that a single item is enough to reach the next level. The
    // scene is replaced after the login to show the new points.
    player.vipPoints = 3999;
    player.tools[200350] = 1;
    login();
    client.wait();
    cls::SceneVipIncrease.replace();
    client.wait(0.3);
    client.tap("item_200350/btn_use");
    client.wait(0.2);
    EXPECT_EQ(userProxy.getVipLevel(), 4);
    EXPECT_EQ(held(200350), 0);

    player.vipLevel = int(config::tempVIP.size());
    player.tools[200350] = 1;
    // Asked of the server directly, to see that it refuses the item itself once the highest level
    // is reached, whatever the screens may allow.
    EXPECT_EQ(server.ask("Use_Goods", {{"id", 0}, {"code", 200350}, {"num", 1}})["feedback"].num(), -2712);
}

TEST_F(Shop, CardsBringTheirRewardEachDay) {
    cls::SceneMonthlyPackage.push();
    client.wait(0.5);
    look("cards");
    pay("card_30000/btn_buy");
    client.wait(0.3);
    look("cards_bought");
    for (int day = 1; day <= 2; ++day) {
        const int64_t gold = userProxy.stock(resource::gold);
        client.tap("card_30000/btn_claim");
        client.wait(3);
        EXPECT_EQ(userProxy.stock(resource::gold), gold + config::tempMonthlyCard[30000].gold) << "day " << day;
        // Moves the server's clock on by a day. The client has to log in and the scene be built
        // anew before the card can be claimed again.
        setWallTime(wallTime() + DAY);
        login();
        cls::SceneMonthlyPackage.replace();
        client.wait(0.3);
    }

    cls::LayerPackageDetail.show();
    client.wait(0.5);
    look("subscription");
    // One button serves both steps: before the purchase it leads to the payment, afterwards it
    // claims the reward. The gold is read in between, so the reward is measured by itself.
    pay("btn_action");
    client.wait(0.5);
    const int64_t gold = userProxy.stock(resource::gold);
    client.tap("btn_action");
    client.wait(3);
    EXPECT_EQ(userProxy.stock(resource::gold), gold + config::tempSubscriptions[30004].gold);
    EXPECT_TRUE(client.sees(text(101226)));
}

TEST_F(Shop, TheMysteryShopSellsEachOfItsGoodsOnce) {
    cls::Layer_Black_Store.show();
    client.wait(0.5);
    look("market");
    const int64_t gold = player.gold;
    client.tap("ware_1_1/btn_buy");
    client.tap("btn_ok");
    client.wait(0.3);
    EXPECT_LT(player.gold, gold);
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
    // The bought ware stays in its place with its button off. Refreshing the goods below turns it
    // on again.
    EXPECT_FALSE(client.find("ware_1_1").find<Button>("btn_buy").enabled());
    client.wait(3);
    const int64_t left = player.gold;
    client.tap("btn_refresh");
    // The tap alone must not take gold: after both of them the player still has what he had
    // before.
    client.tap("btn_refresh");  // the first is free, the next isn't
    client.wait(3);
    EXPECT_EQ(player.gold, left);
    look("market_new");
    EXPECT_TRUE(client.find("ware_1_1").find<Button>("btn_buy").enabled());
}

TEST_F(Shop, GoldThatIsBoughtOrSpentEarnsRewards) {
    cls::SceneRecharge.push();
    client.wait(0.5);
    look("recharge");
    EXPECT_TRUE(client.sees(text(4307003, 200)));
    payMoney(productOf(*config::tempGoldPrice.begin()));
    client.wait();
    client.tap("btn_pay");
    client.wait(0.3);
    const int64_t minutes = held(200201);
    client.tap("step_1/btn_claim");
    client.wait(2);
    EXPECT_EQ(held(200201), minutes + 5);

    // Spends the gold on the server's side, and the login brings the progress to the client.
    player.payGold(1100);
    login();
    auto& head = director().running()->add<Image>();  // as over the city
    // The head is redrawn when the state it reads changes, as it happens over the city. Opening
    // the popup beside it must still lead to a single request for the progress.
    keep(head, [&head] { updateHead(head, userProxy.image); });
    cls::LayerRecharge.show();
    client.wait(0.5);
    EXPECT_EQ(std::ranges::count(sent, "Get_ReCharge_Info"), 1) << "or its veil would never lift";
    look("spending");
    EXPECT_TRUE(client.sees(text(4306003, 600)));
    const ConsumptionRow& tier = *config::tempConsumption.begin();
    const int64_t before = held(tier.content[0]);
    // The button is found by the tier's code, and the reward is checked by the first item of its
    // content and the number that belongs to it.
    client.tap(fmt::format("tier_{}/btn_claim", tier.code));
    client.wait(3);
    EXPECT_EQ(held(tier.content[0]), before + tier.number[0]);
}

TEST_F(Shop, UsingAnItemTellsWhatItBrought) {
    constexpr int FARMS = 200028, CHARGER = 70013;
    ASSERT_EQ(held(FARMS), 2);
    cls::GoodsUseItem.show(FARMS, 1);
    client.wait(0.3);
    // Two items are used one after the other: the popup stays for the first and tells that 1 is
    // left, and after the last it closes because there is nothing more to use.
    for (int left : {1, 0}) {
        tap("GoodsUseItem/btn_use");
        EXPECT_TRUE(client.sees(text(6515007, left)));
        EXPECT_EQ(player.tools[FARMS], left);
    }
    EXPECT_FALSE(shows("GoodsUseItem"));

    // Adds a hero to the server's answer, as if the item had brought him. The client must notice
    // this in the reply and open the popup that presents him.
    server.additions["Use_Goods"] = {{"heroCode", CHARGER}};
    cls::GoodsUseItem.show(200300, 1);
    client.wait(0.3);
    tap("GoodsUseItem/btn_use");
    EXPECT_TRUE(shows("LayerNewHeroheroshow"));
}
