// The city wall: how much of it still stands, its repair, and the fire that eats at it.
#include "building/panel.h"
#include "engine/notice.h"
#include "engine/timeline.h"
#include "link/request.h"
#include "model/defense.h"
#include "model/gold.h"
#include "model/notices.h"
#include "ui/cells/countdown.h"
#include "ui/doors/city.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::defenseProxy;
using proxy::now;

namespace {
class SceneCityDefense : public CityPanel {
public:
    SceneCityDefense() : CityPanel("layout/Scene_CityDefense.csb", 115715) {
        setTaps(
            layout, {{"btn_details", [] { Toast::showModal(text(102333)); }},
                        {"btn_repair", [this] { increaseWallsDefense(); }}, {"btn_putOut", [this] { putOutFire(); }}});
        // While the wall burns with an unchanged maximum, nothing is read anew, so the bar keeps
        // falling from one fixed starting point.
        keep(*this, [this] {
            if (!isOnFire || most != defenseProxy.getMaxValue()) checkStatus();
        });
        listen(this, notice::SERVER_TIME_CHANGED, [this](const Value&) { tick(); });
    }

private:
    // Reads the wall's state and redraws it all. isOnFire has to be set first, as setLoadingBar()
    // and showRepair() go by it.
    void checkStatus() {
        isOnFire = defenseProxy.isOnFire();
        // There are three states: burning, damaged without fire, and whole. The texts below tell
        // the first two apart; the third hides the status instead.
        const bool isWhole = !isOnFire && !defenseProxy.isBroken();
        for (auto name : {"status", "img_left", "img_right"}) layout.find(name).setVisible(!isWhole);
        layout.find("whole").setVisible(isWhole);
        layout.find("fire").setVisible(isOnFire);
        if (isOnFire) layout.timeline().play("burn", {.loop = true});
        else layout.timeline().stop();
        setTexts(layout, {{"text_status", isOnFire ? 102332 : 102341}, {"text_1", isOnFire ? 102335 : 102339}});
        auto& putOut = layout.find<Button>("btn_putOut");
        putOut.setEnabled(isOnFire);
        if (isOnFire) showFire(defenseProxy.getBurningEndTime() - now());
        else setTexts(layout, {{"text_4", 102344}});

        wallsDefense = defenseProxy.getDefenseValue();
        most = defenseProxy.getMaxValue();
        // Value and time belong together: setLoadingBar() subtracts what has burnt since this
        // moment, so both must be renewed before it is called.
        filledAt = now();
        setLoadingBar();
        showRepair();
    }

    void tick() {
        // A fire that broke out or ended since the last look changes nearly everything on show, so
        // the full redraw takes the place of the tick.
        if (isOnFire != defenseProxy.isOnFire()) return checkStatus();
        if (!isOnFire) return;
        showFire(defenseProxy.getBurningEndTime() - now() - 1);  // the second that has begun is gone
        setLoadingBar();
    }

    void showFire(int64_t left) {
        // Kept as well as shown, because putOutFire() reckons its price from it.
        timerOnFire = left;
        setTexts(layout, {{"text_4", text(102338, clockText(left))}});
    }

    // While it burns the bar falls from what it was filled with.
    void setLoadingBar() {
        // Whole points only: at 18 seconds a point, 40 seconds take 2, so 500 becomes 498. The
        // division is made just while it burns, and the burn time must not be zero then.
        const int64_t burnt = isOnFire ? (now() - filledAt) / defenseProxy.getBurnSpeedTime() : 0;
        const int64_t left = std::max<int64_t>(0, wallsDefense - burnt);
        setTexts(layout, {{"text_defenseValue", text(102170, left, most)}});
        // Rounded up, so that a wall with 1 point of 1000 still shows one percent. A maximum of
        // zero gives an empty bar instead of a division by zero.
        layout.find<Bar>("loadingBar").setPercent(most > 0 ? std::ceil(100 * float(left) / float(most)) : 0);
    }

    void showRepair() {
        const bool rests = defenseProxy.isIncreasingDefenseValue();
        auto& repair = layout.find<Button>("btn_repair");
        repair.setEnabled(!rests && !isRepairing);
        // Goes by the rest alone: during a request the button is off but keeps its bright look,
        // while in the rest after a repair it is dim and its title makes way for the countdown.
        repair.setBright(!rests);
        repair.setTitle(rests ? "" : text(102339));
        setTexts(
            layout, {{"text_3", isOnFire && !rests ? text(102337, 1, defenseProxy.getBurnSpeedTime()) : text(102343)}});
        layout.find("rest").setVisible(rests);
        // At the end of the rest the method runs again and gives the button back.
        if (rests)
            countdown(layout.find<Text>("text_timeLeft"),
                {.end = defenseProxy.getAddDefenseValueEndTime(), .ended = on(this, [this] { showRepair(); })});
    }

    void increaseWallsDefense() {
        // Set before showRepair(), which then turns the button off and prevents a second request.
        isRepairing = true;
        showRepair();
        Request::send("Building_Wall_Increase_Defense", {}, {.success = applyFire, .finished = on(this, [this] {
                                                                 // Cleared before checkStatus(), whose last step is
                                                                 // showRepair(); otherwise the button would stay off.
                                                                 isRepairing = false;
                                                                 checkStatus();
                                                             })});
    }

    void putOutFire() {
        auto send = [this] {
            Request::send("Building_Wall_Out_Fire", {},
                {.success = applyFire, .screen = on(this, [this](const Value&) { checkStatus(); })});
        };
        Alert::ask({.words = text(102334),
            .button = text(102340),
            .price = GoldProxy::calculateGoldForFire(timerOnFire),
            .then = on(this, send)});
    }

    bool isOnFire = false, isRepairing = false;
    // The points at the last full look, the maximum then, and the time of that look. The points
    // are not counted down here; what is left is derived from them at each tick.
    int64_t wallsDefense = 0, most = 0, filledAt = 0;
    int64_t timerOnFire = 0;  // seconds that the fire still has, for which the player pays
};
const bool opened = cls::SceneCityDefense.opens<SceneCityDefense>();
}  // namespace
