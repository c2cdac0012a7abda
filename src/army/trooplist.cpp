// The player's soldiers and traps as a plain list, and what to do with one kind of them.
#include "army/soldiers.h"
#include "engine/listview.h"
#include "engine/store.h"
#include "model/army.h"
#include "model/building.h"
#include "model/hospital.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/doors/army.h"
#include "ui/format.h"
#include "ui/guide/pointer.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/popups/dialog.h"
#include "ui/screen.h"

using proxy::armsProxy, proxy::healProxy, proxy::userProxy;

namespace {
// Asks what to do with one kind: dismiss it or upgrade it. Either button closes this popup before
// it opens the next one, and the code is all that is handed on.
class LayerSolidFireorup : public FormPopup {
public:
    explicit LayerSolidFireorup(int code) : FormPopup("layout/Layer_solid_fireorup.csb") {
        // The last digit tells the level here: a code that ends in 0 is the highest and has
        // nothing to be upgraded to.
        const bool isTopLevel = code % 10 == 0;
        setTexts(layout, {{"txt_name", config::tempArms[code].name.id}});
        setTaps(layout, {{"btn_fire",
                             [this, code] {
                                 close();
                                 cls::PopupAlert_ArmyFired.show(code);
                             }},
                            {"btn_upgrade", [this, code] {
                                 close();
                                 cls::PopupAlert_ArmyUpgrade.show(code, false);
                             }}});
        // A trap loses the button altogether, while top soldiers keep it greyed out. This comes
        // after setTaps(), which still names the button.
        if (isTrap(code)) layout.find("btn_upgrade").remove();
        else layout.find<Button>("btn_upgrade").setEnabled(!isTopLevel);
    }
};

// Shows the totals above a list with soldiers first and traps below. Nothing is drawn until the
// first answer to load() has set isKnown; from then on changes redraw it from the proxies without
// asking the server.
class SceneTroopDetails : public Screen {
public:
    SceneTroopDetails() : Screen("layout/Scene_TroopDetails.csb", 108585), list(layout.find<ListView>("listview")) {
        updateHead(layout.find<Image>("img_head"), userProxy.image, userProxy.head);
        keep(*this, {notice::REFRESH_TROOPS_DETAILS, notice::LOGGED_IN_AGAIN}, [this] { load(); });
        keep(*this, [this] {
            if (isKnown) refresh();
        });
    }
    // Leads a newcomer through the screen once. The flag is stored before the first dialog, so
    // leaving half way doesn't bring the lesson back.
    void entered() override {
        constexpr const char* VISITED = "has_clicked_troop_detail";
        if (store::flag(VISITED)) return;
        store::set(VISITED, true);
        // Each dialog starts the next: the greeting, then the summary in a frame, then the list in
        // a frame.
        Dialog::show(4300208,
            on(this, [this] { explain(4300209, layout.find("node_summary"), [this] { explain(4300210, list); }); }));
    }

private:
    // Frames a part of the screen while a dialog speaks of it. The frame goes before `then` runs,
    // so that two are never up together.
    void explain(int text, Node& what, std::function<void()> then = {}) {
        Node& frame = add(Guide::createRect(what.windowBox()), POPUP_Z);
        Dialog::show(text, on(this, [&frame, then] {
            frame.remove();
            if (then) then();
        }));
    }

    void load() {
        loadArmy(on(this, [this] {
            // Must be set before the redraws that follow, as they check it.
            isKnown = true;
            refresh();
        }));
    }

    void refresh() {
        auto of = [](int64_t part, int64_t all) { return number_format(part) + "/" + number_format(all); };
        setTexts(layout,
            {{"txt_total", number_format(armsProxy.getTotalArmyNum())},
                {"txt_city", number_format(armsProxy.getAvailableArmsTotalNum())},
                {"txt_marches", of(armsProxy.getTotalNumOfActions(), userProxy.getMaxAction())},
                {"txt_upkeep", text(105594, armsProxy.getTotalConsumeRate())},
                {"txt_traps", of(armsProxy.getAvailableTrapsTotalNum(), proxy::buildingProxy.getTrapCapacity())},
                {"txt_wounded", of(healProxy.getTotalWoundedNum(), healProxy.getBeds())}});
        list.refill([this] {
            addTroops(108899, armsProxy.getAvailableArms());
            addTroops(102188, armsProxy.getAvailableTraps());
        });
    }

    // An empty group adds no row, not even its title.
    void addTroops(int title, const std::vector<Troops>& troops) {
        if (troops.empty()) return;
        setTexts(list.addRow<FormNode>("layout/Scene_TroopDetails.csb", "header"), {{"txt_title", title}});
        for (auto [code, num] : troops) {
            auto& row = list.addRow<FormNode>("layout/Node_MyTroopsItem.csb");
            row.find<Image>("img_troops").setPicture(TrainProxy::getArmsImage(code).icon + "_icon1.png");
            setTexts(row, {{"txt_name", config::tempArms[code].name.id}, {"txt_count", number_format(num)}});
            // The tap comes long after the loop is over, so it keeps its own copy of the code.
            setTaps(row, {{"img_troops", [code = code] { showPopup<LayerSolidFireorup>(code); }}});
        }
    }

    ListView& list;
    bool isKnown = false;  // the total, which the server tells
};
// Set during static initialization, which ties the type hidden in this namespace to the name that
// others open it by.
const bool opened = cls::SceneTroopDetails.opens<SceneTroopDetails>();
}  // namespace
