// Figures and buttons that follow the player's state.
#pragma once
#include "engine/node.h"

#include <functional>
#include <string_view>
#include <vector>

// Runs f when the node's screen comes up, at each return to it, and at these notices in between.
void keep(Node& node, const std::vector<std::string_view>& notices, std::function<void()> f);
