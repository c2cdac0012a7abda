// Countdowns, tabs, carousels, lists that grow, tips, effects, fly-ins, the banner of news.
#include "building/selector.h"
#include "engine/button.h"
#include "engine/notice.h"
#include "gallery.h"
#include "model/global.h"
#include "model/guide.h"
#include "model/notices.h"
#include "tables/text.h"
#include "ui/cells/carousel.h"
#include "ui/cells/countdown.h"
#include "ui/cells/pagedlist.h"
#include "ui/cells/tabs.h"
#include "ui/cells/touchslider.h"
#include "ui/colors.h"
#include "ui/effects/effects.h"
#include "ui/effects/horn.h"
#include "ui/effects/winnings.h"
#include "ui/keep.h"
#include "ui/popups/tip.h"
#include "ui/strings.h"

using proxy::systemProxy;

// Tries small widgets and effects on the page that the fixture holds, and checks them on their way
// as well as at their end. Time passes by client.wait(), and countdowns run on the server clock
// that setServerTime() moves, so half-done states can be caught. Gestures go through robot and
// client as a player's would, and counters or lists filled by the callbacks show how often and
// with what a widget answered. Several tests push a scene over the page and pop it again, to see
// what sleeps meanwhile and what is caught up.
TEST_F(Gallery, CountdownsGoByTheServersClock) {
    systemProxy.setServerTime(1000);
    auto& label = place<Text>("", 24.f, COLOR_INK);
    auto& bar = place<Bar>("ui/kit/bar_green.png");
    bar.setEdges({8, 8, 0, 0});
    bar.setSize({400, 16});
    int ended = 0;
    // The label shows what is left and the bar what has passed: at 1025, 25 of the 100 seconds are
    // gone, which gives 00:01:15 and 25 percent.
    countdown(label, {.end = 1100, .begin = 1000, .bar = &bar, .ended = [&] { ++ended; }});
    EXPECT_EQ(label.text(), "00:01:40");
    systemProxy.setServerTime(1025);
    EXPECT_EQ(label.text(), "00:01:15");
    EXPECT_EQ(bar.percent(), 25);
    look("countdown");

    director().push(std::make_unique<Scene>());
    client.wait();
    systemProxy.setServerTime(1200);
    EXPECT_EQ(ended, 0) << "a covered screen sleeps";
    director().pop();
    client.wait();
    EXPECT_EQ(label.text(), "00:00:00");
    // The end passed while the page was covered. It is told once the page is back, and further
    // ticks past the end don't tell it again.
    systemProxy.setServerTime(1201);
    systemProxy.setServerTime(1202);
    EXPECT_EQ(ended, 1);

    int asked = 0;
    const Countdown ask{.end = 1210, .asks = [&] { ++asked; }};
    countdown(label, ask);
    systemProxy.setServerTime(1210);
    EXPECT_EQ(asked, 0) << "the server's clock may be a little behind";
    systemProxy.setServerTime(1211);
    // Set anew with the same end, it must not ask again, or a server that repeats its answer would
    // be asked over and over.
    countdown(label, ask);  // its answer was the same
    systemProxy.setServerTime(1212);
    EXPECT_EQ(asked, 1);
}

TEST_F(Gallery, APageAsksAgainAfterALogin) {
    int asked = 0;
    askEachLogin(page, [&] { ++asked; });
    fire(notice::LOGGED_IN_AGAIN);
    EXPECT_EQ(asked, 1);
    director().push(std::make_unique<Scene>());
    client.wait();
    fire(notice::LOGGED_IN_AGAIN);
    EXPECT_EQ(asked, 1);
    // The login missed while covered is made up for on the first return, which gives 2; the second
    // return has nothing to catch up, so it stays 2.
    for (int visit = 0; visit < 2; ++visit) {
        director().pop();
        client.wait();
        EXPECT_EQ(asked, 2);
        director().push(std::make_unique<Scene>());
        client.wait();
    }
}

TEST_F(Gallery, TabsBuildTheirPagesOnce) {
    auto& row = place<Row>();
    Tabs tabs;
    int built = 0;
    for (int i = 1; i <= 3; ++i) {
        auto& button = row.add<Button>("ui/kit/tab_off.png", "", "ui/kit/tab_on.png");
        button.setName(fmt::format("tab{}", i));
        button.setEdges({16, 16, 16, 0});
        button.setSize({180, 60});
        button.setTitle(fmt::format("Tab {}", i));
        setBadge(button, i * i * i * i - 1);
        // Called when a tab is first opened. i is copied, since the loop's variable is gone by
        // then, and the type Node& keeps the lambda from returning a copy.
        tabs.add(
            button, [&, i]() -> Node& { return ++built, place<Text>(fmt::format("Page {}", i), 24.f, COLOR_INK); });
    }
    tabs.choose(0);
    EXPECT_TRUE(client.sees("Page 1"));
    client.tap("tab3");
    EXPECT_TRUE(client.sees("Page 3") && !client.sees("Page 1"));
    look("tabs");
    client.tap("tab1");
    client.tap("tab1");
    EXPECT_TRUE(client.sees("Page 1") && !client.sees("Page 3"));
    // Pages 1 and 3: the second tab was not opened, and going back to the first showed the page
    // already built.
    EXPECT_EQ(built, 2);
}

TEST_F(Gallery, ACarouselGoesRound) {
    auto& frame = place<Plain>(COLOR_SOFT, Size{600, 300});
    std::vector<int> built;
    auto& ring = frame.add<Carousel>(4, [&](int index) {
        built.push_back(index);
        return std::make_unique<Text>(fmt::format("Package {}", index), 32.f);
    });
    client.wait();
    EXPECT_TRUE(client.sees("Package 0"));
    // Drawn to the right, the ring goes back from 0 to 3, the last of four. Just these two are
    // built, so neighbours aren't made ahead.
    robot::drag({200, 800}, {500, 800});
    client.wait(0.5);
    EXPECT_EQ(ring.current(), 3);
    EXPECT_EQ(built, (std::vector{0, 3}));
    look("carousel");
    ring.turnEvery(7);
    client.wait(7.5);
    EXPECT_EQ(ring.current(), 0);
}

TEST_F(Gallery, APagedListAsksForMoreWhenPulled) {
    PagedList& list = place<PagedList>();
    list.setSize({600, 500});
    list.setCells([] { return std::make_unique<Text>("", 24.f, COLOR_INK); },
        [](Text& row, int index) { row.setText(fmt::format("Row {}", index + 1)); });
    int asked = 0;
    list.onMore = [&] { ++asked; };
    auto pull = [&](float way) {
        // Lets the list come to rest first, so that a pull doesn't start in the swing of the one
        // before.
        client.wait(2);
        robot::drag({320, 500}, {320, 500 + way});
        client.wait(2);
    };
    // Ten rows of 80 make 800, more than the 500 shown, so there is an end to scroll to. The last
    // argument says that more can be had, and the hint 115189 depends on it.
    list.reload(10, 80, true);
    list.scrollTo(1);
    EXPECT_TRUE(client.sees(text(115189)));
    look("pagedlist");
    pull(60);
    EXPECT_EQ(asked, 0);
    pull(300);
    EXPECT_EQ(asked, 1);
    list.reload(13, 80, false);
    list.scrollTo(1);
    EXPECT_FALSE(client.sees(text(115189)));
    pull(300);
    EXPECT_EQ(asked, 1);
}

TEST_F(Gallery, TipsCloseByATap) {
    int closed = 0;
    Tip::showNode(
        "Here you find the gifts that members of your alliance have shared.", [&] { ++closed; }, Vec2{320, 600});
    auto& box = page.add<Tooltip>("One point of energy every six minutes.");
    box.setPosition(320, 300);
    float low = box.size().height;
    box.updateTip("One point of energy every six minutes. The next one comes in 00:04:12, and all are back tomorrow.");
    EXPECT_GT(box.size().height, low);
    EXPECT_EQ(box.size().width, 330);
    EXPECT_LT(Tooltip("Free", 200, Tooltip::Below).size().width, 100);
    client.wait(0.5);
    look("tips");
    robot::tap({20, 20});
    client.wait();
    EXPECT_EQ(closed, 1);
    // Removed by code, a tip doesn't call its callback; closed by a tap, it does.
    Tip::showNode("Again", [&] { ++closed; }).remove();
    EXPECT_EQ(closed, 1);

    // With the last argument true the words appear bit by bit: after half a second the start is
    // there and the end isn't.
    Tip::show("A wise lord builds farms before towers.", {}, nullptr, true);
    client.wait(0.5);
    EXPECT_TRUE(client.sees("A wise") && !client.sees("towers"));
    client.wait(5);
    EXPECT_TRUE(client.sees("A wise lord builds farms before towers."));
    look("speech");
}

TEST_F(Gallery, NumbersRollAndBarsStep) {
    auto& label = place<Text>("", 32.f, COLOR_INK);
    rollLabel(label, 500, 0);
    client.wait();
    // The first step is between 4 and 5 and fractions are cut: 495.x on the way down, 4.x on the
    // way up.
    EXPECT_EQ(label.text(), "495");
    rollLabel(label, 0, 500);
    client.wait();
    EXPECT_EQ(label.text(), "4");
    client.wait(2.1);
    EXPECT_EQ(label.text(), "500");
    rollLabel(label, 500, 900);
    client.wait();
    // Written while the roll to 900 still runs, which has to give up instead of overwriting it.
    label.setText("700");
    client.wait(0.1);
    EXPECT_EQ(label.text(), "700") << "what is written meanwhile stays";

    auto& bar = place<Bar>("ui/kit/bar_green.png");
    bar.setPercent(0);
    progressTo(bar, 80);
    client.wait(0.1);
    EXPECT_GT(bar.percent(), 0);
    EXPECT_LT(bar.percent(), 80);
    client.wait(0.2);
    EXPECT_EQ(bar.percent(), 80);

    addPowerAnimal(1250);
    client.wait(0.4);
    EXPECT_TRUE(client.sees("+1,250"));
    look("power");
    client.wait(1);
    EXPECT_FALSE(client.sees("+1250"));
}

TEST_F(Gallery, EffectsEndWhereTheyBegan) {
    auto& bell = page.add<Image>("ui/notice_horn.png");
    bell.setPosition(100, 100);
    Rect home = bell.box();
    nodeSwing(bell);
    client.wait(0.15);
    EXPECT_NE(bell.rotation(), 0);
    client.wait(1);
    EXPECT_NEAR(bell.rotation(), 0, 0.01);
    EXPECT_NEAR(bell.box().y, home.y, 0.1);

    auto& card = page.add<Image>("common/common_itembg1.png");
    auto& picture = card.add<Image>("goods/item001.png");
    auto& button = card.add<Button>("ui/kit/button_green.png");
    card.setPosition(300, 300);
    // Comes from {0, 0} to where the card stood, so its place must be set before the call.
    fadeInMoveForm(card, {0, 0});
    client.wait(0.1);
    EXPECT_LT(card.position().x, 300);
    client.wait(0.2);
    EXPECT_EQ(card.position(), (Vec2{300, 300}));
    // Goes down to the children but passes over buttons, which keep their colours.
    grayOut(card);
    EXPECT_TRUE(card.gray() && picture.gray() && !button.gray());
    grayOut(card, false);
    EXPECT_FALSE(card.gray() || picture.gray());
}

TEST_F(Gallery, WinningsBurstAndFlyHome) {
    const Value gains{{"food", 12500}, {"gold", 50}, {"200001", 3}, {"200002", 12}, {"200003", 1}, {"1", 5}};
    showWinnings(itemsOf(gains), {.from = Vec2{480, 260}});
    for (int frame = 0; frame < 30; ++frame) {
        if (frame == 8) {
            EXPECT_TRUE(client.sees("+12,500") && client.sees("+12"));
        }
        look(fmt::format("winnings_{:02}", frame));
        client.wait(0.1);
    }
    EXPECT_FALSE(areWinningsShown());

    int landed = 0;
    showWinnings(itemsOf(gains), {.landed = [&] { ++landed; }});
    client.wait(1);
    showPopup<Popup>();  // isn't covered: they leave at once
    client.wait(1.4);
    EXPECT_EQ(landed, 1);
    showWinnings(itemsOf(Value{{"exp", 160}}), {.landed = [&] { ++landed; }});
    while (areWinningsShown()) {
        EXPECT_FALSE(robot::find("satchel")) << "experience lies in no bag";
        client.wait(0.1);
    }
    EXPECT_EQ(landed, 2);
    // Nothing to show still calls landed, and at once, without a wait.
    showWinnings({}, {.landed = [&] { ++landed; }});
    EXPECT_EQ(landed, 3) << "what follows isn't lost";

    showWinnings(itemsOf(gains));
    client.show<Page>();
    director().pop();
    client.wait();
    EXPECT_FALSE(areWinningsShown()) << "another screen has covered them";
}

TEST_F(Gallery, NewsOfThePalaceComeFromTheTop) {
    proxy::guideProxy.setStep(Guide::FINISH_GUIDE);
    for (auto* words : {"The Blue Dragons have taken the palace of kingdom 12!", "Payday!"})
        dispatchPush(10000, {{"type", 1}, {"content", words}});
    client.wait(2);
    EXPECT_FALSE(client.sees("Blue Dragons")) << "who still logs in would miss them";
    // The pushes came before this and were kept; the city's view lets the first one out.
    global.view = RootView::City;
    client.wait(2);
    EXPECT_TRUE(client.sees("Blue Dragons"));
    EXPECT_FALSE(client.sees("Payday!")) << "it would hide the first";
    look("palace");
    client.wait(4);
    EXPECT_TRUE(client.sees("Payday!"));
}

TEST_F(Gallery, NewsRunOneAfterTheOther) {
    global.view = RootView::City;
    dispatchPush(10000, {{"type", 2}, {"content", "The gates are open"}});
    client.wait(0.5);
    EXPECT_TRUE(client.sees("The gates are open"));
    dispatchPush(10000, {{"type", 7}, {"content", "A horn sounds"}});
    client.waitFor([&] { return client.sees("A horn sounds"); });
    client.tap("horn_close");
    EXPECT_FALSE(robot::find("horn"));
    PopupHorn::push({{"type", 0}, {"content", "Maintenance\nat noon"}});
    PopupHorn::push({{"type", 4}, {"content", "Who joins us?"}, {"fromName", "Aldric"}});
    client.wait(5);
    EXPECT_TRUE(client.sees("Maintenance at noon"));
    look("horn");
    // This one waits behind the first, and the horn goes away by itself when nothing is left to
    // tell.
    client.waitFor([&] { return client.sees("Aldric:Who joins us?"); }, 80);
    client.waitFor([&] { return !robot::find("horn"); }, 20);
}

TEST_F(Gallery, TheWheelChoosesWhatIsNearest) {
    std::vector<Selector::Item> items;
    for (auto name : {"Farm", "Sawmill", "Iron mine", "Silver mine", "Barracks"}) {
        auto icon = std::make_unique<Image>("common/common_btn3.png");
        icon->add<Image>("ui/kit/icon_food.png").setPosition(56, 56);
        items.push_back({std::move(icon), name});
    }
    std::vector<int> chosen;
    auto& wheel = page.add<Selector>(
        std::move(items), [&](int index) { chosen.push_back(index); }, 2);
    wheel.setPosition(180, 480);
    client.wait();
    look("wheel");
    // Five pixels make one degree. From the start at 2, the turn of 9 degrees falls back and
    // reports nothing, 12 is enough for 3, and the long way back ends at 1.
    for (float way : {-45.f, -60.f, 1000.f}) {  // 9, 12 and -200 degrees
        robot::drag({300, 480}, {300, 480 + way});
        client.wait(0.5);
    }
    robot::tap(Vec2{381, 619});  // the next one
    client.wait(0.5);
    EXPECT_EQ(chosen, (std::vector{3, 1, 2}));
}

TEST_F(Gallery, CardsAreDrawnAside) {
    auto& frame = place<Plain>(COLOR_SOFT, Size{600, 500});
    std::vector<int> tapped;
    frame.add<TouchSlider>(std::vector<TouchSlider::Card>{{"Sets", "ui/weapon1.png"}, {"Helmets", "ui/helmet1.png"}},
        [&](int card) { tapped.push_back(card); });
    client.wait();
    look("cards");
    Vec2 middle = frame.windowBox().center();
    auto draw = [&](float way) {
        robot::drag(middle, middle + Vec2{way, 0});
        client.wait(0.5);
        robot::tap(middle);
    };
    // A card gives way past 100 pixels, not at 100, so the first draw leaves card 1. The third
    // finds no card after 2 and stays, and 101 the other way leads back to 1.
    draw(-100);
    draw(-101);
    draw(-300);
    draw(101);
    EXPECT_EQ(tapped, (std::vector{1, 2, 2, 1}));
}

TEST(Strings, AreCountedAndCutByLetters) {
    EXPECT_EQ(utfstrlen("aé中"), 3u);
    // Both numbers are places counted from 1, with the second included: 1 to 2 is two letters.
    EXPECT_EQ(utf8sub("中文字", 1, 2), "中文");
    EXPECT_EQ(utf8sub("中文字", -2), "文字");
    EXPECT_EQ(utf8sub("中文字", 0, 9), "中文字");
    // The end lies before the start, which gives nothing; a start past the last letter does the
    // same.
    EXPECT_EQ(utf8sub("中文字", 3, 2), "");
    EXPECT_EQ(utf8sub("中文字", 4), "");
    // A byte that isn't valid UTF-8 counts as one letter and becomes U+FFFD.
    EXPECT_EQ(utf8sub("a\xff", 1, 5), "a\uFFFD");
}
