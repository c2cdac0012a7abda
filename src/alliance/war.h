// What the screens of the alliance's battles share.
#pragma once
#include "model/alliancewar.h"

class Node;

void showTarget(const Node& in, const March& march);  // fills Node_UnionWarTarget; its place leads there
std::string countdownText(const March& march, int64_t left);
