/*
 * Drives the wall and fountain popups against a playable server and compares what they show, what
 * the client's proxies hold and what the server's player holds. The tests set up that player
 * directly, and login() then carries the change to the client. After that a popup is opened and
 * tapped. Answers can be held back with isSlow until deliver(), or dropped with isLost, so that
 * double taps, closed screens and failed loading can be tried out.
 */
#include "engine/bars.h"
#include "engine/button.h"
#include "model/defense.h"
#include "model/system.h"
#include "model/user.h"
#include "model/wish.h"
#include "tests/play.h"
#include "ui/doors/city.h"
#include "ui/format.h"
#include "ui/popups/alert.h"

using proxy::defenseProxy;
using proxy::userProxy;

// The services of the city's buildings: the wall and the fountain.
class Services : public Play {
protected:
    Services() : Play("7fire") {
        // The lambda keeps the transport that was in place and passes requests on to it. With
        // isLost set, the request doesn't reach that transport at all, and the caller gets status
        // 0 with an empty text at once.
        Request::transport = [this, wire = Request::transport](auto& url, auto& body, auto answer) {
            isLost ? answer(0, "") : wire(url, body, answer);
        };
        proxy::systemProxy.start();
        client.show<SceneBase>();
    }
    // The wait lets the popup load before a test looks at it. The result is a reference into the
    // running scene, so it mustn't be used once the popup has closed.
    template <class Door>
    Popup& open(const Door& door) {
        Popup* shown = door.show();
        client.wait();
        return *shown;
    }
    bool isEnabled(const char* button) { return director().running()->find<Button>(button).enabled(); }

    bool isLost = false;
};

TEST_F(Services, AFireEatsAtTheWallUntilItIsPutOut) {
    const int left = defenseProxy.getDefenseValue();
    const int64_t seconds = defenseProxy.getBurningEndTime() - proxy::now();
    open(cls::SceneCityDefense);
    EXPECT_TRUE(client.sees("Your city is burning!"));
    EXPECT_TRUE(client.sees("Burns for " + clockText(seconds)));
    EXPECT_EQ(read("text_defenseValue"), shareText(left, player.maxDefense()));
    EXPECT_TRUE(client.sees(text(102337, 1, 18)));
    // The rate shown above is 1 point in 18 seconds, so 18.5 seconds are enough for exactly one
    // point to burn.
    client.wait(18.5);
    EXPECT_EQ(read("text_defenseValue"), shareText(left - 1, player.maxDefense()));
    ++player.at(2)->level;
    // The open popup has to follow a new login: one point has burnt and 1000 are added, which
    // makes left - 1 + 1000 = left + 999. The maximum is read again because the building's level
    // went up too.
    player.defenseValue += 1000;
    login();
    client.wait(1);
    EXPECT_EQ(read("text_defenseValue"), shareText(left + 999, player.maxDefense())) << "it was raised";

    client.tap("btn_putOut");
    // At 36 seconds for one gold, 41 gold stand for up to 1476 seconds of fire.
    EXPECT_TRUE(client.sees("41"));  // gold, 36 seconds each
    const int64_t gold = userProxy.stock(resource::gold);
    client.tap("btn_ok");
    EXPECT_EQ(userProxy.stock(resource::gold), gold - 41);
    EXPECT_TRUE(client.sees("Your wall is damaged"));
    EXPECT_TRUE(client.sees("Nothing is burning"));
    EXPECT_FALSE(isEnabled("btn_putOut"));
}

TEST_F(Services, AFireThatHasBurntOutLeavesItsDamage) {
    player.defenseValue = player.maxDefense();
    // The server's clock counts milliseconds, while client.wait() takes seconds: the fire ends
    // after 3 seconds, and the 5 seconds below outlast it.
    player.burningEndTime = wallTime() + 3000;
    login();
    open(cls::SceneCityDefense);
    EXPECT_TRUE(isEnabled("btn_putOut"));
    client.wait(5);
    EXPECT_TRUE(client.sees("Your wall is damaged"));
    EXPECT_FALSE(isEnabled("btn_putOut"));
    client.tap("btn_repair");
    EXPECT_TRUE(client.sees("Your wall stands firm"));
    // One repair adds a tenth of the maximum. The short fire took less than that, so the wall ends
    // at its maximum and not above it.
    EXPECT_EQ(defenseProxy.getDefenseValue(), player.maxDefense());
}

TEST_F(Services, TheMasonsRestBetweenRepairs) {
    player.burningEndTime = 0;
    player.defenseValue = 1;
    player.addDefenseValueEndTime = wallTime() + 3000;
    login();
    open(cls::SceneCityDefense);
    EXPECT_EQ(director().running()->find<Bar>("loadingBar").percent(), 1);
    EXPECT_FALSE(isEnabled("btn_repair"));
    EXPECT_EQ(director().running()->find<Button>("btn_repair").title().text(), "");
    client.wait(5);
    ASSERT_TRUE(isEnabled("btn_repair"));
    // With the answer held back, the second tap falls while the first repair is still under way.
    // It must not send another request, so just one answer is waiting in late.
    isSlow = true;
    client.tap("btn_repair");
    client.tap("btn_repair");
    EXPECT_EQ(late.size(), 1u);
    deliver();
    EXPECT_EQ(defenseProxy.getDefenseValue(), 1 + player.maxDefense() / 10);
    EXPECT_FALSE(isEnabled("btn_repair"));
    // This compares texts, which orders times correctly because the clock has a fixed width with
    // leading zeros. At least 29 minutes 50 seconds of the new rest must remain.
    EXPECT_GE(read("text_timeLeft"), "00:29:50");
}

TEST_F(Services, ALordWhoseWallsHaveFallenBeginsElsewhere) {
    player.defenseValue = 10;
    // The fire began 200 seconds ago. At a point in 18 seconds that costs 11 points, more than the
    // 10 the wall had, so it counts as fallen.
    player.burningBeginTime = wallTime() - 200'000;
    player.burningEndTime = wallTime() + 3000;
    login();
    EXPECT_TRUE(defenseProxy.hasFallen());
    // The pair copies the old place, since the request below moves the player himself.
    const std::pair before{player.x, player.y};
    const Value reply = server.ask("User_Reset_Defense");
    EXPECT_NE(std::pair(player.x, player.y), before);
    EXPECT_EQ(reply["x"].num(), player.x);
    EXPECT_EQ(player.defenseValue, player.maxDefense());
}

// Closing a popup while its request is under way must not lose the result. The answer has to reach
// the proxies even though the screen that asked is gone, or the client's stock would differ from
// the server's.
TEST_F(Services, WhatWasPaidCountsAfterTheScreenHasClosed) {
    Popup& wall = open(cls::SceneCityDefense);
    isSlow = true;
    client.tap("btn_putOut");
    client.tap("btn_ok");
    wall.close();
    deliver();
    EXPECT_FALSE(defenseProxy.isOnFire());
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);

    Popup& fountain = open(cls::SceneWish);
    // Held back anew for the second request, so that the fountain too is closed before its answer
    // comes.
    isSlow = true;
    client.tap("btn_food");
    fountain.close();
    deliver();
    EXPECT_EQ(userProxy.stock(resource::food), player.food);
    EXPECT_EQ(proxy::wishProxy.getFreeWishes(), config::tempWish[9].free - 1);
}

TEST_F(Services, WishesAreFreeThenAskOnceForTheirPrice) {
    // The counter holds the wishes already made: with all but two of the free ones used, two
    // remain. The price of the next paid food wish starts at 6.
    player.more.set("wishTimes", {{"food", config::tempWish[9].free - 2}, {"foodWish", 50}, {"foodWishGold", 6}});
    Popup& visit = open(cls::SceneWish);
    EXPECT_TRUE(client.sees("Free wishes: 2"));
    EXPECT_EQ(read("btn_food/textnum"), "10,650");
    const int64_t gold = userProxy.stock(resource::gold);
    isSlow = true;
    // The first tap sends a wish, the second is queued behind it, and the third finds both free
    // ones spoken for and opens the question about the price.
    for (int i = 0; i < 3; ++i) client.tap("btn_food");
    EXPECT_EQ(late.size(), 1u);  // the second wish waits for its turn, the third isn't free any more
    EXPECT_EQ(read("txt_price"), "6");
    deliver();
    EXPECT_TRUE(client.sees("Wishes left: 18"));
    EXPECT_EQ(read("btn_food/textnum_gold"), "Wish 6");
    // Delivering the answer also lets the queued wish through. Both were free, so the gold hasn't
    // changed although the price question is open.
    EXPECT_EQ(userProxy.stock(resource::gold), gold);
    client.tap("btn_ok");
    EXPECT_EQ(userProxy.stock(resource::gold), gold - 6);
    // The price has risen from 6 to 8, and this time it is taken without a question, because he
    // agreed to pay during this visit.
    client.tap("btn_food");
    EXPECT_EQ(userProxy.stock(resource::gold), gold - 6 - 8);

    visit.close();
    open(cls::SceneWish);
    client.tap("btn_wood");
    EXPECT_EQ(userProxy.stock(resource::gold), gold - 6 - 8 - 2);  // who comes without free ones knows
}

TEST_F(Services, TheCastleOpensTheWishes) {
    // Each digit stands for one button in the order of the inner loop: food, wood, iron, silver,
    // steel. "11101" means that at level 10 steel is open while silver still waits for level 15.
    for (auto [level, open] : {std::pair{9, "11000"}, {10, "11101"}, {15, "11111"}}) {
        player.at(1)->level = level;
        login();
        // The loop's own variable open hides the fixture's method of that name, hence this->.
        Popup& fountain = this->open(cls::SceneWish);
        std::string enabled;
        for (auto* button : {"btn_food", "btn_wood", "btn_iron", "btn_silver", "btn_steel"})
            enabled += isEnabled(button) ? '1' : '0';
        EXPECT_EQ(enabled, open) << level;
        EXPECT_EQ(fountain.find("steel").visible(), level >= 10);
        fountain.close();
    }
}

TEST_F(Services, AFountainWithoutAnAnswerLocksNothing) {
    isLost = true;
    // Shown without the helper open(), which would return a reference to a popup that has already
    // gone. The weak pointer turns empty when the popup is destroyed, and that is how the test
    // sees that it closed by itself.
    Popup* fountain = cls::SceneWish.show();
    Weak<Popup> still(fountain);
    client.wait(1);
    EXPECT_FALSE(still);
}
