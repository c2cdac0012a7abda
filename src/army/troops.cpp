// All of the player's soldiers and traps, his marches and his saved formations.
#include "army/formation.h"
#include "army/soldiers.h"
#include "engine/listview.h"
#include "engine/press.h"
#include "model/army.h"
#include "model/building.h"
#include "model/hero.h"
#include "model/hospital.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/city.h"
#include "tables/war.h"
#include "ui/captions.h"
#include "ui/cells/countdown.h"
#include "ui/cells/herocard.h"
#include "ui/cells/tabs.h"
#include "ui/doors/army.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/screen.h"

using proxy::armsProxy, proxy::healProxy, proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Troops.csb";

// A higher level is open where they were trained.
bool isCanUpgrade(int armsCode) {
    const ArmsRow& arms = config::tempArms[armsCode];
    const int hall = arms.buildingCode, level = proxy::buildingProxy.getLevel(hall);
    return level > 0 && arms.level < config::tempBuilding[hall].openTiers(level);
}

// Shows a summary above either the troops or the marches. A negative tabs.chosen() means that the
// first answer hasn't come, and both the list and the formations button wait for it. Choosing a
// tab is what draws the list, so the first load() draws it by choosing one.
class SceneTroopDetailsNew : public Screen {
public:
    SceneTroopDetailsNew()
        : Screen(LAYOUT, 108634), list(layout.find<ListView>("list")), formations(layout.find("formations")) {
        setTaps(layout, {{"btn_formations", [this] {
                              // They aren't known before the troops are.
                              if (tabs.chosen() >= 0)
                                  toggleFormations(formations, [](int slot) { cls::SceneTroopMarshalling.push(slot); });
                          }}});
        tabs.add(layout.find<Button>("tab_city"));
        tabs.add(layout.find<Button>("tab_marches"));
        // Has to be set before load() is answered, for that answer draws the list only through
        // this call.
        tabs.onChoose = [this](int) { refresh(); };
        // The total is known to the server alone.
        keep(*this, {notice::REFRESH_TROOPS_DETAILS, notice::LOGGED_IN_AGAIN}, [this] { load(); });
        keep(*this, [this] { refresh(); });
    }

private:
    enum { TROOPS, MARCHES };

    void load() {
        loadArmy(on(this, [this] {
            // Only the first answer picks a tab; later ones leave the player on the one he is
            // reading.
            if (tabs.chosen() < 0) tabs.choose(TROOPS);
        }));
    }

    // Rebuilds the whole list, with the summary as its first row on both tabs.
    void refresh() {
        if (tabs.chosen() < 0) return;  // the total isn't known yet
        list.refill([this] {
            addSummary();
            if (tabs.chosen() == MARCHES) addMarches();
            else addTroops();
        });
    }

    void addSummary() {
        auto& row = list.addRow<FormNode>(LAYOUT, "summary");
        setTexts(row, {{"txt_total", number_format(armsProxy.getTotalArmyNum())},
                          {"txt_marches", shareText(armsProxy.getTotalNumOfActions(), userProxy.getMaxAction())},
                          {"txt_upkeep", text(105594, armsProxy.getTotalConsumeRate())},
                          {"txt_wounded", number_format(healProxy.getTotalWoundedNum()) + "/" +
                                              number_format(healProxy.getBeds())}});
        const Hero* defender = proxy::heroProxy.getDefender();
        Node& place = row.find("hero");
        // Without a defender the card carries a text in place of a hero.
        if (defender) place.add<HeroCard>(defender->code, defender->level);
        else place.add<HeroCard>(text(172018));
    }

    // Sorts the soldiers by the building that trains them and shows the families in the order of
    // FAMILIES, then the traps as one group. The headers count all soldiers or all traps, not one
    // family.
    void addTroops() {
        constexpr int FAMILIES[] = {
            building::barracks, building::stable, building::archeryRange, building::chariotWorkshop};
        // Looking up a family without soldiers makes an empty vector, which adds no tiles below.
        std::map<int, std::vector<Troops>> families;
        for (auto& troops : armsProxy.getAvailableArms())
            families[config::tempArms[troops.armsCode].buildingCode].push_back(troops);
        std::vector<int> shown;  // in the order in which the details page through them
        for (int family : FAMILIES) {
            // Turned round in place, so that `shown` and the tiles agree: kinds that come as 1, 2,
            // 3 stand as 3, 2, 1 in both.
            std::ranges::reverse(families[family]);
            for (auto& troops : families[family]) shown.push_back(troops.armsCode);
        }
        if (!shown.empty()) addHeader(108899, armsProxy.getAvailableArmsTotalNum());
        // Every family hands over the complete `shown`, so the details can page from one family
        // into the next. It is captured by value because taps come after this method has returned.
        for (int family : FAMILIES)
            addTiles(families[family], [shown](int code) { cls::PopupAlert_ArmyInfo.show(code, shown); });

        const auto traps = armsProxy.getAvailableTraps();
        // Only when there are neither soldiers nor traps; with traps alone the soldiers' header is
        // simply left out.
        if (shown.empty() && traps.empty()) list.addRow<FormNode>(LAYOUT, "empty");
        if (!traps.empty()) addHeader(102188, armsProxy.getAvailableTrapsTotalNum());
        // A trap's tile leads straight to dismissal, with no details in between.
        addTiles(traps, [](int code) { cls::PopupAlert_ArmyFired.show(code); });
    }

    void addHeader(int title, int64_t total) {
        setTexts(list.addRow<FormNode>(LAYOUT, "header"), {{"txt_title", title}, {"txt_count", number_format(total)}});
    }

    // Four to a row; each family begins a new one.
    void addTiles(const std::vector<Troops>& troops, const std::function<void(int code)>& tapped) {
        constexpr size_t ACROSS = 4;
        constexpr float STEP = 154, HEIGHT = 190;
        Node* row = nullptr;
        for (size_t i = 0; i < troops.size(); ++i) {
            // True at i = 0, so `row` is set before its first use. Five kinds make two rows: 0 to
            // 3 in the first, 4 alone at the left of the second.
            if (i % ACROSS == 0) {
                row = &list.addRow<Node>();
                // The full width even for a single tile, so the last row lines up with the others.
                row->setSize({STEP * ACROSS, HEIGHT});
            }
            auto [code, num] = troops[i];
            auto& tile = row->add<FormNode>(LAYOUT, "tile");
            tile.setPosition(STEP * float(i % ACROSS), 0);
            tile.find<Image>("img_troops").setPicture(TrainProxy::getArmsImage(code).img);
            tile.find<Image>("img_level").setPicture(fmt::format("ui/num_{}.png", config::tempArms[code].level));
            // Traps are ruled out first, whatever their building's level would allow.
            tile.find("canUp").setVisible(!isTrap(code) && isCanUpgrade(code));
            setTexts(tile, {{"txt_name", config::tempArms[code].name.id}, {"txt_num", number_format(num)}});
            // Each tile keeps a copy of `tapped`, since the reference passed in doesn't outlive
            // the call.
            press(tile, {.slack = 20}, [tapped, code = code] { tapped(code); });
            evenOut(*row, "txt_name");
        }
    }

    // Lists the player's own marches with their target, strength and remaining time.
    void addMarches() {
        for (auto* march : proxy::marchProxy.getMyActions()) {
            if (march->uid != UserProxy::uid) continue;  // the rally that his own ride with
            // A march that follows a rally shows the rally's target and time, but only while the
            // rally is found and on its way; otherwise it shows its own. The troops are the
            // player's own in either case.
            auto* way = march->state == "follow" ? proxy::marchProxy.getMarch(march->massActionId) : nullptr;
            if (!way || way->state != "go") way = march;
            auto& row = list.addRow<FormNode>(LAYOUT, "march");
            int64_t troops = 0;
            // The army is text that parses into code and number pairs; only the numbers are added
            // up.
            for (auto [code, num] : Value::parse(march->army).members()) troops += num.num();
            setTexts(
                row, {{"txt_target", way->toUserName.empty() ? placeText(way->toPosX, way->toPosY) : way->toUserName},
                         {"txt_troops", number_format(troops)}, {"txt_time", ""}});
            // An end time of 0 leaves the text empty, as it was set above.
            if (way->endTime) countdown(row.find<Text>("txt_time"), {.end = way->endTime});
            // Takes the coordinates by value and not `way`, which points to a march that may have
            // ended by the time of the tap.
            press(row, {.slack = 20}, [x = way->toPosX, y = way->toPosY] { openWorld({.x = x, .y = y}); });
        }
        if (proxy::marchProxy.getMyActions().empty()) list.addRow<FormNode>(LAYOUT, "idle");
    }

    ListView& list;
    Node& formations;
    Tabs tabs;
};
const bool opened = cls::SceneTroopDetailsNew.opens<SceneTroopDetailsNew>();
}  // namespace
