/*
 * Checks what the mail proxy keeps after an overview, pushed mails, pages of a folder and the
 * answers to reading and deleting. Tests put canned replies into the fake server or call setData
 * and dispatchPush directly, then compare the rows, the badges per kind and the total of unread
 * mails. The proxies are globals, so the steps within a test build on each other and many expected
 * numbers are running sums. The last tests follow what pushed reports do to the player's army,
 * power and goods, and how the age of a mail is written.
 */
#include "model/army.h"
#include "model/goods.h"
#include "model/hospital.h"
#include "model/mail.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/text.h"
#include "tests/fakeserver.h"
#include "tests/now.h"

#include <gtest/gtest.h>

using namespace proxy;

// Two grouped kinds, a conversation and an invitation, all unread.
constexpr const char* OVERVIEW = R"({
    "mailWarFirstItem": {"id": 1, "type": "mailScout", "isRead": 0, "recordTime": 5000}, "mailWarUnreadNum": 3,
    "mailGatherFirstItem": {"id": 2, "type": "mailGather", "isRead": 0, "isLocked": true, "recordTime": 4000},
    "mailGatherUnreadNum": 2,
    "mailMessageList": [{"id": 3, "type": "mailMessage", "uid": "77", "isRead": 0, "recordTime": 3000},
                        {"id": 4, "type": "mailMessage", "uid": "78", "isRead": 1, "recordTime": 9000}],
    "mailGuildList": [{"id": 5, "type": "mailGuild", "guildMailType": 1, "isRead": 0, "recordTime": 6000}, {"id": 6}]})";

// The uid is set here because it decides which side of a report is the player's and which letters
// are his own. The values "1007" in the JSON below must stay the same as this one.
struct MailState : testing::Test {
    MailState() { UserProxy::uid = "1007"; }
    // Hands the overview straight to the proxy, without a request. Called again in a test it
    // brings back the rows that were deleted in between.
    static void open() { emailProxy.setData(Value::parse(OVERVIEW)); }
    static void receive(const char* mail) { dispatchPush(15002, Value::parse(mail)); }
    static std::string rows() { return ids(emailProxy.getData()); }
    // Ids in the order given, each followed by a space, so that one string checks both the content
    // and the sorting.
    static std::string ids(const std::vector<Mail*>& mails) {
        std::string all;
        for (auto* mail : mails) all += std::to_string(mail->id) + " ";
        return all;
    }
    // Makes a reply with falling ids, newest first: page(40, 10) holds 40 down to 31. The time is
    // the id times 1000, so sorting by either gives the same order.
    static Value page(int first, int count) {
        std::vector<Value> mails;
        for (int id = first; id > first - count; --id)
            mails.push_back({{"id", id}, {"type", "mailWar"}, {"isRead", 0}, {"recordTime", id * 1000}});
        return {{"mailWar", Value::list(mails)}};
    }

    FakeServer server;
};

TEST_F(MailState, TheOverviewCountsWhatIsUnread) {
    server.replies["Mail_Open"] = Value::parse(OVERVIEW);
    emailProxy.load();
    EXPECT_TRUE(emailProxy.isRequest);
    // The reports lead although the invitation 5 is newer (6000 against 5000). Letter 4 is the
    // newest of all, yet comes last because it has been read. The entry with id 6 has no type and
    // gets no row.
    EXPECT_EQ(rows(), "1 5 2 3 4 ");
    // Three reports and two gatherings by their counters, then letter 3 and invitation 5, which
    // are counted one by one.
    EXPECT_EQ(userProxy.getUnreadMailNum(), 3 + 2 + 2);
    EXPECT_EQ(emailProxy.getUnreadNum("mailWarTip"), 3);
    EXPECT_EQ(emailProxy.getUnreadNum("mailMessage"), 1);
    // The rows keep the order of the whole list, not the order in which the kinds are asked for.
    EXPECT_EQ(ids(emailProxy.getData({"mailMessage", "mailGather"})), "2 3 4 ");

    ASSERT_TRUE(emailProxy.getUnreadInvitation());
    // The mark is set on the client alone. The second load brings the same invitation as unread
    // again, and the mark has to outlive it.
    emailProxy.getUnreadInvitation()->isHead = true;
    EXPECT_FALSE(emailProxy.getUnreadInvitation());
    emailProxy.load();
    EXPECT_FALSE(emailProxy.getUnreadInvitation()) << "it stays answered";
}

TEST_F(MailState, NewMailsJoinTheirRow) {
    // Before there is an overview a push only raises the total; no row is made of it. The overview
    // then sets the numbers anew, so this mail isn't added to its 7.
    receive(R"({"id": 9, "type": "mailGather"})");
    EXPECT_EQ(userProxy.getUnreadMailNum(), 1);
    EXPECT_EQ(rows(), "");
    open();
    receive(R"({"id": 10, "type": "mailGather", "recordTime": 10000})");
    // The same push twice counts once: gatherings go from 2 to 3 and the total from 7 to 8. The
    // push without a type changes nothing.
    receive(R"({"id": 10, "type": "mailGather", "recordTime": 10000})");
    receive(R"({"id": 11})");
    EXPECT_EQ(rows(), "1 10 5 3 4 ");
    EXPECT_EQ(emailProxy.getUnreadNum("mailGather"), 3);
    // The push says nothing of a lock. Mail 10 takes the place of the locked mail 2 at the head of
    // its row and takes over the lock.
    EXPECT_TRUE(emailProxy.getMail(10)->isLocked);
    EXPECT_EQ(userProxy.getUnreadMailNum(), 8);

    // A conversation is one row, and counts once; what the player writes himself doesn't.
    receive(R"({"id": 12, "type": "mailMessage", "uid": "77", "senderUid": "77", "recordTime": 11000})");
    EXPECT_EQ(userProxy.getUnreadMailNum(), 8);
    receive(R"({"id": 13, "type": "mailMessage", "uid": "79", "senderUid": "1007", "recordTime": 12000})");
    EXPECT_EQ(userProxy.getUnreadMailNum(), 8);
    // Letter 12 replaced one that was unread already, so the total stayed at 8. The conversation
    // with 78 had been read, and a new letter makes it count again: 9.
    receive(R"({"id": 14, "type": "mailMessage", "uid": "78", "senderUid": "78", "recordTime": 13000})");
    EXPECT_EQ(userProxy.getUnreadMailNum(), 9);
    EXPECT_EQ(ids(emailProxy.getData({"mailMessage"})), "14 13 12 ");
    receive(R"({"id": 12, "type": "mailMessage", "uid": "77", "senderUid": "77", "recordTime": 14000})");
    EXPECT_EQ(ids(emailProxy.getData({"mailMessage"})), "12 14 13 ") << "a further letter may keep the id";
}

TEST_F(MailState, AllianceMailsAreAnnounced) {
    Owner ear;
    std::string heard;
    // Both notices write into one string, so it shows their order as well as their data. The mail
    // of guildMailType 4 must add nothing to it.
    for (auto each : {notice::INVITE_JOIN_UNION, notice::REFUSE_JOIN_UNION})
        listen(&ear, each, [&heard](const Value& data) { heard += data.json(); });
    receive(R"({"id": 20, "type": "mailGuild", "guildMailType": 1})");
    receive(R"({"id": 21, "type": "mailGuild", "guildMailType": 3})");
    receive(R"({"id": 22, "type": "mailGuild", "guildMailType": 4})");
    EXPECT_EQ(heard, R"({"mailId":20}{"type":3})");
}

TEST_F(MailState, PagesFollowEachOther) {
    open();
    server.replies["Mail_Get_List"] = page(40, 10);
    emailProxy.getList("mailWar", false);
    auto* wars = emailProxy.getFolder("mailWar");
    EXPECT_EQ(wars->mails.size(), 10u);
    // Ten mails are a full page, so older ones may follow. The page of nine further down is short,
    // and that is what ends the folder.
    EXPECT_FALSE(wars->isEnded);
    // One that came meanwhile shifts the pages by one.
    receive(R"({"id": 41, "type": "mailOccupy", "recordTime": 41000})");
    server.replies["Mail_Get_List"] = page(31, 9);
    emailProxy.getList("mailWar", true);
    EXPECT_EQ(server.last("Mail_Get_List")["skip"].num(), 11);
    // Eleven are held, 41 and 40 to 31. The page brings 31 to 23, of which 31 is known already, so
    // eight are added: 11 + 8 = 19.
    EXPECT_EQ(wars->mails.size(), 19u);
    EXPECT_EQ(wars->mails.front()->id, 41);
    EXPECT_TRUE(wars->isEnded);

    // A repeated login leaves them alone, unless something was missed.
    auto login = [](int newest) {
        const Value mail{{"id", newest}, {"type", "mailWar"}, {"recordTime", newest * 1000}};
        emailProxy.setData({{"mailWarFirstItem", mail}, {"mailWarUnreadNum", 5}});
    };
    login(41);
    EXPECT_TRUE(wars->mails.size() == 19 && wars->isEnded);
    // The reply has to be ready before the login, since an unknown newest id makes the proxy fetch
    // the first page by itself. The old pages are dropped, as there may be a gap between 41 and
    // 52. The pointer to the folder must stay good through this.
    server.replies["Mail_Get_List"] = page(52, 10);
    login(52);
    EXPECT_TRUE(wars->mails.size() == 10 && !wars->isEnded);
}

TEST_F(MailState, ReadingLowersTheBadges) {
    open();
    server.replies["Mail_Get_List"] = page(40, 3);
    emailProxy.getList("mailWar", false);
    emailProxy.read(40);
    // Reading a mail a second time must not lower the badge again. With 40 and letter 3 read, the
    // total falls from 7 to 5.
    emailProxy.read(40);
    emailProxy.read(3);
    EXPECT_EQ(emailProxy.getUnreadNum("mailWar"), 2);
    EXPECT_EQ(userProxy.getUnreadMailNum(), 5);
    // Sorted anew, letter 4 would pass letter 3, since both are read now and 4 is newer. Rows
    // don't jump under the player's finger.
    EXPECT_EQ(ids(emailProxy.getData({"mailMessage", "mailGuild"})), "5 3 4 ") << "one just read stays where it was";
    emailProxy.readFolder("mailGather");
    EXPECT_EQ(userProxy.getUnreadMailNum(), 3);

    // Also the pages that the client doesn't hold are read.
    server.replies["Mail_Read_All"] = Value::parse(R"({"food": 70, "addToolMap": {"200300": 2, "allihonor": 5}})");
    // The badge still shows 2, for 39 and 38. Only 39 is named, and 999 isn't held at all, yet the
    // badge must fall to 0. What remains in the total is the invitation.
    emailProxy.readAll({39, 999});
    EXPECT_EQ(emailProxy.getUnreadNum("mailWar"), 0);
    EXPECT_EQ(userProxy.getUnreadMailNum(), 1) << "as many as the badges of all kinds show";
    EXPECT_TRUE(emailProxy.getMail(39)->isReceived);
    EXPECT_EQ(userProxy.stock(resource::food), 70);
    EXPECT_EQ(goodsProxy.getGoodsNum(200300), 2);
    // Honour comes in the map of tools under a name instead of a code, and must end up with the
    // player, not among the goods.
    EXPECT_EQ(userProxy.guildHonor, 5);
    receive(R"({"id": 41, "type": "mailWar"})");
    EXPECT_EQ(emailProxy.getUnreadNum("mailWar"), 1);

    // Refused, nothing changes.
    server.replies["Mail_Read"] = Value{{"feedback", -1}};
    emailProxy.read(41);
    EXPECT_FALSE(emailProxy.getMail(41)->isRead);
}

TEST_F(MailState, DeletedMailsAreGone) {
    open();
    server.replies["Mail_Get_List"] = page(40, 2);
    emailProxy.getList("mailWar", false);
    // What the server names is removed, not what was asked for: 4 was asked for but isn't in the
    // answer and stays. The unknown 999 does no harm.
    server.replies["Mail_Delete"] = Value::parse(R"({"delMailWar": "40|39", "delMailOther": "3|999"})");
    emailProxy.remove({40, 39, 3, 4});
    EXPECT_EQ(server.last("Mail_Delete")["ids"].json(), "[40,39,3,4]");
    EXPECT_EQ(rows(), "5 2 4 ");
    // The overview had told of 3 unread reports, but the list ended after two and both are gone.
    // The total keeps two gatherings and the invitation.
    EXPECT_EQ(emailProxy.getUnreadNum("mailWar"), 0);
    EXPECT_EQ(userProxy.getUnreadMailNum(), 3);

    // Behind the newest report there are others, which the overview hasn't told.
    open();
    server.replies["Mail_Delete"] = Value::parse(R"({"delMailWar": "1"})");
    server.replies["Mail_Get_List"] = page(30, 2);
    emailProxy.remove({1});
    // With 1 gone the row would be empty, so the proxy fetches a page and 30 becomes its head.
    EXPECT_EQ(rows(), "30 5 2 3 4 ");
    server.replies["Mail_Delete"] = Value::parse(R"({"delMailOther": "2|0"})");
    emailProxy.removeFolder("mailGather");
    EXPECT_EQ(server.last("Mail_Delete")["types"].json(), R"(["mailGather"])");
    EXPECT_EQ(rows(), "30 5 3 4 ");

    // Only some kinds hold gifts, whatever the others say of theirs.
    for (auto [type, holds] : {std::pair{"mailWar", false}, {"mailGuild", false}, {"mailNotice", true}})
        EXPECT_EQ(readMail({{"type", type}, {"isReceived", false}}).hasGift(), holds) << type;
}

TEST_F(MailState, ReportsChangeThePlayer) {
    userProxy.x = 30, userProxy.y = 40;
    userProxy.updatePower(1000);
    armsProxy.setData({{"41000001", 100}}, {});
    // Losses are listed by uid, and the details are JSON within a string. Only the part under the
    // player's own uid may count, not the 50 wounded of the other.
    const char* losses = R"({"1007": {"army": {"41000001": {"wounded": 4, "lost": 2}}},
                             "77": {"army": {"41000001": {"wounded": 50}}}})";
    Value attack{
        {"id", 1}, {"type", "mailWar"}, {"isAttack", 1}, {"exp", 7}, {"mLostForce", -50}, {"massDetails", losses}};
    dispatchPush(15002, attack);
    EXPECT_EQ(userProxy.getExp(), 7);
    EXPECT_EQ(userProxy.getPower(), 950);
    EXPECT_EQ(healProxy.getTotalWoundedNum(), 4);
    // An attacking army had left the city before, so its losses must not be taken from the
    // soldiers at home a second time.
    EXPECT_EQ(armsProxy.getArmsHave(41000001), 100);

    // In his own city he loses those who defend it.
    Value defense{{"id", 2}, {"type", "mailWar"}, {"isAttack", 0}, {"fightType", 3}, {"atX", 30}, {"atY", 40},
        {"enemyDetails", losses}};
    dispatchPush(15002, defense);
    dispatchPush(15002, defense.with("id", 3).with("atX", 31));
    EXPECT_EQ(healProxy.getTotalWoundedNum(), 12);
    EXPECT_EQ(armsProxy.getArmsHave(41000001), 94);

    receive(
        R"({"id": 4, "type": "mailFightMonster", "isFirstWin": 1, "monsterCode": 10000401, "income": "{\"200300\": 3}",
                "details": "{\"41000001\": {\"wounded\": 5}}"})");
    receive(R"({"id": 5, "type": "mailExplore", "exploreId": 12})");
    receive(R"({"id": 7, "type": "mailExplore", "exploreId": 10014})");  // a snowman is no level
    EXPECT_EQ(exploredPlace(readMail({{"exploreId", 10014}})), text(109103));
    receive(R"({"id": 6, "type": "mailSiege", "woundedArmy": {"41000002": 8}})");
    EXPECT_EQ(goodsProxy.getGoodsNum(200300), 3);
    EXPECT_EQ(userProxy.passExploreMax, 12);
    EXPECT_EQ(userProxy.killMonsterMaxLv, 4);
    // The sum of all reports so far: 4 from each of three fights, 5 from the monster and 8 from
    // the siege.
    EXPECT_EQ(healProxy.getTotalWoundedNum(), 25);

    // An open list may have loaded it before it is pushed.
    open();
    server.replies["Mail_Get_List"] = page(40, 1);
    emailProxy.getList("mailWar", false);
    // Holding a mail isn't the same as having applied it. The first push must give its experience
    // although the list has the mail already, the second must not: 7 + 5 = 12.
    for (int i = 0; i < 2; ++i) receive(R"({"id": 40, "type": "mailWar", "exp": 5})");
    EXPECT_EQ(userProxy.getExp(), 12);
}

TEST_F(MailState, AgesAreShort) {
    // Minutes are rounded up, so one second is "1 min" and 61 are "2 min". Days are rounded down,
    // so 47 hours are "1 d", and from 48 hours on the date is shown. An age of zero or below, as
    // when the clocks differ, gives no words.
    std::pair<int64_t, std::string> cases[] = {{0, ""}, {-5, ""}, {1, text(105593, "1 min")},
        {61, text(105593, "2 min")}, {7200, text(105593, "2 h")}, {47 * 3600, text(105593, "1 d")},
        {48 * 3600, SystemProxy::formatDate(NOW - 48 * 3600)}};
    for (auto& [age, written] : cases) EXPECT_EQ(EmailProxy::formatTime(NOW - age), written);
}
