/*
 * Checks the client's shop state without any screen or server: tests fill the shop proxy directly
 * or through pushes and read it back. Deliveries, offers and the choice of packages all end up in
 * that one shared proxy, so the order of steps within a test matters. The clock is moved by
 * setting the server time.
 */
#include "model/notices.h"
#include "model/shop.h"
#include "model/system.h"
#include "rules/day.h"
#include "tests/heard.h"
#include "tests/now.h"

#include <gtest/gtest.h>

using proxy::shopProxy;

TEST(ShopState, DeliveriesAreFoundByTheirProduct) {
    auto& pack = *config::tempGoldPrice.begin();
    auto& card = *config::tempMonthlyCard.begin();
    // The value says whether the first purchase is still to come: 1 keeps the bonus, 0 means it is
    // used up.
    shopProxy.setData({{std::to_string(pack.code), 1}, {"35000", 0}});
    EXPECT_TRUE(shopProxy.isFirstCharge(pack.code));
    EXPECT_FALSE(shopProxy.isFirstCharge(35000));
    const std::string package = config::tempPackage.begin()->pelmora_product_id;
    EXPECT_EQ(heard(notice::USER_BUY_PACKAGE,
                  [&] {
                      // Gold packs and cards are known by their sku, packages by their product id,
                      // and "x" by nothing. Of the four deliveries just one may raise the notice,
                      // while the pack and the card leave their traces in the state checked below.
                      for (auto& id : {pack.pelmora_sku, card.sku, package, std::string("x")})
                          dispatchPush(19002, {{"productId", id}});
                  }),
        1);
    EXPECT_FALSE(shopProxy.isFirstCharge(pack.code));

    EXPECT_EQ(shopProxy.getMonthlyPackageRestDay(card.code), 30);
    shopProxy.collectMonthlyPackage(card.code);
    EXPECT_EQ(shopProxy.getMonthlyPackageRestDay(card.code), 29);
    EXPECT_EQ(shopProxy.getMonthlyPackageRestDay(1), 0);
    proxy::systemProxy.setServerTime(NOW + 30 * day::SECONDS);
    EXPECT_EQ(shopProxy.getMonthlyPackage(card.code).state, MonthlyCard::none) << "it can be bought anew";
}

// What the login sends is laid over the configured row: ids are replaced, while gold, which isn't
// sent, keeps its configured value. A package without a ratio counts as 1.
TEST(ShopState, TheLoginChangesOffers) {
    auto& card = *config::tempSubscriptions.begin();
    shopProxy.setOffers({{"tempPackage", Value{{"30002", Value{{"ratio", 1.5}}}}},
        {"tempSubCard",
            Value{{std::to_string(card.code), Value{{"pelmora_product_id", "sub.x"}, {"pelmora_sku", "sub.y"},
                                                  {"discount_sku", Value::list({Value("sub.less")})}}}}}});
    EXPECT_EQ(shopProxy.getRatio(30002), 1.5);
    EXPECT_EQ(shopProxy.getRatio(30003), 1);
    EXPECT_EQ(shopProxy.getProductIds(card.code), (std::vector<std::string>{"sub.x", "sub.less"}));
    EXPECT_EQ(shopProxy.getSubscription(card.code).pelmora_sku, "sub.y");
    EXPECT_EQ(shopProxy.getSubscription(card.code).gold, card.gold);
}

TEST(ShopState, TwoPlacesNeverOfferTheSame) {
    EXPECT_EQ(shopProxy.drawOffer(0), 0);
    // With a single offer the first place takes it and the second gets 0, rather than showing it
    // twice.
    dispatchPush(18018, Value::parse(R"({"eventPackagePush": {"30010": 1}})"));
    EXPECT_EQ(shopProxy.drawOffer(0), 30010);
    EXPECT_EQ(shopProxy.drawOffer(1), 0);
    dispatchPush(18018, Value::parse(R"({"eventPackagePush": {"30010": 1, "30011": 1}})"));
    // A push that says nothing about offers leaves them as they are, so both places still find
    // one.
    dispatchPush(18018, {});
    EXPECT_EQ(shopProxy.drawOffer(0), 30010);
    EXPECT_EQ(shopProxy.drawOffer(1), 30011);

    EXPECT_EQ(shopProxy.getPackageCode(), 30002);
    dispatchPush(20011, {{"eventPackage", 30005}});
    EXPECT_EQ(shopProxy.getPackageCode(), 30005);
    // The kind is drawn once and then kept: twenty more draws must agree with the first.
    int type = shopProxy.drawPackageKind();
    for (int i = 0; i < 20; ++i) EXPECT_EQ(shopProxy.drawPackageKind(), type);
}
