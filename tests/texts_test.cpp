/*
 * Checks that text is repaired, measured, cut, wrapped, drawn and edited by whole letters, not by
 * bytes. The plain functions are called directly; the nodes are added to a scene shown by a test
 * client and are touched through robot::tap at window coordinates. Several expected sizes come
 * from measureText at run time, so they follow the font instead of fixed pixels.
 */
#include "engine/edit.h"
#include "engine/label.h"
#include "engine/richtext.h"
#include "tests/client.h"

class Texts : public testing::Test {
protected:
    Client client;
    Scene& scene = client.show<Scene>();
};

static std::string times(int count, std::string_view unit) {
    std::string all;
    while (count-- > 0) all += unit;
    return all;
}

TEST(Showable, WhatOthersSendIsRepaired) {
    EXPECT_EQ(showable("tab\tbell\a\r\nnew"), "tab bell\nnew");
    // xFF can begin no UTF-8 letter, and xE5 x9F are the first two bytes of a letter of three. The
    // unfinished pair gives one U+FFFD, not two.
    EXPECT_EQ(showable("x\xFFy \xE5\x9F"), "x\uFFFDy \uFFFD");
    EXPECT_EQ(showable("a\u202Eb\u2066c"), "abc") << "marks that would turn the words after a name";
    EXPECT_EQ(showable("القلعة ที่ e\u0301"), "القلعة ที่ e\u0301");
    // Of 10,001 bytes fewer than 20 may stay: the e and at most nine accents of two bytes.
    EXPECT_LT(showable("e" + times(5000, "\u0301")).size(), 20u) << "marks piled on one letter";
}

TEST_F(Texts, CutsAndWrapsWholeLetters) {
    float width = measureText("城堡等级二十五").width;
    EXPECT_EQ(cutText("城堡等级二十五", width), "城堡等级二十五");
    std::string cut = cutText("城堡等级二十五", width - 1);
    // A letter cut between its bytes would be repaired into U+FFFD by showable, and the two would
    // differ.
    EXPECT_TRUE(cut.ends_with("...") && cut.starts_with("城堡等级") && cut == showable(cut)) << cut;
    EXPECT_LE(measureText(cut).width, width);
    EXPECT_EQ(cutText("wide", 1), "...");

    EXPECT_EQ(wrapText("a\n\nb", 300), "a\n\nb");
    std::string wrapped = wrapText("Замок уровня двадцать пять", 100);
    EXPECT_LE(measureText(wrapped).width, 100);
    EXPECT_GE(std::count(wrapped.begin(), wrapped.end(), '\n'), 2);
    // Breaks are only put in: the spaces around them stay, so without the newlines the text is as
    // before.
    std::erase(wrapped, '\n');
    EXPECT_EQ(wrapped, "Замок уровня двадцать пять");
}

TEST_F(Texts, AnyTextFitsItsBox) {
    const float line = measureText("A").height;
    struct {
        Text::Fit fit;
        Size box;
        // Counted in lines of full size. Shrink may take four in a box two lines high, and a box
        // lower than one line still gets one.
        size_t most;  // lines
    } cases[] = {{Text::Fit::Cut, {120, 0}, 1}, {Text::Fit::Cut, {120, 2 * line}, 2}, {Text::Fit::Shrink, {120, 0}, 1},
        {Text::Fit::Shrink, {120, 2 * line}, 4}, {Text::Fit::Cut, {120, line / 2}, 1}};
    for (std::string_view unit : {"word ", "x", "ا1(", "城", "\xFF", "a\n", "\u0301", "ที่", "\U0001F600"}) {
        for (auto& each : cases) {
            auto& text = scene.add<Text>(times(300, unit));
            text.setFit(each.fit);
            text.setSize(each.box);
            EXPECT_LE(text.textSize().width, each.box.width + 4) << unit;
            EXPECT_LE(text.textSize().height, line * float(each.most) + 1) << unit;
            text.remove();
        }
    }
}

TEST_F(Texts, HostileTextsCostLittle) {
    for (std::string_view unit : {"x", "ا", "\u0301", "\xFF", "★", "a\n"}) {
        std::clock_t start = std::clock();
        measureText(times(10'000, unit), {}, 300);
        double seconds = double(std::clock() - start) / CLOCKS_PER_SEC;
        EXPECT_LT(seconds, 3) << unit;
    }
}

TEST_F(Texts, NodeIsAsLargeAsItsText) {
    auto& text = scene.add<Text>("12:00", 20);
    // With anchor 1 the position is the right edge, so a further digit must move the left edge and
    // leave 600 in place.
    text.setAnchor({1, 0});
    text.setPosition(600, 0);
    Size before = text.size();
    text.setText("112:00");
    EXPECT_GT(text.size().width, before.width);
    EXPECT_FLOAT_EQ(text.box().x + text.box().width, 600);
    // A height of 0 leaves the height to the text: five words in a width of 40 take at least four
    // lines.
    text.setSize({40, 0});
    text.setText("Wheat and iron and wood");
    EXPECT_EQ(text.size().width, 40);
    EXPECT_GE(text.size().height, 4 * before.height);
}

TEST_F(Texts, GlyphsAreDrawnWithPicturesInOneCall) {
    scene.add<Text>("One", 20).setPosition(10, 10);
    auto& outlined = scene.add<Text>("Two", 30, Color{255, 0, 0, 255});
    outlined.setPosition(10, 50);
    outlined.setOutline(2);
    Canvas& canvas = Canvas::current();
    Painter& painter = canvas.begin();
    director().draw(painter, canvas.view());
    canvas.present();
    // Three glyphs for One, and three for Two drawn twice because of the outline: 3 + 2 * 3.
    EXPECT_EQ(painter.quads, 9);
    EXPECT_EQ(painter.drawCalls, 1);
}

TEST_F(Texts, LinksAreTapped) {
    auto& rich = scene.add<RichText>(300.f);
    std::string tapped;
    rich.addText("Bring all your soldiers to the ");
    rich.addLink("512:300 now", {0, 200, 0, 255}, [&] {
        tapped += "place";
        // This removes the link whose callback is still running.
        rich.clear();
    });
    rich.addText(" القلعة ");
    auto& picture = rich.addPicture(std::make_unique<Text>("*", 60));
    rich.addLink("join", {0, 200, 0, 255}, [&] { tapped += "join"; });
    const float line = measureText("A").height;
    // The first link breaks over two lines: the upper has plain height, the lower is as high as
    // the picture.
    EXPECT_EQ(rich.size().height, line + picture.size().height);

    robot::tap(rich.toWindow({5, rich.size().height - 5}));
    EXPECT_EQ(tapped, "") << "plain text";
    robot::tap(picture.toWindow({picture.size().width + 4, picture.size().height / 2}));
    EXPECT_EQ(tapped, "join");
    robot::tap(rich.toWindow({5, picture.size().height / 2}));
    EXPECT_EQ(tapped, "joinplace") << "the link's end on the second line";
    EXPECT_EQ(rich.size().height, line);
}

TEST_F(Texts, TypingWritesWhereTheCaretIs) {
    auto& edit = scene.add<Edit>(Size{200, 40});
    std::string events;
    edit.began = [&] { events += "b"; };
    edit.changed = [&] { events += "c"; };
    edit.returned = [&] { events += "r"; };
    edit.ended = [&] { events += "e"; };
    edit.setLimit(8);
    edit.setText("ae\u0301");
    robot::tap({190, 20});
    ASSERT_TRUE(edit.isOpen());
    edit.composing("ni");
    EXPECT_EQ(edit.text(), "ae\u0301");
    edit.typed("你\n");
    edit.pressed(Key::Left);
    edit.pressed(Key::Left);
    edit.pressed(Key::Backspace);
    EXPECT_EQ(edit.text(), "a你") << "a letter goes with its marks";
    setClipboard("0123456789");
    edit.pressed(Key::Paste);
    // The limit of 8 is full with seven letters, as the wide one counts double: 1 + 5 + 2.
    EXPECT_EQ(edit.text(), "a01234你");
    edit.pressed(Key::Enter);
    EXPECT_FALSE(edit.isOpen());
    // Neither setText nor composing counts as a change; the three are typing, Backspace and Paste.
    EXPECT_EQ(events, "bcccre");

    edit.setNumeric(true);
    edit.setText("");
    edit.open();
    edit.typed("-1x5");
    EXPECT_EQ(edit.text(), "15");
    robot::tap({500, 500});
    EXPECT_FALSE(edit.isOpen()) << "a touch elsewhere closes it";
    edit.open();
    // An edit removed while open must give up the keys, or they would go to a node that is gone.
    edit.remove();
    EXPECT_EQ(director().typing(), nullptr);
}

TEST_F(Texts, CaretStaysInSight) {
    auto& edit = scene.add<Edit>(Size{100, 60});
    edit.setLines(true);
    edit.open();
    edit.typed(times(30, "many words "));
    edit.pressed(Key::Up);
    edit.pressed(Key::Enter);
    edit.typed("\u2028x");
    EXPECT_EQ(std::ranges::count(edit.text(), '\n'), 2);
    // Home goes to the start of the whole text, not of the line, so Down leads to the second line
    // shown.
    edit.pressed(Key::Home);
    edit.pressed(Key::Down);
    edit.typed("!");
    size_t place = edit.text().find('!');
    EXPECT_GT(place, 4u);
    EXPECT_LT(place, 20u) << "one line below the first";
    robot::tap(edit.toWindow({1, 59}));
    edit.typed("?");
    EXPECT_EQ(edit.text()[0], '?') << "it scrolled back to the first line";
}

TEST_F(Texts, ShrinksRatherThanSplitAWord) {
    auto& text = scene.add<Text>("Отправить", 20);
    text.setFit(Text::Fit::Shrink);
    const float line = text.textSize().height;
    // Split in two, the word would fit at full size; a height below one line shows that it was
    // shrunk instead.
    text.setSize({text.textSize().width * 0.8f, 2 * line});
    EXPECT_LT(text.textSize().height, line);

    const float word = measureText("Kriegstrommel").width;  // only its comma is too wide
    text.setText("Kriegstrommel, 12");
    for (auto fit : {Text::Fit::Shrink, Text::Fit::Free}) {
        text.setFit(fit);
        text.setSize({word + 1, 2 * line});
        EXPECT_LT(text.fittedSize(), 20);
    }
}
