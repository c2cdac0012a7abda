// The day's quests as a screen of their own. A finger shows the first chest that can be opened.
#include "engine/image.h"
#include "engine/scroll.h"
#include "link/request.h"
#include "lord/mission.h"
#include "model/missions.h"
#include "model/notices.h"
#include "ui/doors/events.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::dailyRewardProxy;

namespace {
class SceneDailyReward : public Screen {
public:
    explicit SceneDailyReward(bool fromEvents)
        : Screen("layout/Layer_DailyReward.csb", 133190), fromEvents(fromEvents) {
        addDailyQuests(layout);
        keep(*this, {notice::UPDATE_DAILYREWARD_BOX_STATE}, [this] { point(); });
        Request::send(
            "Get_DailyReward_Info", {}, {.success = [](const Value& reply) { applyReply(reply, {"dailyEvents"}); }});
    }
    void onKeyBack() override {
        Screen::onKeyBack();
        if (fromEvents) cls::SceneDailyActivity.push();
    }

private:
    void point() {
        if (finger) finger->remove();
        const auto open = dailyRewardProxy.getFinishDailyReward();
        Node* box = open.empty() ? nullptr : layout.seek(fmt::format("dailyboxbg_{}", open.front()));
        if (!box) return;
        finger = box->add<Image>("icon/icon_goldfinger.png");
        finger->setScale(0.6f);
        finger->setPosition(box->size().width / 2 + 44, box->size().height / 2 - 20);
        finger->run(forever(sequence(moveBy(0.5, {-16, 16}), moveBy(0.5, {16, -16}))));
        auto& strip = layout.find<ScrollView>("strip");
        constexpr float FROM_LEFT = 300;
        if (open.front() >= 5) strip.setOffset({FROM_LEFT - box->position().x, 0});
    }

    const bool fromEvents;
    Weak<Image> finger;
};
}  // namespace

static const bool opened = cls::SceneDailyReward.opens<SceneDailyReward>();
