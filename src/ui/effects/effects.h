// Small movements that screens share.
#pragma once
#include "engine/bars.h"
#include "engine/label.h"
#include "tables/text.h"

#include <functional>
#include <string>

// The node's picture and those in it; texts, buttons and bars keep their colours.
void grayOut(Node& node, bool gray = true);

void nodeSwing(Node& node);  // like a bell, for ever
void fadeInMoveForm(Node& node, Vec2 from);
void fadeOutMoveForm(Node& node, Vec2 to, std::function<void()> done = {});

// Counts up or down to it.
void rollLabel(Text& label, int64_t from, int64_t to, std::function<std::string(int64_t)> write = number_format);
void progressTo(Bar& bar, float percent, int steps = 10);  // each 0.02 s

void addPowerAnimal(int64_t change);  // the power gained or lost, over the running screen
