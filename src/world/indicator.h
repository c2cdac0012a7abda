// The arrow at the window's edge that leads back to the player's city.
#pragma once
#include "engine/label.h"

class Indicator : public Node {
public:
    explicit Indicator(std::function<void()> tapped);
    // From the city to the middle of the view, on the map; near it the arrow hides. It keeps clear of what lies there.
    void point(Vec2 way, const Rect& taken);

private:
    Text& distance;
};
