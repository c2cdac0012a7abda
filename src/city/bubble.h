#pragma once
#include "engine/button.h"

#include <functional>
#include <string_view>

// A swinging bubble that says there is something to do; `at` is the foot of it.
Button& addBubble(Node& to, Vec2 at, std::string_view icon, std::function<void()> tapped);
