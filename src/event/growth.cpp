// A castle that grows wins chests; each stands by the part of it that was built last.
#include "ui/cells/prizes.h"
#include "ui/doors/events.h"
#include "ui/popups/listpopup.h"
#include "ui/recall.h"

namespace {
class LayerNewCastleDialog : public ListPopup {
public:
    explicit LayerNewCastleDialog(const Value& goods) : ListPopup(102139) {
        addGoods(list, itemsOf(goods));
        tellNone();
        fit();
    }
};

class LayerNewCastle : public FormPopup {
public:
    LayerNewCastle() : FormPopup("layout/Layer_New_castle.csb") {
        // Buttons count from 1 and tiers from 0: chest_3 opens tiers[2]. Each handler copies its
        // own i.
        for (int i = 1; i <= 6; ++i)
            layout.find<Button>(fmt::format("chest_{}", i)).onTap([this, i] {
                // Before the reply, or where the list has no such tier, the value is empty and the
                // tap does nothing.
                if (const Value tier = tiers[i - 1]) showPopup<LayerNewCastleDialog>(tier["reward"]);
            });
        recall(this, "CS_CASTLE_UP_INFO", [this](const Value& reply) {
            // The tiers are kept because the taps come later; a chest then opens from them without
            // another request.
            tiers = reply["rewardList"];
            setTexts(layout, {{"txt_level", text(105761) + reply["myCastleLevel"].text()}});
        });
    }

private:
    Value tiers;
};
const bool opened = cls::LayerNewCastle.opens<LayerNewCastle>();
}  // namespace
