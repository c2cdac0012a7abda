// What members get from their alliance: gifts with a time limit, and a box for all that they have collected.
#pragma once
#include <functional>

class Node;

void loadGifts(std::function<void()> then);  // into UnionGiftProxy
// Fills layout/Node_AllianceGifts.csb; `changed` follows each claim.
void showGifts(const Node& in, const std::function<void()>& changed);
