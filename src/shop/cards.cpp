// Cards that bring something each day: the monthly ones, and the subscription.
#include "engine/listview.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/shop.h"
#include "ui/cells/items.h"
#include "ui/cells/monthlycards.h"
#include "ui/doors/shop.h"
#include "ui/dye.h"
#include "ui/effects/winnings.h"
#include "ui/keep.h"
#include "ui/popups/purchase.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::shopProxy;

namespace {
// Gives just the frame; showMonthlyCards fills the list.
struct SceneMonthlyPackage : Screen {
    SceneMonthlyPackage() : Screen("layout/Scene_MonthlyPackage.csb", 101283) {
        showMonthlyCards(layout.find<ListView>("list"));
    }
};

// The subscription and its reward. The server's answer sets state, from which showState draws the
// button and act picks what a tap does: pay, claim, or say that it is claimed already.
class LayerPackageDetail : public FormPopup {
public:
    LayerPackageDetail() : FormPopup("layout/Layer_Package_detail.csb") {
        setTaps(layout, {{"btn_help", [] { Toast::showModal(text(105128)); }},
                            {"btn_packages",
                                [this] {
                                    remove();
                                    cls::LayerPackageNew.show();
                                }},
                            {"btn_action", [this] { act(); }}});
        layout.find("buffs").removeChildren();  // until the server has told them
        // Blank until the first answer. A tap before that does nothing, as act has no branch for
        // Unknown.
        setTexts(layout, {{"btn_action", ""}});
        ask();
        listen(this, notice::PELMORA_PAY, [this](const Value& pay) {
            // A payment doesn't change state by itself; the server is asked again, and its reply
            // does.
            if (pay["success"].flag()) ask();
        });
        keep(*this, [this] {
            // With Unknown, showState would fall through to the price caption before anyone knows
            // whether the card is already bought.
            if (state != Unknown) showState(state);
        });
    }

private:
    enum State { Unknown = -1, None = 0, Ready = 1, Claimed = 2 };
    static constexpr int CARD = 30004;
    // Keeps the server's number within 0 to 2, so 5 counts as Claimed and -1 as None; Unknown
    // can't come out of a reply. unless is what counts where no number is given.
    static State stateOf(const Value& told, State unless = None) {
        return State(std::clamp<int64_t>(told.num(unless), None, Claimed));
    }

    void ask() {
        submit({.message = "CS_GET_SUB_REWARD", .screen = on(this, [this](const Value& reply) { show(reply); })});
    }

    void show(const Value& reply) {
        Node& buffs = layout.find("buffs");
        // show runs again after a payment, so the rows of the earlier reply go first.
        buffs.removeChildren();
        for (Value buff : reply["buffInfo"]) {
            auto& row = buffs.add<FormNode>("layout/Layer_Package_detail.csb", "buff");
            const int name = int(buff["buffName"].num());
            row.find<Image>("img_buff").setPicture("icon/" + buff["icon"].text());
            setTexts(row, {{"txt_buff", (hasText(name) ? text(name) : "") + " " + buff["buffValue"].text()}});
        }
        showItems(layout.find("list_rewards"), itemsOf(reply["subReward"]), true);
        showState(stateOf(reply["subCard"][CARD]["state"]));
    }

    void showState(State now) {
        state = now;
        const CardRow card = shopProxy.getSubscription(CARD);
        // While an order for the card is on its way, the button is closed, so that a second one
        // isn't placed from here.
        const bool isClosed = state == None && isOrdered(card.pelmora_product_id);
        setTexts(layout, {{"btn_action", state == Ready     ? text(107516)
                                         : state == Claimed ? text(101226)
                                         : isClosed         ? text(ON_ITS_WAY)
                                                            : text(101289, priceOf(card))}});
        auto& button = layout.find<Button>("btn_action");
        dye(button, state == None ? "gold" : "green");
        button.setEnabled(!isClosed);
        // Claimed leaves the button dim but enabled, so that a tap still reaches act and brings
        // the toast.
        button.setBright(!isClosed && state != Claimed);
    }

    void act() {
        if (state == Claimed) return Toast::show(text(101226));
        if (state == Ready) return claim();
        if (state == None) payMoney(productOf(shopProxy.getSubscription(CARD)));
    }

    // If the reply gives no state, Claimed is assumed, since the reward has just been collected.
    void claim() {
        submitFor("reward",
            {.message = "CS_GET_SUB_REWARD_DATA",
                .content = {{"code", CARD}},
                .screen = on(this, [this](const Value& reply) { showState(stateOf(reply["state"], Claimed)); })});
    }

    State state = Unknown;
};

// The second opens runs if the first returned true, as && stops at a false.
const bool opened =
    cls::SceneMonthlyPackage.opens<SceneMonthlyPackage>() && cls::LayerPackageDetail.opens<LayerPackageDetail>();
}  // namespace
