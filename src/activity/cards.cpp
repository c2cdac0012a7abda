// The monthly cards: each is bought once and brings a reward every day. Both centres show them.
#include "activity/panel.h"
#include "engine/listview.h"
#include "model/notices.h"
#include "model/shop.h"
#include "ui/flyin.h"
#include "ui/keep.h"
#include "ui/purchase.h"
#include "ui/toast.h"

using proxy::shopProxy;

constexpr int BENEFITS = 1, EVENTS = 30000;  // the entries

static std::string worthOf(const CardRow& card) {
    static const std::map<std::string_view, const char*> WORTH{
        {"9.99", "￥990"}, {"19.99", "￥1530"}, {"39.99", "￥2310"}};
    auto found = WORTH.find(card.price);
    return found == WORTH.end() ? "" : found->second;
}

namespace {
class Card : public FormNode {
public:
    Card(const CardRow& card, const std::string& price, int tip) : FormNode("layout/MonthlyCard.csb"), card(card) {
        Items items = itemsOf(card.reward);
        items.insert(items.begin(), itemOf("gold", card.gold));
        showItems(find("list_rewards"), items);
        setTexts(*this, {{"txt_title", card.name.id}, {"txt_worth", worthOf(card)}, {"btn_buy", text(101289, price)}});
        setTaps(*this, {{"btn_help", [tip] { Toast::showModal(text(tip)); }},
                        {"btn_buy", [&card] { payMoney(productOf(card)); }},
                        {"btn_claim", [this] { claim(); }, "sound52"}});
        keep(*this, {notice::USER_BUY_MONTHLY_PACKAGE}, [this] { refresh(); });
    }

private:
    void refresh() {
        const int state = shopProxy.getMonthlyPackage(card.code).state;
        const bool isReady = state == MonthlyCard::open, isHeld = isReady || state == MonthlyCard::collected;
        find("offer").setVisible(!isHeld);
        auto& button = find<Button>("btn_claim");
        button.setVisible(isHeld);
        button.setEnabled(isReady);
        button.setBright(isReady);
        button.setTitle(text(isReady ? 133005 : 101226));
    }

    void claim() {
        submit({.message = "Collect_Monthly_Reward",
                .content = {{"code", card.code}},
                .keys = {"gold", "tools"},
                .success = [code = card.code](const Value&) { shopProxy.collectMonthlyPackage(code); },
                .screen = on(this, [this](const Value&) {
                    constexpr int PURSE = 200360;
                    refresh();
                    collectGoods({PURSE, card.reward.front().code});
                })});
    }

    const CardRow& card;
};

class MonthlyCards : public ActivityPanel {
public:
    explicit MonthlyCards(Activity& activity) : ActivityPanel(activity) {
        const bool isBenefit = activity.code == BENEFITS;
        const int count = int(config::tempMonthlyCard.size());
        int place = 0;
        for (auto& card : config::tempMonthlyCard) {
            const std::string price = isBenefit ? fmt::format("￥{}", card.cny) : "$" + card.price;
            ++place;
            layout.find<ListView>("list").addRow<Card>(card, price,
                                                       101284 + 2 * (isBenefit ? count + 1 - place : place));
        }
    }
};
const PanelFor<MonthlyCards> benefits(BENEFITS), events(EVENTS);
}  // namespace
