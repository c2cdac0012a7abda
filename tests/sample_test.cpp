// A scene with every widget, in four scripts: PICTURES=/tmp ./test Sample saves it as a picture.
#include "engine/bars.h"
#include "engine/button.h"
#include "engine/edit.h"
#include "engine/files.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/mapview.h"
#include "engine/pageview.h"
#include "engine/richtext.h"
#include "tests/client.h"

TEST(Sample, EveryWidgetWorksInOneScene) {
    Client client;
    // The search path outlives the test, so the last line sets it back to res alone.
    files::setSearchPath({"res", "tests"});
    Node& layout = client.show<Scene>().add(Layout::loadScene("layout/Sample.csb"));
    // Loads the part anew at each call, so that every row and page is a node of its own.
    auto part = [](std::string_view name, const std::string& words) {
        auto node = Layout::loadPart("layout/Sample.csb", name);
        node->find<Text>("txt").setText(words);
        return node;
    };
    auto& list = layout.find<ListView>("list");
    for (int i = 1; i <= 30; ++i) list.addRow(part("row", fmt::format("Row {}", i)));
    auto& pages = layout.find<PageView>("pages");
    for (int i = 1; i <= 3; ++i) pages.content().add(part("page", fmt::format("Page {}", i))).setSize(pages.size());
    auto& map = layout.find<MapView>("map");
    map.content().add<Image>("loading/jiemian1.png").setPosition(450, 300);
    auto& rich = layout.find<RichText>("rich");
    rich.addText("Rich text with ", {0x3B, 0x26, 0x16, 255});
    int followed = 0;
    rich.addLink("a link", {0x2F, 0x5F, 0x9E, 255}, [&] { ++followed; });
    rich.addText(" and a picture ", {0xB5, 0x38, 0x2C, 255});
    auto coin = std::make_unique<Image>("ui/kit/icon_gold.png");
    coin->setSize({28, 28});
    rich.addPicture(std::move(coin));
    client.wait(0.5);

    int built = 0;
    layout.find<Button>("btn_green").onTap([&] { ++built; });
    client.tap("btn_green");
    EXPECT_EQ(built, 1);
    // One tap unchecks it, so the layout has to show it checked at first.
    client.tap("check");
    EXPECT_FALSE(layout.find<CheckBox>("check").checked());
    // The field keeps the first fifteen characters of what is typed.
    client.type("edit", "Aldric the Bold and Tall");
    EXPECT_EQ(layout.find<Edit>("edit").text(), "Aldric the Bold");
    EXPECT_TRUE(client.sees("Row 1"));
    Vec2 middle = list.windowBox().center();
    // The list is still at its top, so after being pulled down by 400 it has to come back to Row 1
    // within the second that follows.
    robot::drag(middle, middle + Vec2{0, 400});
    client.wait(1);
    EXPECT_TRUE(client.sees("Row 1"));
    robot::drag(middle, middle - Vec2{0, 150});
    client.wait(2);
    // The point at x = 180 has to fall on the link. Other words before it, or letters of another
    // size, would move the link away from the tap.
    robot::tap(rich.toWindow({180, rich.size().height / 2}));
    EXPECT_EQ(followed, 1);
    if (const char* folder = std::getenv("PICTURES")) takeShot(std::string(folder) + "/sample.png");
    files::setSearchPath({"res"});
}
