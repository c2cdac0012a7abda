/*
 * Shows a share between 0 and 1 and lets the player change it. Bar cuts its picture to a
 * rectangle, RadialBar draws it as wedges round the middle, and Slider joins a Bar and a knob that
 * follow one finger. A slider's value lives only in its Bar, a check box's only in the visibility
 * of its mark, so there is no second copy to keep in step. Setting a value from code is silent;
 * only the player's touch calls onChange.
 */
#include "engine/bars.h"

#include "engine/director.h"
#include "engine/place.h"
#include "engine/press.h"

#include <numbers>

// The comparison is false for NaN, so 0/0 gives 0, while infinity is cut to 1 like everything
// above 100.
static float toShare(float percent) { return percent > 0 ? std::min(percent / 100, 1.f) : 0; }

void Bar::setPercent(float percent) {
    share = toShare(percent);
    show();
}

void Bar::setFrom(From from) {
    side = from;
    show();
}

void Bar::show() {
    // Only the picture is affected: at 0.5 percent nothing is seen, but percent() still says 0.5.
    const float seen = share < 0.01f ? 0 : share;  // less would be a bare line
    switch (side) {
        case From::Left: return setPart({0, 0, seen, 1});
        case From::Right: return setPart({1 - seen, 0, seen, 1});
        // The part is given in shares of the picture with y counted from the bottom. At 30 percent
        // From::Top shows {0, 0.7, 1, 0.3}.
        case From::Bottom: return setPart({0, 0, 1, seen});
        case From::Top: return setPart({0, 1 - seen, 1, seen});
    }
}

void RadialBar::setPercent(float percent) { share = toShare(percent); }

void RadialBar::draw(Painter& painter, const Transform& at, Color shade) {
    if (!picture()) return;
    auto look = picture()->look(gray(), scaleOf(at));
    Vec2 half{size().width / 2, size().height / 2};
    // From the middle to the edge, where 1 is a full turn; the edge is straight between one eighth and the next.
    auto edge = [](float turn) {
        // Sine and cosine are swapped against the usual, so that 0 points up and turns run
        // clockwise. Dividing by the larger coordinate pushes the point from the circle out to the
        // square: an eighth gives the corner {1, 1}.
        float angle = turn * 2 * std::numbers::pi_v<float>, x = std::sin(angle), y = std::cos(angle);
        return Vec2{x, y} * (1 / std::max(std::abs(x), std::abs(y)));
    };
    auto place = [&](Vec2 p) { return at * Vec2{half.x + p.x * half.x, half.y + p.y * half.y}; };
    // y points up in the scene and down on the texture, hence the minus.
    auto onTexture = [&](Vec2 p) {
        return Vec2{look.uv.x + look.uv.width * (1 + p.x) / 2, look.uv.y + look.uv.height * (1 - p.y) / 2};
    };
    // One triangle for each eighth begun, the last cut off at the share: 0.3 draws 0 to 0.125,
    // 0.125 to 0.25 and 0.25 to 0.3. The painter takes four corners, so the last is given twice.
    for (int i = 0; i < 8 && float(i) / 8 < share; ++i) {
        Vec2 from = edge(float(i) / 8), to = edge(std::min(float(i + 1) / 8, share));
        painter.corners(&look.texture, {place({}), place(from), place(to), place(to)},
            {onTexture({}), onTexture(from), onTexture(to), onTexture(to)}, shade * look.color);
    }
}

Slider::Slider(std::string_view track, std::string_view bar, std::string_view knob)
    : Image(track), fill(add<Bar>(bar)), handle(add<Image>(knob)) {
    constexpr float SLACK = 8;  // less than a list round it needs for a drag
    fill.setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
    setPercent(0);
    TouchHandler& touches = onTouch({});
    touches.pressed = [this](const Touch& touch) {
        // The knob is asked as well, as it can reach beyond the track. A second finger is also
        // accepted but moves nothing, since only the first is remembered.
        if (!covers(touch.at) && !handle.covers(touch.at)) return false;
        if (finger == -1) finger = touch.id, slides = false;
        return true;
    };
    touches.moved = [this, &touches](const Touch& touch) {
        if (touch.id != finger) return;
        // Until the finger has gone more than 8 sideways it is not claimed, so a list round the
        // slider can still take an upright drag.
        if (!slides && std::abs(touch.at.x - touch.start.x) > SLACK) {
            slides = true;
            director().takeOver(touch.id, touches);
        }
        if (slides) slideTo(touch.at);
    };
    touches.released = [this](const Touch& touch) {
        if (touch.id != finger) return;
        finger = -1;
        // Also reached without any drag, so a simple tap moves the knob there. A cancelled touch
        // leaves the value as it last was.
        slideTo(touch.at);
    };
    touches.cancelled = [this](const Touch& touch) {
        if (touch.id == finger) finger = -1;
    };
}

void Slider::setPercent(float percent) {
    fill.setPercent(percent);
    // Reads the percentage back from the fill, where it has been clamped. The shift runs from -0.5
    // at 0 percent to 0.5 at 100.
    handle.setPlacement({{.shift = {0, fill.percent() / 100 - 0.5f}}, {}});
}

void Slider::slideTo(Vec2 window) {
    float before = percent();
    // At x = 150 on a track 200 wide this is 75. Points beyond the ends are clamped, so dragging
    // on out there changes nothing and stays silent below.
    setPercent(toLocal(window).x / size().width * 100);
    // Calls a copy, so that the handler may replace onChange while it runs.
    if (auto f = onChange; f && percent() != before) f(percent());
}

CheckBox::CheckBox(std::string_view box, std::string_view mark) : Image(box), sign(add<Image>(mark)) {
    sign.setPlacement({});
    setChecked(false);
    press(*this, [this] {
        // Switched before the call, so the handler already finds the new state.
        setChecked(!checked());
        if (auto f = onChange) f(checked());
    });
}
