// Puts a piece on in place of the one in its slot, or takes it off when it is worn.
#pragma once
#include "model/equip.h"

class Node;

void changeWorn(int64_t id, std::function<void()> then = {});  // write it as on(this, …)

// Its power as "txt_power", and as "txt_change" what the lord would gain or lose by it.
void showPower(const Node& in, const Equip& piece);
