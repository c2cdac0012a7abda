// Raises a building by a level.
#include "rules/upgrade.h"

#include "building/work.h"
#include "engine/action.h"
#include "engine/notice.h"
#include "engine/place.h"
#include "engine/sound.h"
#include "model/buff.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/cells/atonce.h"
#include "ui/doors/city.h"
#include "ui/format.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::buildingProxy;

namespace {
class NodeUpgrade : public WorkPanel {
public:
    NodeUpgrade(int site, const Value& way)
        : WorkPanel("layout/Upgrade.csb", 102104, {"list_require", "btn_upgrade", "btn_upgradeNow"}),
          site(site),
          way(way) {
        lack.info = 102312, lack.title = 4000188;
        setTexts(layout, {{"txt_build", 102104}, {"txt_buildnow", 102127}, {"text_nextLv", 102130}});
        setTaps(layout,
            {{"veil", [this] { onBack(); }, "sound53"}, {"btn_upgrade", [this] { warned([this] { upgrade(); }); }, ""},
                {"btn_upgradeNow", [this] { warned([this] { upgradeNow(); }); }}});
    }

private:
    // Without a building, or at the top level, what is on show stays as it is; done() closes the
    // panel in the latter case.
    void refresh() override {
        auto* building = buildingProxy.getBuilding(site);
        if (!building || building->level >= topLevel) return;
        // Compares the building as last shown with the building now. A start that happened in
        // between closes the panel. On the first call work.on has no id yet, so a panel opened on
        // a building already under way stays open.
        if (building->status == building::upgrading && work.on.id && work.on.status != building::upgrading)
            return begun();
        auto& row = config::tempBuilding[building->code];
        const int64_t seconds = upgrade::seconds(building->code, building->level, buffOf);
        setTexts(
            layout, {{"text_flagName", text(row.name)}, {"text_flagLv", levelText(building->level)},
                        {"txt_nextLevel", levelText(building->level + 1)}, {"text_timerLocal", clockText(seconds)}});
        addGains(layout.find("gains"), row, building->level);
        keepBelowCard();
        // Needs are those of the level to be reached, while the item, the costs and the time are
        // looked up by the present level.
        show({*building, row.needs(building->level + 1), row.itemToLeave(building->level),
            upgrade::costs(building->code, building->level, proxy::userProxy.getLevel(), buffOf), seconds,
            buildingProxy.missingAge(*building)});
    }

    // What it asks for scrolls in the room that the building and what it brings leave.
    void keepBelowCard() {
        constexpr float GAP = 8, BUILDING = 262;
        Node& below = layout.find("below");
        Placement place = *below.placement();
        // The larger of the two wins: a card 300 high gives 8 + 300 + 8 = 316, one 200 high would
        // give 216 and so yields to 262.
        place.upright.fromEnd = Length{std::max(GAP + layout.find("card").size().height + GAP, BUILDING)};
        below.setPlacement(place);
    }

    // With the castle's sixth level the city can be attacked.
    void warned(const std::function<void()>& then) {
        // work.on holds the level before the work, so 5 means that the sixth is about to be built.
        // For other buildings and levels the action runs straight away.
        if (work.on.code == building::castle && work.on.level == 5)
            Alert::ask({.words = text(185001), .button = text(102104), .then = on(this, [then] { then(); })});
        else then();
    }

    void upgrade() {
        Audio::playEffect(lack.resources.empty() && lack.items.empty() ? "sound46" : "sound40");
        // The message does not end the matter: begin() still runs and points at the row of the
        // busy builder.
        if (isBuilderBusy()) Toast::show(text(102120));
        begin();
    }

    void upgradeNow() {
        // The price is the one that show() worked out last, so it matches the label on the button.
        atOnce.tapped(
            text(config::tempBuilding[work.on.code].name), 102127, price, on(this, [this] { send(true, true); }));
    }

    void begun() override { close(); }

    // Follows an upgrade at once, which leaves the panel open for the next level. At the top level
    // it has to close, because refresh() would return without showing anything new.
    void done() override {
        const int level = buildingProxy.levelAt(site);
        const bool opensMuch = work.on.code == building::castle && (level == 2 || level == 10);
        if (opensMuch || level >= topLevel) return close();
        refresh();
        atOnce.rest();
        Node& card = layout.find("card");  // the moment is the building's alone
        // A second upgrade may come within the 2.45 seconds that the fading takes, and two such
        // runs would pull at the same card.
        card.stopActions();
        card.run(sequence(fadeOut(0.15), delay(2), fadeIn(0.3)));

        // If the player was sent here for level 6, he stays while it is at 5 and is led back once
        // it reaches 6. The way handed on is the one from before, so a chain of needs unwinds step
        // by step.
        if (way && buildingProxy.levelAt(int(way["site"].num())) >= way["level"].num())
            leaveFor(int(way["from"].num()), way["before"]);
    }

    void goTo(const BuildingRow::Need& need) override {
        const int there = buildingProxy.siteFor(need.code);
        if (there == noSite) return close();
        // The present way is packed into the new one as its "before", which is what done() takes
        // out again on the way back.
        leaveFor(there, {{"from", site}, {"site", there}, {"level", need.level}, {"before", way}}, need.code);
    }

    // The parameter hides the member of the same name: what is sent on is the way for the other
    // building, not the one that led here.
    void leaveFor(int other, const Value& way, int build = 0) {
        close();
        fire(notice::GO_TO_OPEN_UPGRADE_FACE, {{"site", other}, {"build", build}, {"way", way}});
    }

    const int site;
    const Value way;  // from the building that needs this one, and the level that it asks for
    AtOnce atOnce;
};
const bool opened = cls::NodeUpgrade.opens<NodeUpgrade>();
}  // namespace
