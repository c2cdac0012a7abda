// The alliance's treasures.
#pragma once
#include "server/player.h"

namespace server {
Value treasureRecord(const Player& player);  // what waits for him, for the login
}
