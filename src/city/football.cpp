/*
 * Puts a bouncing ball on the map that opens LayerFootballCup when tapped; ball and shadow run
 * separate endless sequences built from the same durations, which keeps them in step.
 */
#include "city/parts.h"
#include "engine/image.h"
#include "engine/press.h"
#include "model/user.h"
#include "ui/doors/events.h"

// It bounces, and its shadow grows and shrinks with it.
void addFootball(City& city) {
    if (!proxy::userProxy.football.size()) return;
    Node& place = city.buildBgr.add(std::make_unique<Node>(), 999);
    place.setPosition(3365, 1710);
    auto& shadow = place.add<Image>("activity/footshadow.png");
    shadow.setPosition(0, -50);
    shadow.setScale(0.2f);
    auto& ball = place.add<Image>("activity/football.png");
    ball.setSize({60, 60});
    ball.setPosition(0, 60);
    ball.setName("football");
    press(ball, {.scale = 1.1f}, [] { cls::LayerFootballCup.show(); });

    std::vector<Action> flight, growth;
    // A round lasts 2.6 seconds. It ends at height 60 and shadow size 0.2, the values set above,
    // so it repeats without a jump.
    for (auto [seconds, height, size] : {std::tuple{0.3, 55.f, 0.3f}, {0.5, 40.f, 0.5f}, {0.5, 0.f, 1.f},
             {0.5, 40.f, 0.5f}, {0.5, 55.f, 0.3f}, {0.3, 60.f, 0.2f}}) {
        flight.push_back(moveTo(seconds, {0, height}));
        growth.push_back(scaleTo(seconds, size));
    }
    ball.run(forever(sequence(std::move(flight))));
    shadow.run(forever(sequence(std::move(growth))));
}
