// What the home city and the world have in common: the lord and what he owns above, the ways to the other screens
// below, events and offers at the right edge. `layout` is one that includes layout/Hud.xml; call it once global.view is
// set.
#pragma once
#include "ui/bases.h"
#include "ui/door.h"

namespace cls {
inline DoorTo<Node> Tutorial{"Tutorial"};  // lies over the map and its controls, below all popups
}

void addHud(Node& layout);
void addOpeningTasks(Node& layout);  // the button of a new lord, which only the maps have

void hush(Node& tip);  // it isn't seen while a menu over the map has the player's eye

// By which the buttons of a map open: the lord's own, on the battle field that of his castle.
int openingLevel();
void openRankings();    // or tells that they aren't open to him yet
int rankRewardCount();  // of his military rank, to which the rankings lead: none before they open

void helpAll();    // members of the alliance who ask for it
void leaveCity();  // to the world, or to the battle field while the player takes part
