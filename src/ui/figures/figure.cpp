/*
 * Turns a way on the map into one of eight directions and plays the clip for it, mirrored where
 * the layout has none of its own.
 */
#include "ui/figures/figure.h"

#include "engine/layout.h"

int directionOf(Vec2 way) {
    constexpr float EIGHTH = 0.7853982f;
    // Adding 10 puts 0 at straight down and keeps the number positive: down is -2 + 10 = 8, so 0;
    // right is 2, up 4, left 6.
    return int(std::floor(std::atan2(way.y, way.x) / EIGHTH + 0.5f) + 10) % 8;
}

Figure::Figure(std::string_view layout) : look(add(Layout::loadNode(layout))) {}

void Figure::play(std::string_view act, int direction, PlayOptions options) {
    const std::string own = fmt::format("{}{}", act, direction);
    const bool isMirrored = direction > 4 && !look.timeline().has(own);
    // Walking to 6 without a "walk6" plays "walk2" mirrored. The flip is on the picture inside, so
    // a scale given to the figure itself stays.
    look.setScale(isMirrored ? -1 : 1, 1);
    look.timeline().play(isMirrored ? fmt::format("{}{}", act, 8 - direction) : own, std::move(options));
}

void Figure::setPaused(bool paused) {
    pauseActions(paused);
    look.pauseActions(paused);
    if (paused) look.timeline().pause();
    else look.timeline().resume();
}
