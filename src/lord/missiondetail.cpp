// One mission with all that it brings, and the rewards of the recommended one.
#include "engine/bars.h"
#include "model/user.h"
#include "ui/cells/items.h"
#include "ui/cells/mission.h"
#include "ui/doors/lord.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"

using proxy::missionsProxy;

static void showRewards(Node& in, const TaskRow& mission) {
    Items items;
    // Amounts of 0 are left out; the others keep this order, with equipment after them.
    for (auto [kind, amount] :
        {std::pair{"exp", mission.exp}, {"gold", mission.gold}, {"food", mission.food}, {"wood", mission.wood}})
        if (amount) items.push_back(itemOf(kind, amount));
    // The quality handed on is one lower than in the config: a gift of quality 3 is passed as 2.
    for (auto& gift : mission.rewards) items.push_back(equipItem(gift.code, gift.quality - 1));
    showItems(in, items, true);
}

namespace {
class TaskDetail : public FormPopup {
public:
    explicit TaskDetail(int code) : FormPopup("layout/Scene_TaskDetail.csb"), code(code) {
        // What the config tells of the mission is set once here; refresh() renews only the
        // progress and the button.
        auto& row = config::taskConfig[code];
        setTaps(layout, {{"btn_back", [this] { close(); }, "sound53"}, {"btn_claim", [this] { claim(); }, "sound52"}});
        setTexts(layout, {{"txt_heading", row.order == 1 ? 107528 : 107529}, {"txt_title", titleOf(row)},
                             {"txt_target", int(row.target)}});
        showIcon(layout, row);
        showRewards(layout.find("listView"), row);
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        // The mission is looked up by its code each time, because it may be gone by now. Then
        // there is nothing left to show and the popup closes.
        auto* mission = missionsProxy.getMission(code);
        if (!mission) return close();
        const bool asks = asksForVisit(*mission);
        setTexts(layout, {{"txt_progress", progressOf(*mission)}, {"btn_claim", asks ? 2000214 : 107516}});
        layout.find<Bar>("bar_progress").setPercent(percentOf(*mission));
        auto& button = layout.find<Button>("btn_claim");
        // A mission that asks for a visit can be tapped before it is complete, as the visit is
        // still to be made.
        button.setEnabled(asks || mission->isComplete());
        button.setBright(button.enabled());
    }

    void claim() {
        auto* mission = missionsProxy.getMission(code);
        if (!mission) return close();
        // This is read before the claim, which may change the missions, so the pointer is not used
        // afterwards. An incomplete mission leaves the popup open, to be refreshed by the
        // callback.
        const bool leaves = mission->isComplete();
        Alert::showLoading();
        claimMission(*mission, on(this, [this] { refresh(); }));
        if (leaves) close();
    }

    const int code;
};

class PopupTaskReward : public FormPopup {
public:
    PopupTaskReward() : FormPopup("layout/Layer_TaskReward.csb") {
        // The mission is the one recommended when the popup opens; it is not followed later.
        auto& row = config::taskConfig[proxy::userProxy.getRecommendedMission().code];
        setTexts(layout, {{"text_detail", titleOf(row)}});
        showRewards(layout.find("ListView"), row);
    }
};
}  // namespace

static const bool opened = cls::TaskDetail.opens<TaskDetail>() && cls::PopupTaskReward.opens<PopupTaskReward>();
