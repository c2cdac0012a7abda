#include "bench/bench.h"
#include "engine/director.h"
#include "engine/image.h"
#include "engine/painter.h"

constexpr int COUNT = 10'000;
constexpr float SIDE = 24;

static Vec2 placeAt(int i, int step) { return {float((i * 61 + step) % 640), float((i * 97 + step * 2) % 960)}; }

static double moving() {
    std::vector<Image*> sprites;
    auto open = [&] {
        auto scene = std::make_unique<Scene>();
        for (int i = 0; i < COUNT; ++i) {
            sprites.push_back(&scene->add<Image>("particle/star.png"));
            sprites.back()->setSize({SIDE, SIDE});
        }
        director().push(std::move(scene));
    };
    int step = 0;
    return frameToPictures(open, [&] {
        ++step;
        for (int i = 0; i < COUNT; ++i) sprites[size_t(i)]->setPosition(placeAt(i, step));
    });
}

// The same sprites, all outside the window, to those inside.
static double outside() {
    Canvas canvas(640, 960);
    Node& near = director().overlay().add<Node>();
    Node& far = director().overlay().add<Node>();
    for (int i = 0; i < COUNT; ++i)
        for (Node* group : {&near, &far}) {
            auto& sprite = group->add<Image>("particle/star.png");
            sprite.setSize({SIDE, SIDE});
            sprite.setPosition(placeAt(i, 0) + Vec2{group == &far ? 2000.f : 0, 0});
        }
    auto draw = [&](Node& shown, Node& hidden) {
        shown.setVisible(true), hidden.setVisible(false);
        director().draw(canvas.begin(), canvas.view());
        canvas.present();
    };
    double result = ratio([&] { draw(far, near); }, [&] { draw(near, far); });
    director().clear();
    return result;
}

static Measure sprites("a frame of 10,000 moving sprites / its pictures alone", 2, moving);
static Measure unseen("10,000 sprites outside the window / inside", 0.05, outside);
