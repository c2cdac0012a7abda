// What the smithy can make: the sets, with a gift each day, or the plain pieces of one part.
#include "equip/list.h"

#include "engine/layout.h"
#include "engine/listview.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/doors/equip.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::equipProxy, proxy::userProxy;

static constexpr const char* LAYOUT = "layout/ForgeList.csb";
// Qualities count from 0, so this is the sixth; colours and the frame of a set want it plus one.
static constexpr int BEST = 5;  // quality

// Stands outside the unnamed namespace because list.h offers it to other files.
void addPieceRow(ListView& list, const EquipRow& piece, int quality) {
    Node& row = list.addRow(Layout::loadPart(LAYOUT, "piece"));
    row.setName(fmt::format("piece_{}", piece.code));
    row.find("item").add<ItemCell>(pieceItem(piece, quality));
    setTexts(row, {{"txt_name", nameOf(piece)}});
    row.find<Text>("txt_name").setColor(qualityColor(quality + 1));
    row.find("img_ready").setVisible(equipProxy.canForge(piece));
    showAttributes(row.find("attributes"), attributesOf(piece, quality));
    // The forge opens from the callback of load, because it looks up the player's pieces as it
    // fills its slots. The code is copied, so the handler does not depend on the row of the table.
    press(row, {.slack = 20},
        [code = piece.code] { equipProxy.load([code] { cls::Layer_Equipment_Forge.show(code); }); });
}

namespace {
// Page 1 lists the sets and the daily gift; a higher page lists the plain pieces of part page - 1.
// Page 3, for instance, has title 109132 and shows part 2.
class Layer_Equipment_Part : public ScreenLayer {
public:
    Layer_Equipment_Part(int page, int level)
        : ScreenLayer(LAYOUT, page > 1 ? 109129 + page : 109158, {.closesAll = true}),
          list(layout.find<ListView>("list")) {
        constexpr int SETS = 1;
        equipProxy.load();
        if (page > SETS) {
            // These pages have no gift. The return below matters too: showGift would look for
            // nodes that are removed here.
            layout.find("gift").remove();
            // The whole list is refilled each time, so that the mark for pieces ready to forge
            // follows the stock.
            keep(*this, [this, page] {
                list.refill([this, page] {
                    for (auto* piece : EquipProxy::getPieces(page - 1)) addPieceRow(list, *piece, BEST);
                });
            });
            return;
        }
        // The set rows are built once, as nothing in them depends on what the player holds. Only
        // the gift is drawn again.
        for (auto& set : config::DB_tempEquipSets) addSet(set, level);
        setTaps(layout, {{"btn_gift", [this] { takeGift(); }}});
        keep(*this, {notice::LOGGED_IN_AGAIN}, [this] { showGift(); });
    }

private:
    // Adds one set with its bonuses at the best quality. Every set whose level equals marked gets
    // the mark, so there may be several.
    void addSet(const EquipSetRow& set, int marked) {
        constexpr int TWO_PIECES = 122681;
        Node& row = list.addRow(Layout::loadPart(LAYOUT, "set"));
        row.setName(fmt::format("set_{}", int(set.setcode)));
        row.find("item").add<ItemCell>(Item{.picture = "equipcombin/" + set.pic + ".png", .color = BEST + 1});
        row.find("img_marked").setVisible(set.level == marked);
        setTexts(row, {{"txt_name", levelText(text(set.setcode), set.level)}, {"txt_effect", set.effectsdes.id}});
        auto bonuses = bonusesOf(set, BEST);
        // The words before a bonus follow its position: the first takes text 122681, the second
        // 122682. The order of bonusesOf therefore has to match the order of these texts.
        for (size_t i = 0; i < bonuses.size(); ++i) bonuses[i].name = text(TWO_PIECES + int(i)) + bonuses[i].name;
        showAttributes(row.find("bonuses"), bonuses);
        press(row, {.slack = 20}, [code = int(set.setcode)] { cls::LayerEquipmentSet.show(code); });
    }

    void showGift() {
        // The value 1 means that the gift can be taken; any other value shows the chest as already
        // emptied.
        const bool waits = userProxy.equipSetEveryDayGift == 1;
        Node& chest = layout.find("btn_gift");
        static_cast<Image&>(chest).setPicture(fmt::format("EquipmentPackage/baoxiang{}.png", waits ? 6 : 7));
        setTexts(layout, {{"txt_gift", waits ? 109504 : 109505}});
        // showGift runs repeatedly on the same chest. Without this, an older pulse would go on
        // beside the new one, or after the gift is taken.
        chest.stopActions();
        // One pulse lasts 0.4 seconds and ends at scale 1, so ten of them make 4 seconds and leave
        // the chest at its normal size.
        if (waits) chest.run(repeat(10, sequence(scaleTo(0.1, 1.1f), scaleTo(0.2, 0.9f), scaleTo(0.1, 1))));
    }

    void takeGift() {
        // The button keeps its tap after the gift is taken, so a further tap has to end here
        // without a request.
        if (userProxy.equipSetEveryDayGift != 1) return;
        // The success part clears the flag that showGift then reads, which is why the drawing
        // belongs in the screen part.
        submitFor("reward", {.message = "CS_GET_EQUIPSET_DAY_REWARD",
                                .success = [](const Value&) { userProxy.equipSetEveryDayGift = 0; },
                                .screen = on(this, [this](const Value&) { showGift(); })});
    }

    ListView& list;
};
const bool opened = cls::Layer_Equipment_Part.opens<Layer_Equipment_Part>();
}  // namespace
