#include "tables/city.h"

#include "bench/bench.h"
#include "city/cityview.h"
#include "engine/app.h"
#include "engine/director.h"
#include "engine/painter.h"
#include "model/army.h"
#include "model/system.h"
#include "ui/doors/city.h"
#include "ui/effects/sounds.h"

// Every site built to the top and at work, the square full of soldiers.
static void fillCity() {
    using namespace building;
    const int64_t now = 1'700'000'000, end = (now + 86400) * 1000;
    proxy::systemProxy.setServerTime(now);
    constexpr int outer[] = {farm, sawmill, ironMine, mithrilMine, hospital, tent};
    for (auto& site : config::pitConfig) {
        int code = site.buildingId ? site.buildingId : outer[site.location % std::size(outer)];
        if (site.location == 11 || site.location > 54) continue;
        proxy::buildingProxy.setBuilding(
            {{"id", site.location}, {"code", code}, {"level", topLevel}, {"location", site.location},
                {"status", upgrading}, {"beginUpgradeTime", now * 1000}, {"endUpgradeTime", end}});
    }
    proxy::armsProxy.setData({{"42300001", 5000}, {"42400001", 5000}, {"42500001", 5000}, {"42600001", 5000}}, {});
}

static double frame(bool scrolls) {
    CityView* view = nullptr;
    auto open = [&] {
        fillCity();
        auto scene = std::make_unique<Scene>();
        view = &scene->add<CityView>();
        director().push(std::move(scene));
    };
    int step = 0;
    return frameToPictures(open, [&] {
        if (scrolls) view->moveTo({-800 - float(++step % 50), -1200}, CityView::DEFAULT_SCALE);
    });
}

// As the process is once the player has seen all of it.
static double memory() {
    Canvas canvas(640, 960);
    canvas.setDesign({640, 960}, true);
    director().setWindow(canvas.design());
    preloadGameEffect();
    fillCity();
    cls::SceneMain.push();
    advanceFrame(1 / 60.0);
    auto& view = City::live()->view;
    double most = 0;
    for (float x = 0; x < City::EXTENT.width; x += 640)
        for (float y = 0; y < City::EXTENT.height; y += 960) {
            view.moveTo({-x, -y}, 1);
            for (int shown = 0; shown < 10; shown += drawFrame(false)) advanceFrame(1 / 60.0);
            most = std::max(most, heldMegabytes());
        }
    director().clear();
    resetState();
    return most;
}

static Measure size("MB of memory with the full city", 150, memory);
static Measure still("a frame of the full city / its pictures alone", 2, [] { return frame(false); });
static Measure scrolling("the same while it scrolls", 2, [] { return frame(true); });
