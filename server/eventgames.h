// The football cup.
#pragma once
#include "server/world.h"

namespace server {
Value cupRecord(const Player& player);  // {score, freetimes}
}
