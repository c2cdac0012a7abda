// Figures and buttons that follow the player's state.
#pragma once
#include "engine/node.h"

#include <functional>
#include <string_view>
#include <vector>

// Runs f when the node's screen comes up, at each return to it, and whenever the player's state changes in between:
// for all that shows what is.
void keep(Node& node, std::function<void()> f);
// The same, and once a second: for what also shows how time goes.
void keepTicking(Node& node, std::function<void()> f);
// The same, but in between only at these notices: for what happens.
void keep(Node& node, const std::vector<std::string_view>& notices, std::function<void()> f);
// Runs f after each new login, which also begins a day: at once, or at the return to the node's screen. For what the
// server was asked.
void askEachLogin(Node& node, std::function<void()> f);
