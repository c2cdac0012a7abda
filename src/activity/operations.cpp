// Events of tasks: each task brings its reward once it is done.
#include "activity/panel.h"
#include "activity/tasks.h"
#include "engine/listview.h"
#include "model/global.h"
#include "model/system.h"
#include "rules/events.h"
#include "tables/offers.h"

static const OperateTaskRow& rowOf(int task) { return config::operateTaskConfig[task]; }

// True for a task of a lasting event that has reached its target, 5 of 5 for example, and can now
// be shared. Once the step turns to -1 or -2 it falls below a positive target and no longer fits.
static bool isShared(int activity, int task, int step) {
    return isLasting(activity) && step >= rowOf(task).completeValue1;
}

// Call it with 1 when a reward becomes ready and -1 when one is taken; the total stays at 0 or
// above.
static void countReady(int activity, int more) {  // those of the lasting ones don't count
    if (!isLasting(activity)) global.taskCompleteCount = std::max(0, global.taskCompleteCount + more);
}

namespace {
class Operations : public ActivityPanel {
public:
    explicit Operations(Activity& activity)
        : ActivityPanel(activity, LIST, activity.cndes ? text(activity.cndes) : "") {
        // An end of 0 hides the times in the head for codes 900001 to 900500.
        if (activity.code > 900'000 && activity.code <= 900'500) showTimes(0, 0);
        // Sorted as a copy, because taskInfo is a map and is written to when a reward is taken.
        // The stable sort keeps the map's order among tasks of equal place.
        std::vector<std::pair<int, int>> tasks(activity.taskInfo.begin(), activity.taskInfo.end());
        std::ranges::stable_sort(tasks, {}, [&](auto& task) { return placeOf(task.first, task.second); });
        for (auto& [task, step] : tasks) addTask(task, step);
    }

    // Needs no panel and no server: the steps are in the entry already. It takes the place of the
    // base class's count, which PanelFor would otherwise hand on.
    static void count(const Activity& activity, const ShowCount& show) {
        show(int(std::ranges::count_if(activity.taskInfo,
            [&](auto& task) { return task.second == -1 || isShared(activity.code, task.first, task.second); })));
    }

private:
    // Rewards that wait come first and taken ones last; the rest follow the table's own order in
    // between.
    int placeOf(int task, int step) const {
        constexpr int FIRST = 1, LAST = 9999, STARTERS = 900'001;
        if (step == -1 || (activity.code == STARTERS && isShared(activity.code, task, step))) return FIRST;
        return step == -2 ? LAST : rowOf(task).sort;
    }

    void addTask(int task, int step) {
        auto& row = rowOf(task);
        const int target = row.completeValue1;
        const std::function<void()> shareIt = [=, this] { share(task); };
        Claim claim{.title = text(row.name, target, target),
            .progress = progressOf(step < 0 ? target : step, target),
            .rewards = itemsOf(rewardOf(row)),
            .state = claimState(step)};
        // Such a row bypasses addClaim(), which would replace its button's action with a request
        // for the reward; here the button has to share.
        if (isShared(activity.code, task, step)) {
            claim.state = Claim::Ready;
            claim.claim = shareIt;
            claim.claimTitle = text(109411);
            layout.find<ListView>("list").addRow<ClaimRow>(claim);
            return;
        }
        if (activity.beginTime > proxy::now()) claim.goTitle = text(-2103);  // done now, it wouldn't count
        else if (Goal(row.completeType) == Goal::Share) claim.go = shareIt;
        else claim.go = [&row] { goToTask(row.completeType, row.completeValue2); };
        // The counter is changed in the part that needs no panel, so it holds a copy of the code.
        // Writing -2 into the entry makes a panel built later show the task as taken.
        addClaim(claim, {.message = "CS_REWARD_OPERATE_TASK",
                            .content = {{"activityCode", activity.code}, {"code", task}},
                            .reward = rewardOf(row),
                            .success = [code = activity.code] { countReady(code, -1); },
                            .taken = [this, task] { activity.taskInfo[task] = -2; }});
    }

    // Sharing finishes a task but doesn't claim it, so one more reward is ready. The present
    // screen is left afterwards.
    void share(int task) {
        const int code = activity.code;
        submit({.message = "CS_FACEBOOK_SHARE",
            .content = {{"activityCode", code}, {"code", task}},
            .success = [code](const Value&) { countReady(code, 1); },
            .screen = on(this, [](const Value&) { director().pop(); })});
    }
};
// The range is wide on purpose: a panel with a narrower one inside it goes first.
const PanelFor<Operations> codes(100'001, 999'999);
}  // namespace
