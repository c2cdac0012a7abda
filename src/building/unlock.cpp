// Clears the woods off a group of sites.
#include "model/unlock.h"

#include "building/panel.h"
#include "city/city.h"
#include "link/request.h"
#include "ui/cells/costs.h"
#include "ui/doors/city.h"
#include "ui/keep.h"

using proxy::unlockPositionProxy;

namespace {
class NodeUnlockPosition : public CityPanel {
public:
    explicit NodeUnlockPosition(int group) : CityPanel("layout/LockPosition.csb", 102113), group(group) {
        setTexts(layout, {{"btn_unlock", 102113}, {"label_introduction", 102112}});
        setTaps(layout, {{"btn_unlock", [this] { unlock(); }, "sound36"}});
        keep(*this, [this] { refresh(); });
    }

private:
    // Also runs while a request is on its way, since keep() can call it. That is why isSending
    // counts here: costs that can be met would otherwise switch the button on again and allow a
    // second request.
    void refresh() {
        auto& row = config::tempUnlockPosition[group];
        const Costs costs{row.food, row.wood, row.iron, row.silver};
        auto& list = layout.find<ListView>("list_info");
        list.clear();
        addCosts(list, costs);
        fitSheet(list);
        button.setEnabled(missingOf(costs).empty() && !isSending);
    }

    void unlock() {
        isSending = true;
        button.setEnabled(false);
        Request::send("Building_Unlock_Position", {{"positionCode", group}},
            {.success =
                    [group = group](const Value& reply) {
                        // Nothing here uses the panel, just the copied group, so the site is
                        // unlocked even if the panel has been closed meanwhile.
                        applyReply(reply);
                        unlockPositionProxy.unlock(group);
                        unlockPositionProxy.justUnlockedCode = group;
                        City* city = City::live();
                        // The woods are a child of the city's ground tagged with the group.
                        // Without a live city or such a child the unlocking stands and the fading
                        // is left out.
                        if (Node* woods = city ? city->buildBgr.child(group) : nullptr)
                            woods->run(sequence(fadeOut(2), removeSelf()));
                    },
                .screen = on(this, [this](const Value&) { close(); }),
                .finished = on(this, [this] {
                    // Cleared before refresh(), which reads it; the other way round the button
                    // would stay off.
                    isSending = false;
                    refresh();
                })});
    }

    const int group;
    Button& button = layout.find<Button>("btn_unlock");
    bool isSending = false;
};
const bool opened = cls::NodeUnlockPosition.opens<NodeUnlockPosition>();
}  // namespace
