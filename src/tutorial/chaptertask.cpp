// The tasks of the present chapter: how far each is, the way to it, its reward and that of the whole.
#include "engine/bars.h"
#include "engine/listview.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/user.h"
#include "tutorial/chapter.h"
#include "ui/captions.h"
#include "ui/cells/items.h"
#include "ui/cells/mission.h"
#include "ui/doors/alliance.h"
#include "ui/doors/events.h"
#include "ui/doors/lord.h"
#include "ui/dye.h"
#include "ui/effects/effects.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"

using proxy::userProxy;

namespace {
// A step below 0 is a state and no longer a count.
struct ChapterTask : Mission {  // its step is -2 once the reward is claimed
    int64_t exp = 0;
    bool isClaimed() const { return step == -2; }
    bool isDone() const { return step < 0; }
};

// One row of the list, named by the code of its task.
class TaskLine : public FormNode {
public:
    explicit TaskLine(const ChapterTask& task) : FormNode("layout/Node_Guide.csb") {
        setName(std::to_string(task.code));
        auto& row = task.row();
        showIcon(*this, row);
        setTexts(
            *this, {{"txt_task", titleOf(row)},
                       {"txt_steps", "(" + shareText(task.isDone() ? row.para2 : task.step, row.para2) + ")"},
                       {"txt_exp", number_format(task.exp)}, {"task_lj", text(task.isComplete() ? 133005 : 101270)}});
        find("exp").setVisible(task.exp);
        if (task.isDone()) find<Image>("link").setPicture("ui/kit/round_green.png");
        if (task.isComplete()) dye(button, "green");
        showClaimed(task.isClaimed());
    }
    // Also called after a claim, so that the row changes without the list being loaded again.
    void showClaimed(bool isClaimed) {
        find("build_subinterface_ye").setVisible(isClaimed);
        button.setVisible(!isClaimed);
    }

    // Found once the base has loaded the layout and before the body of the constructor, which
    // already uses it.
    Button& button = find<Button>("task_lj");
};

// load() asks the server, show() fills the window from the reply and showTasks() builds the rows.
// A row's button claims its reward or leads to the task; the button below claims that of the whole
// chapter. When the state in the user's data changes, everything is asked for anew.
class LayerNewGuideTask : public FormPopup {
public:
    explicit LayerNewGuideTask(Vec2 from) : FormPopup("layout/Layer_NewGuide_Task.csb"), from(from) {
        setTaps(layout, {{"btn_close", [this] { shrink(); }, "sound53"},
                            {"receiveall_btn", [this] { claimChapter(); }, "sound52"}});
        fadeInMoveForm(layout, from);
        load();
        keep(*this, [this] {
            if (userProxy.getCapitalInfo()["state"].num() != state) load();
        });
    }

    void onBack() override {}  // only its button and a tap beside it close it

private:
    void shrink() {
        fadeOutMoveForm(layout, from, [this] { remove(); });
    }

    void load() {
        // Noted before the request goes out, so that the check in keep() finds no difference and
        // doesn't ask again for the same state.
        state = userProxy.getCapitalInfo()["state"].num();
        // showNext() hides the window while the next chapter is announced, and this brings it
        // back.
        layout.setVisible(true);
        Alert::showLoading(this);
        Request::send("New_Guide_Mission", {}, {.success = applyReply, .screen = on(this, [this](const Value& reply) {
                                                    // A reply without the chapter leaves the window as
                                                    // it was.
                                                    if (reply["capitalInfo"]) show(reply);
                                                })});
    }

    void show(const Value& reply) {
        const Value info = reply["capitalInfo"];
        state = info["state"].num();
        // This -2 is the state of the chapter; in a task the same number means claimed.
        const bool isLocked = state == -2;
        const int64_t done = reply["indexInt"].num(), total = reply["totalInt"].num();
        chapter = int(info["code"].num());
        // The code is the id of the chapter's name, which serves as the text below; the picture
        // goes by the number from 1.
        layout.find<Image>("img_chapter").setPicture(pictureOfChapter(chapterNamed(chapter)));
        setTexts(layout, {{"txt_name", chapter}, {"txt_story", int(info["desc"].num())},
                             {"jindu", fmt::format("{}: {}/{}", text(109003), done, total)},
                             {"txt_unlock", text(109288, reply["unlocklv"].num(), done)}});
        layout.find("progress").setVisible(!isLocked);
        layout.find<Bar>("bar_jindu").setPercent(100 * float(done) / float(total));
        layout.find("Panel_task").setVisible(!isLocked);
        layout.find("Panel_lockdetail").setVisible(isLocked);
        // A locked chapter shows its prizes on the other panel and has no list.
        showItems(layout.find(isLocked ? "next_prizes" : "prizes"), itemsOf(reply["rewards"]));
        if (!isLocked) showTasks(reply["missions"]);
    }

    void showTasks(const Value& missions) {
        std::vector<std::pair<std::string, ChapterTask>> tasks;
        // The missions are a list of maps from code to task; they are made flat here.
        for (Value each : missions)
            for (auto [code, task] : each.members())
                tasks.push_back(
                    {std::string(code), {{int(toNumber(code)), int(task["state"].num())}, expOf(task["reward"])}});
        // Sorts by the code as text. The projection returns a reference, which saves copying
        // strings for the comparisons.
        std::ranges::sort(
            tasks, {}, [](auto& task) -> auto& { return task.first; });

        list.clear();
        for (auto& [code, task] : tasks) {
            auto& line = list.addRow<TaskLine>(task);
            // Tells the first and the last row by their address, so the loop must go by reference.
            // A single task gets neither line.
            line.find("line_top").setVisible(&task != &tasks.front().second);
            line.find("line_bottom").setVisible(&task != &tasks.back().second);
            line.button.setPress({.slack = 20, .sound = "sound52"});
            // The task is copied, because the vector is gone by the time of a tap; the row belongs
            // to the list and is only referred to.
            line.button.onTap([this, &line, task = task] {
                if (task.isComplete()) return claim(task, line);
                goToMission(task.code);
                close();
            });
        }
        evenOut(list, "txt_task");
        // Claimed tasks count as well as those that still wait for it.
        const bool isReady = std::ranges::all_of(tasks, [](auto& task) { return task.second.isDone(); });
        auto& button = layout.find<Button>("receiveall_btn");
        button.setTitle(text(isReady ? 133005 : 172025));
        button.setEnabled(isReady);
    }

    static int64_t expOf(const Value& reward) {
        // Takes the first amount, whatever its kind; without a reward it is 0.
        for (auto [kind, amount] : reward.members()) return amount.num();
        return 0;
    }

    void claim(const ChapterTask& task, TaskLine& line) {
        Alert::showLoading(this);
        // Shared by the two steps below: store fills it and show reads it afterwards.
        auto gains = std::make_shared<Items>();
        // The experience is noted when the request is made, since the gain is the difference from
        // it.
        auto store = [gains, before = userProxy.getWholeExp()](const Value& reply) {
            for (auto& each : RESOURCES)
                if (const int64_t gained = userProxy.setStock(each, reply[each.key]); gained > 0)
                    gains->push_back(itemOf(each.key, gained));
            for (Value tool : reply["tools"]) gains->push_back(goodsItem(int(tool["code"].num()), tool["num"].num()));
            applyWithLevel(reply.with("tools", {}));  // these are gains, not the bag
            // Must come after applyWithLevel(), which brings the new experience in; before that
            // the difference would be missing. It goes to the front of the list.
            if (const int64_t exp = userProxy.getWholeExp() - before; exp > 0)
                gains->insert(gains->begin(), itemOf("exp", exp));
            for (Value tool : reply["tools"]) proxy::goodsProxy.addGoods(countsOf(tool));
        };
        auto show = [this, gains, &line](const Value& reply) {
            line.showClaimed(true);
            showWinnings(*gains, {.landed = reply["tools"] ? showNext(reply) : nullptr});
        };
        // Only show is bound to the row by on(); store stands on its own, because the goods have
        // to be booked whether or not the row is still there.
        Request::send(
            "CS_GET_GUILD_REWARD_ONE", {{"missionCode", task.code}}, {.success = store, .screen = on(&line, show)});
    }
    // Turns a code and a number into the form that addGoods() is given: code 5 and number 2 become
    // {"5": 2}.
    static Value countsOf(const Value& tool) { return Value::map({{tool["code"].text(), tool["num"]}}); }

    // The next chapter, if that was the last task of this one.
    std::function<void()> showNext(const Value& reply) {
        const int next = int(reply["capital"].num());
        // An empty function means that nothing is to follow.
        if (next == reply["total"].num()) return {};
        return on(this, [this, next] {
            layout.setVisible(false);
            // The next chapter is loaded when its announcement goes away, be it by itself or by a
            // tap.
            cls::LayerNewGuideChapter.show(chapterNamed(next), next, on(this, [this] { load(); }));
        });
    }

    void claimChapter() {
        Alert::showLoading(this);
        // Sends the code that the last reply gave, so show() must have run before.
        Request::send("CS_GET_GUILD_REWARD", {{"capital", chapter}},
            {.success =
                    [](const Value& reply) {
                        proxy::goodsProxy.addGoods(reply["addTools"]);
                        applyWithLevel(reply);
                        // 0 means that the chapter doesn't change.
                        if (int next = int(reply["capitalChange"].num())) proxy::guideProxy.setChapterStep(next);
                    },
                .screen = on(this, [this](const Value& reply) {
                    // Goes at once, without shrinking, to make room for the rewards.
                    remove();
                    cls::LayerNewGuideReward.push(reply["rewards"]);
                })});
    }

    const Vec2 from;  // it grows out of that point and shrinks back to it
    // The code of the chapter, not its number from 1.
    int chapter = 0;
    int64_t state = 0;  // as it was asked for
    ListView& list = layout.find<ListView>("list");
};
}  // namespace

static const bool opened = cls::LayerNewGuideTask.opens<LayerNewGuideTask>();
