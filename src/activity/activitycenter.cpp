// The events that run now.
#include "activity/centre.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/user.h"
#include "rules/events.h"
#include "ui/doors/events.h"
#include "ui/popups/alert.h"

using proxy::userProxy;

namespace {
class SceneActivityCenter : public CentreScreen {
public:
    SceneActivityCenter(int code, int page) : CentreScreen(133000) {
        Alert::showLoading(this);
        Request::send("CS_GET_ACTIVITY_INFO", {},
            {.screen = on(this, [=, this](const Value& reply) { show(reply, code, page); })});
    }

private:
    void show(const Value& reply, int code, int page) {
        std::vector<Activity> all = runningActivities(reply);
        for (auto& entry : permanentActivities()) all.push_back(entry);
        if (userProxy.isOpenSevenTask())
            all.push_back({.code = SEVEN_DAYS,
                .name = 133218,
                .icon = "ui/activity.png",
                .iconbig = "activity/sevendays.jpg",
                .beginTime = userProxy.sevenFirstLoadTime,
                .endTime = userProxy.sevenEndTime});
        std::ranges::sort(all, std::greater(), &Activity::code);
        const auto chosen = std::ranges::find(all, code, &Activity::code);
        if (chosen != all.end()) chosen->page = page;
        else if (code) return layout.find("txt_none").setVisible(true);
        // The server's time may be up to a second behind the one that is told.
        auto renew = [this] { after(this, 1, [this] { cls::SceneActivityCenter.replace(shown(), 0); }); };
        for (auto& entry : all) entry.turned = renew;
        list(std::move(all), code);
    }
};
const bool opened = cls::SceneActivityCenter.opens<SceneActivityCenter>();
}  // namespace
