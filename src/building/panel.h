// Panels over the city's map, which stays in view beside them.
#pragma once
#include "engine/listview.h"
#include "tables/city.h"
#include "ui/screen.h"

struct Building;

class CityPanel : public ScreenLayer {
public:
    CityPanel(std::string_view file, const Words& title);
    void left() override;  // the map goes back to where it was

protected:
    void describe(const Building& of);  // on a sheet of layout/Details.csb: what it is, and what it opens next
    void fitSheet(ListView& list);      // makes the sheet with it as high as its rows need: the rest shows the map
};

void addGains(Node& to, const BuildingRow& of, int level);  // what the level after it brings, a line each

// What a level brings, in columns; level 0 has their titles.
std::unique_ptr<Node> makeLevelRow(const BuildingRow& of, int level, bool isCurrent = false);
void fitRows(ListView& list, float most);                                // makes it as high as its rows
void addCosts(ListView& to, const Costs& costs, bool tellHeld = false);  // a row for each resource
