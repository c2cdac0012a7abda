// Events that are played elsewhere: what they are, what they bring, and the way there.
#include "activity/panel.h"
#include "engine/store.h"
#include "hud/hud.h"
#include "model/event.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/goods.h"
#include "ui/doors/alliance.h"
#include "ui/doors/world.h"
#include "ui/guide/clock.h"
#include "ui/openers.h"
#include "ui/outside.h"

using proxy::userProxy;

// The first time with a word about the map.
static void goToWorld() {
    static constexpr int MONSTERS = 2;
    static constexpr const char* TOLD = "has_clicked_world";
    // Settled at the tap, before the map opens. During the guide the word is left out and the flag
    // stays unset, so it still comes at the first visit after the guide.
    const bool tells = GuideManager::isGuideOver() && !store::flag(TOLD);
    openWorld({.opened = [tells](Scene&) {
        if (!tells) return;
        cls::PopupWorldHelp.show(MONSTERS);
        store::set(TOLD, true);
    }});
}

// The city is left only after the server has answered. The request hangs on the running scene
// because this function has no panel at hand.
static void goToBattleField() {
    submit({.message = "SERVERS_WAR_APPLY", .screen = on(director().running(), [](const Value&) { leaveCity(); })});
}

// Only the server knows the tile, so the map opens after its reply, at the x and y it names.
static void goToResourceCastle() {
    submit({.message = "CS_GOTO_RESOURCE_CASTLE", .screen = on(director().running(), [](const Value& tile) {
                openWorld({.x = int(tile["x"].num()), .y = int(tile["y"].num()), .type = 3});
            })});
}

static void goToSnowman() {
    constexpr int SNOWMEN = 3;
    // The territory belongs to an alliance; a player without one is led to the screen for joining.
    if (userProxy.guildId) cls::SceneTerritory.push(0, 0, SNOWMEN);
    else cls::SceneJoinUnion.push();
}

static void goToOffers() {
    constexpr int PACKAGES = 4, FIRST = 1;
    openNetSceneShop(PACKAGES, FIRST);
}

static void goToBarracks() { openCity({.site = 6}); }
static void goToFountain() { openCity({.site = 8}); }
static void goToFields() { openCity({.site = 43}); }

namespace {
constexpr int AT_HOME = 90000;  // leads to two places

// An entry without `go` gets no button, and one with item 0 gets no reward box.
struct Festival {
    int code;
    void (*go)() = nullptr;
    int item = 0;  // that it brings
};
constexpr Festival FESTIVALS[] = {{70000, goToWorld, 201246}, {80000, goToWorld}, {AT_HOME, nullptr, 200802},
    {90001, goToWorld}, {90003, goToWorld}, {90004, goToBarracks}, {90005, goToWorld, 200805}, {90007, goToOffers},
    {90008, goToWorld, 200806}, {90009, goToOffers}, {90010, goToWorld}, {90011, goToWorld, 200819},
    {90020, goToSnowman}, {90027, goToResourceCastle}, {90031, goToBattleField}};

// One text, or "1001,id;…,id": the first while the hunt is of that type.
int descriptionOf(const std::string& des) {
    // With "1001,501;1002,502" a running hunt picks "1001,501" and gives 501, and any other type
    // gives 502. A plain "501" leaves nothing after the cut and is read whole.
    constexpr int HUNT = 1001;
    std::string_view other = des, first = Cell::cut(other, ';');
    if (other.empty()) return int(toNumber(des));
    std::string_view chosen = proxy::limitedActivityProxy.getActivityType() == HUNT ? first : other;
    Cell::cut(chosen, ',');
    return int(toNumber(chosen));
}

class FestivalPanel : public ActivityPanel {
public:
    explicit FestivalPanel(Activity& activity) : ActivityPanel(activity, "layout/Festival.csb") {
        // A code that isn't in the table is still shown, with text and picture but neither button
        // nor reward.
        auto* known = std::ranges::find(FESTIVALS, activity.code, &Festival::code);
        const Festival festival = known == std::end(FESTIVALS) ? Festival{activity.code} : *known;
        const int about = descriptionOf(activity.des4);
        const std::string dates = SystemProxy::formatDates(activity.beginTime, activity.endTime);
        setTexts(layout, {{"txt_about", hasText(about) ? text(about, dates) : ""}});
        updateImgFromCDN(layout.find<Image>("img_event"), activity.icon);
        // All three buttons get their taps while they still exist; those that don't apply are
        // removed below. A null `go` is harmless here, since its button is among them.
        setTaps(layout, {{"btn_go", festival.go}, {"btn_wish", goToFountain}, {"btn_harvest", goToFields}});

        if (festival.item) showItems(layout.find("list_rewards"), {goodsItem(festival.item)});
        else layout.find("reward").remove();
        const bool isAtHome = activity.code == AT_HOME;
        const bool isAhead = activity.beginTime > proxy::now();
        // Before the beginning there is nothing to go to, so the button goes even if the table
        // names a way.
        if (!festival.go || isAhead) layout.find("btn_go").remove();
        for (auto* name : {"btn_wish", "btn_harvest"})
            if (!isAtHome) layout.find(name).remove();
    }
};
// The last range is wide, but PanelCodes::find prefers the narrowest, so a panel with a single
// code inside it, such as 90029, keeps its entry.
const PanelFor<FestivalPanel> raids(70000), wars(80000), others(90000, 99999);
}  // namespace
