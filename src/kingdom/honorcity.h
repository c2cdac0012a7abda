// What the screens of the honor cities share.
#pragma once
#include "model/palace.h"
#include "ui/cells/items.h"

enum class Prize { Box, Special };  // as the server counts them
int64_t prizesLeft(const HonorCity& city, Prize prize);
int prizeItem(const HonorCity& city, Prize prize);
Items specialOf(const HonorCity& city);

bool mayHandOut();  // as leader or officer of an alliance; else it says so
void openHandOut(const HonorCity& city, Prize prize);
