// Saved formations: who is to lead, and how many of each kind of soldiers go with him.
#pragma once
#include "engine/fields.h"

#include <functional>
#include <map>
#include <string>

class Node;

struct Formation {
    enum AssignType { byCount = 1, byPercent = 2 };

    std::string name;
    int assignType = byCount;   // what `armys` holds: soldiers, or percent of what the hero can lead
    bool openRecommend = true;  // another hero leads while this one is busy
    int heroCode = 0;
    std::map<int, double> armys;
    FIELDS(name, assignType, openRecommend, heroCode, armys)
};

constexpr int FORMATIONS = 3;       // counted from 1
bool isSaved(int slot);             // the player has set it up
Formation readFormation(int slot);  // a new one when he hasn't

// Opens or closes the box with all of them.
void toggleFormations(Node& box, std::function<void(int slot)> chosen);
