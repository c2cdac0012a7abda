// The football cup.
#pragma once
#include "server/world.h"

namespace server {
Value cupRecord(Player& player);  // {score, freetimes}
}
