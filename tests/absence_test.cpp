// What happens while the game is closed: everything at its own time, as in an open one.
#include "engine/timer.h"
#include "server/activity/activities.h"
#include "server/chance.h"
#include "server/message.h"
#include "server/world/campaign.h"
#include "server/world/marches.h"
#include "tests/localserver.h"
#include "tests/now.h"

using namespace server;

constexpr int CONTEST = 50000, BOSSES = 90028;

// Time is only a number here: the tests set the clock forward and then ask the server, which has
// to catch up on all that fell due. begin() makes the server and has to come first; it isn't part
// of the set-up because one test starts afresh several times.
class Absence : public testing::Test {
protected:
    void begin() {
        // Clock and chance are fixed before the server is made, so that each beginning is the
        // same.
        setWallTime(NOW * 1000);
        seedChance(1);
        server = std::make_unique<LocalServer>();
        server->ask("User_Login");
        server->poll();
    }
    server::Player& player() { return server->player(); }
    const server::March& send(int type, int64_t x, int64_t y, int hero, const char* army) {
        const Value order{{"type", type}, {"toPosX", x}, {"toPosY", y}, {"heroCode", hero}, {"army", army}};
        (*Command::find(Push::setOut))(player(), order);
        // The last entry of the map is taken as the march just sent. The reference points into
        // that map, so it serves only while the march is there.
        return campaignOf(player()).marches.rbegin()->second;
    }
    void gather(int level, int hero) {
        const Value found = server->ask("CS_WORLD_GET_RESOURCE_POINT",
            {{"x", player().x}, {"y", player().y}, {"type", MapObject::resource}, {"lv", level}})["typeList"][0];
        send(server::Type::gather, found["x"].num(), found["y"].num(), hero, R"({"42300001":400,"42500002":300})");
    }
    // The time is divided among the looks: ten hours in 600 looks is one login a minute.
    void stayAway(int64_t time, int looks = 1) {
        for (int i = 0; i < looks; ++i) {
            setWallTime(wallTime() + time / looks);
            server->ask("User_Login");
        }
    }
    // Only the times are kept, in the order of the mails, so comparing two lists tells whether the
    // same things came at the same moments.
    Value mailsOf(std::string_view type) {
        std::vector<Value> times;
        for (Value mail : player().more["mails"])
            if (mail["type"].view() == type) times.push_back(mail["recordTime"]);
        return Value::list(times);
    }
    int64_t score(int stage) { return Event::find(CONTEST)->record(player())["scores"][std::to_string(stage)].num(); }

    std::unique_ptr<LocalServer> server;
};

// Each night starts from the same state and differs only in the number of logins. The outcome
// becomes one string, so any difference in goods, army, mails or points fails the comparison.
TEST_F(Absence, BringsTheSameHoweverOftenHeLooks) {
    auto night = [this](int looks) {
        begin();
        gather(2, 70019);
        gather(1, 70025);
        stayAway(10 * HOUR, looks);
        const server::Player& lord = player();
        // All have to be home by then, or the nights would be compared halfway through a march.
        EXPECT_EQ(armyAbroad(lord).size(), 0u);
        return Value{{"wood", lord.wood}, {"iron", lord.iron}, {"army", toValue(lord.army)},
            {"hurt", toValue(lord.wounded)}, {"research", toValue(lord.research)}, {"exp", lord.exp},
            {"came", mailsOf("mailGather")}, {"fought", mailsOf("mailWar")}, {"scores", score(2)}}
            .json();
    };
    const std::string once = night(1);
    for (int looks : {3, 600}) EXPECT_EQ(night(looks), once) << looks;
}

TEST_F(Absence, CountsForTheDayOnWhichItHappened) {
    begin();
    Event::find(CONTEST)->hasten(3 * DAY / SECOND + 2 * HOUR / SECOND);  // its second day ends in two hours
    server::Building& barracks = *player().at(6);
    barracks.status = server::Building::Working;
    // The training ends after one hour, while the second day still has another to go.
    barracks.job = {now(), now() + HOUR, 42300001, 100};
    gather(1, 70025);
    stayAway(10 * HOUR);
    EXPECT_GT(score(2), 0);
    EXPECT_GT(mailsOf("mailAJiaSha").size(), 0) << "its prize";
    // Both days are added up, so that points given too late would show on whichever day they fell.
    const int64_t then = score(2) + score(3);
    server->ask("Building_Training_Complete", {{"id", barracks.id}});
    EXPECT_EQ(barracks.status, server::Building::Idle);
    EXPECT_EQ(score(2) + score(3), then) << "called out today, trained yesterday";
}

// The bosses leave while the player is away, but after his troops have arrived. A server that
// looked only at the moment of the login would find nobody to strike.
TEST_F(Absence, AStrikeHitsWhoWasThereWhenItCame) {
    begin();
    const Event& bosses = *Event::find(BOSSES);
    if (!bosses.isRunning()) bosses.hasten(0);
    const Value place = server->ask("CS_GET_SMALLWORLD_POSITION")["bossPosition"];
    // The time is read at once, since the march will be gone after the absence.
    const int64_t arrives =
        send(server::Type::attack, place[0].num(), place[1].num(), 70019, R"({"42300001":500})").arriveTime;
    // The event turns one minute after the arrival, well within the ten hours.
    bosses.hasten((arrives - now()) / SECOND + 60);
    stayAway(10 * HOUR);
    Value strike;
    for (Value mail : player().more["mails"])
        if (mail["subtype"].view() == "fightWorldBoss") strike = mail;
    // The report bears the time of the arrival, not of the login that brought it about.
    EXPECT_EQ(strike["recordTime"].num(), arrives);
    EXPECT_GT(strike["addScore"].num(), 0);
}
