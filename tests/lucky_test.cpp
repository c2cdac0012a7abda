/*
 * Plays the lucky wheel and its card game against the local server. Most tests set stones, balls
 * or items on the server's player, call put() to give the wheel known prizes and open it, then tap
 * through the game and compare the client's stocks with the server's. Two differ: one reads card
 * texts alone, the other sends thousands of spins by hand to weigh what they bring.
 */
#include "model/lucky.h"

#include "model/goods.h"
#include "tests/play.h"
#include "ui/bases.h"
#include "ui/doors/heroes.h"

using proxy::goodsProxy, proxy::userProxy;

class Lucky : public Play {
protected:
    // A scene beneath the wheel, to which leaving it returns.
    Lucky() { client.show<SceneBase>(); }

    // A wheel that the test knows.
    void put(const char* prize) {
        // All twelve places hold the same prize, so it doesn't matter where the wheel stops. The
        // login carries it to the client, along with stocks set before, and so must come before
        // the scene opens.
        player.more.set("turntable", {{"turntableItemList", Value::list(std::vector<Value>(12, prize))}});
        login();
        cls::SceneLuckyRoll.push();
        client.wait(0.2);
    }
};

TEST(LuckyCards, AreReadAsTheyAreWrittenAndNothingElseIsTakenOnTrust) {
    // Prints kind, code and number. The figure before the bar isn't part of them, and a text that
    // doesn't fit gives zeros throughout.
    auto written = [](std::string_view text) {
        const LuckyCard card = readLuckyCard(text);
        return fmt::format("{} {} {}", int(card.kind), card.code, card.num);
    };
    EXPECT_EQ(written("3|tools,200201,5"), "1 200201 5");
    EXPECT_EQ(written("4|Gold_50"), "2 0 50");
    EXPECT_EQ(written("5|Double_2"), "3 0 2");
    for (auto text : {"", "1|", "1|tools,7,5", "1|Gold_-5", "1|Double_99", "1|Double_../../x"})
        EXPECT_EQ(written(text), "0 0 0") << text;
}

TEST_F(Lucky, AStoneTurnsTheWheel) {
    player.stone = 2;
    put("res,stone,5");
    look("wheel");
    EXPECT_TRUE(client.sees("Spin the wheel and win!"));
    client.tap("btn_spin");
    client.tap("btn_spin");  // it turns already
    client.wait(1);
    look("turning");
    client.wait(5);
    look("won");
    // One stone paid and five won: 2-1+5 = 6. Had the second tap counted, it would be 2-2+10 = 10.
    EXPECT_EQ(player.stone, 6);
    EXPECT_EQ(userProxy.stock(resource::stone), 6);
    client.wait(3);

    // Only the server knows that the stones are gone; the client still holds 6 and lets him try.
    player.stone = 0;
    client.tap("btn_spin");  // refused, but one can try again
    client.wait(0.5);
    player.stone = 1;
    client.tap("btn_spin");
    director().back();
    client.wait();
    EXPECT_EQ(userProxy.stock(resource::stone), player.stone) << "what was won is kept, whoever leaves early";
}

// Who turns over the free card alone.
TEST_F(Lucky, ASpinBringsAboutWhatAStoneCosts) {
    // Many spins, so that single lucky ones hardly move the average.
    constexpr int SPINS = 4000, STONE = 10;
    player.stone = SPINS;
    player.tools = {};
    const double before = worth();
    for (int i = 0; i < SPINS; ++i) {
        const Value reply = server.ask("CS_TURNTABLE", {{"type", 2}});
        // A spin without the card game is over; the messages below belong to the cards.
        if (!reply["turntableBody"]["turntableState"].num()) continue;
        server.ask("CS_TURNTABLE", {{"type", 3}});
        server.ask("CS_TURNTABLE", {{"type", 4}, {"pos", 1}});
        server.ask("CS_TURNTABLE", {{"type", 5}});
    }
    // worth() has already lost the stone paid for each spin, so its price is added back: a loss of
    // 2 per spin would mean that one brings 8. Between 5 and 20 is accepted.
    const double spin = (worth() - before) / SPINS + STONE;
    EXPECT_GT(spin, STONE / 2);
    EXPECT_LT(spin, STONE * 2);
}

TEST_F(Lucky, CardsAreShuffledAndTurnedForBalls) {
    // One stone for the spin and three balls, just the 0+1+2 that the first three cards cost.
    player.stone = 1, player.ball = 3;
    const int64_t gold = player.gold;
    put("lottery,1");
    client.tap("btn_spin");
    client.wait(7);
    look("dealt");
    ASSERT_TRUE(client.sees("Shuffle"));
    client.tap("btn_main");
    client.wait(0.7);
    look("shuffling");
    client.wait(2);
    EXPECT_TRUE(client.sees("Give up"));
    Node& table = client.find("table");
    for (int pos : {1, 2, 9}) {  // for 0, 1 and 2 balls
        robot::tap(*table.child(pos));
        client.wait(4);
    }
    look("turned");
    EXPECT_EQ(player.ball, 0);
    EXPECT_EQ(userProxy.stock(resource::ball), 0);
    robot::tap(*table.child(5));  // refused: 4 balls
    client.wait(1);
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
    EXPECT_GE(player.gold, gold);
    // The prizes of the turned cards must have reached the client's bag as well.
    for (auto& [code, num] : player.tools) EXPECT_EQ(goodsProxy.getGoodsNum(code), num) << code;

    client.tap("btn_record");
    client.wait(0.4);
    look("record");
    EXPECT_TRUE(client.sees("Card 3"));
    client.tap("btn_close");
    director().back();  // the game goes on, so this leaves the wheel, too
    client.wait(0.5);
    EXPECT_FALSE(cls::SceneLuckyRoll.isRunning());

    cls::SceneLuckyRoll.push();
    client.wait(0.5);
    client.tap("btn_main");
    // The game was still on when the wheel opened again, so the main button gives it up, after a
    // confirmation. The cards go, the wheel stays.
    client.tap("btn_ok");
    client.wait(0.5);
    EXPECT_FALSE(robot::find("table"));
    EXPECT_TRUE(cls::SceneLuckyRoll.isRunning());
}

TEST_F(Lucky, StonesAreBoughtAndUsed) {
    constexpr int TEN_STONES = 200827;
    // Stock and item are set before put(), whose login brings them to the client.
    player.stone = 0;
    player.tools[TEN_STONES] = 1;
    put("res,food,100");
    client.tap("btn_stones");
    client.wait(0.3);
    look("stones");
    client.tap("btn_use");
    client.wait(0.3);
    EXPECT_EQ(userProxy.stock(resource::stone), 10);
    const int64_t gold = userProxy.stock(resource::gold);
    client.tap("btn_buy");
    client.tap("btn_ok");
    client.wait(0.3);
    EXPECT_LT(userProxy.stock(resource::gold), gold);
    EXPECT_GT(userProxy.stock(resource::stone), 10);
    EXPECT_EQ(userProxy.stock(resource::stone), player.stone);
    director().back();
    client.wait(0.3);
    // The wheel beneath must show the new stock once the shop is left.
    EXPECT_TRUE(client.sees(std::to_string(player.stone)));
}

TEST_F(Lucky, OthersShowTheirCards) {
    // The second entry has no pos, and must not turn up as a card 0.
    cls::LayerLuckyRecord.show(Value::parse(R"([{"value": "1|Gold_50", "pos": 1}, {"value": "2|../x,y,z"}])"), true);
    client.wait(0.3);
    look("others");
    EXPECT_TRUE(client.sees("50 gold") || client.sees("Card 1"));
    EXPECT_FALSE(client.sees("Card 0"));
    tap("btn_go");
    EXPECT_TRUE(cls::SceneLuckyRoll.isRunning());
}
