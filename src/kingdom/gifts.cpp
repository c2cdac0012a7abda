// The gifts of a reign: how many are left, who got them, and the choice of one for a lord.
#include "engine/layout.h"
#include "engine/listview.h"
#include "kingdom/court.h"
#include "link/request.h"
#include "model/user.h"
#include "tables/goods.h"
#include "ui/cells/items.h"
#include "ui/colors.h"
#include "ui/doors/kingdom.h"
#include "ui/keep.h"
#include "ui/popups/listpopup.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

namespace {
// Shows a king's gifts with what is left of each, the record of who got them, and the choice of
// one for a lord. Both the list and the record read the same map from gift code to a pair: the
// names of those who received it, then the total. The king reaches the choice by searching for a
// lord, whose uid is passed to openGiftChoice(). On returning, the gift layer loads again, so its
// figures take in what he has given.
class LayerAwardRecord : public ListPopup {
public:
    LayerAwardRecord(const Value& gifts, const std::string& king) : ListPopup(110110) {
        for (auto [code, state] : gifts.members()) {
            const auto* gift = config::tempGoods.find(int(toNumber(code)));
            for (Value name : state[0])
                list.addRow<Text>(text(110126, king, name.text(), gift ? text(gift->name) : ""), 22.f, COLOR_INK)
                    .setSize({WIDTH, 0});
        }
        if (!list.rowCount()) addHeading(109241);
        fit();
    }
};

class LayerPalaceGift : public ScreenLayer {
public:
    explicit LayerPalaceGift(const Seat& king) : ScreenLayer(LAYOUT, 110122) {
        // The king's name is copied into the tap because the seat is only lent to the constructor.
        // Until the first reply gifts is empty, and the tap shows a message in place of the
        // records.
        setTaps(layout, {
                            {"btn_award", [] { cls::SceneSearchAward.push(); }},
                            {"btn_records",
                                [this, name = king.name] {
                                    if (!gifts) Toast::show(text(101225));
                                    else showPopup<LayerAwardRecord>(gifts, name);
                                }},
                        });
        // Only the king himself may give. The empty Seat used before he is known has no uid to
        // match the player's.
        if (king.uid != UserProxy::uid) layout.find("btn_award").remove();
        keep(*this, {}, [this] { load(); });  // also when the king comes back from giving
    }

private:
    static constexpr const char* LAYOUT = "layout/Layer_palace_gift.csb";

    void load() {
        Request::send("CS_OFFICIAL_GIFT", {}, {.screen = on(this, [this](const Value& reply) {
            // A reply without a map of gifts leaves the list and the last known state as they
            // were.
            if (!reply["gifts"].isMap()) return;
            gifts = reply["gifts"];
            refresh();
        })});
    }

    void refresh() {
        auto& list = layout.find<ListView>("list");
        list.clear();
        // The codes come as text; as whole numbers in a std::map they are ordered by value, so 9
        // stands before 10.
        std::map<int, Value> inOrder;
        for (auto [code, state] : gifts.members()) inOrder[int(toNumber(code))] = state;
        for (auto& [code, state] : inOrder) {
            const auto* gift = config::tempGoods.find(code);
            if (!gift) continue;
            // One name is one gift given: 10 in all with 3 names leaves 7. The cast keeps the
            // subtraction signed, since size() is unsigned.
            const int64_t most = state[1].num(), left = most - int64_t(state[0].size());
            Node& row = list.addRow<FormNode>(LAYOUT, "gift");
            setTexts(
                row, {{"txt_gift", gift->name.id}, {"txt_left", fmt::format("{}{}/{}", text(110127), left, most)}});
            showItems(row.find("items"), itemsIn(code));
        }
    }

    Value gifts;
};

class LayerAwardSelection : public FormPopup {
public:
    explicit LayerAwardSelection(const std::string& uid) : FormPopup("layout/Layer_award_selection.csb"), uid(uid) {
        // The layout must have a button for each of these codes, named like gift_200821.
        for (int code : {200821, 200822, 200823})
            setTaps(layout, {{fmt::format("gift_{}", code), [this, code] { give(code); }}});
    }

private:
    void give(int code) {
        // The message and the closing wait for the reply, so the popup stays open until then.
        submit({.message = "CS_OFFICIAL_AWARD",
            .content = {{"toUid", uid}, {"code", code}},
            .screen = on(this, [this](const Value&) {
                Toast::show(text(110131));
                close();
            })});
    }

    const std::string uid;
};
}  // namespace

void openGifts(const Seat& king) { showPopup<LayerPalaceGift>(king); }
void openGiftChoice(const std::string& uid) { showPopup<LayerAwardSelection>(uid); }
