// Where real money buys gold and packages, and a gift waits each day.
#include "model/shop.h"

#include "engine/listview.h"
#include "engine/timer.h"
#include "model/user.h"
#include "ui/cells/packages.h"
#include "ui/cells/tabs.h"
#include "ui/doors/shop.h"
#include "ui/effects/winnings.h"
#include "ui/keep.h"
#include "ui/popups/purchase.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::shopProxy, proxy::userProxy;

static constexpr auto FILE_NAME = "layout/Scene_Shop.csb";
static constexpr int ONE_DOLLAR = 9;  // type of packages

// One group of packages for each entry of PACKAGE_KINDS, in that order, which is also the order
// the shelf gets them in.
static std::vector<Packages> kindsOnSale() {
    std::vector<Packages> kinds;
    for (int first : PACKAGE_KINDS) kinds.push_back(packagesFrom(first));
    return kinds;
}

namespace {
class SceneShop : public Screen {
public:
    // tab and kind both count from 1. The gold rows, the marks on the dollar packages and the gift
    // are brought up to date together, while the dollar rows are built just once.
    SceneShop(int tab, int kind, std::function<void()> closed)
        : Screen(FILE_NAME, 104900, {.links = {.gold = false}, .help = 109303}), closed(std::move(closed)) {
        tabs.add(layout.find<Button>("tab_gold"), [this]() -> Node& { return page("page_gold"); });
        tabs.add(layout.find<Button>("tab_dollar"), [this]() -> Node& { return page("page_dollar"); });
        tabs.add(layout.find<Button>("tab_packs"), [this]() -> Node& { return showPacks(); });
        setTaps(layout, {{"tab_cards", [] { Toast::show(text(101213)); }}, {"btn_gift", [this] { takeGift(); }}});
        // Tabs 1 and 2 both open the gold page, 3 the dollar packages and 4 the shelf of packages.
        tabs.choose(std::max(0, tab - 2));  // the cards have no page
        // packs stays null until showPacks() has run, so kind has an effect only if the packages
        // tab was opened. Kinds 0 and 1 both mean the first.
        if (packs) packs->choose(std::max(1, kind) - 1);
        // Has to come before markBought(), which finds the rows by the names given to them here.
        showDollarPacks();
        keep(*this, [this] {
            showGold();
            markBought();
            showGift();
        });
    }

    void onKeyBack() override {
        Screen::onKeyBack();
        if (closed) closed();
    }

private:
    Node& page(std::string_view name) {
        Node& page = layout.find(name);
        page.setVisible(true);
        return page;
    }

    void showGold() {
        auto& list = layout.find<ListView>("list_gold");
        list.refill([&list] { fillGold(list); });
    }

    static void fillGold(ListView& list) {
        int place = 0;
        for (auto& pack : config::tempGoldPrice) {
            // The bonus for a first purchase is no longer offered once that product is ordered,
            // even if the proxy still counts it as a first charge.
            const bool isFirst = shopProxy.isFirstCharge(pack.code) && !isOrdered(pack.pelmora_product_id);
            auto& row = list.addRow<FormNode>(FILE_NAME, "gold");
            // The pictures count from 0 but the row names from 1, because place has moved on by
            // the time the name is set: the first row shows shop_gold0 and is called gold_1.
            row.find<Image>("img_gold").setPicture(fmt::format("icon/shop_gold{}.png", place++));
            row.find("img_hot").setVisible(isFirst);
            std::string gold = number_format(pack.gold), extra;
            // With gold 500, addgold 50 and sale1 200, a first purchase reads 500+50 with 200 in
            // the extra line, and the product is named with 750. Later it reads 500 with 50 in the
            // extra line, and the name says 550.
            if (isFirst && pack.addgold) gold += "+" + number_format(pack.addgold);
            if (isFirst) extra = text(105070, pack.sale1);
            else if (pack.addgold) extra = text(105071, pack.addgold);
            setTexts(row, {{"txt_gold", gold}, {"txt_extra", extra}, {"txt_price", priceOf(pack)}});
            Product product = productOf(pack);
            product.name = text(115169, pack.gold + pack.addgold + (isFirst ? pack.sale1 : 0));
            press(row, {.slack = 20}, [product] { payMoney(product); });
            row.setName(fmt::format("gold_{}", place));
        }
    }

    void showDollarPacks() {
        auto& list = layout.find<ListView>("list_dollar");
        for (auto* pack : packagesOf(ONE_DOLLAR)) {
            auto& row = list.addRow<FormNode>(FILE_NAME, "dollar");
            row.find<Image>("img_chest").setPicture("EquipmentPackage/" + pack->chest_show);
            setTexts(row, {{"txt_name", pack->name.id}});
            setTaps(row, {{"img_chest", [pack] { cls::InitOnedollarShow.show(pack->code); }},
                             {"btn_buy", [pack] { buyPackage(*pack); }}});
            row.setName(fmt::format("pack_{}", pack->code));
        }
    }

    // One a day is sold of each.
    void markBought() {
        for (auto* pack : packagesOf(ONE_DOLLAR)) {
            const Node& row = layout.find(fmt::format("pack_{}", pack->code));
            // Either state disables the button. If both hold, the caption for a bought package
            // wins over the one for an order on its way; the price stands only when neither does.
            const bool isBought = shopProxy.isBoughtToday(pack->code), isClosed = isAwaited(*pack);
            row.find<Button>("btn_buy").setEnabled(!isBought && !isClosed);
            setTexts(row, {{"txt_price", isBought ? text(123399) : isClosed ? text(ON_ITS_WAY) : priceOf(*pack)}});
        }
    }

    // Creates the shelf and leaves a pointer to it in packs. Each call would add another shelf to
    // the page.
    Node& showPacks() {
        Node& in = page("page_packs");
        packs = &in.add<PackageShelf>(in.find<ListView>("strip"), in.find("pages"), kindsOnSale());
        packs->choose(0);
        return in;
    }

    void showGift() {
        const bool isOpen = userProxy.shopEveryDayGift == 1;
        auto& chest = layout.find<Button>("btn_gift");
        chest.setPictures(isOpen ? "EquipmentPackage/baoxiang6.png" : "EquipmentPackage/baoxiang7.png", "", "");
        chest.setEnabled(isOpen);
        layout.find("img_new").setVisible(isOpen);
        setTexts(layout, {{"txt_gift", isOpen ? 109504 : 109505}});
        // This runs at every update, so the pulsing starts only when the state has changed;
        // otherwise each update would begin the ten pulses again. Stopping may catch the chest in
        // mid-pulse, hence the scale set back to 1.
        if (std::exchange(isGiftOpen, isOpen) == isOpen) return;
        chest.stopActions();
        chest.setScale(1);
        if (isOpen) chest.run(repeat(10, sequence(scaleTo(0.1, 1.1f), scaleTo(0.2, 0.9f), scaleTo(0.1, 1))));
    }

    void takeGift() {
        // Setting 0 is what closes the chest: showGift() takes any value but 1 as no gift waiting.
        submitFor("reward",
            {.message = "CS_GET_DAY_REWARD", .success = [](const Value&) { userProxy.shopEveryDayGift = 0; }});
    }

    const std::function<void()> closed;
    Tabs tabs;
    // Belongs to the page it was added to; null as long as the packages tab has not been built.
    PackageShelf* packs = nullptr;
    bool isGiftOpen = false;
};
}  // namespace

static const bool opened = cls::SceneShop.opens<SceneShop>();
