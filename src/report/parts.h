// What reports of all kinds show.
#pragma once
#include "tables/city.h"
#include "ui/form.h"

#include <span>

std::span<const Resource> resourcesAt(int castleLevel);  // those that a lord of that level knows

void showTile(Node& place, int x, int y);  // leads there; its text tells where it is
