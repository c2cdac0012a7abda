// One package on offer: to buy, or only to look at.
#include "engine/layout.h"
#include "model/notices.h"
#include "model/shop.h"
#include "model/user.h"
#include "ui/cells/carousel.h"
#include "ui/cells/countdown.h"
#include "ui/cells/packages.h"
#include "ui/doors/shop.h"

using proxy::shopProxy;

namespace {
class LayerPackage : public FormPopup {
public:
    LayerPackage(int code, bool isShownOnly, const std::function<void()>& bought)
        : FormPopup("layout/Layer_Package.csb") {
        // Code 0 takes the package that the shop names. If the table has no such row, the popup
        // closes unseen, and the return keeps the null row from being read below.
        const PackageRow* row = config::tempPackage.find(code ? code : shopProxy.getPackageCode());
        if (!row) {
            closeUnseen();
            return;
        }
        setTexts(layout, {{"txt_title", row->code == FIRST_PURCHASE ? 101209 : row->name.id}});
        layout.find("page").add(packagePage(*row, {!isShownOnly, bought}));
        // Packages in the push list share one end time and get a countdown; for others the time is
        // taken out of the layout.
        const bool endsSoon = shopProxy.getPackagePush().contains(row->code);
        if (!endsSoon) layout.find("time").remove();
        else countdown(layout.find<Text>("txt_time"), {.end = proxy::userProxy.packageNextRefreshReTime});
        // The notice isn't compared with this package's code, so buying another package removes
        // the popup too.
        listen(this, notice::USER_BUY_PACKAGE, [this](const Value&) { remove(); });
    }
};

// What the server offers the player now, until it thinks of something else.
class LayerPackageNew : public FormPopup {
public:
    // Goes through the offered packages page by page. The countdown and the listener are set
    // before the empty case returns, so they work there as well.
    LayerPackageNew() : FormPopup("layout/Layer_Package.csb", {.tellsCity = false}) {
        countdown(layout.find<Text>("txt_time"), {.end = proxy::userProxy.packageNextRefreshReTime});
        listen(this, notice::USER_BUY_PACKAGE, [this](const Value&) { remove(); });
        if (packages.empty()) {
            setTexts(layout, {{"txt_title", 109456}});
            layout.find("txt_none").setVisible(true);
            return;
        }
        auto& pages = layout.find("page").add<Carousel>(
            packages.size(), [this](int index) { return packagePage(*packages[size_t(index)]); });
        pages.onTurn = [this](int page) { setTexts(layout, {{"txt_title", packages[size_t(page)]->name.id}}); };
        // Called by hand for the first page, whose title would otherwise wait for a turn.
        pages.onTurn(0);
        // With a single package there is nowhere to turn to.
        for (auto name : {"btn_left", "btn_right"}) layout.find(name).setVisible(packages.size() > 1);
        setTaps(layout, {{"btn_left", [&pages] { pages.turn(-1); }}, {"btn_right", [&pages] { pages.turn(1); }}});
    }

private:
    // Codes that the package table doesn't know are left out, so no pointer in the result is null.
    static Packages offered() {
        Packages offers;
        for (auto& [code, data] : shopProxy.getPackagePush())
            if (auto* row = config::tempPackage.find(code)) offers.push_back(row);
        return offers;
    }

    // Taken once, before the constructor's body runs. The carousel's page numbers index this list,
    // so it has to stay as it is while the popup is open, even if the push list changes.
    const Packages packages = offered();
};

// What a one-dollar pack holds.
class InitOnedollarShow : public FormPopup {
public:
    explicit InitOnedollarShow(int code) : FormPopup("layout/Layer_shop_onedollar.csb") {
        const PackageRow& row = config::tempPackage[code];
        layout.find<Image>("img_chest").setPicture("EquipmentPackage/" + row.pack_show);
        constexpr size_t IN_A_ROW = 3, MOST = 9;
        const Items items = itemsOf(row.content);
        // Lines of three, up to nine items: 7 items make lines of 3, 3 and 1, and of 11 items the
        // last two are not shown.
        for (size_t at = 0; at < std::min(items.size(), MOST); at += IN_A_ROW) {
            Node& line = layout.find("items").add(Layout::loadPart("layout/Layer_shop_onedollar.csb", "line"));
            for (size_t i = at; i < std::min(items.size(), at + IN_A_ROW); ++i) line.add<ItemCell>(items[i], true);
        }
        setTaps(layout, {{"btn_ok", [this] { close(); }, "sound52"}});
    }
};

const bool opened = cls::LayerPackage.opens<LayerPackage>() && cls::LayerPackageNew.opens<LayerPackageNew>() &&
                    cls::InitOnedollarShow.opens<InitOnedollarShow>();
}  // namespace
