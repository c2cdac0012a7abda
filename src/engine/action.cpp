/*
 * Builds the actions that change a node over time, and the steps that chain, join and repeat them.
 * A step is started on a node and then advanced with the time of each frame: advance() returns a
 * negative number while it goes on, and when done the time it did not use. Sequence and Repeat
 * pass that rest on, so chains do not lose time at frame borders. Values to start from are read in
 * start(), not when the action is built. Since a step may remove its own node, the joining steps
 * watch it through Weak.
 */
#include "engine/action.h"

#include "engine/node.h"

#include <numbers>
#include <vector>

namespace {

// Most actions bend some property from where it stands at the start to where it should be at the end.
class Timed : public Action::Step {
public:
    using Course = std::function<void(Node&, float progress)>;
    using Begin = std::function<Course(Node&)>;
    Timed(double seconds, Begin begin) : seconds(seconds), begin(std::move(begin)) {}

    // Calls begin anew each time, so a repeated action takes its starting values from where the
    // last pass left the node.
    void start(Node& node) override {
        passed = 0;
        course = begin(node);
    }
    double advance(Node& node, double dt) override {
        passed += dt;
        // Set to exactly 1 at the end, so that the target is met without rounding; this also keeps
        // an action of 0 seconds from dividing by zero.
        float progress = passed >= seconds ? 1.f : float(passed / seconds);
        course(node, easing ? easing(progress) : progress);
        // An action of 0.2 seconds that has passed 0.19 and gets 0.03 more is done and returns
        // 0.02.
        return passed >= seconds ? passed - seconds : -1;
    }

    Easing easing;

private:
    double seconds, passed = 0;
    Begin begin;
    Course course;
};

class Once : public Action::Step {
public:
    explicit Once(std::function<void(Node&)> f) : f(std::move(f)) {}
    double advance(Node& node, double dt) override {
        f(node);
        // Takes no time, so the whole frame is left for the next step.
        return dt;
    }

private:
    std::function<void(Node&)> f;
};

class Sequence : public Action::Step {
public:
    explicit Sequence(std::vector<Action> actions) : actions(std::move(actions)) {}

    void start(Node& node) override {
        at = 0;
        if (!actions.empty()) actions[0].step->start(node);
    }
    // Runs as many steps in one frame as the time allows. With dt 0.08, a delay of 0.05 ends and
    // the next step starts and advances by the remaining 0.03. An empty sequence returns dt
    // untouched.
    double advance(Node& node, double dt) override {
        Weak<Node> alive(node);
        while (at < actions.size()) {
            dt = actions[at].step->advance(node, dt);
            if (dt < 0) return -1;
            // Has to be checked before the next step starts, as that would read from a node that
            // is gone.
            if (!alive) return 0;
            if (++at < actions.size()) actions[at].step->start(node);
        }
        return dt;
    }

private:
    std::vector<Action> actions;
    size_t at = 0;
};

class Together : public Action::Step {
public:
    explicit Together(std::vector<Action> actions) : actions(std::move(actions)) {}

    void start(Node& node) override {
        // -1 marks an action as still running; each gets the time it left over once it ends, and
        // is not advanced again after that.
        left.assign(actions.size(), -1);
        for (auto& action : actions) action.step->start(node);
    }
    double advance(Node& node, double dt) override {
        Weak<Node> alive(node);
        double least = dt;
        bool goesOn = false;
        for (size_t i = 0; i < actions.size() && alive; ++i) {
            // The smallest rest belongs to the one that ended last: rests of 0.07 and 0.02 in the
            // final frame give 0.02. A -1 may land in least too, but then goesOn is true and least
            // is not used.
            if (left[i] < 0) least = std::min(least, left[i] = actions[i].step->advance(node, dt));
            goesOn |= left[i] < 0;
        }
        return goesOn ? -1 : least;
    }

private:
    std::vector<Action> actions;
    std::vector<double> left;
};

class Repeat : public Action::Step {
public:
    Repeat(int times, Action action) : times(times), action(std::move(action)) {}

    void start(Node& node) override {
        done = 0;
        action.step->start(node);
    }
    double advance(Node& node, double dt) override {
        Weak<Node> alive(node);
        while (true) {
            double left = action.step->advance(node, dt);
            if (left < 0) return -1;
            // done only counts upwards from 1, so the -1 given by forever() is never met.
            if (!alive || ++done == times) return left;
            action.step->start(node);
            // The next pass has already been started above, so the coming frame can simply go on
            // with it.
            if (left >= dt) return -1;  // takes no time: once a frame is enough
            dt = left;
        }
    }

private:
    int times, done = 0;
    Action action;
};

Action timed(double seconds, Timed::Begin begin) { return {std::make_unique<Timed>(seconds, std::move(begin))}; }
Action once(std::function<void(Node&)> f) { return {std::make_unique<Once>(std::move(f))}; }

Vec2 between(Vec2 from, Vec2 to, float t) { return from + (to - from) * t; }
float between(float from, float to, float t) { return from + (to - from) * t; }

}  // namespace

Action moveTo(double seconds, Vec2 to) {
    return timed(seconds, [=](Node& node) {
        return [=, from = node.position()](Node& node, float t) { node.setPosition(between(from, to, t)); };
    });
}

// What others move meanwhile stays moved.
Action moveBy(double seconds, Vec2 by) {
    return timed(seconds, [=](Node&) {
        return [=, done = 0.f](Node& node, float t) mutable {
            // Adds only the share since the last frame: with by.x 100, going from t 0.3 to 0.5
            // moves the node by 20.
            node.setPosition(node.position() + by * (t - done));
            done = t;
        };
    });
}

Action bezierTo(double seconds, Vec2 control1, Vec2 control2, Vec2 to) {
    return timed(seconds, [=](Node& node) {
        return [=, from = node.position()](Node& node, float t) {
            // The four weights of a cubic Bézier curve add up to 1: at t 0 only from counts, at 1
            // only to, and at 0.5 they are 1/8, 3/8, 3/8 and 1/8.
            float s = 1 - t;
            node.setPosition(
                from * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) + to * (t * t * t));
        };
    });
}

Action jumpTo(double seconds, Vec2 to, float height, int jumps) {
    return timed(seconds, [=](Node& node) {
        return [=, from = node.position()](Node& node, float t) {
            // phase runs from 0 to 1 within each jump, and 4 * phase * (1 - phase) is a parabola
            // with its top of 1 in the middle. With two jumps, t 0.25 is the top of the first; at
            // t 1 phase is 0, so the node lands on to.
            float phase = t * float(jumps) - std::floor(t * float(jumps));
            node.setPosition(between(from, to, t) + Vec2{0, height * 4 * phase * (1 - phase)});
        };
    });
}

Action scaleTo(double seconds, float scale) { return scaleTo(seconds, scale, scale); }

Action scaleTo(double seconds, float x, float y) {
    return timed(seconds, [=](Node& node) {
        return [=, from = node.scale()](
                   Node& node, float t) { node.setScale(between(from.x, x, t), between(from.y, y, t)); };
    });
}

Action scaleBy(double seconds, float factor) {
    return timed(seconds, [=](Node& node) {
        return [=, from = node.scale()](Node& node, float t) {
            float now = between(1, factor, t);
            node.setScale(from.x * now, from.y * now);
        };
    });
}

Action rotateTo(double seconds, float degrees) {
    return timed(seconds, [=](Node& node) {
        // Goes straight through the numbers and does not look for the shorter way: from 350 to 10
        // it turns back by 340 degrees.
        return [=, from = node.rotation()](Node& node, float t) { node.setRotation(between(from, degrees, t)); };
    });
}

Action rotateBy(double seconds, float degrees) {
    return timed(seconds, [=](Node& node) {
        // Counts from the rotation at the start, so unlike moveBy() it overwrites what others turn
        // meanwhile.
        return [=, from = node.rotation()](Node& node, float t) { node.setRotation(from + degrees * t); };
    });
}

Action turnCard(double seconds, float degrees) {
    return timed(seconds, [=](Node& node) {
        return [=, from = node.scale()](Node& node, float t) {
            // Only the width follows the cosine: at 90 degrees it is 0, and at 180 the node is
            // mirrored at its full width.
            node.setScale(from.x * std::cos(degrees * t * std::numbers::pi_v<float> / 180), from.y);
        };
    });
}

Action fadeTo(double seconds, int opacity) {
    return timed(seconds, [=](Node& node) {
        return [=, from = node.opacity()](
                   Node& node, float t) { node.setOpacity(int(std::lround(between(float(from), float(opacity), t)))); };
    });
}

Action fadeIn(double seconds) { return fadeTo(seconds, 255); }
Action fadeOut(double seconds) { return fadeTo(seconds, 0); }

Action tintTo(double seconds, Color color) {
    return timed(seconds, [=](Node& node) {
        return [=, from = node.tint()](Node& node, float t) {
            auto mix = [t](uint8_t a, uint8_t b) { return uint8_t(std::lround(between(a, b, t))); };
            // Alpha becomes 255 whatever color holds.
            node.setTint({mix(from.r, color.r), mix(from.g, color.g), mix(from.b, color.b), 255});
        };
    });
}

Action blink(double seconds, int times) {
    return timed(seconds, [=](Node& node) {
        return [=, before = node.visible()](Node& node, float t) {
            float phase = t * float(times) - std::floor(t * float(times));
            // Each blink hides the node for its first half and shows it for the second; the end
            // restores the visibility it had at the start.
            node.setVisible(t >= 1 ? before : phase >= 0.5f);
        };
    });
}

Action overTime(double seconds, std::function<void(Node&, float)> f) {
    // Each start gets a fresh copy of f, so state kept inside it begins anew on every pass.
    return timed(seconds, [f = std::move(f)](Node&) { return f; });
}

Action delay(double seconds) {
    return timed(seconds, [](Node&) { return [](Node&, float) {}; });
}

Action call(std::function<void()> f) {
    return once([f = std::move(f)](Node&) { f(); });
}
Action placeAt(Vec2 position) {
    return once([=](Node& node) { node.setPosition(position); });
}
Action show() {
    return once([](Node& node) { node.setVisible(true); });
}
Action hide() {
    return once([](Node& node) { node.setVisible(false); });
}
Action removeSelf() {
    return once([](Node& node) { node.remove(); });
}

Action sequence(std::vector<Action> actions) { return {std::make_unique<Sequence>(std::move(actions))}; }
Action together(std::vector<Action> actions) { return {std::make_unique<Together>(std::move(actions))}; }
Action repeat(int times, Action action) { return {std::make_unique<Repeat>(times, std::move(action))}; }
Action forever(Action action) { return {std::make_unique<Repeat>(-1, std::move(action))}; }

Action eased(Easing easing, Action action) {
    // The cast is unchecked, so action must come from timed(), as moves, fades and delays do. A
    // sequence, a repeat or a call must not be passed; ease the parts inside it instead.
    static_cast<Timed&>(*action.step).easing = std::move(easing);
    return action;
}

namespace ease {
constexpr float OVERSHOOT = 1.70158f;

// Dips to about -0.1 near t 0.42 before it rises to 1, so the eased property first moves a little
// the wrong way.
float backIn(float t) { return t * t * ((OVERSHOOT + 1) * t - OVERSHOOT); }
float backOut(float t) { return 1 - backIn(1 - t); }
float bounceOut(float t) {
    // Four parabolas that meet at 1, with low points at 0.75, 0.9375 and 0.984375 after the first
    // fall, so each bounce is a quarter as high as the last.
    constexpr float N = 7.5625f, D = 2.75f;
    if (t < 1 / D) return N * t * t;
    if (t < 2 / D) return t -= 1.5f / D, N * t * t + 0.75f;
    if (t < 2.5f / D) return t -= 2.25f / D, N * t * t + 0.9375f;
    return t -= 2.625f / D, N * t * t + 0.984375f;
}
float bounceIn(float t) { return 1 - bounceOut(1 - t); }
// The formula alone would stop at about 0.999, hence the fixed 1 at the end.
float exponentialOut(float t) { return t >= 1 ? 1 : 1 - std::pow(2.f, -10 * t); }
float sineInOut(float t) { return (1 - std::cos(std::numbers::pi_v<float> * t)) / 2; }
Easing in(float rate) {
    return [=](float t) { return std::pow(t, rate); };
}
Easing out(float rate) {
    // The inverse of in(): with rate 2, t 0.25 gives 0.5.
    return [=](float t) { return std::pow(t, 1 / rate); };
}
Easing inOut(float rate) {
    // Two mirrored halves that meet at 0.5: with rate 2, t 0.25 gives 0.125 and t 0.75 gives
    // 0.875.
    return [=](float t) { return t < 0.5f ? std::pow(2 * t, rate) / 2 : 1 - std::pow(2 - 2 * t, rate) / 2; };
}
}  // namespace ease
