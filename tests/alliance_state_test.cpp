/*
 * Feeds hand-made server replies and pushes into the global proxies and checks what they then
 * report about members, help, gifts, store, technology and wars. Replies go in through setters
 * such as setGuildInfo() and setData(), pushes through dispatchPush() with their command number,
 * as they would in play. The proxies keep their state between the calls of a test, so later
 * expectations rest on the earlier steps and the order of the lines matters. The fixtures make the
 * player lord 1007 of alliance 11, and many cases turn on whether a record belongs to him, to a
 * fellow member or to a stranger.
 */
#include "model/alliance.h"
#include "model/alliancewar.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/bonuses.h"
#include "tests/now.h"

#include <gtest/gtest.h>

using namespace proxy;

struct AllianceState : testing::Test {
    AllianceState() {
        UserProxy::uid = "1007";
        userProxy.guildId = 11;
    }
    static std::string names(const std::vector<const Member*>& members) {
        std::string all;
        for (auto* each : members) all += each->uid + " ";
        return all;
    }
};

TEST_F(AllianceState, MembersStandByRoleAndPower) {
    // The last record has no uid and must be dropped: four members are counted, and their forces
    // add up to 50 + 30 + 40 + 10 = 130.
    userProxy.setGuildInfo(Value::parse(R"({"members": [
        {"uid": "1", "guildRole": 1, "force": 50, "lastLoadTime": 1699136000999},
        {"uid": "2", "guildRole": 5, "force": 30}, {"uid": "3", "guildRole": 5, "force": 40},
        {"uid": "4", "guildRole": 5, "force": 10, "isOnline": 1}, {"name": "nobody"}],
        "requests": [{"uid": "5"}]})"));
    // Whoever is online comes first, even with the least force (10); the others follow from strong
    // to weak, 40 before 30.
    EXPECT_EQ(names(unionMemberProxy.getData(5)), "4 3 2 ");
    EXPECT_EQ(unionMemberProxy.getMemberCount(), 4);
    EXPECT_EQ(unionMemberProxy.getAlliancePower(), 130);
    EXPECT_EQ(unionMemberProxy.getRequests().size(), 1u);
    EXPECT_EQ(unionMemberProxy.getLeaderToVisit()->uid, "1");
    EXPECT_TRUE(unionMemberProxy.canLeaderBeReplaced());
    systemProxy.setServerTime(NOW - 1);
    EXPECT_FALSE(unionMemberProxy.canLeaderBeReplaced());

    userProxy.guildRole = 2;
    EXPECT_EQ(unionMemberProxy.getRank(), 4);
    userProxy.setGuildInfo({{"name", "Oak"}});  // some replies leave the members out
    EXPECT_EQ(unionMemberProxy.getMemberCount(), 4);
    // A list of members replaces the old one, so 1, 2 and 4 are gone. A member who stays keeps
    // what the new record leaves out: 3 still has role 5, while 6 is new and has no such role.
    unionMemberProxy.setData(
        Value::parse(R"({"members": [{"uid": "3", "force": 45}, {"uid": "6"}]})"));  // or tell less
    EXPECT_EQ(names(unionMemberProxy.getData(5)), "3 ");
    EXPECT_EQ(unionMemberProxy.getMemberCount(), 2);
    // An alliance of 0 means that he has left, which must empty the members and take away his
    // rank.
    userProxy.updateUnionData({{"guildId", 0}});
    EXPECT_EQ(unionMemberProxy.getMemberCount(), 0);
    EXPECT_EQ(unionMemberProxy.getRank(), 0);
}

TEST_F(AllianceState, HelpIsOfferedOnce) {
    // One case for each rule: 1 is his own and stays listed though it is full. Of the others' only
    // 2 is left, because 3 names him among the helpers and 4 has all its helps. The helper 10071
    // in 2 only begins with his uid, so ids must be compared whole.
    dispatchPush(14004, {{"needHelp", R"([{"id": 1, "uid": "1007", "count": 3, "totalCount": 3},
        {"id": 2, "uid": "2", "count": 1, "totalCount": 3, "helpPeople": "10071;3"},
        {"id": 3, "uid": "2", "count": 1, "totalCount": 3, "helpPeople": "3;1007"},
        {"id": 4, "uid": "2", "count": 3, "totalCount": 3}])"}});
    // A push without needHelp must leave both lists as they are.
    dispatchPush(14004, {});
    EXPECT_EQ(unionHelpProxy.getOwn().size(), 1u);
    ASSERT_EQ(unionHelpProxy.getData().size(), 1u);
    EXPECT_EQ(unionHelpProxy.getData()[0].id, 2);
    // Here -1 stands for all of the others' requests, not for an id.
    unionHelpProxy.remove(-1);
    EXPECT_TRUE(unionHelpProxy.getData().empty());
}

TEST_F(AllianceState, GiftsWaitUntilTheyAreOpened) {
    EXPECT_EQ(unionGiftProxy.getUnreadSum(), 0);
    std::vector<Value> openers(UnionGiftProxy::shares, "1");
    Value all = Value::list(openers), some = Value::list({openers.begin(), openers.end() - 1});
    systemProxy.setServerTime(NOW);
    // The server's clock counts seconds and the records milliseconds. LATER is one second ahead;
    // LAPSED is the present second itself and so tests the very edge.
    constexpr int64_t LATER = (NOW + 1) * 1000, LAPSED = NOW * 1000;
    auto chest = [](int status, const Value& uids, int64_t expired) {
        return Value{{"status", status}, {"uids", uids}, {"expired", expired}};
    };
    // The records differ in status, in time and, for the treasuries, in how many shares are taken
    // or whether uids are there at all. Just one gift and one treasury may count.
    unionGiftProxy.setData({{"gifts", Value::list({Value{{"status", 3}, {"expired", LATER}},
                                          Value{{"status", 3}, {"expired", LAPSED}}, Value{{"status", 2}}})},
        {"treasury", Value::list({chest(3, all, LATER), chest(3, some, LATER), chest(3, some, LAPSED),
                         chest(2, some, LATER), Value{{"status", 3}, {"expired", LATER}}})}});
    EXPECT_EQ(unionGiftProxy.getUnreadGift(), 1);
    EXPECT_EQ(unionGiftProxy.getUnreadTreasury(), 1);
}

TEST_F(AllianceState, TheStoreIsSortedByItsCatalogue) {
    // The stock arrives as JSON text with its codes rising, but is listed in the order of the
    // catalogue, which begins with 200201.
    userProxy.setGuildInfo({{"storeItemList", R"({"200001": 3, "200200": 2, "200201": 1})"}});
    std::string stock;
    for (auto& [code, count] : unionGoodsProxy.getData()) stock += fmt::format("{}:{} ", code, count);
    EXPECT_EQ(stock, "200201:1 200200:2 200001:3 ");
    EXPECT_EQ(unionGoodsProxy.getCatalogue().front()->code, 200201);
}

TEST_F(AllianceState, TechnologyOpensFloorByFloor) {
    // Pairs of a level and the floors open at it. Each step is tried from both sides: 7 still has
    // two floors and 8 has three, and likewise at 77 and 148.
    std::pair<int, size_t> cases[] = {{0, 2}, {7, 2}, {8, 3}, {76, 3}, {77, 4}, {147, 4}, {148, 5}, {900, 5}};
    for (auto [level, floors] : cases) {
        userProxy.skillLevel = level;
        EXPECT_EQ(UnionTechProxy::getData().size(), floors) << level;
    }
    // Each level adds 5 up to level 4; level 9 gives no more than the 20 reached there.
    std::pair<int, double> effects[] = {{0, 0}, {1, 5}, {4, 20}, {9, 20}};
    for (auto [level, value] : effects) {
        auto effect = bonuses::toldOfTechnology(250000, level);
        EXPECT_EQ(effect.buff, 8102);
        EXPECT_EQ(effect.value, value) << level;
    }
    userProxy.setGuildInfo({{"skill", R"({"250000": {"level": 4}, "250100": {"level": 2}})"}});
    EXPECT_EQ(UnionTechProxy::getTechCount(), 6);
}

// Adds a log of the war notices. The listeners append a name and a space to heard, and push()
// clears it first, so its result holds just what that one push has set off, with "" for nothing.
struct AllianceWars : AllianceState {
    AllianceWars() {
        for (auto each : {notice::UPDATE_WAR, notice::DISMISS_MASS})
            listen(&ear, each, [this, each](const Value&) { heard += std::string(each) + " "; });
    }
    // Fields in more win over the defaults, guildId included. The time of departure grows with the
    // id.
    static Value march(int id, const char* uid, int type, const char* state, const Value& more = {}) {
        Value record{
            {"id", id}, {"uid", uid}, {"type", type}, {"state", state}, {"guildId", 11}, {"goTime", id * 1000}};
        for (auto [key, value] : more.members()) record = record.with(key, value);
        return record;
    }
    // Writes each war as its id followed by its rally members, such as "5,2,1007,1 ", so that one
    // comparison covers both contents and order.
    static std::string wars() {
        std::string all;
        for (auto& war : unionWarProxy.getData()) {
            all += std::to_string(war.id);
            for (auto& member : war.massArmy2) all += "," + member.uid;
            all += " ";
        }
        return all;
    }
    std::string push(const Value& record) {
        heard.clear();
        dispatchPush(12002, record);
        return heard;
    }

    Owner ear;
    std::string heard;
    // JSON within JSON: massArmy is text, and so is the army of its first member. The leader, 1,
    // comes first here but must be listed last.
    Value rally{{"massActionId", 5}, {"massArmy", R"({"1": {"army": "{\"41000001\": 9}"}, "2": {}, "1007": {}})"}};
};

TEST_F(AllianceWars, TheListOfTheLogin) {
    std::vector<Value> records{
        march(9, "8", March::attack, "go", {{"guildId", 99}}),       // on a member
        march(8, "2", March::attack, "go", {{"toUserName", "Bo"}}),  // by one
        march(7, "2", March::attack, "go"),                          // on a monster
        march(6, "3", March::joinRally, "go", {{"massActionId", 5}, {"army", R"({"41000001": 4})"}}),
        march(5, "1", March::joinRally, "mass", rally),
        march(4, "2", March::joinRally, "follow", rally),
        march(3, "1", March::rally, "back", rally),
        march(2, "0", March::blackKnight, "go"),
    };
    dispatchPush(14012, {{"joinTime", 5000}, {"actionList", Value::list(records)}});
    // March 6 isn't a war of its own: its lord, 3, joins rally 5 ahead of the others. The knight
    // goes to a list of its own, and neither the follower's march nor the returning rally is
    // listed.
    EXPECT_EQ(wars(), "5,3,2,1007,1 8 9 ");
    auto& members = unionWarProxy.getData()[0].massArmy2;
    EXPECT_EQ(members[0].army["41000001"].num(), 4);
    EXPECT_EQ(members[3].army["41000001"].num(), 9);
    EXPECT_EQ(unionWarProxy.getBlackData().size(), 1u);
    // A reply without actionList keeps the wars, whereas an empty guild info below clears them.
    unionWarProxy.setData({});
    EXPECT_EQ(unionWarProxy.getData().size(), 3u);
    userProxy.setGuildInfo({});
    EXPECT_EQ(wars(), "");
}

TEST_F(AllianceWars, PushesFollowARally) {
    EXPECT_EQ(push(march(5, "1", March::joinRally, "mass", rally)), "update_war ");
    Value joins{{"massActionId", 5}};
    EXPECT_EQ(push(march(6, "3", March::joinRally, "go", joins)), "");
    // The same march told again, here because it was sped up, must not enter lord 3 twice.
    EXPECT_EQ(push(march(6, "3", March::joinRally, "go", joins.with("preSpeedUpTime", 1000))), "");
    EXPECT_EQ(wars(), "5,3,2,1007,1 ");
    EXPECT_EQ(push(march(6, "3", March::joinRally, "back", joins)), "");
    EXPECT_EQ(wars(), "5,2,1007,1 ");
    EXPECT_EQ(push(march(5, "1", March::joinRally, "returned", rally)), "dismiss_mass ");
    // When the rally sets out it has a new id, 7, but the same massActionId, 5. Lord 3 turned back
    // before, so he isn't in it.
    EXPECT_EQ(push(march(7, "1", March::rally, "go", rally)), "");
    EXPECT_EQ(wars(), "7,2,1007,1 ");
    EXPECT_EQ(push(march(7, "1", March::rally, "work", rally)), "update_war ");
    EXPECT_EQ(wars(), "");
    push(march(8, "1", March::rally, "go", rally));
    // The same march can come back with another type; then its old entry must go.
    push(march(8, "1", March::palace, "occupy"));
    EXPECT_EQ(wars(), "") << "it has conquered the palace";
}

TEST_F(AllianceWars, OnlyTheAllianceCounts) {
    userProxy.setGuildInfo(Value::parse(R"({"members": [{"uid": "2"}]})"));
    // Neither side is of the alliance at first: the sender is of 99 and the target, 8, is no
    // member. With member 2 as the target the same march counts.
    Value others{{"guildId", 99}, {"targetUid", "8"}};
    EXPECT_EQ(push(march(5, "1", March::attack, "go", others)), "");
    EXPECT_EQ(push(march(5, "1", March::attack, "go", others.with("targetUid", "2"))), "update_war ");
    EXPECT_EQ(push(march(5, "1", March::attack, "back", others.with("targetUid", "2"))), "update_war ");
    EXPECT_EQ(push(march(5, "2", March::attack, "go", {{"targetUid", "1101"}})), "update_war ");
    EXPECT_EQ(wars(), "") << "on a fortress, where no lord lives";
    // The knight told twice is kept once, and "del" removes it. The comparison yields 1 for "go"
    // and 0 for "del", which is the size expected.
    for (auto* state : {"go", "go", "del"}) {
        push(march(9, "0", March::blackKnight, state, {{"guildId", 0}, {"targetUid", "2"}}));
        EXPECT_EQ(unionWarProxy.getBlackData().size(), state == std::string("go")) << state;
    }
    // Without an alliance both sides have guildId 0, and that equality must not pass for
    // membership.
    userProxy.guildId = 0;
    EXPECT_EQ(push(march(6, "2", March::attack, "go", {{"guildId", 0}, {"targetUid", "8"}})), "");
}
