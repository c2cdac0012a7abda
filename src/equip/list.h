// The row of a piece that can be forged; a tap leads to the forge.
#pragma once
#include "equip/show.h"

class ListView;

void addPieceRow(ListView& list, const EquipRow& piece, int quality);  // what it gives then: 0 to 5
