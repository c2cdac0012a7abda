/*
 * Follows the purchase of gold from payMoney or a stored order to the moment the gold is on the
 * account. A scene is shown before anything is bought. The amount the client shows is compared
 * with the server's, which alone decides when gold has come.
 */
#include "ui/popups/purchase.h"

#include "engine/store.h"
#include "link/channel.h"
#include "model/user.h"
#include "tables/offers.h"
#include "tests/client.h"
#include "tests/fakeserver.h"
#include "tests/localserver.h"

TEST(Purchase, APriceWithoutAProductBuysNothing) {
    Client client;
    client.show<Scene>();
    FakeServer server;
    bool failed = false;
    // The failure is reported before payMoney returns, and no request goes out.
    payMoney({}, {}, [&] { failed = true; });
    EXPECT_TRUE(failed);
    EXPECT_TRUE(server.sent.empty());
}

TEST(Purchase, AnOpenOrderOutlivesANewTableOfPrices) {
    Client client;
    LocalServer server;
    client.show<Scene>();
    UserProxy::uid = server.player().uid;
    proxy::userProxy.setData(server.ask("User_Login"));
    // The order's ProductCode is an old number, so the pack must be recognised by its ProductId.
    constexpr int NUMBER_OF_YORE = 999;
    const auto& pack = *config::tempGoldPrice.begin();
    // Open orders lie in the store as JSON under their order ids, each with the uid of its buyer.
    store::set("orders", Value{{"7", {{"UserName", UserProxy::uid}, {"ProductId", productOf(pack).id},
                                         {"ProductCode", NUMBER_OF_YORE}, {"OrderId", "7"}}}}
                             .json());
    const int64_t before = server.player().gold;
    resumeOrders();
    EXPECT_GE(server.player().gold, before + pack.gold);
    // A paid order must be closed, or it would be taken up again.
    EXPECT_FALSE(isOrdered(productOf(pack).id));
}

TEST(Purchase, ComesFromTheServerAlone) {
    Client client;
    GameServer server;  // over the wire, as the balance is asked for there
    ASSERT_TRUE(server.start());
    config::settings.DEV_UID = "1000001";
    server.leadClient();
    connectState();
    UserProxy::uid = config::settings.DEV_UID;
    proxy::userProxy.tokenId = config::settings.DEV_TOKEN;
    proxy::userProxy.setStock(resource::gold, server.player().gold);
    client.show<Scene>();

    int64_t before = proxy::userProxy.stock(resource::gold);
    bool bought = false;
    payMoney(productOf(*config::tempGoldPrice.begin()), [&] { bought = true; });
    client.wait();
    client.tap("btn_pay");
    // Paying alone changes nothing; the amount waits for the server.
    EXPECT_EQ(proxy::userProxy.stock(resource::gold), before);
    // Each turn serves the server's connections first and then gives bought, so both ends move on
    // while the client waits.
    client.waitFor([&] { return server.poll(), bought; });
    EXPECT_EQ(proxy::userProxy.stock(resource::gold), server.player().gold);
    EXPECT_GT(proxy::userProxy.stock(resource::gold), before);
}
