// The mailbox and its reports, played against the local game server.
#include "model/mail.h"

#include "engine/listview.h"
#include "engine/notice.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/user.h"
#include "server/mail/mail.h"
#include "tests/play.h"
#include "ui/doors/mail.h"
#include "ui/format.h"
#include "ui/popups/alert.h"

#include <set>

using namespace proxy;

namespace {
// Plays the mail scenes by tapping them, with a server that keeps a mailbox of its own. A test
// usually delivers mails, calls open() and then walks through the menu by the words on its
// buttons. The expected numbers include the two unread mails that a new player already has, one of
// which holds a gift.
class Mailbox : public Play {
protected:
    Mailbox() { client.show<SceneBase>(); }

    // Drops the pushes still waiting for the player, so that mails delivered before come to the
    // client through load() alone. What is delivered after open() needs hear() to arrive.
    void open() {
        server.player().pushes.clear();
        emailProxy.load();
        cls::SceneEmailNew.push();
        client.wait(0.1);
    }
    // Finds a button or row by the words shown on it. A failed ASSERT leaves only this helper; the
    // test itself goes on.
    void choose(int words) {
        Node* node = robot::findLabelled(text(words));
        ASSERT_TRUE(node) << text(words);
        robot::tap(*node);
        client.wait(0.4);  // a tap in a hurry would count for what lay there before
    }
    void tap(const char* name) {
        client.tap(name);
        client.wait(0.1);
    }
    void deliver(const char* type, int count, const Value& mail) {
        for (int i = 0; i < count; ++i) server::deliver(server.player(), type, mail);
    }
    static bool isMenu() { return cls::SceneEmailNew.isRunning(); }
};
}  // namespace

TEST_F(Mailbox, AGiftIsClaimedOnceAndOnlyThenDeleted) {
    open();
    EXPECT_EQ(userProxy.getUnreadMailNum(), 2);
    choose(108939);
    choose(103734);
    // Opening the letter is enough to read it. Its gift stays unclaimed, which the next steps
    // need.
    EXPECT_EQ(userProxy.getUnreadMailNum(), 1);
    EXPECT_TRUE(client.sees(text(110242)));

    tap("btn_delete");
    // Deleting a letter with an unclaimed gift is answered with these words instead, and btn_ok
    // then claims the gift.
    EXPECT_TRUE(client.sees(text(-7107)));
    const int64_t had = goodsProxy.getGoodsNum(200201);
    tap("btn_ok");
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), had + 5);
    EXPECT_EQ(server.player().tools[200201], goodsProxy.getGoodsNum(200201));
    client.wait(4);
    tap("btn_ok");
    // A second tap on the same button must not bring the gift again, and neither must the request
    // when it is sent past the client.
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), had + 5);
    EXPECT_LT(server.ask("Get_Gifts_By_Email", {{"type", "mailAJiaSha"}, {"id", 3}})["feedback"].num(), 0);

    tap("btn_lock");
    tap("btn_delete");
    // A locked mail outlasts the delete button. Only after the second tap on the lock does the
    // same way through btn_ok remove it.
    EXPECT_TRUE(emailProxy.getMail(3)->isLocked);
    tap("btn_lock");
    client.wait(3);
    tap("btn_delete");
    tap("btn_ok");
    EXPECT_FALSE(emailProxy.getMail(3));
    EXPECT_TRUE(client.sees("Welcome to the kingdom")) << "back in the list";
    choose(108945);  // all notices
    choose(108945);
    EXPECT_TRUE(client.sees("Raise your castle"));
}

TEST_F(Mailbox, AnAddressOpensItsPage) {
    // The address stands between two # signs. In the second letter there are two as well, but what
    // they enclose is no address, so it must be shown as it was written.
    deliver("mailAJiaSha", 1, {{"title", "News"}, {"content", "Read on at#http//broken#and come back"}});
    deliver("mailAJiaSha", 1, {{"title", "Prize"}, {"content", "You are #1 of #100"}});
    open();
    choose(108939);
    robot::tap(*robot::findLabelled("News"));
    client.wait(0.3);
    const Rect words = director().running()->find<ListView>("list").row(0)->windowBox();
    // Taps near the left edge at half the height of the text, where the address is expected
    // between the words before and after it.
    robot::tap(Vec2{words.x + 20, words.center().y});
    EXPECT_TRUE(client.logged("http//broken"));
    tap("btn_back");
    client.wait(0.3);
    robot::tap(*robot::findLabelled("Prize"));
    client.wait(0.3);
    EXPECT_TRUE(client.sees("You are #1 of #100"));
}

TEST_F(Mailbox, SomeOrAllAreDeleted) {
    // The title looks like a placeholder, a tag and a printf format at once. None of them may be
    // replaced or swallowed on the way to the screen.
    deliver("mailActivity", 12, {{"title", "{1} <b>%s"}, {"content", "x"}});
    server.ask("Mail_Locked", {{"type", "mailActivity"}, {"ids", Value::list({105})}});
    open();
    choose(103781);
    EXPECT_TRUE(client.sees("{1} <b>%s")) << "others' words stay as they are";
    auto* events = emailProxy.getFolder("mailActivity");
    // Twelve were delivered, but the list starts with one page of ten.
    EXPECT_EQ(events->mails.size(), 10u);

    tap("btn_edit");
    // Nothing is chosen yet, so deleting only brings a message.
    tap("btn_delete");
    EXPECT_TRUE(client.sees(text(105599)));
    tap("btn_all");
    robot::tap(Vec2{320, 770});  // all but the first
    // The id is copied because the mails of the folder change with the deletion.
    const int64_t first = events->mails.front()->id;
    tap("btn_delete");
    tap("btn_ok");
    // Of the ten on the page the first was left out of the choice and 105 is locked, so eight go
    // and two stay.
    EXPECT_EQ(events->mails.size(), 2u);
    EXPECT_TRUE(emailProxy.getMail(first));
    EXPECT_TRUE(emailProxy.getMail(105)) << "it was locked";
    EXPECT_TRUE(client.sees(text(105575)));
}

TEST_F(Mailbox, WhatTheServerHasForgottenCanBeDeleted) {
    deliver("mailAJiaSha", 1, {{"title", "Forgotten"}, {"content", "x"}});
    open();
    const int64_t forgotten = emailProxy.getData({"mailAJiaSha"}).front()->id;
    // So many later letters crowd the first one out of the server's mailbox, while the client
    // still holds it as unread. The ASSERT below makes sure that this has happened, or the test
    // would prove nothing.
    deliver("mailActivity", 200, {{"title", "News"}, {"content", "x"}});
    server.ask("Mail_Read", {{"ids", Value::list({0})}});
    hear();
    const int unread = userProxy.getUnreadMailNum();
    ASSERT_FALSE(server::mailWith(server.player(), forgotten));
    emailProxy.remove({forgotten});
    // The server can't delete what it no longer has. The client must let go of the mail all the
    // same, and lower its badge, or the mail could never be removed.
    EXPECT_EQ(userProxy.getUnreadMailNum(), unread - 1);
    EXPECT_EQ(emailProxy.getData({"mailAJiaSha"}).size(), 1u);
}

TEST_F(Mailbox, AnAttackOnTheBossIsSummedUp) {
    deliver("mailActivity", 1,
        {{"subtype", "fightWorldBoss"}, {"title", "122237"}, {"bossKind", 100003}, {"totalArmyNum", 100},
            {"injuredNum", 30}, {"leftArmyNum", 80}, {"lostForce", 1200}, {"isReceived", false},
            {"gift", {{"200201", 1}, {"wood", 3}, {"gold", 5}}}});
    open();
    choose(103781);
    choose(122237);
    EXPECT_EQ(client.find("txt_lost").shownText(), "0");
    EXPECT_EQ(client.find("txt_health").shownText(), "10%");
    for (auto& words : {text(122283), std::string("-1,200"), text(107518), text(133005)})
        EXPECT_TRUE(client.sees(words)) << words;
    const int64_t had = goodsProxy.getGoodsNum(200201);
    tap("btn_ok");
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), had + 1);
    // The client adds the gift to its own stock, so it is compared with what the server has
    // booked.
    EXPECT_EQ(userProxy.stock(resource::gold), server.player().gold);
}

TEST_F(Mailbox, AlliancesWriteUnderAnyName) {
    // The names contain braces like those of the texts they are put into. They must come out
    // unchanged and not be filled in a second time.
    const Value mail{{"guildMailType", 1}, {"guildName", "Oak {0}"}, {"guildShortName", "OAK"}, {"name", "Rowan"}};
    deliver("mailGuild", 1, mail);
    deliver("mailGuild", 1, mail.with("guildMailType", 6).with("newManagerName", "{1}"));
    open();
    choose(108938);
    choose(115251);
    // The expected line is built with the same text function, so the test holds in whatever
    // language the tables are.
    EXPECT_TRUE(client.sees(text(115253, "Oak {0}", "", "{1}", 1000)));
    tap("btn_back");
    choose(103738);
    client.wait(0.4);
    EXPECT_TRUE(client.sees(text(103740, "Oak {0}")));
}

TEST_F(Mailbox, ReadingAllBringsTheGifts) {
    // Honour has two names, "honor" here and "allihonor" below, and both must go into one sum.
    deliver("mailAJiaSha", 2,
        {{"title", "For you"}, {"isReceived", false}, {"gift", {{"food", 700}, {"200201", 1}, {"honor", 5}}}});
    deliver("mailNotice", 12,
        {{"title", "x"}, {"isReceived", false}, {"gift", {{"200310", 1}, {"allihonor", 1}}}});  // more than a page
    open();
    // Taken before anything is claimed, as the bases for the differences below.
    const int64_t food = server.player().food, items = server.player().tools[200201];
    const int64_t silver = server.player().tools[200310];
    choose(108939);
    tap("btn_read");
    EXPECT_EQ(userProxy.stock(resource::food), food + 1400);
    // Two from the new letters and five from the gift that a new player finds in his mailbox.
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), items + 7);
    // All twelve, though a page has only ten: the server gives also for mails that the client
    // hasn't loaded.
    EXPECT_EQ(goodsProxy.getGoodsNum(200310), silver + 12);
    EXPECT_EQ(userProxy.getUnreadMailNum(), 0);
    EXPECT_TRUE(client.sees("+1,400"));
    EXPECT_TRUE(client.sees("+12"));
    // Two letters with 5 each and twelve with 1 each: 10 + 12 = 22.
    EXPECT_TRUE(client.sees("+22")) << "honour by both its names";
    emailProxy.load();
    EXPECT_EQ(userProxy.getUnreadMailNum(), 0) << "the server knows it, too";
}

TEST_F(Mailbox, ReportsTellOfFightsAndGatherings) {
    const Value fight{{"monsterCode", 10000401}, {"x", 5}, {"y", 6}, {"lostForce", 1500}, {"totalArmyNum", 12000}};
    deliver("mailFightMonster", 1, fight);
    deliver("mailFightMonster", 1, fight.with("isWin", 1).with("income", R"({"200300": 3})"));
    deliver("mailGather", 1, {{"lv", 6}, {"resource", {{"food", 12500}}}, {"item", {{"tax", 8}}}, {"x", 7}, {"y", 8}});
    open();
    // Two fights and one gathering, beside the two mails of a new player.
    EXPECT_EQ(userProxy.getUnreadMailNum(), 5);
    choose(108942);
    for (auto& words :
        {text(105117), text(105118), std::string("-1,500"), std::string("12,000"), std::string("X:5 Y:6")})
        EXPECT_TRUE(client.sees(words)) << words;
    // Opening the list reads both fights at once, without a tap on either.
    EXPECT_EQ(userProxy.getUnreadMailNum(), 3);
    deliver("mailFightMonster", 1, fight.with("lostForce", 0));
    hear();
    client.wait(0.1);
    EXPECT_EQ(userProxy.getUnreadMailNum(), 3) << "who sees one come has read it";
    tap("btn_delete");
    tap("btn_ok");
    // With all its reports deleted the list has nothing to show and closes, which leads back to
    // the menu.
    EXPECT_TRUE(isMenu());

    choose(108941);
    // The tax is worked out from the raw amount: 8% of 12,500 are 1,000, written as 1.0K.
    EXPECT_TRUE(client.sees("12.5K") && client.sees(text(111052) + "8%: -1.0K"));
    EXPECT_TRUE(client.sees(levelText(text(102013), 6)));
}

TEST_F(Mailbox, AListClosesWithItsLastReport) {
    deliver("mailActivity", 20, {{"title", "x"}, {"content", "x"}});
    open();
    choose(103781);
    tap("btn_edit");
    // Of twenty, the first round deletes the page of ten and the next page moves up. Only the
    // second round leaves nothing, and then the list must close by itself.
    for (size_t left : {10, 0}) {
        tap("btn_all");
        tap("btn_delete");
        tap("btn_ok");
        client.wait(0.5);
        EXPECT_EQ(emailProxy.getFolder("mailActivity")->mails.size(), left);
    }
    EXPECT_TRUE(isMenu());
}

TEST_F(Mailbox, AListWaitsForTheNetwork) {
    deliver("mailGather", 3, {{"lv", 1}, {"resource", {{"wood", 10}}}});
    deliver("mailActivity", 3, {{"title", "x"}, {"content", "x"}});
    open();
    for (auto& [type, title] : {std::pair{"mailGather", 108941}, {"mailActivity", 103781}}) {
        // Set before the list is opened, so that its first request finds no connection. The list
        // then shows a message where its rows would be.
        Request::socketConnectedState = false;
        choose(title);
        EXPECT_TRUE(client.sees(text(101202)));
        Request::socketConnectedState = true;
        // The list isn't asked again by the test. The login alone must make it load its mails and
        // take the message away.
        Request::send("User_Login", {},
            {.success = [](const Value& reply) { proxy::userProxy.setData(reply); }, .isLogin = true});
        client.wait(4);
        EXPECT_TRUE(emailProxy.getFolder(type)->mails.size() == 3 && !client.sees(text(101202))) << type;
        director().pop();
        client.wait(0.5);
    }
}

TEST_F(Mailbox, OlderReportsComeInPages) {
    deliver("mailGather", 25, {{"lv", 1}, {"resource", {{"wood", 10}}}});
    open();
    choose(108941);
    // A set, because many drags pass without a new page. It shows that the sizes only go in steps
    // of a page, that the last page has five, and that nothing is added twice.
    std::set<size_t> counts;
    for (int i = 0; i < 24; ++i) {
        counts.insert(emailProxy.getFolder("mailGather")->mails.size());
        robot::drag({320, 300}, {320, 840});
        client.wait(0.6);
    }
    EXPECT_EQ(counts, (std::set<size_t>{10, 20, 25}));
}
