// A map that the player moves with one finger and zooms with two, or with the wheel.
#pragma once
#include "engine/scroll.h"

class MapView : public ScrollView {
public:
    MapView();

    float zoom() const { return scaling; }
    void setZoomLimits(float least, float most);
    void setZoom(float zoom, double seconds = 0);  // the middle of the view stays where it is
    // Both at once. Like setOffset, it may show what lies past the edge; the next finger brings that back.
    void moveTo(Vec2 offset, float zoom, double seconds = 0);
    Vec2 offsetFor(Vec2 point, float zoom) const;  // the one that puts this point of the content in the middle
    std::function<void()> onZoom;                  // after every change, also one made by code

protected:
    Limits limits() const override;
    bool pressed(const Touch& touch) override;
    void moved(const Touch& touch) override;
    void ended(const Touch& touch, bool released) override;
    bool wheeled(Vec2 at, float steps) override;

private:
    void show(Vec2 offset, float zoom);
    void pinch(Vec2 from, Vec2 to, float zoom);  // what was at one point of the view comes to the other

    float scaling = 1, least = 1, most = 1;
    std::vector<Touch> fingers;  // the first two
};
