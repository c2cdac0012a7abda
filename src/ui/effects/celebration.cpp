/*
 * Moments wait in one queue, and a timer checks every 0.2 s whether the next may open. await()
 * adds to the queue, starts the timer if it rests and tries at once, so a lone moment on a quiet
 * screen opens without delay. goOn() holds back while a moment is on show, scenes change or
 * isBusy() finds something in the way, and stops the timer once the queue is empty.
 */
#include "ui/effects/celebration.h"

#include "engine/action.h"
#include "engine/image.h"
#include "engine/sound.h"
#include "engine/timer.h"
#include "model/stateobject.h"
#include "ui/doors/lord.h"
#include "ui/effects/winnings.h"

#include <deque>

namespace {
struct Moment {
    std::function<Popup*()> show;
    bool shines, asks = false;
};
struct Moments : Owner {
    std::deque<Moment> waiting;
    Weak<Popup> shown;
    Timer next;
};
Moments& moments = stateObject<Moments>();

}  // namespace

// A popup that was closed, or left on a scene that no longer runs, doesn't count, so it can't
// block the queue.
bool isCelebrating() { return moments.shown && moments.shown->parent() == director().running(); }

namespace {
void shine(Popup& popup) {
    auto& rays = static_cast<Image&>(popup.insert(std::make_unique<Image>("forge/rays.png"), 0));
    rays.setBlend(Blend::Add);
    rays.setTint({255, 214, 120, 255});
    rays.setOpacity(150);
    rays.setPosition(popup.size().width / 2, popup.size().height / 2);
    rays.setScale(0.2f);
    rays.run(eased(ease::backOut, scaleTo(0.5, 2.2f)));
    rays.run(forever(rotateBy(40, 360)));
    Audio::playEffect("sound47");
}

// Who is led comes first, and so does the end of a chapter.
bool isBusy(const Scene& scene) {
    return areWinningsShown() || cls::LayerNewGuideReward.isRunning() || scene.seek("guide_frame") ||
           scene.seek("PopupDialog") || scene.seek("clouds");
}

void goOn() {
    const auto* scene = dynamic_cast<SceneBase*>(director().running());  // what opens over the clouds goes with them
    if (isCelebrating() || !scene || director().isChanging() || isBusy(*scene)) return;
    if (moments.waiting.empty()) return moments.next.stop();
    // A question waits for open popups to close, but it is passed over rather than holding up a
    // celebration behind it.
    const bool isFree = !openPopup(*scene);
    auto first = std::ranges::find_if(moments.waiting, [&](auto& each) { return isFree || !each.asks; });
    if (first == moments.waiting.end()) return;
    // Taken out before show() runs, as that may queue further moments and so change the deque. If
    // it gives null, a later tick goes on with the next.
    const Moment moment = std::move(*first);
    moments.waiting.erase(first);
    moments.shown = moment.show();
    if (moments.shown && moment.shines) shine(*moments.shown);
}
}  // namespace

static void await(Moment moment) {
    moments.waiting.push_back(std::move(moment));
    if (moments.next.running()) return;
    moments.next = every(&moments, 0.2, goOn);
    goOn();
}

void celebrate(std::function<Popup*()> show, bool shines) { await({std::move(show), shines}); }
void whenFree(std::function<Popup*()> ask) { await({std::move(ask), false, true}); }
