// Draws one layout into a picture file, on request with the name and frame of every node.
#include "engine/director.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/painter.h"
#include "tables/text.h"

#include <cstdio>
#include <cstring>

// Draws one layout, or one part of it, centred in a window and saves the picture. main builds a
// scene from a plain backdrop, the loaded node and, with --names, an overlay filled by addNames,
// then draws a single frame. Any line logged meanwhile goes to stderr and makes the exit code 1.
static constexpr Color DEPTHS[] = {
    {255, 90, 90, 255}, {255, 190, 60, 255}, {120, 230, 90, 255}, {90, 200, 255, 255}, {200, 130, 255, 255}};

// A hidden node ends the walk for its children too, while an unnamed one is passed through and
// still counts as a level. Depth 5 takes the first colour again.
static void addNames(Node& over, const Node& node, size_t depth) {
    if (!node.visible()) return;
    if (!node.name().empty()) {
        Color color = DEPTHS[depth % std::size(DEPTHS)];
        auto [x, y, width, height] = node.windowBox();
        // The strips stay inside the box: with x 10 and width 100, the right one sits at 109.
        for (Rect line :
            {Rect{x, y, width, 1}, {x, y + height - 1, width, 1}, {x, y, 1, height}, {x + width - 1, y, 1, height}})
            over.add<Plain>(color, Size{line.width, line.height}).setPosition(line.x, line.y);
        auto& name = over.add<Text>(node.name(), 11.f, color);
        name.setOutline(1.5f);
        name.setPosition(x + 2, y + height - name.size().height - 1);
    }
    for (auto& child : node.children()) addNames(over, *child, depth + 1);
}

int main(int count, char** arguments) {
    std::string file, png, part;
    bool names = false;
    int width = 640, height = 960;
    for (int i = 1; i < count; ++i) {
        std::string_view word = arguments[i];
        if (word == "--names") names = true;
        else if (word == "--part" && i + 1 < count) part = arguments[++i];
        else if (word == "--size" && i + 1 < count) std::sscanf(arguments[++i], "%dx%d", &width, &height);
        else (file.empty() ? file : png) = word;
    }
    if (png.empty()) {
        std::fprintf(stderr, "tools/preview layout/NAME.csb OUT.png [--part NAME] [--names] [--size 640x1136]\n");
        return 2;
    }

    bool faultless = true;
    captureLog([&](const std::string& line) {
        faultless = false;
        std::fprintf(stderr, "%s\n", line.c_str());
    });
    Canvas canvas(width, height);
    canvas.setDesign({640, 960}, true);
    Size window = canvas.design();
    director().setWindow(window);
    Layout::onText([](int id) { return text(id); });

    auto scene = std::make_unique<Scene>();
    scene->add<Plain>(Color{70, 80, 75, 255}, window);
    auto node = part.empty() ? Layout::loadNode(file) : Layout::loadPart(file, part);
    Node& shown = scene->add(std::move(node));
    Rect box = shown.box();
    // In a 640 by 960 window, a box centred on (100, 50) moves by (220, 430).
    shown.setPosition(shown.position() + Vec2{window.width / 2, window.height / 2} - box.center());
    // Must follow the centring, since frames are taken from windowBox. The overlay is a sibling of
    // the shown node, so the walk never meets its own frames.
    if (names) addNames(scene->add<Node>(), shown, 0);

    director().push(std::move(scene));
    director().advance(0);
    director().draw(canvas.begin(), canvas.view());
    canvas.present();
    // save runs first, so a logged line does not keep the picture from being written.
    return canvas.save(png) && faultless ? 0 : 1;
}
