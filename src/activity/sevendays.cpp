// The quests of a new lord's first seven days.
#include "activity/panel.h"
#include "activity/tasks.h"
#include "engine/listview.h"
#include "model/notices.h"
#include "model/user.h"
#include "rules/events.h"
#include "ui/cells/tabs.h"
#include "ui/keep.h"

using proxy::userProxy;

namespace {
// One quest of a day as the reply's "taskList" gives it. Its state does double duty: from 0 up it
// counts progress, below 0 it tells that the target is reached.
struct Quest {
    int code = 0, state = 0;  // steps, -1 to claim, -2 claimed
    std::string name;         // a text id
    int completeType = 0, completeValue1 = 0, completeValue2 = 0;
    Value reward;
    FIELDS(code, state, name, completeType, completeValue1, completeValue2, reward)

    std::string title() const {
        // The name is expected to be the number of a text, into which the two values are set. If
        // there is no such text, the name itself is shown.
        const int id = int(toNumber(name));
        return hasText(id) ? text(id, completeValue1, completeValue2) : name;
    }
};

class SevenDays : public ActivityPanel {
public:
    // The buttons join the tabs in the order of the days, because show() chooses tab day - 1.
    explicit SevenDays(Activity& activity) : ActivityPanel(activity, "layout/SevenDays.csb") {
        for (int day = 1; day <= DAYS; ++day) addDay(day);
        keep(*this, {notice::LOGGED_IN_AGAIN}, [this] { beginDay(); });
    }

    static void count(const Activity&, const ShowCount& show) { show(userProxy.getSevenTaskCompleteCount()); }

private:
    static constexpr int DAYS = 7;

    void addDay(int day) {
        auto& button = layout.find<Button>(fmt::format("btn_day{}", day));
        button.setTitle(text(133219, day));
        tabs.add(button);
        // A day still ahead ignores the tap. A day in quests is shown from memory without a new
        // request; another is asked for first, and its reply shows it.
        button.onTap([this, day] {
            if (day > userProxy.sevenNumberOfDay) return;
            if (quests.contains(day)) show(day);
            else load(day);
        });
    }

    // The first time, and whenever a new day opens its quests.
    void beginDay() {
        // Day 0 means there is nothing to show yet and leaves today as it was. Otherwise
        // exchange() stores the new day and hands back the old one, so a repeated call for the
        // same day stops here. When day 2 turns into 3, the locks stay on 4 to 7 and day 3 is
        // loaded.
        const int day = userProxy.sevenNumberOfDay;
        if (!day || std::exchange(today, day) == day) return;
        for (int each = 1; each <= DAYS; ++each)
            layout.find(fmt::format("btn_day{}/img_lock", each)).setVisible(each > today);
        load(today);
    }

    void load(int day) {
        submit({.message = "CS_SEVENDAY_TASK_INFO",
            .content = {{"numberDay", day}},
            .success =
                [](const Value& reply) { userProxy.sevenCompleteCount = int(reply["sevenCompleteCount"].num()); },
            .screen = on(this, [this](const Value& reply) {
                // The day is taken from the reply, not from the argument, so the quests are stored
                // under the day they were sent for. The map of counts covers other days too, which
                // lets their badges be set before they are opened.
                const int day = int(reply["numberOfDay"].num());
                fill(quests[day], reply["taskList"]);
                for (auto [of, count] : reply["sevenCompleteMap"].members())
                    ready[int(toNumber(of))] = int(count.num());
                show(day);
                countAnew();
            })});
    }

    void show(int day) {
        tabs.choose(day - 1);
        layout.find<ListView>("list").clear();
        // Quests to claim come first, then those under way, then the claimed ones, and by code
        // within a group. Codes 5 (claimed), 7 (at step 3) and 9 (to claim) end up as 9, 7, 5.
        auto order = [](const Quest& quest) {
            return std::pair(quest.state == -1 ? 0 : quest.state == -2 ? 2 : 1, quest.code);
        };
        // Sorting has to come before the rows are added: each row keeps a reference to its
        // element, and a later sort would put another quest under it.
        std::ranges::sort(quests[day], {}, order);
        for (auto& quest : quests[day]) addQuest(day, quest);
        showReady();
    }

    void addQuest(int day, Quest& quest) {
        // A negative state has no count of steps, so the full target stands in: state 3 of 10
        // reads 3/10, while -1 and -2 read 10/10.
        const int target = quest.completeValue1;
        addClaim({.title = quest.title(),
                     .progress = progressOf(quest.state < 0 ? target : quest.state, target),
                     .state = claimState(quest.state),
                     .go = [type = quest.completeType, value = quest.completeValue2] { goToTask(type, value); }},
            {.message = "CS_SEVENDAY_REWARD",
                .content = {{"taskCode", quest.code}},
                .reward = quest.reward,
                .success = [] { userProxy.sevenCompleteCount = std::max(0, userProxy.sevenCompleteCount - 1); },
                .taken =
                    [this, day, &quest] {
                        // The change is made in memory, so coming back to this day sorts the quest
                        // to the end without a request. Until then the row keeps its place, as
                        // only the badges are set here. The total in userProxy is lowered
                        // separately, in success.
                        quest.state = -2;
                        if (ready[day] > 0) --ready[day];
                        showReady();
                    }});
    }

    void showReady() {
        for (auto& [day, count] : ready) setBadge(layout.find(fmt::format("btn_day{}", day)), count);
    }

    // The start value equals no day, so the first call of beginDay() with a day gets through.
    int today = -1;
    Tabs tabs;
    std::map<int, std::vector<Quest>> quests;  // by day, as far as they have been asked for
    std::map<int, int> ready;                  // to claim, by day
};
const PanelFor<SevenDays> code(SEVEN_DAYS);
}  // namespace
