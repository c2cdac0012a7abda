// The parts of the mission screen.
#pragma once
#include "tables/lord.h"
#include "ui/form.h"

void addMissions(Node& page);     // the recommended one and all others
void addDailyQuests(Node& page);  // their points and chests, and packages on offer
std::string iconOf(const DailyQuestRow& quest);

// Some of "gold", "food" or "wood" rain on the screen.
void rainReward(std::string_view kind);
