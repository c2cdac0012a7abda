#include "city/land.h"

#include "city/parts.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/timeline.h"

#include <cmath>

// Each reaches under the next one by a pixel at the smallest zoom, so that no seam shows.
static void addTile(Node& to, const std::string& file, float x, float y, Size size) {
    auto& tile = to.add<Image>("city/bgmap/" + file);
    tile.setAnchor({0, 0});
    tile.setPosition(x, y);
    tile.setSize(size);
}

Node& addLayout(Node& to, const char* file, Vec2 at, std::string_view clip, int z) {
    Node& node = to.add(Layout::loadNode(file), z);
    node.setPosition(at);
    if (node.timeline().has(clip)) node.timeline().play(clip, {.loop = true});
    return node;
}

Node& addGround(Node& to) {
    constexpr float LAND = City::MARGIN;
    Node& sky = to.add<Node>();
    for (int k = 0; k < 5; ++k) addTile(sky, fmt::format("center_{}.jpg", k + 1), k * 921.6f, 3272, {923.6f, 921.6f});

    // Four quarters of four tiles each; the upper ones let the sky through.
    for (auto [quarter, left, low] : {std::tuple{1, 0, 0}, {2, 2048, 0}, {4, 0, 2048}, {3, 2048, 2048}})
        for (int i = 0; i < 4; ++i)
            addTile(to, fmt::format("map_{}_{}.{}", quarter, i + 1, quarter >= 3 && i >= 2 ? "png" : "jpg"),
                float(left + i % 2 * 1024), float(low + i / 2 * 1024) + LAND, {1026, 1026});
    for (int k = 0; k < 8; ++k)
        addTile(to, fmt::format("right_{}.{}", k + 1, k == 7 ? "png" : "jpg"), 4096, k * 512 + LAND, {514, 514});
    return sky;
}

// They drift across the sky from west to east, one after the other, behind all that stands on the land.
static void createCloud(Node& sky) {
    constexpr int COUNT = 8;
    constexpr float FROM = -400, WAY = 5200, SPEED = 45;
    for (int i = 0; i < COUNT; ++i) {
        auto& cloud = sky.add<Image>("city/moving/cloud_far.png");
        cloud.setScale(0.7f + float(i * 3 % COUNT) * 0.08f);
        cloud.run(forever(overTime(WAY / SPEED, [i](Node& node, float progress) {
            const float share = std::fmod(float(i) / COUNT + progress, 1.f);
            node.setPosition(FROM + WAY * share, 3900 + float(i * 5 % COUNT) * 30);
        })));
    }
}

void addLand(City& city) {
    constexpr float LAND = City::MARGIN;
    city.sky = &addGround(city.cityBgr);
    addLayout(city.cityBgr, "city/waterfall1.csb", {0, LAND}, "0");

    addLayout(city.buildBgr, "city/tree.csb", {0, LAND}, "0");
    addLayout(city.buildBgr, "city/cloud.csb", {0, City::EXTENT.height - LAND}, "0").setScale(1.2f, 1);
    createCloud(*city.sky);

    Node& eagle = addLayout(city, "city/eagle.csb", {}, "fly1", 100);
    auto fly = [&eagle] { eagle.setPosition(-100, float(500 + std::rand() % 501)); };
    eagle.run(forever(sequence(delay(1), call(fly), moveTo(12, {1000, 0}))));
}
