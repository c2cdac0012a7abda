// Screens of earlier versions and of the other edition, which no button opens.
#include "link/settings.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/hospital.h"
#include "model/mail.h"
#include "server/mail/mail.h"
#include "tests/play.h"
#include "ui/doors/army.h"
#include "ui/doors/mail.h"
#include "ui/doors/world.h"
#include "ui/screen.h"
#include "world/airlift.h"
#include "world/menu.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <regex>

using namespace proxy;

// The constructor puts a plain scene on the client, so that the popups, layers and scenes opened
// by the tests have something to stand on.
class Earlier : public Play {
protected:
    Earlier() { client.show<SceneBase>(); }

    // Hands the mail to the server's player. The client learns of it only when it loads or is
    // pushed to, which is why the tests clear the waiting pushes and call emailProxy.load()
    // themselves.
    void deliver(const char* type, const Value& mail) { server::deliver(player, type, mail); }
    void choose(const std::string& words) {
        Node* node = robot::findLabelled(words);
        // This assertion leaves choose() alone, not the test that called it; what it spares is the
        // tap on a null node. The words are added so that the failure tells which label was
        // sought.
        ASSERT_TRUE(node) << words;
        robot::tap(*node);
        client.wait(0.2);
    }
};

// All that ui/doors names. Those without a screen say so themselves.
TEST_F(Earlier, EveryDoorOpens) {
    deliver("mailAJiaSha", {{"title", "For you"}, {"content", "x"}});
    deliver("mailWar", {{"isAttack", 1}, {"isWin", 1}});
    server.pushes.clear();
    emailProxy.load();
    // Some screens take a building's site and others its id, hence two helpers. Both follow the
    // found building at once, so they serve only for codes the player has built.
    auto site = [](int code) { return Value::list({buildingProxy.getBuildingByCode(code)->location}); };
    auto building = [](int code) { return Value::list({buildingProxy.getBuildingByCode(code)->id}); };
    // The id is given by the server, so the letter has to be delivered and loaded above before it
    // can be read here.
    const Value letter = Value::list({emailProxy.getData({"mailAJiaSha"}).at(0)->id});
    constexpr int SOLDIER = 42300001, HERO = 70019, ITEM = 200001;
    // What a screen can't do without; all others open by themselves.
    const std::map<std::string, Value> arguments = {
        {"NodeBuild", Value::list({1})},
        {"NodeUpgrade", site(building::castle)},
        {"NodeDetails", site(building::castle)},
        {"NodeDetails_backup", site(building::castle)},
        {"NodeTrain", site(building::barracks)},
        {"PopupSpeedUp", building(building::castle)},
        {"PopupSpeedUpGoods", building(building::castle)},
        {"SceneCityIncome", Value::list({building::farm})},
        {"PopupHeroInfo", Value::list({HERO, 12})},
        {"PopupHeroDetails", Value::list({HERO, 12, HERO})},
        {"PopupAlert_ArmyInfo", Value::list({SOLDIER, Value::list({SOLDIER})})},
        {"PopupAlert_ArmyFired", Value::list({SOLDIER})},
        {"PopupAlert_ArmyUpgrade", Value::list({SOLDIER})},
        {"PopupHealDismiss", Value::list({SOLDIER})},
        {"LayerGoodItem", Value::list({ITEM})},
        {"GoodsUseItem", Value::list({ITEM, 5})},
        {"GoodsBuyItem", Value::list({ITEM, 5})},
        {"PopupBuyItem", Value::list({ITEM})},
        {"PopupGetItem", Value::list({ITEM, 5})},
        {"RewardBox", Value::list({1})},
        {"PopupFortressCondition", Value::list({1})},
        {"SceneOutUnion", letter},
    };
    // The second group is the name in quotes: from Abc{"Def"} it takes Def, the word by which
    // openDoor finds the screen. What stands before the brace is matched but not used.
    const std::regex doors(R"~((\w+)\{"(\w+)"\})~");
    std::vector<std::string> names;
    // The path is relative, so the test has to run from the top of the source tree; elsewhere the
    // iterator throws.
    for (auto& feature : std::filesystem::directory_iterator("src/ui/doors")) {
        std::ifstream header(feature.path());
        for (std::string line; std::getline(header, line);)
            if (line.find("DoorTo<Node") == line.npos)  // others hold what these make
                for (std::sregex_iterator door(line.begin(), line.end(), doors), end; door != end; ++door)
                    names.push_back((*door)[2]);
    }
    // A directory is listed in no fixed order. Sorting keeps the sequence of screens, and so what
    // one may leave behind for the next, the same on each machine.
    std::sort(names.begin(), names.end());
    std::string missing;
    int opened = 0;
    for (auto& name : names) {
        SCOPED_TRACE(name);
        // A screen opened earlier may have replaced the map. It is pushed again only when it is
        // gone, which spares building the world for each name.
        if (!TileMenus::live()) {  // some lie over the map
            director().clear();
            cls::SceneWorld.push(WorldVisit{});
            client.wait(0.1);
        }
        auto given = arguments.find(name);
        try {
            // A name without an entry in the map gets an empty Value. A door that returns false is
            // merely noted for the line printed at the end, while an exception fails the test but
            // lets the remaining names have their turn.
            if (openDoor(name, given == arguments.end() ? Value() : given->second)) ++opened;
            else missing += " " + name;
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
        client.wait(0.5);
        look(name);
        closeAllLayers();
        client.wait();
    }
    // Guards the search itself: if the headers moved or the pattern no longer matched them, the
    // loop would have nothing to open and would pass without a word.
    EXPECT_GT(opened, 200);
    std::cout << "Without a screen:" << missing << "\n";
}

TEST_F(Earlier, OneRowStandsForAllReportsOfAKind) {
    // The three reports are lost, won and lost (i % 2 gives 0, 1, 0), yet they share one row,
    // whose number of unread ones is 3.
    for (int i = 0; i < 3; ++i) deliver("mailFightMonster", {{"monsterCode", 0}, {"isWin", i % 2}});
    deliver("mailWarTip", {{"title", "Rest now"}, {"tiptitle", "A tip"}});
    server.pushes.clear();
    emailProxy.load();
    cls::SceneEmail.push();
    client.wait(0.2);
    EXPECT_TRUE(client.sees(text(103715)));
    EXPECT_TRUE(client.sees("3")) << "unread ones";
    choose(text(103715));
    EXPECT_TRUE(cls::SceneMonsterReport.isRunning());
    tap("btn_back");

    // Its deletion takes them all, and the letters stay.
    cls::SceneChildEmail.push(103715);
    client.wait(0.2);
    tap("btn_edit");
    tap("btn_all");
    tap("btn_delete");
    tap("btn_ok");
    EXPECT_TRUE(emailProxy.getFolder("mailFightMonster")->mails.empty());
    EXPECT_TRUE(cls::SceneEmail.isRunning());
    // No such letter was delivered in this test, so the check counts on one the player holds
    // anyway.
    EXPECT_FALSE(emailProxy.getData({"mailAJiaSha"}).empty());

    cls::SceneNotice.push("mailWar");
    client.wait(0.2);
    // The row is found by its tiptitle, not by the title "Rest now". Tapping it must leave
    // SceneNotice running.
    choose("A tip");
    EXPECT_TRUE(cls::SceneNotice.isRunning()) << "there is no more to read";
}

TEST_F(Earlier, AnEarlierGiftIsClaimedWhateverItsVersion) {
    deliver("mailAJiaSha", {{"title", "For you"}, {"content", "Rooms #1 and #2"}, {"version", 999},
                               {"isReceived", false}, {"gift", {{"200201", 2}}}});
    server.pushes.clear();
    emailProxy.load();
    cls::SceneEmail.push();
    client.wait(0.2);
    choose("For you");
    EXPECT_TRUE(client.sees("Rooms #1 and #2"));
    // Read after the letter is open and before the button is tapped, so the difference of 2 comes
    // from the claim alone.
    const int64_t had = goodsProxy.getGoodsNum(200201);
    tap("btn_ok");
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), had + 2);
}

TEST_F(Earlier, TheOtherHospitalHealsWhomTheFirstCantAfford) {
    // The middle kind is far too many to heal at once, and a small one follows it in the map's
    // order. Healing must take a part of the large one and still go on to the last.
    player.wounded = {{42300001, 10}, {42300010, 100000}, {42400001, 10}};
    login();
    cls::SceneHeal.show();
    client.wait(0.2);
    const auto before = player.wounded;
    tap("btn_heal");
    EXPECT_LT(player.wounded[42300010], before.at(42300010));
    // A kind that is wholly healed may have no entry left, so a missing one counts as 0.
    EXPECT_EQ(player.wounded.count(42400001) ? player.wounded[42400001] : 0, 0) << "after a gap, too";
    EXPECT_FALSE(shows("btn_heal"));
}

// A plain TEST, as seatsOf works on a March alone and needs neither client nor server.
TEST(OtherEdition, BalloonsBringTheSoldiers) {
    March march{.state = "go"};
    march.army = R"({"42300001": 12000, "42400001": 500, "42600001": 9999})";
    auto count = [&](std::string_view kind) { return std::ranges::count(seatsOf(march, 90), kind, &AirSeat::kind); };
    EXPECT_EQ(count("infantry"), 6);
    EXPECT_EQ(count("cavalry"), 2);
    EXPECT_EQ(count("ballista"), 1);
    EXPECT_EQ(count("archer"), 0);
    march.state = "back";
    EXPECT_EQ(seatsOf(march, 90).size(), 2u) << "the riders alone come home";
    // An army that can't be parsed gives no seats rather than an exception.
    march.army = "no army";
    EXPECT_TRUE(seatsOf(march, 90).empty());
}

TEST_F(Earlier, NewLordsVisitTheTavernWhereABuildWantsIt) {
    for (bool wanted : {true, false}) {
        config::settings.remote_guide_hero = wanted;
        // Both rounds start from the same step; without this the second would go on from where the
        // first ended.
        guideProxy.setData(Guide::GAIN_CAVALRY, 0);
        std::vector<int> steps;
        // Each pass ends one step and notes the next until MARCH is reached. The bound of 9 keeps
        // a guide that never gets there from looping for ever; the longest expected way has five
        // entries, 61 to 64 and then 7.
        do {
            guideProxy.finishStep();
            steps.push_back(guideProxy.getStep());
        } while (steps.back() != Guide::MARCH && steps.size() < 9);
        EXPECT_EQ(steps, wanted ? (std::vector{61, 62, 63, 64, 7}) : std::vector{7});
    }
}
