// What the world screen is put together from, a file each. `layout` is layout/Scene_World.csb.
#pragma once
#include "world/worldcamera.h"

void addWorldControls(Node& layout);           // the ways to other places
void tapTile(WorldCamera& camera, Tile tile);  // opens the menu of what stands there
