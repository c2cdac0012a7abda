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

// A mission is done: lists what `reward` has of exp, gold, wood and food; a missing one shows the text.
void showTaskReward(const Value& reward, const std::string& text = {}, Node* on = nullptr);

// A building is done: experience and power gained since before, which then fly from its site to the header. `ground` is
// the map that the sites lie on. Call it once the lord's new level is stored; without a new experience it does nothing.
void showReward(const Value& exp, int64_t expBefore, int64_t power, int64_t powerBefore, int location, Node& ground,
    Node* on = nullptr);
void addExpParticle(Node& ground, int location);
void addForceParticle(Node& ground, int location);
}  // namespace Toast
