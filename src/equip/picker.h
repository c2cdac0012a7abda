// What goes into a slot of the forge.
#pragma once
#include "model/equip.h"

void pickMaterial(const EquipRow::Material& need, std::function<void(int code)> picked);
void pickPiece(const EquipRow& target, std::function<void(int64_t id)> picked);  // an earlier one
