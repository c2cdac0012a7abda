// The ages of the kingdom: each lets castles and lords grow further, and begins with a reward for all.
#include "engine/listview.h"
#include "model/goods.h"
#include "model/user.h"
#include "ui/cells/countdown.h"
#include "ui/cells/items.h"
#include "ui/colors.h"
#include "ui/doors/events.h"
#include "ui/effects/effects.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/popups/alert.h"

using proxy::userProxy;

// The code of an age is itself the text id of its name; a missing code falls back to 137027.
static int nameOf(const Value& code) { return int(code.num(137027)); }

static void showCount(Text& label, int64_t have, int64_t need) {
    label.setText(UserProxy::formatResource(have) + "/" + UserProxy::formatResource(need));
    label.setColor(have > need ? COLOR_GREEN : COLOR_INK);
}

namespace {
// Shows one age from the two values it is opened with: what it allows, what the next one requires,
// and the reward. Nothing is asked of the server until the player claims.
class SceneOpenCastleLevel : public FormPopup {
public:
    SceneOpenCastleLevel(const Value& age, const Value& receiveFlag) : FormPopup("layout/CastleAges.csb") {
        // Stands in for a level that the age doesn't give, so the text then reads 99.
        constexpr int UNKNOWN = 99;
        setTexts(
            layout, {{"txt_title", nameOf(age["code"])}, {"txt_castle", text(109401, age["kingLevel"].num(UNKNOWN))},
                        {"txt_lord", text(109402, age["LvLimit"].num(UNKNOWN))}});
        setTaps(layout,
            {{"btn_help", [] { Alert::showAddHelp(text(109406)); }},
                {"btn_next", [] { Alert::showAddHelp(text(109407)); }}, {"btn_claim", [this] { claim(); }, "sound52"}});
        showNext(age);
        showItems(layout.find("list_rewards"), itemsOf(age["reward"]));
        // Only a flag of exactly 1 lets him claim; any other value shows the button dimmed.
        showClaim(receiveFlag.num() == 1);
    }

private:
    void showNext(const Value& age) {
        auto& status = layout.find<Text>("txt_status");
        const Value next = age["nextCode"];
        // Hidden before the early return: the last age has no nextCode, so the level and counts
        // below are never filled in.
        layout.find("next").setVisible(bool(next));
        if (!next) return status.setText(text(109405, text(nameOf(age["code"]))));
        // The name is captured by value, as the countdown goes on writing after this method has
        // returned and next is gone.
        countdown(status,
            {.end = secondsDown(age["openNextRefreshTime"].num()),
                .write = [name = text(nameOf(next))](int64_t left) { return text(109400, clockText(left), name); }});
        setTexts(layout, {{"txt_level", text(109403, age["requireLevel"].num())}});
        showCount(layout.find<Text>("txt_castles"), age["curentLevelNumber"].num(), age["requireNumber"].num());
        showCount(layout.find<Text>("txt_given"), age["curentContribution"].num(), age["contribution"].num());
    }

    void showClaim(bool isReady) {
        auto& button = layout.find<Button>("btn_claim");
        button.setTitle(text(isReady ? 133005 : 101226));
        button.setEnabled(isReady);
        button.setBright(isReady);
    }

    // The work is split in two: success touches only userProxy and captures nothing of the popup,
    // while the screen callback, bound to the popup, dims the button against a second claim.
    void claim() {
        submitFor("addGoodsMap", {.message = "GET_OPENLEVEL_REWARD",
                                     .success =
                                         [](const Value& reply) {
                                             userProxy.kingLevelState = 0;
                                             // A reply without the code leaves the present one
                                             // unchanged.
                                             userProxy.kingLevelCode =
                                                 int(reply["kingLevelCode"].num(userProxy.kingLevelCode));
                                         },
                                     .screen = on(this, [this](const Value&) { showClaim(false); })});
    }
};
const bool opened = cls::SceneOpenCastleLevel.opens<SceneOpenCastleLevel>();
}  // namespace
