/*
 * Writes small layout files into a temporary folder, loads them through Layout and checks the
 * nodes that come out: where they stand, how rows and columns share out room, which looks come
 * from styles and includes, what the log says of mistakes and how clips play. The fixture points
 * the file search at that folder for one test and sets it back to res afterwards. The last test
 * stands outside the fixture and loads the game's own files, which must leave the log empty. Boxes
 * count from the lower left corner, y upwards, in a window of 640 by 960.
 */
#include "engine/layout.h"

#include "client.h"
#include "engine/action.h"
#include "engine/button.h"
#include "engine/files.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/listview.h"
#include "engine/timeline.h"

#include <filesystem>
#include <fstream>

namespace {

class Layouts : public testing::Test {
protected:
    // What was read earlier is forgotten, or a test could be given the styles.xml of the one
    // before it.
    Layouts() {
        std::filesystem::create_directories(folder + "/layout");
        files::setSearchPath({folder});
        Layout::forgetFiles();
    }
    // The search path outlives the fixture, so it goes back to res for tests that need the real
    // files.
    ~Layouts() override {
        files::setSearchPath({"res"});
        Layout::forgetFiles();
        std::filesystem::remove_all(folder);
    }
    // Each gets a name of its own: a file is read once.
    std::string write(const std::string& text) {
        // Static, so the numbers run on from one test to the next: t1, t2 and so on.
        static int count = 0;
        std::string name = "layout/t" + std::to_string(++count);
        std::ofstream(folder + "/" + name + ".xml") << text;
        // A layout is asked for by its .csb name, while its text lies in the .xml beside it.
        return name + ".csb";
    }

    Client client;
    const std::string folder = testing::TempDir() + "layouts";
};

TEST_F(Layouts, PlacesFitEveryWindow) {
    // Two opposite sides give a size: list is 640-20-20 = 600 wide and 960-110-90 = 760 high.
    // Without a side, y counts from the middle: half is 960-40 = 920 high and centred at 480+10,
    // so its lower edge is at 490-460 = 30.
    std::string file = write(R"(
<Panel>
  <Panel name="head" height="100" left="0" right="0" top="0"/>
  <Panel name="list" left="20" right="20" top="110" bottom="90"/>
  <Panel name="half" size="50% 100%-40" left="25%" y="10"/>
  <Image name="pin" picture="none.png" size="40 60" right="10" bottom="5" scale="-0.5 1"/>
  <Text name="gold" text="12" right="30" top="20"/>
</Panel>)");
    auto screen = Layout::loadLayer(file);
    auto box = [&](const char* name) {
        Rect at = screen->find(name).box();
        return std::vector<float>{at.x, at.y, at.width, at.height};
    };
    using Box = std::vector<float>;
    EXPECT_EQ(box("head"), (Box{0, 860, 640, 100}));
    EXPECT_EQ(box("list"), (Box{20, 90, 600, 760}));
    EXPECT_EQ(box("half"), (Box{160, 30, 320, 920}));
    // The box is that of the scaled picture, and a negative scale doesn't turn it inside out:
    // 40*0.5 = 20 wide, starting at 640-10-20 = 610.
    EXPECT_EQ(box("pin"), (Box{610, 5, 20, 60}));

    screen->find("head").setPosition(0, 900);  // an action has moved it up by 40
    screen->setSize({640, 1400});
    // The place from the layout is worked out anew and the 40 of the action stay on top of it:
    // 1400-100+40 = 1340.
    EXPECT_EQ(box("head"), (Box{0, 1340, 640, 100}));
    EXPECT_EQ(box("list"), (Box{20, 90, 600, 1200}));

    // A longer text grows away from the side it hangs on.
    auto& gold = screen->find<Text>("gold");
    gold.setText("12,000,000");
    EXPECT_FLOAT_EQ(gold.box().x + gold.box().width, 610);
    EXPECT_FLOAT_EQ(gold.box().y + gold.box().height, 1380);
}

TEST_F(Layouts, RowsAndColumnsMakeRoom) {
    // Filled from the top, inside the padding: top lies at 400-10-50 = 340 and the row, as high as
    // its stars, at 340-5-30 = 305. The wide row ends at the bottom padding, so rest gets what is
    // left from 10+20+5 = 35 up to 305-5 = 300, which is 265.
    std::string file = write(R"(
<Column size="300 400" padding="10" gap="5" align="left">
  <Panel name="top" size="100% 50"/>
  <Row name="row" gap="4"><Panel repeat="3" name="star_{n}" size="20 30"/><Panel name="low" size="10 10" bottom="0"/></Row>
  <Panel name="rest" size="50% rest"/>
  <Row name="wide" width="280" spread="yes"><Panel repeat="0-1" name="end_{n}" size="40 20"/></Row>
</Column>)");
    auto column = Layout::loadNode(file);
    EXPECT_EQ(column->find("low").position().x, 72);  // asked for before anything was drawn
    auto card = Layout::loadNode(write(R"(
<Column padding="5"><Panel name="frame" z="-1"/><Panel name="line" height="2"/><Panel size="120 30"/></Column>)"));
    // A column without a size takes it from its children: 5+2+30+5 = 42. The frame, with its z of
    // -1, covers the whole card and takes no room in the stack; the line has no width and gets the
    // 120 of its neighbour.
    EXPECT_EQ(card->find("frame").box().height, 42);
    EXPECT_EQ(card->find("line").size(), (Size{120, 2}));
    auto at = [&](const char* name) {
        Rect box = column->find(name).windowBox();
        return std::vector<float>{box.x, box.y, box.width, box.height};
    };
    using Box = std::vector<float>;
    EXPECT_EQ(at("star_3"), (Box{58, 305, 20, 30}));
    EXPECT_EQ(at("low"), (Box{82, 305, 10, 10}));
    EXPECT_EQ(at("top"), (Box{10, 340, 280, 50}));
    EXPECT_EQ(at("rest"), (Box{10, 35, 140, 265}));
    // Spread puts the last one against the far side: 10+280-40 = 250.
    EXPECT_EQ(at("end_1"), (Box{250, 10, 40, 20}));

    // The others must follow: star_3 starts at 10+40+4+20+4 = 78, the row is now 60 high and lies
    // at 275, star_3 stands in its middle at 275+15 = 290, and rest gives up 30.
    column->find("star_1").setSize({40, 60});
    EXPECT_EQ(at("star_3"), (Box{78, 290, 20, 30}));
    EXPECT_EQ(at("rest"), (Box{10, 35, 140, 235}));
    column->find("star_2").remove();
    column->find("row").add<Node>().setSize({5, 5});
    // Four children are left, so three gaps of 4 make the 12.
    EXPECT_EQ(column->find("row").size(), (Size{40 + 20 + 10 + 5 + 12, 60}));
}

TEST_F(Layouts, StylesIncludesAndPartsAreSharedLooks) {
    std::ofstream(folder + "/layout/styles.xml") << R"(
<styles>
  <Color name="gold" value="#ffd060"/>
  <Text fontSize="18"/>
  <Text name="title" fontSize="30" color="gold" top="10"/>
  <Text name="bigTitle" style="title" fontSize="40"/>
</styles>)";
    std::ofstream(folder + "/layout/Head.xml") << R"(
<Panel size="600 80"><Text name="txt_title" style="title" text="@102104"/><Button name="btn_back" left="5" size="60 60"/></Panel>)";
    std::string file = write(R"(
<Panel>
  <Include layout="Head" name="FileNode_1" top="0" height="120"/>
  <Text name="plain" text="a\nb"/> <Text name="big" style="bigTitle" color="#102030"/>
  <Models><Panel name="row" size="100% 90"><Text name="txt" text="1"/></Panel></Models>
</Panel>)");
    Layout::onText([](int id) { return "text " + std::to_string(id); });
    auto screen = Layout::loadScene(file);
    auto& title = screen->find<Text>("FileNode_1/txt_title");
    EXPECT_EQ(title.text(), "text 102104");
    EXPECT_EQ(title.color(), (Color{255, 208, 96, 255}));
    // The height given by the Include replaces the 80 of Head.xml before the parts inside are
    // placed: 120-10 = 110.
    EXPECT_EQ(title.position().y, 110);
    EXPECT_EQ(screen->find("FileNode_1").box().y, 840);
    EXPECT_EQ(screen->find<Text>("plain").style().size, 18);
    // The raw string holds a backslash and an n, which loading turns into one line break.
    EXPECT_EQ(screen->find<Text>("plain").text(), "a\nb");
    // bigTitle builds on title and puts its 40 over the 30; a colour on the element itself wins
    // over the gold of the style.
    EXPECT_EQ(screen->find<Text>("big").style().size, 40);
    EXPECT_EQ(screen->find<Text>("big").color(), (Color{16, 32, 48, 255}));

    // What stands under Models is kept out of the screen and is made by loadPart alone, with 100%
    // measured against the window's 640.
    EXPECT_EQ(screen->seek("row"), nullptr);
    auto row = Layout::loadPart(file, "row");
    EXPECT_EQ(row->size(), (Size{640, 90}));
    EXPECT_EQ(row->find("txt").position(), (Vec2{320, 45}));
}

TEST_F(Layouts, MistakesAreToldInOneLineAndSpareTheRest) {
    struct Case {
        const char *text, *told;
    };
    const Case cases[] = {
        {"<Panel>\n<Text naem='a'/></Panel>", ":2: Text has no naem (name?)"},
        {"<Panel>\n\n<Buton/></Panel>", ":3: there is no element Buton (Button?)"},
        {"<Panel><Text text='a' width='1o0'/></Panel>", ":1: width=\"1o0\" should be a length as 40, 50% or 100%-40"},
        {"<Panel><Text repeat='all'/></Panel>", "repeat=\"all\" should be 5 or 3-8"},
        {"<Panel><Text color='#12'/></Panel>", "color=\"#12\" should be a colour"},
        {"<Panel><Text style='none'/></Panel>", "Text has no style \"none\" in styles.xml"},
        {"<Panel><Include layout='missing'/></Panel>", "layout=\"missing\" can't be read"},
        {"<Panel>\n<Text>\n</Panel>", ":3: "},
        {"<Panel><Clip><Track node='flag' scale='0:1'/></Clip></Panel>", "there is no node \"flag\""},
        {"<Panel><Clip><Track sale='0:1'/></Clip></Panel>", "a Track has no sale"},
        {"<Panel><Clip><Track scale='0:1 9'/></Clip></Panel>", "scale: \"9\" should be frame:value"},
    };
    for (auto& each : cases) {
        // Emptied for each case, so that a message from an earlier one can't pass for this one's.
        client.log.clear();
        auto node = Layout::loadLayer(write(each.text));
        EXPECT_TRUE(node);
        EXPECT_TRUE(client.logged(each.told)) << each.told << "\n" << testing::PrintToString(client.log);
    }
    // One that includes itself, by another.
    std::ofstream(folder + "/layout/A.xml") << "<Panel><Include layout='B'/></Panel>";
    // The circle is cut where A comes up again inside B, and the text after that Include must
    // still be made.
    std::ofstream(folder + "/layout/B.xml") << "<Panel><Include layout='A'/><Text name='rest'/></Panel>";
    EXPECT_TRUE(Layout::loadNode("layout/A.csb")->seek("rest"));
    EXPECT_TRUE(client.logged("includes this one"));
}

struct Stage : Scene {};

TEST_F(Layouts, ClipsPlayIndependently) {
    // Four pictures of 6 frames make walk 24 frames long, with 0.5 of movement in each. Frame 13
    // therefore shows picture 13/6 = 2 at 6.5.
    std::string file = write(R"(
<Node>
  <Image name="body" picture="a.png" size="20 20"/> <Image name="glow" picture="b.png" size="20 20" opacity="100"/>
  <Clip name="walk"><Track node="body" picture="w{00-03}.png" each="6" move="0:0,0 24:12,0"/></Clip>
  <Clip name="attack" frames="30"><Track node="body" rotation="0:0 10:90" visible="0:yes 20:no"/><Event frame="0" name="draw"/><Event frame="10" name="shoot"/></Clip>
  <Clip name="glow"><Track node="glow" opacity="0:0 60:255" ease="jump"/></Clip>
</Node>)");
    auto& scene = client.show<Stage>();
    Node& figure = scene.add(Layout::loadNode(file));
    auto& body = figure.find<Image>("body");
    Timeline& timeline = figure.timeline();
    auto pass = [this](int frames) {
        for (int i = 0; i < frames; ++i) client.wait();
    };

    timeline.play("walk", {.loop = true});
    pass(13);
    EXPECT_EQ(body.picture()->name(), "w02.png");
    EXPECT_NEAR(body.position().x, 6.5, 0.01);
    body.setPosition(body.position() + Vec2{100, 0});  // moved by the game meanwhile
    pass(12);
    EXPECT_EQ(body.picture()->name(), "w00.png");
    // Frame 25 is frame 1 of the second round. The track adds its 0.5 to where the game has put
    // the body, instead of setting the position.
    EXPECT_NEAR(body.position().x, 100.5, 0.01);

    std::string heard;
    // A second timeline on the same figure, so that glow goes on while the first one changes
    // clips.
    Timeline glow(timeline);
    glow.play("glow", {.ended = [&] { heard += "glowed "; }});
    timeline.play("attack", {.loop = true, .event = [&](std::string_view name) { heard += std::string(name) + " "; }});
    // Starting another clip takes back what walk had changed: its picture and its offset, but not
    // the 100 of the game.
    EXPECT_EQ(body.picture()->name(), "a.png");
    EXPECT_NEAR(body.position().x, 100, 0.01);
    pass(25);
    EXPECT_EQ(heard, "draw shoot ");
    EXPECT_EQ(body.rotation(), 90);
    EXPECT_FALSE(body.visible());
    pass(36);
    // After 61 frames attack, 30 long, is in its third round. Glow ends on frame 60, just where
    // that round begins, and its end is heard before the draw.
    EXPECT_EQ(heard, "draw shoot draw shoot glowed draw ");
    EXPECT_EQ(figure.find("glow").opacity(), 255);

    // Held, then one frame range, once; a clip may start the next from its end.
    timeline.play("walk");
    timeline.pause();
    client.wait(1);
    EXPECT_EQ(timeline.frame(), 0);
    // The range belongs to the clip played last, walk, and shows its first picture at once: 6/6 =
    // 1. Its 6 frames end within the 8 that pass, and the callback starts attack.
    timeline.play(6, 12, {.ended = [&] { timeline.play("attack"); }});
    EXPECT_EQ(body.picture()->name(), "w01.png");
    pass(8);
    EXPECT_EQ(timeline.clip(), "attack");
    figure.stopActions();
    client.wait();
    EXPECT_FALSE(timeline.isPlaying());
    EXPECT_TRUE(timeline.has("glow"));
    EXPECT_FALSE(timeline.has("stand_sub_3"));
}

TEST(LayoutFiles, AreWithoutMistakes) {
    Client client;
    for (auto& entry : std::filesystem::recursive_directory_iterator("res")) {
        std::string name = std::filesystem::relative(entry.path(), "res");
        // The styles are no layout of their own, and files with particles are passed over below
        // for the same reason.
        if (!name.ends_with(".xml") || name == "layout/styles.xml") continue;
        if (files::read(name)->find("<particles") == std::string::npos) Layout::loadNode(name);
    }
    // Compared with an empty list, so that a failure prints the messages themselves.
    EXPECT_EQ(client.log, std::vector<std::string>());
}

}  // namespace
