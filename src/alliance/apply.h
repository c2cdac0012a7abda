// How a lord without an alliance comes to one.
#pragma once
#include "engine/button.h"
#include "engine/value.h"

// The player's way into an alliance: joins at once, asks to, or takes that back. `record` is as its list has it;
// `changed` follows when he has asked or no longer does.
void showApply(Button& button, const Value& record, std::function<void()> changed);
void awaitAnswer(Node& screen, std::function<void()> changed);  // what he has asked for may be granted meanwhile
