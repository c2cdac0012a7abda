// Puts a piece on in place of the one in its slot, or takes it off when it is worn.
#pragma once
#include "model/equip.h"

void changeWorn(int64_t id, std::function<void()> then = {});  // write it as on(this, …)
