#include "tutorial/stage.h"

#include "city/risen.h"
#include "city/scene.h"
#include "engine/store.h"
#include "model/user.h"
#include "ui/doors/equip.h"
#include "ui/doors/shop.h"
#include "ui/effects/celebration.h"
#include "ui/effects/winnings.h"
#include "ui/guide/clock.h"
#include "ui/guide/pointer.h"
#include "ui/popups/dialog.h"

using proxy::guideProxy;

static constexpr double TICK = 0.2;

static std::pair<int, int> present() { return {guideProxy.getStep(), guideProxy.getSubStep()}; }

Stage::Stage(CityView* view) : view(*view) {
    setSize(director().window());
    onTouch({.pressed = [this](const Touch&) { return isPlaying && !(isLeading && shown); }});
    every(this, TICK, [this] {
        if (isCelebrating() || areWinningsShown() || isRiseShown()) return;
        if (played != present()) begin();
        else if (isLeading) goOn();
    });
}

void Stage::begin() {
    if (shown) shown->remove();
    isLeading = false;
    GuideManager::setNextStep();
    played = present();
    const auto [number, subStep] = played;
    const Act* act = actOf(number);
    isPlaying = act;
    novelty.stop();
    if (!act)
        return void(novelty = every(this, 1, [this] {
            if (openPopup(*parent())) return;
            novelty.stop();
            showNovelty();
        }));
    view.setLayoutVisible(number >= Guide::ENTER_WORLD);
    const bool isOver = size_t(subStep) > act->beats.size() || (act->isNeedless && act->isNeedless(subStep));
    if (isOver) guideProxy.finishStep();
    else act->beats[size_t(subStep) - 1](*this);
}

void Stage::next(bool endsStep) {
    isLeading = false;
    if (shown) shown->remove();
    const Act* act = actOf(played.first);
    if (!act || played != present()) return;
    if (endsStep || size_t(played.second) >= act->beats.size()) guideProxy.finishStep();
    else guideProxy.finishSubStep();
}

void Stage::say(int text, double delay) {
    shown = Dialog::show(text, on(this, [this] { next(); }), {.delay = delay, .parent = parent()});
}

void Stage::wait(double seconds) {
    GuideManager::setNextStep(seconds, on(this, [this] { next(); }));
}

void Stage::lead(std::vector<Place> places, std::function<bool()> isDone) {
    this->places = std::move(places);
    this->isDone = std::move(isDone);
    isLeading = true;
    isInView = isAgain = false;
    at = 0;
    idle = 0;
}

static bool isIn(const Node& ancestor, const Node* node) {
    while (node && node != &ancestor) node = node->parent();
    return node;
}

void Stage::goOn() {
    constexpr int PATIENCE = int(5 / TICK);
    if (isDone && isDone()) return next();
    if (shown || !GuideManager::isGuideOver()) return;
    const Popup* open = openPopup(*parent());
    if (at == places.size()) {
        if (!isDone && !open) return next();
    } else if (!open && !isInView && places[at].site) {
        return goToSite(places[at].site(), [this] { isInView = true; });
    } else if (Node* control = places[at].find(view); control && (!open || isIn(*open, control))) {
        return point(*control);
    }
    // A popup has the player's attention first. With none he is led once more from the beginning; if there is no way
    // on then either, the step ends: nobody gets stuck in the tutorial.
    if (open || ++idle <= PATIENCE) return;
    if (at == 0 || isAgain) return next(true);
    isAgain = true;
    isInView = false;
    at = 0;
    idle = 0;
}

void Stage::point(Node& control) {
    auto touched = on(this, [this] {
        constexpr double UNFOLDING = 0.3;  // what the touch opens
        GuideManager::setNextStep(UNFOLDING, [] {});
        isInView = false;
        idle = 0;
        if (auto& act = places[at++].touched) act(view);
    });
    shown = Guide::show(control, touched, {.passesOn = !places[at].touched});
}

void Stage::goToSite(int site, std::function<void()> then) {
    if (site != noSite) view.moveTo(view.posToCenter(City::spot(site)), CityView::DEFAULT_SCALE, 0.4);
    GuideManager::setNextStep(0.5, on(this, std::move(then)));
}

// The castle's ninth level opens a shop, its tenth the smithy. Each is shown once.
void Stage::showNovelty() {
    constexpr int SHOP_SITE = 55, SMITHY_SITE = 18;
    static const std::string& uid = UserProxy::uid;
    auto show = [this](int story, const Place& place) {
        goToSite(place.site(), [this, story, place] {
            shown = Dialog::show(story, on(this, [this, place] { lead({place}); }), {.parent = parent()});
        });
    };
    const int castle = proxy::userProxy.getLevel();
    if (castle == 9 && cls::Layer_Black_Store && !store::flag(uid + "isDoneBlackStore"))
        return show(3000006, houseItself(SHOP_SITE));  // its layer remembers that it has been seen
    if (castle != 10 || !cls::Layer_Equipment_Select || store::flag(uid + "isDoneSmithy")) return;
    Place smithy = houseItself(SMITHY_SITE);
    smithy.touched = [](CityView&) {
        store::set(uid + "isDoneSmithy", true);
        cls::Layer_Equipment_Select.show();
    };
    show(3110112, smithy);
}

const bool opened = cls::Tutorial.opens<Stage>();
