#include "bench/bench.h"
#include "engine/app.h"
#include "engine/director.h"
#include "engine/image.h"
#include "engine/painter.h"
#include "model/state.h"

namespace {
struct Quad {
    const Texture* texture;
    Transform at;
    Rect box, uv;
};
}  // namespace

static void collect(const Node& node, const Canvas& canvas, std::vector<Quad>& quads) {
    if (!node.visible() || node.opacity() == 0) return;
    for (auto& child : node.children()) collect(*child, canvas, quads);
    auto* image = dynamic_cast<const Image*>(&node);
    if (!image || !image->picture() || !node.windowBox().touches({0, 0, 640, 960})) return;
    auto look = image->picture()->look();
    Vec2 zero = node.toWindow({}), right = node.toWindow({1, 0}) - zero, up = node.toWindow({0, 1}) - zero;
    quads.push_back({&look.texture,
                     canvas.view() * Transform{right.x, right.y, up.x, up.y, zero.x, zero.y},
                     {0, 0, node.size().width, node.size().height},
                     look.uv});
}

// The canvas is small: what is measured is the way to the pictures, not the filling of pixels.
double frameToPictures(const std::function<void()>& open, const std::function<void()>& step) {
    Canvas canvas(64, 96, false);
    canvas.setDesign({640, 960}, true);
    director().setWindow(canvas.design());
    open();

    int quads = 0;
    auto frame = [&] {
        if (step) step();
        advanceFrame(1 / 60.0);
        Painter& painter = canvas.begin();
        director().draw(painter, canvas.view());
        canvas.present();
        quads = painter.quads;
    };
    for (int i = 0; i < 60; ++i) frame();

    std::vector<Quad> pictures;
    collect(*director().running(), canvas, pictures);
    while (int(pictures.size()) < quads) {  // letters and soldiers
        Quad small = pictures.back();
        small.box = {0, 0, 10, 10};
        pictures.push_back(small);
    }
    auto plain = [&] {
        Painter& painter = canvas.begin();
        for (auto& each : pictures) painter.quad(*each.texture, each.at, each.box, each.uv, WHITE);
        canvas.present();
    };
    plain();

    double result = ratio(frame, plain);
    director().clear();
    resetState();
    return result;
}
