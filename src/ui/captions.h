// Captions that stand together: all texts of that name are as small as the smallest has to be.
#pragma once
#include <string_view>

class Node;

void evenOut(const Node& in, std::string_view name);
