/*
 * Shows how far off the city is and turns an arrow towards it from the edge of the window. A call
 * of point() settles first whether the arrow shows, then its distance and angle; edgeTowards()
 * turns the angle into a spot, which moves aside if the arrow would cover the taken rectangle.
 * Nothing shows before the first such call.
 */
#include "world/indicator.h"

#include "engine/director.h"
#include "engine/image.h"
#include "engine/press.h"
#include "tables/text.h"

Indicator::Indicator(std::function<void()> tapped) : distance(add<Text>("", 22.f)) {
    auto arrow = std::make_unique<Image>("world/indicator.png");
    arrow->setAnchor({0, 0.5f});
    press(*arrow, std::move(tapped));
    add(std::move(arrow), -1);
    distance.setOutline(2);
    distance.setAnchor({0.5f, 0.5f});
    distance.setPosition(96, 0);
    setVisible(false);
}

// Where a line that leaves the middle in this direction meets the edge of the free part of the window.
static Vec2 edgeTowards(float degrees, Size window) {
    constexpr float HEADER = 190, FOOTER = 170, SIDE = 92;  // where the controls lie
    // Each side gets 90 degrees, and the spot runs evenly along it with the angle. In a window of
    // 640 by 1136 the free part is 456 by 776, so 0 degrees gives {92, 558}, halfway up the left
    // side.
    const float width = window.width - 2 * SIDE, height = window.height - HEADER - FOOTER;
    if (degrees >= -135 && degrees < -45) return {SIDE + width * (-degrees - 45) / 90, FOOTER};
    if (degrees >= -45 && degrees < 45) return {SIDE, FOOTER + (degrees + 45) * height / 90};
    if (degrees >= 45 && degrees < 135) return {SIDE + width * (degrees - 45) / 90, window.height - HEADER};
    // This side spans the jump from 180 to -180, so negative angles gain 360: -170 becomes 190,
    // which is 35/90 of the way up.
    return {SIDE + width, FOOTER + height * (225 - (degrees < 0 ? degrees + 360 : degrees)) / 90};
}

void Indicator::point(Vec2 way, const Rect& taken) {
    const Size window = director().window();
    // Past this check the way is longer than half a side of the window, so dividing by its length
    // below can't meet zero.
    setVisible(std::abs(way.x) > window.width / 2 || std::abs(way.y) > window.height / 2);
    if (!visible()) return;
    constexpr float TILES = 100, DEGREES = 57.29578f;
    distance.setText(number_format(int(way.length() / TILES)) + text(108653));
    const float degrees = -std::atan2(way.y, way.x) * DEGREES;
    setRotation(degrees);
    Vec2 at = edgeTowards(degrees, window);
    constexpr float LENGTH = 130, HALF = 24;
    const Vec2 end = at + way * (LENGTH / way.length());
    // The box round the arrow, which reaches from the edge inwards: at {92, 558} and 0 degrees it
    // is {68, 534, 178, 48}.
    const Rect covered{std::min(at.x, end.x) - HALF, std::min(at.y, end.y) - HALF, std::abs(end.x - at.x) + 2 * HALF,
        std::abs(end.y - at.y) + 2 * HALF};
    if (covered.touches(taken)) at.x = taken.x + taken.width + HALF;
    setPosition(at);
    distance.setRotation(std::abs(degrees) < 90 ? 0 : 180);  // upright
}
