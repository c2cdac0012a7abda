/*
 * Plays the tutorial with touches as a player would make them. Pointed tries pointers, dialogs and
 * the waiting of celebrations and questions in a bare scene; NewLord goes through the steps
 * against the local server. There goOn makes one touch and follow repeats it until guideProxy has
 * reached a given step, while tests add hasty touches, restarts and lost connections. The guide's
 * step and Request::socketConnectedState are global, so a test that takes the line away gives it
 * back before it goes on.
 */
#include "city/cityview.h"
#include "engine/button.h"
#include "model/building.h"
#include "model/guide.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/study.h"
#include "server/message.h"
#include "tests/play.h"
#include "tutorial/opening.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/equip.h"
#include "ui/doors/mail.h"
#include "ui/doors/shop.h"
#include "ui/effects/celebration.h"
#include "ui/guide/clock.h"
#include "ui/guide/pointer.h"
#include "ui/openers.h"
#include "ui/popups/dialog.h"

TEST(Tutorial, TheClockWaitsForOneThingAtATime) {
    Client client;
    std::string done;
    GuideManager::setNextStep(0.5, [&] { done += "dropped "; });
    // Takes the place of the step above, which never runs: only one can wait.
    GuideManager::setNextStep(0.5, [&] {
        // While a step runs nothing is waiting any more, so the guide counts as over and the step
        // may set the next one.
        done += GuideManager::isGuideOver() ? "first " : "busy ";
        GuideManager::setNextStep(1, [&] { done += "second"; });
    });
    client.wait(0.55);
    EXPECT_EQ(done, "");
    EXPECT_FALSE(GuideManager::isGuideOver());
    client.wait(0.1);
    EXPECT_EQ(done, "first ");
    client.wait(1.25);
    EXPECT_EQ(done, "first second");
    EXPECT_TRUE(GuideManager::isGuideOver());
}

// tapped counts touches the button itself gets, beside those on the block at the bottom, led the
// answers of pointers, dialogs and popups. Client, scene and button must be declared in this
// order, as each is made from the one before.
class Pointed : public testing::Test {
protected:
    Pointed() {
        button.setSize({100, 50});
        button.setPosition(300, 400);
        press(button, [this] { ++tapped; });
        press(scene.add<Plain>(BLACK, Size{640, 100}), [this] { ++beside; });
    }
    void drag(Vec2 from, Vec2 over, Vec2 to) {
        director().press(0, from);
        director().move(0, over);
        director().release(0, to);
        client.wait();
    }

    Client client;
    SceneBase& scene = client.show<SceneBase>();
    Plain& button = scene.add<Plain>();
    int tapped = 0, beside = 0, led = 0;
    static bool shows(std::string_view name) { return robot::find(name); }
    static constexpr Vec2 INSIDE{350, 425}, OUTSIDE{350, 50};
};

TEST_F(Pointed, OnlyWhatIsPointedAtCanBeTouched) {
    std::string felt;
    Weak<Popup> pointer =
        Guide::show(button, [this] { ++led; }, {.entered = [&] { felt += "in "; }, .left = [&] { felt += "out "; }});
    client.wait();
    robot::tap(OUTSIDE);
    drag(INSIDE, OUTSIDE, OUTSIDE);
    // A touch must begin on the target: sliding onto it is not felt, so felt stays at one in and
    // one out.
    drag(OUTSIDE, INSIDE, INSIDE);
    director().back();
    client.wait();
    EXPECT_EQ(led, 0);
    EXPECT_EQ(felt, "in out ");
    ASSERT_TRUE(pointer);
    drag(INSIDE, OUTSIDE, INSIDE);
    EXPECT_EQ(led, 1);
    EXPECT_FALSE(pointer);
    EXPECT_EQ(tapped + beside, 0);

    // With passesOn the button gets the touch as well; without it the pointer kept it, and tapped
    // stayed 0.
    Guide::show(button, [this] { ++led; }, {.passesOn = true});
    client.wait();
    robot::tap(OUTSIDE);
    robot::tap(INSIDE);
    EXPECT_EQ(led, 2);
    EXPECT_EQ(tapped, 1);
    EXPECT_EQ(beside, 0);

    // Advice may be ignored: a touch elsewhere closes it without calling back.
    pointer = Guide::show(button, [this] { ++led; }, {.isAdvice = true});
    client.wait();
    robot::tap(OUTSIDE);
    EXPECT_FALSE(pointer);
    EXPECT_EQ(led, 2);
}

TEST_F(Pointed, ThePointerGoesWithItsControl) {
    button.setName("target");
    // The target is a function, asked again as the page changes, so the pointer can go over to a
    // new node of the same name.
    Weak<Popup> pointer = Guide::show(Guide::Target([this] { return scene.seek("target"); }), [this] { ++led; });
    client.wait();
    button.setPosition(100, 700);
    client.wait();
    EXPECT_EQ(client.find("guide_frame").windowBox().center(), (Vec2{150, 725}));

    button.remove();  // the page is filled anew
    // It gets the name before the next frame. A frame without any target would close the pointer,
    // as happens at the end.
    Plain& other = scene.add<Plain>(BLACK, Size{100, 50});
    other.setName("target");
    other.setPosition(200, 300);
    client.wait();
    EXPECT_EQ(client.find("guide_frame").windowBox().center(), (Vec2{250, 325}));

    // The pointer hides under a popup but lives on, and back closes the popup, not the pointer.
    Weak<Popup> question = showPopup<Popup>();
    client.wait();
    EXPECT_FALSE(shows("guide_frame")) << "what lies over it comes first";
    director().back();
    client.wait();
    EXPECT_FALSE(question);
    EXPECT_TRUE(shows("guide_frame"));

    other.remove();
    client.wait();
    EXPECT_FALSE(pointer);
}

TEST_F(Pointed, ADialogIsReadBeforeItCloses) {
    Dialog::show(3000002, [this] { ++led; }, {.delay = 1});
    client.wait(0.9);
    EXPECT_FALSE(client.sees(text(3000002)));
    client.wait(0.2);
    EXPECT_TRUE(client.sees(text(3000002)));
    client.tap("txt_content");  // meant for what was there before
    EXPECT_EQ(led, 0);
    // For a moment after it appears a dialog takes no touch: at about 0.1 seconds it ignored one,
    // at about 0.4 it closes.
    client.wait(0.3);
    client.tap("txt_content");
    EXPECT_EQ(led, 1);
    client.wait();

    for (int id : {3000002, 3000005}) {
        Dialog::show(id, [this] { ++led; });
        client.wait(0.5);
        EXPECT_EQ(client.sees(text(101208)), id == 3000002);
        // Only the first of the two has a button to skip; back closes the other. Both ways call
        // back, so led goes from 1 to 3.
        id == 3000002 ? client.tap("btn_skip") : director().back();
        client.wait();
    }
    EXPECT_EQ(led, 3);

    Dialog::showLongnv(3000005, [this] { ++led; });
    client.wait(0.6);
    EXPECT_FALSE(robot::find("img_avatar")) << "she stands there herself";
    client.tap("txt_content");
    EXPECT_EQ(led, 4);
    EXPECT_EQ(beside, 0);
}

TEST_F(Pointed, NothingIsCelebratedOverADialog) {
    Dialog::show(3000005, [] {});
    celebrate([this]() -> Popup* { return ++led, nullptr; });
    client.wait(1);
    EXPECT_EQ(led, 0);
    client.tap("txt_content");
    client.wait(0.5);
    EXPECT_EQ(led, 1);
}

TEST_F(Pointed, NothingIsCelebratedOverTheClouds) {
    transit([] {
        auto scene = std::make_unique<SceneBase>();
        partClouds(*scene);
        director().replace(std::move(scene));
    });
    const Scene* where = nullptr;
    celebrate([&]() -> Popup* {
        where = director().running();
        EXPECT_FALSE(where->seek("clouds"));
        return nullptr;
    });
    client.wait(3);
    // where is null until the callback runs, so this also proves that it ran, and in the new
    // scene.
    EXPECT_EQ(where, director().running());
}

TEST_F(Pointed, AQuestionWaitsForAllPopups) {
    showPopup<Popup>();
    whenFree([this]() -> Popup* { return ++led, nullptr; });
    client.wait(1);
    EXPECT_EQ(led, 0);
    director().back();
    client.wait(0.5);
    EXPECT_EQ(led, 1);
}

// Touches what he is led to, and nothing else.
class NewLord : public Play {
protected:
    // isDisturbed lets messages and a new login come before each touch of goOn; isHasty repeats
    // each touch twice on the same spot.
    bool isDisturbed = false, isHasty = false;

    NewLord() : Play("9new") {
        proxy::systemProxy.start();
        proxy::userProxy.hasReward = true;  // so that no offer greets him
        cls::SceneMain.push();
    }
    void login() {
        Play::login();
        proxy::userProxy.hasReward = true;
    }
    // A new session, with the world as it is.
    void restart() {
        // The client's scenes and state go, the server's player stays, so the guide must find its
        // place from what the server has kept.
        director().clear();
        resetState();
        login();
        proxy::systemProxy.start();
        cls::SceneMain.push();
    }
    // He reads on, while messages come and the line is lost and found again.
    void disturb() {
        stateChanged();
        client.wait(0.2);
        login();
        if (City* city = City::live()) city->refreshBuildings();
        fire(notice::LOGGED_IN_AGAIN);
        client.wait(0.2);
    }
    void goOn() {
        client.wait(0.5);
        if (isDisturbed) disturb();
        constexpr int TO_ORDER = 5;
        // Only here must the test give the order itself; btn_close is then left alone, so that the
        // march page stays until setOut.
        const bool orders = cls::SceneTroopMarch.isRunning() && proxy::guideProxy.getSubStep() == TO_ORDER;
        // Tried in this order, and only the first one found is touched: a dialog is read before a
        // pointer is followed, and a page is closed only when neither is there.
        for (auto* name : {"PopupDialog", "guide_frame", orders ? "" : "btn_close"})
            if (Node* next = *name ? robot::find(name) : nullptr) {
                // Taken before the touch, which may remove the node; the hasty touches use the
                // point and not next.
                const Vec2 at = next->windowBox().center();
                robot::tap(*next);
                for (double pause : {0.15, 0.25})
                    if (isHasty) client.wait(pause), robot::tap(at);
                if (orders) setOut();
                break;
            }
    }
    void setOut() {  // there is no push channel here, by which the order would go out
        const Value prey = server.ask("Guide_Get_Farm");
        (*server::Command::find(Push::setOut))(
            player, {{"type", March::attack}, {"toPosX", prey["x"]}, {"toPosY", prey["y"]}, {"heroCode", 70025},
                        {"army", R"({"42300001": 300})"}});
        hear();
        director().popToRoot();
    }
    // Each round is charged 0.5 seconds whatever it really takes, so 5 seconds are at most ten
    // touches and 240 are 480. The step must be met exactly: one that passes between two looks is
    // missed, and the check at the end fails.
    void follow(int step, double seconds) {
        auto& guide = proxy::guideProxy;
        for (; guide.getStep() != step && seconds > 0; seconds -= 0.5) goOn();
        EXPECT_EQ(guide.getStep(), step) << guide.getSubStep() << testing::PrintToString(robot::texts());
    }
    void followToTheEnd() {
        follow(Guide::CHAPTER_END, 240);
        auto& city = proxy::buildingProxy;
        for (int code : {building::farm, building::sawmill, building::barracks, building::stable})
            EXPECT_EQ(city.getLevel(code), 1) << code;
        EXPECT_EQ(city.getLevel(building::castle), 2);
        EXPECT_GT(player.army[42400001], 0);  // his first riders
    }
};

TEST_F(NewLord, SeesTheStoryOrSkipsIt) {
    for (bool skips : {false, true}) {
        proxy::guideProxy.setStep(Guide::NEWBEE_ANIMATION);
        director().replace(opening());
        client.wait(5);
        EXPECT_TRUE(client.sees(text(3111006)));
        director().back();
        if (skips) client.tap("btn_skip");
        // A skip has this second to reach the city; only without it do the loops below wait, up to
        // 20 seconds each.
        client.wait(1);
        for (int line : {3111007, 3111008})
            for (int i = 0; !skips && i < 20 && !client.sees(text(line)); ++i) client.wait(1);
        for (int i = 0; !skips && i < 20 && !cls::SceneMain.isRunning(); ++i) client.wait(1);
        EXPECT_TRUE(cls::SceneMain.isRunning());
        EXPECT_EQ(proxy::guideProxy.getStep(), Guide::BUILD_FARM);
    }
}

TEST_F(NewLord, RecruitsHeroesWhereABuildWantsIt) {
    isHasty = true;
    config::settings.remote_guide_hero = true;
    proxy::guideProxy.setFlag(0);
    proxy::guideProxy.setStep(Guide::HIRE_HERO_1);
    follow(Guide::MARCH, 120);
    EXPECT_EQ(player.heros.size(), 3u);
}

TEST_F(NewLord, IsLedToTheEnd) {
    isDisturbed = true;
    followToTheEnd();
    EXPECT_EQ(server.ask("User_Login")["player"]["guideID"].num(), Guide::CHAPTER_END);
    client.wait(6);
    client.tap("btn_mail");  // the city is his
    EXPECT_TRUE(client.logged("SceneEmailNew") || cls::SceneEmailNew.isRunning());
}

TEST_F(NewLord, MissesNothingIfHeTapsTwice) {
    isHasty = true;
    followToTheEnd();
}

// At each step, and wherever he has got to in it.
TEST_F(NewLord, GoesOnAfterEachRestart) {
    auto& guide = proxy::guideProxy;
    std::set<std::pair<int, int>> seen;
    for (int i = 0; guide.getStep() != Guide::CHAPTER_END && i < 600; ++i) {
        goOn();
        // Only the first time at each step and sub step, otherwise he would start over after every
        // touch and might never get on.
        if (seen.emplace(guide.getStep(), guide.getSubStep()).second) restart();
    }
    EXPECT_EQ(guide.getStep(), Guide::CHAPTER_END) << guide.getSubStep() << testing::PrintToString(robot::texts());
}

TEST_F(NewLord, IsLedToHisFirstMarchAgainAfterALostConnection) {
    proxy::guideProxy.setStep(Guide::ENTER_WORLD);
    for (int i = 0; i < 100 && !robot::find("PopupNpc"); ++i) goOn();
    client.wait(0.5);
    // The line goes just before the touch that needs it. The popup closes all the same, and the
    // guide must lead him on again once the line is back.
    Request::socketConnectedState = false;
    client.tap("guide_frame");
    EXPECT_FALSE(robot::find("PopupNpc"));
    client.wait(2);
    Request::socketConnectedState = true;
    follow(Guide::CHAPTER_END, 60);
}

TEST_F(NewLord, IsLedOnceMoreWhereATouchLedNowhere) {
    server.player().build(building::farm, 20, 1);
    login();
    proxy::guideProxy.setStep(Guide::CASTLE_LEVEL_UP);
    proxy::guideProxy.setSubStep(2);
    const auto isLed = [] { return robot::find("guide_frame") != nullptr; };
    client.waitFor(isLed);
    client.tap("guide_frame");
    client.wait(0.2);
    for (Node* ring; (ring = robot::find("ring_2"));) ring->remove();  // nothing to touch there
    // Nothing was done, so the step stays and the pointer must come back.
    client.waitFor(isLed);
    EXPECT_EQ(proxy::guideProxy.getStep(), Guide::CASTLE_LEVEL_UP);
}

TEST_F(NewLord, DoesNothingTwice) {
    // The farm stands already, so its step must pass without building, within ten touches.
    player.build(building::farm, 20, 1);
    login();
    follow(Guide::BUILD_SAWMILL, 5);
}

TEST_F(NewLord, IsNeverLockedIntoTheCollege) {
    auto& guide = proxy::guideProxy;
    auto& study = proxy::studyProxy;
    player.build(building::college, 7, 1);
    for (bool restarts : {false, true}) {
        player.research.clear();
        player.at(7)->status = building::idle;
        restart();
        guide.finishStep(Guide::RESEARCH - 1);
        // The condition plays too: each look makes one more touch until the page is open.
        client.waitFor([&] { return goOn(), robot::find("LayerSkillInfo"); });
        client.wait(0.7);
        disturb();
        EXPECT_TRUE(robot::find("guide_frame")) << "at the button that is there now";
        // However he begins it.
        Request::send("Building_College_Study", {{"code", 700100}, {"isNow", 0}, {"usingGold", 0}},
            {.success = [&](const Value& reply) { applyReply(reply), study.setAfterStudy(reply); }});
        // The study was sent past the pointer, so from here the guide must notice by itself that
        // it has begun.
        ASSERT_TRUE(study.getSkillOnUpgrade().code);
        if (restarts) {
            guide.setStep(Guide::RESEARCH);  // a world that an earlier client has locked
            restart();
            // The old step is still there at first; it must pass within the two seconds without a
            // touch.
            EXPECT_EQ(guide.getStep(), Guide::RESEARCH);
            client.wait(2);
        } else {
            client.wait(0.5);
            director().back();  // out of what he has read
            follow(Guide::CHANGE_STEP, 20);
        }
        EXPECT_EQ(guide.getStep(), Guide::CHANGE_STEP);
        EXPECT_TRUE(cls::SceneMain.isRunning());
        client.wait(0.5);
        client.tap("btn_mail");
        EXPECT_TRUE(client.logged("SceneEmailNew") || cls::SceneEmailNew.isRunning());
    }
}

TEST_F(NewLord, StudiesHoweverOftenTheLineIsLost) {
    auto& guide = proxy::guideProxy;
    player.build(building::college, 7, 1);
    restart();
    guide.finishStep(Guide::RESEARCH - 1);
    client.waitFor([&] { return goOn(), robot::find("LayerSkillInfo"); });
    const auto isLed = [] { return robot::find("guide_frame") != nullptr; };
    for (int losses = 0; losses < 3; ++losses) {
        client.waitFor(isLed);
        // Lost with the pointer already showing, so the touch is taken but its request gets
        // nowhere. The pointer must come back each time.
        Request::socketConnectedState = false;
        client.tap("guide_frame");
        client.wait(1);
        Request::socketConnectedState = true;
        disturb();
    }
    client.waitFor(isLed);
    follow(Guide::CHANGE_STEP, 20);
    EXPECT_TRUE(proxy::studyProxy.getSkillOnUpgrade().code);
}

TEST_F(NewLord, ReadsOneClearBoxWhileTheLineIsLost) {
    client.waitFor([&] { return goOn(), robot::find("btn_build"); });
    client.wait(1);
    Request::socketConnectedState = false;
    client.tap("guide_frame");
    client.wait(8);
    EXPECT_TRUE(client.sees(text(4000186)));
    EXPECT_FALSE(robot::find("PopupDialog")) << "she waits";
    EXPECT_EQ(proxy::guideProxy.getStep(), Guide::BUILD_FARM);
    Request::socketConnectedState = true;
    // Setting the flag tells nobody; this hook reports the line, and the box must go without a
    // touch.
    Request::hooks.online();
    client.wait();
    EXPECT_FALSE(client.sees(text(4000186)));
    follow(Guide::BUILD_SAWMILL, 60);
    EXPECT_EQ(proxy::buildingProxy.getLevel(building::farm), 1);
}

TEST_F(NewLord, IsLedToWhatOpensLater) {
    auto& guide = proxy::guideProxy;
    guide.setStep(Guide::CHANGE_STEP);
    // USE_GOODS is entered with nothing to use and must be passed over to CHANGE_STEP.
    guide.finishStep(Guide::USE_GOODS - 1);  // he has no gift to open
    follow(Guide::CHANGE_STEP, 5);

    struct Shop : Popup {};
    struct Smithy : Popup {};
    auto shop = standIn<Shop>(cls::Layer_Black_Store);
    auto smithy = standIn<Smithy>(cls::Layer_Equipment_Select);
    for (auto [castle, story, opened] :
        {std::tuple{9, 3000006, "Layer_Black_Store"}, {10, 3110112, "Layer_Equipment_Select"}}) {
        player.at(1)->level = castle;
        login();
        director().popToRoot();
        // Both resting steps are tried: each round starts from the one he is not at, the first
        // from CHAPTER_END.
        guide.setStep(guide.getStep() == Guide::CHAPTER_END ? Guide::CHANGE_STEP : Guide::CHAPTER_END);
        City::live()->view.setLayoutVisible(false);  // a panel lies there
        client.wait(3);
        EXPECT_FALSE(robot::find("btn_world"));
        EXPECT_TRUE(client.sees(text(story)));
        client.tap("txt_content");
        client.wait(2);
        client.tap("guide_frame");
        ASSERT_TRUE(robot::find(opened));
        robot::find(opened)->remove();
    }
}
