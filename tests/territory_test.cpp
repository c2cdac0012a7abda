/*
 * Plays an alliance's affairs against the server in the same process: building, gathering, sieges,
 * the snowman, treasures and gifts. Orders go out as a client's requests, as taps, or straight to
 * the server's commands; live lets time pass, and then the server's player and realm are compared
 * with what the proxies and screens show. Sites live in the server's realm, so tests may also put
 * one there or change its state to skip what would take long. The numbers of a site's state recur
 * throughout: 1 is being built, 2 stands, 6 is falling, 3 lies in ruins.
 */
#include "model/territory.h"

#include "engine/button.h"
#include "model/alliance.h"
#include "model/buff.h"
#include "model/goods.h"
#include "model/mail.h"
#include "model/march.h"
#include "model/world.h"
#include "rules/alliances.h"
#include "server/activity/activities.h"
#include "server/alliance/territory.h"
#include "server/lord/missions.h"
#include "server/message.h"
#include "server/realm.h"
#include "server/world/campaign.h"
#include "server/world/land.h"
#include "server/world/marches.h"
#include "tests/play.h"
#include "ui/doors/alliance.h"
#include "ui/doors/mail.h"

using proxy::territoryProxy, proxy::userProxy;
using server::realm, server::Site;

// A lord at work with his alliance, and the others with him.
class AlliancePlay : public Play {
protected:
    explicit AlliancePlay(const std::string& uid = "1000001") : Play(uid) { client.show<SceneBase>(); }
    // Calls the server's command itself, so a refusal arrives as the exception server::Refused and
    // not as a feedback number.
    void march(int type, const Site& site, int soldiers = 2000) {
        (*server::Command::find(12001))(
            player, {{"type", type}, {"state", "go"}, {"toPosX", site.x}, {"toPosY", site.y},
                        {"army", Value{{"42300001", soldiers}}.json()}, {"heroCode", 70019}});
        live(2);
    }
    // A feedback of 1000 means that the server has done it; any other number is a refusal.
    bool agrees(std::string_view message, const Value& content) {
        return server.ask(message, content)["feedback"].num() == 1000;
    }
    // Reads the client's view of his own march to that place. An empty text means that he has none
    // there, because it went home or never left.
    std::string stateAt(const Site& site) {
        auto* own = proxy::marchProxy.getMyAction(site.x, site.y);
        return own ? own->state : "";
    }
};

class Territory : public AlliancePlay {
protected:
    // Enough soldiers for several marches of 2000 without waiting for the first to return.
    Territory() : AlliancePlay("7lead") { player.army[42300001] = 20000; }

    // The nearest free place, no nearer to another fortress than they may stand.
    Value place() {
        for (int x = player.x - 4; x < player.x + 4; ++x)
            for (int y = player.y; y < player.y + 40; ++y)
                if (server::cityFits(player, x, y) && std::ranges::none_of(realm().sites, [&](auto& each) {
                        return std::abs(each.second.x - x) < 14 && std::abs(each.second.y - y) < 14;
                    }))
                    return {{"x", x}, {"y", y}};
        return {};
    }
    // The site with the highest id, which is the latest one built, or the field that gather adds
    // as 90. Whatever adds a higher id later changes what this returns.
    Site& built() { return realm().sites.rbegin()->second; }
    // Until his troops are at work there.
    void gather(int amount) {
        // Puts a finished field into the realm, so that neither a fortress nor hours of building
        // are needed first.
        realm().sites[90] = {.id = 90,
            .alliance = server::allianceIdOf(player.uid),
            .code = 10009,
            .x = 380,
            .y = 407,
            .state = 2,
            .hp = 5000,
            .amount = amount,
            .time = server::now()};
        march(March::collect, built(), 1000);
        // The way takes some time; after 300 rounds the wait is given up and the next line reports
        // it.
        for (int i = 0; i < 300 && stateAt(built()) != "work"; ++i) live(1);
        ASSERT_EQ(stateAt(built()), "work");
    }

    // With more than any garrison withstands, until it begins to fall.
    void storm(const Site& site, int type, const char* state) {
        // The type and the state make this a plain attack or a rally; the army is the same for
        // both.
        player.army[42300010] = 16000;
        (*server::Command::find(12001))(
            player, {{"type", type}, {"state", state}, {"massLastTime", 60'000}, {"toPosX", site.x}, {"toPosY", site.y},
                        {"army", R"({"42300010":16000})"}, {"heroCode", 70019}});
        // Ends as soon as the site falls or after 3000 seconds. The caller has to check which of
        // the two it was.
        for (int i = 0; i < 3000 && site.state != 6; i += 5) live(5, 5);
    }
};

TEST_F(Territory, IsWonByAFortressThatAllMembersBuild) {
    const Value at = place();
    EXPECT_FALSE(agrees("Build_Alliance_Mine", at.with("code", 10008))) << "first a fortress must stand";
    EXPECT_FALSE(agrees("Build_Alliance_Fortress", {{"x", player.x}, {"y", player.y}})) << "his castle is there";
    ASSERT_TRUE(agrees("Build_Alliance_Fortress", at));
    // Taken before the fortress stands, to be compared with the same lord living beside it.
    const double output = player.buff(buff::resourceOutput);
    // With the same x and a y just 4 further, both distances are under 14.
    EXPECT_FALSE(agrees("Build_Alliance_Fortress", {{"x", at["x"]}, {"y", at["y"].num() + 4}})) << "too near";
    hear();

    march(March::buildFortress, built());
    live(600, 10);
    EXPECT_EQ(stateAt(built()), "guildBuild");
    EXPECT_EQ(built().state, 1);
    EXPECT_GT(built().troops.size(), 1u) << "the others help";
    live(3600, 20);
    EXPECT_EQ(built().state, 2);
    EXPECT_EQ(built().hp, 180000);
    EXPECT_EQ(stateAt(built()), "") << "the builders have gone home";
    // Moves his castle next to the fortress, as its effect reaches just the cities nearby.
    player.x = built().x + 3, player.y = built().y;
    EXPECT_GT(player.buff(buff::resourceOutput), output) << "it helps the cities near it";

    // The screen shows what the proxy holds, so the server's answer goes in before it opens.
    territoryProxy.setFortresses(server.ask("Get_Fortress")["info"]);
    cls::SceneTerritory.push();
    client.wait(0.5);
    look("territory");
    EXPECT_TRUE(client.sees("Durability: 180,000"));
    tap("tab_field");
    EXPECT_TRUE(shows("btn_build"));
    EXPECT_FALSE(shows("btn_place"));
}

TEST_F(Territory, GivesResourcesToWhoeverGathersThere) {
    const int64_t wood = player.wood;
    gather(6000);
    const Value info = server.ask("World_Get_Mine_Info", {{"id", "90"}});
    EXPECT_GT(info["mySpeed"].real(), 0);
    // Role 1 comes last, because the picture and the text below are taken from the screen that is
    // left open.
    for (int role : {3, 1}) {
        userProxy.guildRole = role;
        cls::SceneMineInfo.show(*server::objectAt(player, 380, 407), server.ask("Get_Mine_Army", {{"mineId", "90"}}));
        client.wait(1);
        EXPECT_EQ(shows("btn_destroy"), role == 1) << "who may build may demolish";
    }
    look("mine");
    EXPECT_TRUE(client.sees("You have gathered"));
    (*server::Command::find(12001))(player, {{"type", March::collect}, {"toPosX", 380}, {"toPosY", 407},
                                                {"army", R"({"42300001": 1000})"}, {"heroCode", 70025}});
    server::sendRaid(player, March::attack, false);
    EXPECT_EQ(server::campaignOf(player).raids.rbegin()->second.place, MapObject::castle) << "no enemy disturbs them";
    live(900, 5);
    EXPECT_EQ(stateAt(built()), "");
    EXPECT_EQ(built().state, 2) << "nobody is there any more";
    // What is missing from the field is what he gained: with 1000 of the 6000 left, his wood has
    // grown by 5000. Nothing is lost or doubled on the way home.
    EXPECT_EQ(player.wood - wood, 6000 - built().amount);
    EXPECT_GT(player.wood, wood);
}

TEST_F(Territory, LosesNothingWithAFieldThatIsDemolished) {
    const int64_t wood = player.wood;
    // Far more than can be gathered in the time given, so the troops are still at work when the
    // field is demolished.
    gather(600'000);
    live(120, 5);
    ASSERT_TRUE(agrees("Destroy_Alliance_Building", {{"castleId", "90"}}));
    live(900, 5);
    // Both must hold: the troops are back, and they brought what they had gathered until then.
    EXPECT_EQ(proxy::marchProxy.getCount(), 0);
    EXPECT_GT(player.wood, wood);
}

TEST_F(Territory, FallsToWhoBeatsItsGarrison) {
    auto& theirs = realm().sites[3];
    ASSERT_EQ(theirs.code, 10007);
    march(March::scout, theirs);
    live(600, 5);
    const auto& mails = proxy::emailProxy.getFolder("mailWar")->mails;
    auto seen = std::ranges::find(mails, "mailScout", [](auto& each) { return each->type; });
    ASSERT_NE(seen, mails.end());
    EXPECT_GT((**seen)["army"].size(), 0u) << "its guards";
    cls::SceneBattleSpy4.push(**seen);
    client.wait(0.5);
    look("scouted");
    director().pop();
    client.wait();

    // Adds up the soldiers of all troops at the site, whatever their kind.
    auto guards = [&] {
        int64_t sum = 0;
        for (auto& each : theirs.troops)
            for (auto& [code, num] : each.army) sum += num;
        return sum;
    };
    const int64_t all = guards();
    // With 300 men the attack is bound to fail. It costs the garrison something, but less than
    // half of its soldiers.
    march(March::attack, theirs, 300);
    live(600, 5);
    EXPECT_LT(guards(), all) << "beating an attack back costs some";
    EXPECT_GT(guards(), all / 2);

    storm(theirs, March::attack, "go");
    ASSERT_EQ(theirs.state, 6);
    EXPECT_EQ(stateAt(theirs), "guildDestroy");
    cls::SceneTerritoryInfo.show(
        *server::objectAt(player, theirs.x, theirs.y), server.ask("Get_Fortress_Info", {{"castleId", "3"}}), true);
    client.wait(0.5);
    look("falling");
    EXPECT_TRUE(client.sees("Tearing down"));
    EXPECT_FALSE(shows("btn_destroy"));
    // A falling site needs time to become a ruin, and the attackers stay until then.
    live(3000, 10);
    EXPECT_EQ(theirs.state, 3);
    EXPECT_EQ(stateAt(theirs), "");

    constexpr int NOTHING_TO_DO = 6542001;
    march(March::attack, theirs);
    live(600, 5);
    // The newest mail is the first. An attack on a ruin ends with this report instead of a battle.
    EXPECT_EQ((*mails.at(0))["content"].num(), NOTHING_TO_DO) << "it lies in ruins";
}

TEST_F(Territory, FallsToARallyThatStays) {
    auto& theirs = realm().sites[3];
    storm(theirs, March::joinRally, "mass");
    ASSERT_EQ(theirs.state, 6);
    EXPECT_EQ(stateAt(theirs), "guildDestroy");
    const Value battle = server.ask("GET_GUILD_RECORDWAR_INFO")["guildAttackRecordMap"]["1"];
    // The params are JSON in a text within JSON and have to be parsed once more.
    EXPECT_EQ(Value::parse(battle["params"].text())["isWin"].num(), 1);
    live(3000, 10);
    EXPECT_EQ(theirs.state, 3);
    // Of the 16,000 who set out less than a quarter may be missing.
    EXPECT_GT(player.army[42300010], 12000) << "they have come home";
}

TEST_F(Territory, HoldsASnowmanOnceThereAreEnoughSnowballs) {
    EXPECT_FALSE(agrees("BUILD_UNION_SNOWMAN", place()));
    cls::PopupFortressCondition.show(int(territory::SNOWMAN));
    client.wait(0.3);
    tap("btn_donate");
    look("snowballs");
    const int64_t food = player.food;
    // The push comes while the donation popup is open, so the answer to the donation must not
    // overwrite the list of those who ask for help.
    dispatchPush(14004, {{"needHelp", R"([{"id": 1, "uid": "1000207", "totalCount": 3}])"}});
    tap("btn_2");
    EXPECT_EQ(player.food, food - 3000);
    EXPECT_EQ(proxy::unionHelpProxy.getData().size(), 1u) << "who asks for help meanwhile isn't forgotten";
    EXPECT_FALSE(shows("btn_2")) << "that was the last one";
    // The goal is passed by 100 with this last gift, and now the same request that was refused
    // above is granted.
    EXPECT_TRUE(client.sees("168,100/168,000"));
    ASSERT_TRUE(agrees("BUILD_UNION_SNOWMAN", place()));
    // Declares the snowman finished instead of waiting for its builders.
    built().state = 2;
    const int64_t before = player.tools[200560];
    march(March::exploreSnowman, built(), 100);
    live(1800, 10);
    EXPECT_EQ(player.tools[200560], before + 1);
    EXPECT_EQ(server.ask("GET_SNOWMAN_EXPLORE_COUNT")["exploreCount"].num(), 1);
    cls::SnowmanEarning.show(*server::objectAt(player, built().x, built().y));
    client.wait(0.3);
    look("snowman");
    // One of three explorations is used up, so two are left.
    EXPECT_TRUE(client.sees("2/3"));

    player.heros = {{70019, {}}, {70001, {}}, {70002, {}}};
    march(March::exploreSnowman, built(), 100);
    // Makes the hero free again after each march. The refusal at the end is then due to the number
    // of explorations and not to a hero who is away.
    player.heros[70019].status = 0;
    march(March::exploreSnowman, built(), 100);
    player.heros[70019].status = 0;
    EXPECT_THROW(march(March::exploreSnowman, built(), 100), server::Refused) << "two more are on their way";

    // The marches still under way are dropped, so that none comes home into the next winter's
    // count.
    server::campaignOf(player).marches.clear();
    server::Event::find(90020)->hasten(0);
    live(2);
    EXPECT_FALSE(server.ask("GET_UNION_SNOWMAN")["guildSnowman"]) << "the winter is over";
    // The snowballs are filled up directly this time. A new snowman must start with no
    // explorations counted.
    server::snowballsOf(*server::allianceOf(player.uid)) = 168'000;
    EXPECT_TRUE(agrees("BUILD_UNION_SNOWMAN", place()));
    EXPECT_EQ(server.ask("GET_SNOWMAN_EXPLORE_COUNT")["exploreCount"].num(), 0);
}

TEST_F(Territory, GrowsWithoutAMemberWhoMayNotBuild) {
    auto& alliance = *server::allianceOf(player.uid);
    // While this lord may build himself, the others leave it to him and the last site in the realm
    // is still somebody else's.
    server::buildTogether(player, alliance);
    EXPECT_NE(built().alliance, alliance.id) << "that is for him to do";
    // He steps down to a role that may not build and another member takes over; now the alliance
    // builds by itself, a fortress first.
    alliance.members.at(player.uid).role = 4;
    alliance.members.rbegin()->second.role = 1;
    server::buildTogether(player, alliance);
    EXPECT_EQ(built().alliance, alliance.id);
    EXPECT_EQ(built().code, 10007);
    // As 90 is the highest id, built() would return this very field if nothing were done about it.
    realm().sites[90] = {.id = 90, .alliance = alliance.id, .code = 10009, .state = 2};
    server::buildTogether(player, alliance);
    EXPECT_NE(built().id, 90) << "an emptied field makes room for another";
}

class Treasures : public AlliancePlay {};

TEST_F(Treasures, AreDugUpWithTheHelpOfAnother) {
    cls::layeruniontreasure.show();
    client.wait(0.3);
    tap("btn_act");
    live(3 * 3600, 600);
    tap("tab_list");
    tap("tab_own");
    ASSERT_TRUE(client.sees("Ask for help")) << "it waits for as long as it takes";
    // Which treasure he got is known to the server alone, and its reward is looked up by this code
    // further down.
    const int code = int((*player.more["treasures"]["myList"].members().begin()).second["code"].num());
    tap("btn_act");
    EXPECT_TRUE(client.sees("Asked"));
    live(15);
    client.wait(10);
    EXPECT_TRUE(client.sees("Helper: "));
    EXPECT_FALSE(shows("btn_act")) << "it isn't dug up yet";
    live(9 * 3600, 600);
    tap("tab_list");
    tap("tab_own");
    // A copy, as the server's own numbers change with the next tap.
    const auto before = player.tools;
    // Holds the answer back, so the popup is closed before it comes. The reward has to be booked
    // without the screen that asked for it.
    isSlow = true;
    tap("btn_act");
    EXPECT_EQ(proxy::goodsProxy.getGoodsNum(200061), before.at(200061)) << "nothing is shown before the server says so";
    director().running()->seek<Popup>("layeruniontreasure")->close();
    deliver();
    for (auto& [kind, count] : config::tempAlliTreasure[code].reward) {
        const int item = int(toNumber(kind));  // 0: experience
        const int64_t had = before.contains(item) ? before.at(item) : 0;
        // Experience is no item: for it item is 0, and so is the number expected.
        EXPECT_EQ(proxy::goodsProxy.getGoodsNum(item), item ? had + count : 0);
    }
}

TEST_F(Treasures, CostMoreTheMoreOneWants) {
    for (auto [times, gold] : {std::pair{1, 0}, {2, 10}, {3, 20}, {5, 50}, {6, 100}, {12, 200}})
        EXPECT_EQ(alliances::refreshPrice(times), gold) << times;
    // 25 for each one already paid: 3 give 75, 4 give 100, and there it stays, so 9 cost no more.
    for (auto [paid, gold] : {std::pair{0, 0}, {3, 75}, {4, 100}, {9, 100}})
        EXPECT_EQ(alliances::digPrice(paid), gold) << paid;
}

TEST_F(Treasures, ASecondTapBuysNothing) {
    cls::layeruniontreasure.show();
    client.wait(0.3);
    const int64_t gold = player.gold;
    for (auto* button : {"btn_refresh", "btn_act"}) {
        // The taps follow so quickly that those after the free ones, which would cost gold, must
        // be ignored.
        for (int i = 0; i < 6; ++i) {  // the free ones, and then at once
            client.tap(button);
            client.wait(0.15);
        }
        EXPECT_EQ(player.gold, gold) << button;
        client.wait(1);
    }
    // Here a second passes between the taps, so they count as meant and gold may be spent.
    for (int i = 0; i < 3; ++i) tap("tab_list"), tap("btn_act"), client.wait(1);
    EXPECT_LT(player.gold, gold) << "who waits may buy";
}

class Treasury : public AlliancePlay {
protected:
    // The gifts are fetched before the scene opens, so opening it again shows what has changed on
    // the server since.
    void open() {
        proxy::unionGiftProxy.setData(server.ask("CS_GET_GUILD_GIFT_LIST"));
        cls::SceneUnionTreasury.push();
        client.wait(0.5);
    }
};

TEST_F(Treasury, SharesOutGiftsAndChests) {
    live(2);
    open();
    look("treasury");
    tap("btn_send");
    EXPECT_FALSE(static_cast<Button&>(client.find("btn_send")).enabled());
    tap("tab_gifts");
    const int unread = proxy::unionGiftProxy.getUnreadGift();
    ASSERT_GT(unread, 0);
    tap("btn_claim");
    client.wait(4);
    EXPECT_EQ(proxy::unionGiftProxy.getUnreadGift(), unread - 1);
    EXPECT_TRUE(client.sees("Received"));
    // Raises the score on the server alone, enough for the box to lift the gifts to level 2. The
    // client learns of it when the scene is opened again.
    player.more.set("gifts", player.more["gifts"].with("score", 5));
    tap("tab_alliance");
    director().pop();
    open();
    tap("tab_gifts");
    tap("btn_box");
    EXPECT_EQ(player.more["gifts"]["level"].num(), 2);
    tap("tab_treasury");
    const int64_t gold = userProxy.stock(resource::gold);
    tap("btn_open");
    look("chest");
    EXPECT_TRUE(client.sees("1/20"));
    EXPECT_GT(userProxy.stock(resource::gold), gold);
    // The client has booked the chest's gold itself and must arrive at the server's sum.
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
}

TEST_F(Treasury, BringsGiftsByTheClock) {
    const auto gifts = [&] { return server.ask("CS_GET_GUILD_GIFT_LIST")["gifts"]; };
    // The hours add up over the rounds: 0, 6 and then 246. Three gifts in six hours would make 120
    // in the last round, yet just 12 are waiting.
    for (auto [hours, waiting] : {std::pair{0, 3}, {6, 6}, {240, 12}}) {
        setWallTime(wallTime() + hours * DAY / 24);
        EXPECT_EQ(gifts().size(), size_t(waiting)) << "after " << hours << " hours";
        for (Value each : gifts()) EXPECT_GT(each["expired"].num(), server::now());
    }
}

TEST_F(Treasury, CountsWhatThePlayerDidYesterday) {
    player.more.set("today", Value::map({}));  // begins anew
    server::countQuest(player, server::Quest::Collect, 1000);
    const int64_t points = server::dailyRecord(player)["points"].num();
    ASSERT_GT(points, 0);
    // After one midnight yesterday is the day with the points. After the second it is a day on
    // which he did nothing, so they must not be handed on.
    for (int64_t expected : {points, int64_t{0}}) {
        setWallTime(wallTime() + DAY);
        EXPECT_EQ(server::yesterdaysPoints(player), expected);
    }
}
