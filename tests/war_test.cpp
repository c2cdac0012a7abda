// Lords against lords, played through the local server.
#include "model/alliancewar.h"
#include "model/buff.h"
#include "model/defense.h"
#include "model/hospital.h"
#include "model/mail.h"
#include "model/watchtower.h"
#include "server/activity/activities.h"
#include "server/world/campaign.h"
#include "server/world/marches.h"
#include "tests/marches.h"
#include "ui/doors/events.h"

#include <set>

using proxy::emailProxy, proxy::userProxy;

// Plays one lord on the local server: a test sets up his troops and goods directly on the server's
// player, sends marches or has raids sent to him, lets time pass and then compares the war mails
// with the server's and the client's state.
class Wars : public Marches {
protected:
    Wars() { emailProxy.load(); }

    // The nearest castle of another lord, as strong as asked for.
    MapObject rival(int least, int most) {
        // The circle widens by ten tiles at a time, so a castle from the first ring that has one
        // is taken. Shielded lords and members of his own alliance are passed over. If none is
        // found the failure is recorded and an empty object returned, and the test runs on.
        for (int reach = 10; reach < 80; reach += 10)
            for (auto& each : server::objectsNear(server.player(), userProxy.x, userProxy.y, reach))
                if (each.type == MapObject::castle && each.uid != UserProxy::uid && each.lv >= least &&
                    each.lv <= most && !each.stateProtect &&
                    server::allianceIdOf(each.uid) != server::allianceIdOf(UserProxy::uid))
                    return each;
        ADD_FAILURE() << "no such castle";
        return {};
    }
    void raid(int type) {  // comes for his city
        // Expects that no other raid is under way, as exactly one must show on the watchtower. It
        // then waits up to 300 seconds in half-second steps until the warning is gone, and one
        // more for the mail to arrive.
        server::sendRaid(server.player(), type);
        client.wait(0.1);
        EXPECT_EQ(proxy::watchtowerProxy.getData().size(), 1u);
        for (int left = 600; left > 0 && proxy::watchtowerProxy.hasAction(); --left) client.wait(0.5);
        client.wait(1);
    }
    // The latest mail comes first. at() throws when the folder is empty, and what is first changes
    // with the next report, so a caller who needs a mail later has to copy it.
    const Mail& newest() { return *emailProxy.getFolder("mailWar")->mails.at(0); }
};

TEST_F(Wars, AScoutTellsWhatAnAttackWillMeet) {
    server.player().heros[70019].level = 60;
    server.player().army[42300001] = 30000;
    // If the marching and the waiting troops were rounded apart, points would get lost: at 1.4
    // points each, four and one would give 5 + 1 = 6 instead of 7. The comparison of force below
    // depends on this.
    server.player().army[42300002] = 5;  // 7 points, none of them a whole one
    // Ends of effects are kept in milliseconds, NOW is in seconds.
    server.player().usingGoods[200409] = (NOW + 3000) * 1000;
    const MapObject castle = rival(5, 11);
    // Asked before the march leaves, to compare the face shown then with the one in the report.
    const Value asked = server.ask("World_Souct", {{"toPosX", castle.x}, {"toPosY", castle.y}});
    send({{"type", March::scout}, {"toPosX", castle.x}, {"toPosY", castle.y}, {"army", "{}"}});
    EXPECT_FALSE(server::isShielded(server.player())) << "war ends his own peace";
    waitFor("back");
    // A copy, as the attack's report will take the first place, and the scouted army is compared
    // with it.
    const Mail scouted = newest();
    ASSERT_EQ(scouted.type, "mailScout");
    EXPECT_EQ(scouted["name"].text(), castle.name);
    EXPECT_EQ(scouted["image"].num(), asked["image"].num()) << "he has one face";
    waitFor("home");

    // Taken after the scout is home and before the attack leaves, so that only the attack can
    // change them.
    const int64_t food = server.player().food, force = server.player().powers()["force"].num();
    send(order(March::attack, castle, R"({"42300001":9000, "42300002":1})"));
    EXPECT_EQ(server.player().powers()["force"].num(), force) << "who is on the march still counts";
    waitFor("back");
    EXPECT_TRUE(track().getTroops(march().id)->isFighting());
    const Mail won = newest();
    ASSERT_EQ(won.type, "mailWar");
    EXPECT_EQ(won["isWin"].num(), 1);
    // For each kind of troops, those who survived, were lost or were wounded must add up to the
    // number that the scout counted.
    for (auto [code, count] : scouted["army"].members())
        EXPECT_EQ(won["enemyDetails"][castle.uid]["army"][code]["survival"].num() +
                      won["enemyDetails"][castle.uid]["army"][code]["lost"].num() +
                      won["enemyDetails"][castle.uid]["army"][code]["wounded"].num(),
            count.num());
    EXPECT_EQ(userProxy.getPower(), server.player().powers()["force"].num());
    EXPECT_TRUE(server::objectAt(server.player(), castle.x, castle.y)->stateFire);
    waitFor("home");
    // Loot is credited when the march is home, not when the battle is won.
    EXPECT_EQ(server.player().food, food + won["income"]["food"].num());
    EXPECT_GT(won["income"]["food"].num(), 0);

    // Against a far stronger lord nobody comes back but the hero.
    send(order(March::attack, rival(12, 25), R"({"42300001":5})"));
    waitFor("home");
    EXPECT_EQ(newest()["state"].num(), 1);
    // The hero must be free again on the server and in the client's copy, or he could not be sent
    // out any more.
    EXPECT_EQ(server.player().heros[70019].status, 0);
    EXPECT_EQ(proxy::heroProxy.getHeroByCode(70019)->status, 0);
}

TEST_F(Wars, ALostCityBurns) {
    raid(March::scout);
    ASSERT_EQ(newest().type, "mailScout");
    // He is the one who was scouted here, not the one who scouted.
    EXPECT_EQ(newest()["isScout"].num(), 0);

    // Read before the first attack, since the sum below covers the mails of the whole folder.
    const int64_t food = server.player().food;
    raid(March::attack);
    ASSERT_EQ(newest().type, "mailWar");
    EXPECT_EQ(newest()["isWin"].num(), 1) << "he is well defended";
    EXPECT_FALSE(proxy::defenseProxy.isOnFire());
    EXPECT_GT(proxy::healProxy.getTotalWoundedNum(), 0);

    // With ten men, no traps and nobody to aid him the same kind of raid now wins.
    server.player().army = {{42300001, 10}};
    server.player().traps.clear();
    server.player().more.set("aid", Value::list({}));
    raid(March::attack);
    EXPECT_EQ(newest()["isWin"].num(), 0);
    EXPECT_TRUE(proxy::defenseProxy.isOnFire());
    int64_t taken = 0;  // the scout's lord may have come, too
    for (auto* each : emailProxy.getFolder("mailWar")->mails) taken += (*each)["income"]["food"].num();
    EXPECT_GT(taken, 0);
    // Holds however many raids came, as the losses of all reports are summed up.
    EXPECT_EQ(server.player().food, food - taken);
    EXPECT_EQ(userProxy.stock(resource::food), server.player().food);
    EXPECT_EQ(proxy::armsProxy.getArmsHave(42300001), server.player().army[42300001]);
}

TEST_F(Wars, WhoMovesAwayIsNoLongerWarned) {
    server::sendRaid(server.player(), March::attack);
    client.wait(0.1);
    ASSERT_TRUE(proxy::watchtowerProxy.hasAction());
    // A free place about 40 tiles to the side. The result is dereferenced at once, so there must
    // be one near.
    const auto [x, y] = *server::nearestPlace(
        userProxy.x + 40, userProxy.y, [&](int atX, int atY) { return server::cityFits(server.player(), atX, atY); });
    server.ask("World_Migrate", {{"toPosX", x}, {"toPosY", y}, {"isPurchaseAndUse", 1}});
    client.wait(0.1);
    // The warning has to go in the client as well as the march on the server.
    EXPECT_FALSE(proxy::watchtowerProxy.hasAction());
    EXPECT_EQ(server::incomingMarches(server.player()).size(), 0u);
}

TEST_F(Wars, TalentsSaveHisGoodsAndHisTraps) {
    constexpr int SEALED_VAULTS = 612000, MEND_THE_TRAPS = 621900, LOGS = 41600001;
    auto& lord = server.player();
    lord.talents = {{SEALED_VAULTS, 1}, {MEND_THE_TRAPS, 1}};
    // One man and no aid, so that the raid is sure to win; otherwise saved goods would prove
    // nothing.
    lord.army = {{42300001, 1}};
    lord.traps = {{LOGS, 100}};
    lord.more.set("aid", Value::list({}));
    const int64_t wood = lord.wood;
    // Has to be used before the raid arrives, while the traps are mended after it.
    server.ask("Use_Active_Skill", {{"skillCode", SEALED_VAULTS}});
    raid(March::attack);
    EXPECT_EQ(newest()["isWin"].num(), 0);
    EXPECT_EQ(lord.wood, wood);
    const int64_t left = lord.traps[LOGS];
    server.ask("Use_Active_Skill", {{"skillCode", MEND_THE_TRAPS}});
    // 30 percent of the destroyed traps come back, rounded down: with 60 left it is 60 + 40 * 30 /
    // 100 = 72.
    EXPECT_EQ(lord.traps[LOGS], left + (100 - left) * 30 / 100);
    // Without a loss the line above would hold for any share.
    EXPECT_LT(left, 100);
}

TEST_F(Wars, ACampIsDrivenOff) {
    MapObject land{.x = userProxy.x + 3, .y = userProxy.y};
    while (!server::cityFits(server.player(), land.x, land.y)) ++land.y;
    send(order(March::settle, land, R"({"42300001":20})"));
    waitFor("camp");
    EXPECT_EQ(newest().type, "mailOccupy");
    // With false the raid goes to his camp instead of his city, which is why the watchtower stays
    // empty below.
    server::sendRaid(server.player(), March::scout, false);
    server::sendRaid(server.player(), March::attack, false);
    // The map is ordered by id, so the last entry is the attack just sent. It is copied, because
    // the next line changes its goal only to ask how long the same way to a city would take.
    server::March raid = server::campaignOf(server.player()).raids.rbegin()->second;
    raid.place = MapObject::castle;
    EXPECT_EQ(raid.arriveTime - raid.goTime, travelTime(server.player(), raid)) << "no faster than to his city";
    client.wait(0.1);
    EXPECT_EQ(proxy::watchtowerProxy.getData().size(), 0u) << "nobody marches on his city";
    // A reference to the live list, so its size grows while the loop waits. With the latest first,
    // the attack is at 0, the scout at 1 and the settling of the camp at 2.
    const auto& mails = emailProxy.getFolder("mailWar")->mails;
    for (int left = 600; left > 0 && mails.size() < 3; --left) client.wait(0.5);
    ASSERT_EQ(mails.size(), 3u);
    EXPECT_EQ((*mails[1])["scoutType"].num(), MapObject::camp);
    EXPECT_EQ(newest()["fightType"].num(), 4);
    EXPECT_EQ(newest()["isWin"].num(), 0);
    // A lost camp sends its troops home.
    EXPECT_EQ(march().state, "back");
}

TEST_F(Wars, NeighboursComeWhenNothingProtectsHim) {
    // Sets the clock to so many seconds after NOW, gives the server a moment to act on it and
    // counts the marches on their way to him.
    auto comeAfter = [&](int64_t seconds) {
        setWallTime((NOW + seconds) * 1000);
        client.wait(0.1);
        return server::incomingMarches(server.player()).size();
    };
    EXPECT_EQ(comeAfter(600), 0u);
    // Four hours in seconds, 14400. The loop looks at 901, 15301, 29701, 44101 and 58501 seconds,
    // five times in all, and leaves next at 72901.
    constexpr int64_t PAUSE = 4 * HOUR / SECOND;
    int64_t next = 901;
    std::set<std::string> lords;
    for (; next < 5 * PAUSE; next += PAUSE) {
        EXPECT_GE(comeAfter(next), 1u);
        // Gathers the owners over all rounds; a set counts a lord who comes twice only once.
        for (auto& [id, raid] : server::campaignOf(server.player()).raids) lords.insert(raid.uid);
    }
    EXPECT_GE(lords.size(), 3u) << "not always the same";
    // The shield lasts one second longer than the moment looked at, and that is enough.
    server.player().usingGoods[200413] = (NOW + next + 1) * 1000;
    EXPECT_EQ(comeAfter(next), 0u) << "under a shield";
}

TEST_F(Wars, WhoComesBackHearsWhatHappenedWhileHeWasAway) {
    constexpr int SHIELD = 200410;
    auto& lord = server.player();
    lord.army = {{42300001, 10}};
    lord.traps.clear();
    server::campaignOf(lord).nextRaid = INT64_MAX;  // nobody else
    // Sends an attack at the given time and jumps five hours ahead in one step, past its arrival,
    // as if the game had been closed. The client's clock is set by hand, in seconds, because the
    // wall clock is in milliseconds. Returns when the attack arrived.
    auto attackAndLeave = [&](int64_t time) {
        setWallTime(time);
        lord.more.set("aid", Value::list({}));
        server::sendRaid(lord, March::attack);
        const int64_t arrives = server::campaignOf(lord).raids.rbegin()->second.arriveTime;
        setWallTime(time + 5 * HOUR);
        proxy::systemProxy.setServerTime(wallTime() / 1000);
        client.wait(0.1);
        return arrives;
    };
    // The shield ends after one hour. When he looks, after five, it is long gone, so the raid must
    // be judged by the hour of its arrival.
    lord.usingGoods[SHIELD] = NOW * 1000 + HOUR;
    attackAndLeave(NOW * 1000);
    EXPECT_EQ(newest().type, "mailWarTip") << "his shield held until then";
    const int64_t fought = attackAndLeave(wallTime());
    // The report bears the time of the battle, not the time when he came back.
    EXPECT_EQ(newest()["recordTime"].num(), fought);
    EXPECT_EQ(newest()["isWin"].num(), 0);
    EXPECT_FALSE(proxy::defenseProxy.isOnFire()) << "it has burnt out";
}

TEST_F(Wars, TheBlackKnightComesToTheGate) {
    server.ask("CS_START_BLACK_KNIGHT_ACTIVE");
    client.wait(0.5);
    ASSERT_EQ(proxy::watchtowerProxy.getData().size(), 1u);
    const int64_t knight = proxy::watchtowerProxy.getData()[0]->actionId;
    proxy::unionWarProxy.setData(server.ask("GET_ALL_UNION_WARINFO")["actionList"]);
    EXPECT_EQ(proxy::unionWarProxy.getBlackData().size(), 1u) << "his alliance sees it, too";
    EXPECT_EQ(emailProxy.getFolder("mailActivity")->mails.at(0)->subtype, "blackKnightActionStart");
    // Stops shortly before the knight arrives, while his troops are still drawn on the march.
    client.wait(59);
    ASSERT_TRUE(track().getTroops(knight));
    // Held weakly, to see three seconds later that the same troops are still there and have gone
    // over to fighting rather than being removed.
    const Weak<MarchTroops> troops = *track().getTroops(knight);
    client.wait(3);
    ASSERT_TRUE(troops);
    EXPECT_TRUE(troops->isFighting());
    const Mail& siege = *emailProxy.getFolder("mailSiege")->mails.at(0);
    EXPECT_TRUE(siege["isWin"].flag());
    EXPECT_GT(siege["beKilled"].num(), 0);
    const Value scores = server.ask("CS_GET_BLACK_KNIGHT_SCORE");
    EXPECT_EQ(scores["score"].num(), siege["score"].num());
    // The alliance's score includes his own and must be more than that.
    EXPECT_GT(scores["unionScore"].num(), scores["score"].num());
    EXPECT_FALSE(server::deedsOf(server.player()).contains(server::deedKey(Deed::Kill))) << "no contest counts them";

    cls::BlackKnightLayer.show(NOW + 5000);
    client.wait(0.5);
    EXPECT_TRUE(client.sees(text(105815) + ": " + number_format(siege["score"].num())));
    EXPECT_TRUE(client.sees(text(109038) + "1: " + text(4300139)));
    client.tap("btn_lords");
    client.tap("btn_pastLords");
    client.wait(0.5);
    EXPECT_TRUE(client.sees("2023.11.13"));
}

TEST_F(Wars, ASiegeEndsForWhoMovesAwayAndPaysWhoJoinsAnAllianceLater) {
    server::Player& player = server.player();
    // Hides the fixture's newest(): it reads the subtype of the first mail on the server itself.
    auto newest = [&] { return player.more["mails"][0]["subtype"].text(); };
    // The reference is taken while he is still a member, as the alliance is looked up through him.
    server::Alliance& alliance = *server::allianceOf(player.uid);
    // Extracting keeps his entry whole, so that the same one can be put back later.
    auto member = alliance.members.extract(player.uid);
    const int64_t now = wallTime();
    // A siege that began an hour ago and whose next wave is due now, with a score that has earned
    // a reward.
    player.more.set("siege", {{"begin", now - HOUR}, {"next", now}, {"wave", 4}, {"score", 1000}});
    client.wait(0.5);
    EXPECT_EQ(proxy::watchtowerProxy.getData().size(), 1u) << "the last wave";
    // His city is moved behind the knight's back, so the last wave finds nobody and the siege
    // still has to end.
    player.x += 30;
    client.wait(62);
    EXPECT_EQ(newest(), "blackKnightActionEnd");
    // The reward waited for an alliance and is mailed as soon as he is in one again.
    alliance.members.insert(std::move(member));
    client.wait(0.5);
    EXPECT_EQ(newest(), "blackKnightScoreReward");
}

// The others' scores change with the day, those of a siege that has begun don't.
TEST_F(Wars, ASiegeIsRankedByOneDay) {
    constexpr int64_t begin = NOW * 1000;
    // Gives the siege one score after another and collects the rank for each. The next wave is 48
    // hours off, so none interferes, and begin stays the same each time.
    auto ranks = [&] {
        std::vector<int64_t> all;
        for (int score : {5000, 10'000, 20'000}) {  // below, more lords come
            server.player().more.set("siege", {{"begin", begin}, {"next", begin + 48 * HOUR}, {"score", score}});
            all.push_back(server.ask("CS_GET_BLACK_KNIGHT_SCORE")["rank"].num());
        }
        return all;
    };
    const auto first = ranks();
    // Almost a day later, possibly on another date, the ranks must still be those of the day of
    // begin.
    setWallTime(wallTime() + 23 * HOUR);
    EXPECT_EQ(ranks(), first);

    setWallTime(wallTime() + 2 * HOUR);  // it is over, and past rankings know him
    client.wait(0.1);
    std::string names;
    for (Value day : server.ask("CS_GET_BLACK_KNIGHT_SCORE_RANKLIST_HISTORY")["rankLists"])
        for (Value rank : day["rankList"]) names += rank["name"].text() + ",";
    // The comma behind each name keeps a shorter name from matching the start of a longer one.
    EXPECT_NE(names.find(server.player().name + ","), names.npos) << names;
}
