// Puts a new building on a free site: the wheel offers what may stand there.
#include "building/selector.h"
#include "building/work.h"
#include "engine/image.h"
#include "engine/notice.h"
#include "model/buff.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/upgrade.h"
#include "ui/doors/city.h"
#include "ui/effects/effects.h"
#include "ui/format.h"
#include "ui/openers.h"

using proxy::buildingProxy;

namespace {
// Lets the player turn a wheel of buildings and start the chosen one. Each turn goes through
// choose(), which fills in the panel and sends the city a preview. The panel closes once work has
// begun or the site turns out to be taken.
class NodeBuild : public WorkPanel {
public:
    NodeBuild(int site, int wanted)
        : WorkPanel("layout/Build.csb", 102126, {"list_info", "btn_build", "btn_buildim"}),
          site(site),
          isOuter(site > BuildingProxy::locationMaxInner),
          offers(isOuter ? buildingProxy.getOuterToBeBuilt() : buildingProxy.getInnerToBeBuilt()) {
        lack.info = 102313, lack.title = 102126;
        setTexts(layout, {{"txt_build", 102126}, {"txt_buildnow", 102128}});
        setTaps(layout, {{"btn_build", [this] { begin(); }, "sound46"}, {"btn_buildim", [this] { send(true, true); }}});
        layout.find("offer").setVisible(!offers.empty());
        layout.find("text_buildingNum").setVisible(isOuter);
        // With nothing to offer there is no wheel, and refresh() and preview() check for this too,
        // because offers[chosen] would not exist.
        if (offers.empty()) return;
        // A wanted code of 0 means no wish; then the code remembered in buildingProxy decides.
        chosen = firstChoice(wanted ? wanted : buildingProxy.preBuiltCode);
        std::vector<Selector::Item> items;
        for (auto& offer : offers) items.push_back({iconOf(offer), offer.name});
        // The wheel counts from 1 and `chosen` from 0: a start at offer 2 is passed as 3, and a 3
        // that comes back is offer 2 again.
        auto wheel = std::make_unique<Selector>(
            std::move(items), [this](int index) { choose(size_t(index) - 1); }, int(chosen) + 1);
        wheel->setPosition(180, size().height - 440);
        insert(std::move(wheel), 0);  // below the layout, but not below what keeps touches from the city
    }

    void entered() override { preview(); }

private:
    static const BuildingRow& rowOf(const ToBeBuilt& offer) { return config::tempBuilding[offer.code]; }
    // Looks at the needs of level 1 and takes only the first; an empty Need stands in where there
    // are none.
    static BuildingRow::Need firstNeed(const ToBeBuilt& offer) {
        auto& needs = rowOf(offer).needs(1);
        return needs.empty() ? BuildingRow::Need{} : needs.front();
    }

    // The icon is grey while the player's level is below that of the first need. It is judged
    // once, when the wheel is made.
    static std::unique_ptr<Node> iconOf(const ToBeBuilt& offer) {
        auto plate = std::make_unique<Image>("common/common_btn3.png");
        const bool isClosed = proxy::userProxy.getLevel() < firstNeed(offer).level;
        auto& icon = plate->add<Image>(offer.icon + (isClosed ? "_hui.png" : ".png"));
        icon.setScale(1.2f);
        icon.setPosition(plate->size().width / 2, plate->size().height / 2);
        return plate;
    }

    // Falls back to the first offer for an unknown code, which is valid because the constructor
    // has returned by then if there are no offers.
    size_t firstChoice(int wanted) const {
        auto found = std::ranges::find(offers, wanted, &ToBeBuilt::code);
        return found == offers.end() ? 0 : size_t(found - offers.begin());
    }

    void choose(size_t index) {
        // Comes first, as both calls below read it.
        chosen = index;
        refresh();
        preview();
    }

    void preview() {
        if (!offers.empty()) fire(notice::TO_BE_BUILT, {{"code", offers[chosen].code}, {"location", site}});
    }

    void refresh() override {
        // Something may have been built here while the panel was open; then there is nothing left
        // to choose.
        if (buildingProxy.getBuilding(site)) return done();
        if (offers.empty()) return show({});
        auto& row = rowOf(offers[chosen]);
        const int64_t seconds = upgrade::firstSeconds(row.code, buffOf);
        setTexts(layout, {{"txt_building", text(row.name)}, {"text_destip", text(row.destip)},
                             {"text_buildingNum", text(102167, buildingProxy.countBuildings(row.code), row.num)},
                             {"text_timerLocal", clockText(seconds)}});
        show({.on = {.code = row.code, .location = site},
            .needs = {{firstNeed(offers[chosen])}},
            .costs = upgrade::firstCosts(row.code),
            .seconds = seconds});
    }

    void begun() override { done(); }
    void done() override { close(); }

    // Leaves for the building that is lacking. The panel closes even if no site is found for it;
    // the city is opened only if there is one.
    void goTo(const BuildingRow::Need& need) override {
        const int there = buildingProxy.siteFor(need.code);
        close();
        if (there != noSite) openCity({.site = there, .build = need.code});
    }

    const int site;
    const bool isOuter;
    // A copy made at opening. It must keep its order, as the wheel's indexes point into it;
    // isOuter stands above it because it is initialized first and selects the list.
    const std::vector<ToBeBuilt> offers;
    size_t chosen = 0;
};
const bool opened = cls::NodeBuild.opens<NodeBuild>();
}  // namespace
