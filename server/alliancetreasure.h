// The alliance's treasures.
#pragma once
#include "server/world.h"

namespace server {
Value treasureRecord(const Player& player);  // what waits for him, for the login
}
