// The football cup.
#pragma once
#include "server/player.h"

namespace server {
Value cupRecord(Player& player);  // {score, freetimes}
}
