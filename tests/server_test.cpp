/*
 * Tests the game's server in two ways. The Server fixture puts messages straight to a LocalServer
 * and moves the wall clock by hand, so jobs of hours end at once and replies can be compared with
 * the player's own state. The Wire fixture starts a GameServer and reaches it by HTTP and socket,
 * with client and server polled in turn on the test's thread. Settings, hooks, proxies and the
 * clock are shared by the whole process, so each fixture sets what it relies on before a test
 * begins.
 */
#include "engine/codec.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/socket.h"
#include "engine/timer.h"
#include "link/channel.h"
#include "link/frames.h"
#include "link/services.h"
#include "model/army.h"
#include "model/building.h"
#include "model/user.h"
#include "model/worker.h"
#include "server/message.h"
#include "server/world/errands.h"
#include "tables/bonuses.h"
#include "tables/goods.h"
#include "tables/lord.h"
#include "tables/offers.h"
#include "tests/client.h"
#include "tests/localserver.h"

#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include <filesystem>

// In milliseconds, like every wall time below: 600'000 is ten minutes.
static constexpr int64_t START = 1'700'000'000'000;

static int64_t feedback(const Value& reply) { return reply["feedback"].num(); }

// Gives each test a LocalServer of its own and a clock that starts at START. Time then moves only
// where a test sets it, which is why ends of jobs can be compared exactly.
class Server : public testing::Test {
public:
    Server() { setWallTime(START); }
    // The site has to be built on: for an empty one the player's at() gives a null pointer, which
    // is followed here.
    int at(int location) { return server.player().at(location)->id; }
    server::Player& player() { return server.player(); }
    // Compares the whole player, written as JSON, before and after the message, so every test of a
    // refusal also shows that nothing was paid or begun. A message that succeeds and changes him
    // fails here, whatever its code.
    int64_t refusal(std::string_view message, const Value& content = {}) {
        Value before = toValue(player());
        int64_t code = feedback(server.ask(message, content));
        EXPECT_EQ(before.json(), toValue(player()).json()) << message << " was refused and changed something";
        return code;
    }
    // The reply's content, which has to be a success.
    Value done(std::string_view message, const Value& content = {}) {
        Value reply = server.ask(message, content);
        // Only an EXPECT, so the reply is handed back even after a failure and the caller's own
        // checks still run.
        EXPECT_EQ(feedback(reply), 1000) << message << " " << reply["info"].text();
        return reply;
    }

    Value pushed(int command) {  // the first since `pushes` was cleared
        for (auto& [each, body] : server.pushes)
            if (each == command) return body;
        // An empty value when no such push came, so that the caller's comparison fails rather than
        // the lookup.
        return {};
    }

    LocalServer server;
};

TEST_F(Server, ABuildingRisesInItsTimeAtItsCost) {
    int castle = at(1);
    // The castle stands at level 12; the price is that of the level it rises to.
    Costs costs = config::tempBuilding[400000].costs(13);
    int64_t wood = player().wood;
    // An end one millisecond ahead is enough to keep both builders busy. Setting the first back to
    // zero below frees him alone, so the work has to go to him, and the last line looks for his
    // release.
    player().workers[1].workEndTime = player().workers[2].workEndTime = START + 1;
    EXPECT_EQ(refusal("Building_Upgrade", {{"id", castle}}), -7905) << "all builders are busy";
    player().workers[1].workEndTime = 0;

    Value reply = done("Building_Upgrade", {{"id", castle}});
    EXPECT_EQ(reply["wood"].num(), wood - costs.wood);
    EXPECT_EQ(reply["building"]["status"].num(), 1);
    EXPECT_EQ(reply["worker"]["buildingCode"].num(), 400000);
    int64_t end = reply["building"]["endUpgradeTime"].num();
    EXPECT_EQ(reply["worker"]["workEndTime"].num(), end);

    // Not a moment has passed, so the work can't be completed yet.
    EXPECT_EQ(refusal("Building_Upgrade_Complete", {{"id", castle}}), -2103);
    setWallTime(end - 600'000);  // his VIP level gives the last sixteen minutes
    reply = done("Building_Upgrade_Complete", {{"id", castle}});
    EXPECT_EQ(reply["building"]["level"].num(), 13);
    EXPECT_LE(reply["building"]["endUpgradeTime"].num(), end - 600'000) << "the overview shows it as rising until then";
    EXPECT_EQ(player().workers[1].workEndTime, 0);
}

TEST_F(Server, SoldiersEatWhatTheCitysOverviewSays) {
    player().tools[200418] = 1;
    // The rate is asked for before the food is read, so both belong to the same moment, before the
    // first step of the clock.
    const int64_t rate = done("GET_ARMY_AND_CONSUME_INFORMATION")["totalConsumeRate"].num(), food = player().food;
    ASSERT_GT(rate, 0);
    // The many small steps have to add up to one hour's rate. At 1000 an hour, ten seconds eat
    // 2.78; if each step were rounded down to 2, the hour would take 720 and miss the mark below.
    for (int i = 1; i <= 360; ++i) {  // the client asks every ten seconds
        setWallTime(START + i * HOUR / 360);
        done("User_Refresh_Food");
    }
    EXPECT_NEAR(double(player().food), double(food - rate), 1);
    done("Use_Goods", {{"code", 200418}, {"num", 1}});
    // The item halves what the army eats.
    EXPECT_EQ(done("GET_ARMY_AND_CONSUME_INFORMATION")["totalConsumeRate"].num(), rate / 2);
    // Eight more hours would eat far more than 5, but the store stops at zero and doesn't go into
    // debt.
    player().food = 5;
    setWallTime(START + 9 * HOUR);
    EXPECT_EQ(done("User_Refresh_Food")["food"].num(), 0);
}

TEST_F(Server, ABuildersHammerLeadsToHisWork) {
    EXPECT_EQ(done("CS_BUILDING_BUILD_GUIDE", {{"item", 1}})["location"].num(), 20);
    // While the first builder is at work the guide points to site 20; once he is idle it has to
    // lead somewhere else.
    player().workers[1].workEndTime = 0;
    EXPECT_NE(done("CS_BUILDING_BUILD_GUIDE", {{"item", 1}})["location"].num(), 20);
}

TEST_F(Server, GoldBuysTimeAndWhatIsMissing) {
    int castle = at(1);
    player().wood = player().food = 0;
    // The price can't be paid from the stores and no gold was offered. With usingGold the lack of
    // gold has a code of its own, and in both cases nothing may have been taken.
    EXPECT_EQ(refusal("Building_Upgrade", {{"id", castle}}), -2005);
    player().gold = 10;
    EXPECT_EQ(refusal("Building_Upgrade", {{"id", castle}, {"isNow", 1}, {"usingGold", 1}}), -2122);
    player().gold = 100'000;
    Value reply = done("Building_Upgrade", {{"id", castle}, {"isNow", 1}, {"usingGold", 1}});
    EXPECT_EQ(reply["building"]["level"].num(), 13);
    // The reply names the whole price in needGold, and exactly that has to have left the purse.
    EXPECT_EQ(reply["gold"].num(), 100'000 - reply["needGold"].num());
    // The right side is 13'333 in whole numbers, a lower bound for time and missing goods
    // together.
    EXPECT_GT(reply["needGold"].num(), 2 * 1'600'000 / 240);
}

TEST_F(Server, WhatCanNotBeIsRefused) {
    // All cases run against the same player, which works because none of them may change him;
    // their order doesn't matter. The 86 wounded are one more than he has: in
    // JobsEndInTimeOrSooner 80 are treated and 5 remain, which makes 85.
    struct {
        const char* message;
        Value content;
        int64_t code;
    } cases[] = {{"Building_Upgrade", {{"id", 1}}, -1005},
        {"Building_Upgrade", {{"id", at(2)}}, -7104},  // the castle has to rise first
        {"Building_Build", {{"code", 415000}, {"location", 21}}, -7905},
        {"Building_Build", {{"code", 415000}, {"location", 45}}, -7104},  // trees stand there
        {"Building_Build", {{"code", 415000}, {"location", 3}}, -1005},
        {"Building_Training", {{"id", at(6)}, {"armyCode", 42300010}, {"num", 1}}, -7104},
        {"Building_Training", {{"id", at(6)}, {"armyCode", 42300001}, {"num", 1'000'000}}, -7104},
        {"Building_Training", {{"id", at(5)}, {"armyCode", 42400001}, {"num", 1}}, -7905},
        {"CS_UPGRADE_ARMY_NEED_RES", {{"code", 42300009}}, -7104},
        {"Building_Training_Complete", {{"id", at(5)}}, -2103}, {"Building_College_Study_Complete", {}, -2103},
        {"Building_Firstaid_Treat", {{"soldiers", {{"42300003", 86}}}}, -7506},
        {"Building_Firstaid_Treat", {{"soldiers", {{"42300003", -5}}}}, -7506},
        {"Use_Goods", {{"code", 200300}, {"num", 7}}, -7506}, {"Use_Goods", {{"code", 200300}, {"num", -7}}, -1005},
        {"Purchase_Goods", {{"code", 201040}, {"num", 1}}, -1005}, {"Compose_Goods", {{"code", 200966}}, -7506},
        {"Building_Unlock_Position", {{"positionCode", 9992}}, -7104},
        {"Mission_Complete", {{"missionCode", 2100112}}, -2103}, {"Building_Wall_Out_Fire", {}, -2103},
        {"CS_SEVENDAY_REWARD", {{"numberOfDay", -1}}, -2103}};
    // A case that expects 1000 would go straight to the server, since refusal() fails as soon as a
    // message changes the player.
    for (auto& each : cases)
        EXPECT_EQ(
            each.code == 1000 ? feedback(server.ask(each.message, each.content)) : refusal(each.message, each.content),
            each.code)
            << each.message << each.content.json();
}

TEST_F(Server, AnAnswerThatFailsLeavesNothingHalfDone) {
    // Constructing the message registers it. Its handler first spoils the player and then throws,
    // so the gold tells whether the server keeps changes made before the exception.
    const server::Message fails("Fails", [](server::Player& player, const Value&) -> Value {
        player.gold = 0;
        throw std::out_of_range("no such thing");
    });
    // Unlike ask(), answer() gives the reply with its wrapping, so the code lies under "content".
    EXPECT_EQ(feedback(server.answer("Fails", {})["content"]), -1005);
    EXPECT_GT(player().gold, 0);
}

TEST_F(Server, FieldsFillUpToTheirRoom) {
    int farm = at(22);
    auto& building = player().buildings[farm];
    auto& row = building.row();
    // Makes exactly one hour's yield due, whatever the starting world says of the last harvest.
    building.lastCollectTime = START - HOUR;
    // Figure 2 of the row is compared with one hour's yield, figure 3 further down with a full
    // field.
    int64_t food = player().food, hourly = row.figure(building.level, 2);
    auto share = [&] { return 1 + player().buff(8002) + player().buff(8135); };  // less once his VIP time is over
    done("Building_Collect", {{"id", farm}});
    EXPECT_NEAR(double(player().food - food), double(hourly) * share(), 1);
    setWallTime(START + 1000 * HOUR);
    // Read again after the first harvest, so that the difference holds only what a thousand hours
    // brought; that is the field's room and not a thousand times the hourly yield.
    food = player().food;
    done("Building_Collect", {{"id", farm}});
    EXPECT_NEAR(double(player().food - food), row.figure(building.level, 3) * share(), 1);
    // The farm at 22 has been emptied at this same moment, so this sum has to come from other
    // buildings.
    EXPECT_GT(done("Building_One_Collect", {{"code", 413000}})["collectSum"].num(), 0);
}

TEST_F(Server, JobsEndInTimeOrSooner) {
    // Soldiers: trained, hurried by an item and by gold, then collected.
    int barracks = at(6);
    int64_t before = player().army[42300001];
    Value reply = done("Building_Training", {{"id", barracks}, {"armyCode", 42300001}, {"num", 50}});
    int64_t end = reply["building"]["trainningEndTime"].num();
    reply = done("Use_Goods", {{"code", 200201}, {"num", 1}, {"id", barracks}});
    // One such item takes off five minutes, 300'000 ms, and no more.
    EXPECT_EQ(reply["building"]["trainningEndTime"].num(), end - 300'000);
    // Paying with gold ends the training at once: the soldiers are collected next without the
    // clock being moved.
    done("Building_Training_SpeedUp", {{"id", barracks}});
    EXPECT_EQ(done("Building_Training_Complete", {{"id", barracks}})["army"]["42300001"].num(), before + 50);
    // The army is told twice, in the reply and in a push, and both have to show the same number.
    EXPECT_EQ(pushed(18012)["army"]["42300001"].num(), before + 50);

    // Research
    setWallTime(player().at(7)->job.end);
    reply = done("Building_College_Study_Complete");
    EXPECT_EQ(reply["lv"].num(), 4);
    EXPECT_DOUBLE_EQ(reply["totalBuff"]["8001"].real(), 0.17);  // the alliance adds a part
    EXPECT_EQ(reply["building"]["status"].num(), 0);

    // The wounded
    before = player().army[42300003];
    reply = done("Building_Firstaid_Treat", {{"soldiers", {{"42300003", 80}}}});
    EXPECT_EQ(reply["wounded"]["42300003"].num(), 5);
    // Those under treatment are in neither list: they have left the wounded but join the army only
    // at the completion, which adds the 80.
    EXPECT_EQ(reply["army"]["42300003"].num(), before);
    setWallTime(reply["treatEndTime"].num());
    EXPECT_EQ(done("Building_Firstaid_Treat_Complete")["army"]["42300003"].num(), before + 80);

    // On a hospital that rises an hourglass isn't for those who lie in another one.
    const int hospital = at(32);
    end = done("Building_Upgrade", {{"id", hospital}})["building"]["endUpgradeTime"].num();
    // Treats the five who were left over above, so that an upgrade and a treatment run side by
    // side when the item is used.
    const int64_t healed = done("Building_Firstaid_Treat", {{"soldiers", {{"42300003", 5}}}})["treatEndTime"].num();
    reply = done("Use_Goods", {{"code", 200201}, {"num", 1}, {"id", hospital}});
    EXPECT_EQ(reply["building"]["endUpgradeTime"].num(), end - 300'000);
    // The item was spent on the building named by its id, so the treatment ends when it would have
    // ended anyway.
    EXPECT_EQ(reply["treatEndTime"].num(), healed);
}

TEST_F(Server, ATornDownBuildingLeavesItsSiteAndFreesTheBuilder) {
    int farm = at(22);
    Value reply = done("Building_Destroy", {{"id", farm}});
    setWallTime(reply["building"]["endDestroyTime"].num());
    // The time is up, but for a demolition: it can't be completed as an upgrade, which would leave
    // the building standing.
    EXPECT_EQ(refusal("Building_Upgrade_Complete", {{"id", farm}}), -2103);
    EXPECT_EQ(done("Building_Destroy_Complete", {{"id", farm}})["worker"]["workEndTime"].num(), 0);
    // No building is left at the site, and the next line shows that it can be built on again.
    EXPECT_EQ(player().at(22), nullptr);
    done("Building_Build", {{"code", 413000}, {"location", 22}});
}

TEST_F(Server, ItemsDoWhatTheySay) {
    int64_t food = player().food;
    // Each of the three gives 10'000. Five are left, so he starts with eight.
    EXPECT_EQ(done("Use_Goods", {{"code", 200330}, {"num", 3}})["food"].num(), food + 30'000);
    EXPECT_EQ(player().tools[200330], 5);
    Value reply = done("Use_Goods", {{"code", 200561}, {"num", 1}});  // a chest
    EXPECT_GT(reply["openGoods"].size(), 0u);
    // Only a lower bound, since he may have owned some of these things before the chest was
    // opened.
    for (auto [code, count] : reply["openGoods"].members()) EXPECT_GE(player().tools[int(toNumber(code))], count.num());
    EXPECT_DOUBLE_EQ(done("Use_Goods", {{"code", 200414}, {"num", 1}})["totalBuff"]["8118"].real(), 0.2);
    // An hour past the twelve that the bonus is sure to have ended by; once refreshed, it is
    // missing from the list rather than listed as zero.
    setWallTime(START + 13 * HOUR);
    EXPECT_FALSE(done("User_Refresh_Buff")["totalBuff"]["8118"]);

    int64_t gold = player().gold;
    reply = done("Purchase_Goods", {{"code", 200201}, {"num", 2}});
    EXPECT_EQ(reply["gold"].num(), gold - 2 * config::tempGoods[200201].price);
    EXPECT_EQ(reply["addGoods"]["200201"].num(), 2);
    // The id -1 names no building, yet the reply has to tell which one was hurried, here a farm.
    EXPECT_EQ(done("Use_Goods_Produce_Speedup", {{"id", -1}, {"code", 200028}, {"isUsingGoods", 1}})["building"]["code"]
                  .num(),
        int(building::farm));

    // pushed() finds the first match, so older pushes have to go before the payment is made.
    server.pushes.clear();
    done("Google_Play_Payment", {{"ProductId", config::tempGoldPrice.begin()->pelmora_product_id}});
    EXPECT_EQ(pushed(18004)["resource"]["gold"].num(), player().gold);
    // The gold was read before the hourglasses were bought, so the payment has to bring more than
    // they cost.
    EXPECT_GT(player().gold, gold);
}

TEST_F(Server, WishesAreFreeAtFirstThenGetDearer) {
    // How many wishes are free is read from the table's row 9, so a change there doesn't break the
    // test.
    int64_t free = config::tempWish[9].free, steel = player().steel;
    for (int64_t i = 0; i < free; ++i) done("Building_Fountain_Wish", {{"resName", "steel"}});
    // A wish brings at least 400 here but may bring more, hence no exact sum.
    EXPECT_GE(player().steel, steel + 400 * free);
    int64_t gold = player().gold;
    done("Building_Fountain_Wish", {{"resName", "food"}});
    // The free wishes are used up, so the two for food cost 2 and then 4. The purse was read
    // before both, and the reply comes after the second.
    EXPECT_EQ(done("Building_Fountain_Wish", {{"resName", "food"}})["gold"].num(), gold - 2 - 4);
}

TEST_F(Server, AFireBurnsTheWallUntilItIsPutOut) {
    int64_t gold = player().gold;
    player().burningBeginTime = START;
    player().burningEndTime = START + HOUR;
    int whole = player().defenseValue;
    setWallTime(START + 1'800'000);
    // Half an hour takes 100, which is one point every 18 seconds.
    EXPECT_EQ(server::standingWall(player()), whole - 100);
    done("Building_Wall_Increase_Defense");
    EXPECT_EQ(server::standingWall(player()), whole) << "as strong as it can be, and burning on";
    // At full strength there is nothing to mend, even though the fire still burns.
    EXPECT_EQ(refusal("Building_Wall_Increase_Defense"), -2103);
    // Three minutes after the repair, 180 seconds at 18 a point make the 10 that are missing
    // below. Putting out the fire ends the loss but doesn't give them back.
    setWallTime(START + 1'980'000);
    Value reply = done("Building_Wall_Out_Fire");
    EXPECT_EQ(reply["defenseValue"].num(), whole - 10);
    // Counted from before the repair, so the 45 cover everything paid in this test.
    EXPECT_EQ(reply["gold"].num(), gold - 45);
}

TEST_F(Server, BoostsHelpAsTheirWordsSayUntilTheyEnd) {
    constexpr int COUNSEL = 200422, CARTS = 200427;  // 12 and 8 hours
    player().tools = {{COUNSEL, 1}, {CARTS, 1}};
    // Taken before any item is used and kept, so that later bonuses can be compared with it both
    // during the boosts and after them.
    const Buffs before = player().buffs();
    EXPECT_EQ(player().gainExp(10), 10);
    for (int item : {COUNSEL, CARTS}) done("Use_Goods", {{"code", item}, {"num", 1}});
    EXPECT_EQ(player().gainExp(10), 20);
    for (int code : {buff::foodGathering, buff::woodGathering, buff::ironGathering, buff::silverGathering})
        EXPECT_DOUBLE_EQ(player().buffs().of(code), before.of(code) + 0.5) << code;
    // The carts help with the four goods above, and gold stays out of it.
    EXPECT_EQ(player().buffs().of(buff::goldGathering), before.of(buff::goldGathering));
    // The longer boost ends at exactly this moment and no longer counts: an end is the first
    // instant without the boost.
    setWallTime(START + 12 * HOUR);
    EXPECT_EQ(player().gainExp(10), 10);
    EXPECT_EQ(player().buffs().of(buff::foodGathering), before.of(buff::foodGathering));

    constexpr int SHIELDS[] = {200409, 200410, 200409};  // 4 and 8 hours
    // Two of each are put in first, since the player may own none; the comma makes both steps one
    // statement. The shields begin at hour 12 and queue up: 12 + 4 + 8 + 4 = 28.
    for (int item : SHIELDS) player().tools[item] = 2, done("Use_Goods", {{"code", item}, {"num", 1}});
    EXPECT_TRUE(server::isShielded(player(), START + 28 * HOUR - 1)) << "one after the other";
    EXPECT_FALSE(server::isShielded(player(), START + 28 * HOUR));
}

TEST_F(Server, ANewPlayerIsLedByMissions) {
    // Nobody with this id exists yet, so the login begins a new player, and player() and at() mean
    // him from here on.
    config::settings.DEV_UID = "7new";
    Value login = done("User_Login")["player"];
    EXPECT_EQ(login["guideID"].num(), 1);
    EXPECT_EQ(login["wood"].num(), 10000);
    // The default of -5 tells a mission that is missing from one that stands at step 0.
    EXPECT_EQ(login["recommendMissions"]["2100101"].num(-5), 0) << "build a farm";
    EXPECT_EQ(login["capitalInfo"]["state"].num(), 0);
    for (auto& group : config::tempUnlockPosition)  // a site without woods can be built on
        EXPECT_TRUE(bool(login["unlockPositions"][std::to_string(group.code)])) << group.code;

    int64_t end = done("Building_Build", {{"code", 415000}, {"location", 21}})["building"]["endUpgradeTime"].num();
    setWallTime(end);
    // Cleared between building and completing, so the first push of 13002 is the one that the
    // completion sends.
    server.pushes.clear();
    done("Building_Complete", {{"id", at(21)}});
    EXPECT_EQ(pushed(13002)["code"].num(), 2100101);
    // A step of -1 tells that the mission is fulfilled; the reward comes only when it is claimed
    // below.
    EXPECT_EQ(pushed(13002)["step"].num(), -1);
    int64_t food = player().food;
    Value reply = done("Mission_Complete", {{"missionCode", 2100101}});
    EXPECT_EQ(reply["food"].num(), food + config::taskConfig[2100101].food);
    // Once claimed, it is gone from the missions shown.
    EXPECT_FALSE(reply["showMissions"]["2100101"]);
    done("Building_Build", {{"code", 413000}, {"location", 34}});  // where no woods ever stood
}

TEST_F(Server, AnswersByFileAndPlainly) {
    // The reply carries the server's present time.
    EXPECT_EQ(done("Mail_Open")["mailNoticeFirstItem"]["recordTime"].num(), START);
    EXPECT_EQ(server.ask("CS_ADVENTURE").size(), 1u) << "which nobody answers";
    // A message's name is not a path: one that climbs out of the folder and back in finds no
    // reply.
    EXPECT_FALSE(server::fixedReply("../server/replies/firstmails"));
}

TEST_F(Server, AMessageWithoutANumberFailsItsTest) {
    // The macro passes only if the statement causes exactly one non-fatal failure whose message
    // contains this text. Both ways of sending are tried, straight to the server and through
    // Request.
    EXPECT_NONFATAL_FAILURE(server.ask("A_New_Message"), "needs a row in res/config/Protocols.tsv");
    EXPECT_NONFATAL_FAILURE(Request::send("A_New_Message"), "needs a row in res/config/Protocols.tsv");
}

TEST_F(Server, AnswersAllThatTheClientSends) {
    // Protocols that may stay without an answer. A new row in the table needs a handler, a reply
    // file or an entry here.
    static const std::set<std::string> UNUSED = {"Building_College_Skill", "CS_ADVENTURE", "Use_Goods_200005"};
    for (auto& row : config::Protocols)
        EXPECT_TRUE(UNUSED.contains(row.name) || server::Message::find(row.name) || server::fixedReply(row.name))
            << row.name;
    for (auto command : {Push::bind, Push::heartbeat, Push::toKingdom, Push::toAlliance, Push::toLord, Push::toMembers,
             Push::toSubjects, Push::setOut})
        EXPECT_TRUE(server::Command::find(command)) << command;
}

TEST_F(Server, NothingIsRegisteredTwice) {
    // The name is already taken by the server's own handler. The null handler is never called,
    // because the constructor throws.
    EXPECT_THROW(server::Message("User_Login", nullptr), std::logic_error);
    EXPECT_THROW(server::Command(Push::setOut, nullptr), std::logic_error);
    EXPECT_THROW(server::Errands({{MapObject::monster, server::Type::attack}}), std::logic_error);
    EXPECT_THROW(ReplyKey("gold", nullptr), std::logic_error);
}

// The client's own state objects read the login: each takes what it expects.
TEST_F(Server, TheClientUnderstandsTheLogin) {
    // One login fills the user's, arms', buildings' and workers' proxies alike, all of them shared
    // by the process. The numbers below are those of the starting world.
    proxy::userProxy.setData(done("User_Login"));
    EXPECT_EQ(proxy::userProxy.getLevel(), 12);
    EXPECT_EQ(proxy::userProxy.stock(resource::gold), player().gold);
    EXPECT_EQ(proxy::armsProxy.getArmsHave(42300001), 1200);
    const auto* college = proxy::buildingProxy.getBuildingByCode(building::college);
    ASSERT_TRUE(college);
    EXPECT_EQ(college->level, 11);
    EXPECT_EQ(college->studyCode, 700100);
    EXPECT_EQ(proxy::buildingProxy.countBuildings(building::farm), 5);
    EXPECT_TRUE(proxy::workerProxy.hasIdleWorker());
}

// In whatever language the world was begun.
TEST_F(Server, MarksThatCameWithTheWorldAreNamedInTheLanguageAtHand) {
    constexpr int PALACE = 4300229;
    auto nameIn = [](const Value& record) { return record["collectionCoordinates"][0]["name"]; };
    EXPECT_EQ(nameIn(server.ask("User_Login")["player"]).text(), text(PALACE));
    // The record keeps the number of the text, and the login puts the words in its place. Were the
    // words stored, they would stay in the language the world was begun in.
    EXPECT_EQ(nameIn(player().more).num(), PALACE);
}

// --- The wire

class Wire : public testing::Test {
public:
    // The writable folder is set before the server starts, so that its world is read from and kept
    // in the test's own folder. The hooks read uid and the token at each request, so a test can
    // change either one midway.
    Wire() {
        files::setWritable(folder);
        config::settings.DEV_UID = "1000001";
        EXPECT_TRUE(server.start());
        server.leadClient();
        Request::hooks.playerId = [this] { return uid; };
        Request::hooks.token = [] { return config::settings.DEV_TOKEN; };
    }
    template <class F>
    bool waitFor(F holds) {
        // Measured by the steady clock, since tests set the wall clock at will.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!holds() && std::chrono::steady_clock::now() < end) {
            // Server and client share this thread: without these two polls no request would be
            // answered and no callback would run.
            server.poll();
            pollHttp();
            usleep(1000);
        }
        // Asked once more after the loop, so a condition has to bear being called again after it
        // has held.
        return holds();
    }
    // What a signed request brings back; -1 when nothing usable came.
    Value send(std::string_view message, const Value& content = {}) {
        // Stays empty until some callback has run, which sets "no answer yet" apart from an answer
        // that is empty.
        std::optional<Value> reply;
        auto take = [&](const Value& came) { reply = came; };
        // Success and failure both hand over the reply, so the caller checks the code himself. A
        // refusal with -1005 goes to the refused hook instead and would be waited for in vain
        // here.
        Request::send(message, content,
            {.success = take,
                .failure = take,
                .error =
                    [&](int) {
                        reply = Value{{"feedback", -1}};
                    },
                .needsChannel = false});
        EXPECT_TRUE(waitFor([&] { return reply.has_value(); }));
        return reply.value_or(Value());
    }

    // Named after the process, so that runs side by side don't share a world.
    const std::string folder = testing::TempDir() + "server_test" + std::to_string(getpid());
    std::string uid = "1000001";

    // Members are destroyed in reverse order, so this has to stand after the folder's name and
    // before the server: the folder then goes last but one, while its name still exists.
    struct Cleaner {  // once the server has kept its world
        const std::string& folder;
        ~Cleaner() { std::filesystem::remove_all(folder); }
    } cleaner{folder};
    GameServer server;
};

TEST_F(Wire, ServerListLeadsToTheGame) {
    std::string list;
    fetch(nullptr, {.url = config::settings.Get_ServerList_Url}, [&](const HttpReply& reply) { list = reply.body; });
    ASSERT_TRUE(waitFor([&] { return !list.empty(); }));
    Value row = Value::parse(list)["serverInfo"][0];
    // The ports in the list have to be those the client is set to, or it would be led elsewhere.
    EXPECT_EQ(row["http_port"].num(), config::settings.http_port);
    EXPECT_EQ(row["port"].num(), config::settings.SOCKET_PORT);
    EXPECT_EQ(send("User_Login")["player"]["uid"].text(), uid);
}

TEST_F(Wire, OnlyTheRightfulAreServed) {
    int refused = 0;
    Request::hooks.refused = [&](int code, const Value&) { refused = code; };
    // Sends without a failure callback, so that any refusal reaches the hook, and waits for the
    // code there.
    auto refusal = [&](std::string_view message) {
        refused = 0;
        Request::Callbacks callbacks{.needsChannel = false};
        Request::send(message, {{"name", "ä & b=c"}, {"half", 0.5}, {"list", Value::list({1})}}, callbacks);
        waitFor([&] { return refused != 0; });
        return refused;
    };
    // Letters beyond ASCII, signs that have a meaning in a URL, a fraction and a list all have to
    // come out the same at both ends. The same content is sent again with a wrong token, so only
    // the token can make the difference.
    EXPECT_EQ(
        feedback(send("User_Can_Be_Rename", {{"name", "ä & b=c"}, {"half", 0.5}, {"list", Value::list({1})}})), 1000);
    EXPECT_EQ(refusal("No_Such_Message"), -1005);
    Request::hooks.token = [] { return "guess"; };
    EXPECT_EQ(refusal("User_Can_Be_Rename"), -1005);
}

TEST_F(Wire, AnEmptyPlayerEntersTheNewGameThatWasAskedFor) {
    std::string next;
    Request::sendService("newgame", {}, {.screen = [&](const Value& reply) { next = reply["uid"].text(); }});
    waitFor([&] { return !next.empty(); });
    // An empty id at the login stands for the game just begun, so the reply has to name the id
    // that the service told.
    uid.clear();
    Value begun = send("User_Login")["player"];
    EXPECT_EQ(begun["uid"].text(), next);
    EXPECT_EQ(begun["lv"].num(), 1);
    const server::Player &old = server.player(), &fresh = server.player(next);
    // More than 50 apart in a straight line on the map.
    EXPECT_GT(std::hypot(fresh.x - old.x, fresh.y - old.y), 50) << "his castles stand apart";
}

TEST_F(Wire, PushesArriveByteForByte) {
    Socket socket;
    std::string came;
    socket.connect("127.0.0.1", config::settings.SOCKET_PORT);
    ASSERT_TRUE(waitFor([&] { return socket.poll(came) == Socket::State::Open; }));

    std::string bind = writeFrame(10001, {{"uid", uid}}), relogin = codec::urlEncode("{\"relogin\":1}");
    // The frame is sent in two pieces with a poll of the server in between, so it has to keep the
    // first nine bytes until the rest comes.
    socket.write(bind.substr(0, 9));
    socket.poll(came);
    server.poll();
    socket.write(bind.substr(9));
    // Four big-endian numbers of four bytes: the length of what follows, the command 10002, 1000,
    // and the length of the body. 0x23 is 35, the three other numbers' 12 bytes and the body's 23.
    // The size is given because the text contains zero bytes.
    std::string expected("\0\0\0\x23\0\0\x27\x12\0\0\x03\xe8\0\0\0\x17", 16);
    ASSERT_EQ(relogin.size(), 0x17u);
    ASSERT_TRUE(waitFor([&] { return socket.poll(came), came.size() >= 16 + relogin.size(); }));
    EXPECT_EQ(came, expected + relogin) << "nobody has logged in since the server started";

    socket.write(std::string("\x7f\xff\xff\xff", 4));  // no frame is that long
    // The server has to hang up rather than wait for the two billion bytes announced.
    EXPECT_TRUE(waitFor([&] { return socket.poll(came) == Socket::State::Closed; }));
}

// The client's own channel against the server's.
TEST_F(Wire, TheChannelIsBoundAndHeard) {
    Client client;
    std::string seen;
    // Everything heard is written into one string, command and content side by side, so the test
    // waits for a piece of text such as 11004 followed by Hello!.
    Request::channelHooks.push = [&](int command, const Value& body) {
        seen += fmt::format("{}{} ", command, body["content"].text());
    };
    Request::channelHooks.relogin = [&] { seen += "relogin "; };
    auto sees = [&](std::string_view text) {
        // Each try lets the client run as well, since waitFor() itself only polls the server and
        // HTTP.
        return waitFor([&] { return client.wait(), seen.find(text) != std::string::npos; });
    };
    Request::socketConnect();
    EXPECT_TRUE(sees("relogin "));
    // The channel asks for a new login when it is bound and nobody has logged in yet; only after
    // this one are the chat and the skin tried.
    send("User_Login");
    Request::socketSend({{"content", "Hello!"}}, 11003);
    EXPECT_TRUE(sees("11004Hello!"));
    send("CS_USE_CASTLE_SKIN", {{"id", 0}});
    EXPECT_TRUE(sees("20020"));
    Request::socketClose();
    // The hooks refer to this test's locals and have to go before those do.
    Request::channelHooks = {};
}

TEST_F(Wire, TheWorldOutlivesTheProcess) {
    server.player(uid).gold = 777'000;
    send("Purchase_Goods", {{"code", 200201}, {"num", 2}});
    // Read after the purchase, so the file has to show the state after the last message.
    int64_t gold = server.player(uid).gold;
    Value before = toValue(server.player(uid));
    setWallTime(wallTime() - DAY);  // a clock set back stops no saving
    // Brings on the timed saving without waiting for it.
    advanceTimers(6);
    EXPECT_TRUE(waitFor([&] {
        // The file may not be there yet, or may still hold an older state, so it is read again
        // until the gold matches.
        const auto file = files::read("server.json");
        return file && file->find(fmt::format("\"gold\":{}", gold)) != file->npos;
    }));
    GameServer next;
    ASSERT_TRUE(next.start());
    EXPECT_EQ(next.player(uid).gold, gold);
    // The whole player has to come back as he was, not just his gold.
    EXPECT_EQ(toValue(next.player(uid)).json(), before.json());
}

TEST_F(Wire, KeepsAPictureOfHisOwn) {
    const std::string png = *codec::fromBase64(
        "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGA"
        "WjR9awAAAABJRU5ErkJggg==");
    const std::string wide = *codec::fromBase64(
        "iVBORw0KGgoAAAANSUhEUgAAIygAAAABAQAAAACbWDjoAAAAEklEQVR42mNgGAWjYBSMAloCAARmAAEG"
        "u8VbAAAAAElFTkSuQmCC");
    int told = 0;
    std::string address;
    Request::hooks.toast = [&](int text) { told = text; };
    server.player(uid);
    // Each picture with the text it should bring. Twelve bytes are the closing chunk of a PNG, and
    // 3 << 20 adds 3'145'728 spaces. The good picture comes last, so the address used below is its
    // own.
    for (auto& [picture, answer] : {std::pair{std::string("hello"), 108749}, {png.substr(0, png.size() - 12), 108749},
             {png + std::string(3 << 20, ' '), 108750}, {wide, 108750}, {png, 108747}}) {
        files::write("me.png", picture);
        Request::upload(folder + "/me.png", 1, [&](const std::string& at) { address = at; });
        EXPECT_TRUE(waitFor([&, answer = answer] { return told == answer; })) << told;
    }
    std::string kept;
    fetch(nullptr, {.url = address}, [&](const HttpReply& reply) { kept = reply.body; });
    EXPECT_TRUE(waitFor([&] { return !kept.empty(); }));
    // Kept and served byte for byte.
    EXPECT_EQ(kept, png);

    // What he has said before shows it in later runs as well.
    (*server::Command::find(Push::toKingdom))(server.player(uid), {{"type", 1}, {"head", address}});
    send("SET_UPLOAD_HEAD_PICTURE_URL", {{"head", address}});
    advanceTimers(6);
    EXPECT_TRUE(waitFor([&] {
        // The address itself is looked for, so the second server starts only when the file holds
        // it.
        const auto file = files::read("server.json");
        return file && file->find(address) != file->npos;
    }));
    GameServer next;
    ASSERT_TRUE(next.start());
    const Value said = next.answer("Chat_Room_Message", {})["content"]["chat"]["worldChat"];
    // The address differs from one run of the server to the next, so the old one may not come back
    // from the file. The chat's last line and the login have to agree on the new one.
    EXPECT_NE(said[said.size() - 1]["head"].text(), address);
    EXPECT_EQ(said[said.size() - 1]["head"].text(), next.answer("User_Login", {})["content"]["player"]["head"].text());
}
