// Reports of wars, as the player reads them.
#include "engine/image.h"
#include "engine/label.h"
#include "engine/listview.h"
#include "model/global.h"
#include "model/mail.h"
#include "server/mail/mail.h"
#include "tests/fakeserver.h"
#include "tests/play.h"
#include "ui/doors/mail.h"
#include "ui/format.h"

using proxy::emailProxy;

// Adds to Play the means to read a screen: texts collects its labels, says looks for one of them,
// and open shows a mail alone. Tests give a report as JSON and check the words a player would see.
class Reports : public Play {
protected:
    // A node's own text comes before those of its children, and children follow in their order.
    // The order of names in a list can therefore be read from the result.
    static std::vector<std::string> texts(const Node& in) {
        std::vector<std::string> found;
        // A lambda can't name itself, so it is handed in as self, and the recursion needs the
        // return type written out.
        auto read = [&](auto& self, const Node& node) -> void {
            if (auto* label = dynamic_cast<const Text*>(&node)) found.push_back(label->text());
            for (auto& child : node.children()) self(self, *child);
        };
        read(read, in);
        return found;
    }
    static bool says(const std::string& words) {
        // Just whole labels match: "700" isn't found in "~700", on which the tests of towers rely.
        auto all = texts(*director().running());
        return std::ranges::find(all, words) != all.end();
    }
    static Mail report(const char* json) { return readMail(Value::parse(json)); }
    void open(const ScreenDoor<Mail>& door, const Mail& mail) {
        // The screen before must go, or its labels would be found as well.
        director().clear();
        door.push(mail);
        client.wait(0.1);
    }
};

// The player defends himself against a rally of two.
constexpr const char* DEFENCE = R"({"id": 5, "type": "mailWar", "isAttack": 0, "isWin": 0, "fightType": 3, "uid": "1",
    "fUid": "8", "mName": "Me", "fName": "Rowan", "fGuildShortName": "OAK", "mX": 10, "mY": 11, "fX": 20, "fY": 21,
    "mLostForce": -1500, "income": {"food": 12500, "wood": 999}, "mBuff": {"8030": 0.1234, "8019": 0.2},
    "fBuff": {"8019": 0.2},
    "massDetails": {"7": {"name": "Maud", "army": {"42300001": {"survival": 9, "lost": 3, "kill": 4, "wounded": 2}}},
                    "8": {"name": "Rowan", "army": {}, "hero": {"code": 70019, "kill": 77, "isLost": 1}}},
    "enemyDetails": {"3": {"name": "Ally", "army": {}},
                     "1": {"name": "Me", "army": {}, "trapDetails": {"41600004": {"survival": 1, "lost": 2}}}}})";

TEST_F(Reports, ABattleIsComparedSideBySide) {
    open(cls::SceneBattleReport, report(DEFENCE));
    EXPECT_TRUE(says(text(105118)));
    EXPECT_TRUE(says(text(105696, "(OAK)Rowan")));
    EXPECT_TRUE(says(text(105518, "X:10 Y:11")));
    // A defeat turns the income into a loss: 12,500 of food are shortened to -12.5K, while the
    // lost force is written out in full.
    EXPECT_TRUE(says("-12.5K")) << "what he lost";
    EXPECT_TRUE(says("-1,500"));
    // Bonuses of garrisons count for the enemy alone.
    EXPECT_TRUE(says("12.34%"));
    EXPECT_TRUE(says("20%"));

    constexpr int BUTTON = 3;  // a row of the list
    // The list must bring this row into view before its button can be tapped.
    director().running()->find<ListView>("list").showRow(BUTTON);
    client.wait(0.1);
    client.tap("btn_details");
    client.wait(0.5);
    const auto rows = texts(*director().running()->find("columns").parent());
    // A name that isn't there gets the place behind the last, so a missing first name fails the
    // comparison. Rowan has the key "8" and Maud "7", so the order isn't simply that of the keys.
    auto place = [&](const std::string& words) { return std::ranges::find(rows, words) - rows.begin(); };
    EXPECT_LT(place("Rowan"), place("Maud")) << "the leader comes first";
    EXPECT_LT(place("Maud"), place("Me"));
    EXPECT_LT(place("Me"), place("Ally")) << "then who has traps";
    EXPECT_EQ(std::ranges::count(rows, text(105697)), 1) << "Maud came without a hero";

    // The points of the income are added up: 1000 + 250 make 1,250. Without details of armies
    // there is no button for them.
    open(cls::SceneBattleReport, report(R"({"id": 6, "type": "mailWar", "isAttack": 1, "isWin": 7, "fightType": 13,
        "fName": "x", "hideHero": true, "income": {"basePoint": 1000, "getAddPoint": 250}})"));
    EXPECT_TRUE(says(text(105549)));
    EXPECT_TRUE(says(text(105695, text(122240, 1))));
    EXPECT_TRUE(says("1,250"));
    EXPECT_FALSE(director().running()->seek<Node>("btn_details"));

    open(cls::SceneBattleReport, report(R"({"id": 7, "type": "mailWar", "isAttack": 1, "isWin": 1, "fightType": 3,
        "fName": "Raiders", "fUid": ""})"));
    EXPECT_TRUE(says("Raiders")) << "they have no lord";

    // The player's uid is "1" but the castle is that of "9", so its lord's name stands before the
    // place.
    open(cls::SceneBattleReport, report(R"({"id": 8, "type": "mailWar", "isAttack": 0, "isWin": 1, "fightType": 3,
        "uid": "1", "mUid": "9", "mName": "Maud", "fName": "Konrad", "mX": 10, "mY": 11})"));
    EXPECT_TRUE(says(text(105699, "Konrad")) && says(text(105518, "Maud (X:10 Y:11)"))) << "at an ally's castle";
}

constexpr const char* SCOUTED = R"({"id": 9, "type": "mailScout", "isScout": 1, "scoutType": 3, "name": "Rowan",
    "uid": "8", "guildShortName": "OAK", "x": 7, "y": 8, "resource": {"food": 5000, "wood": 1, "iron": 2, "silver": 3},
    "army": {"42300001": 700, "42300002": 0}, "trap": {"41600001": 0, "41600002": 40}, "hero": {"code": 70019},
    "aidInfo": {"a": {"name": "Maud", "level": 4, "army": {"42300001": 50}},
                "b": {"name": "Hugh", "level": 5, "army": {"42400001": 60}, "hero": {"code": 70007}}},
    "fBuff": {"8030": 0.125, "8046": 5500, "8031": 0}})";

TEST_F(Reports, ATowerTellsMoreTheHigherItIs) {
    // Each row has a tower's level, what it shows and what it still hides. Amounts are rough at
    // first, with a "~", and exact from 22 on. Helpers are first one sum, 50 + 60 = 110, and named
    // at 17. The bonus of 0.125 appears at 24 as 12.5%, the one of 5500 just at 28.
    struct {
        int tower;
        std::vector<std::string> seen, hidden;
    } cases[] = {{1, {"(OAK)Rowan", "X:7 Y:8"}, {text(102211), text(105530)}},
        {3, {text(102211), "5.0K"}, {text(102210), text(105530)}}, {4, {text(105530), "~700"}, {text(102142)}},
        {12, {"~700", "~40", "~0", "~110"}, {"Maud"}}, {17, {"Maud", "Hugh", "~60"}, {"~50", "700"}},
        {22, {"700", "40", "110", "60"}, {"~700", text(114140)}}, {24, {text(114140), "12.5%"}, {"5,500"}},
        {28, {"12.5%", "5,500"}, {}}};
    for (auto& each : cases) {
        director().clear();
        Mail shared = report(SCOUTED);
        shared.id = 0;
        // The level comes along as an argument, so one report serves all the cases.
        cls::SceneBattleSpy3.push(shared, each.tower, 9);
        client.wait(0.1);
        for (auto& words : each.seen) EXPECT_TRUE(says(words)) << each.tower << " lacks " << words;
        for (auto& words : each.hidden) EXPECT_FALSE(says(words)) << each.tower << " tells " << words;
        EXPECT_FALSE(director().running()->seek<Node>("btn_share")) << "it is another player's";
    }
    // An alliance's castle has neither stores nor traps.
    director().clear();
    Mail shared = report(SCOUTED);
    shared.id = 0;
    cls::SceneBattleSpy4.push(shared, 28, 30);
    client.wait(0.1);
    EXPECT_TRUE(says(text(105531)));
    // A tower of 28 would show these sections in a player's castle, so they are missing because of
    // the kind of castle.
    for (int section : {102211, 102142}) EXPECT_FALSE(says(text(section)));
}

TEST_F(Reports, ShowTheAllianceWhatWasScouted) {
    FakeServer field;  // whose own rooms take other lines
    // Puts the player in the battle field by all that decides it: his state, the kingdom and the
    // view. Sharing would then go to the field's chat if it followed where he is.
    proxy::userProxy.setBattleField({{"status", 1}, {"fieldSid", 9}});
    global.toKingdomSid = 9;
    global.view = RootView::BattleField;
    cls::SceneBattleSpy3.push(report(SCOUTED));
    client.wait(0.1);
    client.tap("btn_share");
    EXPECT_FALSE(field.last("Send_BattleField_Chat")) << "it is for those at home";
}

TEST_F(Reports, ShortNewsSayWhoAndWhere) {
    // The same mail tells different news by these three: whose scout it was, which ward the castle
    // had and what was scouted.
    auto scout = [](int isScout, int ward, int type) {
        return readMail(Value{{"id", 3}, {"type", "mailScout"}, {"isScout", isScout}, {"buffCode", ward},
            {"scoutType", type}, {"name", "Rowan"}});
    };
    // Each case names the screen and one line it must show. In the last, the content "3110119" is
    // the number of a text and is shown as that text, while "Rain" is no number and stands as it
    // is.
    struct {
        const ScreenDoor<Mail>& door;
        Mail mail;
        std::string says;
    } cases[] = {
        {cls::SceneBattleSpy, scout(0, 0, 3), text(105693, "Rowan")},
        {cls::SceneBattleSpy, scout(0, 0, 1), text(105667, "Rowan")},
        {cls::SceneBattleSpy2, scout(1, 8122, 3), text(114005)},
        {cls::SceneBattleSpy2, scout(1, 8117, 3), text(3110117, "Rowan")},
        {cls::SceneBattleSpy2, scout(0, 8122, 3), text(105554, "Rowan")},
        {cls::SceneBattleReport2, report(R"({"id": 1, "isWin": 0, "isAttack": 1, "fName": "Rowan"})"), text(105585)},
        {cls::SceneOccupyReport,
            report(R"({"id": 1, "x": 3, "y": 4, "name": "Me", "lv": 6, "army": {"42300001": 1200, "42300002": 0}})"),
            "1,200"},
        {cls::SceneWarTip, report(R"({"id": 1, "tiptitle": "Rain", "title": "105705x", "content": "3110119"})"),
            text(3110119)},
    };
    for (auto& each : cases) {
        open(each.door, each.mail);
        EXPECT_TRUE(says(each.says)) << each.door.name << ": " << each.says;
    }
    // The screen of the last case is still open here.
    EXPECT_TRUE(says("Rain"));
}

TEST_F(Reports, TellWhoseFieldItWas) {
    // Level 0 means a field of the alliance, which is named without a level; 3 is an ordinary one
    // and shows it.
    for (int level : {0, 3})
        server::deliver(server.player(), "mailGather", {{"lv", level}, {"resource", {{"wood", 800}}}});
    // Drops the pushes of these mails, so that what is shown comes from the load alone.
    server.player().pushes.clear();
    emailProxy.load();
    cls::SceneResColReport.push();
    client.wait(0.3);
    EXPECT_TRUE(says(text(4300015))) << "the alliance's sawmill";
    EXPECT_TRUE(says(levelText(text(102011), 3)));
}

TEST_F(Reports, SiegesAreReadInTheirList) {
    server::deliver(server.player(), "mailSiege",
        {{"isWin", true}, {"blackKNightLevel", 4}, {"soldierCount", 400}, {"beKilled", 123}, {"score", 77}});
    server.player().pushes.clear();
    emailProxy.load();
    // The mail is unread after loading, and opening the report of sieges must bring this back to
    // 0.
    EXPECT_EQ(emailProxy.getUnreadNum("mailSiege"), 1);
    cls::SceneEmailNew.push();
    client.wait(0.1);
    cls::SceneBlackReport.push();
    client.wait(0.3);
    // The share of the fallen: 123 of 400 is 30.75%.
    EXPECT_TRUE(says("30.75%"));
    EXPECT_TRUE(says(text(105117)));
    EXPECT_EQ(emailProxy.getUnreadNum("mailSiege"), 0);
}
