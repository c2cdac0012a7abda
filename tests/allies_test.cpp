/*
 * Plays the alliance's part of the game with the client and the server in one process. A test acts
 * by tapping widgets, by asking the server or by changing its state directly; live() then lets
 * game time pass, and the results are read from both ends: player, alliance() and realm() hold the
 * server's side, the proxies and the screen the client's. What is changed on the server alone
 * reaches the client only with a later reply, push or login, so the order of these steps matters.
 * Since the allies also act on their own, tests that need a quiet alliance stop their rallies
 * first.
 */
#include "engine/tableview.h"
#include "model/alliance.h"
#include "model/alliancewar.h"
#include "model/army.h"
#include "model/building.h"
#include "model/event.h"
#include "model/goods.h"
#include "model/help.h"
#include "model/notices.h"
#include "model/resource.h"
#include "model/system.h"
#include "model/user.h"
#include "model/world.h"
#include "rules/marching.h"
#include "server/alliance/alliance.h"
#include "server/army/host.h"
#include "server/message.h"
#include "server/realm.h"
#include "server/world/campaign.h"
#include "server/world/marches.h"
#include "tests/play.h"
#include "ui/bases.h"
#include "ui/cells/count.h"
#include "ui/doors/alliance.h"
#include "ui/doors/army.h"
#include "ui/openers.h"

using proxy::unionHelpProxy, proxy::userProxy;
using server::realm;

constexpr const char *ROWAN = "1000207", *HUGH = "1000209";

// Starts each test with a player who is in an alliance and logged in. The clock and his date of
// joining are set before login(), so that the client begins with them. Using at() makes a player
// without an alliance fail here rather than later.
class Allies : public Play {
protected:
    Allies() {
        setWallTime(1'700'000'000'000);  // goes with the client's time
        alliance().members.at(player.uid).joinTime = 1'000'000;
        login();
        client.show<SceneBase>();
    }

    // Puts the turn for the next rally so far ahead that no test gets there; setting rallyTurn
    // back to 0 lets them call again. The shift needs 64 bits. A rally that has already been
    // called goes on.
    void callNoRallies() { alliance().more.set("rallyTurn", int64_t{1} << 40); }
    // Runs the march command directly on the server, so a refusal reaches the test as an
    // exception. The second that passes afterwards brings the news to the proxies.
    void march(const Value& order) {
        (*server::Command::find(12001))(player, order);
        live(1);
    }
    // Looks the alliance up anew at each call and needs the player to be in one: once he has quit,
    // there is nothing to dereference. Tests in which he leaves don't call it after that.
    server::Alliance& alliance() { return *server::allianceOf(player.uid); }
};

TEST_F(Allies, HelpEachOthersJobs) {
    live(1);
    cls::SceneUnionHelp.push();
    client.wait(0.5);
    ASSERT_EQ(unionHelpProxy.getData().size(), 1u);  // one of the lords has begun something
    look("help");
    const int64_t food = player.food;
    client.tap("btn_help");
    client.wait(0.5);
    EXPECT_TRUE(unionHelpProxy.getData().empty());
    EXPECT_TRUE(client.sees("Nobody needs help at the moment"));
    EXPECT_EQ(player.food, food + 1000);
    // The reward must be in both stocks: the server's has just been checked, and the client's has
    // to agree without a new login.
    EXPECT_EQ(userProxy.stock(resource::food), player.food);

    auto& college = *proxy::buildingProxy.getBuildingByCode(building::college);
    server.ask("Guild_Ask_For_Help_Study");
    const int64_t end = college.studyEndTime;
    live(30);
    ASSERT_EQ(unionHelpProxy.getOwn().size(), 1u);
    const int helps = unionHelpProxy.getOwn()[0].count;
    EXPECT_GT(helps, 0);
    // What one help takes off depends on the level of the player's own embassy. The end of the
    // research must have moved by exactly that much for each help counted.
    const int seconds = config::allianceHelpConfig[proxy::buildingProxy.getLevel(building::embassy)].time;
    EXPECT_EQ(college.studyEndTime, end - helps * seconds);
    EXPECT_TRUE(client.sees("Research: "));
    look("help_own");
    server.ask("Guild_Quit");
    // The research is still the one that has been helped above. Asking again is accepted (feedback
    // 1000) because the alliance is another one.
    server.ask("Guild_Ask_For", {{"guildId", 12}});
    EXPECT_EQ(server.ask("Guild_Ask_For_Help_Study")["feedback"].num(), 1000) << "his next alliance may help, too";
}

TEST_F(Allies, GetResourcesAsFarAsTheMarketCarriesThem) {
    openNetSceneResHelp(ROWAN);
    client.wait(0.5);
    // Called on the spot: collects the chooser of each row, so that counts[0] is food, counts[1]
    // wood and counts[2] iron.
    auto counts = [&] {
        std::vector<CountChooser*> found;
        auto& rows = client.find("list").children()[0]->children();
        for (auto& row : rows) found.push_back(dynamic_cast<CountChooser*>(row->find("count").children()[0].get()));
        return found;
    }();
    ASSERT_GE(counts.size(), 3u);
    // The table begins with level 1 at index 0, hence the minus one. The value is the weight that
    // one delivery may have.
    const int64_t load = config::tempBuilding[building::market]
                             .currentInfo[size_t(proxy::buildingProxy.getLevel(building::market)) - 1][0]
                             .value;
    // Food leaves room for 60. Iron asks for the whole load but weighs six a piece, so it is cut
    // to 60 / 6 = 10. Then the load is full and wood gets 0 instead of 5.
    counts[0]->setCount(load - 60);
    counts[2]->setCount(load);  // iron weighs six times as much
    EXPECT_EQ(counts[2]->count(), 10);
    counts[1]->setCount(5);
    EXPECT_EQ(counts[1]->count(), 0);
    look("resources");
    EXPECT_GT(userProxy.safeStock.food, 0);
    const int64_t food = player.food, iron = player.iron;
    client.tap("btn_send");
    EXPECT_EQ(player.food, food - (load - 60));
    EXPECT_EQ(userProxy.stock(resource::iron), iron - 10);

    // The market keeps its tax. A lord who plays here too finds the rest in his stores.
    const std::string letter = player.more[std::string("letters") + ROWAN].json();
    // Of the ten iron sent, seven arrive. The letter is searched as text, so this depends on how
    // it words the amount.
    EXPECT_NE(letter.find("Iron 7"), letter.npos) << letter;
    server::Player& friendly = server.player("2000001newfree");
    // The index alone enters him as a member with default values; without that he would be no ally
    // to send to.
    alliance().members[friendly.uid];
    const int64_t held = friendly.food;
    EXPECT_TRUE(server.ask("Guild_Res_Help", {{"fid", friendly.uid}, {"food", 1000}})["food"]);
    // His stores are filled when his own time passes. The bounds allow a tax of at most 350 on
    // 1000 food, but not a delivery without any tax.
    server::Beat::pass(friendly);
    EXPECT_GE(friendly.food, held + 650);
    EXPECT_LT(friendly.food, held + 1000);
}

TEST_F(Allies, GetTroopsOnceTheyHaveAnEmbassy) {
    // At this castle level he can't have an embassy. Rowan, below, keeps his own level and serves
    // as the opposite case.
    realm().lords[HUGH].castleLevel = 3;
    cls::SoldierAid.show(MapObject{.uid = HUGH}, false);
    client.wait(0.5);
    look("troops_none");
    EXPECT_TRUE(client.sees(text(115174)));
    // The button may be hidden or disabled; both will do. It is cast only if it is shown.
    EXPECT_FALSE(client.find("btn_ok").shownInTree() && static_cast<Button&>(client.find("btn_ok")).enabled());
    client.tap("btn_cancel");
    cls::SoldierAid.show(MapObject{.uid = ROWAN}, false);
    client.wait(0.5);
    look("troops");
    EXPECT_TRUE(static_cast<Button&>(client.find("btn_ok")).enabled());
}

TEST_F(Allies, DonateToWhatTheyResearch) {
    cls::SceneUnionTech.push();
    client.wait(0.5);
    look("tech");
    EXPECT_TRUE(client.sees("Technology levels: 82/148"));
    robot::tap(*robot::findLabelled(text(config::tempAllianceScience[253100].name)));
    client.wait(0.5);
    look("tech_info");
    const int64_t honor = userProxy.guildHonor, food = player.food, wood = player.wood;
    const Technology before = UnionTechProxy::getTechnology(253100);
    client.tap("btn_1");
    client.wait(0.5);
    EXPECT_EQ(userProxy.guildHonor, honor + 200);
    // The donation may ask for food or for wood, so only the sum of both is sure to fall by 3000.
    EXPECT_EQ(player.food + player.wood, food + wood - 3000);
    EXPECT_EQ(userProxy.stock(resource::wood), player.wood);
    EXPECT_EQ(UnionTechProxy::getTechnology(253100).exp, before.exp + 200);
    // A donation changes the offers. A fresh login tells what the server now holds, and the client
    // must already have the same without it.
    const Value offers = server.ask("User_Login")["player"]["guildCritDonation"];
    for (auto [code, offer] : userProxy.guildCritDonation.members())
        EXPECT_EQ(offer.json(), offers[code].json()) << "the offers for " << code << " are old";

    // The last star begins the next level, and the popup goes.
    auto& more = alliance().more;
    // One donation adds 200, which takes 27900 past the end of level 5. While the alliance
    // researches, level already says 6, but reached() stays at 5.
    more.set("skill", more["skill"].with("253100", {{"level", 5}, {"donate", 2}, {"exp", 27900}}));
    client.tap("btn_1");
    client.wait(0.5);
    EXPECT_FALSE(robot::find("btn_1"));
    const Technology rising = UnionTechProxy::getTechnology(253100);
    EXPECT_TRUE(rising.isRising());
    EXPECT_EQ(rising.level, 6);
    EXPECT_EQ(rising.reached(), 5);
    look("tech_rising");
    robot::tap(*robot::findLabelled(text(config::tempAllianceScience[253100].name)));
    client.wait(0.5);
    look("tech_rising_info");

    // After too many in a row he waits, or pays one gold for every two minutes begun.
    userProxy.isDonationCD = 1;
    // Both sides must agree on the wait: the client counts seconds and the server milliseconds, so
    // 300 here is 300'000 there.
    userProxy.donationEndTime = proxy::now() + 300;
    player.more.set("donations", {{"end", wallTime() + 300'000}, {"isFull", true}});
    director().running()->back();
    robot::tap(*robot::findLabelled(text(config::tempAllianceScience[253000].name)));
    client.wait(0.5);
    const int64_t gold = player.gold;
    client.tap("btn_1");
    client.wait(0.5);
    look("tech_wait");
    // The tap may only ask him; gold is spent no sooner than he agrees.
    EXPECT_EQ(player.gold, gold);
    // Five minutes are two and a half times two, and the part begun counts in full: 3 gold.
    EXPECT_TRUE(client.sees("3"));
}

TEST_F(Allies, GoOnDonatingInAWorldThatCountedTheirTurnsFaster) {
    constexpr int64_t AHEAD = 40'000'000;
    // A stored turn beyond the present one must not be waited for, or the allies would give
    // nothing until the count caught up. A rising score shows that they go on.
    alliance().more.set("donationTurn", AHEAD);
    const auto score = alliance().more["score"].num();
    live(1);
    EXPECT_GT(alliance().more["score"].num(), score);
}

TEST_F(Allies, AreRankedByWhatTheyHaveGiven) {
    live(1);
    cls::SceneDonationList.push();
    client.wait(0.5);
    look("ranking");
    auto users = proxy::unionLists.guildDonationList.second;
    ASSERT_GT(users.size(), 3u);
    EXPECT_GE(users[0]["donation"]["point"].num(), users[1]["donation"]["point"].num());
    // The time of the reset belongs to the first ranking; the total is never reset, so its tab
    // must not show it.
    EXPECT_TRUE(client.find("txt_reset").shownInTree());
    client.tap("tab_total");
    client.wait(0.5);
    EXPECT_FALSE(robot::find("txt_reset"));
}

TEST_F(Allies, BuyInTheirShop) {
    // The honour is given on the server only, so a second login has to tell the client.
    player.more.set("guildHonor", 30'000);
    login();
    cls::SceneUnionShop.push();
    client.wait(0.5);
    look("shop");
    // A copy, because the purchase changes the entry in the proxy and first.count must keep the
    // old number.
    const auto first = proxy::unionGoodsProxy.getData().front();
    const int64_t owned = proxy::goodsProxy.getGoodsNum(first.code);
    // Finds the first row anew at each call, so it buys from whichever tab is open. In the shop he
    // pays with his own honour, under the stock tab with the alliance's score.
    auto buyFirst = [&] {
        robot::tap(client.find("list").children()[0]->children()[0]->find("btn_buy"));
        client.wait(0.5);
        look("shop_question");
        client.tap("btn_ok");
        client.wait(0.5);
    };
    buyFirst();
    EXPECT_EQ(proxy::goodsProxy.getGoodsNum(first.code), owned + 1);
    EXPECT_EQ(proxy::unionGoodsProxy.getData().front().count, first.count - 1);
    EXPECT_EQ(userProxy.guildHonor, 30'000 - config::tempGoods[first.code].alliance_price);
    EXPECT_EQ(userProxy.getGuildInfo()["storeItemList"][first.code].num(), first.count - 1);

    // Only officers order new goods.
    client.tap("tab_stock");
    look("stock");
    const int64_t points = userProxy.getGuildInfo()["score"].num();
    buyFirst();
    // He isn't an officer yet, so the same taps must leave the score alone. His role is then
    // changed on the server alone, without a login, and the next order goes through.
    EXPECT_EQ(userProxy.getGuildInfo()["score"].num(), points);
    alliance().members.at(player.uid).role = 2;
    buyFirst();
    EXPECT_EQ(userProxy.getGuildInfo()["score"].num(), points - UnionGoodsProxy::getCatalogue()[0]->alliance_price);
}

TEST_F(Allies, RaiseEachOthersIncome) {
    // Taken before the technology is raised. Both the part that comes from science and the whole
    // bonus must grow by the same 0.05, so the technology is neither lost nor counted twice.
    const double bonus = proxy::resourceProxy.getScienceIncomeBuff(building::farm),
                 all = proxy::resourceProxy.getIncomeBuff(building::farm);
    auto& more = alliance().more;
    more.set("skill", more["skill"].with("251100", {{"level", 7}}));
    login();
    EXPECT_NEAR(proxy::resourceProxy.getScienceIncomeBuff(building::farm), bonus + 0.05, 1e-9);
    EXPECT_NEAR(proxy::resourceProxy.getIncomeBuff(building::farm), all + 0.05, 1e-9);
}

// --- Battles

static Value marchRecord(int id, int type, const char* state, const Value& more) {
    // The times fit together: called 240 seconds ago for 300 seconds, the rally sets out in 60,
    // which is goTime, and arrives in 200. Fields in more win over these defaults.
    Value record{{"id", id}, {"uid", ROWAN}, {"userName", "Rowan"}, {"image", 10003}, {"guildId", 11},
        {"guildShortName", "OAK"}, {"fromPosX", 412}, {"fromPosY", 388}, {"toUserName", "Konrad"}, {"toCastleLv", 13},
        {"toImage", 10001}, {"toGuildShortName", "ELM"}, {"toPosX", 360}, {"toPosY", 411}, {"type", type},
        {"state", state}, {"goTime", wallTime() + 60'000}, {"arriveTime", wallTime() + 200'000},
        {"massTime", wallTime() - 240'000}, {"massLastTime", 300'000}, {"targetUid", "1000416"},
        {"army", R"({"42300001":500})"}};
    for (auto [key, value] : more.members()) record = record.with(key, value);
    return record;
}

TEST_F(Allies, SeeTheirBattles) {
    callNoRallies();
    auto push = [](const Value& march) { dispatchPush(12002, march); };
    const std::string army =
        R"({"1000207": {"image": 10003, "userName": "Rowan", "army": {"42300001": 900, "42400001": 300}},
                                 "1000208": {"image": 10004, "userName": "Maud", "army": {"42500001": 400}}})";
    const Value knight = marchRecord(
        4, March::blackKnight, "go", {{"uid", "1"}, {"guildId", 0}, {"targetUid", HUGH}, {"toUserName", "Hugh"}});
    // The list of the login comes first and the pushes add to it.
    dispatchPush(14012, {{"actionList", Value::list({knight})}});
    // Arrives in five seconds, long before the others; the end of the test relies on that.
    push(marchRecord(3, March::attack, "go",
        {{"uid", "1000311"}, {"userName", "Gisela"}, {"guildId", 12}, {"guildShortName", "ELM"}, {"image", 10005},
            {"targetUid", HUGH}, {"toUserName", "Hugh"}, {"toGuildShortName", "OAK"},
            {"arriveTime", wallTime() + 5'000}}));
    push(marchRecord(1, March::joinRally, "mass", {{"massActionId", 1}, {"massArmy", army}}));
    push(marchRecord(2, March::attack, "go", {}));
    cls::SceneUnionWar.push(true);
    client.wait(0.5);
    look("war");
    EXPECT_TRUE(client.sees("(ELM)Gisela"));
    EXPECT_TRUE(client.sees("Sets out in 00:01:00"));
    // Several marches share the same lords, so asking once per row or per redraw would exceed the
    // limit.
    EXPECT_LE(std::ranges::count(sent, "GetHeadByUid"), 10) << "each is asked for once";

    client.tap("tab_knights");
    look("knights");
    EXPECT_TRUE(client.sees("Hugh"));
    client.tap("tab_wars");
    robot::tap(client.find("armies"));
    client.wait(0.5);
    look("rally");
    EXPECT_TRUE(client.sees("Leader: (OAK)Rowan"));
    robot::tap(*robot::findLabelled("Rowan"));
    client.wait(0.5);
    look("rally_troops");
    EXPECT_TRUE(client.sees("900"));
    // It sets out, with one more.
    push(marchRecord(1, March::rally, "go", {{"massActionId", 1}, {"massArmy", army}, {"goTime", wallTime()}}));
    client.wait(0.5);
    // 200 seconds are 00:03:20; the last digit is left out, so the check doesn't hang on the exact
    // second.
    EXPECT_TRUE(client.sees("Arrives in 00:03:2"));
    push(marchRecord(1, March::rally, "back", {{"massActionId", 1}, {"massArmy", army}}));
    client.wait(0.5);
    EXPECT_FALSE(client.sees("Leader: (OAK)Rowan"));  // it is over, and so is its screen

    // No push tells of the end of march 3. Once its time of arrival is over, the client must drop
    // it by itself.
    live(7);
    EXPECT_FALSE(std::ranges::count(proxy::unionWarProxy.getData(), 3, &March::id));
}

TEST_F(Allies, RememberTheirBattles) {
    // The sides are stored as JSON text within the record, and the time in milliseconds.
    auto battle = [](int64_t secondsAgo, const char* attacker, int isWin) -> Value {
        const Value sides{{"attackGuildShortName", "OAK"}, {"attackName", attacker}, {"defenseGuildShortName", ""},
            {"defenseName", "Wulfric"}, {"isWin", isWin}};
        return {{"time", wallTime() - secondsAgo * 1000}, {"params", sides.json()}};
    };
    // One record for each unit: 180'000 seconds are 50 hours and give 2 days, 11'100 are a little
    // over 3 hours, and 30 seconds are rounded up to one minute.
    cls::SceneUnionWarRecord.push(
        Value{{"1", battle(180'000, "Hugh", 0)}, {"2", battle(30, "Maud", 1)}, {"3", battle(11'100, "Rowan", 1)}});
    client.wait(0.5);
    look("record");
    EXPECT_TRUE(client.sees("1 min ago"));
    EXPECT_TRUE(client.sees("3 h ago"));
    EXPECT_TRUE(client.sees("2 d ago"));
}

TEST_F(Allies, RideTogether) {
    live(1);
    // wars refers to the proxy's living list and follows each change, while called is a copy that
    // still holds the rally's id and leader when the entry is gone.
    auto& wars = proxy::unionWarProxy.getData();
    ASSERT_EQ(wars.size(), 1u);  // one of them has called the others
    const AllianceMarch called = wars[0];
    callNoRallies();
    cls::SceneUnionWar.push();
    client.wait(0.5);
    robot::tap(client.find("armies"));
    client.wait(0.5);
    look("rally_called");
    EXPECT_FALSE(robot::find("btn_disband"));
    using Composer = Opened<SceneBase, Value, MarchSetup>;
    // Takes the place of the screen for composing troops and keeps what it was opened with. That
    // gives the test the order the client would send, to which it adds the troops and the hero.
    auto composer = standIn<Composer>(cls::SceneTroopMarch);
    tap("free");
    const Value order = std::get<Value>(Composer::last);
    director().pop();
    client.wait(0.5);
    // With no time between the notices, a screen that goes back at each of them would leave the
    // list as well.
    for (int i = 0; i < 2; ++i) fire(notice::UPDATE_WAR);  // two more battles begin at once
    client.wait(0.5);
    EXPECT_TRUE(robot::find("armies")) << "back in the list, and no further";
    const int64_t soldiers = player.army[42300001];
    const Value before = player.figures();
    march(order.with("army", R"({"42300001": 1000})").with("heroCode", 70025));
    ASSERT_EQ(proxy::marchProxy.getCount(), 1);
    EXPECT_EQ(order["size"].num(), server::campaignOf(player).marches.begin()->second.size) << "for the time it takes";
    auto members = [&] {
        std::vector<std::string> uids;
        for (auto& member : wars.at(0).massArmy2) uids.push_back(member.uid);
        return uids;
    };
    live(500);
    // Kept shortly before the rally sets out. Its departure replaces the call by a march of
    // another type, and the members must come through that in the same order.
    const auto gathered = members();
    live(105);
    ASSERT_EQ(wars.size(), 1u);
    EXPECT_EQ(wars[0].type, March::rally);
    EXPECT_GT(wars[0].massArmy2.size(), 2u);
    EXPECT_EQ(members(), gathered) << "in the order in which they have come";
    EXPECT_TRUE(std::ranges::count(wars[0].massArmy2, player.uid, &RallyMember::uid));
    EXPECT_EQ(wars[0].massArmy2.back().uid, called.uid);  // the leader is the last
    live(3000, 5);
    EXPECT_FALSE(std::ranges::count(wars, called.id, &March::id));
    EXPECT_EQ(proxy::marchProxy.getCount(), 0);
    EXPECT_EQ(player.heros.at(70025).status, 0);
    // He has fought and may have lost some, but not all, of the 1000.
    EXPECT_GT(player.army[42300001], soldiers - 1000);
    EXPECT_GT(server.ask("GET_GUILD_RECORDWAR_INFO")["guildAttackRecordMap"].size(), 0u);
    for (auto* deed : {"killingNum", "lossArmyNum"})
        EXPECT_GT(player.figures()[deed].num(), before[deed].num()) << deed << " of a rally that he has joined";
    // Counts the members checked, since the loops would also pass if no mail had any massDetails.
    int told = 0;
    for (Value mail : player.more["mails"])
        for (auto [uid, member] : mail["massDetails"].members()) {
            EXPECT_GT(member["hero"]["level"].num(), 1) << member["name"].text();
            ++told;
        }
    EXPECT_GT(told, 2);
}

TEST_F(Allies, RememberTheBattlesOfEachMember) {
    callNoRallies();
    // The newest battle is at 0, so the raid further down takes the place of his own attack. Its
    // params are text and have to be parsed.
    auto told = [&](size_t number) { return Value::parse(alliance().more["battles"][number]["params"].view()); };
    const server::Lord target = realm().lords["1000421"];
    march({{"type", March::attack}, {"state", "go"}, {"toPosX", target.x}, {"toPosY", target.y}, {"heroCode", 70025},
        {"army", R"({"42300001": 800, "42300003": 800})"}});
    live(900, 5);
    EXPECT_EQ(told(0)["attackName"].text(), player.name);
    EXPECT_EQ(told(0)["defenseName"].text(), target.name);
    server::hasAttacked(player) = true;
    server::sendRaid(player, March::attack);
    live(900, 5);
    EXPECT_EQ(told(0)["defenseName"].text(), player.name);
}

TEST_F(Allies, FollowThePlayersCall) {
    callNoRallies();
    const server::Lord target = realm().lords["1000421"];
    // The call lasts 60'000 milliseconds, one minute, so the thirty seconds below still fall
    // within it. Two kinds of 800 soldiers make the 1,600 on the screen.
    const Value order{{"type", March::joinRally}, {"state", "mass"}, {"toPosX", target.x}, {"toPosY", target.y},
        {"heroCode", 70025}, {"massLastTime", 60'000}, {"army", R"({"42300001": 800, "42300003": 800})"}};
    march(order);
    auto& wars = proxy::unionWarProxy.getData();
    ASSERT_EQ(wars.size(), 1u);
    cls::SceneUnionMass.push(wars[0].id);
    client.wait(0.5);
    EXPECT_TRUE(client.sees("Troops: 1,600/"));
    tap("txt_troops");
    EXPECT_TRUE(client.sees("Swordsmen"));
    live(30);
    EXPECT_GT(wars[0].massArmy2.size(), 1u);
    // Each newcomer changes the list of the rally, and rebuilding it must not close the row he has
    // opened.
    EXPECT_TRUE(client.sees("Swordsmen")) << "what he has opened stays so";
    client.tap("btn_disband");
    live(2);
    EXPECT_FALSE(std::ranges::count(wars, player.uid, &March::uid));
    EXPECT_FALSE(robot::find("btn_disband"));
    // Disbanded before it set out, the rally brings all of his soldiers back. The same order is
    // then given again and this time left to run to its battle.
    EXPECT_EQ(player.army[42300003], 900);

    march(order);
    const int64_t food = player.food;
    live(900, 5);
    EXPECT_FALSE(std::ranges::count(wars, player.uid, &March::uid));
    EXPECT_EQ(player.heros.at(70025).status, 0);
    const Value battle = alliance().more["battles"][0];
    EXPECT_EQ(Value::parse(battle["params"].view())["isWin"].num(), 1);
    EXPECT_GT(player.food, food);
}

TEST_F(Allies, AreHeardOfAfterALookAbroad) {
    callNoRallies();
    const server::Lord target = realm().lords["1000421"];
    march({{"type", March::attack}, {"state", "go"}, {"toPosX", target.x}, {"toPosY", target.y}, {"heroCode", 70025},
        {"army", R"({"42300001": 800})"}});
    auto calls = [] { return std::ranges::count(proxy::unionWarProxy.getData(), March::joinRally, &March::type); };
    for (const char* back : {"World_Get_Items", "SYN_LOCALIZE_PLAYER_INFO"}) {  // to the kingdom's map, into the city
        // Emptied by hand, so that a call seen later can only have come with the way back.
        proxy::unionWarProxy.clear();
        // Another kingdom, 2, is looked at. The allies may call meanwhile, but the client must not
        // hear of it until it returns, by either of the two requests.
        server.ask("World_Get_Items", {{"x", 300}, {"y", 300}, {"toSid", 2}});
        alliance().more.set("rallyTurn", 0);
        live(1);
        EXPECT_EQ(calls(), 0) << "the kingdom's marches aren't shown there";
        server.ask(back, {{"x", 300}, {"y", 300}});
        live(1);
        EXPECT_EQ(calls(), 1) << back;
        // His own march is told again as well; taking its soldiers off a second time would leave
        // the client with fewer than the server.
        EXPECT_EQ(proxy::armsProxy.getArmsHave(42300001), player.army[42300001]) << "his soldiers have left once";
    }
}

TEST_F(Allies, AttackOneNeighbourAfterTheOther) {
    // A rally is seen again minute after minute. Its time of call as the key keeps it single, and
    // overwriting it leaves the latest record, the one with the result.
    std::map<int64_t, Value> rallies;  // by the time of the call
    for (int minute = 0; minute < 10 * 60; ++minute) {
        live(60, 60);
        for (auto [id, rally] : alliance().more["rallies"].members())
            rallies[rally["lead"]["massTime"].num()] = rally["lead"];
    }
    EXPECT_GE(rallies.size(), 5u) << "one an hour or two";
    std::map<std::string, int> raids;
    size_t won = 0;
    for (auto& [time, lead] : rallies) {
        // The increment comes first, so this raid is included in the limit of four for one target.
        EXPECT_LE(++raids[lead["target"].text()], 4) << lead["target"].text();
        won += lead["resultState"].num() == server::won;
    }
    EXPECT_GT(won, rallies.size() / 2) << "they attack whom they may beat";
}

TEST_F(Allies, MeetWhereTheirLeaderIsNow) {
    callNoRallies();
    const server::Lord target = realm().lords["1000421"];
    march({{"type", March::joinRally}, {"state", "mass"}, {"toPosX", target.x}, {"toPosY", target.y},
        {"heroCode", 70025}, {"massLastTime", 60'000}, {"army", R"({"42300001": 800})"}});
    live(7);
    // He moves while the others are riding to him. Both the rally's start and the goal of those on
    // their way must follow to 389.
    server.ask("World_Migrate", {{"toPosX", 389}, {"toPosY", 405}});
    live(2);
    auto& wars = proxy::unionWarProxy.getData();
    EXPECT_EQ(wars.at(0).fromPosX, 389);
    EXPECT_GT(wars[0].massArmy2.size(), 0u);
    auto coming = server.ask("GET_ALL_UNION_WARINFO")["actionList"];
    // The first march is the player's call; the next one is that of somebody who comes to join.
    const auto marches = readMarches(coming);
    ASSERT_GT(marches.size(), 1u) << "somebody is on his way";
    EXPECT_EQ(marches[1].toPosX, 389);
    // The minute of the call is over, so it has become a rally, and it starts from the new place.
    live(60);
    ASSERT_EQ(wars.at(0).type, March::rally);
    EXPECT_EQ(wars[0].fromPosX, 389);
    EXPECT_GT(wars[0].massArmy2.size(), 1u);
}

TEST_F(Allies, LeaveARallyOnItsWay) {
    constexpr int RALLY_HORN = 200006, MESSENGER = 200004;
    live(1);
    callNoRallies();
    auto& wars = proxy::unionWarProxy.getData();
    const AllianceMarch called = wars.at(0);
    // Lords without an alliance become members too, so that more would join than there is room
    // for.
    for (auto& [uid, lord] : realm().lords)
        if (!server::allianceOf(uid)) alliance().members[uid] = {};
    live(60);
    EXPECT_EQ(wars.at(0).massArmy2.size(), 5u) << "their War Banner has eight places";
    // What ties this march to the rally is massActionId; the place is where the leader's castle
    // stands.
    const Value order{{"type", March::joinRally}, {"state", "go"}, {"toPosX", called.fromPosX},
        {"toPosY", called.fromPosY}, {"massActionId", called.massActionId}, {"army", R"({"42300001": 1000})"},
        {"heroCode", 70025}};
    // Names the rally's march rather than his own, and buys the item in the same step, so gold
    // shows whether it was used.
    auto recall = [&](int item) {
        return server
            .ask("World_Recall", {{"actionId", called.id}, {"code", item}, {"isPurchaseAndUse", 1}})["feedback"]
            .num();
    };
    march(order);
    // With the 62 seconds before, 607 have passed and the rally is on its way. From there the
    // messenger is refused and costs nothing, while the horn brings him home for 200 gold.
    live(545);
    const int64_t gold = player.gold;
    EXPECT_NE(recall(MESSENGER), 1000);
    EXPECT_EQ(player.gold, gold);
    EXPECT_EQ(recall(RALLY_HORN), 1000);
    EXPECT_EQ(player.gold, gold - 200);
    live(1);
    // Only he has left: at(0) also demands that the rally itself goes on.
    EXPECT_FALSE(std::ranges::count(wars.at(0).massArmy2, player.uid, &RallyMember::uid));
    live(300, 5);
    EXPECT_EQ(player.army[42300001], 1200);
}

TEST_F(Allies, GoHomeWhenTheirLeaderIsSentAway) {
    live(1);
    callNoRallies();
    auto& wars = proxy::unionWarProxy.getData();
    const AllianceMarch called = wars.at(0);
    march({{"type", March::joinRally}, {"state", "go"}, {"toPosX", called.fromPosX}, {"toPosY", called.fromPosY},
        {"massActionId", called.massActionId}, {"army", R"({"42300001": 1000})"}, {"heroCode", 70025}});
    live(20);  // they have hardly left
    // Without its leader the rally has to end for everybody. The player's troops have ridden about
    // twenty seconds, so thirty are enough for the way back.
    alliance().members.erase(called.uid);
    live(2);
    EXPECT_TRUE(wars.empty());
    live(30);
    EXPECT_EQ(player.army[42300001], 1200);
}

TEST_F(Allies, SpareWhoHasJoinedThem) {
    constexpr int ALLIED = 3110121;
    callNoRallies();
    const server::Lord target = realm().lords["1000421"];
    const Value order{{"toPosX", target.x}, {"toPosY", target.y}, {"army", R"({"42300001": 500})"}};
    march(order.with("type", March::attack).with("heroCode", 70019));
    march(order.with("type", March::joinRally)
              .with("state", "mass")
              .with("massLastTime", 60'000)
              .with("heroCode", 70025));
    // The target becomes an ally with both an attack and a rally against him under way. Each must
    // turn back and send a mail of its own, which makes two.
    server::join(alliance(), target.uid);
    live(900, 5);
    int told = 0;
    for (Value mail : player.more["mails"]) told += mail["content"].num() == ALLIED;
    EXPECT_EQ(told, 2);
    EXPECT_EQ(player.army[42300001], 1200) << "nobody has fought";
}

TEST_F(Allies, DefendEachOther) {
    const server::Lord friendly = realm().lords[ROWAN];
    const int64_t soldiers = player.army[42300001];
    march({{"type", March::reinforce}, {"toPosX", friendly.x}, {"toPosY", friendly.y}, {"heroCode", 70025},
        {"army", R"({"42300001": 500})"}});
    live(400, 5);
    ASSERT_EQ(proxy::marchProxy.getCount(), 1);
    // Points into the proxy, so it shows the march as it is after each push; it must not be used
    // once the march is over.
    const March* there = proxy::marchProxy.getMyActions()[0];
    EXPECT_EQ(there->state, "aid");
    // friendly is a copy with the old place, which is why the goal is expected at friendly.x + 9.
    realm().lords[ROWAN].x += 9;
    live(1);
    EXPECT_EQ(there->toPosX, friendly.x + 9) << "they live where he does";
    Value fight;
    // Whether Rowan is raided depends on the turn, so up to a hundred turns, 36 apart, are tried
    // until a mail names the player among the defenders.
    for (int turn = 6; !fight && turn < 36 * 100; turn += 36) {
        player.more.set("allianceLife", {{"turn", turn}, {"time", 0}});
        server::liveOn(player);
        for (Value mail : player.more["mails"])
            if (mail["enemyDetails"][player.uid]) fight = mail;
    }
    EXPECT_EQ(fight["mUid"].text(), ROWAN) << "they defend him";
    EXPECT_EQ(fight["isAttack"].num(), 0);
    // The losses are read from the march that stands there. The mail must tell the same number,
    // and exactly the rest must come home later.
    const int64_t hurt = 500 - server::campaignOf(player).marches.begin()->second.army[42300001];
    EXPECT_EQ(fight["enemyDetails"][player.uid]["army"]["42300001"]["survival"].num(), 500 - hurt);
    server.ask("World_Go_Home", {{"actionId", there->id}});
    live(400, 5);
    EXPECT_EQ(player.army[42300001], soldiers - hurt);

    auto troops = [&] {
        int64_t troops = 0;
        for (Value each : server.ask("Building_Get_Aid_Info")["aidInfo"])
            for (auto [code, num] : each["army"].members()) troops += num.num();
        return troops;
    };
    std::vector<Value> fallen;
    // Gives each helper a remnant of nine soldiers of one kind. Fresh troops have several kinds,
    // so a size above 1 below proves that the remnants were replaced.
    for (auto& [uid, member] : alliance().members) fallen.push_back({{"uid", uid}, {"army", {{"42300001", 9}}}});
    player.more.set("aid", Value::list(fallen));
    live(4 * 3600, 600);
    EXPECT_GT(troops(), 0) << "others come as long as there are places";
    for (Value each : server.ask("Building_Get_Aid_Info")["aidInfo"])
        EXPECT_GT(each["army"].size(), 1u) << "hardly anybody is left of " << each["uid"].text();
    // Those who come must still fit into the room that his embassy and buffs give.
    EXPECT_LE(troops(), marching::alliedRoom(player.levelOf(building::embassy), player.buffs()));
}

TEST_F(Allies, HaveNoTroopsOfThePlayerWhereHeHasSentNone) {
    // Tries a hundred places for the player, as one alone might miss him among the defenders by
    // chance.
    for (int x = 0; x < 100; ++x) {
        realm().lords[player.uid].x = x;
        EXPECT_FALSE(
            std::ranges::count(server::garrisonOf(realm().lords[ROWAN]).fighters, player.uid, &server::Fighter::uid));
    }
}

TEST_F(Allies, TakeInAsManyAsTheEmbassyHolds) {
    // A reference, since the castle is made smaller below and the server has to see it.
    server::Lord& friendly = realm().lords[ROWAN];
    const Value order{{"type", March::reinforce}, {"toPosX", friendly.x}, {"toPosY", friendly.y}, {"heroCode", 70025},
        {"army", R"({"42300001": 500})"}};
    auto troops = [&] {
        return server.ask("Guild_Get_BuildingLv", {{"buildingCode", building::embassy}, {"fid", ROWAN}})["totalAidArmy"]
            .num();
    };
    const int64_t before = troops();
    march(order);
    EXPECT_EQ(troops(), before + 500);
    friendly.castleLevel = 3;  // too small for an embassy
    // The hero is still away with the first march. Set free by hand, he can't be the reason for
    // the refusal, which leaves the missing embassy.
    player.heros.at(70025).status = 0;
    EXPECT_THROW(march(order), server::Refused);
}

TEST_F(Allies, TakeTheirTroopsHomeWhenTheyPart) {
    live(2);
    EXPECT_EQ(server.ask("Building_Get_Aid_Info")["aidInfo"][0]["name"].text(), "Rowan");
    const server::Lord friendly = realm().lords[ROWAN];
    march({{"type", March::reinforce}, {"toPosX", friendly.x}, {"toPosY", friendly.y}, {"heroCode", 70025},
        {"army", R"({"42300001": 500})"}});
    live(400, 5);
    ASSERT_EQ(proxy::marchProxy.getMyActions().at(0)->state, "aid");
    // Ends the help in both directions: his soldiers leave Rowan and come home, and Rowan's leave
    // him.
    server.ask("Guild_Quit");
    live(400, 5);
    EXPECT_EQ(player.army[42300001], 1200);
    EXPECT_EQ(server.ask("Building_Get_Aid_Info")["aidInfo"].size(), 0u);
}

TEST_F(Allies, GoHomeWhenTheyLeaveTheAlliance) {
    live(1);
    callNoRallies();
    const AllianceMarch called = proxy::unionWarProxy.getData().at(0);
    march({{"type", March::joinRally}, {"state", "go"}, {"toPosX", called.fromPosX}, {"toPosY", called.fromPosY},
        {"massActionId", called.massActionId}, {"army", R"({"42300001": 1000})"}, {"heroCode", 70025}});
    ASSERT_EQ(player.heros.at(70025).status, 2);
    // Removed from the list without any command, so the server must notice by itself, as time
    // passes, that he no longer belongs to the rally.
    alliance().members.erase(player.uid);
    live(900, 5);
    EXPECT_EQ(player.heros.at(70025).status, 0);
    EXPECT_EQ(player.army[42300001], 1200);
}

TEST_F(Allies, CompeteInFiveStages) {
    proxy::eventProxy.initGuildLimitComp([] {});
    const Value stages = proxy::eventProxy.tempAlliLimitedComp, total = proxy::eventProxy.tempAlliLimitedCompReward;
    ASSERT_EQ(stages.size(), 5u);
    // Rewards are separated by semicolons, each a code or name and its amount after a comma.
    EXPECT_EQ(stages[0]["rewards"].text(), "200028,1;200200,3;gold,200");
    auto prizesOfFirst = [](const Value& row) {
        // The places are separated by bars, so the text before the first one holds the prizes of
        // the winner. Nine bars make ten places.
        const std::string_view places = row["rankreward1"].view();
        return readRewards(places.substr(0, places.find('|')));
    };
    EXPECT_EQ(std::ranges::count(stages[0]["rankreward1"].text(), '|'), 9);  // ten places
    EXPECT_EQ(prizesOfFirst(stages[0]).size(), 4u);
    EXPECT_EQ(prizesOfFirst(total[0]).size(), 5u);
}
