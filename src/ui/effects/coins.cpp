/*
 * A burst replaces the one before it, so spent particles don't pile up; the timer is tied to the
 * returned node.
 */
#include "ui/effects/coins.h"

#include "engine/particles.h"
#include "engine/timer.h"

std::unique_ptr<Node> coinBursts(Vec2 at, double period) {
    auto source = std::make_unique<Node>();
    source->setPosition(at);
    const auto burst = [&coins = *source] {
        coins.removeChildren();
        coins.add<Particles>("particle/WishPoolReward_10.plist");
    };
    burst();
    every(source.get(), period, burst);
    return source;
}
