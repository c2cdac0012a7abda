// The ring of buttons round the building that was tapped, and the plates with the buildings' names.
#pragma once
#include <functional>

#include "engine/node.h"
#include "ui/door.h"

class BuildingNode;
class City;

class RingMenu : public Node {
public:
    virtual void disappear() = 0;  // folds up and removes itself
};

namespace cls {
inline DoorTo<RingMenu, int> TipMenu{"TipMenu"};  // site
}

class TipMenus {
public:
    explicit TipMenus(City& city) : city(city) {}

    using Do = std::function<void()>;
    void add(int site, const Do& opened = {});  // in place of the one open
    void remove(const Do& closed = {});
    void toggle(int site);  // a tap on the building
    RingMenu* shown() const { return ring.get(); }
    int site() const { return ring ? at : 0; }

    // While the player moves the map, the buildings say their names.
    void showNames(bool show);

private:
    void addName(const BuildingNode& building, Node& to, int z, int tag);

    City& city;
    Weak<RingMenu> ring;
    int at = 0;
};
