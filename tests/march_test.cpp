/*
 * Plays marches from the order to the return and compares three views of them: the server's player
 * and mails, the client's proxies, and the troops drawn on the map. The first two tests need only
 * the geometry. The others use the Marches fixture, where send() gives an order, waitFor() lets
 * time pass until the march has the given state, and march() and rows() show what the client
 * knows. Time is driven by the tests, so positions and amounts can be worked out from the clock.
 * Some tests reach past the client to the server, or push data to the client directly, to set up a
 * state that play would hardly give.
 */
#include "army/marchplan.h"
#include "link/settings.h"
#include "model/hospital.h"
#include "model/lordskill.h"
#include "rules/gathering.h"
#include "server/field/field.h"
#include "server/world/campaign.h"
#include "server/world/marches.h"
#include "tables/lord.h"
#include "tables/war.h"
#include "tests/fakeserver.h"
#include "tests/marches.h"
#include "ui/doors/lord.h"
#include "ui/doors/world.h"
#include "ui/effects/horn.h"
#include "ui/format.h"

using proxy::marchProxy, proxy::userProxy;

// A march of ten tiles with times in seconds. The id is always 1, so a test that puts several of
// these on the map has to change the id or remove one before it adds the next.
static March marchOf(const char* state, int type, int64_t begin, int64_t end) {
    return {.id = 1,
        .fromPosX = 400,
        .fromPosY = 400,
        .toPosX = 410,
        .toPosY = 400,
        .type = type,
        .army = R"({"42300001":500})",
        .state = state,
        .startTime = begin,
        .endTime = end};
}

TEST(MarchWay, GoesByTheClock) {
    const Vec2 home{0, 0}, target{1000, 0};
    March knight = marchOf("go", March::blackKnight, 0, 100);
    // The points 1, 4 and 11 make legs of 3 and 7, so on a way of 1000 the corner lies at 300.
    // Their times are counted back from the end: the second leg takes 80 to 100, the first 20 to
    // 80. At 50 he is halfway along the first, at 150, and at 90 halfway along the second, at 650.
    knight.blackData = R"({"pCount":3,"px_1":1,"px_2":4,"px_3":11,"py_1":2,"py_2":2,"py_3":2,"t1":60,"t2":20})";
    // The last one starts and ends at the same moment. Its share of the way can't be had by a
    // division, and it must count as arrived.
    const March gather = marchOf("go", March::gather, 0, 100), attack = marchOf("go", March::attack, 0, 100),
                back = marchOf("back", March::attack, 0, 100), instant = marchOf("go", March::gather, 50, 50);
    struct {
        const char* what;
        const March& march;
        double time;
        float x;
    } cases[] = {{"before the start", gather, -5, 0}, {"halfway", gather, 50, 500}, {"there", gather, 120, 1000},
        {"attackers halt before the enemy", attack, 100, 940}, {"the way back begins there", back, 0, 1000},
        {"and ends at home", back, 100, 0}, {"no time at all", instant, 50, 1000},
        {"a knight's first leg", knight, 50, 150}, {"his second", knight, 90, 650}};
    for (auto& each : cases) EXPECT_NEAR(MarchWay(each.march, home, target).at(each.time).x, each.x, 0.1) << each.what;

    MarchWay faster(gather, home, target);
    // Half of the way lies behind them at the moment 50. The place at that moment must be exactly
    // there, or the troops would jump when they are sped up.
    faster.goOnFrom(0.5, 50);
    EXPECT_FLOAT_EQ(faster.at(50).x, 500);
}

TEST(Soldier, FacesWhereHeGoes) {
    // There are eight directions of 45 degrees, counted from -90 as 0, and each reaches 22.5
    // degrees to either side. So 22.4 is still 2 while 22.6 is 3. A full turn more changes
    // nothing: 450 is the same as 90. The factor 57.29578 turns degrees into radians.
    for (auto [degrees, direction] : std::initializer_list<std::pair<float, int>>{
             {-90, 0}, {22.4f, 2}, {22.6f, 3}, {-22.4f, 2}, {90, 4}, {180, 6}, {225, 7}, {450, 4}})
        EXPECT_EQ(directionOf({std::cos(degrees / 57.29578f), std::sin(degrees / 57.29578f)}), direction) << degrees;
}

TEST_F(Marches, AreCalledHomeByTheLordsTalent) {
    constexpr int CALL_HOME = 620700;
    const int64_t soldiers = proxy::armsProxy.getArmsHave(42300001);
    // The talent is given to the server's player and to the client separately, since nothing here
    // tells the client of the change.
    server.player().talents[CALL_HOME] = 1;
    proxy::lordSkillProxy.setData({{"620700", 1}});
    send(order(March::attack, nearest(MapObject::monster, 1)));
    ASSERT_EQ(rows().size(), 1u);
    cls::PopupActiveSkill.show();
    client.wait(0.5);
    robot::tap(*robot::findLabelled(text(config::tempLordScience[CALL_HOME].name)));
    client.wait(0.5);
    client.tap("btn_ok");
    EXPECT_TRUE(marchProxy.getMyActions().empty());
    EXPECT_EQ(rows().size(), 0u);
    EXPECT_EQ(proxy::armsProxy.getArmsHave(42300001), soldiers);
    const Hero* hero = proxy::heroProxy.getHeroByName(70019);
    EXPECT_EQ(hero->status, Hero::idle);
    // Sends only the hero away, with no march in the client's list. allHome() must free him all
    // the same and not rely on that list.
    proxy::heroProxy.march(hero->code);
    marchProxy.allHome();
    EXPECT_EQ(hero->status, Hero::idle) << "also while he looks at a map that doesn't show the march";
}

TEST_F(Marches, BeatAMonsterAndComeHome) {
    const MapObject monster = nearest(MapObject::monster, 1);
    const int64_t soldiers = proxy::armsProxy.getArmsHave(42300001), wounded = proxy::healProxy.getTotalWoundedNum();
    const int energy = userProxy.getEnergy();
    send(order(March::attack, monster));
    // The usual order takes 500 of these soldiers. Its army is 700 strong in all, as the report
    // shows further down.
    EXPECT_EQ(proxy::armsProxy.getArmsHave(42300001), soldiers - 500);
    EXPECT_EQ(proxy::heroProxy.getHeroByCode(70019)->status, 2);
    EXPECT_EQ(userProxy.getEnergy(), energy - 5);
    EXPECT_EQ(rows(), std::vector{placeText(monster.x, monster.y)});
    EXPECT_EQ(server.ask("CS_GET_ARMY_REFRESH")["nowAction"].num(), 1);

    // They are where the clock says, also after the map was covered.
    auto* troops = track().getTroops(march().id);
    ASSERT_TRUE(troops);
    // Where the troops were drawn before the map was covered.
    const Vec2 start = troops->position();
    client.show<SceneBase>();
    client.wait(3);
    director().pop();
    client.wait(0.1);
    // The way is taken from the track, which goes by the clock, and compared with how far the
    // drawn troops have come. The check on its length makes sure that they have moved at all in
    // the three seconds.
    const Vec2 now = track().getTroops(march().id)->position(), way = *track().place(march().id) - start;
    EXPECT_GT(way.length(), 50);
    EXPECT_LT((now - start - way).length(), 5);

    waitFor("back");
    // For the server the march is on its way back, but on the map the fight is still shown. So
    // long the march has no place on the track, and the monster is removed only when the fight has
    // been seen.
    EXPECT_TRUE(track().getTroops(march().id)->isFighting());
    EXPECT_FALSE(track().place(march().id));
    EXPECT_GT(proxy::healProxy.getTotalWoundedNum(), wounded);
    const Value report = server.ask("Mail_Open")["mailFightMonsterFirstItem"];
    EXPECT_EQ(report["monsterCode"].num(), monster.code);
    EXPECT_EQ(report["totalArmyNum"].num(), 700);
    client.wait(8);
    EXPECT_FALSE(proxy::worldProxy.getObject(monster.x, monster.y)) << "he has fallen";
    EXPECT_TRUE(track().place(march().id));

    waitFor("home");
    EXPECT_TRUE(rows().empty());
    // The army of 500 is back, except for the wounded, who are in the hospital and not among the
    // soldiers at home.
    EXPECT_GT(proxy::armsProxy.getArmsHave(42300001), soldiers - 100);
    EXPECT_LT(proxy::armsProxy.getArmsHave(42300001), soldiers) << "some are wounded";
    EXPECT_EQ(proxy::heroProxy.getHeroByCode(70019)->status, 0);
}

// Whatever comes to stand on the land that the player sees, or leaves it.
TEST_F(Marches, AreNotNeededForTheMapToKnowWhatIsThere) {
    const MapObject tracked = nearest(MapObject::monster, 18);
    client.wait(0.1);
    auto* seen = proxy::worldProxy.getObject(tracked.x, tracked.y);
    ASSERT_TRUE(seen) << "found for him just now";
    EXPECT_EQ(seen->lv, 18);
    // Only the server is changed. The client has to learn from it that this monster is gone,
    // without losing what stands on the other tiles.
    server::campaignOf(server.player()).tracked.clear();
    client.wait(1.5);
    EXPECT_FALSE(proxy::worldProxy.getObject(tracked.x, tracked.y));
    EXPECT_TRUE(proxy::worldProxy.getObject(userProxy.x, userProxy.y)) << "all else is where it was";
}

TEST_F(Marches, WhoFindsNoBedDies) {
    // A million wounded leave no bed free. The reference stays bound to the server's own map, so
    // the check below sees what the fight has made of it.
    auto& wounded = server.player().wounded = {{42300001, 1'000'000}};
    send(order(March::attack, nearest(MapObject::monster, 1)));
    waitFor("back");
    EXPECT_EQ(wounded, (server::Counts{{42300001, 1'000'000}}));
    const Value report = server.ask("Mail_Open")["mailFightMonsterFirstItem"];
    // Nobody is reported as injured although fewer come back than went: those without a bed are
    // dead.
    EXPECT_EQ(report["injuredNum"].num(), 0);
    EXPECT_LT(report["leftArmyNum"].num(), report["totalArmyNum"].num());
}

TEST_F(Marches, AreSpedUpByWhatIsBoughtForThem) {
    send(order(March::attack, nearest(MapObject::monster, 1)));
    // Declared after the march has set out, so that it answers the requests from here on and keeps
    // them to be looked at.
    FakeServer other;
    cls::SceneSpeedUp.show(march().id);
    client.wait(0.5);
    client.tap("btn_buy");
    client.tap("btn_ok");
    const Value buys = other.last("World_SpeedUp")["isPurchaseAndUse"];
    // Compared as written JSON, because the point is the form: it must be the number 1, not true.
    EXPECT_EQ(buys.json(), "1") << "some servers read no other yes";
}

TEST_F(Marches, KeepWhatThePlayerWasTold) {
    constexpr int SIZE_BONUS = 602400, SPEED_BONUS = 621600, BATON = 200450, LEADER = 70002;
    auto& lord = server.player();
    lord.talents = {{SIZE_BONUS, 4}, {SPEED_BONUS, 5}};
    lord.usingGoods[BATON] = (NOW + 3600) * 1000;
    lord.heros = {{LEADER, {.level = 60}}};
    lord.army = {{42300001, 90000}};
    // The talents, the item in use, the hero and the army were set on the server only. This login
    // brings them to the client, whose plan is worked out from them.
    userProxy.setData(server.ask("User_Login"));
    const MapObject monster = nearest(MapObject::monster, 1), city = nearest(MapObject::castle);
    // The plan is what the player sees before he sends. The server then reckons by itself, and
    // must accept an army of just the capacity shown and need the same time, give or take a
    // second.
    MarchPlan plan({.type = March::attack, .code = monster.code, .toPosX = monster.x, .toPosY = monster.y}, 0);
    plan.start();
    EXPECT_EQ(plan.total(), plan.capacity());
    send(order(March::attack, monster, plan.packedArmy().c_str(), LEADER));
    ASSERT_EQ(rows().size(), 1u) << "a full march sets out";
    EXPECT_NEAR(double(march().endTime - march().startTime), plan.seconds(), 1);

    cls::PopupScout.show(city);
    client.wait(0.5);
    const std::string time = client.find("txt_time").shownText();
    send(order(March::scout, city, "{}", 0));
    // The client takes the cost off its own stock. It has to agree with what the server has left
    // him.
    EXPECT_EQ(userProxy.stock(resource::food), lord.food) << "what he takes along has been paid";
    const March& scout = *proxy::marchProxy.getMyActions().at(1);
    EXPECT_EQ(clockText(scout.endTime - scout.startTime), time);
}

TEST_F(Marches, GatherUntilTheyAreCalled) {
    const MapObject field = nearest(10001);
    const int64_t food = server.player().food;
    send(order(March::gather, field));
    waitFor("work");
    EXPECT_EQ(rows(), std::vector{text(108735)});
    EXPECT_EQ(server::objectAt(server.player(), field.x, field.y)->uid, UserProxy::uid);
    client.wait(10);
    client.tap("btn_util");
    client.tap("btn_ok");
    client.wait(0.1);
    EXPECT_EQ(march().state, "back");
    waitFor("home");
    const int64_t brought = server.player().food - food;
    const auto& lord = server.player();
    // The hourly yield divided by 360 is the yield of ten seconds, which is how long they worked.
    // The tolerance allows for the moments around the taps.
    EXPECT_NEAR(double(brought), gathering::hourly(field.code, lord.castleLevel(), lord.buffs()) / 360, 30);
    EXPECT_EQ(server.ask("Mail_Open")["mailGatherFirstItem"]["resource"]["food"].num(), brought);
    // What was brought home is missing from the field, so nothing appears from nowhere or gets
    // lost.
    EXPECT_EQ(server::objectAt(server.player(), field.x, field.y)->amount, field.amount - brought);
}

TEST_F(Marches, StayInSightWhileNewsRun) {
    send(order(March::gather, nearest(10001)));
    PopupHorn::push({{"type", PopupHorn::NOTICE}, {"content", "Alaric has won a crown"}});
    client.wait(0.5);
    // The strip with the news and the list of marches share the upper part of the screen and must
    // not overlap.
    EXPECT_FALSE(client.find("horn").windowBox().touches(client.find("img_tipBg").windowBox()));
}

TEST_F(Marches, GatherAllThatThereIs) {
    // Speeds that don't divide the room evenly: 30,000 at 7 take 4285.714..., and a moment rounded
    // down would leave a little behind. At end() the whole room must be filled, exactly and not
    // nearly.
    for (double speed : {7.0, 14.4927, 1 / 3.0}) {
        const server::March::Gathering work{.room = 30'000, .since = NOW * 1000, .speed = speed};
        EXPECT_EQ(work.by(work.end()), work.room) << speed;
    }
}

TEST_F(Marches, GoDeeperIntoRuinsEachTime) {
    // Nine levels are asked for, but the army gets only two further each time. The second march
    // goes on from what the first has reached, hence 4.
    for (int deepest : {2, 4}) {
        send(order(March::explore, nearest(MapObject::ruins)).with("exploreNum", 9));
        waitFor("home");
        EXPECT_EQ(userProxy.passExploreMax, deepest);
        const Value report = server.ask("Mail_Open")["mailExploreFirstItem"];
        EXPECT_TRUE(report["isFirstWin"].flag() && report["exp"].num() > 0) << report.json();
        // Asked from the server again, since the client's own number could have come from the
        // report alone.
        EXPECT_EQ(server.ask("User_Login")["player"]["passExploreMax"].num(), deepest);
    }
}

TEST_F(Marches, KeepWhatTheyHaveFoundWhenCalledFromRuins) {
    constexpr int CALL_HOME = 620700;
    server.player().talents[CALL_HOME] = 1;
    // Two ways to call them: by the id of the march, or by the talent, which names no march.
    const std::function<void()> ways[] = {[&] {
                                              server.ask("World_Go_Home", {{"actionId", march().id}});
                                          },
        [&] {
            server.ask("Use_Active_Skill", {{"skillCode", CALL_HOME}});
        }};
    for (int64_t reports = 0; auto& call : ways) {
        send(order(March::explore, nearest(MapObject::ruins)).with("exploreNum", 2));
        waitFor("explore");
        // The time of the first level and two seconds more. One of the two levels is done and the
        // second has begun when they are called.
        client.wait(double(config::tempExplore[1].time) + 2);
        call();
        const Value mails = server.ask("Mail_Open");
        // Each call must write exactly one report. The count runs on over both ways, because the
        // mailbox stays the same.
        EXPECT_EQ(mails["mailExploreUnreadNum"].num(), ++reports);
        EXPECT_EQ(mails["mailExploreFirstItem"]["exploreId"].num(), 1);
        EXPECT_EQ(server.ask("User_Login")["player"]["passExploreMax"].num(), 1);
        // One of the ways may have brought them home at once, and then there is no march to wait
        // for.
        if (server::countMarches(server.player())) waitFor("home");
    }
}

TEST_F(Marches, ComeHomeToWhereTheCastleIsNow) {
    // The server's sums of the whole army and of what it eats. They are taken before the march and
    // again while it is away, and must be equal.
    auto whole = [&] { return server.ask("GET_ARMY_AND_CONSUME_INFORMATION"); };
    const Value before = whole();
    send(order(March::gather, nearest(10001)));
    const int start = march().fromPosX;
    server::moveCity(server.player(), start + 20, server.player().y);
    client.wait(0.1);
    EXPECT_EQ(march().fromPosX, start) << "they keep to their road";
    waitFor("work");
    for (auto* figure : {"totalArmyNum", "totalConsumeRate"})
        EXPECT_EQ(whole()[figure].num(), before[figure].num()) << "they still belong to him, and eat";
    // The castle is moved a second time, now while they work. The way back is laid only when they
    // are called, and must lead to this last place.
    const int x = server.player().x + 30, y = server.player().y;
    server::moveCity(server.player(), x, y);
    server.ask("World_Go_Home", {{"actionId", march().id}});
    client.wait(0.1);
    EXPECT_EQ(std::pair(march().fromPosX, march().fromPosY), std::pair(x, y));
}

TEST_F(Marches, AreRefusedAsByARealServer) {
    const MapObject monster = nearest(MapObject::monster), field = nearest(10001), ruins = nearest(MapObject::ruins),
                    city = nearest(MapObject::castle);
    // Runs the order directly on the server and returns the code of the refusal, or 0 if it was
    // accepted. The player is copied before and put back after, since an accepted order would
    // otherwise take his soldiers and one of his marches from the cases that follow.
    auto refusal = [&](const Value& order) {
        server::Player before = server.player();
        int code = 0;
        try {
            (*server::Command::find(12001))(server.player(), order);
        } catch (const server::Refused& refused) {
            code = int(refused.code);
        }
        server.player() = before;
        return code;
    };
    // He has to own more than the 40,000 ordered below, or that order would be refused for lack of
    // soldiers and not for its size.
    server.player().army[42300001] = 50000;
    const MapObject nothing{.x = field.x + 1, .y = field.y};
    struct {
        const char* what;
        Value order;
        int code;
    } cases[] = {{"a good one", order(March::explore, ruins), 0},
        {"scouts ride alone", order(March::scout, city, "{}", 0), 0},
        {"more than he has", order(March::gather, field, R"({"42300003":5000})"), -7506},
        {"nobody", order(March::gather, field, "{}"), 105112}, {"no JSON", order(March::gather, field, "["), 105112},
        {"too many", order(March::gather, field, R"({"42300001":40000})"), 122228},
        {"the city's defender", order(March::gather, field, R"({"42300001":5})", 70007), -2711},
        {"nothing is there", order(March::gather, nothing), -7117},
        {"a monster has no food", order(March::gather, monster), -7104}};
    for (auto& each : cases) EXPECT_EQ(refusal(each.order), each.code) << each.what;
    // An attack costs 5 energy, so 4 is just too little.
    server.player().energy = 4;
    EXPECT_EQ(refusal(order(March::attack, monster)), 4000148);
    for (auto& each : server::objectsNear(server.player(), city.x, city.y, 30))
        if (each.type == MapObject::castle && each.stateProtect && each.uid != UserProxy::uid) {
            EXPECT_EQ(refusal(order(March::attack, each)), -7115) << "under a peace shield";
        }
    // Fills all the marches he may have. Scouts take neither soldiers nor a hero, so nothing else
    // runs out first and only the number can be the reason for the refusal.
    for (int i = 0; i < server::mostMarches(server.player()); ++i) send(order(March::scout, city, "{}", 0));
    EXPECT_EQ(refusal(order(March::scout, city, "{}", 0)), -7116);
}

TEST_F(Marches, TurnBackOrHurryForAnItem) {
    const MapObject field = nearest(10001);
    send(order(March::gather, field));
    client.wait(4);
    // A copy of the place, since the march goes on while the item is used.
    const Vec2 before = *track().place(march().id);
    const int64_t end = march().endTime;
    server.player().tools = {{200221, 1}, {200004, 1}};
    // Tells the client of the two items, one to hurry and one to turn back. They were put into the
    // server's player by hand.
    dispatchPush(20013, {{"tools", server.player().toolList()}});
    client.tap("btn_util");
    client.tap("btn_use");
    EXPECT_LT(march().endTime, end);
    // The end has moved closer, but the troops must not leap to where they would be had they
    // always been this fast.
    EXPECT_LT((*track().place(march().id) - before).length(), 30) << "they go on from where they are";

    client.wait(0.5);
    robot::tap(*track().getTroops(march().id));
    client.wait(0.5);
    client.tap("recall");
    client.wait(0.5);
    client.tap("btn_use");
    client.wait(0.5);
    EXPECT_EQ(march().state, "back");
    // Each item was used up by the one action it was meant for.
    EXPECT_TRUE(server.player().tools.empty());
}

TEST_F(Marches, AreNoLongerOfferedAMessengerOnceTheyArrive) {
    const auto* world = director().running();
    send(order(March::gather, nearest(10001)));
    cls::SceneRecall.push(march().id);
    client.wait(1.5);
    EXPECT_NE(director().running(), world);
    // Waits until three seconds after the arrival. The scene must close by itself then, as there
    // is nothing left to turn back.
    client.wait(double(march().endTime - proxy::now()) + 3);
    EXPECT_NE(march().state, "go");
    EXPECT_EQ(director().running(), world);
}

TEST_F(Marches, OutOfSightCostNothing) {
    const Tile home{userProxy.x, userProxy.y};
    March march = marchOf("go", March::gather, NOW - 10, NOW + 1000);
    const size_t nodes = track().children().size();
    // The id is the loop's own counter, so each march is a new one on a way of its own. After the
    // loop it is 301, which the visible march below uses without meeting any of the others.
    for (march.id = 1; march.id <= 300; ++march.id) {
        march.fromPosX = march.fromPosY = 10 + int(march.id);
        march.toPosX = march.toPosY = 20 + int(march.id);
        track().addTrack(march);
    }
    client.wait(0.1);
    // The track knows all 300 but has made no node for them. Only the march near the player's
    // castle adds one.
    EXPECT_EQ(track().children().size(), nodes);
    march.fromPosX = home.x, march.fromPosY = home.y, march.toPosX = home.x + 3, march.toPosY = home.y;
    track().addTrack(march);
    client.wait(0.1);
    EXPECT_EQ(track().children().size(), nodes + 1);
    auto* troops = track().getTroops(march.id);
    ASSERT_TRUE(troops);
    const Vec2 place = troops->position();
    // Paused troops stand still while the clock goes on. When they are released they don't
    // continue from where they stood but appear where the march is by now.
    troops->setPaused(true);
    client.wait(10);
    EXPECT_EQ(troops->position(), place);
    troops->setPaused(false);
    client.wait(0.1);
    const Vec2 later = troops->position();
    EXPECT_NE(later, place) << "where they would be by now";
    // Unlike after a pause, the troops stay where they are for good, and the clock no longer moves
    // them.
    troops->playStand();
    client.wait(1);
    EXPECT_EQ(troops->position(), later);
}

// What the earlier versions could do with them; the menu is theirs, too.
TEST_F(Marches, AreShownAsInEarlierVersions) {
    send(order(March::gather, nearest(10001)));
    client.wait(0.1);
    // Counted first, so that the test depends on the difference the call makes and not on how many
    // parts such troops have.
    const size_t usual = track().getTroops(march().id)->children().size();
    ASSERT_TRUE(openDoor("MarchTrack", Value::list({{{"numInLine", Value::list({6, 1, 5, 1, 2, 1})}}})));
    client.wait(0.1);
    // Held weakly, because the track may delete the troops while the test still has the name.
    Weak<MarchTroops> troops = *track().getTroops(march().id);
    EXPECT_EQ(troops->children().size(), usual + 3) << "two more of the infantry, one more archer";

    openDoor("MarchTrack.pause");
    const Vec2 place = troops->position();
    client.wait(2);
    EXPECT_EQ(troops->position(), place);
    openDoor("MarchTrack.resume");
    robot::tap(*troops);
    client.wait(0.5);
    EXPECT_TRUE(robot::find("btn_recall"));
    // The place in the window, not on the map. The troops go on along the map while the view
    // follows them, so the one changes and the other stays within 3.
    const Vec2 middle = troops->toWindow({});
    client.wait(2);
    EXPECT_NE(troops->position(), place);
    EXPECT_LT((troops->toWindow({}) - middle).length(), 3) << "the view goes along";
    waitFor("work");
    client.wait(0.1);
    EXPECT_FALSE(robot::find("btn_recall"));
}

// Must be the first base of the fixture below: bases are constructed in order, so the setting is
// there before Marches builds its scenes. It needn't be undone, as each test starts with fresh
// settings.
struct OtherEdition {
    OtherEdition() { config::settings.PP = true; }
};
class FlyingMarches : OtherEdition, public Marches {};

TEST_F(FlyingMarches, FightOnWhileTheMapIsCovered) {
    MarchTrack& map = track();
    Weak<MarchTroops> troops;
    // Sends an attack, waits until its fight is shown and then covers the map with another scene.
    // The weak pointer outside the lambda follows the troops of the latest fight.
    auto fight = [&](const MapObject& monster) {
        send(order(March::attack, monster));
        waitFor("back");
        EXPECT_TRUE(client.sees(text(105673)));
        troops = *map.getTroops(march().id);
        EXPECT_TRUE(troops->isFighting());
        client.show<SceneBase>();
    };
    const MapObject monster = nearest(MapObject::monster, 1);
    fight(monster);
    client.wait(5);
    director().pop();
    client.wait(0.1);
    // Five seconds have passed under cover, but the end of the fight is kept for when the map is
    // seen again. The monster falls only after that, then the troops go, and the march is back on
    // its way.
    EXPECT_TRUE(proxy::worldProxy.getObject(monster.x, monster.y)) << "he falls";
    client.wait(2.5);
    EXPECT_FALSE(proxy::worldProxy.getObject(monster.x, monster.y));
    EXPECT_TRUE(troops) << "the end can be seen";
    client.wait(2);
    EXPECT_FALSE(troops);
    EXPECT_TRUE(map.place(march().id)) << "on their way home";

    waitFor("home");
    // The nearest monster is looked up again, since the first one is gone from the map.
    fight(nearest(MapObject::monster, 1));
    March home = march();
    // This time the march is over while the map is still covered. There is nothing left to show,
    // so the troops must be gone as soon as it is uncovered.
    home.state = "returned";
    map.removeTrack(home);
    director().pop();
    client.wait(0.1);
    EXPECT_FALSE(troops);
}

TEST_F(Marches, TheMenuGoesAlong) {
    const MapObject field = nearest(10001);
    send(order(March::gather, field));
    robot::tap(*track().getTroops(march().id));
    client.wait(0.5);
    EXPECT_TRUE(client.sees(server.player().name));
    EXPECT_TRUE(client.sees(text(108556)));
    // The menu hangs on the troops, and the view moves with them. In the window they stay where
    // they were, within 3, although they march on.
    const Vec2 middle = track().getTroops(march().id)->toWindow({});
    client.wait(2);
    EXPECT_LT((track().getTroops(march().id)->toWindow({}) - middle).length(), 3);
    waitFor("work");
    client.wait(0.1);
    // At work there are no troops on the road any more, and the menu must not stay behind without
    // them.
    EXPECT_FALSE(client.sees(text(108556)));
}

// So that a monster can be tapped while others fight him.
TEST_F(Marches, LeaveTheTapToWhatTheyHaveReached) {
    int taps = 0;
    track().onTapped = [&](int64_t) { ++taps; };
    // The state alone doesn't decide. The second is still "go" but its end has passed; the third
    // is "back", but its way begins only in five seconds, so the fight is still on. Both stand at
    // the target, where a tap is meant for the monster.
    struct {
        const char* what;
        March march;
        int taps;
    } cases[] = {{"on the way", marchOf("go", March::attack, NOW - 50, NOW + 50), 1},
        {"there", marchOf("go", March::attack, NOW - 50, NOW - 1), 0},
        {"fighting since before the map was opened", marchOf("back", March::attack, NOW + 5, NOW + 50), 0}};
    for (auto& [what, march, expected] : cases) {
        // A way straight across the tiles near the castle, so that the troops are in view and can
        // be tapped in each case.
        march.fromPosX = march.toPosX = userProxy.x + 2;
        march.fromPosY = userProxy.y - 3, march.toPosY = userProxy.y + 3;
        track().addTrack(march);
        client.wait(0.1);
        robot::tap(*track().getTroops(march.id));
        // Reads the count and sets it back to 0 for the next case. The march is removed as well,
        // since all three have the same id.
        EXPECT_EQ(std::exchange(taps, 0), expected) << what;
        track().removeTrack(march);
    }
}

TEST_F(Marches, KeepTheirPlacesInTheList) {
    // The fields that all pushes share. The rest is added for each push, with the times in
    // milliseconds: the rally leaves in 3 seconds and arrives in 4.
    Value record{{"uid", UserProxy::uid}, {"state", "go"}, {"type", 1}, {"toPosX", 1}, {"toPosY", 1}, {"army", "{}"},
        {"massActionId", 9}};
    auto push = [&](int id, const char* state, int type = March::gather) {
        dispatchPush(12002, record.with("id", id)
                                .with("state", state)
                                .with("type", type)
                                .with("massTime", NOW * 1000)
                                .with("goTime", (NOW + 3) * 1000)
                                .with("arriveTime", (NOW + 4) * 1000)
                                .with("workEndTime", (NOW + 9000) * 1000));
        client.wait();
    };
    push(1, "go");
    push(2, "camp");
    push(3, "follow", March::joinRally);
    // The same id as the first push, so it changes that row and adds none. Three rows remain of
    // four pushes.
    push(1, "work");
    EXPECT_EQ(rows().size(), 3u);
    Node& list = director().running()->find("marchTip");
    // The height at which the row with these words lies. Rows start at 0 and go down by 60 each,
    // so 1 can only mean that there is no such row.
    auto top = [&](const std::string& says) {
        for (auto& row : list.children())
            if (row->find<Text>("txt_to").text() == says) return row->position().y;
        return 1.f;
    };
    EXPECT_EQ(top(text(108735)), 0);
    // The joined rally is third, at -120. Once the second march has returned it moves up to -60,
    // and no gap is left.
    EXPECT_EQ(top(text(115136)), -120);
    push(2, "returned");
    EXPECT_EQ(top(text(115136)), -60);
    // The joined rally has to leave the list by its own times, since no push comes for it. The
    // gathering works for 9000 seconds and stays.
    client.wait(5);  // nobody tells that the rally has left
    EXPECT_EQ(rows(), std::vector{text(108735)});
}
