// The storage of the smithy: equipment, materials, soul stones and crystals. A tap leads to what can be done with them.
#include "engine/tableview.h"
#include "equip/show.h"
#include "ui/captions.h"
#include "ui/cells/tabs.h"
#include "ui/doors/equip.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::equipProxy;

namespace {
// Shows what the player holds under one of four tabs as a list of uniform entries, each with its
// own tap action. refresh() asks equipProxy for the chosen kind, turns the result into entries and
// reloads the table, whose cells then read entries and fontSize by index. Both must therefore be
// ready before the reload. A change of tab runs the same refresh() and then goes back to the start
// of the list.
constexpr const char* LAYOUT = "layout/EquipBox.csb";

// The common form of a piece, a crystal and a material, so that Place needs to know none of them.
struct Entry {
    int code = 0;
    Item item;
    bool isWorn = false, canRise = false;
};

class Place : public FormNode {
public:
    Place() : FormNode(LAYOUT, "place"), cell(find("item").add<ItemCell>(Item{}, true)) {}
    void show(const Entry& entry, float nameSize) {
        setName(fmt::format("held_{}", entry.code));
        cell.show(entry.item);
        cell.find<Text>("txt_name").setFontSize(nameSize);
        find("img_worn").setVisible(entry.isWorn);
        find("img_rise").setVisible(entry.canRise);
    }

private:
    ItemCell& cell;
};

// The tap keeps the id and not the piece, so it doesn't depend on the piece still being there.
// canRise stays false here and for crystals; only materials set it.
Entry entryOf(const Equip& piece) {
    Entry entry{.code = piece.code, .item = pieceItem(piece), .isWorn = piece.state == 1};
    entry.item.details = [id = piece.id] { cls::Layer_Equipment_Detail.show(Value{{"id", id}}); };
    return entry;
}

Entry entryOf(const Crystal& crystal) {
    Entry entry{.code = crystal.code, .item = crystalItem(crystal.row()), .isWorn = crystal.state == 1};
    entry.item.details = [id = crystal.id] { cls::Layer_CrystalUpgrade.show(id); };
    return entry;
}

Entry entryOf(const Goods& material) {
    auto& row = material.row();
    Entry entry{.code = row.code,
        .item = materialItem(row, material.num),
        .canRise = row.para.next && material.num >= row.para.need};
    // The row is held by reference, so it has to stay in its table as long as the entry lives. A
    // material with neither a better nor a lower quality has nothing to compose and just gets a
    // message.
    entry.item.details = [&row] {
        if (row.para.next || row.para.lower) cls::Layer_Equipment_Compose.show(row.code);
        else Toast::show(text(109227));
    };
    return entry;
}

template <class List>
std::vector<Entry> entriesOf(const List& list) {
    std::vector<Entry> entries;
    for (auto& each : list) {
        // The lists hold either objects or pointers. The reference has to be stripped from the
        // type first, as a reference to a pointer doesn't count as a pointer.
        if constexpr (std::is_pointer_v<std::remove_cvref_t<decltype(each)>>) entries.push_back(entryOf(*each));
        else entries.push_back(entryOf(each));
    }
    // True sorts before false here, and a stable sort keeps the given order within both groups:
    // no, yes, no, yes becomes 2nd, 4th, 1st, 3rd.
    std::ranges::stable_sort(entries, std::greater{}, &Entry::canRise);
    return entries;
}

class Layer_Equipment_Box : public ScreenLayer {
public:
    Layer_Equipment_Box()
        : ScreenLayer(LAYOUT, 102350, {.closesAll = true, .help = 109185}), list(layout.find<TableView>("list")) {
        list.setCells([] { return std::make_unique<Place>(); },
            [this](Place& place, int index) { place.show(entries[size_t(index)], fontSize); });
        // The order has to match the enum below, because refresh() and sourceOf() compare the
        // chosen tab with it.
        for (auto tab : {"tab_equipment", "tab_materials", "tab_stones", "tab_crystals"})
            tabs.add(layout.find<Button>(tab));
        tabs.choose(Equipment);
        tabs.onChoose = [this](int) {
            refresh();
            // Comes after refresh(), since the inner height depends on the rows just loaded. A
            // view of 600 with 1640 of content gives -1040.
            list.setOffset({0, list.size().height - list.innerSize().height});
        };
        setTaps(layout, {{"btn_forge",
                             [this] {
                                 close();
                                 cls::Layer_Equipment_Select.show();
                             }},
                            {"btn_packages",
                                [this] {
                                    close();
                                    openNetSceneShop(4, 7);
                                }},
                            {"btn_crystals", [] { cls::Layer_Crystal_Tu.show(); }},
                            {"btn_get", [this] { cls::Layer_Equipment_Get.show(int(sourceOf(tabs.chosen()))); }}});
        equipProxy.load();
        keep(*this, [this] { refresh(); });
    }

private:
    enum { Equipment, Materials, SoulStones, Crystals };

    static EquipSource sourceOf(int tab) {
        return tab == Materials    ? EquipSource::Materials
               : tab == SoulStones ? EquipSource::SoulStones
                                   : EquipSource::Equipment;
    }

    void refresh() {
        switch (tabs.chosen()) {
            case Equipment: entries = entriesOf(equipProxy.getEquips()); break;
            case Materials: entries = entriesOf(equipProxy.getMaterials()); break;
            case SoulStones: entries = entriesOf(equipProxy.getSoulStones()); break;
            case Crystals: entries = entriesOf(equipProxy.getCrystalData()); break;
        }
        Items items;
        for (auto& entry : entries) items.push_back(entry.item);
        // Worked out from all the entries together, so that the names in every cell share one
        // size.
        fontSize = nameSize(items);
        constexpr float HEIGHT = 164;
        layout.find("empty").setVisible(entries.empty());
        list.reload(entries.size(), HEIGHT);
    }

    TableView& list;
    Tabs tabs;
    std::vector<Entry> entries;
    float fontSize = 0;  // of their names
};
const bool opened = cls::Layer_Equipment_Box.opens<Layer_Equipment_Box>();
}  // namespace
