#include "bench/bench.h"
#include "engine/director.h"
#include "engine/image.h"
#include "engine/painter.h"

// The frame time of 10,000 images, all right of the window, to the same inside it.
static Measure unseen("images off the window / on it", 0.2, [] {
    Canvas canvas(640, 960, false);
    std::array<Node*, 2> groups;
    for (size_t off = 0; off < 2; ++off) {
        groups[off] = &director().overlay().add<Node>();
        for (int i = 0; i < 10000; ++i) {
            auto& image = groups[off]->add<Image>("particle/star.png");
            image.setSize({4, 4});
            image.setPosition(float(i % 600) + float(off) * 1000, float(i / 600) * 20);
        }
    }
    auto draw = [&](size_t off) {
        groups[off]->setVisible(true);
        groups[1 - off]->setVisible(false);
        director().draw(canvas.begin(), canvas.view());
        canvas.present();
    };
    double result = ratio([&] { draw(1); }, [&] { draw(0); });
    director().clear();
    return result;
});
