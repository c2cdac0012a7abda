#pragma once
#include "engine/node.h"

Node& addGround(Node& to);  // the painted land under the city; gives the sky far behind it
