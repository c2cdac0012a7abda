// The day's quests as a screen of their own. A finger shows the first chest that can be opened.
#include "engine/image.h"
#include "engine/scroll.h"
#include "link/request.h"
#include "lord/mission.h"
#include "model/missions.h"
#include "ui/doors/events.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::dailyRewardProxy;

namespace {
class SceneDailyReward : public Screen {
public:
    explicit SceneDailyReward(bool fromEvents)
        : Screen("layout/Layer_DailyReward.csb", 133190), fromEvents(fromEvents) {
        // Chests and quests come from addDailyQuests(); this class adds only the finger and the
        // way back.
        addDailyQuests(layout);
        keep(*this, [this] { point(); });
        Request::send("Get_DailyReward_Info", {}, {.success = applyReply});
    }
    void onKeyBack() override {
        Screen::onKeyBack();
        if (fromEvents) cls::SceneDailyActivity.push();
    }

private:
    // The number 0 stands for no chest. Since pointedAt also starts at 0, nothing happens until a
    // chest can be opened.
    void point() {
        const auto open = dailyRewardProxy.getFinishDailyReward();
        const int first = open.empty() ? 0 : open.front();
        // The exchange stores the new chest and gives back the former one; if they are equal, the
        // finger keeps moving undisturbed.
        if (std::exchange(pointedAt, first) == first) return;
        if (finger) finger->remove();
        Node* box = layout.seek(fmt::format("dailyboxbg_{}", first));
        if (!box) return;
        finger = box->add<Image>("icon/icon_goldfinger.png");
        finger->setScale(0.6f);
        finger->setPosition(box->size().width / 2 + 44, box->size().height / 2 - 20);
        // The two moves cancel out, so the finger does not drift however often they repeat.
        finger->run(forever(sequence(moveBy(0.5, {-16, 16}), moveBy(0.5, {16, -16}))));
        auto& strip = layout.find<ScrollView>("strip");
        constexpr float FROM_LEFT = 300;
        // From the fifth chest on the strip is scrolled: a chest at x = 900 gives the offset 300 -
        // 900 = -600.
        if (first >= 5) strip.setOffset({FROM_LEFT - box->position().x, 0});
    }

    const bool fromEvents;
    Weak<Image> finger;
    int pointedAt = 0;
};
}  // namespace

static const bool opened = cls::SceneDailyReward.opens<SceneDailyReward>();
