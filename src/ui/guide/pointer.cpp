/*
 * Dims the window but for a hole over the target, and calls back when a finger is pressed and
 * released in that hole. Each frame follow() looks the target up anew, moves hole, frame and sword
 * with it, hides the pointer while a popup covers the control, and removes it when the control is
 * gone. Drawing and touch handling both read the hole that follow() has set. Where the last sword
 * stopped is shared by all pointers, so the next one glides over from there.
 */
#include "ui/guide/pointer.h"

#include "engine/image.h"
#include "engine/notice.h"
#include "engine/painter.h"
#include "engine/particles.h"
#include "engine/timer.h"
#include "link/settings.h"
#include "model/guide.h"
#include "model/notices.h"
#include "tables/text.h"
#include "ui/guide/clock.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"

#include <ranges>

namespace {
// Round a rectangle of its parent, sparks along its edges.
class Frame : public Node {
public:
    Frame() {
        setName("guide_frame");
        line.setEdges({24, 24, 24, 24});
    }

    // The node itself takes the box's place and size, so line and sparks are set in its own
    // coordinates, and follow() can compare it with the target's box.
    void surround(const Rect& box) {
        setPosition(box.x, box.y);
        setSize({box.width, box.height});
        line.setSize(size());
        line.setPosition(box.width / 2, box.height / 2);
        const float middleX = box.width / 2, middleY = box.height / 2;
        for (auto [sparks, at] : {std::pair{&below, Vec2{middleX, 0}}, {&above, Vec2{middleX, box.height}}})
            spread(*sparks, at, box.width, &Particles::Style::x);
        for (auto [sparks, at] : {std::pair{&left, Vec2{0, middleY}}, {&right, Vec2{box.width, middleY}}})
            spread(*sparks, at, box.height, &Particles::Style::y);
    }

private:
    static void spread(Particles& sparks, Vec2 at, float length, Particles::Range Particles::Style::*way) {
        sparks.setPosition(at);
        // The number grows with the length, and the spread is half of it, counted from the edge's
        // middle: an edge of 200 gets 200 sparks, 100 to either side.
        sparks.style.number = int(length);
        (sparks.style.*way).spread = length / 2;
    }
    Particles& addSparks() { return add<Particles>("particle/NewUserGuide.plist"); }

    Image& line = add<Image>("ui/guide_frame.png");
    Particles &below = addSparks(), &above = addSparks(), &left = addSparks(), &right = addSparks();
};

// The player leaves in the middle of it: he begins at home when he comes back.
void finishGuideWithException() {
    // Drops the step that still waits, or it would go on after the player has left.
    GuideManager::setNextStep();
    if (proxy::guideProxy.getStep() >= Guide::FINISH_GUIDE) return;
    Toast::show(text(-2257));
    popToSceneMain();
}

class GuidePointer : public Popup {
public:
    GuidePointer(Guide::Target target, std::function<void()> touched, const Guide::Pointing& pointing)
        : Popup({.dim = pointing.dim, .closesOnTap = false, .tellsCity = false}),
          target(std::move(target)),
          touched(std::move(touched)),
          pointing(pointing) {
        sword.run(forever(sequence(moveBy(0.25, {0, 20}), moveBy(0.25, {0, -20}))));
        setListenActive(false);
        // Takes the touches beside the hole, and those in it as well unless passesOn is set.
        onTouch({.pressed = [this](const Touch& touch) {
            const bool isBeside = !hole.contains(touch.at);
            if (isBeside && this->pointing.isAdvice) remove();
            return isBeside || !this->pointing.passesOn;
        }});
        // Watches without swallowing, so the handler above decides whether the control feels the
        // touch. A finger may slide out and back in: what counts is where it is when released.
        onTouch({.pressed =
                     [this](const Touch& touch) {
                         if (!hole.contains(touch.at)) return false;
                         feel(true);
                         return true;
                     },
            .moved = [this](const Touch& touch) { feel(hole.contains(touch.at)); },
            .released =
                [this](const Touch&) {
                    if (isInside) finish();
                },
            .cancelled = [this](const Touch&) { feel(false); },
            .swallows = false});
        eachFrame(this, [this](double) { follow(); });
        listen(this, notice::EXIT_GAME_STATE, [this](const Value&) {
            remove();
            finishGuideWithException();
        });
    }

    void entered() override {
        // Copied first, as follow() overwrites lastRest. The sword starts at the old place and
        // slides to its own: from (100, 200) to (300, 200), an upright one begins at -200 and ends
        // at 0.
        const auto before = lastRest;
        follow();
        if (!before) return;
        glide.setPosition(*before - *lastRest);
        glide.run(eased(ease::exponentialOut, moveTo(0.5, {0, 0})));
    }

    // The tutorial goes only forward; but the map of the other edition asks whether to leave the game.
    void onBack() override {
        if (pointing.isAdvice) return remove();
        auto* scene = dynamic_cast<SceneBase*>(parent());
        if (config::settings.PP && isInWorld() && scene && scene == director().rootScene()) scene->onKeyBack();
    }

    void draw(Painter& painter, const Transform& toPixels, Color shade) override {
        const Color dark = Color{0, 0, 0, uint8_t(pointing.dim)} * shade;
        // On whole units, so that no seam shows between them.
        const float left = std::round(hole.x), right = std::round(hole.x + hole.width);
        const float low = std::round(hole.y), top = std::round(hole.y + hole.height);
        const auto [width, height] = size();
        // The four sides don't overlap, or the corners would be darker: the lower and upper ones
        // have the full width, the left and right ones only the hole's height.
        for (Rect side : {Rect{0, 0, width, low}, {0, top, width, height - top}, {0, low, left, top - low},
                 {right, low, width - right, top - low}})
            painter.fill(toPixels, side, dark);
    }

private:
    void follow() {
        const Node* control = target.find ? target.find() : nullptr;
        // A rectangle has no find and stays; a control that is no longer found takes the pointer
        // with it.
        if (target.find && !control) return remove();
        // For a rectangle the control is null, which lies in no popup, so a visible popup hides
        // this pointer.
        const bool isInFront = Guide::isWithinReach(control);
        setVisible(isInFront);
        setKeyBack(isInFront);
        const Rect box = control ? control->windowBox() : target.rect;
        if (Vec2{box.x, box.y} == frame.position() && Size{box.width, box.height} == frame.size()) return;
        hole = box;
        frame.surround(hole);
        // Above it, or, where the window ends, below it.
        const Size blade = sword.size();
        // With a window of 960, a blade of 120 and a hole from 800 to 900, the sword would reach
        // 1020: it is turned round and centred at 740 instead.
        const bool isAbove = hole.y + hole.height + blade.height <= size().height;
        hand.setRotation(isAbove ? 0 : 180);
        hand.setPosition(
            hole.x + hole.width / 2, isAbove ? hole.y + hole.height + blade.height / 2 : hole.y - blade.height / 2);
        lastRest = hand.position();
    }

    void feel(bool inside) {
        if (inside == isInside) return;
        isInside = inside;
        if (auto& tell = inside ? pointing.entered : pointing.left) tell();
    }

    void finish() {
        remove();
        touched();
    }

    static inline std::optional<Vec2> lastRest;  // where the sword of the pointer before has stopped

    const Guide::Target target;
    const std::function<void()> touched;
    const Guide::Pointing pointing;
    Rect hole;
    bool isInside = false;  // the finger that has pressed it
    Frame& frame = add<Frame>();
    // Three nested nodes keep their motions apart: hand has the place and the turn, glide the
    // slide from the pointer before, sword the steady bobbing. Each is added to the one before it,
    // so the order of these members matters.
    Node &hand = add<Node>(), &glide = hand.add<Node>();
    Image& sword = glide.add<Image>("ui/sword.png");
};
}  // namespace

static bool isIn(const Node& ancestor, const Node* node) {
    while (node && node != &ancestor) node = node->parent();
    // Null once the top is passed; the ancestor counts as within itself.
    return node;
}

const Popup* Guide::frontPopup() {
    const Scene* scene = director().running();
    if (!scene) return nullptr;
    for (auto& child : std::views::reverse(scene->children()))
        if (auto* popup = dynamic_cast<const Popup*>(child.get());
            popup && popup->visible() && !dynamic_cast<const GuidePointer*>(popup))
            return popup;
    return nullptr;
}

bool Guide::isWithinReach(const Node* control) {
    const Popup* front = frontPopup();
    return !front || isIn(*front, control);
}

Popup& Guide::show(Target target, std::function<void()> touched, const Pointing& pointing) {
    auto pointer = std::make_unique<GuidePointer>(std::move(target), std::move(touched), pointing);
    pointer->setName("GuidePointer");
    return showPopup(std::move(pointer), POPUP_Z + 1);
}

std::unique_ptr<Node> Guide::createRect(const Rect& box) {
    auto frame = std::make_unique<Frame>();
    frame->surround(box);
    return frame;
}
