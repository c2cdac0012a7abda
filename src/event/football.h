#pragma once
#include "engine/value.h"

void showFootballRank(const Value& ranking);  // the best of the cup, and what they win
