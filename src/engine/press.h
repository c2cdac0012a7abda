// Makes any node tappable: what it looks like under the finger, what counts as a tap, the sound.
#pragma once
#include "engine/node.h"

#include <functional>
#include <limits>
#include <optional>
#include <string>

inline constexpr Color PRESSED_TINT{180, 180, 180, 255};

struct PressOptions {
    float scale = 1;  // times the node's own, while pressed
    bool darkens = true;
    bool swallows = true;  // what lies behind doesn't feel the touch
    // A finger that strays further has given the tap up. Upright: only up or down counts, and it may leave the node.
    float slack = std::numeric_limits<float>::infinity();
    bool upright = false;
    // Pressed inside this only: a rectangle of the window, or another node.
    std::optional<Rect> clip = {};
    Weak<Node> within = {};
    std::string sound = "sound40";  // of the tap
    // Each press ends in the tap or in `cancelled`.
    std::function<void()> pressed = {}, cancelled = {};
};

// A node has one press: a second call changes it, also under the finger, as when a list fills its cells again.
void press(Node& node, PressOptions options, std::function<void()> tapped);
inline void press(Node& node, std::function<void()> tapped) { press(node, {}, std::move(tapped)); }

Vec2 lastTap();  // its place in the window, for what comes out of the tapped thing
