/*
 * Lets rain or sunbeams come and go over the layout in an endless loop. In one case of three it
 * rains. come() adds the node and go() removes it, and both share one weak pointer to it, since
 * the layout owns the node.
 */
#include "city/scene.h"
#include "engine/director.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/particles.h"
#include "engine/timeline.h"

static std::unique_ptr<Node> rain() {
    auto rain = std::make_unique<Node>();
    rain->add<Particles>("particle/rain.plist").setPosition(0, director().window().height - 560);
    for (auto* drops : {"yudian01", "yudian02", "yudian03"})  // on the ground
        rain->add<Particles>(fmt::format("particle/{}.plist", drops)).setPosition(0, 200);
    return rain;
}

static std::unique_ptr<Node> sunbeams() {
    auto halo = Layout::loadNode("city/halo.csb");
    const auto [width, height] = director().window();
    halo->setPosition(width / 2, height / 2);
    halo->timeline().play("0");
    return halo;
}

// Now and then it rains, or the sun breaks through.
void addWeather(Node& layout) {
    auto weather = std::make_shared<Weak<Node>>();
    auto come = [&layout, weather] {
        const bool rains = std::rand() % 3 == 0;
        *weather = &layout.add(rains ? rain() : sunbeams(), -2);
    };
    auto go = [weather] {
        if (*weather) (*weather)->remove();
    };
    // Both delays are drawn once, when the sequence is built, and then repeat: 10 to 30 seconds
    // without weather, 30 to 50 with it.
    layout.run(forever(sequence(delay(10 + std::rand() % 21), call(come), delay(30 + std::rand() % 21), call(go))));
}
