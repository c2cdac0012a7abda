// How equipment and crystals are shown, and what they do for the lord.
#pragma once
#include "model/equip.h"
#include "ui/cells/items.h"

struct Attribute {
    std::string name, value;
};
std::vector<Attribute> attributesOf(const Equip& piece);
std::vector<Attribute> attributesOf(const EquipRow& row, int quality);  // as they may turn out: "+2.24%~4.48%"
std::vector<Attribute> effectsOf(const GoodsRow& crystal);
std::vector<Attribute> bonusesOf(const EquipSetRow& set, int quality);

// A line each, in place of those before.
void showAttributes(Node& in, const std::vector<Attribute>& attributes);

std::string nameOf(const EquipRow& row);  // "Short Sword Lv.5"
std::string qualityName(int quality);     // 0 to 5
Item pieceItem(const Equip& piece);       // with its level; a tap does nothing
Item pieceItem(const EquipRow& row, int quality);
Item crystalItem(const GoodsRow& crystal);
Item materialItem(const GoodsRow& material, int64_t num);
