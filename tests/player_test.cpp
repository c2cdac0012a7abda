/*
 * Feeds the player's shared proxies with logins, pushes and replies written as JSON, and reads
 * back the fields, amounts and notices that come of them. A FakeServer stands at the other end:
 * tests set its replies and status and look at what was sent to it. The proxies and global are not
 * members of the fixture, so they are reached directly by name. Time is moved by hand, through
 * setServerTime for what the server says and through setWallTime and advanceTimers for the device.
 */
#include "engine/store.h"
#include "model/alliance.h"
#include "model/block.h"
#include "model/global.h"
#include "model/notices.h"
#include "model/notification.h"
#include "model/rank.h"
#include "model/system.h"
#include "model/user.h"
#include "tests/fakeserver.h"
#include "tests/now.h"
#include "ui/format.h"

#include <gtest/gtest.h>

using proxy::systemProxy;
using proxy::unionMemberProxy;
using proxy::userProxy;

struct PlayerTest : testing::Test {
    // Wraps the JSON as the "player" part of a login's reply, so that a test names just the fields
    // it is about. Two calls in a row play a second login over the state of the first.
    static void login(std::string_view player) { userProxy.setData({{"player", Value::parse(player)}}); }
    // The notices fired meanwhile, with what they carry.
    static std::string heard(std::initializer_list<notice::Name> notices, const std::function<void()>& act) {
        // The handlers below write into all by reference, so they may be called only while this
        // function runs.
        Owner listener;
        std::string all;
        // Notices are written in the order they fire, each with a space after it, so a comparison
        // checks order and number too. A notice without data leaves just its name:
        // "update_castle_level ".
        for (auto each : notices)
            listen(&listener, each,
                [&all, each](const Value& data) { all += fmt::format("{}{} ", each, data ? data.json() : ""); });
        act();
        return all;
    }

    // GoogleTest builds the fixture anew for each test, so the list of sent requests starts empty
    // and can be counted.
    FakeServer server;
};

TEST_F(PlayerTest, KeepsWhatALaterLoginLacks) {
    // The types differ on purpose: the numeric uid is kept as text and the sid "3" as a number.
    // Milliseconds become seconds without being cut off: 5999 gives 6, and 9999 gives a peaceTime
    // of 10.
    login(R"({"uid": 1007, "nva": 1, "sid": "3", "gold": 50, "heroRecruitInfo": {"freeTime": 5999, "freeTimes": 2},
              "coolingClock": {"8117": 9999}, "guildInfo": {"shortName": "ABC", "skill": "{\"250000\": {\"level\": 4}}"},
              "heavenTreasure": {"rewards": ["res,food,5;1", "tools,200300,2;5", "tools"]}})");
    // This login has a coolingClock, but without 8117, and peaceTime still stays 10. Gold is the
    // one amount that is replaced.
    login(R"({"gold": 60, "coolingClock": {"8001": 1}})");
    EXPECT_EQ(userProxy.uid, "1007");
    EXPECT_EQ(global.toKingdomSid, 3);
    EXPECT_EQ(global.peaceTime, 10);
    EXPECT_EQ(userProxy.stock(resource::gold), 60);
    EXPECT_EQ(userProxy.heroRecruitInfo.freeTime, 6);
    EXPECT_EQ(userProxy.heroRecruitInfo.freeTimes, 2);
    // Of the three rewards just "tools,200300,2;5" is kept, and its index is the number behind the
    // semicolon. The "res" entry and the bare "tools" are dropped. The assertion stops the test
    // here, as the next line reads the first element.
    ASSERT_EQ(userProxy.heavenRewards.size(), 1u);
    EXPECT_EQ(userProxy.heavenRewards[0].index, 5);
    // But a player who has left his alliance has none, and a state at rest isn't sent.
    EXPECT_FALSE(userProxy.getGuildInfo());
    // These two are the exception to keeping: a login that leaves them out empties them.
    EXPECT_EQ(userProxy.guildShortName, "");
    EXPECT_EQ(userProxy.nva, 0);
}

TEST_F(PlayerTest, AResetLeavesNothingButTheId) {
    login(R"({"uid": "1007", "name": "Ada", "guildInfo": {"skill": "{\"250000\": {\"level\": 4}}"}})");
    // The skill comes as JSON inside a string and must have been parsed by now, or the lookup by
    // "250000" would find nothing.
    EXPECT_EQ(userProxy.getGuildInfo()["skill"]["250000"]["level"].num(), 4);
    // The id stays both in the proxy and in the store, while the name and the clock are gone.
    resetState();
    EXPECT_EQ(userProxy.uid, "1007");
    EXPECT_EQ(store::text("uid"), "1007");
    EXPECT_EQ(userProxy.name, "");
    EXPECT_EQ(proxy::now(), 0);
}

TEST_F(PlayerTest, TellsTheServerOfAnotherLanguage) {
    login(R"({"language": "temp_en"})");
    EXPECT_FALSE(server.last("User_Set_Language"));
    // Without this setting temp_en was fitting and nothing was sent. With it the player's language
    // is temp_de, so the same login now differs from it: the server is told, and the proxy keeps
    // temp_de rather than what the login said.
    store::set("fhl_locale", 1);
    login(R"({"language": "temp_en"})");
    EXPECT_EQ(server.last("User_Set_Language")["language"].text(), "temp_de");
    EXPECT_EQ(userProxy.language, "temp_de");
}

TEST_F(PlayerTest, ChangesOfAmountsAreHeardOnce) {
    login(R"({"food": 500, "gold": 20})");
    // A notice carries the difference, not the new amount: food goes from 500 to 800 and tells
    // 300. Gold comes unchanged and wood not at all, so both are silent.
    auto reply = Value::parse(R"({"food": 800, "gold": 20, "exp": 7, "level": 3})");
    auto apply = [&] { applyReply(reply); };
    EXPECT_EQ(heard({resource::food.changed, resource::wood.changed, resource::gold.changed}, apply),
        "resource_food_changed{\"food\":300} ");
    EXPECT_EQ(userProxy.getUserLevel(), 3);
    EXPECT_EQ(userProxy.getExp(), 7);
    // setStock returns the change, here 25 - 20 = 5. An empty value means that nothing was said
    // about the amount, so it changes nothing and gives 0.
    EXPECT_EQ(userProxy.setStock(resource::gold, 25), 5);
    EXPECT_EQ(userProxy.setStock(resource::gold, {}), 0);
}

TEST_F(PlayerTest, LongAmountsAreShortened) {
    // The unit is chosen after rounding: 999,949 is still 999.9K, but 999,950 would round to
    // 1000.0K and so becomes 1.0M.
    std::pair<int64_t, const char*> cases[] = {{999, "999"}, {1000, "1.0K"}, {999'949, "999.9K"}, {999'950, "1.0M"},
        {1'500'000, "1.5M"}, {2'000'000'000, "2.0B"}};
    for (auto [amount, text] : cases) EXPECT_EQ(UserProxy::formatResource(amount), text);
}

TEST_F(PlayerTest, EnergyComesBackWithTime) {
    // A point takes 360 seconds, and more than that must have passed: at exactly 360 nothing is
    // added yet. After 800 seconds 50 becomes 52, and the 80 seconds beyond 2 * 360 count on
    // towards the next point. At the limit of 100 no time is saved up, so since is 0.
    struct Case {
        int energy, passed, then;
        int64_t since;  // of the time that counts on
    } cases[] = {{98, 1000, 100, 0}, {98, 360, 98, 360}, {50, 800, 52, 80}, {100, 9999, 100, 0}};
    for (auto& each : cases) {
        userProxy.updateEnergy(each.energy);
        userProxy.energyRefreshTime = NOW - each.passed;
        userProxy.refreshEnergy();
        EXPECT_EQ(userProxy.getEnergy(), each.then);
        EXPECT_EQ(NOW - userProxy.energyRefreshTime, each.since);
    }
    userProxy.updateEnergy(50);
    userProxy.energyRefreshTime = NOW - 350;
    // A bonus of 0.2 shortens the interval to 360 / 1.2 = 300 seconds, so the 350 that have passed
    // are now enough for a point.
    dispatchPush(18008, Value::parse(R"({"totalBuff": {"8013": 0.2, "8041": 2}})"));
    userProxy.refreshEnergy();
    EXPECT_EQ(userProxy.getEnergyInterval(), 300);
    EXPECT_EQ(userProxy.getEnergy(), 51);
    EXPECT_EQ(userProxy.getMaxAction(), 3);
}

TEST_F(PlayerTest, TheCastleOpensPartsOfTheCity) {
    // Sets the level and gives the notices that followed. The levels must rise in this order, as
    // the result depends on the level before.
    auto rise = [](int level) {
        return heard({notice::UPDATE_CASTLE_LEVEL, notice::UPDATE_CASTLE_LEVEL_GIFT, notice::REFRESH_PANDECT_XYCLOCK},
            [&] { userProxy.setCastleLevel(level); });
    };
    // The gift's notice follows a change of level, so it is missing when 10 is set again. At 10
    // the castle's own notice comes even without a change, and at 11 it does not. The clock's
    // notice comes here at 6.
    EXPECT_EQ(rise(6), "update_castle_level_gift refresh_pandect_xyclock ");
    EXPECT_EQ(rise(10), "update_castle_level update_castle_level_gift ");
    EXPECT_EQ(rise(10), "update_castle_level ");
    EXPECT_EQ(rise(11), "update_castle_level_gift ");
}

TEST_F(PlayerTest, CountsWhatIsLeft) {
    // Times are in milliseconds and NOW is 1,700,000,000 seconds. vipEndTime lies 999 ms after
    // NOW, which is cut to the same second and no longer counts as active. Of the packages 3, 9
    // and 11 a vipLevel of 10 reaches two.
    login(R"({"vipLevel": 10, "vipPayPackage": {"9": {"freeTimes": 1}, "3": {}, "11": {}}, "vipEndTime": 1700000000999,
              "guildDonationEndTime": 1700000720000, "packageNextRefreshTime": 1700000001000,
              "sevenEndTime": 1700000001000, "sevenCompleteCount": 4, "recommendMissions": {"2402502": 6}})");
    EXPECT_TRUE(userProxy.hasFreeVipPackage());
    EXPECT_EQ(userProxy.getVipPayItemList().size(), 2u);
    EXPECT_FALSE(userProxy.vipIsActive());
    EXPECT_EQ(userProxy.getRemainDonationCount(), 19);
    // The flag alone takes all donations away, whatever the end time says.
    userProxy.isDonationCD = 1;
    EXPECT_EQ(userProxy.getRemainDonationCount(), 0);
    EXPECT_EQ(userProxy.getPackageRefreshTime(), 1);
    EXPECT_EQ(userProxy.getSevenTaskCompleteCount(), 4);
    EXPECT_EQ(userProxy.getRecommendedMission().code, 2402502);
    // Both times have passed by nine seconds now: the wait stops at 0 instead of going negative,
    // and the four finished tasks belong to a round that is over.
    systemProxy.setServerTime(NOW + 10);
    EXPECT_EQ(userProxy.getPackageRefreshTime(), 0);
    EXPECT_EQ(userProxy.getSevenTaskCompleteCount(), 0);
}

TEST_F(PlayerTest, MilitaryRanksAreAskedForEveryHalfHour) {
    server.replies["CS_GET_MATRIX_INFO"] = Value::parse(R"({"matrixRankScore": 51, "matrixMilitaryReward": {"1": 1}})");
    // The number of requests tells whether a call was answered from what is kept or asked the
    // server again.
    auto asked = [&] { return server.sent.size(); };
    server.status = 500;
    EXPECT_FALSE(userProxy.getMilitaryData());
    EXPECT_EQ(userProxy.getMilitaryRankRewardCount(), 0);
    server.status = 200;
    // The server would answer now, but the failure is remembered for a while, so no second request
    // goes out.
    userProxy.getMilitaryData();
    EXPECT_EQ(asked(), 1u);
    systemProxy.setServerTime(NOW + 61);
    userProxy.getMilitaryData();  // a failure isn't kept for half an hour
    EXPECT_EQ(userProxy.getMilitaryRankRewardCount(), 1);
    // The last answer came at NOW + 61, so exactly 1800 seconds have passed and it is still kept.
    // One second more makes it old.
    systemProxy.setServerTime(NOW + 1861);
    userProxy.getMilitaryData();
    EXPECT_EQ(asked(), 2u);
    systemProxy.setServerTime(NOW + 1862);
    // The round ends before the half hour does. Past NOW + 1900 the data must be asked for again,
    // though it is just 39 seconds old.
    server.replies["CS_GET_MATRIX_INFO"] = {{"endTime", (NOW + 1900) * 1000}};
    userProxy.getMilitaryData();
    EXPECT_EQ(asked(), 3u);
    systemProxy.setServerTime(NOW + 1901);
    // The answer still names the end that has passed. The second call must be content with it, or
    // each look would send a request.
    for (int i = 0; i < 2; ++i) userProxy.getMilitaryData();
    EXPECT_EQ(asked(), 4u) << "those of the round before are old";
}

TEST_F(PlayerTest, GoblinsAreCaughtOnce) {
    // The values say what stands at each point: 0 is nothing, so two goblins remain of three
    // entries, and 2 is a golden one.
    userProxy.setGoblin(Value::parse(R"({"points": {"1": 2, "4": 1, "9": 0}, "lastRefreshTime": 7000})"));
    EXPECT_EQ(userProxy.getGoblinNum(), 2);
    EXPECT_TRUE(userProxy.isGoldGoblin(1));
    userProxy.catchGoblin(1);
    // Catching one twice, or at a point that has none, must not lower the number again.
    userProxy.catchGoblin(1);
    userProxy.catchGoblin(7);
    EXPECT_EQ(userProxy.getGoblinNum(), 1);
    EXPECT_FALSE(userProxy.isGoldGoblin(1));
}

TEST_F(PlayerTest, LooksAtTheBattleFieldOnlyThere) {
    userProxy.setBattleField({{"status", 1}, {"fieldSid", "9001"}});
    // An empty value leaves the state that was set before.
    userProxy.setBattleField({});
    EXPECT_TRUE(userProxy.isInBattleField());
    EXPECT_FALSE(userProxy.isNowInBattleField());
    // Being enrolled isn't enough: the player is there once the kingdom and the view in global are
    // those of the field. The sid matches although it came as text.
    global.toKingdomSid = 9001;
    global.view = RootView::BattleField;
    EXPECT_TRUE(userProxy.isNowInBattleField());
}

TEST_F(PlayerTest, PushesReachThePlayer) {
    // The number chooses the handler, and the pushes build on each other: the energy of 40 set
    // here is raised to 41 by the resources of 18004.
    dispatchPush(12004, Value::parse(R"({"manual": 40, "manualLastRefreshTime": 1700000000000})"));
    dispatchPush(13006, Value::parse(R"({"code": 2203101, "step": -1})"));
    dispatchPush(18002, Value::parse(R"({"level": 7, "levelReward": [6, 7]})"));
    dispatchPush(18004, Value::parse(R"({"resource": {"food": 12, "manual": 41}})"));
    EXPECT_EQ(userProxy.getEnergy(), 41);
    EXPECT_EQ(userProxy.energyRefreshTime, NOW);
    EXPECT_TRUE(userProxy.hasFinishedEvents());
    EXPECT_EQ(userProxy.getUserLevel(), 7);
    EXPECT_EQ(userProxy.levelReward, (std::vector{6, 7}));
    EXPECT_EQ(userProxy.stock(resource::food), 12);
}

TEST_F(PlayerTest, JoinsAndLeavesAnAlliance) {
    // The uid must be known first, since the player's own guildId and guildRole are taken from the
    // row of members that bears it.
    userProxy.uid = "7";
    // A push without an alliance in it must not make the player a member.
    dispatchPush(14006, {});
    EXPECT_FALSE(userProxy.getGuildInfo());
    dispatchPush(14006, Value::parse(R"({"guildInfo": {"shortName": "ABC", "skillLevel": 8,
        "members": [{"uid": 7, "guildId": 31, "guildRole": 5}, {"uid": "9", "x": 12}]}})"));
    EXPECT_EQ(userProxy.guildId, 31);
    EXPECT_EQ(userProxy.guildRole, 5);
    ASSERT_TRUE(unionMemberProxy.getMemberByUid("9"));
    EXPECT_EQ(unionMemberProxy.getMemberByUid("9")->x, 12);
    dispatchPush(14008, {});
    EXPECT_EQ(userProxy.guildId, 0);
    EXPECT_EQ(userProxy.guildShortName, "");
    EXPECT_EQ(userProxy.skillLevel, 0);
    EXPECT_FALSE(unionMemberProxy.getMemberByUid("9"));
}

TEST_F(PlayerTest, TheClockRunsBetweenReplies) {
    // With this the replies' server time reaches the clock, which keeps whole seconds: 500,999 ms
    // count as 500.
    connectState();
    server.serverTime = 1'700'000'500'999;
    Request::send("CS_GET_ACTIVITY_INFO");
    EXPECT_EQ(proxy::now(), 1'700'000'500);
    systemProxy.start();
    // A second start must not add a second timer, or one second would move the clock by two.
    systemProxy.start();
    advanceTimers(1);
    EXPECT_EQ(proxy::now(), 1'700'000'501);
    // After a restart it has the device's time until the server tells its own.
    resetState();
    setWallTime(1'600'000'000'000);
    // The reset has also stopped the timer, so the clock stays at 0 though the device's time goes
    // on. That is why it reads 1,600,000,001 after the start.
    advanceTimers(1);
    EXPECT_EQ(proxy::now(), 0);
    systemProxy.start();
    EXPECT_EQ(proxy::now(), 1'600'000'001);
}

TEST_F(PlayerTest, DurationsAreWrittenWithDays) {
    // Days are written from 86,400 seconds on: 90,061 is one day, one hour, one minute and one
    // second. A negative duration counts as none.
    std::pair<int64_t, const char*> cases[] = {{59, "00:00:59"}, {3661, "01:01:01"}, {86399, "23:59:59"},
        {86400, "1d 00:00:00"}, {90061, "1d 01:01:01"}, {-5, "00:00:00"}};
    for (auto [seconds, text] : cases) EXPECT_EQ(clockText(seconds), text);
}

TEST_F(PlayerTest, BlockedPlayersAndNotifications) {
    login(R"({"blockUsers": {"77": {"uid": 77, "name": "Bo"}}, "messageNotification": {"3": 1, "4": 0}})");
    EXPECT_TRUE(proxy::blockProxy.isBlocked("77"));
    EXPECT_FALSE(proxy::blockProxy.isBlocked("78"));
    EXPECT_TRUE(proxy::notificationProxy.isOpen(3));
    EXPECT_FALSE(proxy::notificationProxy.isOpen(4));
    // A kind the login doesn't name counts as closed, just like one set to 0.
    EXPECT_FALSE(proxy::notificationProxy.isOpen(5));
}

TEST_F(PlayerTest, RankingsAreKeptForHalfAnHour) {
    proxy::rankProxy.setRank(Ranking::AllianceKills, {{"myRank", 3}});
    // The half hour includes its last second: at 1800 the ranking is still there, at 1801 it is
    // gone. Another ranking has its own entry and stays empty.
    systemProxy.setServerTime(NOW + 1800);
    EXPECT_EQ(proxy::rankProxy.getRank(Ranking::AllianceKills)["myRank"].num(), 3);
    EXPECT_FALSE(proxy::rankProxy.getRank(Ranking::AlliancePower));
    systemProxy.setServerTime(NOW + 1801);
    EXPECT_FALSE(proxy::rankProxy.getRank(Ranking::AllianceKills));
}
