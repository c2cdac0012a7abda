/*
 * Connects the buttons at the side of the home screen with the screens and popups they open, and
 * keeps their look up to date. The taps are set once; what can change is bound to notices, so that
 * the first purchase, the palace and the package's clock follow the user's data without being
 * asked for.
 */
#include "city/scene.h"
#include "engine/bars.h"
#include "engine/notice.h"
#include "link/request.h"
#include "model/notices.h"
#include "model/palace.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/offers.h"
#include "ui/form.h"
#include "ui/keep.h"

using proxy::userProxy;

constexpr int FIRST_PURCHASE = 30046;  // a package

// The popup is shown at once if the table has the package. Otherwise the server is asked for it
// first, and the popup waits for the reply.
static void openFirstPurchase() {
    if (config::tempPackage.find(FIRST_PURCHASE)) {
        cls::LayerPackage.show(FIRST_PURCHASE);
        return;
    }
    Request::send("GET_REFRESHPACKAGE_CODE", {{"packageCode", FIRST_PURCHASE}},
                  {.screen = [](const Value&) { cls::LayerPackage.show(FIRST_PURCHASE); }});
}

// How long the packages on offer stay.
static void addPackageTime(Node& layout) {
    constexpr float HOUR = 3600;
    Node& button = layout.find("btn_package");
    keep(button, {notice::SERVER_TIME_CHANGED}, [&button] {
        int64_t left = userProxy.getPackageRefreshTime();
        button.find("bar_package").setVisible(left > 0);
        // The bar fills as the hour runs out: with 900 seconds left it stands at (3600 - 900) *
        // 100 / 3600 = 75.
        button.find<Bar>("LoadingBar_1").setPercent((HOUR - float(left)) * 100 / HOUR);
        button.find<Text>("text_time").setText(SystemProxy::format(left));
    });
}

void addSideButtons(Node& layout) {
    setTaps(layout, {{"btn_task", [] { cls::SceneTask.push(); }, "sound52"},
                     {"btn_skill", [] { cls::PopupActiveSkill.show(); }},
                     {"btn_watchtower", [] { cls::SceneMilitaryInfo.push(); }},
                     {"btn_palace", [] { cls::LayerHonorCityRole.show(); }},
                     {"common_activity", [] { cls::SceneActivityCenter.push(); }},
                     {"common_benifit", [] { cls::SceneWelfareCenter.push(); }},
                     {"btn_package", [] { cls::LayerPackageNew.show(); }},
                     {"btn_shouchong", openFirstPurchase}});
    // The button goes away as soon as the first purchase is marked as made.
    keep(layout, {notice::FIRST_PAY_CHANGE},
         [&layout] { layout.find("btn_shouchong").setVisible(!userProxy.getFirstEventPackage()); });
    addPackageTime(layout);

    keep(layout, {notice::SERVER_TIME_CHANGED}, [&layout] {
        auto& cities = proxy::spaProxy.getData();
        // One city in state 1 is enough; with an empty list the button is hidden.
        layout.find("btn_palace").setVisible(
            std::any_of(cities.begin(), cities.end(), [](auto& city) { return city.state == 1; }));
    });
}
