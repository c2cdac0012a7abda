/*
 * Plays the main scene as a whole: header, badges, hammers, mission tip, buttons and invitations.
 * The fixture pushes the scene; a test then changes the proxies, sends a push or taps, lets the
 * client run and reads nodes by name. Where a test builds something on the server's player,
 * login() has to follow to bring it to the client. With isSlow set, answers wait until deliver(),
 * which lets a test place pushes and further taps ahead of them. The subscriptions are tested
 * without a scene.
 */
#include "city/cityview.h"
#include "city/jobs.h"
#include "city/risen.h"
#include "city/scene.h"
#include "engine/bars.h"
#include "engine/notice.h"
#include "link/settings.h"
#include "model/alliance.h"
#include "model/guide.h"
#include "model/mail.h"
#include "model/missions.h"
#include "model/notices.h"
#include "model/palace.h"
#include "model/watchtower.h"
#include "model/worker.h"
#include "server/alliance/alliance.h"
#include "tables/lord.h"
#include "tables/offers.h"
#include "tests/fakeserver.h"
#include "tests/play.h"
#include "ui/cells/mission.h"
#include "ui/cells/resources.h"
#include "ui/doors/alliance.h"
#include "ui/doors/city.h"
#include "ui/doors/events.h"
#include "ui/format.h"

using proxy::userProxy;

class CityScene : public Play {
protected:
    CityScene() {
        userProxy.hasReward = true;  // so that no offer greets him
        cls::SceneMain.push();
        client.wait(0.1);
    }

    // Asks for the running scene at each call, so after a button has led elsewhere the names are
    // looked up there.
    Node& scene() { return *director().running(); }
    std::string textOf(std::string_view name) { return scene().find<Text>(name).text(); }
    bool shows(std::string_view name) { return scene().find(name).shownInTree(); }
    int64_t now() { return proxy::now(); }
    // The texts change with the next second.
    void tick() {
        // Fires the notice without moving the clock: a time set relative to now() is still as far
        // away afterwards.
        fire(notice::SERVER_TIME_CHANGED);
        client.wait();
    }
};

TEST_F(CityScene, TheHeaderFollowsTheState) {
    // Up to 999 the amount is written out, above that it is shortened to one decimal: 1500 becomes
    // 1.5K. Gold, further down, is written in full.
    struct {
        const char *key, *text, *shown;
        int64_t amount;
    } cases[] = {
        {"food", "txt_food", "999", 999}, {"food", "txt_food", "1.5K", 1500}, {"wood", "txt_wood", "2.0M", 2'000'000}};
    for (auto& [key, label, shown, amount] : cases) {
        applyReply({{key, amount}});
        EXPECT_EQ(textOf(label), shown);
    }

    // Food stands at 1500 from the cases above, so the loss shown is 500. It is gone again within
    // two seconds.
    userProxy.setStock(resource::food, 1000);
    client.wait();
    EXPECT_TRUE(client.sees("-500"));
    client.wait(2);
    EXPECT_FALSE(client.sees("-500"));

    userProxy.setStock(resource::gold, 5000);
    client.wait();
    EXPECT_NE(textOf("txt_gold"), "5,000");  // it counts up
    client.wait(4);
    EXPECT_EQ(textOf("txt_gold"), "5,000");

    userProxy.setStock(resource::gold, 5240);
    // As long as this object lives, the header leaves out its 240: of 5240 it shows 5,000. It is
    // on the heap so that the test can end it at a chosen moment.
    auto flying = std::make_unique<Underway>("gold", 240);
    client.wait(0.5);
    EXPECT_EQ(textOf("txt_gold"), "5,000") << "what still flies there isn't counted yet";
    flying.reset();
    client.wait(4);
    EXPECT_EQ(textOf("txt_gold"), "5,240");
}

TEST_F(CityScene, ButtonsLeadToTheirScreens) {
    for (auto [button, screen] :
        {std::pair{"btn_hero", "SceneNewHeroes"}, {"btn_bag", "SceneGoods"}, {"btn_mail", "SceneEmailNew"},
            {"btn_task", "SceneTask"}, {"btn_skill", "PopupActiveSkill"}, {"common_activity", "SceneActivityCenter"},
            {"common_benifit", "SceneWelfareCenter"}, {"btn_package", "LayerPackageNew"}, {"img_vipBg", "SceneVIP"}}) {
        client.log.clear();
        client.tap(button);
        client.wait(0.1);
        // A button may push a scene, add a node to this one or merely leave a name in the log; any
        // of the three will do.
        EXPECT_TRUE(client.logged(screen) || director().running()->name() == screen || scene().seek(screen)) << button;
        // Returns to the main scene, where the next button is looked for.
        director().back();
        client.wait(0.5);
    }
    userProxy.updateExp(0, 5);
    client.tap("btn_rank");
    EXPECT_TRUE(client.sees(text(102507)));
}

TEST_F(CityScene, BadgesCountWhatWaits) {
    // Takes the place of the welfare centre. Its constructor takes an int because the door hands
    // one over.
    struct Centre : SceneBase {
        explicit Centre(int) {}
    };
    auto door = standIn<Centre>(cls::SceneWelfareCenter);
    // The zero comes second, so a badge that was shown has to disappear again.
    for (int count : {3, 0}) {
        userProxy.setUnreadMailNum(count);
        show();
        EXPECT_EQ(shows("img_mailCount"), count > 0);
    }
    userProxy.guildTreasureStatus = 1;
    proxy::unionGiftProxy.setData({});
    // The badge needs both an alliance and a castle of level 6. Each of the two later cases lacks
    // one of them.
    struct {
        int alliance, castle;
        bool isCounted;
        const char* why;
    } treasures[] = {{11, 6, true, ""}, {0, 6, false, "nothing waits for a lord without one"},
        {11, 5, false, "its treasures aren't open to him yet"}};
    for (auto& [alliance, castle, isCounted, why] : treasures) {
        userProxy.guildId = alliance;
        userProxy.setCastleLevel(castle);
        show();
        EXPECT_EQ(shows("img_allianceCount"), isCounted) << why;
    }
    userProxy.setCastleLevel(6);
    // The settings are shared by the whole program, so the switch is set back before the test goes
    // on.
    config::settings.PP = true;
    show();
    EXPECT_FALSE(shows("img_allianceCount")) << "the other edition's has no treasures";
    config::settings.PP = false;
    userProxy.canRewardLogin = 1;
    // Emptied first, so that a count above zero below can only have come with the server's answer
    // to the notice.
    userProxy.growthFundCount = userProxy.eightLoginCount = userProxy.kingHonorCount = 0;
    fire(notice::UPDATE_CASTLE_LEVEL_GIFT);
    client.wait();
    EXPECT_GT(userProxy.kingHonorCount, 0);  // as the server says
    // The badge adds up what waits: one for the login reward and the rest from the server's count.
    EXPECT_EQ(textOf("img_benifitCount/txt_count"), std::to_string(1 + userProxy.kingHonorCount));
}

TEST_F(CityScene, HammersShowWhatTheBuildersDo) {
    auto hammer = [&](const char* name) -> Node& { return scene().find(name); };
    // Takes seconds and stores milliseconds. The tick makes the hammers show the new times.
    auto set = [&](int id, int64_t workEnd, int64_t hireEnd) {
        proxy::workerProxy.setWorker({{"id", id}, {"buildingId", 1}, {"buildingCode", 400000},
            {"workEndTime", workEnd * 1000}, {"exceedTime", hireEnd * 1000}});
        tick();
    };
    set(1, now() + 7200, now() + 90000);
    EXPECT_EQ(hammer("hammer1").find<Text>("txt_time").text(), "02:00:00");
    EXPECT_EQ(hammer("hammer1").seek("free"), nullptr);

    set(1, now() + 10, now() + 90000);
    // Ten seconds are within the time that is free, two hours above were not.
    EXPECT_NE(hammer("hammer1").seek("free"), nullptr);
    Value clicked;
    // The tap is passed on as a notice, so the test listens for it to learn which building the
    // hammer meant.
    listen(&scene(), notice::ON_HAMMER_FREE_CLICK, [&](const Value& data) { clicked = data; });
    client.tap("hammer1");
    EXPECT_EQ(clicked["buildingCode"].num(), 400000);

    set(2, 0, now() - 1);
    // This builder has no work, and his hire ran out a second ago.
    EXPECT_TRUE(shows("node_idleEffect"));
    userProxy.setStock(resource::gold, 1000);
    client.tap("hammer2");
    EXPECT_TRUE(client.sees(text(102296)));
}

TEST_F(CityScene, ANewBuildingTellsThePowerItBrings) {
    constexpr int SITE = 40;
    auto& farm = player.build(building::farm, SITE);
    farm.status = server::Building::Rising;
    // Begins and ends at this moment, so the server will accept that the work is done. This has to
    // be in place before login() copies it to the client.
    farm.beginUpgradeTime = farm.endUpgradeTime = now() * 1000;
    login();
    const int64_t before = userProxy.getPower();
    // Set after the login, so that the answer to finish() is the one held back.
    isSlow = true;
    jobs::finish(SITE);
    dispatchPush(18012, {{"force", before + 2}});  // the channel is quicker than the reply
    deliver();
    EXPECT_TRUE(client.sees("Farm is finished!")) << "he may look elsewhere";
    client.wait(1);
    // The gain has to be reckoned from the power before the push. By the time the reply arrives
    // the new power is already there, and comparing with that would give 0 instead of 2.
    EXPECT_EQ(textOf("power/txt_power"), "+2");
}

TEST_F(CityScene, OnlyWhoHasTappedHearsThatAJobIsntDone) {
    constexpr int SITE = 40, NOT_YET = -2103;
    auto& farm = player.build(building::farm, SITE);
    farm.status = server::Building::Rising;
    farm.beginUpgradeTime = now() * 1000;
    farm.endUpgradeTime = (now() + 7200) * 1000;
    login();
    // In seconds, and on the client alone: he takes the work for done and asks, while the server
    // still counts two hours and refuses.
    proxy::buildingProxy.getBuilding(SITE)->endUpgradeTime = now();  // the server thinks otherwise
    // finishInTime() is the attempt that nobody asked for and has to fail silently; finish() is
    // the lord's own and has to tell him. The silent one goes first, as the words of the other
    // would still be on screen.
    auto isToldOnceHeTaps = [this](int words) {
        jobs::finishInTime(SITE);
        client.wait(0.1);
        EXPECT_FALSE(client.sees(text(words)));
        jobs::finish(SITE);
        client.wait(0.1);
        EXPECT_TRUE(client.sees(text(words)));
    };
    isToldOnceHeTaps(NOT_YET);

    constexpr int NETWORK_ERROR = 101202;
    // From here on requests fail with status 500 and an empty body, so it is the network's error
    // that has to be told or kept quiet.
    Request::transport = [](auto&, auto&, const Request::Answer& answer) { answer(500, ""); };
    live(10);
    isToldOnceHeTaps(NETWORK_ERROR);
}

TEST_F(CityScene, ARisenBuildingHasItsMoment) {
    City& city = *City::live();
    celebrateLevel(city, 1, {.exp = 260, .power = 3728});
    // 26 steps of 0.1 seconds cover the whole show. At step 10, after one second, the three texts
    // have to be there; after 2.6 seconds the ribbon is gone.
    for (int frame = 0; frame < 26; ++frame) {
        look(fmt::format("risen_{:02}", frame));
        if (frame == 10) {
            EXPECT_EQ(read("ribbon/txt_level") + read("exp/txt_exp") + read("power/txt_power"),
                levelText(proxy::buildingProxy.levelAt(1)) + "+260+3,728");
            // Heights count from the bottom of the window: with a header of 176 the ribbon has to
            // stay under 784.
            EXPECT_LT(client.find("ribbon").windowBox().y, 960 - 176) << "below the header";
        }
        client.wait(0.1);
    }
    EXPECT_FALSE(robot::find("ribbon"));
}

TEST_F(CityScene, TheWarForTheCitiesIsNoneOfANewLordsBusiness) {
    proxy::spaProxy.setData(Value::parse(R"([{"x": 300, "y": 600, "state": 1}])"));
    tick();
    EXPECT_TRUE(shows("btn_palace"));
    // The war stays as it was; the guide's step alone takes the button away.
    proxy::guideProxy.setStep(Guide::CASTLE_LEVEL_UP);
    tick();
    EXPECT_FALSE(shows("btn_palace"));
}

TEST_F(CityScene, TheTipClaimsAMissionOrLeadsToTheNext) {
    auto* done = proxy::missionsProxy.getFirstComplete();
    ASSERT_TRUE(done);
    // The row belongs to the mission's table entry and is read again after the reward is claimed,
    // whereas done is then just compared as an address.
    auto& row = done->row();
    const int64_t gold = userProxy.stock(resource::gold);
    EXPECT_EQ(textOf("txt_tip_reward"), text(row.name, row.para2));
    client.tap("img_task");
    client.wait(3);
    EXPECT_EQ(userProxy.stock(resource::gold), gold + row.gold);
    EXPECT_TRUE(!proxy::missionsProxy.getFirstComplete() || proxy::missionsProxy.getFirstComplete() != done);

    proxy::missionsProxy.setData({{"2100102", 1}});
    // Now no mission is complete, so the tip shows the recommended one, and a tap moves the map
    // instead of paying.
    userProxy.setRecommendedMission({{"code", 2100102}, {"step", 1}});
    show();
    EXPECT_EQ(textOf("txt_tip"), text(config::taskConfig[2100102].name, 2));
    const Vec2 before = City::live()->view.offset();
    client.tap("img_task");
    client.wait(1);
    EXPECT_NE(City::live()->view.offset(), before);

    // An empty list of missions hides the tip.
    dispatchPush(Push::mainMission, Value::map({}));  // that was the last one
    show();
    EXPECT_FALSE(shows("img_task"));
}

TEST_F(CityScene, AMissionPointsAtAHallWhoseWorkIsDone) {
    constexpr int RAISE_TRAP_WORKSHOP = 2101605, RING_DETAILS = 1;
    const int site = proxy::buildingProxy.siteFor(building::trapWorkshop);
    // A copy, since setBuilding() below writes to the record it comes from.
    const Building workshop = *proxy::buildingProxy.getBuilding(site);
    // The status is the same in both rounds; the end of the work tells them apart. A minute before
    // it the ring menu opens, a minute after it the product waits and no ring appears.
    for (int64_t left : {60, -60}) {
        proxy::buildingProxy.setBuilding({{"id", workshop.id}, {"code", workshop.code}, {"location", site},
            {"level", 1}, {"status", building::working}, {"productEndTime", (now() + left) * 1000}});
        goToMission(RAISE_TRAP_WORKSHOP);
        client.wait(2);
        EXPECT_EQ(robot::find(fmt::format("ring_{}", RING_DETAILS)) != nullptr, left > 0) << "a tap fetches it first";
        // Clears the menu of the first round, which the second would otherwise find.
        City::live()->tipMenu.remove();
        client.wait(1);
    }
}

TEST_F(CityScene, TheOverviewListsWhatTheCityDoes) {
    client.tap("btn_pandect");
    client.wait(0.4);
    EXPECT_TRUE(client.sees(text(109342)));
    EXPECT_TRUE(client.sees(text(102020)));
    // The same button closes the list again.
    client.tap("btn_pandect");
    client.wait(0.4);
    EXPECT_FALSE(client.sees(text(109342)));
}

TEST_F(CityScene, TheAllianceButtonsMakeRoomForTheWatchtower) {
    proxy::watchtowerProxy.setData({});
    userProxy.guildId = 0;
    show();
    // Taken while the watchtower is hidden, as the place from which the shift is measured.
    const Vec2 home = scene().find("node_joinUnion").position();
    EXPECT_TRUE(shows("node_joinUnion"));
    EXPECT_FALSE(shows("btn_watchtower"));

    proxy::watchtowerProxy.addAction({{"uid", "77"}, {"actionId", 5}, {"type", 2}, {"guildId", 9},
        {"goTime", now() * 1000}, {"arriveTime", (now() + 60) * 1000}});
    show();
    EXPECT_TRUE(shows("btn_watchtower"));
    // The button moves up by 120 to make room, and goes altogether once he is in an alliance.
    EXPECT_EQ(scene().find("node_joinUnion").position().y, home.y + 120);

    userProxy.guildId = 3;
    show();
    EXPECT_FALSE(shows("node_joinUnion"));
}

TEST_F(CityScene, AnInvitationLeadsIntoTheAlliance) {
    auto& mails = proxy::emailProxy;
    mails.load();
    // Leaves on the server first; its answer then takes the alliance from the client. An
    // invitation is for a lord without one.
    userProxy.updateUnionData(server.ask("Guild_Quit"));
    server::Alliance& oaks = server::realm().alliances[11];
    // The mail is written on the server and reaches the client with the next answer. The result
    // tells whether the invitation is on screen.
    auto invite = [&] {
        server::sendMail(player, server::AllianceMail::Invitation, oaks, oaks.leader());
        server.ask("Mail_Read");  // its answer brings the mail
        hear();
        client.wait(0.5);
        return client.sees(text(103740, "Oakshield"));
    };
    EXPECT_TRUE(invite());
    // The client alone believes this; on the server he is still free, so he can join the other one
    // below.
    userProxy.guildId = 12;  // he has joined another one meanwhile
    client.wait(0.1);
    EXPECT_FALSE(client.sees(text(103740, "Oakshield")));
    userProxy.guildId = 0;
    // The first invitation has been withdrawn, so it takes a second one to join.
    EXPECT_TRUE(invite());
    client.tap("btn_join");
    client.wait(0.3);
    EXPECT_EQ(userProxy.guildId, 11);
    EXPECT_EQ(userProxy.guildRole, 5);
    EXPECT_TRUE(mails.getMail(player.more["lastMail"].num())->isHead);
    EXPECT_TRUE(cls::SceneUnion.isRunning());
}

TEST(Subscriptions, TheServerHearsOnceWhatTheStoreSays) {
    const size_t cards = config::tempSubscriptions.size();
    // The parts of the status are divided by bars: in x|0|1700 the state is 0 and the purchase
    // time 1700. A status without a bar sends nothing, one with a state sends a request for each
    // card.
    struct {
        const char* status;
        size_t sent;
        const char *state, *bought;
    } cases[] = {{"", 0, "", ""}, {"unknown", 0, "", ""}, {"x|1", cards, "1", ""}, {"x|0|1700", cards, "0", "1700"}};
    for (auto& [status, sent, state, bought] : cases) {
        FakeServer server;
        // Forgets that the report has been made, or the cases after the first successful one would
        // send nothing.
        resetState();
        config::settings.DEV_SUB_STATUS = status;
        checkSubscriptions();
        // The second call must not add to what was sent.
        checkSubscriptions();
        EXPECT_EQ(server.sent.size(), sent) << status;
        // If nothing was sent this is an empty value, whose fields read as empty texts.
        const Value last = server.last("CS_CHECK_SUB_STATE");
        EXPECT_EQ(last["subState"].text(), state);
        EXPECT_EQ(last["purchaseTime"].text(), bought);
    }
}

// Who taps in a hurry sees one of what he has opened, however slow the server is.
TEST_F(CityScene, ASecondTapOpensNothingMore) {
    std::vector<Vec2> places;
    // A std::function, because it calls itself for the children. It gathers places and not nodes,
    // as the nodes go with the scene at each begin().
    std::function<void(const Node&)> collect = [&](const Node& node) {
        if (!node.shownInTree() || dynamic_cast<const CityView*>(&node)) return;  // the controls alone
        for (auto& handler : node.touchHandlers())
            if (handler->press) places.push_back(node.windowBox().center());
        for (auto& child : node.children()) collect(*child);
    };
    // Counts scenes and the popups of the running one, so it doesn't matter in which way a button
    // opens something.
    auto layers = [] {
        size_t count = director().scenes().size();
        for (auto& child : director().running()->children()) count += dynamic_cast<Popup*>(child.get()) != nullptr;
        return count;
    };
    auto begin = [&] {
        // Hands out answers still waiting from the last round before its scenes are cleared, so
        // that they don't arrive in the new one.
        deliver();
        director().clear();
        login();
        userProxy.hasReward = true;
        cls::SceneMain.push();
        client.wait(0.1);
    };
    userProxy.kingLevelCode = 1;
    begin();
    collect(scene());
    // With too few places the loop below would pass without having tried much.
    ASSERT_GT(places.size(), 15u);
    for (const Vec2 place : places) {
        auto opened = [&](int taps) {
            begin();
            // Set after begin(), whose login needs its answers at once. The second tap then falls
            // in the time before the first is answered.
            isSlow = true;
            for (int tap = 0; tap < taps; ++tap) {
                robot::tap(place);
                client.wait(0.1);
            }
            deliver();
            client.wait(0.3);
            return layers();
        };
        const size_t once = opened(1);
        // Fewer is fine, as the second tap may close what the first has opened; more would mean
        // that something was opened twice.
        EXPECT_LE(opened(2), once) << "at " << place.x << ',' << place.y;
    }
}
