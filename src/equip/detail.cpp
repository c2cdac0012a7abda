// A piece of equipment: one that the lord has, with all that he can do with it, or one that somebody shows him.
#include "engine/layout.h"
#include "equip/show.h"
#include "equip/wear.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/colors.h"
#include "ui/doors/equip.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"

using proxy::equipProxy;

namespace {
// Shows a piece in one of two ways. The player's own is looked up by id at each refresh() and
// comes with its sockets and the buttons to wear, refine, dismantle and combine. A shared one is
// read once from the record, trimmed to what can be shown and stripped of these controls. Both go
// through show() for what they have in common, and most actions close the popup and hand the id to
// another one.
constexpr const char* LAYOUT = "layout/EquipDetail.csb";

// By the first kind of crystal that fits: defence, life, attack, others.
const char* socketPicture(int kind) {
    if (kind == 65 || kind == 68 || kind == 71 || kind == 77 || kind == 81) return "ui/zb_sj1.png";
    if (kind == 66 || kind == 69 || kind == 72 || kind == 78 || kind == 82) return "ui/zb_sj2.png";
    if (kind == 67 || kind == 70 || kind == 73 || kind == 79 || kind == 83) return "ui/zb_sj3.png";
    return "ui/zb_sj4.png";
}

class Layer_Equipment_Detail : public FormPopup {
public:
    Layer_Equipment_Detail(const Value& record, bool isShared) : FormPopup(LAYOUT), id(record["id"].num()) {
        if (isShared) {
            showShared(read<Equip>(record));
            return;
        }
        // This button belongs to the shared view alone, which has returned by now.
        layout.find("btn_forge").remove();
        const std::string sound = "sound23";
        setTaps(layout, {{"btn_wear", [this] { changeWorn(id, on(this, [this] { close(); })); }, sound},
                            {"btn_refine", [this] { refine(); }, sound},
                            {"btn_dismantle", [this] { leadTo(cls::Layer_Equipment_Analysis); }, sound},
                            {"btn_combine", [this] { combine(); }, sound}});
        keep(*this, [this] { refresh(); });
        // Asked for after refresh() was handed to keep(), so that the fresh data finds it in
        // place.
        EquipProxy::reload(id);
    }

private:
    void show(const Equip& piece) {
        layout.find("item").removeChildren();
        layout.find("item").add<ItemCell>(pieceItem(piece));
        setTexts(layout, {{"txt_name", nameOf(piece.row())}, {"txt_quality", qualityName(piece.quality)}});
        showPower(layout, piece);
        for (auto name : {"txt_name", "txt_quality"}) layout.find<Text>(name).setColor(qualityColor(piece.quality + 1));
        showAttributes(layout.find("attributes"), attributesOf(piece));
    }

    // Another player wrote it: only what the tables know of it is shown.
    void showShared(Equip piece) {
        // Names and colours are chosen by quality, so it is forced into the range from 0 to 5: a 9
        // is shown as 5.
        piece.quality = std::clamp(piece.quality, 0, 5);
        // The crystals are ids that would be looked up among this player's own.
        piece.crystals.clear();
        // Unknown buffs go before the cut to four, so that they don't take the place of known
        // ones: of six with two unknown, all four known ones stay.
        std::erase_if(piece.buffs, [](auto& buff) { return !config::tempBuffList.find(buff.first); });
        constexpr size_t MOST = 4;
        while (piece.buffs.size() > MOST) piece.buffs.erase(std::prev(piece.buffs.end()));
        show(piece);
        for (auto name : {"own", "sockets", "txt_change"}) layout.find(name).remove();
        // Copied now, because the piece is local and gone by the time of the tap.
        setTaps(layout, {{"btn_forge", [isOfSet = piece.row().setcode != 0] {
                              constexpr int CASTLE = 10;
                              if (proxy::userProxy.getLevel() < CASTLE) Toast::show(text(109268, CASTLE));
                              else if (isOfSet) cls::Layer_Equipment_Part.show(1);
                              else cls::Layer_Equipment_Select.show();
                          }}});
    }

    void refresh() {
        const Equip* piece = equipProxy.getEquipById(id);
        // The piece may have been used up meanwhile; then there is nothing left to show.
        if (!piece) return close();
        show(*piece);
        setTexts(layout, {{"btn_wear", piece->state == 1 ? 109164 : 109156}});
        // Pieces that belong to a set can't be refined.
        layout.find<Button>("btn_refine").setEnabled(!piece->row().setcode);
        layout.find<Button>("btn_refine").setBright(!piece->row().setcode);
        showSockets(*piece);
    }

    void showSockets(const Equip& piece) {
        Node& sockets = layout.find("sockets");
        sockets.removeChildren();
        const auto& kinds = piece.row().crystalType;
        // Three sockets at most are shown, even if the row lists more.
        for (int i = 0; i < std::min(int(kinds.size()), 3); ++i) {
            Node& socket = sockets.add(Layout::loadPart(LAYOUT, "socket"));
            socket.setName(fmt::format("socket_{}", i));
            // Each socket needs at least one kind, as the first decides the picture.
            socket.find<Image>("img_socket").setPicture(socketPicture(kinds[size_t(i)].front()));
            auto set = piece.crystals.find(i);
            // An empty socket and a crystal that isn't found both give null and are shown as
            // empty.
            const Crystal* crystal = set == piece.crystals.end() ? nullptr : equipProxy.getCrystalDataById(set->second);
            std::string words = crystal ? text(crystal->row().name) : text(109254);
            if (crystal) {
                socket.find<Image>("img_crystal").setPicture(goodsItem(crystal->code).picture);
                for (auto& effect : effectsOf(crystal->row())) words += "\n" + effect.name + " " + effect.value;
            }
            setTexts(socket, {{"txt_crystal", words}});
            // Passes the socket counted from 0, as the popup expects it.
            press(socket, [this, i] { cls::Layer_Crystal_Add.show(id, i); });
        }
    }

    void leadTo(const PopupDoor<int64_t>& door) {
        close();
        door.show(id);
    }

    void refine() {
        const Equip* piece = equipProxy.getEquipById(id);
        // refine holds one entry for each quality, and 0 means that there is no refining at that
        // quality.
        if (piece && piece->row().refine[size_t(piece->quality)]) leadTo(cls::Layer_Equipment_Wash);
        else Toast::show(text(109210));
    }

    void combine() {
        constexpr int BEST = 5;
        const Equip* piece = equipProxy.getEquipById(id);
        // Combining yields the next quality, so a piece of quality 4 may still go and one of
        // quality 5 is refused.
        if (piece && piece->quality < BEST) leadTo(cls::Layer_Equipment_Integrate);
        else Toast::show(text(-7523));
    }

    const int64_t id;
};
const bool opened = cls::Layer_Equipment_Detail.opens<Layer_Equipment_Detail>();
}  // namespace
