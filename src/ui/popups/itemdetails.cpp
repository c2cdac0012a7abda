// What an item or a piece of equipment is: opened by a tap on its cell.
#include "model/equip.h"
#include "ui/cells/items.h"
#include "ui/doors/popups.h"
#include "ui/form.h"

namespace {
// What both kinds share: a name, a description and the item's cell. The derived classes only work
// out the item and the words.
class ItemDetails : public FormPopup {
public:
    ItemDetails(Item item, const std::string& description) : FormPopup("layout/Layer_good_item.csb") {
        setTexts(layout, {{"txt_name", item.name}, {"txt_description", description}});
        // This cell already stands in the details, so a tap on it must not open them again. `item`
        // is a copy, and the caller's keeps its own.
        item.details = {};
        layout.find("item").add<ItemCell>(item);
    }
};

class LayerGoodItem : public ItemDetails {
public:
    explicit LayerGoodItem(int code) : ItemDetails(goodsItem(code), description(config::tempGoods[code])) {}

private:
    // The item's own text, then a line for each effect that has a buff; effects with buff 0 are
    // passed over.
    static std::string description(const GoodsRow& row) {
        std::string words = text(row.description);
        for (auto& effect : row.para.effects.each)  // of crystals
            if (effect.buff) {
                const BuffText buff = BuffProxy::getBuffName(effect.buff, effect.value);
                words += "\n" + text(buff.name) + "  " + buff.value;
            }
        return words;
    }
};

class LayerEquipItem : public ItemDetails {
public:
    LayerEquipItem(int code, int quality) : ItemDetails(equipItem(code, quality), buffs(code, quality)) {}

private:
    // One line for each buff, with a break before all but the first; without buffs the description
    // is empty.
    static std::string buffs(int code, int quality) {
        std::string lines;
        for (auto& buff : EquipProxy::getEquipBuff(config::DB_tempEquips[code], quality))
            lines += (lines.empty() ? "" : "\n") + text(buff.name) + "  " + buff.value;
        return lines;
    }
};

// Registers both popups at start-up; the second is registered only if the first call returned
// true.
const bool opened = cls::LayerGoodItem.opens<LayerGoodItem>() && cls::LayerEquipItem.opens<LayerEquipItem>();
}  // namespace
