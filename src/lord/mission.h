// The parts of the mission screen.
#pragma once
#include "ui/form.h"

void addMissions(Node& page);     // the recommended one and all others
void addDailyQuests(Node& page);  // their points and chests, and packages on offer

// Some of "gold", "food" or "wood" rain on the screen.
void rainReward(std::string_view kind);
