// The ring of buttons round the building that was tapped, and the plates with the buildings' names.
#pragma once
#include "engine/node.h"
#include "tables/lord.h"
#include "ui/door.h"

class BuildingNode;
class City;

// Its buttons, tagged with their ids (config::buttonListConfig), lie on its child with the tag PANEL.
class RingMenu : public Node {
public:
    static constexpr int PANEL = 10000;
    virtual void disappear() = 0;  // folds up and removes itself
};

namespace cls {
inline DoorTo<RingMenu, int> TipMenu{"TipMenu"};  // site
}

bool isOpenSite(int site);  // by the castle's level; else the player is told from which on

class TipMenus {
public:
    explicit TipMenus(City& city) : city(city) {}

    void add(int site);  // in place of the one open
    void remove();
    void toggle(int site);  // a tap on the building
    RingMenu* shown() const { return ring.get(); }
    int site() const { return ring ? at : 0; }

    // Opens the menu of a site and points at the button that a mission of that kind needs.
    void guideTipMenu(int site, Deed deed);
    void addButtonFinger(int site, Deed deed);

    // While the player moves the map, the buildings say their names.
    void showNames(bool show);

private:
    void addName(const BuildingNode& building, Node& to, int tag);

    City& city;
    Weak<RingMenu> ring;
    int at = 0;
};
