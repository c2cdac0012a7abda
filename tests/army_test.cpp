/*
 * Plays the training, hospital and troop scenes as a user would, by taps, typing and drags, and
 * compares what the screen shows with the proxies and the server's player. Tests usually change
 * `player` first, call login() to bring that state to the client, and then open a scene or popup.
 * Replies normally come at once, but with `isSlow` set they are kept in `late` until the test runs
 * them, which lets a test leave a scene before its answer arrives. The first test needs no scene
 * and asks the training rules directly.
 */
#include "model/army.h"

#include "city/jobs.h"
#include "engine/button.h"
#include "engine/listview.h"
#include "model/buff.h"
#include "model/global.h"
#include "model/hospital.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/training.h"
#include "tables/bonuses.h"
#include "tests/play.h"
#include "ui/doors/army.h"
#include "ui/format.h"
#include "ui/popups/alert.h"

using proxy::armsProxy, proxy::buildingProxy, proxy::healProxy, proxy::userProxy;

namespace {
// The stable is already at work for the default player, so orders are placed at the barracks and
// the traps, and the stable serves for the busy view.
constexpr int STABLE = 5, BARRACKS = 6, TRAPS = 12, HOSPITAL = 27, HOSPITAL_2 = 32;
constexpr int MILITIA = 42300001, SWORDSMAN = 42300002, HORSEMAN = 42400001;

class Army : public Play {
protected:
    // Gives each test a running scene for the popups and pushed scenes to open over.
    Army() { client.show<SceneBase>(); }

    // Opens the training popup for a site, with the request name that suits it: traps are made,
    // soldiers are trained. The callback only counts, so `ordered` tells how many orders went
    // through.
    void train(int site) {
        cls::NodeTrain.show(
            site, site == TRAPS ? "Building_Fortress_Make" : "Building_Training", [this](const Value&) { ++ordered; });
        // Lets the popup finish opening before a test reads or taps it.
        client.wait(1);
    }
    // Searches the running scene, so it turns false as soon as the popup has closed.
    bool isTraining() { return director().running()->seek("NodeTrain"); }

    int ordered = 0;
};
}  // namespace

TEST(Training, EachKindHasItsBuffs) {
    auto asked = [](int code) {
        std::set<int> codes;
        // The callback stands in for the player's buffs: it notes each code it is asked for and
        // answers 0.0, so the set holds what the rules look up for this kind and nothing else.
        training::seconds(config::tempArms[code], 1, {}, [&codes](int buff) { return codes.insert(buff), 0.0; });
        return codes;
    };
    using Codes = std::set<int>;
    EXPECT_EQ(asked(42300001), (Codes{8029, 8237, 8338, 8355, 8346}));
    EXPECT_EQ(asked(42400007), (Codes{8029, 8241, 8249, 8339, 8347, 8300}));
    EXPECT_EQ(asked(42500010), (Codes{8029, 8244, 8256, 8344, 8348, 8300}));
    EXPECT_EQ(asked(42600008), (Codes{8029, 8242, 8258, 8342, 8355, 8349}));
    EXPECT_EQ(asked(41600011), (Codes{8026, 8338, 8350, 8300}));
    const Buff more = Buffs{{8335, 7}, {8336, 9}, {buff::trainingPlaces, 100}};
    // Each kind takes its own capacity buff and skips the other's: 42500001 counts the 7 of 8335
    // and 41600001 the 9 of 8336, while the 100 of trainingPlaces goes to both. With an empty list
    // the 20 and 40 fall away and the base of 10 stays.
    EXPECT_EQ(training::most(config::tempArms[42500001], {1, 2}, more), 10 + 20 + 40 + 7 + 100);
    EXPECT_EQ(training::most(config::tempArms[41600001], {}, more), 10 + 9 + 100);
}

TEST_F(Army, SoldiersAreTrained) {
    player.research[700300] = 1;
    login();
    train(BARRACKS);
    look("train");
    EXPECT_TRUE(client.sees(text(103503)));  // the best that level 11 opens
    const int64_t most = proxy::trainProxy.getMaxCapacity();
    EXPECT_EQ(read("edit_count"), std::to_string(most));
    // A typed count is held between 1 and the capacity: 0 becomes 1 and 999999 becomes `most`. The
    // 50 must come last, because the order below is placed with it.
    const std::pair<std::string, std::string> typings[] = {{"0", "1"}, {"999999", std::to_string(most)}, {"50", "50"}};
    for (auto& [typed, count] : typings) {
        client.type("edit_count", typed);
        // Ends the typing, after which the field shows the corrected count.
        director().setTyping(nullptr);
        client.wait();
        EXPECT_EQ(read("edit_count"), count);
    }
    // Read before the tap, since the popup closes with the order and takes its texts along.
    const std::string time = read("text_time");
    const int64_t food = userProxy.stock(resource::food);
    client.tap("btn_train");
    EXPECT_FALSE(isTraining());
    EXPECT_EQ(ordered, 1);
    // MILITIA + 3 is the kind the popup chose by itself, so the cost is 50 times the food of
    // 42300004.
    EXPECT_EQ(userProxy.stock(resource::food), food - 50 * config::tempArms[MILITIA + 3].food);
    auto* hall = buildingProxy.getBuilding(BARRACKS);
    EXPECT_EQ(hall->status, building::working);
    // The time promised in the popup must equal the length of the job that was really begun.
    EXPECT_EQ(clockText(hall->trainningEndTime - hall->trainningBeginTime), time);

    train(BARRACKS);
    look("train_busy");
    EXPECT_FALSE(shows("btn_train"));
    client.tap("btn_speedUp");
    EXPECT_FALSE(isTraining());
    // Speeding up ends the job on the server too, not just in the client's view.
    EXPECT_LE(player.at(BARRACKS)->job.end, server::now());
}

TEST_F(Army, GoldTrainsAtOnce) {
    for (int site : {BARRACKS, TRAPS}) {
        train(site);
        if (site == TRAPS) look("train_traps");
        const int64_t gold = userProxy.stock(resource::gold), price = std::stoll(read("text_gold"));
        // Soldiers and traps are added together so that one check fits both sites.
        const int64_t before = armsProxy.getAvailableArmsTotalNum() + armsProxy.getAvailableTrapsTotalNum();
        client.type("edit_count", "20");
        const int64_t less = std::stoll(read("text_gold"));
        // Holds only while the count offered at first is above 20.
        EXPECT_LT(less, price);
        client.tap("btn_trainNow");
        // The first tap merely asks; gold is taken after btn_ok.
        EXPECT_EQ(userProxy.stock(resource::gold), gold);
        client.tap("btn_ok");
        EXPECT_EQ(userProxy.stock(resource::gold), gold - less);
        EXPECT_EQ(armsProxy.getAvailableArmsTotalNum() + armsProxy.getAvailableTrapsTotalNum(), before + 20);
    }
}

TEST_F(Army, GoldPaysWhatIsMissing) {
    // Too little for the count offered, so the order stops at a question and nothing is sent until
    // the trade is accepted.
    player.food = 100;
    login();
    train(BARRACKS);
    client.tap("btn_train");
    EXPECT_TRUE(client.sees(text(102177)));
    EXPECT_EQ(ordered, 0);
    client.tap("btn_trade");
    EXPECT_EQ(ordered, 1);
    // The 100 in stock are used up first and gold covers the rest.
    EXPECT_EQ(userProxy.stock(resource::food), 0);
}

TEST_F(Army, ALockedKindTellsWhatOpensIt) {
    train(STABLE);  // busy
    EXPECT_TRUE(shows("btn_speedUp"));
    const Rect strip = client.find("strip").windowBox();
    // A point 104 to the right of the strip's middle, which hits the kind next to the chosen one.
    const Vec2 next{strip.x + strip.width / 2 + 104, strip.y + 60};
    robot::tap(next);
    client.wait(0.5);
    look("train_locked");
    EXPECT_TRUE(client.sees(text(102119, text(config::tempBuilding[building::stable].name), 13)));
    EXPECT_FALSE(shows("btn_speedUp"));
    // Dragging 120 to the right brings back the kind before, and with it the busy view.
    robot::drag({300, 700}, {420, 700});  // on the stage
    client.wait(0.5);
    look("train_dragged");
    EXPECT_TRUE(shows("btn_speedUp"));
}

TEST_F(Army, ALateReplyStillCounts) {
    train(BARRACKS);
    isSlow = true;
    client.tap("btn_train");
    // The second tap falls while the first request is still unanswered and must not send another.
    client.tap("btn_train");
    EXPECT_EQ(late.size(), 1u);
    director().back();
    client.wait();
    // The popup is gone by now, yet its reply must still run the callback and bring stocks and
    // building up to date.
    late.front()();
    EXPECT_EQ(ordered, 1);
    EXPECT_EQ(userProxy.stock(resource::food), player.food);
    EXPECT_EQ(buildingProxy.getBuilding(BARRACKS)->status, building::working);
}

TEST_F(Army, TheHospitalHealsWhatIsChosen) {
    // The second hospital is upgrading while the first one heals, to show that the two jobs keep
    // their states and their calls for help apart.
    server::Building& rising = *player.at(HOSPITAL_2);
    rising.status = building::upgrading;
    rising.canAskForHelp = true;
    player.wounded = {{MILITIA, 120}, {HORSEMAN, 30}};
    // Healing takes half the food of training. Multiplying by 100 first keeps the halving exact.
    player.food = 100 * config::tempArms[MILITIA].food / 2;  // for 100 of the first kind
    login();
    int begun = 0;
    auto open = [&] {
        cls::SceneHospital.push([&] { ++begun; });
        client.wait(0.5);
    };
    open();
    look("hospital");
    // Joins the chosen count of each row with a space after it, so 100 and 0 read "100 0 ".
    auto counts = [&] {
        std::string all;
        auto& list = static_cast<ListView&>(client.find("list_wounded"));
        for (int i = 0; i < list.rowCount(); ++i) all += list.row(i)->find("edit_count").shownText() + " ";
        return all;
    };
    EXPECT_EQ(counts(), "100 0 ");
    // One food short of 100 soldiers pays for 99, as the count is rounded down.
    userProxy.setStock(resource::food, player.food - 1);  // the army eats
    stateChanged();
    client.wait();
    EXPECT_EQ(counts(), "99 0 ");
    userProxy.setStock(resource::food, player.food);
    // With a choice already made, the button clears it; from an empty choice it selects what the
    // stocks allow.
    client.tap("btn_selectAll");
    EXPECT_EQ(counts(), "0 0 ");
    userProxy.setStock(resource::food, 0);
    client.tap("btn_selectAll");
    EXPECT_TRUE(client.sees(text(-2005)));
    userProxy.setStock(resource::food, player.food);
    EXPECT_EQ(read("text_gold"), "0");
    // Nothing is chosen, so no one is healed and all 120 + 30 remain wounded.
    client.tap("btn_heal");
    EXPECT_EQ(healProxy.getTotalWoundedNum(), 150);
    client.tap("btn_selectAll");
    // The text lands in the second row and is cut to its 30 wounded, although selecting all had
    // left that row at 0.
    client.type("edit_count", "500");
    EXPECT_EQ(counts(), "100 30 ");
    director().setTyping(nullptr);
    client.type("edit_count", "0");
    EXPECT_EQ(counts(), "100 0 ");
    player.wounded[SWORDSMAN] = 10;  // a march comes home
    dispatchPush(Push::strength, {{"wounded", server::toValue(player.wounded)}});
    client.wait();
    // The new kind gets a row between the two others, starting at 0, and the choice of 100
    // survives the refresh.
    EXPECT_EQ(counts(), "100 0 0 ");

    isSlow = true;
    client.tap("btn_heal");
    look("hospital2");
    // An assertion that stops the test, since late.front() on an empty list would be undefined.
    ASSERT_EQ(late.size(), 1u);
    director().back();
    client.wait(0.5);
    late.front()();
    isSlow = false;
    EXPECT_EQ(begun, 1);
    // 120 + 10 + 30 wounded less the 100 chosen.
    EXPECT_EQ(healProxy.getTotalWoundedNum(), 60);
    EXPECT_EQ(buildingProxy.statusAt(HOSPITAL), building::working);
    EXPECT_EQ(buildingProxy.statusAt(HOSPITAL_2), building::upgrading);
    EXPECT_GT(healProxy.getTreatEndTime(), proxy::now());

    jobs::askForHelp(HOSPITAL);
    EXPECT_FALSE(buildingProxy.getBuilding(HOSPITAL)->canAskForHelp);
    EXPECT_TRUE(buildingProxy.getBuilding(HOSPITAL_2)->canAskForHelp && rising.canAskForHelp) << "with its rise";
    // Ends the upgrade while the healing still runs. The hospital then joins that job, for which
    // help has already been asked, so it can't ask again.
    server.ask("Building_Upgrade_SpeedUp", {{"id", rising.id}});
    EXPECT_EQ(rising.status, building::working) << "it helps to heal";
    EXPECT_FALSE(rising.canAskForHelp);
}

TEST_F(Army, GoldHealsAtOnce) {
    const int64_t soldiers = armsProxy.getAvailableArmsTotalNum(), wounded = healProxy.getTotalWoundedNum(),
                  gold = userProxy.stock(resource::gold);
    cls::SceneHospital.push();
    client.wait(0.5);
    const int64_t price = std::stoll(read("text_gold"));
    client.tap("btn_healNow");
    client.wait(0.5);
    EXPECT_FALSE(cls::SceneHospital.isRunning());
    EXPECT_EQ(userProxy.stock(resource::gold), gold - price);
    // All the wounded were chosen on opening, so all of them return to the army.
    EXPECT_EQ(armsProxy.getAvailableArmsTotalNum(), soldiers + wounded);
    EXPECT_EQ(healProxy.getTotalWoundedNum(), 0);

    cls::SceneHospital.push();
    client.wait(0.5);
    look("hospital_empty");
    EXPECT_EQ(read("txt_num"), "Wounded: 0/7,500");
    EXPECT_TRUE(shows("empty"));
    // With no one to heal the tap does nothing and the scene stays open.
    client.tap("btn_healNow");
    EXPECT_TRUE(cls::SceneHospital.isRunning());
}

TEST_F(Army, BonusesDontCheapenTheHealingOfWhoIsAided) {
    // Opens a fresh hospital scene on each call, so the time and price are worked out anew from
    // the current buffs and aid levels.
    auto offer = [this] {
        cls::SceneHospital.push();
        client.wait(0.5);
        return std::pair(read("txt_time"), read("text_gold"));
    };
    proxy::buffProxy.setData({});
    const auto [time, price] = offer();
    proxy::buffProxy.setData({{"8016", 3}});
    // Equal bounds at the player's own level make him one who is aided.
    global.aidMinLevel = global.aidMaxLevel = userProxy.getLevel();
    EXPECT_NE(time, "00:00:03");
    // Under aid the price is the one without buffs; once the aid is off, the same buff does change
    // it.
    EXPECT_EQ(offer(), std::pair(std::string("00:00:03"), price));
    global.aidMinLevel = global.aidMaxLevel = 0;
    EXPECT_NE(offer().second, price);
}

TEST_F(Army, TheOverviewLeadsToAnUpgrade) {
    cls::SceneTroopDetailsNew.push();
    client.wait(0.5);
    look("troops");
    auto& list = static_cast<ListView&>(client.find("list"));
    std::vector<size_t> tiles;  // after the summary and the heading, each family begins a row
    for (int i = 2; i < list.rowCount(); ++i) tiles.push_back(list.row(i)->children().size());
    EXPECT_EQ(tiles, (std::vector<size_t>{2, 2, 1, 1, 1, 2}));  // the fifth: the heading of the traps

    Node& infantry = *list.row(2);
    EXPECT_TRUE(infantry.children().front()->find("canUp").visible());
    const int64_t before = armsProxy.getArmsHave(MILITIA);
    // The last tile of the infantry row is the militia, as the count of MILITIA checked below
    // shows.
    robot::tap(*infantry.children().back());
    client.wait(0.3);
    client.tap("btn_upgrade");
    client.wait(0.3);
    look("rank_up");
    client.type("edit_count", "10");
    client.tap("btn_use");
    client.wait(0.5);
    EXPECT_FALSE(cls::SceneTroopDetailsNew.isRunning());
    EXPECT_EQ(armsProxy.getArmsHave(MILITIA), before - 10);
    // An upgrade of soldiers occupies the barracks like training does.
    EXPECT_EQ(buildingProxy.statusAt(BARRACKS), building::working);
}

TEST_F(Army, TheListOffersWhatCanBeDone) {
    cls::SceneTroopDetails.push();
    client.wait(1);
    look("trooplist");
    for (int i = 0; i < 3; ++i) {  // who comes for the first time is shown round
        client.tap("txt_content");
        client.wait(1);
    }
    auto& list = static_cast<ListView&>(client.find("listview"));
    robot::tap(list.row(1)->find("img_troops"));
    client.wait(0.3);
    look("choice");
    client.tap("btn_fire");
    client.type("edit_count", "200");
    client.tap("btn_use");
    client.tap("btn_ok");
    client.wait(0.3);
    EXPECT_EQ(armsProxy.getArmsHave(MILITIA), 1000);
    // Dismissing 200 soldiers gives no food back.
    EXPECT_EQ(userProxy.stock(resource::food), player.food);
}
