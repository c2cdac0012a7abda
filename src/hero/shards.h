// Universal shards stand in for those of any hero of their colour.
#pragma once
#include "model/hero.h"

void exchangeShards(const Hero& hero, std::function<void()> exchanged);  // opens the popup
