// The war for the honor cities: when it comes, and what they bring.
#include "activity/panel.h"
#include "model/palace.h"
#include "ui/cells/countdown.h"
#include "ui/doors/kingdom.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/openers.h"

using proxy::spaProxy;

namespace {
class HonorCities : public ActivityPanel {
public:
    explicit HonorCities(Activity& activity) : ActivityPanel(activity, "layout/HonorCities.csb", 123055) {
        setTaps(layout, {{"btn_rewards", [this] { openRewards(); }, "sound23"}, {"btn_go", openMap, "sound23"}});
        submit({.message = "CS_FAMOUS_CITY_ACTIVITY_INFO", .screen = on(this, [this](const Value& reply) {
                    // The times come from the server, not from the entry: "nextTime" replaces the
                    // dates that the base class has put in the head. "isAhead" picks the words
                    // once per reply, and the countdown keeps them until it ends.
                    const int64_t next = secondsDown(reply["nextTime"].num());
                    showTimes(0, next);
                    countdown(layout.find<Text>("txt_left"),
                        {.end = next, .write = [words = reply["isAhead"].flag() ? 105855 : 109030](int64_t left) {
                             return text(words, clockText(left));
                         }});
                })});
    }

private:
    // The overview is pushed from the callback, so it lies on top of the map once that has opened.
    static void openMap() {
        openWorld({.opened = [](Scene&) { cls::SceneThumb.push(); }});
    }

    // The cities stay in spaProxy, so only the first tap has to ask. They are stored in the
    // success part, before the window opens.
    void openRewards() {
        auto open = [] { cls::LayerHonorCityReward.show(300, 600); };  // the greatest of the four
        if (!spaProxy.getData().empty()) return open();
        submit({.message = "CS_FAMOUS_CITY_GET_INFO",
            .success = [](const Value& reply) { spaProxy.setData(reply["cities"]); },
            .screen = on(this, [open](const Value&) { open(); })});
    }
};
const PanelFor<HonorCities> code(40006);
}  // namespace
