// What the lord should do next, the way there, and the reward.
#include "city/scene.h"
#include "engine/button.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/timeline.h"
#include "model/missions.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/cells/mission.h"
#include "ui/doors/lord.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"

using proxy::missionsProxy;
using proxy::userProxy;

namespace {
// Shows the chapter's task, else a finished mission to claim, else the recommended one. refresh()
// chooses what to display and tapped() chooses again from the proxies, so both must keep the same
// order or a tap would do something other than the tip says. toggle() and celebrate() both animate
// the scale of the tip, and each stops the running actions before it starts its own.
class TaskTip : public Node {
public:
    explicit TaskTip(Node& layout)
        : tip(layout.find("img_task")),
          title(tip.find<Text>("txt_tip")),
          done(tip.find<Text>("txt_tip_reward")),
          claim(tip.find("txt_claim")),
          chapter(layout.find("btn_chapter")),
          fold(layout.find("btn_taskTip")) {
        listen(this, notice::GET_REWARD, [this](const Value&) { celebrate(); });
        keep(*this, [this] { refresh(); });
        press(tip, [this] { tapped(); });
        setTaps(layout, {{"btn_task", [] { cls::SceneTask.push(); }, "sound52"}, {"btn_taskTip", [this] { toggle(); }},
                            {"btn_chapter", [this] { openChapter(chapter); }}});
    }

private:
    void refresh() {
        constexpr int LOCKED = -2;
        chapter.setVisible(userProxy.getCapitalInfo()["state"].num() == LOCKED);
        const bool isChapter = userProxy.isShowCapitalInfo();
        // While a chapter is shown, complete stays null, so finished missions wait and the claim
        // label is hidden.
        auto* complete = isChapter ? nullptr : missionsProxy.getFirstComplete();
        const int next = userProxy.getRecommendedMission().code;
        // Without chapter, finished mission or recommendation (code 0) there is nothing to say,
        // and the fold button goes with the tip.
        for (Node* part : {&tip, &fold}) part->setVisible(isChapter || complete || next);
        title.setVisible(!complete);
        done.setVisible(complete);
        claim.setVisible(complete);
        if (complete) return done.setText(titleOf(complete->row()));
        if (!isChapter) return title.setText(next ? titleOf(config::taskConfig[next]) : "");
        auto& task = userProxy.getCapitalInfo();
        // The field state serves twice: -2 brings up the chapter button above, and here it is the
        // progress towards total.
        title.setText(fmt::format("{} {} ({})", text(int(task["index"].num())), text(int(task["code"].num())),
            shareText(task["state"].num(), task["total"].num())));
    }

    void toggle() {
        isOpen = !isOpen;
        tip.stopActions();
        // Only the width changes. Any action still running was stopped first, so two quick taps
        // don't leave two scalings at odds.
        tip.run(eased(isOpen ? ease::backOut : ease::backIn, scaleTo(0.2, isOpen ? 1 : 0, 1)));
    }

    void tapped() {
        if (userProxy.isShowCapitalInfo()) return openChapter(tip);
        if (auto* mission = missionsProxy.getFirstComplete()) {
            // The flag falls in the callback given to claimMission; until then further taps claim
            // nothing.
            if (!std::exchange(isAsking, true)) claimMission(*mission, on(this, [this] { isAsking = false; }));
        } else if (int next = userProxy.getRecommendedMission().code) {
            goToMission(next);
        }
    }

    static void openChapter(const Node& from) {
        cls::LayerNewGuideTask.show(from.toWindow({from.size().width / 2, from.size().height / 2}));
    }

    void celebrate() {
        // Hangs on the tip's parent, so the scaling of the tip doesn't distort the effect.
        Node& effect = tip.parent()->add(Layout::loadNode("city/Ren_Wu_Wan_Cheng.csb"), tip.z());
        effect.setPosition(tip.position() + Vec2{tip.size().width / 2, 0});
        effect.timeline().play("0", {.ended = [&effect] { effect.remove(); }});
        // The sequence below ends at full size and would unfold a tip that the player has folded.
        if (!isOpen) return;
        tip.stopActions();
        tip.run(sequence(scaleTo(0.3, 1, 0), delay(0.9), eased(ease::backOut, scaleTo(0.3, 1, 1))));
    }

    // Must stay declared before title, done and claim, which are looked up in it during
    // construction.
    Node& tip;
    Text &title, &done;
    Node &claim, &chapter, &fold;
    bool isOpen = true, isAsking = false;
};
}  // namespace

void addTaskTip(Node& layout) { layout.add<TaskTip>(layout); }
