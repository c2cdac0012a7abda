/*
 * Turns pieces, forge rows, crystals and sets into names and values ready to be shown, and into
 * items for cells. The attribute functions all go through one helper that looks the buff up in
 * tempBuffList, so a bonus reads the same wherever it appears. showAttributes then draws such a
 * list into a node. Nothing is kept between calls.
 */
#include "equip/show.h"

#include "engine/layout.h"
#include "engine/place.h"
#include "tables/bonuses.h"
#include "tables/war.h"
#include "ui/captions.h"
#include "ui/format.h"

static Attribute attribute(int buff, double value) {
    auto& row = config::tempBuffList[buff];
    return {text(row.name), row.gain(value)};
}

std::vector<Attribute> attributesOf(const Equip& piece) {
    std::vector<Attribute> attributes;
    for (auto& [buff, value] : piece.buffs) attributes.push_back(attribute(buff, value));
    return attributes;
}

std::vector<Attribute> attributesOf(const EquipRow& row, int quality) {
    std::vector<Attribute> attributes;
    // A quality the row has no ranges for gives an empty list. The cast turns a negative quality
    // into a huge number, so that ends here too.
    if (size_t(quality) >= row.bufflist.size()) return attributes;
    for (auto& range : row.bufflist[size_t(quality)]) {
        auto& buff = config::tempBuffList[range.buff];
        attributes.push_back(attribute(range.buff, range.low));
        const std::string high = buff.written(range.high);
        // The upper end is left out when it is 0 or when it reads the same as the lower one once
        // written, so that no line says "+2%~2%".
        if (range.high && high != buff.written(range.low)) attributes.back().value += "~" + high;
    }
    return attributes;
}

std::vector<Attribute> effectsOf(const GoodsRow& crystal) {
    std::vector<Attribute> attributes;
    // An effect with buff 0 is an unfilled place and gets no line.
    for (auto& effect : crystal.para.effects.each)
        if (effect.buff) attributes.push_back(attribute(effect.buff, effect.value));
    return attributes;
}

std::vector<Attribute> bonusesOf(const EquipSetRow& set, int quality) {
    std::vector<Attribute> attributes;
    for (auto& bonus : set.bonuses(quality)) attributes.push_back(attribute(bonus.buff, bonus.value));
    return attributes;
}

void showAttributes(Node& in, const std::vector<Attribute>& attributes) {
    in.removeChildren();
    for (auto& each : attributes) {
        Node& line = in.add(Layout::loadPart("layout/EquipParts.csb", "attribute"));
        // The height is the one the part was loaded with.
        line.setPlacement({{.size = Length{0, 1}}, {.size = Length{line.size().height}}});
        setTexts(line, {{"txt_attribute", each.name}, {"txt_value", each.value}});
    }
    evenOut(in, "txt_attribute");
}

std::string nameOf(const EquipRow& row) { return levelText(text(row.name), row.level); }
std::string qualityName(int quality) { return text(109220 + quality); }

Item pieceItem(const EquipRow& row, int quality) {
    Item item = equipItem(row.code, quality);
    item.count = levelText(row.level);
    item.details = {};
    return item;
}
Item pieceItem(const Equip& piece) { return pieceItem(piece.row(), piece.quality); }

Item crystalItem(const GoodsRow& crystal) {
    Item item = goodsItem(crystal.code);
    item.count = levelText(crystal.color);
    item.details = {};
    return item;
}

Item materialItem(const GoodsRow& material, int64_t num) {
    Item item = goodsItem(material.code, num);
    // Quality 0 is colour 1, as for equipment.
    item.color = material.para.quality + 1;
    item.details = {};
    return item;
}
