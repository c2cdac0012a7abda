// Universal shards stand in for those of any hero of their colour.
#pragma once
#include "model/hero.h"
#include "ui/cells/items.h"

Item universalShards(const HeroRow& hero);                      // with how many the player has
void exchangeShards(const Hero& hero, bool staysOpen = false);  // opens the popup; it may stay for another one
