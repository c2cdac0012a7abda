// Raises a building by a level.
#include "rules/upgrade.h"

#include "building/work.h"
#include "engine/notice.h"
#include "engine/sound.h"
#include "model/buff.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/cells/atonce.h"
#include "ui/doors/city.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::buildingProxy;

namespace {
class NodeUpgrade : public WorkPanel {
public:
    explicit NodeUpgrade(int site)
        : WorkPanel("layout/Upgrade.csb", 102104, {"list_require", "btn_upgrade", "btn_upgradeNow"}), site(site) {
        lack.info = 102312, lack.title = 4000188;
        setTexts(layout, {{"txt_build", 102104}, {"txt_buildnow", 102127}, {"text_nextLv", 102130}});
        setTaps(layout,
            {{"veil", [this] { onBack(); }, "sound53"}, {"btn_upgrade", [this] { warned([this] { upgrade(); }); }, ""},
                {"btn_upgradeNow", [this] { warned([this] { upgradeNow(); }); }}});
    }

    void onBack() override {
        buildingProxy.GotoOpenUpgradeList.clear();
        WorkPanel::onBack();
    }

private:
    void refresh() override {
        auto* building = buildingProxy.getBuilding(site);
        if (!building || building->level >= topLevel) return;
        if (building->status == building::upgrading && work.on.id && work.on.status != building::upgrading)
            return begun();
        auto& row = config::tempBuilding[building->code];
        const int64_t seconds = upgrade::seconds(building->code, building->level, buffOf);
        auto* arms = row.nextArms(building->level);
        setTexts(layout, {{"text_flagName", text(row.name)}, {"text_flagLv", levelText(building->level)},
                             {"text_destip", arms ? text(102262, arms->level, text(config::tempArms[arms->arms].name))
                                                  : text(row.tip)},
                             {"text_timerLocal", SystemProxy::format(seconds)}});
        show({*building, row.needs(building->level + 1), row.itemToLeave(building->level),
            upgrade::costs(building->code, building->level, proxy::userProxy.getLevel(), buffOf), seconds});
    }

    // With the castle's sixth level the city can be attacked.
    void warned(const std::function<void()>& then) {
        if (work.on.code == building::castle && work.on.level == 5)
            Alert::showWarning(text(185001), on(this, [then] { then(); }), {}, {}, text(102104));
        else then();
    }

    void upgrade() {
        Audio::playEffect(lack.resources.empty() && lack.items.empty() ? "sound46" : "sound40");
        if (isBuilderBusy()) Toast::show(text(102120));
        begin();
    }

    void upgradeNow() {
        atOnce.tapped(
            text(config::tempBuilding[work.on.code].name), 102127, price, on(this, [this] { send(true, true); }));
    }

    void begun() override {
        buildingProxy.GotoOpenUpgradeList.clear();
        close();
    }

    void done() override {
        const int level = buildingProxy.getLvByLoc(site);
        const bool opensMuch = work.on.code == building::castle && (level == 2 || level == 10);
        if (opensMuch || level >= topLevel) return close();
        refresh();
        atOnce.rest();

        auto& jumps = buildingProxy.GotoOpenUpgradeList;
        if (jumps.empty() || buildingProxy.getLvByLoc(jumps.back().goLocation) < jumps.back().goLevel) return;
        const int home = jumps.back().homeLocation;
        jumps.pop_back();
        leaveFor(home);
    }

    void goTo(const BuildingRow::Need& need) override {
        const int there = buildingProxy.getReferBuildingLocation(need.code);
        if (there == noSite) return close();
        buildingProxy.GotoOpenUpgradeList.push_back({there, site, need.level});
        leaveFor(there, need.code);
    }

    void leaveFor(int other, int build = 0) {
        close();
        fire(notice::GO_TO_OPEN_UPGRADE_FACE, {{"site", other}, {"build", build}});
    }

    const int site;
    AtOnce atOnce;
};
const bool opened = cls::NodeUpgrade.opens<NodeUpgrade>();
}  // namespace
