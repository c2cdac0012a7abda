// Coins that burst out of one place, again and again.
#pragma once
#include "engine/node.h"

std::unique_ptr<Node> coinBursts(Vec2 at, double period);  // in seconds
