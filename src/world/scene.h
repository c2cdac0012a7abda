// What the world screen is put together from, a file each. `layout` is layout/Scene_World.csb.
#pragma once
#include "ui/door.h"
#include "world/worldcamera.h"

namespace cls {
inline DoorTo<Node, WorldCamera*> WorldTutorial{"WorldTutorial"};  // lies over the map, below all popups
}

void addWorldControls(Node& layout, WorldCamera& camera);  // where the view is, and the ways to other places
void connectTaps(WorldCamera& camera);                     // a tap opens the menu of what stands there

// The camera goes to the one nearest to the player's city, of any level if it is 0.
void findNearest(WorldCamera& camera, int type, int level, std::function<void()> answered = {});
