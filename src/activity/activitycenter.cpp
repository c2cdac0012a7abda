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
        ask([=, this](const Value& reply) { show(reply, code, page); });
    }

private:
    void ask(std::function<void(const Value& reply)> then) {
        Request::send("CS_GET_ACTIVITY_INFO", {}, {.screen = on(this, std::move(then))});
    }

    // The seven days' entry names its pictures in full, as it doesn't go through namePictures().
    static std::vector<Activity> entriesOf(const Value& reply) {
        std::vector<Activity> all = runningActivities(reply);
        for (auto& entry : permanentActivities()) all.push_back(entry);
        if (userProxy.isOpenSevenTask())
            all.push_back({.code = SEVEN_DAYS,
                .name = 133218,
                .icon = "ui/activity.png",
                .iconbig = "activity/sevendays.jpg",
                .beginTime = userProxy.sevenFirstLoadTime,
                .endTime = userProxy.sevenEndTime});
        // Highest code first, whichever of the three sources an entry came from.
        std::ranges::sort(all, std::greater(), &Activity::code);
        return all;
    }

    void show(const Value& reply, int code, int page) {
        std::vector<Activity> all = entriesOf(reply);
        const auto chosen = std::ranges::find(all, code, &Activity::code);
        // Only the chosen entry takes the page. A code that isn't found ends here with the note
        // and no list, while code 0 goes on and list() picks the first entry.
        if (chosen != all.end()) chosen->page = page;
        else if (code) return layout.find("txt_none").setVisible(true);
        fill(std::move(all), code);
    }

    void fill(std::vector<Activity> all, int code) {
        // Set on each fill, since a renewal brings new entries that have no callback yet.
        for (auto& entry : all) entry.turned = [this] { renew(); };
        list(std::move(all), code);
    }

    // An event has begun, ended or come to its next stage: all is shown anew, once the server knows of it, too.
    void renew() {
        // Several entries may turn in the same second; one waiting request serves them all.
        if (renewal.running()) return;
        renewal = after(this, 1, [this] {
            ask([this](const Value& reply) {
                // An event that ended moments ago but is still in the reply means the server lags.
                // With an endTime of 50'000 an answer at second 52 leads to another request, one
                // at second 60 is taken as it is.
                for (auto [key, record] : reply["activity"].members())
                    if (hasJustPassed(record["endTime"].num() / 1000)) return renew();
                fill(entriesOf(reply), shown());
            });
        });
    }

    Timer renewal;
};
const bool opened = cls::SceneActivityCenter.opens<SceneActivityCenter>();
}  // namespace
