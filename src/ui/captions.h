// Captions that stand together: all texts of that name are as small as the smallest has to be.
#pragma once
#include <string_view>
#include <vector>

class Node;
struct Item;

void evenOut(const Node& in, std::string_view name);
float nameSize(const std::vector<Item>& items);  // that suits all their names, for tables whose cells come and go
