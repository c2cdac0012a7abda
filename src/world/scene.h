// What the world screen is put together from, a file each. `layout` is layout/Scene_World.csb.
#pragma once
#include "world/worldcamera.h"

void addWorldControls(Node& layout, WorldCamera& camera);  // where the view is, and the ways to other places
void connectTaps(WorldCamera& camera);                     // a tap opens the menu of what stands there
