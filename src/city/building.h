// A building on the map of the city.
#pragma once
#include "city/mapnode.h"
#include "engine/label.h"
#include "model/building.h"

#include <functional>

constexpr int TIP_TAG = 2020;  // what a building says to the player

class BuildingNode : public MapNode {
public:
    explicit BuildingNode(int code);

    const int code;
    int site() const { return tag(); }
    Node* panel() const { return tapArea; }  // what a tap hits; null for those that are one picture
    Node& body() const { return *look; }     // the layout or the picture

    // Asked by a tap before the ring menu opens: true when it has done something else, as collecting does.
    std::function<bool()> onTap;

    // Its level and what it does.
    void show(const Building& record);
    void setLevel(int level);
    void keepReadable(float zoom);  // its level, however far the player looks from
    enum class Pose { Idle, Building, Working };
    void setPose(Pose pose);

private:
    Node* look;
    Node* tapArea;
    Text* levelLabel;
    int level = -1;
};

void buildingSound(int code);  // of a tap on it
int stageOf(int level);        // 1 to 4: the higher the level, the grander the building
