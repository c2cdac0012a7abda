#pragma once
#include "engine/node.h"

Node& addGround(Node& to);  // the painted land under the city; gives the sky far behind it
Node& addLayout(Node& to, const char* file, Vec2 at, std::string_view clip, int z = 0);  // playing for ever
