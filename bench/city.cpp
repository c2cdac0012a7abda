#include "bench/bench.h"
#include "city/cityview.h"
#include "engine/app.h"
#include "engine/director.h"
#include "engine/painter.h"
#include "model/army.h"
#include "model/system.h"
#include "tables/city.h"

// Every site built to the top and at work, the square full of soldiers.
static void fillCity() {
    using namespace building;
    const int64_t now = 1'700'000'000, end = (now + 86400) * 1000;
    proxy::systemProxy.setServerTime(now);
    constexpr int outer[] = {farm, sawmill, ironMine, mithrilMine, hospital, tent};
    for (auto& site : config::pitConfig) {
        int code = site.buildingId ? site.buildingId : outer[site.location % std::size(outer)];
        if (site.location == 11 || site.location > 54) continue;
        proxy::buildingProxy.setBuilding({{"id", site.location},
                                          {"code", code},
                                          {"level", topLevel},
                                          {"location", site.location},
                                          {"status", upgrading},
                                          {"beginUpgradeTime", now * 1000},
                                          {"endUpgradeTime", end}});
    }
    proxy::armsProxy.setData({{"42300001", 5000}, {"42400001", 5000}, {"42500001", 5000}, {"42600001", 5000}}, {});
}

// A frame of the city to a loop that draws as many pictures in as many calls. The canvas is small, so that what is
// measured is the way there and not the filling of pixels.
static double frame(bool scrolls) {
    Canvas canvas(64, 96, false);
    canvas.setDesign({640, 960}, true);
    director().setWindow(canvas.design());
    fillCity();
    auto scene = std::make_unique<Scene>();
    auto& view = scene->add<CityView>();
    director().push(std::move(scene));

    int quads = 0, calls = 0, step = 0;
    auto city = [&] {
        if (scrolls) view.moveTo({-800 - float(++step % 200) * 4, -1200}, CityView::DEFAULT_SCALE);
        advanceFrame(1 / 60.0);
        Painter& painter = canvas.begin();
        director().draw(painter, canvas.view());
        canvas.present();
        quads = painter.quads, calls = painter.drawCalls;
    };
    for (int i = 0; i < 60; ++i) city();

    Texture first(64, 64), second(64, 64);
    auto plain = [&] {
        Painter& painter = canvas.begin();
        for (int i = 0; i < quads; ++i)
            painter.quad(i * calls / quads % 2 ? first : second, canvas.view(),
                         {float(i * 37 % 600), float(i * 61 % 900), 60, 60}, {0, 0, 1, 1}, WHITE);
        canvas.present();
    };
    double result = ratio(city, plain);
    fmt::print("{} quads in {} calls\n", quads, calls);
    director().clear();
    resetState();
    return result;
}

static Measure still("a frame of the full city / its pictures alone", 2, [] { return frame(false); });
static Measure scrolling("the same while it scrolls", 2, [] { return frame(true); });
