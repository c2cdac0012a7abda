// What reports of all kinds show.
#pragma once
#include "tables/city.h"
#include "ui/form.h"

// Leads there; its text tells where it is. `report` tells on which map, without it he lives there: "toSid" is 0 for the
// kingdom "sid", else the battle field.
void showTile(Node& place, int x, int y, const Value& report = {});
