// What the world screen is put together from, a file each. `layout` is layout/Scene_World.csb.
#pragma once
#include "world/worldcamera.h"

void addWorldControls(Node& layout, WorldCamera& camera);  // where the view is, and the ways to other places
void connectTaps(WorldCamera& camera);                     // a tap opens the menu of what stands there

// The camera goes to the one nearest to the player's city, of any level if it is 0.
void findNearest(WorldCamera& camera, int type, int level, std::function<void()> answered = {});
