/*
 * Drives the tutorial by polling: on each tick present() asks which act and beat are due, begin()
 * resets the state when that has changed, and play() decides whether to speak, point, wait or go
 * on. Touches and closed dialogs only leave marks, such as touched and isSaid, which the next tick
 * reads. next() reports progress to guideProxy, and so the following tick finds another cue.
 */
#include "tutorial/stage.h"

#include "city/cityview.h"
#include "city/risen.h"
#include "engine/notice.h"
#include "hud/hud.h"
#include "link/request.h"
#include "model/guide.h"
#include "model/notices.h"
#include "ui/effects/celebration.h"
#include "ui/effects/winnings.h"
#include "ui/guide/clock.h"
#include "ui/guide/pointer.h"
#include "ui/popups/dialog.h"

using proxy::guideProxy;

static constexpr double TICK = 0.2;

Stage::Stage() {
    setSize(director().window());
    // A new lord touches only what he is led to.
    onTouch({.pressed = [this](const Touch&) { return present().act && guideProxy.isLed() && !pointer; }});
    constexpr Size MIDDLE{240, 140};
    auto& middle = add<Node>();  // of the window, for what the view has gone to
    middle.setName("guide_middle");
    middle.setSize(MIDDLE);
    middle.setPosition((size().width - MIDDLE.width) / 2, (size().height - MIDDLE.height) / 2);
    every(&clockwork, TICK, [this] { tick(); });
    listen(&clockwork, notice::LOGGED_IN_AGAIN, [this](const Value&) { tries = 0; });  // the line has been lost
}

Stage::Cue Stage::present() const {
    // The current step goes first. A novelty has no sub-steps kept for it, so it stays at beat 1,
    // and one that was left isn't offered again.
    if (const Act* act = actOf(guideProxy.getStep())) return {act, guideProxy.getSubStep()};
    const Act* novelty = noveltyOf();
    return {novelty == left ? nullptr : novelty, 1};
}

void Stage::tick() {
    const bool isShown = director().running() && !director().isChanging();
    if (!isShown || isCelebrating() || areWinningsShown() || isRiseShown()) return;
    if (const Cue now = present(); now != cue) begin(now);
    // Asks again for the act, because begin() may have ended it and emptied the cue. Beats count
    // from 1, the vector from 0.
    if (cue.act) play(cue.act->beats[size_t(cue.beat) - 1]);
}

void Stage::clear() {
    for (auto* each : {speech.get(), pointer.get()})
        if (each) each->remove();
}

void Stage::begin(const Cue& now) {
    clear();
    GuideManager::setNextStep();
    cue = now;
    found = touched = viewed = -1;
    idle = tries = 0;
    isSaid = false;
    if (!cue.act) return;
    if (City* city = City::live(); city && guideProxy.isLed())
        city->view.setLayoutVisible(guideProxy.getStep() >= Guide::ENTER_WORLD);
    const auto& [beats, isNeedless, _] = *cue.act;
    // A needless beat ends the whole step, not just itself. The size is tested first, so play()
    // can rely on the index.
    if (size_t(cue.beat) > beats.size() || (isNeedless && isNeedless(cue.beat))) return next(true);
    const Beat& beat = beats[size_t(cue.beat) - 1];
    if (beat.delay > 0) GuideManager::setNextStep(beat.delay, [] {});
    if (beat.begins) beat.begins();
}

void Stage::next(bool endsStep) {
    clear();
    // Emptying the cue makes the next tick begin afresh, even if the same beat comes up again.
    const auto [act, beat] = std::exchange(cue, {});
    if (act != actOf(guideProxy.getStep())) left = act;
    else if (endsStep || size_t(beat) >= act->beats.size()) guideProxy.finishStep();
    else guideProxy.finishSubStep();
}

static bool canBeTouched(const Place& place) {
    const Node* control = place.find();
    return control && control->awake() && control->shownInTree() && Guide::isWithinReach(control);
}

void Stage::play(const Beat& beat) {
    if (beat.isDone && beat.isDone()) return next();
    if (speech || !GuideManager::isGuideOver()) return;
    const int last = int(beat.places.size()) - 1;
    const bool isOpen = Guide::frontPopup(), mustSpeak = beat.words && !isSaid;
    // Without places last is -1, as touched is at the start, so a beat of mere words ends once
    // they are said, and an empty one at once.
    if (!beat.isDone && !mustSpeak && touched == last && !isOpen) return next();

    // Searches from the last place back, so the farthest one within reach wins: with the ring menu
    // open he isn't sent to the house again.
    const int before = std::exchange(found, last);
    while (found >= 0 && !canBeTouched(beat.places[size_t(found)])) --found;
    if (found == before && pointer) return;
    if (pointer) pointer->remove();

    const Scene* screen = director().running();
    const bool isHome = screen == parent();
    const bool isHeard = beat.screens.empty() ? isHome : std::ranges::any_of(beat.screens, [screen](const Door* door) {
        return screen->name() == door->name;
    });
    const bool speaks = mustSpeak && isHeard && (found >= 0 || last < 0);
    if (speaks && isOpen) return;
    // A place counts as new only beyond the last one touched; otherwise the touch may still be
    // taking effect.
    if (!speaks && found <= touched) {
        // Any other screen has the player's attention; what he has touched takes its time.
        if (found >= 0 || (isHome && !isOpen)) leadAgain(beat);
        return;
    }
    idle = 0;
    if (found >= 0 && beat.places[size_t(found)].site && viewed != found) {
        viewed = found;
        const int site = beat.places[size_t(found)].site();
        if (City* city = City::live(); city && site != noSite)
            city->view.moveTo(city->view.posToCenter(City::spot(site)), CityView::DEFAULT_SCALE, 0.4);
        // The pause outlasts the 0.4 seconds of the move. Then viewed equals found, and the
        // pointer is set.
        return GuideManager::setNextStep(0.5, [] {});
    }
    if (veil) veil->remove();
    if (speaks) speak(beat);
    else point(beat.places[size_t(found)]);
}

void Stage::speak(const Beat& beat) {
    speech = Dialog::show(beat.words, on(this, [this] { isSaid = true; }));
}

// A page may have to be scrolled to where it is.
static void reveal(const Node& control) {
    for (Node* above = control.parent(); above; above = above->parent()) {
        auto* page = dynamic_cast<ScrollView*>(above);
        if (!page || dynamic_cast<MapView*>(page)) continue;
        const Rect view = page->windowBox(), box = control.windowBox();
        // How far to shift: 40 to 90 in a view of 100 to 300 gives 60, and 280 to 330 gives -30.
        const auto outside = [](float from, float to, float low, float high) {
            return from < low ? low - from : std::min(0.f, high - to);
        };
        page->setOffset(page->offset() + Vec2{outside(box.x, box.x + box.width, view.x, view.x + view.width),
                                             outside(box.y, box.y + box.height, view.y, view.y + view.height)});
    }
}

// What a touch has opened isn't touched before he is led there, be it a page: a hasty finger chooses something else.
void Stage::shield() {
    constexpr double LONGEST = 0.8;
    Node& node = director().overlay().add(std::make_unique<Node>());
    node.setSize(director().window());
    node.onTouch({.pressed = [](const Touch&) { return true; }});
    after(&node, LONGEST, [&node] { node.remove(); });
    veil = node;
}

void Stage::point(const Place& place) {
    reveal(*place.find());
    auto felt = on(this, [this, act = place.touched] {
        if (guideProxy.isLed()) shield();
        constexpr double UNFOLDING = 0.3;  // what the touch opens
        GuideManager::setNextStep(UNFOLDING, [] {});
        touched = found;
        viewed = -1;
        if (act) act();
    });
    // An act of the place's own, even an empty one, keeps the touch from the control.
    pointer = Guide::show(Guide::Target(place.find), felt, {.passesOn = !place.touched});
}

// Where a touch led to nothing, he is led once more, as soon as there is a line. If that doesn't help either, the step
// ends: nobody gets stuck in the tutorial.
void Stage::leadAgain(const Beat& beat) {
    constexpr int PATIENCE = int(5 / TICK);
    // The order matters: idle rises only while connected, up to 25 ticks or 5 seconds.
    if (cue.act->isAtWill || !Request::socketConnectedState || ++idle < PATIENCE) return;
    if (++tries > 1) return next(true);
    idle = 0;
    // Puts the mark just before the place found, so that play() takes it for new.
    touched = std::max(found, 0) - 1;
    if (beat.begins) beat.begins();
}

const bool opened = cls::Tutorial.opens<Stage>();
