// Which of its alternatives a package shall bring.
#include "engine/listview.h"
#include "tables/offers.h"
#include "ui/cells/items.h"
#include "ui/doors/shop.h"

namespace {
// Holds the choice in `index` while the player taps rows, and hands it to the caller only through
// btn_choose. The close button leaves without calling `choose`.
class PopupSelectPackage : public FormPopup {
public:
    PopupSelectPackage(int package, int chosen, const std::function<void(int)>& choose)
        : FormPopup("layout/Layer_EquipmentPackage.csb", {.closesOnTap = false}), list(layout.find<ListView>("list")) {
        setTexts(layout, {{"text_title", 122966}, {"text_des", 122968}, {"text_choose", 122967}});
        setTaps(layout, {
                            {"close_btn", [this] { close(); }},
                            {"btn_choose",
                                [this, choose] {
                                    remove();
                                    if (choose) choose(index);
                                }},
                        });
        int number = 0;
        for (auto& gifts : config::tempPackage[package].choose) {
            // Counted before any alternative is passed over, so a number is its place in the table
            // and not on the screen: if the second is left out, the rows are 1 and 3. `choose`
            // receives this number.
            ++number;
            constexpr size_t MOST_ITEMS = 2;  // more have no room, and aren't offered
            if (gifts.empty() || gifts.size() > MOST_ITEMS) continue;
            auto& row = list.addRow<FormNode>("layout/Layer_EquipmentPackage.csb", "row");
            // mark() recognises its row by this tag.
            row.setTag(number);
            row.setName(fmt::format("choice_{}", number));
            setTexts(row, {{"txt_package", text(122956, number)}});
            Items items;
            for (auto& gift : gifts) {
                items.push_back(goodsItem(gift.thing.code, gift.count));
                items.back().details = {};  // a tap chooses the row
            }
            showItems(row.find("items"), items, true);
            press(row, {.slack = 20, .within = list}, [this, number] { mark(number); });
        }
        // Needs all rows in place. A `chosen` of 0 or less stands for the first.
        mark(std::max(1, chosen));
    }

private:
    // Goes through all rows and not just the new one, so that the former mark disappears. `index`
    // and the picture change together here, so what is shown is what gets chosen.
    void mark(int number) {
        index = number;
        for (auto& row : list.content().children()) row->find("img_choose").setVisible(row->tag() == number);
    }

    ListView& list;
    int index = 1;
};
const bool opened = cls::PopupSelectPackage.opens<PopupSelectPackage>();
}  // namespace
