#include "ui/cells/goodslist.h"

#include "tables/goods.h"
#include "tables/resources.h"
#include "ui/cells/items.h"
#include "ui/format.h"

PopupGoodsList::PopupGoodsList(const Value& goods, std::function<void()> closed, const Value& extras)
    : ListPopup(107502), closed(std::move(closed)) {
    addGain("gold", extras["eventPackageGold"].num());
    for (auto& each : GAINS) addGain(each.key, extras[each.key].num());
    for (auto [code, count] : goods.members())
        if (config::tempGoods.find(int(toNumber(code)))) addGain(code, count.num());
    fit();
}

void PopupGoodsList::addGain(std::string_view kind, int64_t count) {
    if (count <= 0) return;
    const Item item = itemOf(kind);
    auto& row = list.addRow<FormNode>("layout/GoodsRow.csb");
    setTexts(row, {{"txt_name", item.name}, {"txt_num", "+" + number_format(count)}});
    row.find("item_bg").add<ItemCell>(item);
}

void PopupGoodsList::onExit() {
    ListPopup::onExit();
    if (closed) closed();
}
