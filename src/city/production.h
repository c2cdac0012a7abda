// What the farms, sawmills and mines hold ready for the player, and the bubbles that say so.
#pragma once
#include "city/city.h"
#include "tables/resources.h"

struct Production {
    double yieldPerHour = 0, maxCapacity = 0, curCapacity = 0;
    bool isReady() const { return curCapacity > 0 && curCapacity >= 0.02 * maxCapacity; }  // worth a bubble
};
Production productionOf(const Building& record);  // all 0 for those that bring nothing

const Resource* productOf(int building);  // null for those that bring nothing

class HarvestBubble : public Node {
public:
    HarvestBubble(const BuildingNode& building, const Resource& resource);
    bool isGuided = false;  // the tutorial shows and hides it
    void pop();
};

struct Harvest {
    int site;
    int64_t amount;
    int icons;  // that fly into the header
};
void showHarvest(const City& city, const Harvest& harvest);

void oneCollect(int code);  // from all buildings of that kind
