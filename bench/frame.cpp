#include "bench/bench.h"
#include "engine/app.h"
#include "engine/director.h"
#include "engine/painter.h"
#include "model/state.h"

namespace {
struct Batch {
    const Texture* texture;
    std::vector<Vertex> corners;
    Blend blend;
};
}  // namespace

// The canvas is small: what is measured is the way to the pictures, not the filling of pixels.
double frameToPictures(const std::function<void()>& open, const std::function<void()>& step) {
    Canvas canvas(64, 96);
    canvas.setDesign({640, 960}, true);
    director().setWindow(canvas.design());
    open();

    auto frame = [&] {
        if (step) step();
        advanceFrame(1 / 60.0);
        director().draw(canvas.begin(), canvas.view());
        canvas.present();
    };
    for (int i = 0; i < 60; ++i) frame();

    std::vector<Batch> batches;
    auto& watch = canvas.begin().watch;
    watch = [&](auto& texture, auto& corners, Blend blend) { batches.push_back({&texture, corners, blend}); };
    frame();
    watch = {};
    auto plain = [&] {
        Painter& painter = canvas.begin();
        for (auto& [texture, corners, blend] : batches)
            for (auto corner = corners.begin(); corner != corners.end(); corner += 4) {
                Vec2 at[4], uv[4];
                for (int i = 0; i < 4; ++i) at[i] = {corner[i].x, corner[i].y}, uv[i] = {corner[i].u, corner[i].v};
                painter.corners(texture, at, uv, corner->color, blend);
            }
        canvas.present();
    };

    const double result = ratio(frame, plain);
    director().clear();
    resetState();
    return result;
}
