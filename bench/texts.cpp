#include "bench/bench.h"
#include "engine/director.h"
#include "engine/label.h"
#include "engine/painter.h"

static double ticking() {
    Canvas canvas(640, 960);
    Node panel;
    std::vector<Text*> countdowns;
    for (int i = 0; i < 100; ++i) {
        countdowns.push_back(&panel.add<Text>("00:00:00", 20));
        countdowns.back()->setPosition(float(i % 5) * 120, float(i / 5) * 45);
    }
    auto draw = [&] {
        Painter& painter = canvas.begin();
        for (Text* text : countdowns)
            text->draw(painter, canvas.view() * Transform{1, 0, 0, 1, text->position().x, text->position().y}, WHITE);
        canvas.present();
    };
    int seconds = 0;
    auto tick = [&] {
        ++seconds;
        for (Text* text : countdowns)
            text->setText(fmt::format("{:02}:{:02}:{:02}", seconds / 3600 % 100, seconds / 60 % 60, seconds % 60));
        draw();
    };
    return ratio(tick, draw);
}

static Measure countdowns("a hundred ticking countdowns, to resting ones", 6, ticking);
