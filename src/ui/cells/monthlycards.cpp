/*
 * Builds a list row for each monthly card in the table, with its rewards, price and claim button.
 * What a row shows depends on the card's state in shopProxy and on whether its product is on
 * order; refresh() reads both anew through the keep() hook and after a claim. A claim first marks
 * the card as collected in the proxy and then redraws the row and shows the winnings.
 */
#include "ui/cells/monthlycards.h"

#include "model/shop.h"
#include "ui/cells/items.h"
#include "ui/effects/winnings.h"
#include "ui/keep.h"
#include "ui/popups/purchase.h"
#include "ui/popups/toast.h"

using proxy::shopProxy;

namespace {
class MonthlyCardRow : public FormNode {
public:
    MonthlyCardRow(const CardRow& card, int help) : FormNode("layout/Node_MonthlyPackageItem.csb"), card(card) {
        setName(fmt::format("card_{}", card.code));
        showItems(find("rewards"), rewards(), true);
        setTexts(*this, {{"txt_name", card.name.id}, {"txt_value", worth()}});
        setTaps(*this, {{"btn_help", [help] { Toast::showModal(text(help)); }},
                           {"btn_buy", [&card] { payMoney(productOf(card)); }}, {"btn_claim", [this] { claim(); }}});
        keep(*this, [this] { refresh(); });
    }

private:
    // The gold stands apart from the reward in the table, and is put in front of it here. The
    // row's pictures and the winnings after a claim both come from this list.
    Items rewards() const {
        Items all = itemsOf(card.reward);
        all.insert(all.begin(), itemOf("gold", card.gold));
        return all;
    }

    // The price is compared as text, so it has to match to the letter: "9.99" gives 990, while
    // "9.990" would give an empty text like any price not listed.
    std::string worth() const {
        const int yuan = card.price == "9.99" ? 990 : card.price == "19.99" ? 1530 : card.price == "39.99" ? 2310 : 0;
        return yuan ? priceText(yuan, "") : "";
    }

    void refresh() {
        const int state = shopProxy.getMonthlyPackage(card.code).state;
        // A collected card still counts as held: the offer stays hidden, and only the claim button
        // is disabled.
        const bool isHeld = state == MonthlyCard::open || state == MonthlyCard::collected;
        find("offer").setVisible(!isHeld);
        find("held").setVisible(isHeld);
        const bool isClosed = isOrdered(card.pelmora_product_id);
        find<Button>("btn_buy").setEnabled(!isClosed);
        setTexts(*this,
            {{"txt_buy", isClosed ? "" : text(108591)}, {"txt_price", isClosed ? text(ON_ITS_WAY) : priceOf(card)}});
        auto& button = find<Button>("btn_claim");
        button.setEnabled(state == MonthlyCard::open);
        button.setBright(button.enabled());
        setTexts(*this, {{"btn_claim", button.enabled() ? 133005 : 101226},
                            {"txt_days", text(6515006, shopProxy.getMonthlyPackageRestDay(card.code))}});
    }

    void claim() {
        // The proxy is updated in `success`, so that refresh() in `screen` already finds the new
        // state and disables the button.
        submit({.message = "Collect_Monthly_Reward",
            .content = {{"code", card.code}},
            .success = [code = card.code](const Value&) { shopProxy.collectMonthlyPackage(code); },
            .screen = on(this, [this](const Value&) {
                refresh();
                showWinnings(rewards());
            })});
    }

    const CardRow& card;
};
}  // namespace

void showMonthlyCards(ListView& in) {
    int help = 101284;
    // The number is raised before it is passed on, so the first card gets help text 101286, the
    // second 101288.
    for (auto& card : config::tempMonthlyCard) in.addRow<MonthlyCardRow>(card, help += 2);
}
