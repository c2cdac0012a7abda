/*
 * Changes zoom and offset of the content together, so that a chosen point stays under the fingers,
 * the wheel or the middle of the view. Two fingers, the wheel and setZoom() go through pinch(),
 * which keeps both within their limits; moveTo() clamps only the zoom. Both ways end in show(),
 * which scales the content, places it and calls onZoom. A single finger is left to ScrollView.
 */
#include "engine/mapview.h"

#include "engine/log.h"

static constexpr float WHEEL_ZOOM = 1.1f;

MapView::MapView() : ScrollView(Direction::Both) {
    isMap = true;
    setBounces(false);
}

ScrollView::Limits MapView::limits() const {
    Size view = size(), inner = innerSize();
    // Content smaller than the view gets 0 for both ends and so has no room to move; 1000 at zoom
    // 2 in a view of 800 may go from -1200 to 0.
    return {
        {std::min(view.width - inner.width * scaling, 0.f), std::min(view.height - inner.height * scaling, 0.f)}, {}};
}

void MapView::setZoomLimits(float lower, float upper) {
    least = lower;
    most = upper;
    setZoom(scaling);
}

void MapView::show(Vec2 offset, float zoom) {
    bool zooms = zoom != scaling;
    scaling = zoom;
    content().setScale(zoom);
    put(offset);
    // A copy is called, so the callback may replace onZoom.
    if (auto f = onZoom; f && zooms) guarded("a map's zoom", f);
}

void MapView::pinch(Vec2 from, Vec2 to, float zoom) {
    zoom = std::clamp(zoom, least, most);
    // With offset 0, doubling the zoom round 100 gives 100 - 100 * 2 = -100, which brings the same
    // point of the content to 100 again.
    Vec2 target = to - (from - offset()) * (zoom / scaling);
    scaling = std::exchange(zoom, scaling);  // the limits depend on it
    target = within(target);
    // The old zoom comes back, or show() would see no change and not call onZoom.
    std::swap(scaling, zoom);
    show(target, zoom);
}

void MapView::setZoom(float zoom, double seconds) {
    Vec2 middle{size().width / 2, size().height / 2};
    stop();
    if (seconds <= 0) return pinch(middle, middle, zoom);
    glide(seconds, [this, middle, from = scaling, zoom](
                       float progress) { pinch(middle, middle, from + (zoom - from) * progress); });
}

void MapView::moveTo(Vec2 to, float zoom, double seconds) {
    zoom = std::clamp(zoom, least, most);
    stop();
    if (seconds <= 0) return show(to, zoom);
    glide(seconds, [this, to, zoom, start = offset(), from = scaling](
                       float progress) { show(start + (to - start) * progress, from + (zoom - from) * progress); });
}

Vec2 MapView::offsetFor(Vec2 point, float zoom) const {
    return Vec2{size().width / 2, size().height / 2} - point * zoom;
}

bool MapView::pressed(const Touch& touch) {
    if (!ScrollView::pressed(touch)) return false;
    // A third finger is taken but not kept, so moved() and ended() pass over it.
    if (fingers.size() == 2) return true;
    fingers.push_back(touch);
    if (fingers.size() == 2)
        for (auto& finger : fingers) beginDrag(finger);
    return true;
}

void MapView::moved(const Touch& touch) {
    size_t which = 0;
    while (which < fingers.size() && fingers[which].id != touch.id) ++which;
    if (which == fingers.size()) return;
    Vec2 before = toLocal(fingers[which].at), now = toLocal(touch.at);
    fingers[which] = touch;
    if (fingers.size() == 1) return ScrollView::moved(touch);
    Vec2 other = toLocal(fingers[1 - which].at);
    // Fingers 100 apart that come to 150 zoom by 1.5. The divisor is at least 1, so fingers at the
    // same point don't divide by zero.
    float spread = (now - other).length() / std::max((before - other).length(), 1.f);
    pinch((before + other) * 0.5f, (now + other) * 0.5f, scaling * spread);
}

void MapView::ended(const Touch& touch, bool released) {
    if (std::erase_if(fingers, [&](const Touch& finger) { return finger.id == touch.id; }) == 0) return;
    if (fingers.empty()) ScrollView::ended(touch, released);
    else follow(fingers[0].id);
}

bool MapView::wheeled(Vec2 window, float steps) {
    if (!covers(window)) return false;
    stop();
    Vec2 point = toLocal(window);
    pinch(point, point, scaling * std::pow(WHEEL_ZOOM, steps));
    return true;
}
