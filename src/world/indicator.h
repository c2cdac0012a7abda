// The arrow at the window's edge that leads back to the player's city.
#pragma once
#include "engine/label.h"

class Indicator : public Node {
public:
    explicit Indicator(std::function<void()> tapped);
    void point(Vec2 way);  // from the city to the middle of the view, on the map; near it the arrow hides

private:
    Text& distance;
};
