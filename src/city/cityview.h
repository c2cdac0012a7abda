// The window onto the city: its zoom, and the ways to a site and back.
#pragma once
#include "city/city.h"
#include "engine/mapview.h"
#include "ui/bases.h"
#include "ui/doors/city.h"

#include <functional>
#include <optional>

class CityView : public MapView {
public:
    static constexpr float MIN_SCALE = 0.5f, MAX_SCALE = 1.4f, DEFAULT_SCALE = 0.8f;
    static constexpr Vec2 WHARF{3204, 3039};  // where the timed reward waits
    static constexpr Vec2 CASTLE{850, 3030};  // the whole of it stands between the controls
    static constexpr float START_SCALE = 0.58f;
    static constexpr int PREVIEW = 9001;  // the tag of a building that isn't there yet
    CityView();

    City& city;

    Rect inView() const;  // the part of the map in the window

    // The home scene's own controls, hidden while a panel lies over the map.
    Weak<Node> layout;
    void setLayoutVisible(bool visible);

    // The view that a panel leaves behind when it closes (GO_BACK).
    void remember() { home = {offset(), zoom()}; }
    void moveToHomePos();
    // Brings a site or building beside the panel that `open` shows. Nothing happens to the view when it shows none.
    void openPanel(const Node& at, const std::function<Popup*()>& open, std::optional<Vec2> beside = {});
    // The same for one that lies below it; `down` from the window's upper edge.
    void openBelow(const Node& at, const std::function<Popup*()>& open, float down);
    void scaleAndMoveMap(const Node& to, std::optional<Vec2> beside = {});

    void showRing(Vec2 top);  // moves a ring menu clear of the window's edges and the controls at its foot

    Vec2 posToCenter(Vec2 point) const;  // the offset that centres it at the default zoom, as far as the map reaches
    void goToLocation(int site);
    void visit(const CityVisit& visit);
    const CityVisit& visited() const { return present; }  // until a panel there closes
    void goldFinger(Vec2 point);                          // points at it until it has been tapped
    void hideFinger();

    void preview(int code, int site);  // a building that could be built there; code 0 takes it away

private:
    struct Place {
        Vec2 offset;
        float zoom = DEFAULT_SCALE;
    };
    void shifted() override;
    void goTo(Vec2 point);
    Vec2 middleOf(int site) const;
    void goToLocationAndUpgrade(int site, int build, const Value& way);

    Place home;
    CityVisit present;
    int jumps = 0;  // from building to building, since a panel closed
};
