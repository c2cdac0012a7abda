/*
 * Fills lists with rows for prizes and goods, and words the places that a prize is for. Each row
 * is made from a layout and its items are shown by the shared item cells.
 */
#include "ui/cells/prizes.h"

#include "ui/form.h"

void addPrizes(ListView& list, const Prizes& prizes) {
    for (auto& prize : prizes) {
        Node& row = list.addRow<FormNode>("layout/Node_Prize.csb");
        const bool hasMedal = prize.place >= 1 && prize.place <= 3;
        row.find("img_medal").setVisible(hasMedal);
        if (hasMedal) row.find<Image>("img_medal").setPicture(fmt::format("common/p1{}.png", prize.place));
        setTexts(row, {{"txt_title", hasMedal ? "" : prize.title}, {"txt_mark", prize.mark}});
        row.find<Text>("txt_title").setColor(prize.color);
        showItems(row.find("list"), prize.items);
    }
}

void addGoods(ListView& list, const Items& items) {
    // Taken by copy, because the count is cleared for the cell once the row's own text has shown
    // it.
    for (Item item : items) {
        Node& row = list.addRow<FormNode>("layout/GoodsRow.csb");
        setTexts(row, {{"txt_name", item.name}, {"txt_num", "×" + item.count}});
        item.count.clear();
        row.find("item_bg").add<ItemCell>(item);
    }
}

// 11 and 20 give "11-20"; a `last` of 0, or one equal to `first`, gives the single place.
std::string placesOf(int first, int last) {
    return text(105828, last > first ? number_format(first) + "-" + number_format(last) : number_format(first));
}
