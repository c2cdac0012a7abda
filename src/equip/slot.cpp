// One slot of the lord: the piece that he wears there, all others that he has for it, and the way to the sets.
#include "engine/layout.h"
#include "engine/listview.h"
#include "equip/show.h"
#include "equip/wear.h"
#include "model/user.h"
#include "ui/cells/tabs.h"
#include "ui/colors.h"
#include "ui/doors/equip.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::equipProxy;

namespace {
constexpr const char* LAYOUT = "layout/EquipSlot.csb";

// The piece's own attributes come first, then those of each crystal set in it. They are not added
// up, so the same buff can have several lines. A socket whose crystal id is not found adds none.
std::vector<Attribute> withCrystals(const Equip& piece) {
    auto attributes = attributesOf(piece);
    for (auto& [socket, id] : piece.crystals)
        if (auto* crystal = equipProxy.getCrystalDataById(id))
            for (auto& effect : effectsOf(crystal->row())) attributes.push_back(effect);
    return attributes;
}

// Everything on the page is drawn by refresh(), which keep() is given to run. The worn piece has a
// fixed panel; the list below holds the other pieces for this part and ends with the two ways to
// the forge.
class Layer_Head_Equip_Add : public ScreenLayer {
public:
    explicit Layer_Head_Equip_Add(int part)
        : ScreenLayer(LAYOUT, 109130 + part), part(part), list(layout.find<ListView>("list")) {
        setTexts(layout, {{"txt_none", text(109157, text(109130 + part))}});
        setTaps(layout, {{"btn_off", [this] { change(equipProxy.getWorn(this->part)->id); }}});
        keep(*this, [this] { refresh(); });
    }

private:
    void change(int64_t id) {
        changeWorn(id, on(this, [this] { close(); }));
    }

    void show(Node& in, const Equip& piece) {
        // The panel of the worn piece outlives a refresh, so its old cell must go first; in a
        // fresh row there is nothing to remove.
        in.find("item").removeChildren();
        in.find("item").add<ItemCell>(pieceItem(piece));
        setTexts(in, {{"txt_name", nameOf(piece.row())}});
        in.find<Text>("txt_name").setColor(qualityColor(piece.quality + 1));
        showPower(in, piece);
        showAttributes(in.find("attributes"), withCrystals(piece));
    }

    void refresh() {
        const Equip* worn = equipProxy.getWorn(part);
        // The panel and the words for an empty slot exclude each other, and a null piece must not
        // reach show().
        layout.find("worn").setVisible(worn);
        layout.find("txt_none").setVisible(!worn);
        if (worn) {
            show(layout.find("worn"), *worn);
            setTexts(layout, {{"txt_quality", qualityName(worn->quality)}});
        }
        list.refill([this, worn] { fill(worn); });
    }

    void fill(const Equip* worn) {
        for (auto* piece : equipProxy.getEquips()) {
            // The worn piece is told apart by its address, so getWorn and getEquips have to point
            // at the same objects.
            if (piece == worn || piece->row().equiptype != part) continue;
            Node& row = list.addRow(Layout::loadPart(LAYOUT, "piece"));
            row.setName(fmt::format("piece_{}", piece->id));
            show(row, *piece);
            // The tap keeps the id and not the pointer, and changeWorn looks the piece up again
            // when it comes.
            setTaps(row, {{"btn_on", [this, id = piece->id] { change(id); }}});
        }
        addForge();
    }

    // The plain pieces of this part, and the sets: each marks those of the lord's level that can be forged.
    void addForge() {
        // The sets are page 1 and the plain pieces follow, so part 1 is on page 2 and part 6 on
        // page 7.
        constexpr int SETS = 1;
        const int level = proxy::userProxy.getUserLevel();
        addWay("forge", 102349, readyOf(EquipProxy::getPieces(part, level)), part + SETS);
        addWay("sets", 109158, readyOf(EquipProxy::getPiecesOfSets(part, level)), SETS);
    }

    static int readyOf(const std::vector<const EquipRow*>& pieces) {  // its level; 0 for none
        // The first piece in list order that can be forged decides, whatever comes after it.
        auto ready = std::ranges::find_if(pieces, [](auto* piece) { return equipProxy.canForge(*piece); });
        return ready == pieces.end() ? 0 : (*ready)->level;
    }

    // The level does two things: above 0 it lights the badge, and it is handed to the page that
    // opens. A level of 0 means no badge, but the way stays open.
    void addWay(const char* name, int words, int level, int page) {
        Node& row = list.addRow(Layout::loadPart(LAYOUT, "way"));
        row.setName(name);
        setTexts(row, {{"txt_way", words}});
        setBadge(row.find("btn_go"), level > 0);
        setTaps(row, {{"btn_go", [this, page, level] {
                           close();
                           cls::Layer_Equipment_Part.show(page, level);
                       }}});
    }

    const int part;
    ListView& list;
};
const bool opened = cls::Layer_Head_Equip_Add.opens<Layer_Head_Equip_Add>();
}  // namespace
