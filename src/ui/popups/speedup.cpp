// Finishes the job of a building for gold, and what both ways to speed it up share.
#include "ui/popups/speedup.h"

#include "model/defense.h"
#include "model/gold.h"
#include "model/hospital.h"
#include "model/notices.h"
#include "model/study.h"
#include "model/user.h"
#include "tables/city.h"
#include "ui/cells/countdown.h"
#include "ui/doors/popups.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"

using proxy::buildingProxy, proxy::defenseProxy, proxy::healProxy, proxy::userProxy;

TimeLeft speedup::timeLeft(int64_t buildingId) {
    const Building* building = buildingProxy.getBuildingById(buildingId);
    return building ? buildingProxy.getTimeLeft(*building) : TimeLeft{};
}

// The views point to literals, so the result stays valid after the return. An unknown message
// gives an empty view.
std::string_view speedup::completeMessage(std::string_view speedUp) {
    constexpr std::pair<std::string_view, std::string_view> MESSAGES[] = {
        {"Building_Upgrade_SpeedUp", "Building_Upgrade_Complete"},
        {"Building_Training_SpeedUp", "Building_Training_Complete"},
        {"Building_Fortress_Make_SpeedUp", "Building_Fortress_Make_Complete"},
        {"Building_College_Study_SpeedUp", "Building_College_Study_Complete"},
        {"Building_Firstaid_Treat_SpeedUp", "Building_Firstaid_Treat_Complete"},
        {"CS_EQUIPMENT_MANUFACTURE_SPEEDUP", "CS_EQUIPMENT_MANUFACTURE_COMPLETE"}};
    for (auto& [begins, ends] : MESSAGES)
        if (begins == speedUp) return ends;
    return {};
}

void speedup::storeHealed(const Value& reply) {
    applyReply(reply);
    healProxy.setData(reply);
}

// Adds the difference and doesn't fill up: if the maximum goes from 1000 to 1200, the defense
// rises by 200 and earlier damage remains. The reply must have been applied before, or the new
// maximum isn't known yet.
void speedup::raiseDefense(const Building& wall) {
    if (wall.code != building::wall) return;
    defenseProxy.raise(buildingProxy.getMaxDefenseValue() - buildingProxy.getOldMaxDefenseValue());
}

// What the server says when it is done; without a screen, which may have closed by itself.
static void store(
    int64_t id, std::string_view speedUp, const Value& reply, int64_t powerBefore, const std::function<void()>& done) {
    // Read before applyReply(), which may overwrite it with the new value.
    const int64_t expBefore = userProxy.getExp();
    applyReply(reply);
    // Manufacture ends here: the reply is applied, but no notice goes out and `done` isn't called.
    if (speedUp == "CS_EQUIPMENT_MANUFACTURE_SPEEDUP") return;

    Value news{{"buildingId", id}, {"message", speedup::completeMessage(speedUp)}};
    if (speedUp == "Building_College_Study_SpeedUp") {
        proxy::studyProxy.setAfterStudy(reply);
    } else if (speedUp == "Building_Firstaid_Treat_SpeedUp") {
        speedup::storeHealed(reply);
        healProxy.justHealed = true;
    } else if (speedUp == "Building_Upgrade_SpeedUp") {
        // Looked up after the reply has been applied, and it may be missing; then the toast and
        // the defense are left out, but the notice still goes out.
        if (const Building* upgraded = buildingProxy.getBuildingById(id)) {
            Toast::show(text(102116, text(config::tempBuilding[upgraded->code].name)));
            speedup::raiseDefense(*upgraded);
        }
        // Old and new values travel together, since whoever hears the notice can no longer ask the
        // proxies for the old ones.
        news = news.with("info",
            {{"exp", reply["exp"]}, {"preExp", expBefore}, {"force", reply["force"]}, {"preForce", powerBefore}});
    }
    fire(notice::SPEED_UP, news);
    if (done) done();
}

// Sets callbacks.success itself, so one passed in by the caller is lost; callers use the other
// callbacks or `done`. The lambda keeps `speedUp` as a view, so the text behind it must outlive
// the request, as a literal does.
void speedup::buy(int64_t buildingId, std::string_view speedUp, int64_t cost, std::function<void()> done,
    Request::Callbacks callbacks) {
    // A push may tell his new power before the reply does.
    callbacks.success = [=, power = userProxy.getPower()](
                            const Value& reply) { store(buildingId, speedUp, reply, power, done); };
    Request::send(speedUp, {{"id", buildingId}, {"cost", cost}}, std::move(callbacks));
}

namespace {
// Shows the time left and its price in gold, both renewed as the countdown runs. The price shown
// last is the one that speedUpTask() sends.
class PopupSpeedUp : public FormPopup {
public:
    PopupSpeedUp(int64_t buildingId, std::function<void()> done)
        : FormPopup("layout/Layer_SpeedUp.csb"), id(buildingId), done(std::move(done)) {
        const TimeLeft left = speedup::timeLeft(id);
        // The job may have ended before the popup opened. It then closes unseen, before any button
        // or countdown is set up.
        if (left.seconds <= 0) {
            closeUnseen();
            return;
        }
        message = left.speedUp;
        setTexts(layout, {{"txt_name", 104903}, {"text_info", 102283}, {"text_speedUp", 104903}});
        setTaps(layout, {{"btn_speedUp", [this] { speedUpTask(); }}});
        // Runs showTime() again when the state changes, so that a shortened job gets a new end.
        keep(*this, [this] { showTime(); });  // an ally may help meanwhile
    }

private:
    void showTime() {
        // The countdown wants a moment and not a duration, so the seconds left are added to the
        // present time.
        countdown(layout.find<Text>("text_timer"), {.end = proxy::now() + speedup::timeLeft(id).seconds,
                                                       .write = [this](int64_t seconds) { return write(seconds); },
                                                       .ended = [this] { close(); }});
    }

    // Does more than format: it also sets `cost`, which keeps the price in step with the clock
    // beside it.
    std::string write(int64_t seconds) {
        cost = GoldProxy::calculateGold(seconds);
        setTexts(layout, {{"text_gold", number_format(cost)}});
        return text(108659) + clockText(seconds);
    }

    void speedUpTask() {
        if (isSending) return;
        isSending = true;
        // `done` goes along as a copy for the request itself, so it runs even if the countdown has
        // closed the popup meanwhile. The other two callbacks are bound to the popup.
        speedup::buy(id, message, cost, done,
            {.screen = on(this, [this](const Value&) { close(); }),
                .finished = on(this, [this] { isSending = false; })});
    }

    const int64_t id;
    const std::function<void()> done;
    std::string_view message;
    int64_t cost = 0;
    bool isSending = false;
};
const bool opened = cls::PopupSpeedUp.opens<PopupSpeedUp>();
}  // namespace
