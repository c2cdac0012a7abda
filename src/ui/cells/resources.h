// What the player owns, as his screens show it at the top.
#pragma once
#include "engine/node.h"
#include "engine/value.h"

// Where a tap leads: on food, wood, iron and silver to what brings more of them, on gold to the shop.
struct ResourceLinks {
    bool resources = true, gold = true;
};

// Fills a layout's <Include layout="Resources"/> and keeps it up to date.
void initResPanel(Node& panel, ResourceLinks links = {});
// Shows there, too, what comes and what goes.
void showResourceChanges(Node& panel);

// What still flies to its counter isn't in the figure there, which counts up when this ends.
class Underway {
public:
    Underway(std::string kind, int64_t amount);  // "food", "gold", …
    ~Underway();
    Underway(const Underway&) = delete;

private:
    void tell(const Value& change) const;
    const std::string kind;
    const int64_t amount;
};
