/*
 * Lists gains in a popup, one row for each kind with a positive count. Resources come first in the
 * order of GAINS, then whatever else the reply holds, and the popup is fitted once the rows are
 * in.
 */
#include "ui/cells/goodslist.h"

#include "tables/goods.h"
#include "tables/resources.h"
#include "ui/cells/items.h"
#include "ui/format.h"

PopupGoodsList::PopupGoodsList(const Value& gains, std::function<void()> closed)
    : ListPopup(107502), closed(std::move(closed)) {
    addGain("gold", gains["gold"].num());
    // Gold already has its row at the top, so it is skipped here.
    for (auto& each : GAINS)
        if (&each != &resource::gold) addGain(each.key, gains[each.key].num());
    for (auto [thing, count] : gains.members())
        if (!findGain(&Resource::key, thing)) addGain(thing, count.num());
    fit();
}

void PopupGoodsList::addGain(std::string_view kind, int64_t count) {
    if (count <= 0) return;
    const Item item = itemOf(kind);
    if (item.name.empty()) return;  // the server may have more things than the client's tables
    auto& row = list.addRow<FormNode>("layout/GoodsRow.csb");
    setTexts(row, {{"txt_name", item.name}, {"txt_num", "+" + number_format(count)}});
    row.find("item_bg").add<ItemCell>(item);
}

void PopupGoodsList::onExit() {
    // The base class finishes its own exit before the owner's callback runs.
    ListPopup::onExit();
    if (closed) closed();
}
