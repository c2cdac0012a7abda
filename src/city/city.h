// The map of the home city: its land, the sites and what stands on them. Each job has a file of its own; city.cpp puts
// them together.
#pragma once
#include "city/building.h"
#include "city/tipmenu.h"

#include <functional>

class CityView;

class City : public Node {
public:
    explicit City(CityView& view);
    ~City() override;
    static City* live();  // the newest one, or null

    static constexpr Size EXTENT{4608, 4393.6f};
    static constexpr float MARGIN = 200;  // below the land; tables count from above it
    static Vec2 spot(int site);           // where things stand on a site

    CityView& view;

    // Layers, the lowest first.
    Node& cityBgr;     // the land
    Node& soldierBgr;  // the army on its square
    Node& buildBgr;    // sites by their codes, buildings by their sites
    Node& harvestBgr;  // bubbles of what can be collected, by site
    Node& deadBgr;     // fire over the city
    Node& tipBgr;      // countdown bars by site, goblins
    Node& menuBgr;     // the ring menu
    Node& fingerBgr;   // the finger that shows the way

    TipMenus tipMenu{*this};

    BuildingNode* building(int site) const;
    bool isPointing() const;  // at a site, or a button of the ring menu
    // Makes, changes or removes the building's node as its record says. Call it after every change of the record.
    void refreshBuilding(int site);
    void refreshBuildings();
    // What else a building shows: run at every refresh, for nodes that are made anew also the first time.
    std::vector<std::function<void(BuildingNode&, const Building&)>> onRefresh;

    Node* sky = nullptr;  // far behind the land

private:
    Node& addLayer(int z);
    void refreshAll(int code);
    void refreshMainCity(const std::string& skin);  // the castle's look; empty for its own
    void afterSpeedUp(const Value& data);
};
