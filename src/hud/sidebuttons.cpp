/*
 * Runs the buttons at the side of the map: skills, watchtower, honor cities, events and offers.
 * Taps open their screens directly, except for the first purchase, whose package may have to be
 * fetched. A panel folds the offers away and moves its arrow to suit, while ticks keep the package
 * clock and the button of the honor cities up to date.
 */
#include "engine/action.h"
#include "engine/bars.h"
#include "hud/parts.h"
#include "link/request.h"
#include "model/global.h"
#include "model/guide.h"
#include "model/palace.h"
#include "model/shop.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/offers.h"
#include "ui/doors/army.h"
#include "ui/doors/events.h"
#include "ui/doors/kingdom.h"
#include "ui/doors/lord.h"
#include "ui/doors/shop.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"

using proxy::userProxy;

// The popup gets just the code, so the package must be in the table before it opens. If it is
// missing, it is requested, added to the table and then shown.
static void openFirstPurchase() {
    if (config::tempPackage.find(FIRST_PURCHASE)) {
        cls::LayerPackage.show(FIRST_PURCHASE);
        return;
    }
    Alert::showLoading();
    Request::send("GET_REFRESHPACKAGE_CODE", {{"packageCode", FIRST_PURCHASE}},
        {.success =
                [](const Value& reply) {
                    Value package = reply["packageData"];
                    if (const Value product = package["Pelmora_product_id"])  // it may be written so
                        package = package.with("pelmora_product_id", product);
                    if (package) config::tempPackage.add(package);
                },
            .screen = [](const Value&) { cls::LayerPackage.show(FIRST_PURCHASE); }});
}

// How long the packages on offer stay.
static void addPackageTime(Node& layout) {
    constexpr float HOUR = 3600;
    Node& button = layout.find("btn_package");
    keepTicking(button, [&button] {
        int64_t left = userProxy.getPackageRefreshTime();
        button.find("bar_package").setVisible(left > 0);
        // The bar fills as the hour runs out: with 900 seconds left it stands at (3600 - 900) *
        // 100 / 3600 = 75.
        button.find<Bar>("bar_time").setPercent((HOUR - float(left)) * 100 / HOUR);
        button.find<Text>("text_time").setText(clockText(left));
    });
}

namespace {
// The buttons at the right edge fold up to the first.
class SidePanel : public Node {
public:
    // The node is there to hold the state and the refresh. home is copied from the arrow before it
    // first moves, so it must stay declared after arrow.
    explicit SidePanel(Node& panel) : panel(panel), arrow(panel.find("btn_fold")), home(arrow.position()) {
        setTaps(panel, {{"btn_fold", [this] {
                             // Turned over before refresh(), which reads it to place the buttons
                             // and the arrow.
                             isFolded = !isFolded;
                             arrow.run(rotateTo(0.4, isFolded ? 180 : 0));
                             refresh();
                         }}});
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        constexpr float STEP = 96;
        const bool isOffered = !userProxy.getFirstEventPackage();
        panel.find("common_benifit").setVisible(!isFolded);
        panel.find("btn_package").setVisible(!isFolded);
        panel.find("btn_shouchong").setVisible(!isFolded && isOffered);
        // The arrow closes the gap of hidden buttons: folded it moves 3 * 96 = 288 from home,
        // without the first purchase 96, otherwise not at all. Starting from home makes repeated
        // refreshes end at the same spot.
        const float steps = isFolded ? 3 : isOffered ? 0 : 1;
        arrow.run(moveTo(0.16, home + Vec2{0, steps * STEP}));
    }

    Node &panel, &arrow;
    const Vec2 home;
    bool isFolded = false;
};
}  // namespace

void addSideButtons(Node& layout) {
    setTaps(layout,
        {{"btn_skill", [] { cls::PopupActiveSkill.show(); }}, {"btn_watchtower", [] { cls::SceneMilitaryInfo.push(); }},
            {"btn_palace", [] { cls::LayerHonorCityRole.show(); }},
            {"common_activity", [] { cls::SceneActivityCenter.push(); }},
            {"common_benifit", [] { cls::SceneWelfareCenter.push(1); }},
            {"btn_package", [] { cls::LayerPackageNew.show(); }}, {"btn_shouchong", openFirstPurchase}});
    Node& panel = layout.find("side");
    panel.add<SidePanel>(panel);
    addPackageTime(layout);

    keepTicking(layout, [&layout] {
        auto& cities = proxy::spaProxy.getData();
        // One city in state 1 is enough; with no cities this is false and the button stays hidden.
        const bool isWar = std::any_of(cities.begin(), cities.end(), [](auto& city) { return city.state == 1; });
        // While the guide leads the player, the button is held back even in a war.
        const bool isNews = isWar && !proxy::guideProxy.isLed();
        layout.find("btn_palace").setVisible(isNews && global.view != RootView::BattleField);
    });
}
