// Seven days, each with tasks and a chest that opens once they are done.
#include "engine/bars.h"
#include "engine/listview.h"
#include "model/building.h"
#include "model/goods.h"
#include "model/hero.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/cells/herocard.h"
#include "ui/cells/prizes.h"
#include "ui/doors/events.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/popups/listpopup.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

namespace {
constexpr int DAYS = 7;

// completeValue1 is the number of steps to reach, completeValue2 the place where btn_go leads.
struct DayTask {
    int name = 0, state = 0, completeValue1 = 0, completeValue2 = 0;  // state: steps, or -1
    FIELDS(name, state, completeValue1, completeValue2)
    bool isDone() const { return state < 0 || state >= completeValue1; }
    // A negative state counts as all steps: with -1 and a target of 5 the row shows 5 of 5.
    int steps() const { return state < 0 ? completeValue1 : state; }
};

struct Chest {
    int day = 0;
    Value gifts;  // counts by item, also "open" and "addHero"
    bool isToday = false, isFull = false, isTaken = false;
    int hero() const { return int(gifts["addHero"].num()); }
    // "open" and "addHero" are no item codes, so they are taken out before itemsOf turns the rest
    // into goods.
    Value goods() const {
        std::vector<Value::Member> goods;
        for (auto [key, count] : gifts.members())
            if (key != "open" && key != "addHero") goods.emplace_back(key, count);
        return Value::map(goods);
    }
};

class LayerNewHebdoDialog : public ListPopup {
public:
    LayerNewHebdoDialog(const Chest& chest, std::function<void()> claimed)
        : ListPopup(text(133219, chest.day)), chest(chest), claimed(std::move(claimed)) {
        if (chest.hero()) addGoods(list, {heroItem(chest.hero())});
        addGoods(list, itemsOf(chest.goods()));
        tellNone();
        // A chest can be claimed on its own day, with all tasks done, and once. The title follows
        // the same order: taken comes first, then ready to claim, then not yet.
        const bool canClaim = chest.isToday && chest.isFull && !chest.isTaken;
        button = &addButton(chest.isTaken ? 101226 : canClaim ? 133005 : 133006, [this] { ask(); });
        button->setEnabled(canClaim);
        fit();
    }

private:
    // He who has the hero in another grade is told; the chest stays.
    void ask() {
        // This stands before the submit, so that no request goes out and the chest can still be
        // claimed later.
        if (chest.hero() && proxy::heroProxy.ownsHero(chest.hero())) return Alert::tell(text(172005));
        submit({.message = "CS_SEVENDAY_REWARD",
            .content = {{"numberOfDay", chest.day}},
            .screen = on(this, [this](const Value&) {
                // chest is constant and keeps isTaken as it was at the opening. The disabled
                // button is what stops a second claim in this popup; claimed then tells the screen
                // behind it.
                button->setTitle(text(101226));
                button->setEnabled(false);
                showWinnings(itemsOf(chest.goods()));
                claimed();
            })});
    }

    const Chest chest;
    const std::function<void()> claimed;
    Button* button;
};

class LayerNewHebdo : public ScreenLayer {
public:
    LayerNewHebdo() : ScreenLayer("layout/Layer_New_Hebdo.csb", 133218, {.resources = false, .help = 105762}) {
        for (int day = 1; day <= DAYS; ++day) {
            auto& button = layout.find<Button>(fmt::format("day_{}", day));
            setTexts(button, {{"txt_day", text(133219, day)}});
            button.onTap([this, day] { open(day); });
        }
        keepTicking(*this, [this] {
            setTexts(
                layout, {{"txt_clock", text(105259) + SystemProxy::formatDate(get_timezone_offset(proxy::now()))}});
        });
        // While today is 0 no reply has been shown and the request goes out unchecked. Later, a
        // login after the seven days are over closes the screen instead of asking again.
        keep(*this, {notice::LOGGED_IN_AGAIN}, [this] {  // each day has its own
            if (today && !proxy::userProxy.isOpenSevenTask()) return close();
            submit(
                {.message = "CS_SEVENDAY_TASK_INFO", .screen = on(this, [this](const Value& reply) { show(reply); })});
        });
    }

private:
    void show(const Value& reply) {
        const int day = int(reply["numberOfDay"].num());
        // exchange stores the new day and gives back the old one. Going from day 3 to day 4 drops
        // the mark of the claimed chest, which belonged to day 3; a second reply on the same day
        // keeps it.
        if (std::exchange(today, day) != day) hasClaimed = false;
        chests = reply["rewardList"];
        fill(tasks, reply["taskList"]);
        for (int day = 1; day <= DAYS; ++day) {
            // The day of the loop hides the one above, so the comparison has to be with the member
            // today. Days count from 1, the chests in the reply from 0.
            layout.find(fmt::format("day_{}/img_today", day)).setVisible(day == today);
            if (chests[day - 1]["open"].num()) showOpen(day);
        }
        auto& list = layout.find<ListView>("list");
        list.refill([&] {
            for (auto& task : tasks) addTask(list, task);
        });
    }

    void showOpen(int day) { layout.find<Image>(fmt::format("day_{}/img_chest", day)).setPicture("activity/xzk.png"); }

    void addTask(ListView& list, const DayTask& task) {
        Node& row = list.addRow<FormNode>("layout/Layer_New_Hebdo.csb", "task");
        setTexts(row, {{"txt_name", text(task.name, task.completeValue1)},
                          {"txt_steps", shareText(task.steps(), task.completeValue1)}});
        // The target is raised to at least 1 to avoid a division by zero. 3 steps of 4 give 75.
        row.find<Bar>("bar").setPercent(100 * float(task.steps()) / float(std::max(1, task.completeValue1)));
        row.find("btn_go").setVisible(!task.isDone());
        row.find("img_done").setVisible(task.isDone());
        // The number is copied into the handler, so the tap does not depend on an entry of tasks,
        // which the next reply fills anew.
        setTaps(row, {{"btn_go", [this, where = task.completeValue2] { go(where); }}});
    }

    void go(int where) {  // 0 the world, 1 nowhere, else a building
        close();
        if (where == 0) openWorld();
        else if (where != 1) openCity({.site = proxy::buildingProxy.siteFor(where)});
    }

    void open(int day) {
        // Before the first reply there are neither chests nor tasks to judge by, so a short
        // message takes the place of the popup.
        if (!today) return Toast::show(text(101225));
        const Value gifts = chests[day - 1];
        // A claim does not change chests, which still hold what the server told before. hasClaimed
        // fills that gap, and for today's chest alone.
        const bool isToday = day == today, isTaken = gifts["open"].num() == 1 || (isToday && hasClaimed);
        // isFull is worked out from today's tasks whichever day was tapped; the popup does no harm
        // with it, as it also asks for isToday. A coming day is not shown as taken: with today at
        // 4, day 5 gets isTaken false even if its "open" is 1.
        showPopup<LayerNewHebdoDialog>(
            Chest{day, gifts, isToday, std::ranges::all_of(tasks, &DayTask::isDone), isTaken && day <= today},
            on(this, [this, day] {
                hasClaimed = true;
                showOpen(day);
            }));
    }

    int today = 0;  // until the server has told it
    // Whether today's chest was claimed on this screen since the day last changed.
    bool hasClaimed = false;
    Value chests;
    std::vector<DayTask> tasks;
};
const bool opened = cls::LayerNewHebdo.opens<LayerNewHebdo>();
}  // namespace
