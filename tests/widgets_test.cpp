/*
 * Drives the engine's widgets with simulated fingers and checks where they move, what they call
 * back and what they draw. Each test starts with a fresh client that shows an empty scene, puts
 * widgets into it and then feeds touches to the director, either step by step or through swipe and
 * flick. Frames only pass while the client waits, so what is animated is checked after a wait and
 * what must happen at once before it. Window coordinates grow upwards: a list at its top has its
 * lowest offset, view height minus content height, and 0 at its end.
 */
#include "client.h"
#include "engine/bars.h"
#include "engine/button.h"
#include "engine/listview.h"
#include "engine/mapview.h"
#include "engine/pageview.h"
#include "engine/particles.h"
#include "engine/press.h"
#include "engine/tableview.h"
#include "ui/effects/coins.h"

namespace {
struct Box : Node {
    explicit Box(Size size, std::string name = {}) {
        setSize(size);
        setName(std::move(name));
    }
};

class Widgets : public testing::Test {
protected:
    Client client;
    // Declared after the client, which has to exist before it can show the scene.
    Scene& scene = client.show<Scene>();

    // Returns what it was given, so that a widget can be added, placed and bound to a name in one
    // line.
    template <class T>
    T& put(T& view, Rect box) {
        view.setPosition(box.x, box.y);
        view.setSize({box.width, box.height});
        return view;
    }
    // A finger that goes there in this time, and rests before it leaves unless it flicks.
    void swipe(Vec2 from, Vec2 to, double seconds = 0.1, bool flicks = false) {
        director().press(1, from);
        // One step a frame, so 0.1 seconds make six moves. Less than a frame makes none, and the
        // finger jumps on release.
        int steps = int(seconds * 60);
        for (int i = 1; i <= steps; ++i) {
            client.wait();
            director().move(1, from + (to - from) * (float(i) / float(steps)));
        }
        // Resting lets the speed die away, so the release doesn't send the content flying.
        if (!flicks) client.wait(0.2);
        director().release(1, to);
        client.wait();
    }
    void flick(Vec2 from, Vec2 to) { swipe(from, to, 0.1, true); }
};
}  // namespace

TEST_F(Widgets, WhatCountsAsATap) {
    constexpr float FAR = std::numeric_limits<float>::infinity();
    struct Case {
        PressOptions options;
        // Each point is counted from the middle, not from the point before it.
        std::vector<Vec2> path;  // from the press in the middle of a node of 200 x 100
        bool taps;
    };
    // The node reaches 100 to each side of its middle, so 300 is outside. Slack limits how far the
    // finger may stray: 15 of 20 still taps, 21 loses the tap even if the finger returns. With
    // upright only the way up or down counts, so 300 to the side still taps. A clip that doesn't
    // contain the press, here one that ends at 400 while the finger is at 500, lets no press
    // begin.
    const Case cases[] = {
        {{}, {}, true},
        {{}, {{300, 0}}, false},          // released outside
        {{}, {{300, 0}, {10, 0}}, true},  // out and back in
        {{.slack = 20}, {{15, 0}}, true},
        {{.slack = 20}, {{21, 0}, {0, 0}}, false},
        {{.slack = 20, .upright = true}, {{300, 5}}, true},
        {{.slack = 20, .upright = true}, {{0, 21}}, false},
        {{.slack = FAR, .clip = Rect{0, 0, 640, 400}}, {}, false},
        {{.clip = Rect{0, 0, 640, 600}}, {}, true},
    };
    for (auto& each : cases) {
        auto& node = scene.add<Box>(Size{200, 100});
        node.setPosition(200, 450);
        // Mirrored about its anchor the node covers 200 to 400 and 450 to 550, so its middle is
        // 300, 500. The growth under the finger must respect the mirroring and leave it as it was.
        node.setScale(1, -1);
        node.setAnchor({0, 1});
        int taps = 0, presses = 0, cancels = 0;
        PressOptions options = each.options;
        options.scale = 1.1f;
        options.pressed = [&] { ++presses; };
        options.cancelled = [&] { ++cancels; };
        press(node, options, [&] { ++taps; });
        Vec2 middle{300, 500};
        director().press(1, middle);
        // Where the clip kept the finger out nothing was pressed, and the tint must not change
        // either.
        EXPECT_EQ(node.tint(), presses ? PRESSED_TINT : WHITE);
        for (Vec2 by : each.path) director().move(1, middle + by);
        director().release(1, middle + (each.path.empty() ? Vec2{} : each.path.back()));
        SCOPED_TRACE(&each - cases);
        EXPECT_EQ(taps, each.taps);
        // Every press ends in exactly one tap or one cancel.
        EXPECT_EQ(presses, taps + cancels);
        EXPECT_EQ(node.tint(), WHITE);
        EXPECT_EQ(node.scale(), (Vec2{1, -1}));
        // Otherwise it would lie under the finger in the next case.
        node.remove();
    }
}

TEST_F(Widgets, APressMadeAnewUnderTheFingerGoesOn) {
    auto& node = scene.add<Box>(Size{200, 100});
    std::string heard;
    press(node, [&] { heard += "old"; });
    director().press(1, {50, 50});
    // Replaces the callback while the finger is down; the release must reach the new one. That one
    // in turn replaces itself and removes its node while it runs, which must neither break it nor
    // call the third.
    press(node, [&] {
        heard += "new";
        press(node, [&] { heard += "next"; });
        node.remove();
    });
    director().release(1, {50, 50});
    EXPECT_EQ(heard, "new");
}

TEST_F(Widgets, AListScrollsUnderTheFingerAndFliesOn) {
    auto& list = put(scene.add<ListView>(), {0, 100, 640, 800});
    std::vector<int> tapped;
    for (int i = 0; i < 20; ++i) press(list.addRow<Box>(Size{640, 100}), [&tapped, i] { tapped.push_back(i); });
    int starts = 0, ends = 0;
    list.onDragStart = [&] { ++starts; };
    list.onDragEnd = [&] { ++ends; };
    // 20 rows of 100 in a view of 800: 800 - 2000 = -1200.
    EXPECT_EQ(list.offset().y, -1200);  // at the top

    swipe({300, 300}, {300, 420});
    // The finger went 120, but the first 20 are slack before a drag begins, so the list moves by
    // 100.
    EXPECT_NEAR(list.offset().y, -1100, 0.1);
    client.wait(0.5);
    EXPECT_NEAR(list.offset().y, -1100, 0.1);
    EXPECT_EQ(starts, 1);
    EXPECT_EQ(ends, 1);

    flick({300, 300}, {300, 420});
    client.wait(0.2);
    // The finger alone would bring it to -1000; the rest is its own flight.
    EXPECT_GT(list.offset().y, -900);
    EXPECT_LT(list.offset().y, 0);

    // A finger on a moving list stops it, and taps nothing.
    robot::tap(Vec2{300, 500});
    float stopped = list.offset().y;
    client.wait(0.5);
    EXPECT_EQ(list.offset().y, stopped);
    EXPECT_TRUE(tapped.empty());
    robot::tap(Vec2{300, 900 - 50});  // the row at the top edge
    // The finger is 50 below the top edge. With the list stopped at -880 that is 370 below the top
    // of its content, so row 3.
    EXPECT_EQ(tapped, std::vector{int((stopped + 1200 + 50) / 100)});

    // Past the end it can be pulled, and comes back.
    list.scrollTo(1);
    director().press(1, {300, 300});
    director().move(1, {300, 520});
    // Of 220 the slack takes 20, and past the end the list follows at half the way: 100.
    EXPECT_NEAR(list.pastEnd(), 100, 0.1);
    director().release(1, {300, 520});
    client.wait(1);
    EXPECT_EQ(list.offset().y, 0);
}

TEST_F(Widgets, RowsMakeRoomAndLeaveInTheirOwnCallback) {
    auto& list = put(scene.add<ListView>(), {0, 0, 640, 300});
    list.setGap(10);
    for (const char* name : {"a", "b", "c"}) {
        auto& row = list.addRow<Box>(Size{640, 100}, name);
        // The row removes itself inside its own callback, so the list has to bear losing a row in
        // the middle of a touch.
        press(row, [&row] { row.remove(); });
    }
    client.tap("b");
    EXPECT_EQ(list.rowCount(), 2);
    // What is below moves up: row a, the gap and row c make 210 from the top edge at 300.
    EXPECT_EQ(client.find("c").windowBox().y, 300 - 210);

    // A new size or a row inserted straight into the content must lay out the list again without
    // further calls.
    client.find("a").setSize({640, 150});
    list.content().insert(std::make_unique<Box>(Size{640, 80}, "new"), 1);
    EXPECT_EQ(list.row(1)->name(), "new");
    EXPECT_EQ(list.innerSize().height, 150 + 10 + 80 + 10 + 100);
    EXPECT_EQ(list.row(2)->windowBox().y, 300 - 350);

    // Row 1 begins 160 below the top and only 190 are left from there, less than the view's 300,
    // so the list stops at its end.
    list.scrollToRow(1);  // the rows from there on don't fill the view
    EXPECT_EQ(list.offset().y, 0);
    list.scrollToRow(0);

    // The finger can't reach what has scrolled out of view, though its node lies there.
    put(list, {0, 300, 640, 300});
    // Row c now spans 250 to 350 in the window, but the list is only seen from 300 up.
    robot::tap(Vec2{300, 280});
    EXPECT_EQ(list.rowCount(), 3);
    list.showRow(2);
    client.tap("c");
    client.wait(1);
    EXPECT_EQ(list.rowCount(), 2);
    // The 240 that are left don't fill the 300 of the view; they keep to its top, not its bottom.
    EXPECT_EQ(list.offset().y, 300 - 240);
}

TEST_F(Widgets, ALongListDrawsOnlyWhatIsInView) {
    struct Row : Box {
        explicit Row(int& drawn) : Box({640, 100}), drawn(drawn) {}
        // Counts each call and notes where the row was drawn last.
        void draw(Painter&, const Transform& at, Color) override { ++drawn, lowest = at.ty; }
        int& drawn;
        float lowest = 0;
    };
    auto& list = put(scene.add<ListView>(), {0, 0, 640, 800});
    int drawn = 0;
    for (int i = 0; i < 1000; ++i) list.addRow<Row>(drawn);
    for (float part : {0.f, 0.3f, 0.35f, 1.f}) {
        drawn = 0;
        list.scrollTo(part);
        director().draw(Canvas::current().begin(), Canvas::current().view());
        // Eight rows of 100 fill the view; the limit leaves room for a few at the edges, but not
        // for the thousand.
        EXPECT_LE(drawn, 14);
    }
    // The last scroll went to the end, where row 999 sits on the lower edge of the window. Drawing
    // counts downwards, so that is 960.
    EXPECT_EQ(static_cast<Row*>(list.row(999))->lowest, 960);  // and where it belongs
}

TEST_F(Widgets, AListInsideAListTakesItsOwnWayOnly) {
    // Its rows add up to 1400 in a view of 600, so it starts at -800, with the inner list at the
    // top from 400 to 600.
    auto& outer = put(scene.add<ListView>(), {0, 0, 640, 600});
    int tapped = 0;
    auto& inner = outer.addRow<ListView>(ScrollView::Direction::Horizontal);
    inner.setSize({640, 200});
    for (int i = 0; i < 10; ++i) press(inner.addRow<Box>(Size{150, 150}), [&] { ++tapped; });
    auto& text = outer.addRow<ScrollView>();  // with too little in it to scroll
    text.setSize({640, 200});
    text.setInnerSize({640, 100});
    for (int i = 0; i < 10; ++i) outer.addRow<Box>(Size{640, 100});

    swipe({400, 500}, {280, 510});
    // The main direction of the finger decides who gets it: 120 sideways less 20 of slack moves
    // the inner list, and the 10 upwards are ignored.
    EXPECT_NEAR(inner.offset().x, -100, 0.1);
    EXPECT_EQ(outer.offset().y, -800);
    swipe({400, 500}, {410, 570});
    EXPECT_NEAR(outer.offset().y, -750, 0.1);
    EXPECT_NEAR(inner.offset().x, -100, 0.1);
    // This begins on the text, which has nothing to scroll and has to leave the drag to the list
    // around it.
    swipe({400, 300}, {400, 370});
    EXPECT_NEAR(outer.offset().y, -700, 0.1);
    EXPECT_EQ(tapped, 0);
    outer.scrollTo(0);
    robot::tap(Vec2{400, 500});
    EXPECT_EQ(tapped, 1);
}

TEST_F(Widgets, ATableFillsFewCellsAgainAndAgain) {
    struct Cell : Box {
        Cell() : Box({320, 100}) {}
        int shows = -1;
    };
    auto& table = put(scene.add<TableView>(), {0, 0, 640, 500});
    int made = 0;
    std::vector<std::pair<int, TableView::Item>> touched;
    table.onItem = [&](int index, TableView::Item phase) { touched.emplace_back(index, phase); };
    // The first function makes a cell, the second fills it for an index. A cell is filled many
    // times, so the second must set everything that depends on the index.
    table.setCells([&] { return ++made, std::make_unique<Cell>(); }, [](Cell& cell, int index) { cell.shows = index; });
    table.setColumns(2);
    auto length = [](int row) { return row == 3 ? 200.f : 100.f; };
    table.reload(1001, length);
    // 1001 items in two columns need 501 rows; row 3 is 100 higher than the others.
    EXPECT_EQ(table.innerSize().height, 501 * 100 + 100);

    for (float part : {0.2f, 0.7f, 1.f, 0.f}) table.scrollTo(part);
    // Five rows of two are in view, so the jumps through the whole table have to reuse the cells
    // made at the start.
    EXPECT_LE(made, 14);
    for (int i = 0; i < 8; ++i) EXPECT_EQ(static_cast<Cell*>(table.cell(i))->shows, i);
    // Item 5 is in row 2, whose lower edge is 300 below the top of the view at 500.
    EXPECT_EQ(table.cell(5)->windowBox().y, 200);
    EXPECT_EQ(table.cell(900), nullptr);

    // It stays where it is when more rows come, and shows its end when rows go.
    table.setOffset({0, table.offset().y + 450});
    // 451 below the top of the content lies in row 3, which spans 300 to 500, and in the right
    // column: item 3 * 2 + 1 = 7.
    robot::tap(Vec2{500, 499});
    table.reload(1100, length);
    robot::tap(Vec2{500, 499});
    using enum TableView::Item;
    EXPECT_EQ(
        touched, (std::vector<std::pair<int, TableView::Item>>{{7, Pressed}, {7, Tapped}, {7, Pressed}, {7, Tapped}}));
    table.reload(11, length);
    // Eleven items need six rows, 700 in height. Having scrolled by 450 the view of 500 would
    // reach beyond them, so it is pulled back to the end.
    EXPECT_EQ(table.offset().y, 0);
    EXPECT_EQ(table.cell(11), nullptr);
    EXPECT_EQ(static_cast<Cell*>(table.cell(10))->shows, 10);
}

TEST_F(Widgets, PagesTurnInARing) {
    auto& pages = put(scene.add<PageView>(), {0, 0, 600, 400});
    for (const char* name : {"one", "two", "three"}) pages.addPage<Box>(Size{600, 400}, name);
    std::vector<int> turned;
    pages.onTurn = [&](int page) { turned.push_back(page); };
    // Looks at the place in the window, so it only holds once the turning has come to rest.
    auto inView = [&](const char* name) { return client.find(name).windowBox().x == 0; };

    swipe({300, 200}, {200, 200});
    client.wait(1);
    EXPECT_TRUE(inView("two"));
    swipe({300, 200}, {272, 200});  // too short
    client.wait(1);
    EXPECT_TRUE(inView("two"));
    // There is no page 5; without the ring it stops at the last.
    pages.turn(5);
    client.wait(1);
    EXPECT_TRUE(inView("three"));
    // Neither the swipe that was too short nor the place asked for is reported, only pages really
    // reached.
    EXPECT_EQ(turned, (std::vector{1, 2}));

    pages.setEndless(true);
    swipe({300, 200}, {200, 200});
    // The page counts as turned at once, before its animation ends.
    EXPECT_EQ(pages.current(), 0);
    client.wait(1);
    EXPECT_TRUE(inView("one"));
    swipe({300, 200}, {400, 200});
    client.wait(1);
    EXPECT_TRUE(inView("three"));
    pages.show(1);
    EXPECT_TRUE(inView("two"));
    // show() jumps without telling the listener, so there is no 1 at the end.
    EXPECT_EQ(turned, (std::vector{1, 2, 0, 2}));
}

TEST_F(Widgets, AMapMovesAndZoomsWithinItsLimits) {
    auto& map = put(scene.add<MapView>(), {0, 0, 640, 960});
    map.setInnerSize({2000, 2000});
    map.setZoomLimits(0.5f, 1.4f);
    // Brings the map's point 1000, 1000 to the middle of the view, 320, 480.
    map.setOffset(map.offsetFor({1000, 1000}, 1));
    int taps = 0, scrolled = 0, zoomed = 0;
    press(map.content().add<Box>(Size{2000, 2000}), [&] { ++taps; });
    map.onScroll = [&] { ++scrolled; };
    map.onZoom = [&] { ++zoomed; };

    // Two fingers that move apart: what is between them stays between them.
    director().press(1, {220, 480});
    director().press(2, {420, 480});
    director().move(1, {200, 480});
    director().move(2, {440, 480});
    // The fingers were 200 apart and are now 240, which makes 1.2. Their middle is still at 320,
    // 480, so the same point of the map must lie there.
    EXPECT_NEAR(map.zoom(), 1.2f, 1e-4);
    EXPECT_NEAR(map.content().toLocal({320, 480}).x, 1000, 0.1);
    director().move(2, {640, 480});
    // 440 apart would be 2.2; the limit holds it.
    EXPECT_NEAR(map.zoom(), 1.4f, 1e-4);
    director().release(1, {200, 480});
    Vec2 before = map.offset();
    director().move(2, {630, 470});  // the other one goes on alone
    // The remaining finger drags from where it is, without a jump left over from the zoom.
    EXPECT_NEAR(map.offset().x, before.x - 10, 0.01);
    director().release(2, {630, 470});
    EXPECT_EQ(taps, 0);
    EXPECT_GT(zoomed, 0);
    EXPECT_GT(scrolled, 0);

    map.setZoom(0.8f, 0.3);
    client.wait(0.4);
    EXPECT_FLOAT_EQ(map.zoom(), 0.8f);
    flick({320, 200}, {320, 700});
    flick({320, 200}, {320, 700});
    client.wait(2);
    EXPECT_EQ(map.offset().y, 0);  // no further than its edge

    // Code may look past the edge; the finger brings it back.
    map.moveTo({100, 50}, 1, 0.5);
    client.wait(0.6);
    EXPECT_EQ(map.offset(), (Vec2{100, 50}));
    robot::tap(Vec2{300, 300});
    EXPECT_EQ(taps, 1);
    // A tap leaves the map beyond its edge, but the first drag pulls it back within its limits.
    swipe({320, 480}, {350, 480});
    client.wait(1);
    EXPECT_EQ(map.offset(), (Vec2{0, 0}));
}

TEST_F(Widgets, AButtonThatCannotBeUsedLooksSo) {
    auto& behind = scene.add<Box>(Size{640, 960});
    auto& button = scene.add<Button>("normal.png", "pressed.png", "dim.png");
    button.setPosition(300, 300);
    button.setSize({200, 80});
    button.setTitle("Upgrade");
    int taps = 0, through = 0;
    // Would hear of a tap that falls through the button.
    press(behind, [&] { ++through; });
    button.onTap([&] { ++taps; });

    director().press(1, {300, 300});
    EXPECT_EQ(button.picture()->name(), "pressed.png");
    button.setEnabled(false);  // a reply came while the finger was on it
    director().release(1, {300, 300});
    EXPECT_EQ(button.picture()->name(), "dim.png");
    // Changes only the look: the tap below must still do nothing.
    button.setBright(true);  // it only waits
    EXPECT_EQ(button.picture()->name(), "normal.png");
    robot::tap(button);
    EXPECT_EQ(taps, 0);

    button.setEnabled(true);
    robot::tap(button);
    EXPECT_EQ(taps, 1);
    // Even when disabled the button keeps the finger from what lies behind it.
    EXPECT_EQ(through, 0);
}

TEST_F(Widgets, ASliderInAListTellsOfTheFingerOnly) {
    auto& list = put(scene.add<ListView>(), {0, 0, 640, 400});
    auto& row = list.addRow<Box>(Size{640, 200});
    auto& slider = row.add<Slider>("track.png", "bar.png", "knob.png");
    slider.setSize({400, 30});
    slider.setPosition(300, 100);  // from 100 to 500
    list.addRow<Box>(Size{640, 1000});
    std::vector<int> heard;
    slider.onChange = [&](float percent) {
        heard.push_back(int(std::lround(percent)));
        // Setting the value inside the callback must not call it again, or this would never end.
        slider.setPercent(std::max(percent, 10.f));
    };
    slider.setPercent(50);
    EXPECT_TRUE(heard.empty());
    EXPECT_EQ(slider.knob().windowBox().center().x, 300);

    director().press(1, {300, 300});
    for (float x : {304.f, 340.f, 50.f, 700.f}) director().move(1, {x, 300});
    director().release(1, {700, 300});
    // The first move of 4 is within the slack. At 340 it is (340 - 100) / 400 = 60 percent, and
    // beyond both ends it is held at 0 and 100.
    EXPECT_EQ(heard, (std::vector{60, 0, 100}));
    swipe({300, 300}, {303, 360});  // up and down it is the list's
    EXPECT_EQ(heard.size(), 3u);
    EXPECT_GT(list.offset().y, -800);
}

TEST_F(Widgets, BarsBearAnyShare) {
    Bar bar("bar.png");
    // A share that is no number, as from dividing zero by zero, shows an empty bar.
    for (auto [given, shown] : {std::pair{-5.f, 0.f}, {250.f, 100.f}, {std::nanf(""), 0.f}, {40.f, 40.f}}) {
        bar.setPercent(given);
        EXPECT_FLOAT_EQ(bar.percent(), shown);
    }
    auto& box = scene.add<CheckBox>("box.png", "mark.png");
    box.setPosition(100, 100);
    std::vector<bool> heard;
    box.onChange = [&](bool checked) { heard.push_back(checked); };
    box.setChecked(true);
    robot::tap(box);
    robot::tap(box);
    // setChecked() is silent, so the first thing heard is the tap that clears the mark.
    EXPECT_EQ(heard, (std::vector{false, true}));
}

TEST_F(Widgets, CoinsBurstAgainAndAgain) {
    const Node& coins = scene.add(coinBursts({300, 300}, 3));
    auto areDown = [&] { return static_cast<Particles&>(*coins.children().front()).finished(); };
    EXPECT_FALSE(areDown());
    client.wait(2.8);
    // The bursts are three seconds apart: after 2.8 the coins have come down, after 3.2 the next
    // ones are flying.
    EXPECT_TRUE(areDown());
    client.wait(0.4);
    EXPECT_FALSE(areDown());
}

TEST_F(Widgets, ASceneThatATouchHasLeftDoesNothingMore) {
    int frames = 0;
    eachFrame(&scene, [&](double) { ++frames; });
    client.wait();
    const int before = frames;
    // The new scene covers this one in the middle of a touch. From then on its frame callbacks
    // must stop, at once and not one frame later.
    press(scene.add<Box>(Size{640, 960}), [] { director().push(std::make_unique<Scene>()); });
    robot::tap({300, 300});
    client.wait();
    EXPECT_EQ(frames, before);
}

TEST_F(Widgets, AnActionKeepsItsPaceWhoeverStartsIt) {
    Node &first = scene.add<Box>(Size{}), &second = scene.add<Box>(Size{});
    first.run(delay(0.01));
    // The first node's turn in this frame may have passed already, so the time of the frame must
    // not be lost or counted twice for the new action.
    second.run(sequence(delay(0.01), call([&] { first.run(moveBy(1, {100, 0})); })));  // in the frame of its end
    client.wait(0.5);
    // 100 a second for about half a second; 5 are the way of three frames.
    EXPECT_NEAR(first.position().x, 50, 5);
}

TEST_F(Widgets, ALeftSceneIsToldOnce) {
    struct Guest : Node {
        explicit Guest(int& left) : times(left) {}
        // The counter lies outside the scene, since it is read after the scene is gone.
        void left() override { ++times; }
        int& times;
    };
    int left = 0;
    scene.add<Guest>(left);
    director().replace(std::make_unique<Scene>());
    client.wait();
    EXPECT_EQ(left, 1);
}
