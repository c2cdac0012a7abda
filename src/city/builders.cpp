// The two hammers: what the builders do, and the ways to their work.
#include "city/scene.h"
#include "engine/action.h"
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/timeline.h"
#include "link/request.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/guide.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/worker.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/popups/tip.h"

using proxy::workerProxy;

namespace {
// Drives one hammer button as a child of it. Each tick refresh() works out the state from the
// worker's times; setPose() and showFree() then touch the nodes only when something has changed,
// and tapped() acts on what was last shown.
class Hammer : public Node {
public:
    Hammer(Node& button, bool isHired)
        : button(button),
          isHired(isHired),
          look(button.find("img_hammer")),
          bar(button.find<RadialBar>("progress")),
          time(button.find<Text>("txt_time")) {
        press(button, [this] { tapped(); });
        keepTicking(*this, [this] { refresh(); });
    }

private:
    // None is only the starting value: it makes the first setPose() count as a change.
    enum class Pose { None, Idle, Busy, NotHired };

    const Worker* worker() const { return isHired ? workerProxy.getGoldWorker() : workerProxy.getNormalWorker(); }

    void refresh() {
        const int64_t now = proxy::now();
        const Worker* worker = this->worker();
        // The hired builder is there only until exceedTime; the other one needs no such term.
        const bool isThere = worker && (!isHired || worker->exceedTime > now);
        const int64_t left = isThere ? worker->workEndTime - now : 0;
        const bool isBusy = left > 0;

        setPose(!isThere ? Pose::NotHired : isBusy ? Pose::Busy : Pose::Idle);
        // The share of the time gone by: started at 1000, ending at 5000, at 2000 it is 25.
        bar.setPercent(
            isBusy ? 100 * float(now - worker->startTime()) / float(worker->workEndTime - worker->startTime()) : 0);
        // Busy, the clock shows what is left of the work; idle, a hired builder shows what is left
        // of his hire. Otherwise it is 0 and the clock's plate is hidden.
        int64_t shown = isBusy ? left : isThere && isHired ? worker->exceedTime - now : 0;
        time.setText(clockText(shown));
        button.find("img_time").setVisible(shown > 0);
        showFree(isBusy && left <= proxy::buffProxy.getBuildFreeTime());
    }

    void setPose(Pose wanted) {
        // Called on every tick, so an unchanged pose must return here, or the animations would
        // start over each time.
        if (std::exchange(pose, wanted) == wanted) return;
        look.stopActions();
        // A stopped action leaves the hammer wherever it was, tilted or enlarged, so both are set
        // back before the next one starts.
        look.setRotation(0);
        look.setScale(0.8f);
        if (sleeper) sleeper->remove();
        if (isHired) button.find("node_idleEffect").setVisible(pose == Pose::NotHired);
        if (pose == Pose::Busy) {
            // Two strikes of 0.2 seconds and a rest of 0.8 make a round of 1.2 seconds.
            auto strike = sequence(rotateTo(0.1, 30), rotateTo(0.1, 0));
            look.run(forever(sequence(repeat(2, std::move(strike)), delay(0.8))));
        } else if (pose == Pose::Idle) {
            look.run(forever(sequence(scaleTo(1, 1), scaleTo(1, 0.8f))));
            Node& node = button.add(Layout::loadNode("city/sleeping.csb"));
            node.setPosition(38, 32);
            node.setScale(0.8f);
            if (node.timeline().has("0")) node.timeline().play("0", {.loop = true});
            sleeper = &node;
        }
    }

    // The last minutes of a building time are free.
    void showFree(bool isFree) {
        // The badge itself is the state: it is added when the time left drops to the free time and
        // removed when the work is over or the time left exceeds it again.
        if (bool(free) == isFree) return;
        if (!isFree) return free->remove();
        Node& badge = button.add(Layout::loadPart("layout/Scene_Main.csb", "free"));
        badge.setPosition(36, 36);
        badge.run(forever(sequence(repeat(2, sequence(scaleTo(0.1, 0.8f), scaleTo(0.1, 0.9f))), delay(0.8))));
        free = &badge;
        if (proxy::guideProxy.isLed()) return;  // he is told what to do
        auto& tip = badge.add<Tooltip>(text(4302005), 200, Tooltip::Left);
        tip.setPosition(badge.size().width + 16 + tip.size().width / 2, badge.size().height / 2);
        tip.setScale(0);
        // One round lasts 17 seconds: the tip is fully open for 3 of them and closed for 13.
        tip.run(forever(sequence(delay(3), scaleTo(0.5, 1), delay(3), scaleTo(0.5, 0), delay(10))));
    }

    void tapped() {
        const Worker* worker = this->worker();
        // The badge takes precedence over the pose. It is put up only for a busy worker, whose
        // building goes along in the notice.
        if (free)
            fire(notice::ON_HAMMER_FREE_CLICK,
                {{"id", worker->id}, {"buildingId", worker->buildingId}, {"buildingCode", worker->buildingCode}});
        else if (pose == Pose::NotHired) hireBuilder();
        else goToWork(isHired ? 2 : 1);
    }

    Node& button;
    const bool isHired;
    Node& look;
    RadialBar& bar;
    Text& time;
    Pose pose = Pose::None;
    // Nowhere reset by hand: the tests on them count on a Weak turning empty once its node is
    // removed.
    Weak<Node> sleeper, free;
};
}  // namespace

// The server picks the place to build; a reply without a location opens the city with noSite.
void goToWork(int builder) {
    Request::send("CS_BUILDING_BUILD_GUIDE", {{"item", builder}},
        {.screen = [](const Value& reply) { openCity({.site = int(reply["location"].num(noSite))}); }});
}

void hireBuilder() {
    constexpr int PRICE = 250;
    submit({.question = text(102296),
        .button = text(102174),
        .price = PRICE,
        .message = "User_Buy_Worker",
        .content = {{"num", 1}}});
}

void addBuilders(Node& layout) {
    for (auto [name, isHired] : {std::pair{"hammer1", false}, {"hammer2", true}}) {
        Node& button = layout.find(name);
        // The hammer belongs to the button it refers to, so its references into the button last as
        // long as it does.
        button.add<Hammer>(button, isHired);
    }
}
