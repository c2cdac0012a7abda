#include "tables/city.h"

#include "bench/bench.h"
#include "city/cityview.h"
#include "engine/app.h"
#include "engine/director.h"
#include "engine/image.h"
#include "engine/painter.h"
#include "model/army.h"
#include "model/system.h"
#include "ui/cls.h"
#include "ui/sounds.h"

#include <fstream>
#include <unistd.h>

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

struct Quad {
    const Texture* texture;
    Transform at;
    Rect box, uv;
};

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

// A frame of the city to a loop that draws the same pictures. The canvas is small: what is measured is the way to them,
// not the filling of pixels.
static double frame(bool scrolls) {
    Canvas canvas(64, 96, false);
    canvas.setDesign({640, 960}, true);
    director().setWindow(canvas.design());
    fillCity();
    auto scene = std::make_unique<Scene>();
    auto& view = scene->add<CityView>();
    director().push(std::move(scene));

    int step = 0, quads = 0;
    auto city = [&] {
        if (scrolls) view.moveTo({-800 - float(++step % 50), -1200}, CityView::DEFAULT_SCALE);
        advanceFrame(1 / 60.0);
        Painter& painter = canvas.begin();
        director().draw(painter, canvas.view());
        canvas.present();
        quads = painter.quads;
    };
    for (int i = 0; i < 60; ++i) city();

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

    double result = ratio(city, plain);
    director().clear();
    resetState();
    return result;
}

static double residentMegabytes() {
    int64_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return double(resident * sysconf(_SC_PAGESIZE)) / 1e6;
}

// As the process is once the player has seen all of it.
static double memory() {
    Canvas canvas(640, 960, false);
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
            advanceFrame(1 / 60.0);
            director().draw(canvas.begin(), canvas.view());
            canvas.present();
            most = std::max(most, residentMegabytes());
        }
    director().clear();
    resetState();
    return most;
}

static Measure size("MB of memory with the full city", 250, memory);
static Measure still("a frame of the full city / its pictures alone", 2, [] { return frame(false); });
static Measure scrolling("the same while it scrolls", 2, [] { return frame(true); });
