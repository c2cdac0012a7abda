// What the local game server leaves to chance comes in the same order again.
#pragma once

namespace server {
void seedChance(unsigned seed);
}
