// Two popups of the alliance's treasury: how a chest was shared out, and the end of a dig for gold.
#include "engine/listview.h"
#include "engine/timer.h"
#include "model/gold.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/alert.h"
#include "ui/cls.h"
#include "ui/countdown.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "ui/toast.h"

using proxy::userProxy;

namespace {
// names, golds and uids run side by side, one index for each share. The first ones, as many as
// gotNum says, have been taken; the rest of golds is what is still in the chest.
class PopupUnionTreasury : public FormPopup {
public:
    explicit PopupUnionTreasury(const Value& chest) : FormPopup("layout/Layer_allichests.csb") {
        const Value names = chest["names"], golds = chest["golds"], uids = chest["uids"];
        if (names.size() == 0) {
            // With no names there is nothing to list. The popup is still being constructed here,
            // so it is hidden and its closing left to a timer.
            setVisible(false);
            Toast::show(text(4000100));
            after(this, 0, [this] { close(); });
            return;
        }
        // Clamped before the cast, since a negative number would turn into a huge size_t.
        const size_t taken = size_t(std::clamp<int64_t>(chest["gotNum"].num(), 0, SHARES));
        int64_t own = 0, left = 0;
        // With golds of 5, 8 and 3 and two taken, 3 is left, and own becomes 5 or 8 if the user's
        // uid stands beside it. Without a match own stays 0.
        for (size_t i = 0; i < golds.size(); ++i)
            if (i >= taken) left += golds[i].num();
            else if (uids[i].text() == UserProxy::uid) own = golds[i].num();
        setTexts(layout, {{"txt_owner", text(122182, userProxy.name)},
                          {"txt_own", number_format(own)},
                          {"txt_taken", fmt::format("{}/{}", taken, SHARES)},
                          {"txt_left", number_format(left)}});
        updateHead(layout.find<Image>("img_head"), userProxy.image, userProxy.head);
        auto& list = layout.find<ListView>("list");
        for (size_t i = 0; i < taken; ++i)
            setTexts(list.addRow<FormNode>("layout/Layer_allichests.csb", "row"),
                     {{"txt_name", names[i].text("unknown")}, {"txt_gold", number_format(golds[i].num())}});
    }

private:
    static constexpr int64_t SHARES = 20;
};
const bool showsChest = cls::PopupUnionTreasury.opens<PopupUnionTreasury>();

class LayerTreasureSpeedup : public FormPopup {
public:
    LayerTreasureSpeedup(int64_t seconds, std::function<void()> speedUp)
        : FormPopup("layout/Layer_SpeedUp.csb"), speedUp(std::move(speedUp)) {
        setTaps(layout, {{"btn_speedUp", [this] { confirm(); }}});
        // seconds is a length of time, so the server's present time is added to get the end. The
        // countdown calls write for its text, and that also sets the price.
        countdown(layout.find<Text>("text_timer"), {.end = proxy::systemProxy.getServerTime() + seconds,
                                                    .write = [this](int64_t left) { return write(left); },
                                                    .ended = [this] { close(); }});
    }

private:
    // Does more than build the text: the price is worked out anew from the time left, so that the
    // figure shown and the one checked in confirm are the same.
    std::string write(int64_t left) {
        price = GoldProxy::calculateGold(left);
        setTexts(layout, {{"text_gold", number_format(price)}});
        return text(108659) + SystemProxy::format(left);
    }

    // The server takes the gold when the opener asks it to.
    void confirm() {
        // With too little gold the popup stays open and speedUp is not called.
        if (userProxy.getGold() < price) return Alert::showNoGold();
        close();
        // The opener may pass an empty function; calling that would throw.
        if (speedUp) speedUp();
    }

    const std::function<void()> speedUp;
    // The price as of the last call of write, 0 until then.
    int64_t price = 0;
};
const bool speedsUp = cls::LayerTreasureSpeedup.opens<LayerTreasureSpeedup>();
}  // namespace
