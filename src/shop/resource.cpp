// Food, wood, iron and silver: what of it is safe, and what brings more.
#include "engine/listview.h"
#include "link/request.h"
#include "model/equip.h"
#include "model/shop.h"
#include "model/user.h"
#include "ui/cells/buygoods.h"
#include "ui/cells/packages.h"
#include "ui/cells/tabs.h"
#include "ui/doors/equip.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::goodsProxy, proxy::userProxy;

namespace {
// One screen for all kinds: the chosen tab decides kind(), and everything shown, used or bought is
// worked out from that.
class SceneResource : public Screen {
public:
    SceneResource(int tab, const Costs& need, std::function<void()> closed)
        : Screen("layout/ResourceStock.csb", 104904, {.links = {.resources = false}, .help = 122689}),
          need(need),
          closed(std::move(closed)) {
        for (auto& kind : COSTS) tabs.add(layout.find<Button>(fmt::format("tab_{}", kind.key)));
        // Callers count tabs from 1, while COSTS counts from 0. The clamp brings any number into
        // range: 0 opens the first kind, and with four kinds 9 opens the last. No onChoose is set
        // yet, so showKind() is called below, once the packages are there.
        tabs.choose(std::clamp(tab, 1, int(COSTS.size())) - 1);
        tabs.onChoose = [this](int) { showKind(); };
        packages = packagesOf(11);
        // Stable, so packages of the same lv keep the order in which packagesOf() gave them.
        std::ranges::stable_sort(packages, {}, &PackageRow::lv);
        showPackages(layout.find("packages"), packages);
        setTaps(layout, {{"btn_ways", [] { cls::Layer_Equipment_Get.show(int(EquipSource::Steel)); }}});
        showKind();
        keep(*this, [this] { refresh(); });
    }

    void onKeyBack() override {
        Screen::onKeyBack();
        if (closed) closed();
    }

private:
    const Resource& kind() const { return COSTS[size_t(tabs.chosen())]; }

    void showKind() {
        // Packages offer a choice of the four, in the order of their codes.
        const int choice = kind().code - resource::wood.code + 1;
        // Wood gives choice 1 and the next code 2. Packages with an empty choose have nothing to
        // set and are passed over.
        for (auto* row : packages)
            if (!row->choose.empty()) proxy::shopProxy.setChoice(row->code, choice);
        refresh();
    }

    void refresh() {
        showSafety();
        showPacks();
    }

    void showSafety() {
        // amount points to a member, so the same expression picks the chosen kind's field from the
        // safe stock, the barn and the need. Of 1000 held with 300 safe and 200 stored, 500 lie
        // open; never less than 0 is shown.
        const int64_t held = userProxy.stock(kind()), safe = userProxy.safeStock.*kind().amount,
                      stored = userProxy.barnStock.*kind().amount;
        auto amount = [](int label, int64_t amount) {
            return fmt::format("{}: {}", text(label), UserProxy::formatResource(amount));
        };
        layout.find("txt_stored").setVisible(stored > 0);
        layout.find<Image>("img_kind").setPicture(kind().picture);
        setTexts(layout,
            {{"txt_held", text(108870) + " " + UserProxy::formatResource(held)}, {"txt_safe", amount(122686, safe)},
                {"txt_open", amount(122687, std::max<int64_t>(0, held - safe - stored))},
                {"txt_stored", amount(122688, stored)}});
    }

    void showPacks() {
        auto& list = layout.find<ListView>("list");
        // Rows are reused: surplus ones go from the end, the others are filled anew, and new ones
        // are added where row() finds none. Going from 3 packs to 5 adds two. The cast holds
        // because this list gets no other type of row.
        const GoodsList packs = goodsProxy.getResource(kind());
        while (list.rowCount() > int(packs.size())) list.row(list.rowCount() - 1)->remove();
        for (size_t i = 0; i < packs.size(); ++i) {
            auto* row = static_cast<BuyGoodsItem*>(list.row(int(i)));
            if (!row) row = &list.addRow<BuyGoodsItem>();
            // The pack is copied because packs ends with this method; the table row is only
            // referred to and has to outlast it.
            row->show(
                packs[i], [this, pack = packs[i]] { use(pack); }, [this, &row = packs[i].row()] { buy(row); });
            row->setName(fmt::format("pack_{}", packs[i].code));
        }
        layout.find("none").setVisible(packs.empty());
    }

    // Suggests what is still missing: with 1000 needed and 400 in stock that is 600, and 0 once
    // there is enough.
    void use(const Goods& pack) {
        const int64_t missing = need.*kind().amount - userProxy.stock(kind());
        cls::GoodsUseItem.show(
            pack.code, int(pack.num), on(this, [this](const Value&) { askAgain(); }), std::max<int64_t>(0, missing));
    }

    void buy(const GoodsRow& pack) {
        submit({.question = text(102371),
            .button = text(104906),
            .price = pack.price,
            .message = "Purchase_And_Use_Goods",
            .content = {{"code", pack.code}},
            .screen = on(this, [this, &pack](const Value&) {
                Toast::show(text(104913, text(pack.name)));
                askAgain();
            })});
    }

    // What is safe changes with what there is.
    void askAgain() {
        // showSafety() reads the user's data and not the reply, so applyReply has to bring the new
        // figures in first.
        Request::send("GET_SECRUITYRES_INFO", {},
            {.success = applyReply, .screen = on(this, [this](const Value&) { showSafety(); })});
    }

    const Costs need;  // what he is after
    // May be empty; onKeyBack() is the one place that calls it.
    const std::function<void()> closed;
    Tabs tabs;
    Packages packages;
};
}  // namespace

static const bool opened = cls::SceneResource.opens<SceneResource>();
