/*
 * Keeps the stack of scenes, carries touches to the handlers of nodes and runs the frame. Requests
 * to push, replace or pop only join a queue, which advance() works off before the timers and again
 * after the actions. A press collects handlers front to back and records which of them claim the
 * finger; later phases go to those claims alone. Handlers may change fingers, scenes and nodes
 * while they run, so state is copied or detached before they are called, and removed handlers live
 * until the frame ends.
 */
#include "engine/director.h"

#include "engine/action.h"
#include "engine/log.h"
#include "engine/painter.h"
#include "engine/timer.h"

Director& director() {
    // Made on the heap and not destroyed at exit, so statics that end later can still call it.
    static auto& only = *new Director;
    return only;
}

Scene::Scene() { setSize(director().window()); }
void Scene::back() { director().pop(); }

Director::Director() : above(std::make_unique<Node>()) { above->isStage = true; }

void Director::push(std::unique_ptr<Scene> scene) { changes.push_back({std::move(scene), 0, 0}); }
void Director::replace(std::unique_ptr<Scene> scene, double seconds, Passage by) {
    changes.push_back({std::move(scene), 1, seconds, by});
}
void Director::pop(int count) { changes.push_back({nullptr, count, 0}); }
void Director::popToRoot() { changes.push_back({nullptr, -1, 0}); }

// Who taps twice in a hurry means what lay there first, not the screen, the popup or the menu that has opened since.
static struct {
    // Only compared, not followed: the nodes may be gone by the next tap.
    const Node *front = nullptr, *menu = nullptr;
    Vec2 at;
    double time = 0;
} lastTap;

static const Node* frontOf(const Scene* running) { return running ? running->front() : nullptr; }
static const Node* menuOf(const Scene* running) { return running ? running->menu() : nullptr; }

static bool isSecondTap(Vec2 at) {
    constexpr double HURRY = 0.3;
    constexpr float SPOT = 24;
    // With no earlier tap `front` is null and nothing counts as second. A tap 0.2 later and 10
    // away does count.
    return lastTap.front && runTime() - lastTap.time < HURRY && (at - lastTap.at).length() < SPOT;
}

void Director::clear() {
    lastTap = {};
    changes.clear();
    fingers.clear();
    if (fadingOut) leave(std::move(fadingOut));
    while (!stack.empty()) {
        auto top = std::move(stack.back());
        stack.pop_back();
        leave(std::move(top));
    }
    above->removeChildren();
    bury();
}

void Director::leave(std::unique_ptr<Scene> scene) {
    scene->isStage = false;
    // Kept to the end of the frame, as any removed node.
    Node grave;
    grave.add(std::move(scene)).remove();
}

void Director::change() {
    // A scene may ask for the next change while it enters; that one follows at once.
    for (int round = 0; !changes.empty() && round < 16; ++round) {
        // Taken out as a whole, so what entering scenes ask for lands in a fresh list for the next
        // round. After 16 rounds the rest waits for the next call.
        auto batch = std::exchange(changes, {});
        Scene* before = running();
        double fade = 0;
        std::vector<std::unique_ptr<Scene>> gone;
        for (auto& each : batch) {
            size_t keep = each.add && each.remove ? 0 : 1;  // the root stays, unless something takes its place
            int count = each.remove == -1 ? int(stack.size()) : each.remove;
            // With three scenes, pop(5) takes off two and stops at the root; replace() takes one
            // and may empty the stack, as its new scene follows at once.
            for (; count > 0 && stack.size() > keep; --count) {
                gone.push_back(std::move(stack.back()));
                stack.pop_back();
            }
            if (each.add) stack.push_back(std::move(each.add));
            fade = each.fade;
            passage = each.passage;
        }
        while (!fingers.empty()) cancel(fingers.back().touch.id);
        setTyping(nullptr);
        for (auto& scene : gone) {
            if (fade > 0 && scene.get() == before) {
                if (fadingOut) leave(std::move(fadingOut));
                scene->isStage = false;
                fadingOut = std::move(scene);
            } else {
                leave(std::move(scene));
            }
        }
        for (auto& scene : stack) scene->isStage = scene == stack.back();
        // Pushed and popped within one batch: the same scene is on top and mustn't enter again.
        if (running() == before || !running()) continue;
        if (fade > 0) fadeTime = 0, fadeLength = fade;
        running()->enterTree();
        // With a fade, advance() settles the scene later. Entering may have emptied the stack,
        // hence another look at running().
        if (fadeLength == 0 && running()) running()->settleTree();
    }
}

void Director::advance(double dt) {
    change();  // a scene that a touch has left does nothing more
    advanceTimers(dt);
    // Held actions get no time, and neither does the fade below; the timers have already had
    // theirs.
    if (actionsWait) dt = 0;
    advanceActions(dt);
    change();
    if (fadeLength > 0 && (fadeTime += dt) >= fadeLength) {
        fadeLength = 0;
        if (fadingOut) leave(std::move(fadingOut));
        if (running()) running()->settleTree();
    }
    forgotten.clear();
    bury();
}

void Director::draw(Painter& painter, const Transform& toPixels) {
    const bool fades = passage == Passage::Fade;
    // Covered shows the old scene until the whole time is over; Fade swaps the scenes at the
    // darkest point, halfway.
    const bool firstHalf = fadeLength > 0 && (!fades || fadeTime < fadeLength / 2);
    if (Scene* scene = firstHalf && fadingOut ? fadingOut.get() : running())
        scene->visit(painter, toPixels, true, WHITE);
    if (fadeLength > 0 && fades) {
        // Over one second, `dark` is 0.5 at 0.25, 1 at 0.5 and 0.5 again at 0.75.
        double dark = firstHalf ? fadeTime / fadeLength * 2 : 2 - fadeTime / fadeLength * 2;
        painter.fill(toPixels, {0, 0, windowSize.width, windowSize.height}, {0, 0, 0, uint8_t(dark * 255)});
    }
    above->visit(painter, toPixels, true, WHITE);
}

// Front to back: what is drawn last is asked first.
void Director::collect(Node& node, Vec2 at, std::vector<Claim>& found) const {
    if (!node.visible() || (node.clips() && !node.windowBox().contains(at))) return;
    auto& children = node.children();
    auto [first, i] = node.childrenInView();
    // Needs children sorted by z: those from 0 up lie over the node and are asked before its own
    // handlers, negative ones after them.
    for (; i > first && children[i - 1]->z() >= 0; --i) collect(*children[i - 1], at, found);
    auto& handlers = node.touchHandlers();
    for (size_t k = handlers.size(); k > 0; --k) found.push_back({Weak<Node>(&node), handlers[k - 1].get()});
    for (; i > first; --i) collect(*children[i - 1], at, found);
}

static bool isInside(const Node* node, const Node* ancestor) {
    while (node && node != ancestor) node = node->parent();
    return node;
}

void Director::press(int id, Vec2 at) {
    const bool isSecond = isSecondTap(at), isHasty = isSecond && lastTap.menu != menuOf(running());
    // What is in front has changed since the last tap: the touch is dropped whole. A changed menu
    // alone still lets watching handlers see it.
    if (isSecond && lastTap.front != frontOf(running())) return;
    if (typist && !typingAt.contains(at)) setTyping(nullptr);
    if (isChanging() || find(id)) return;
    std::vector<Claim> asked;
    collect(*above, at, asked);
    if (running()) collect(*running(), at, asked);

    const Touch touch{.id = id, .at = at, .start = at, .last = at, .isHasty = isHasty};
    fingers.push_back({touch, {}});
    Weak<Node> swallower;
    bool swallowed = false;
    for (auto& each : asked) {
        if (!each.node || (isHasty && !each.handler->watches)) continue;
        // After a swallower, only watchers on its own node or on nodes around it are still asked,
        // such as a list that holds a pressed button.
        if (swallowed && !(each.handler->watches && isInside(swallower.get(), each.node.get()))) continue;
        bool claimed = false;
        if (each.handler->pressed)
            guarded("a touch", [&] {
                Touch begun = touch;
                begun.taken = swallowed;
                claimed = each.handler->pressed(begun);
            });
        // Looked up anew, as the handler may have changed `fingers` and moved its elements.
        Finger* finger = find(id);
        if (!finger) return;  // the press itself ended the touch
        if (!claimed) continue;
        finger->claims.push_back(each);
        if (!swallowed && each.handler->swallows) swallowed = true, swallower = each.node;
    }
}

bool Director::isHeldBy(int id, const std::function<bool(const Node&)>& by) const {
    for (auto& finger : fingers)
        if (finger.touch.id == id)
            return std::ranges::any_of(finger.claims, [&](auto& claim) { return claim.node && by(*claim.node); });
    return false;
}

Director::Finger* Director::find(int id) {
    for (auto& finger : fingers)
        if (finger.touch.id == id) return &finger;
    return nullptr;
}

void Director::eachClaim(Finger& finger, std::function<void(const Touch&)> TouchHandler::*phase) {
    // Copies, since a handler may end this touch or begin others while the loop runs.
    auto claims = finger.claims;
    Touch touch = finger.touch;
    for (auto& claim : claims)
        if (claim.node && claim.handler->*phase) guarded("a touch", [&] { (claim.handler->*phase)(touch); });
}

void Director::move(int id, Vec2 at) {
    Finger* finger = find(id);
    if (!finger || finger->touch.at == at) return;
    finger->touch.last = finger->touch.at;
    finger->touch.at = at;
    finger->touch.farthest = std::max(finger->touch.farthest, (at - finger->touch.start).length());
    eachClaim(*finger, &TouchHandler::moved);
}

void Director::release(int id, Vec2 at) {
    move(id, at);
    Finger* finger = find(id);
    if (!finger) return;
    Finger ended = std::move(*finger);
    std::erase_if(fingers, [&](const Finger& each) { return each.touch.id == id; });
    // Noted before the handlers answer: if they open a popup, front() differs from what is kept
    // here, and press() drops a quick second tap. Hasty taps aren't noted, so the comparison stays
    // with the tap before them.
    if (!ended.touch.isHasty) lastTap = {frontOf(running()), menuOf(running()), at, runTime()};
    answering = true;
    eachClaim(ended, &TouchHandler::released);
    answering = false;
}

void Director::cancel(int id) {
    Finger* finger = find(id);
    if (!finger) return;
    Finger ended = std::move(*finger);
    std::erase_if(fingers, [&](const Finger& each) { return each.touch.id == id; });
    eachClaim(ended, &TouchHandler::cancelled);
}

void Director::takeOver(int id, const TouchHandler& handler) {
    Finger* finger = find(id);
    if (!finger) return;
    Finger others = *finger;
    std::erase_if(others.claims, [&](const Claim& claim) { return claim.handler == &handler; });
    // Cut down before the others hear of it, so that whatever they set off finds a single owner.
    std::erase_if(finger->claims, [&](const Claim& claim) { return claim.handler != &handler; });
    eachClaim(others, &TouchHandler::cancelled);
}

// Handlers taken off their node may be running now: they stay to the end of the frame.
void Director::forget(std::vector<std::unique_ptr<TouchHandler>> handlers) {
    for (auto& handler : handlers) {
        for (auto& finger : fingers)
            std::erase_if(finger.claims, [&](const Claim& claim) { return claim.handler == handler.get(); });
        forgotten.push_back(std::move(handler));
    }
}

void Director::wheel(Vec2 at, float steps) {
    std::vector<Claim> asked;
    // The overlay isn't asked, unlike with a press; the first handler that returns true ends the
    // search.
    if (running()) collect(*running(), at, asked);
    for (auto& each : asked) {
        bool done = false;
        if (each.node && each.handler->wheel) guarded("the wheel", [&] { done = each.handler->wheel(at, steps); });
        if (done) return;
    }
}

void Director::back() {
    if (running() && !isChanging()) guarded("the back key", [&] { running()->back(); });
}

void Director::setTyping(TypingTarget* target, Rect at) {
    typingAt = at;
    if (target == typist) return;
    // Swapped first, so that typing() already gives the new target while keyboardGone() runs.
    auto* before = std::exchange(typist, target);
    if (before) before->keyboardGone();
}
