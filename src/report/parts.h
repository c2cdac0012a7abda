// What reports of all kinds show.
#pragma once
#include "tables/city.h"
#include "ui/form.h"

#include <span>

std::span<const Resource> resourcesAt(int castleLevel);  // those that a lord of that level knows

// Leads there; its text tells where it is. `map`: the report's "toSid", 0 for the kingdom, else the battle field.
void showTile(Node& place, int x, int y, const Value& map = {});
