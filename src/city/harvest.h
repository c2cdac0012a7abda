// Icons of a resource that fly into the header of the home scene.
#pragma once
#include <string_view>

#include "engine/geometry.h"

// "food", "wood", "iron" or "silver", from a point of the window to the header's icon: "icon_food", …
void harvestProducts(std::string_view kind, int count, Vec2 from);
