/*
 * Moves an inner node about within a clipped view, by finger, wheel or call. The offset `at` is
 * shared by all ways of moving and runs upward: in a vertical list low.y shows the top and high.y
 * the bottom. A touch goes from pressed() through moved(), where it may become a drag, to ended(),
 * which lets the content fly. From then on one motion calls step() each frame, for a timed course
 * or a free flight, until halt() ends it. `finger` and `item` are -1 when there is none.
 */
#include "engine/scroll.h"

#include "engine/director.h"
#include "engine/log.h"

static constexpr float SLACK = 20;       // a finger that has moved further drags, and taps nothing
static constexpr float RESTING = 60;     // slower than this, a finger on it may still tap
static constexpr float FRICTION = 2.5f;  // of its speed a second
static constexpr float SPRING = 14;      // how hard it is drawn back to its ends
static constexpr float TOP_SPEED = 8000;
static constexpr float WHEEL_STEP = 90;
static constexpr double MEMORY = 0.1;  // seconds under the finger that tell its speed

struct ScrollView::Inside : Node {
    explicit Inside(ScrollView& view) : view(view) {}
    void childrenChanged(size_t first) override { view.itemsChanged(first); }
    std::pair<size_t, size_t> childrenInView() const override { return view.itemsInView(); }
    ScrollView& view;
};

static void tell(std::function<void()> f) {  // by value: it may be changed by itself
    if (f) guarded("a scroll view", f);
}

ScrollView::ScrollView(Direction direction) : inside(&add<Inside>(*this)), way(direction) {
    setClips(true);
    handler = &onTouch({.pressed = [this](const Touch& touch) { return pressed(touch); },
        .moved = [this](const Touch& touch) { moved(touch); },
        .released = [this](const Touch& touch) { ended(touch, true); },
        .cancelled = [this](const Touch& touch) { ended(touch, false); },
        .watches = true,
        .wheel = [this](Vec2 at, float steps) { return wheeled(at, steps); }});
}

void ScrollView::setDirection(Direction direction) { way = direction; }

void ScrollView::setInnerSize(Size size) {
    // Keeps the top where it is: when the inner height grows from 500 to 600, an offset of 0
    // becomes -100, and the upper edge stays at 500.
    if (!isMap) at.y += inner.height - size.height;
    inner = size;
    // When it hangs from the top, the origin of the node is the upper edge, which the line above
    // has just kept in place.
    if (!hangsFromTop) inside->setSize(size);
    refit();
}

void ScrollView::setSize(Size size) {
    // The old size is needed here, so this comes before Node::setSize().
    if (!isMap) at.y += size.height - this->size().height;
    Node::setSize(size);
    refit();
}

void ScrollView::refit() {
    // Set here and not left to put(), which does nothing when the offset itself is the same.
    inside->setPosition(at.x, at.y + (hangsFromTop ? inner.height : 0));
    shifted();
    // Under a finger or in motion it may lie beyond its ends; ended() or the spring brings it
    // back.
    if (!isMap && finger == -1 && !motion.running()) put(within(at));
}

ScrollView::Limits ScrollView::limits() const {
    // A view 300 high with 1000 inside goes from -700 to 0. With 200 inside, y is 100 and both
    // limits are 100: short content sits at the top.
    float x = size().width - inner.width, y = size().height - inner.height;
    return {{std::min(x, 0.f), y}, {0, std::max(y, 0.f)}};
}

Vec2 ScrollView::within(Vec2 offset) const {
    auto [low, high] = limits();
    return {std::clamp(offset.x, low.x, high.x), std::clamp(offset.y, low.y, high.y)};
}

void ScrollView::put(Vec2 offset) {
    if (offset == at) return;
    at = offset;
    inside->setPosition(at.x, at.y + (hangsFromTop ? inner.height : 0));
    shifted();
    // onScroll may call setOffset(): the content moves, but the handler isn't called again from
    // within itself.
    if (isTelling) return;  // the handler itself has moved it
    isTelling = true;
    tell(onScroll);
    isTelling = false;
}

void ScrollView::setOffset(Vec2 offset, double seconds) {
    halt();
    if (!isMap) offset = within(offset);
    if (seconds <= 0) return put(offset);
    glide(seconds, [this, from = at, offset](float progress) { put(from + (offset - from) * progress); });
}

void ScrollView::scrollTo(float part, double seconds) {
    // With y from -700 to 0, a part of 0 is the top, 0.5 is -350 and 1 the bottom. Horizontally
    // the start is high.x, the left edge.
    auto [low, high] = limits();
    if (way == Direction::Horizontal) setOffset({high.x + (low.x - high.x) * part, at.y}, seconds);
    else setOffset({at.x, low.y + (high.y - low.y) * part}, seconds);
}

float ScrollView::pastStart() const {
    auto [low, high] = limits();
    // For a list whose low.y is -700, an offset of -730 means it has been pulled 30 past its top.
    return way == Direction::Horizontal ? std::max(at.x - high.x, 0.f) : std::max(low.y - at.y, 0.f);
}

float ScrollView::pastEnd() const {
    auto [low, high] = limits();
    return way == Direction::Horizontal ? std::max(low.x - at.x, 0.f) : std::max(at.y - high.y, 0.f);
}

bool ScrollView::pressed(const Touch& touch) {
    if (!covers(touch.at)) return false;
    if (finger != -1) return true;  // a second finger does nothing
    if (touch.isHasty) {            // what the first tap has set going goes on, until this one drags
        follow(touch.id);
        return true;
    }
    // Must be asked before halt() clears course and flight. A finger that catches a running list
    // drags from the start, so that it taps no item by chance.
    bool caught = isScrolling && motion.running() && (course || flight.length() > RESTING);
    if (isScrolling) halt();
    follow(touch.id);
    if (caught) {
        beginDrag(touch);
    } else if (!touch.taken) {
        item = itemAt(inside->toLocal(touch.at));
        if (auto f = onItem; f && item != -1) f(item, Item::Pressed);
    }
    return true;
}

void ScrollView::follow(int next) {
    finger = next;
    // Begins with the present offset alone, so no speed is left over from an earlier finger.
    trail = {{runTime(), at}};
}

Vec2 ScrollView::along(Vec2 by) const {
    if (way == Direction::Vertical) return {0, by.y};
    if (way == Direction::Horizontal) return {by.x, 0};
    return by;
}

bool ScrollView::canDrag(Vec2 by) const {
    // Vertically, 25 along and 10 aside will do, as 10 * 0.7 is 7. With 40 aside it would be 28,
    // more than the 25, and the finger is left to others.
    float forth = along(by).length(), aside = (by - along(by)).length();
    if (!isScrolling || forth <= SLACK || forth < aside * 0.7f) return false;
    auto [low, high] = limits();
    if (along(low) != along(high)) return true;
    // With nothing to scroll it can only be pulled, unless a list round it has a use for the finger.
    for (Node* above = parent(); above; above = above->parent())
        if (auto* outer = dynamic_cast<ScrollView*>(above); outer && (outer->way == way)) return false;
    return isBouncing;
}

void ScrollView::beginDrag(const Touch& touch) {
    halt();
    endItem(Item::Cancelled);
    director().takeOver(touch.id, *handler);
    if (!std::exchange(isDragging, true)) tell(onDragStart);
}

static float pull(float at, float by, float low, float high, bool bounces) {
    float to = at + by;
    if (to >= low && to <= high) return to;
    // Beyond an end it follows at half: from 0 with a high of 0, a move of 10 leads to 5. Without
    // bouncing it stops at the end, but one already outside stays there and doesn't jump back.
    return bounces ? at + by / 2 : std::clamp(to, std::min(low, at), std::max(high, at));
}

void ScrollView::moved(const Touch& touch) {
    if (touch.id != finger) return;
    Vec2 from = touch.last;
    if (!isDragging) {
        Vec2 by = touch.at - touch.start;
        if (!canDrag(by)) return;
        // Of 25 along, the first 20 are dropped and the content moves by 5.
        from = touch.start + by * (SLACK / along(by).length());  // so that nothing jumps
        beginDrag(touch);
    }
    // Both points go through toLocal(), so a scaled view still follows the finger.
    Vec2 by = along(toLocal(touch.at) - toLocal(from));
    auto [low, high] = limits();
    put({pull(at.x, by.x, low.x, high.x, isBouncing), pull(at.y, by.y, low.y, high.y, isBouncing)});
    double now = runTime();
    std::erase_if(trail, [now](const Sample& sample) { return now - sample.time > MEMORY; });
    trail.push_back({now, at});
}

Vec2 ScrollView::speed() const {
    double now = runTime();
    // The oldest sample within MEMORY tells the speed, steadier than the last two would. Where
    // none is left, as after a rest without moves, it is 0.
    for (auto& sample : trail) {
        double passed = now - sample.time;
        if (passed > MEMORY || passed <= 0) continue;
        Vec2 speed = (at - sample.at) * float(1 / passed);
        return speed * std::min(1.f, TOP_SPEED / std::max(speed.length(), 1.f));
    }
    return {};
}

void ScrollView::ended(const Touch& touch, bool released) {
    if (touch.id != finger) return;
    finger = -1;
    bool dragged = std::exchange(isDragging, false);
    if (item != -1) endItem(released && itemAt(inside->toLocal(touch.at)) == item ? Item::Tapped : Item::Cancelled);
    // Also without a drag: pressed() may have stopped the spring while the content was still past
    // its end, and nothing else would bring it back.
    if (dragged || (!isMap && at != within(at))) letGo(touch.at - touch.start, released ? speed() : Vec2{});
    if (dragged) tell(onDragEnd);
}

void ScrollView::endItem(Item phase) {
    // Cleared before the handler runs, so the item can't be ended twice if that comes back here.
    int ended = std::exchange(item, -1);
    if (auto f = onItem; f && ended != -1) f(ended, phase);
}

void ScrollView::letGo(Vec2, Vec2 speed) {
    flight = speed;
    run();
}

bool ScrollView::wheeled(Vec2 window, float steps) {
    if (!covers(window) || !isScrolling || way == Direction::Horizontal) return false;
    Vec2 before = at;
    // Goes through setOffset(), which also stops a flight. Two steps are 180; the result is false
    // when it already lay at that end.
    setOffset(within(at - Vec2{0, steps * WHEEL_STEP}));
    return at != before;
}

void ScrollView::halt() {
    motion.stop();
    course = nullptr;
    flight = {};
}

void ScrollView::stop() {
    halt();
    if (!isMap) put(within(at));
}

void ScrollView::run() {
    if (!motion.running()) motion = eachFrame(this, [this](double dt) { step(dt); });
}

void ScrollView::glide(double seconds, std::function<void(float)> f) {
    halt();
    course = std::make_shared<std::function<void(float)>>(std::move(f));
    courseTime = 0;
    courseLength = seconds;
    run();
}

// One direction of a free flight: friction between the ends, a spring without swing beyond them.
static void fly(float& at, float& speed, float low, float high, float dt, bool bounces) {
    float edge = std::clamp(at, low, high);
    if (at == edge) {
        float kept = std::exp(-FRICTION * dt);
        // The exact way under friction, not speed * dt, so it hardly depends on the frame rate. In
        // all a speed of 1000 carries 400 far, 1000 / 2.5.
        at += speed * (1 - kept) / FRICTION;
        speed = std::abs(speed) < 10 ? 0 : speed * kept;
        if (!bounces && at != std::clamp(at, low, high)) at = std::clamp(at, low, high), speed = 0;
        return;
    }
    // A critically damped spring, solved exactly: it returns as fast as it can without swinging,
    // however long dt is.
    float away = at - edge, push = speed + SPRING * away, kept = std::exp(-SPRING * dt);
    away = (away + push * dt) * kept;
    speed = push * kept - SPRING * away;
    // The formula only comes ever closer to the edge. This puts it right there, so that step()
    // finds it within its limits and halts.
    if (std::abs(away) < 0.5f && std::abs(speed) < 20) away = speed = 0;
    at = edge + away;
}

void ScrollView::step(double dt) {
    if (course) {
        courseTime += dt;
        // A copy, since halt() or f itself may drop or replace the course while it runs.
        auto f = course;
        // Fast at first, then slowing: at half the time left is 0.5, and the progress is 1 - 0.125
        // = 0.875.
        float left = courseTime >= courseLength ? 0.f : 1 - float(courseTime / courseLength);
        // Before the last call, so that a new glide begun within f isn't stopped by the old one.
        if (left == 0) halt();
        (*f)(1 - left * left * left);
        return;
    }
    auto [low, high] = limits();
    Vec2 to = at;
    // A long frame is cut into parts of a sixtieth, so the spring takes over soon after an end is
    // passed. put() comes once, after them, and so does onScroll.
    for (double left = dt; left > 0; left -= 1.0 / 60) {
        float part = float(std::min(left, 1.0 / 60));
        fly(to.x, flight.x, low.x, high.x, part, isBouncing);
        fly(to.y, flight.y, low.y, high.y, part, isBouncing);
    }
    put(to);
    if (flight == Vec2{} && (isMap || at == within(at))) halt();
}
