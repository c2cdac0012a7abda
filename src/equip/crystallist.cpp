// What crystals there are, each at its best.
#include "engine/layout.h"
#include "engine/listview.h"
#include "ui/cells/items.h"
#include "ui/doors/equip.h"

namespace {
// Fills a popup in its constructor with one row for each kind of crystal, made from a title and
// fixed codes of goods; what the player holds plays no part.
constexpr const char* LAYOUT = "layout/CrystalList.csb";

class Layer_Crystal_Tu : public FormPopup {
public:
    Layer_Crystal_Tu() : FormPopup(LAYOUT) {
        add(122784, {201087, 201094, 201101});
        add(122785, {201108, 201115, 201122});
        add(122786, {201129, 201136, 201143});
        add(122787, {201151, 201158, 201165});
        add(122953, {201419, 201425, 201431, 201437});
    }

private:
    // The number of codes is free, and they are shown in the order given.
    void add(int title, std::initializer_list<int> codes) {
        Node& row = layout.find<ListView>("list").addRow(Layout::loadPart(LAYOUT, "kind"));
        setTexts(row, {{"txt_kind", title}});
        Items crystals;
        for (int code : codes) crystals.push_back(goodsItem(code));
        showItems(row.find("crystals"), crystals, true);
    }
};

const bool opened = cls::Layer_Crystal_Tu.opens<Layer_Crystal_Tu>();
}  // namespace
