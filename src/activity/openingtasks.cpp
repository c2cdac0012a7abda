// What a new lord can win in his first three days: one great task, and six others.
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/notice.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/user.h"
#include "rules/events.h"
#include "tables/offers.h"
#include "ui/cells/countdown.h"
#include "ui/doors/events.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::userProxy;

// A step of 0 or more is progress, -1 is done with the reward still waiting, and -2 is claimed. A
// task the player's events don't hold counts as 0.
static int stepOf(const EventRow& task) {
    auto found = userProxy.events.find(task.code);
    return found == userProxy.events.end() ? 0 : found->second;
}

// What the banner says: "Gold +200 ".
static Items gainsOf(const EventRow& task) {
    // For "food" the task also brings wood, though the card shows the food alone.
    if (task.rewardshow == "gold") return {itemOf("gold", task.gold)};
    if (task.rewardshow == "food") return {itemOf("food", task.food), itemOf("wood", task.wood)};
    return itemsOf(task.goods);
}

// As small as its card.
static void showReward(const Node& card, const EventRow& task) {
    const bool isGold = task.rewardshow == "gold", isFood = task.rewardshow == "food";
    card.find<Image>("img_reward")
        .setPicture(isGold   ? "ui/kit/icon_gold.png"
                    : isFood ? "ui/kit/icon_food.png"
                             : "ui/kit/icon_speed.png");
    // Of several goods the card has room for one, the last; a task without goods shows 0.
    const int64_t count = isGold ? task.gold : isFood ? task.food : task.goods.empty() ? 0 : task.goods.back().count;
    setTexts(card, {{"txt_reward", UserProxy::formatResource(count)}});
}

// Step 3 of 5 fills the bar to 60 and shows the share of 3 in 5. A negative step is no progress,
// so it is shown as the full target, 100 percent.
static void showStep(const Node& card, const EventRow& task) {
    const int step = stepOf(task), target = std::max(task.para2, 1);  // to join an alliance is one step
    card.find<Bar>("bar_step").setPercent(step < 0 ? 100 : 100 * float(step) / float(target));
    setTexts(card,
        {{"txt_step", shareText(step < 0 ? target : step, target)}, {"btn_finish", step == -2 ? 101226 : 133005}});
    // The bar and the button take turns: the bar while the task runs, the button once it is done.
    // At -2 the button stays in sight with its other title, but dimmed and without effect.
    card.find("track").setVisible(step >= 0);
    auto& button = card.find<Button>("btn_finish");
    button.setVisible(step < 0);
    button.setEnabled(step == -1);
    button.setBright(step == -1);
}

// The task is kept by reference until the reply is shown, so it must be a row of the config table
// and not a local copy.
static void claim(const EventRow& task) {
    submit({.message = "Activity_Finish",
        .content = {{"eventCode", task.code}},
        .success = [](const Value& reply) { applyGoods(reply, "goodsMap"); },
        .screen = [&task](const Value&) { showWinnings(gainsOf(task)); }});
}

namespace {
class SceneActivity : public Screen {
public:
    SceneActivity() : Screen(LAYOUT, 2000288) {
        addTask(layout.find("headline"), config::tempEvent[1]);
        auto& list = layout.find<ListView>("list");
        // Tasks 2 to 7 stand in pairs, 2 with 3, 4 with 5 and 6 with 7; task 1 has the headline to
        // itself.
        for (int left : {2, 4, 6}) {
            Node& pair = list.addRow(Layout::loadPart(LAYOUT, "pair"));
            addTask(pair.find("left"), config::tempEvent[left]);
            addTask(pair.find("right"), config::tempEvent[left + 1]);
        }
        // The time counts from the player's first load, not from a date of the server's calendar.
        // At its end the badges are told first, then the screen closes as if the player had gone
        // back.
        countdown(
            layout.find<Text>("txt_time"), {.end = userProxy.firstLoadTime + OPENING_TIME,
                                               .write = [](int64_t left) { return text(108659) + clockText(left); },
                                               .ended =
                                                   [this] {
                                                       fire(notice::DISMISS_ACTIVITY);
                                                       onKeyBack();
                                                   }});
    }

private:
    static constexpr const char* LAYOUT = "layout/OpeningTasks.csb";

    static void addTask(Node& card, const EventRow& task) {
        setTexts(card, {{"txt_name", text(task.name, task.para2)}});
        card.find<Image>("img_icon").setPicture("icon/" + task.icon1 + ".png");
        card.find<Image>("img_badge").setPicture(task.icon2.empty() ? "" : "icon/" + task.icon2 + ".png");
        showReward(card, task);
        // Both taps hold the table's row by reference, which outlives the card.
        setTaps(card, {{"btn_help", [&task] { Alert::tell(text(task.description)); }},
                          {"btn_finish", [&task] { claim(task); }, "sound52"}});
        // Only the step can change while the screen is open, so it alone is kept up to date; name,
        // pictures and reward are set once above.
        keep(card, [&card, &task] { showStep(card, task); });
    }
};
const bool opened = cls::SceneActivity.opens<SceneActivity>();
}  // namespace
