/*
 * Plays the college's screens against a server that lives in the same test. A test changes the
 * server's player or his college, logs in again so that the client hears of it, then opens a tree
 * and a research and taps its buttons. What the client believes is read from the proxies, what the
 * server holds from player. The requests kept in sent are counted by name, which shows that a
 * refused or repeated tap asked for nothing.
 */
#include "building/college.h"

#include "engine/button.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/defense.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/study.h"
#include "model/system.h"
#include "model/user.h"
#include "tests/play.h"
#include "ui/colors.h"
#include "ui/doors/city.h"
#include "ui/popups/alert.h"

using proxy::studyProxy;
using proxy::userProxy;

constexpr int RESOURCE_TREE = 70, CITY = 71;
// The digits before the last four are the tree: 700100 / 10000 = 70 and 710100 / 10000 = 71.
// openSkill relies on this to find the screen of a code.
constexpr int FORESTRY = 700100, CROPS = 700200, CELLARS = 700300, RAFTS = 700400, SCAFFOLDING = 710100, BEDS = 710200;

class College : public Play {
protected:
    College() {
        proxy::systemProxy.start();
        college.status = server::Building::Idle;
        login();
        client.show<SceneBase>();
    }

    // Puts a study on the server without a request or a price, and logs in to show it to the
    // client. Zero milliseconds make a job that is over as soon as it has begun.
    void study(int code, int64_t milliseconds) {
        college.status = server::Building::Working;
        college.job = {wallTime(), wallTime() + milliseconds, code};
        login();
    }
    void openTree(int field) {
        cls::SceneCollegeResource.push(field);
        client.wait(0.5);
    }
    void openSkill(int code) {
        openTree(code / 10000);
        client.tap(std::to_string(code));
        client.wait(0.5);
    }
    bool isOpen(const std::string& name) { return director().running()->seek(name) != nullptr; }
    // Whole names are compared, so an empty end counts the studies begun and leaves out the
    // questions that end in _Complete.
    int64_t count(const std::string& end) { return std::ranges::count(sent, "Building_College_Study" + end); }

    // Refers to the server's own building, so a write here is at once true for the server, while
    // the client learns of it with the next login.
    server::Building& college = *player.at(7);
};

TEST_F(College, AStudyRunsAndEndsOnItsScreens) {
    cls::SceneCollege.push();
    client.wait(0.5);
    look("college");
    EXPECT_TRUE(client.sees("Nothing is being studied"));
    client.tap("img_bgr2");
    client.wait(0.5);
    client.tap(std::to_string(SCAFFOLDING));
    // Answers are held back until deliver(), so the second tap falls while the first request is
    // still open and must not send another.
    isSlow = true;
    client.tap("build");
    client.tap("build");
    EXPECT_EQ(count(""), 1);
    director().back();  // the answer comes when the popup is gone
    const int64_t food = userProxy.stock(resource::food);
    deliver();
    EXPECT_EQ(userProxy.stock(resource::food), food - 100);
    EXPECT_EQ(studyProxy.getSkillOnUpgrade().code, SCAFFOLDING);
    client.wait(0.5);
    look("tree_studying");
    EXPECT_TRUE(director().running()->find(std::to_string(SCAFFOLDING)).find("sparks").visible());

    director().back();
    client.wait(0.5);
    look("college_studying");
    EXPECT_TRUE(client.sees("Scaffolding"));
    // The server thinks that it takes a little longer, so the first question is refused.
    const int level = userProxy.getUserLevel();
    study(SCAFFOLDING, 2000);
    // Moved after the login inside study(), so the client still counts to the old end, six seconds
    // before the server's.
    college.job.end += 6000;
    // The client has to ask again by itself after the refusal; the bound of 30 turns ends the loop
    // if it never does.
    for (int i = 0; i < 30 && studyProxy.getSkillLevel(SCAFFOLDING) < 1; ++i) client.wait(1);
    EXPECT_GE(count("_Complete"), 2);
    EXPECT_EQ(studyProxy.getSkillLevel(SCAFFOLDING), 1);
    EXPECT_EQ(userProxy.getUserLevel(), level);  // the reply's "lv" is that of the research
    EXPECT_TRUE(client.sees("Nothing is being studied"));
}

TEST_F(College, GoldLearnsAtOnce) {
    const int64_t gold = userProxy.stock(resource::gold);
    const double food = proxy::buffProxy.getBuff(8002);
    openSkill(CROPS);
    look("skill");
    EXPECT_TRUE(client.sees("4/5"));
    EXPECT_TRUE(client.sees("Now: 16%"));
    client.tap("buildNow");
    client.tap("btn_ok");
    look("skill_highest");
    EXPECT_TRUE(client.sees("Highest level reached"));
    EXPECT_FALSE(client.sees("Next level"));
    EXPECT_LT(userProxy.stock(resource::gold), gold);
    EXPECT_EQ(userProxy.stock(resource::gold), player.gold);
    // Level 4 gave 16%, which is 4% a level, so the fifth adds 0.04; the sum is a double, hence
    // the tolerance.
    EXPECT_NEAR(proxy::buffProxy.getBuff(8002), food + 0.04, 1e-9);
}

TEST_F(College, GoldTeachesBesideAStudyThatRuns) {
    study(SCAFFOLDING, 60'000);
    openSkill(CROPS);
    look("beside");
    EXPECT_FALSE(static_cast<Button&>(client.find("build")).enabled());
    client.tap("buildNow");
    client.tap("btn_ok");
    EXPECT_EQ(studyProxy.getSkillLevel(CROPS), 5);
    EXPECT_EQ(studyProxy.getSkillOnUpgrade().code, SCAFFOLDING);
    // An end of 0 lies long past, so the server can finish the study without any waiting.
    college.job.end = 0;
    server.ask("Building_College_Study_Complete");
    EXPECT_EQ(player.research[SCAFFOLDING], 1);
}

TEST_F(College, AStudyOfTheWallLeavesNoDamage) {
    constexpr int BUTTRESSES = 720300;
    player.burningEndTime = 0;
    // The wall starts whole. If the study raises the maximum, the value has to rise with it, or
    // the wall would count as damaged.
    player.defenseValue = player.maxDefense();
    study(BUTTRESSES, 0);
    applyReply(server.ask("Building_College_Study_Complete"));
    EXPECT_EQ(player.defenseValue, player.maxDefense());
    EXPECT_EQ(proxy::defenseProxy.getDefenseValue(), player.defenseValue);
    EXPECT_FALSE(proxy::defenseProxy.isBroken());
}

TEST_F(College, TheEarlierPopupStudiesToo) {
    cls::LayerSkillInfo_backUp.show(SCAFFOLDING);
    client.wait(0.5);
    look("earlier_skill");
    tap("build");
    EXPECT_EQ(studyProxy.getSkillOnUpgrade().code, SCAFFOLDING);
    EXPECT_FALSE(isOpen("LayerSkillInfo_backUp"));
}

// The next level's price lies under the finger that has just paid.
TEST_F(College, ASecondTapSpendsNothing) {
    player.research = {{FORESTRY, 1}};
    player.gold = 1'000'000;
    login();
    openSkill(FORESTRY);
    for (int i = 0; i < 5; ++i) {
        // Each tap lets one frame pass, so with the confirmation all five come within about a
        // tenth of a second; only the first may reach the server.
        client.tap("buildNow");
        if (i == 0) client.tap("btn_ok");
        EXPECT_EQ(count(""), 1);
    }
    client.wait(1);
    client.tap("buildNow");  // it has been asked once, and the price stands on the button
    EXPECT_EQ(count(""), 2);
    EXPECT_EQ(studyProxy.getSkillLevel(FORESTRY), 3);
}

TEST_F(College, TimeAndPriceCountBonusesAndWhatIsMissing) {
    player.research.clear();
    player.wood = 0;
    login();
    proxy::buffProxy.setData({{"8054", 0.1}, {"8365", 0.05}});
    openSkill(FORESTRY);
    look("skill_lack");
    Node& popup = director().running()->find("LayerSkillInfo");
    EXPECT_EQ(popup.find<Text>("needTime").text(), "00:01:45");
    EXPECT_EQ(popup.find<Text>("needGold").text(), "10");
    EXPECT_TRUE(client.sees("Now: 0%"));
    EXPECT_TRUE(client.sees("0/1.2K"));

    client.tap("build");
    client.wait(0.5);
    EXPECT_EQ(count(""), 0);
    client.tap("btn_trade");
    EXPECT_EQ(studyProxy.getSkillOnUpgrade().code, FORESTRY);
    EXPECT_FALSE(isOpen("LayerSkillInfo"));
}

TEST_F(College, ARefusalTellsWhatIsMissing) {
    // No login follows, so the client still believes in the food and lets the first tap through.
    // The refusal corrects the stock on the screen, and the second tap then opens the popup about
    // what is lacking.
    player.food = 0;
    openSkill(CROPS);
    client.tap("build");
    EXPECT_EQ(studyProxy.getSkillOnUpgrade().code, 0);
    EXPECT_TRUE(client.sees("0/7.2K"));
    client.tap("build");
    EXPECT_TRUE(isOpen("PopupLackResource"));
}

TEST_F(College, WhatIsNotOpenCannotBeStudied) {
    college.level = 1;  // taught from 5 on
    login();
    for (int code : {CELLARS, BEDS}) {
        openSkill(code);
        client.tap("build");
        client.tap("buildNow");
        EXPECT_EQ(count(""), 0) << code;
    }
    look("skill_closed");
}

TEST_F(College, TheTreeTellsWhatCanBeStudied) {
    player.research = {{FORESTRY, 1}, {CROPS, 5}};
    college.level = 4;
    player.wood = 0;
    login();
    openTree(RESOURCE_TREE);
    look("tree");
    struct {
        int code;
        bool isGray, isLocked;
        Color name;
    } const cases[] = {{FORESTRY, false, false, COLOR_LIGHT_RED},  // no wood
        {CROPS, false, false, COLOR_LIGHT_GREEN}, {CELLARS, false, true, COLOR_LIGHT_RED},
        {RAFTS, true, false, COLOR_WHITE}};
    for (auto& each : cases) {
        Node& item = director().running()->find(std::to_string(each.code));
        EXPECT_EQ(item.find("shang").gray(), each.isGray) << each.code;
        EXPECT_EQ(item.find("mutex").visible(), each.isLocked) << each.code;
        EXPECT_EQ(item.find<Text>("name").color(), each.name) << each.code;
    }
    openTree(99);  // a field without researches
    EXPECT_TRUE(cls::SceneCollegeResource.isRunning());
}

TEST_F(College, GoldAndItemsShortenAStudy) {
    constexpr int64_t HOURS = 3'600'000;
    study(FORESTRY, 20 * HOURS);
    openSkill(FORESTRY);
    look("skill_studying");
    client.tap("btn_speedUp_usetools");
    EXPECT_FALSE(isOpen("LayerSkillInfo"));
    client.wait(0.5);
    client.tap("btn_use");
    client.wait(2);
    // The waits above add up to some four seconds, so more than a minute off 72,000 can only come
    // from the item.
    EXPECT_LT(studyProxy.getSkillOnUpgrade().seconds, 20 * 3600 - 60);
    director().back();

    // What is under way stands first where another one is looked at.
    openSkill(CROPS);
    EXPECT_TRUE(client.sees("Still at work: Forestry"));
    client.tap("btn_go");
    client.wait(0.5);
    client.tap("btn_speedUp");
    EXPECT_EQ(studyProxy.getSkillLevel(FORESTRY), 4);
    EXPECT_EQ(studyProxy.getSkillOnUpgrade().code, 0);
    EXPECT_FALSE(isOpen("LayerSkillInfo"));
    client.wait(2);
    EXPECT_EQ(count("_Complete"), 0);
}
