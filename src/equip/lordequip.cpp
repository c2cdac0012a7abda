// What a lord wears, slot by slot. The player's own slots open the pieces that he could wear there.
#include "engine/layout.h"
#include "engine/place.h"
#include "equip/show.h"
#include "model/user.h"
#include "ui/cells/tabs.h"
#include "ui/doors/equip.h"
#include "ui/doors/lord.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"

using proxy::equipProxy, proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/LordEquip.csb";

// Draws the worn pieces of one lord. An empty value stands for the player himself, whose pieces
// come from equipProxy; for another lord they are read from the given records. Both end as a list
// of Equip pointers from worn, so refresh and fill need no second path.
class NodeLordEquip : public FormNode {
public:
    explicit NodeLordEquip(const Value& of) : FormNode(LAYOUT), isOwn(!of), records(of) {
        // Runs before any pointer into others is handed out; growing the vector later would make
        // such pointers invalid.
        for (Value record : of)
            if (isWorn(record)) others.push_back(read<Equip>(record));
        setTaps(*this,
            {{"btn_effects", [this] { cls::Layer_EquipmentSetEffect.show(EquipProxy::getSetEffects(worn())); }}});
        if (isOwn) equipProxy.load();
        keep(*this, [this] { refresh(); });
    }

private:
    // Eight slots are drawn but just six parts exist, so slots 7 and 8 appear locked.
    static constexpr int PARTS = 6, SLOTS = 8, ACROSS = 4;

    // State 1 means worn. A code that the table does not know is refused too, because the later
    // steps look up its row.
    static bool isWorn(const Value& record) {
        return record["state"].num() == 1 && config::DB_tempEquips.find(int(record["code"].num()));
    }

    // For the player others is empty, and for another lord equipProxy is not asked, so the two
    // sources never mix.
    std::vector<const Equip*> worn() const {
        std::vector<const Equip*> pieces;
        for (auto& piece : others) pieces.push_back(&piece);
        if (isOwn)
            for (auto* piece : equipProxy.getEquips())
                if (piece->state == 1) pieces.push_back(piece);
        return pieces;
    }

    void refresh() {
        Node& slots = find("slots");
        slots.removeChildren();
        const auto pieces = worn();
        // Worked out once from all the worn pieces, since a set effect depends on several slots
        // together.
        const auto sets = EquipProxy::getSetEffects(pieces);
        for (int part = 1; part <= SLOTS; ++part) {
            Node& slot = slots.add(Layout::loadPart(LAYOUT, "slot"));
            slot.setName(fmt::format("part_{}", part));
            // Four slots to a row, with whole-number division for the row: part 6 has index 5,
            // which gives x = 106 and y = 110.
            const float x = float((part - 1) % ACROSS) * 106, y = float((part - 1) / ACROSS) * 110;
            slot.setPlacement({{.fromStart = Length{x}}, {.fromEnd = Length{y}}});
            auto piece = std::ranges::find(pieces, part, [](auto* piece) { return piece->row().equiptype; });
            fill(slot, part, piece == pieces.end() ? nullptr : *piece, sets);
        }
    }

    // Dresses one slot. The plus sign and the badge concern only an empty, open slot of the
    // player; a slot of another lord gets neither.
    void fill(Node& slot, int part, const Equip* piece, const std::vector<EquipSetEffect>& sets) {
        constexpr const char* PICTURES[] = {"weapon", "helmet", "armor", "Shield", "Boots", "pants"};
        const bool isOpen = part <= PARTS;
        slot.find("img_lock").setVisible(!isOpen);
        slot.find("img_part").setVisible(isOpen);
        // PICTURES has six entries, so the index is valid for open slots alone.
        if (isOpen) slot.find<Image>("img_part").setPicture(fmt::format("ui/{}.png", PICTURES[part - 1]));
        // A piece glows when an active effect has both its set and its quality. The same set at
        // another quality does not light it.
        slot.find("glow").setVisible(piece && std::ranges::any_of(sets, [&](auto& set) {
            return set.setcode == piece->row().setcode && set.quality == piece->quality;
        }));
        if (piece) slot.find("item").add<ItemCell>(pieceItem(*piece));
        // ownsAny is asked only when nothing worn was found for this part, so a piece it finds is
        // one that lies unused.
        slot.find("img_add").setVisible(isOwn && !piece && isOpen && ownsAny(part));
        if (isOwn && !piece && isOpen) setBadge(slot, canForge(part));
        // Locked slots can be pressed as well, because open answers them with a message.
        press(slot, [this, part] { open(part); });
    }

    static bool ownsAny(int part) {
        return std::ranges::any_of(equipProxy.getEquips(), [&](auto* piece) { return piece->row().equiptype == part; });
    }
    // Looks at the plain pieces first and then at those of sets, both for the player's present
    // level; one that can be forged is enough.
    static bool canForge(int part) {
        auto can = [](auto* piece) { return equipProxy.canForge(*piece); };
        return std::ranges::any_of(EquipProxy::getPieces(part, userProxy.getUserLevel()), can) ||
               std::ranges::any_of(EquipProxy::getPiecesOfSets(part, userProxy.getUserLevel()), can);
    }

    // The order of the tests counts: a locked slot gives its message for any lord, and another
    // lord's piece is shown before the player's own level is looked at.
    void open(int part) {
        constexpr int CASTLE = 10;
        if (part > PARTS) return Toast::show(text(4300034));
        if (!isOwn) return showOther(part);
        if (userProxy.getLevel() < CASTLE) return Toast::show(text(109214));
        cls::Layer_Head_Equip_Add.show(part);
    }

    // Goes through the raw records, not others, because the detail popup is given the record
    // itself. An empty slot finds nothing, and the tap has no effect.
    void showOther(int part) {
        for (Value record : records)
            if (isWorn(record) && config::DB_tempEquips[int(record["code"].num())].equiptype == part) {
                cls::Layer_Equipment_Detail.show(record, true);
                return;
            }
    }

    const bool isOwn;
    const Value records;  // of another lord
    std::vector<Equip> others;
};
const bool opened = cls::NodeLordEquip.opens<NodeLordEquip>();
}  // namespace
