// What the player's state tells is what open screens show, however it has come.
#include "city/production.h"
#include "engine/store.h"
#include "hud/hud.h"
#include "link/channel.h"
#include "model/global.h"
#include "model/hospital.h"
#include "model/missions.h"
#include "model/notices.h"
#include "server/lord/missions.h"
#include "start/login.h"
#include "tests/heard.h"
#include "tests/play.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/equip.h"
#include "ui/doors/lord.h"
#include "ui/doors/shop.h"

#include <regex>

using proxy::userProxy;

class State : public Play {
protected:
    State() {
        userProxy.hasReward = true;  // so that no offer greets him
        cls::SceneMain.push();
        client.wait(0.5);
    }
};

// Each case logs in afresh, opens its screen, or stays in the city if it names none, and then gets
// a single push. The screen has to follow without being opened again.
TEST_F(State, OpenScreensFollowEachPush) {
    // One push serves three cases: the city shows the force as 87,654, the hospital the wounded as
    // 1,807 and the troop screen the army as 4,321.
    const Value soldiers{{"wounded", {{"42300001", 1807}}}, {"army", {{"42300001", 4321}}}, {"force", 87'654}};
    const struct {
        std::function<void()> open;
        int command;
        Value push;
        const char* seen;
    } cases[] = {
        {{}, 18012, soldiers, "87,654"},
        {{}, 18004, {{"resource", {{"gold", 7531}, {"food", 3'300'000}}}}, "3.3M"},
        {{}, 18002, {{"exp", 5}, {"level", 27}}, "27"},
        {[] { cls::SceneHospital.push(); }, 18012, soldiers, "1,807"},
        {[] { cls::SceneTroopDetailsNew.push(); }, 18012, soldiers, "4,321"},
        {[] { cls::SceneHead.push(); }, 12004, {{"manual", 37}}, "37/100"},
        {[] { cls::SceneHead.push(); }, 18002, {{"exp", 5}, {"level", 23}}, "Lv.23"},
        {[] { cls::Layer_Equipment_Steel.show(); }, 18004, {{"resource", {{"steel", 45'678}}}}, "45,678"},
        {[] { cls::SceneGoods.push(0, 0); }, 20013, {{"tools", Value::list({1, 200300, 8642})}}, "8,642"},
        {[] { cls::SceneVIP.push(); }, 18004, {{"resource", {{"vipLevel", 7}}}}, "VIP7"},
    };
    for (auto& each : cases) {
        login();
        if (each.open) each.open();
        client.wait(0.5);
        // A figure that was there before the push would let the case pass even if nobody listened.
        EXPECT_FALSE(client.sees(each.seen)) << each.seen;
        dispatchPush(each.command, each.push);
        client.wait();
        client.wait(each.open ? 0 : 3);  // in the city figures roll
        EXPECT_TRUE(client.sees(each.seen)) << each.seen << " isn't among " << testing::PrintToString(robot::texts());
        while (director().scenes().size() > 1) director().pop(), client.wait(0.5);
        // A popup lies on the scene that stays, so popping scenes doesn't take it away, and it
        // would cover the next case.
        if (Popup* popup = openPopup(*director().running())) popup->remove();
    }
}

TEST_F(State, NothingMovesUnderAFinger) {
    // Lets changes that are still waiting be told now, so that they aren't counted below.
    client.wait();
    EXPECT_EQ(heard(notice::STATE_CHANGED,
                  [&] {
                      director().press(0, {5, 5});
                      for (int i = 0; i < 3; ++i) dispatchPush(18004, {{"resource", {{"gold", i}}}}), client.wait();
                  }),
        0);
    // The three pushes held back under the finger come out as one notice when it lifts, not as
    // three.
    EXPECT_EQ(heard(notice::STATE_CHANGED, [&] { director().release(0, {5, 5}), client.wait(0.1); }), 1);
}

// What is shown after a login in the open game is what a client shows that has just been started.
class Renewed : public Play {
protected:
    Renewed() {
        store::set("has_clicked_alliance", true);  // he has been shown around
        connectLogin();
        enter();
    }
    // The hooks belong to Request and would outlast this test, to be called in the next one.
    ~Renewed() override { Request::channelHooks = {}; }

    void enter() {
        userProxy.hasReward = true;
        global.view = RootView::City;
        // Replacing the scene builds the city anew from the present state, whatever was open
        // before.
        cls::SceneMain.replace();
        client.wait(0.5);
    }
    // Does in one process what a restart would do: the scenes go first, then the state they show,
    // then the account is set and logs in. The server's player stays as he is, which makes the
    // screens before and after comparable.
    void startAnew(const std::string& uid) {
        director().clear();
        resetState();
        config::settings.DEV_UID = UserProxy::uid = uid;
        proxy::systemProxy.setServerTime(wallTime() / 1000);
        Request::loginAgain();
        client.wait();
        enter();
    }
    // Without times, which go on, and what goes by.
    std::string shown() {
        client.wait(4);                                          // figures roll
        if (City* city = City::live()) city->setVisible(false);  // who walks there, and which part is in view
        if (Node* packages = robot::find("packages")) packages->setVisible(false);  // they take turns
        std::string all;
        // Matches "2d 03:04:05", "03:04:05" and "7 min ago". Each becomes the same sign, so that
        // seconds passing between two looks make no difference.
        static const std::regex times(R"((\d+d )?\d\d:\d\d:\d\d|\d+ min ago)");
        for (auto& text : robot::texts()) all += std::regex_replace(text, times, "…") + "\n";
        return all;
    }
    // As his allies, his enemies and his other device may have done.
    void change() {
        // This writes to the server's player directly and pushes nothing, so the client can learn
        // of it just by asking again.
        player.gold += 111, player.food += 222'000, player.steel += 333;
        // Half the energy plus 40 turns 100 into 90, for instance.
        player.exp += 44, player.vipPoints += 55, player.energy = 40 + player.energy / 2;
        player.army[42300001] += 700, player.wounded[42300001] = 88;
        player.tools[200300] += 9;
        // Something has to vanish too: a login that merely added and overwrote would go on showing
        // the hero and the building.
        player.heros.erase(70037);
        std::erase_if(player.buildings, [](auto& each) { return each.second.location == 22; });
    }
};

TEST_F(Renewed, AnOpenScreenIsAsAfterAStart) {
    constexpr const char* SCREENS[] = {"", "SceneHead", "SceneGoods", "SceneTroopDetailsNew", "SceneHospital",
        "SceneTask", "SceneShop", "SceneVIP", "SceneNewHeroes", "SceneNewHeroesShow", "SceneEmailNew", "SceneEnergy",
        "SceneCityInfo", "SceneDailySupplies", "SceneMonthlyPackage", "Layer_Equipment_Steel", "SceneUnion",
        "SceneDailyActivity", "SceneWelfareCenter", "LayerFootballCup", "PopupDailyRewardTip", "BlackKnightLayer"};
    // Thirty hours contain a midnight whatever the hour at which the test runs, and a second one
    // if it begins at 18:00 or later.
    constexpr int64_t NIGHT = 30 * 3600;
    for (const bool isMidnight : {false, true})
        for (const std::string screen : SCREENS) {
            // Names the screen and the occasion in each failure, since all the rounds share the
            // same lines.
            SCOPED_TRACE(screen + (isMidnight ? " at midnight" : " after a lost line"));
            startAnew(player.uid);
            ASSERT_TRUE(screen.empty() || openDoor(screen));
            client.wait(0.5);
            change();
            if (isMidnight) {
                setWallTime(wallTime() + NIGHT * 1000);
                proxy::systemProxy.setServerTime(wallTime() / 1000);
                client.wait(4);
            } else {
                // Logs in over the open screen, which has to take in the changes without being
                // closed.
                Request::loginAgain();
            }
            // The open screen is read first. Then the client starts anew, opens the same screen,
            // and both texts must agree word for word.
            const std::string renewed = shown();
            startAnew(player.uid);
            if (!screen.empty()) openDoor(screen);
            EXPECT_EQ(renewed, shown());
        }
}

TEST_F(Renewed, TheDayEndsWithTheClockInTheSettings) {
    // This is 15:59:59 UTC, while the settings show 23:59:59: the game's day ends by a clock eight
    // hours ahead of UTC.
    setWallTime(1'700'063'999'000);
    // The login reward is taken and points are earned, so that there is something for the new day
    // to reset.
    server.ask("Reward_Continue_Login");
    server::countQuest(player, server::Quest::Collect, 1000);
    login();
    cls::SceneSetting.push();
    client.wait();
    EXPECT_TRUE(client.sees("2023-11-15 23:59:59"));
    EXPECT_FALSE(userProxy.canRewardLogin);
    const int64_t points = proxy::dailyRewardProxy.getPoints();
    live(1);
    client.wait(4);  // the server's clock may be a little behind
    // The last digit is left open, so any time from 00:00:00 to 00:00:09 will do.
    EXPECT_TRUE(client.sees("2023-11-16 00:00:0"));
    EXPECT_TRUE(userProxy.canRewardLogin);
    EXPECT_LT(proxy::dailyRewardProxy.getPoints(), points);
}

TEST_F(Renewed, AnotherAccountFindsNothingOfTheFirst) {
    const std::string other = "1000002";
    auto startOther = [&] {
        // Set to the same amount before both starts, or the two pictures of this account would
        // differ by what was eaten.
        server.player(other).food = 3'000'000;  // his army eats meanwhile
        startAnew(other);
    };
    startOther();
    const std::string before = shown();
    startAnew(player.uid);
    // While this is set answers are held back, so the harvest and the help are still under way
    // when the account changes.
    isSlow = true;
    oneCollect(building::farm);
    helpAll();
    isSlow = false;
    startOther();
    EXPECT_EQ(shown(), before);
    // The list still holds what the first account sent. Emptied, it counts the other one's harvest
    // alone.
    sent.clear();
    oneCollect(building::farm);
    EXPECT_EQ(std::ranges::count(sent, "Building_One_Collect"), 1) << "the first one's harvest is still awaited";
}
