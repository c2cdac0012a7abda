// Short notices over all else. They go by themselves, take no touches, and the back key leaves them alone.
#pragma once
#include "engine/node.h"
#include "engine/value.h"

#include <string>

namespace Toast {
// `on` what they lie; without it they outlast the screen that shows them.
void show(const std::string& text, Node* on = nullptr);        // a short result, or why something failed
void showFormat(const std::string& text, Node* on = nullptr);  // several lines, aligned left
void showTipsLogin(const std::string& text);                   // red, for 3 s
void showModal(const std::string& text, Node* on = nullptr);   // a help text in the middle, until it is tapped away
}  // namespace Toast
