// What nodes do over time: node.run(sequence(moveTo(0.2, {x, y}), call([] { … }), removeSelf())).
#pragma once
#include "engine/geometry.h"

#include <functional>
#include <memory>

class Node;

class Action {
public:
    // A step reports the time it had no use for, so that what follows can use it within the same
    // frame. One that needs 0.05 more and is given 0.08 returns 0.03. An exact end returns 0,
    // which is why -1 and not 0 has to mean that it goes on.
    class Step {
    public:
        virtual ~Step() = default;
        virtual void start(Node&) {}
        // Returns the time left over once it has ended, -1 while it goes on.
        virtual double advance(Node& node, double dt) = 0;
    };
    // Not explicit, so a bare unique_ptr to a step turns into an Action where one is expected. The
    // Action owns its step alone and can therefore be moved but not copied.
    Action(std::unique_ptr<Step> step) : step(std::move(step)) {}

    std::unique_ptr<Step> step;
};

Action moveTo(double seconds, Vec2 to);
Action moveBy(double seconds, Vec2 by);
Action bezierTo(double seconds, Vec2 control1, Vec2 control2, Vec2 to);
Action jumpTo(double seconds, Vec2 to, float height, int jumps);
Action scaleTo(double seconds, float scale);
Action scaleTo(double seconds, float x, float y);
Action scaleBy(double seconds, float factor);
Action rotateTo(double seconds, float degrees);
Action rotateBy(double seconds, float degrees);
Action turnCard(double seconds, float degrees);  // about the vertical axis: the width follows the cosine
Action fadeTo(double seconds, int opacity);
Action fadeIn(double seconds);
Action fadeOut(double seconds);
Action tintTo(double seconds, Color color);
Action blink(double seconds, int times);
Action overTime(double seconds, std::function<void(Node&, float progress)> f);  // progress from 0 to 1

Action delay(double seconds);
Action call(std::function<void()> f);
Action placeAt(Vec2 position);
Action show();
Action hide();
Action removeSelf();

Action sequence(std::vector<Action> actions);
Action together(std::vector<Action> actions);
template <class... Rest>
Action sequence(Action first, Rest... rest) {
    // Filled by push_back and not by a braced list, because an initializer list copies its
    // elements and an Action can't be copied. The fold below runs from left to right, which keeps
    // the order of the arguments.
    std::vector<Action> all;
    all.push_back(std::move(first));
    (all.push_back(std::move(rest)), ...);
    // A vector doesn't convert to Action, so this reaches the overload that takes the whole list
    // and not this template again.
    return sequence(std::move(all));
}
template <class... Rest>
Action together(Action first, Rest... rest) {
    std::vector<Action> all;
    all.push_back(std::move(first));
    (all.push_back(std::move(rest)), ...);
    return together(std::move(all));
}
Action repeat(int times, Action action);
Action forever(Action action);

// eased(ease::backOut, moveTo(…)): bends the course of one timed action.
using Easing = std::function<float(float)>;
Action eased(Easing easing, Action timed);
namespace ease {
float backIn(float t);
float backOut(float t);
float bounceIn(float t);
float bounceOut(float t);
float exponentialOut(float t);
float sineInOut(float t);
Easing in(float rate);
Easing out(float rate);
Easing inOut(float rate);
}  // namespace ease

void advanceActions(double dt);
