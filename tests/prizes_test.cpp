// What the game promises is paid: gains of every kind, and the prizes of what is over.
#include "model/hero.h"
#include "rules/events.h"
#include "server/activity/activities.h"
#include "server/alliance/tech.h"
#include "server/lord/missions.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/land.h"
#include "tables/war.h"
#include "tests/play.h"

using namespace server;
using proxy::userProxy;

namespace {
// Adds to Play a way to see what was paid by mail. Tests end a round or a day inside giftsOf and
// compare the sum of the gifts with what was promised.
class Prizes : public Play {
protected:
    // The gifts of the mails that came meanwhile.
    Value giftsOf(const std::function<void()>& act) {
        // Mails from before would be counted too if they stayed here.
        player.pushes.clear();
        act();
        // Starting from an empty map makes "no gifts" a size of 0 rather than a missing value.
        Value gifts = Value::map({});
        for (auto& [command, body] : player.pushes)
            if (command == Push::mail) gifts = together(gifts, body["gift"]);
        return gifts;
    }
};
}  // namespace

TEST_F(Prizes, EveryKindOfGainArrives) {
    Alliance& alliance = *allianceOf(player.uid);
    // Earning 0 changes nothing and returns the honour he has. All amounts are read before the
    // mail, as the player starts with some already.
    const int64_t honour = earnHonor(player, 0), points = scoreOf(alliance), gold = player.gold;
    // Empties the list so that the last push below is the one of this mail.
    player.pushes.clear();
    server::deliver(player, "mailAJiaSha",
        {{"isReceived", false}, {"gift", {{"gold", 5}, {"allihonor", 700}, {"alliscore", 30}, {"200201", 2}}}});
    const int64_t mail = player.pushes.back().second["id"].num(), hourglasses = player.tools[200201];
    // The gift is credited when it is fetched, and the reply carries the new total of honour, not
    // what was added.
    EXPECT_EQ(server.ask("Get_Gifts_By_Email", {{"id", mail}})["guildHonor"].num(), honour + 700);
    EXPECT_EQ(player.gold, gold + 5);
    EXPECT_EQ(player.tools[200201], hourglasses + 2);
    EXPECT_EQ(scoreOf(alliance), points + 30);

    constexpr int HERO = 70101;
    const HeroRow& hero = config::tempHeroDetail[HERO];
    // Removes the hero under every code that shares his name, since owning any of them would turn
    // the first gain into shards.
    std::erase_if(player.heros, [&](auto& each) { return config::tempHeroDetail[each.first].name == hero.name; });
    const int shard = hero.analysis.code;
    const int64_t shards = player.tools[shard];
    for (int i = 0; i < 2; ++i) player.gain(std::to_string(HERO), 1);
    EXPECT_TRUE(player.heros.contains(HERO));
    // The first gain brings the hero, the second his worth in shards: 10 + 5 * 88 = 450.
    EXPECT_EQ(player.tools[shard], shards + 10 + 5 * (4 + 12 + 24 + 48)) << "he is there already: what he is worth";
    // A misspelt name must be refused loudly, or a prize in a table could vanish unnoticed.
    EXPECT_THROW(player.gain("glod", 1), Refused);
}

TEST_F(Prizes, EventsPayWhatTheirListsPromise) {
    struct Case {
        int event;
        const char* key;
        Value done;
        const char* prize;  // an item that only this result brings
    };
    const Case cases[] = {
        {90028, "100001", 60'000, "200201"},
        {90032, "football", {{"score", 1'000'000}}, "200366"},
        {40001, "power", 1, "200366"},
        {90029, "run", {{"golds", Value::list({100'000})}, {"day", today()}}, nullptr},
    };
    for (auto& each : cases) {
        const Event& event = *Event::find(each.event);
        // The result must be in the record before the round ends, since the prize is worked out
        // from it.
        event.record(player).set(each.key, each.done);
        const Value gifts = giftsOf([&] {
            // No seconds are left after this, so the round is over and endLastRound can pay it.
            event.hasten(0);
            event.endLastRound(player);
        });
        EXPECT_GT(gifts.size(), 0u) << each.event;
        // Where no prize is named, any gift at all will do.
        EXPECT_TRUE(!each.prize || gifts[each.prize].num() > 0) << each.event;
        EXPECT_EQ(giftsOf([&] { event.endLastRound(player); }).size(), 0u) << "once is enough";
    }
}

TEST_F(Prizes, WhoGrowsLikeOthersWinsNoRace) {
    const Event& race = *Event::find(40001);
    // The record holds the force he started with, so he has grown by 50,000. In the test above a
    // start of 1 made nearly all his force count as growth, which won the item 200366.
    race.record(player).set("power", player.powers()["force"].num() - 50'000);
    const Value gifts = giftsOf([&] {
        race.hasten(0);
        race.endLastRound(player);
    });
    EXPECT_EQ(gifts["200366"].num(), 0) << gifts.json();
}

TEST_F(Prizes, TheCupPaysByTheLastLookBeforeItsEnd) {
    // In whole numbers 41 * 34 / 5 is 278, a modest score that the others should overtake by the
    // end.
    constexpr int FREE_AND_TWO_SERIES = 41 * (3 * 10 + 2 * 2) / 5;
    const Event& cup = *Event::find(90032);
    std::map<std::string, int64_t> scores;
    int64_t best = 0;
    size_t place = 0;
    // The days left at each look, and the score that the best of the others must stay below: few
    // points early, more later.
    for (auto [left, most] : {std::pair{6.8, 100}, {4.0, 1000}, {0.02, 1000}}) {
        cup.hasten(int64_t(left * day::SECONDS));
        cup.record(player).set("football", {{"score", FREE_AND_TWO_SERIES}});
        const Value ranks = server.ask("CS_FOOTBALL_RANK")["footballRank"];
        for (size_t i = 0; i < ranks.size(); ++i) {
            const std::string uid = ranks[i]["uid"].text();
            const int64_t score = ranks[i]["score"].num();
            // The exchange gives the score of the look before and stores the new one, so nobody
            // may lose points between two looks. A lord seen for the first time is compared with
            // 0.
            EXPECT_GE(score, std::exchange(scores[uid], score));
            // The place counts from 1 and is overwritten at each look, so the one from 0.02 days
            // before the end remains.
            if (uid == player.uid) place = i + 1;
            else best = std::max(best, score);
        }
        EXPECT_LT(best, most) << left;
        // Changes to the lords' own numbers must not make their scores drop at the next look.
        for (auto& [uid, lord] : realm().lords) lord.killingNum += 50, ++lord.x;  // they fight, and move
    }
    EXPECT_GT(best, FREE_AND_TWO_SERIES);
    ASSERT_LE(place, 10u);
    const Value gifts = giftsOf([&] {
        cup.hasten(0);
        cup.endLastRound(player);
    });
    const Value prizes = server.ask("CS_FOOTBALL_RANK_REWARD")["footballRank"];
    // The prize list is ordered by place and starts at 0, so the tenth place is prizes[9].
    EXPECT_EQ(gifts["200200"].num(), prizes[place - 1]["200200"].num()) << place;
}

TEST_F(Prizes, AFullMailboxKeepsGiftsAndWhatIsLocked) {
    player.pushes.clear();
    server::deliver(player, "mailAJiaSha", {{"isReceived", false}, {"gift", {{"gold", 5}}}});
    const int64_t mail = player.pushes.back().second["id"].num();
    {
        // Within these braces the server's clock stands a minute back. It must be right again
        // before the check of recordTime, which compares with the present.
        const server::Past then(now() - 60'000);
        for (int i = 0; i < 250; ++i) server::deliver(player, "mailGather", Value::map({}));
    }
    // The gift hasn't been fetched, so its mail stays though 250 others came after it. Ids count
    // up by one: the reports are mail + 1 to mail + 250, and the first of them made room.
    EXPECT_TRUE(mailWith(player, mail));
    const Value report = mailWith(player, mail + 250);
    EXPECT_EQ(report["recordTime"].num(), now() - 60'000) << "when it happened";
    EXPECT_FALSE(mailWith(player, mail + 1)) << "the oldest report has gone";
}

TEST_F(Prizes, InTheLongRunTheSlotMachineTakesGold) {
    // Luck evens out over a thousand games; a few would prove nothing. Just gold is compared here,
    // not the items that were won.
    player.gold = 1'000'000;
    for (int i = 0; i < 1000; ++i) server.ask("CS_SLOT_MACHINE", {{"type", 10}});
    EXPECT_LT(player.gold, 1'000'000);
}

TEST_F(Prizes, GamesForGoldBringAboutWhatTheyCost) {
    struct Game {
        const char* message;
        int type;
        int64_t price;
    };
    for (auto& [message, type, price] :
        {Game{"CS_SLOT_MACHINE", 10, 10 * reels::PRICE}, {"CS_FOOTBALL_REWARD", 3, cup::SERIES}}) {
        constexpr int TIMES = 2000;
        // Enough for each game even if none of them pays gold back.
        player.gold = TIMES * price;
        const double before = worth();
        for (int i = 0; i < TIMES; ++i) server.ask(message, {{"type", type}});
        // The change in worth has the price taken off already, so it is added again to get what a
        // game brings. If a game for 100 leaves him 20 poorer, it brought 80, which lies within
        // the allowed 50 to 200.
        const double brought = (worth() - before) / TIMES + double(price);
        EXPECT_GT(brought, price / 2) << message;
        EXPECT_LT(brought, price * 2) << message;
    }
}

TEST_F(Prizes, LooksThatComeAsItemsCanBeWorn) {
    constexpr int SKIN = 200859;
    player.gain(std::to_string(SKIN), 1);
    // The beat turns the item into a look he owns, so it leaves his tools and can be put on.
    Beat::pass(player);
    EXPECT_FALSE(player.tools.contains(SKIN));
    EXPECT_EQ(server.ask("CS_USE_CASTLE_SKIN", {{"id", SKIN}})["skinCode"].num(), SKIN);
    EXPECT_EQ(server::cityOf(player).skinCode, SKIN) << "the world map shows it, too";
}

TEST_F(Prizes, WhoComesEachDayIsRewardedForIt) {
    int64_t gained[3] = {};
    for (int i = 0; i < 3; ++i) {
        // The first two logins come a day after the one before, the third after three days. The
        // streak then begins again at 1, so it pays less than even the first of them.
        setWallTime(wallTime() + (i == 2 ? 3 * DAY : DAY));
        const int before = player.vipPoints;
        login();
        gained[i] = player.vipPoints - before;
    }
    EXPECT_GT(gained[1], gained[0]);
    EXPECT_LT(gained[2], gained[0]) << "a day was missed";
    EXPECT_EQ(userProxy.continuousLogin, 1);
    // The client's count must agree with the server's.
    EXPECT_EQ(userProxy.getVipPoints(), player.vipPoints);
}

TEST_F(Prizes, EachAgeOfTheKingdomBringsItsGiftOnce) {
    constexpr int AGES = 3;
    // A claim that is refused or empty has no addGoodsMap, which reads as false.
    auto claim = [&] { return bool(server.ask("GET_OPENLEVEL_REWARD")["addGoodsMap"]); };
    // The first age ends without a claim, so its two items must come by mail.
    Event::find(137201)->hasten(0);
    EXPECT_EQ(giftsOf([this] { Event::find(137201)->endLastRound(player); })["200202"].num(), 2) << "left unclaimed";
    // Ages 2 and 3 can be claimed, each once. Rounds 4 and 5 go past the last age and must bring
    // nothing, however often the time is moved on.
    for (int round = 2; round <= AGES + 2; ++round) {
        EXPECT_EQ(claim(), round <= AGES) << round;
        EXPECT_FALSE(claim()) << round;
        Event::find(137201)->hasten(0);
    }
    EXPECT_EQ(server.ask("User_Login")["player"]["openNextRefreshTime"].num(), 0) << "nothing comes after the last";
}

TEST_F(Prizes, DailyQuestsCountWhatTheyName) {
    // Reads the count the client would see. Comparing before and after makes the test independent
    // of what the player has done already.
    auto count = [this](int quest) {
        return server.ask("Get_DailyReward_Info")["dailyEvents"]["items"][std::to_string(quest)]["value"].num();
    };
    auto study = [this](int code, bool isNow) {
        server.ask("Building_College_Study", {{"code", code}, {"isNow", isNow}});
    };
    server.ask("Building_College_Study_SpeedUp");  // the college is free
    // Study is listed twice because one that takes its time and one finished at once must both
    // count, and each by exactly one.
    const std::pair<Quest, std::function<void()>> quests[] = {
        {Quest::Help, [this] { player.did(Deed::Help); }},
        {Quest::Tavern,
            [this] {
                server.ask("CS_HERO_RECRUIT", {{"type", 0}, {"index", 1}});
            }},
        {Quest::SignIn, [this] { server.ask("Reward_Continue_Login"); }},
        {Quest::Study, [&] { study(700100, false); }},
        {Quest::Study, [&] { study(700200, true); }},
    };
    for (auto& [quest, act] : quests) {
        const int64_t before = count(int(quest));
        act();
        EXPECT_EQ(count(int(quest)), before + 1) << int(quest);
    }
}

TEST_F(Prizes, ChestsOfTheDayThatWereLeftComeByMail) {
    // Far more than the quests need, yet the points stay below 180, so a quest stops paying once
    // it is full.
    for (auto quest : {Quest::Collect, Quest::SpeedUp, Quest::Energy}) countQuest(player, quest, 1000);
    const int64_t points = server.ask("Get_DailyReward_Info")["dailyEvents"]["points"].num();
    ASSERT_TRUE(points >= 120 && points < 180) << points << ": three chests are reached";
    // The second chest is the only one reached but not opened.
    for (int box : {1, 3}) server.ask("Get_DailyReward", {{"index", box}});
    const Value left = giftsOf([this] {
        // The new day closes the old one at the first look at the record. The second look must not
        // send the chest again, so exactly 10 are expected.
        setWallTime(day::end(wallTime()));
        for (int look = 0; look < 2; ++look) dailyRecord(player);
    });
    EXPECT_EQ(left["200560"].num(), 10);
    EXPECT_FALSE(left["food"]) << "he had opened the others";
}

TEST_F(Prizes, SoDoTheWeeksRewardsForBoughtGold) {
    const int64_t end = day::weekEnd(now());
    // Stands for a week in which he bought 1000 gold and claimed the first reward. It ends at the
    // same moment the clock is set to below.
    player.more.set("recharge", {{"until", end}, {"gold", 1000}, {"claimed", {{"1", 1}}}});
    const Value left = giftsOf([&] {
        setWallTime(end);
        Beat::pass(player);
    });
    EXPECT_EQ(left["200350"].num(), 5);
    EXPECT_FALSE(left["200301"]) << "he had claimed it";
}

TEST_F(Prizes, AMasonsHourglassHelpsBuilders) {
    constexpr int HOURGLASS = 200204, FARM = 21;
    // Builders, stores and the farm itself are made ready, so that the upgrade can't be refused
    // and the hourglass is all that is tested.
    for (auto& [id, worker] : player.workers) worker.workEndTime = 0;
    player.food = player.wood = player.iron = player.silver = 1'000'000'000;
    player.tools[HOURGLASS] = 1;
    server::Building& farm = *player.at(FARM);
    farm.status = server::Building::Idle;
    server.ask("Building_Upgrade", {{"id", farm.id}});
    // farm refers to the server's own building, so the same field shows the earlier end after the
    // item is used.
    const int64_t end = farm.endUpgradeTime;
    server.ask("Use_Goods", {{"code", HOURGLASS}, {"num", 1}, {"id", farm.id}});
    EXPECT_LT(farm.endUpgradeTime, end);
}
