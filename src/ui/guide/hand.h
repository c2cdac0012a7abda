// The hand that shows a player what to tap: its place is the tip of its finger.
#pragma once
#include "engine/node.h"

namespace Guide {
std::unique_ptr<Node> hand();
}
