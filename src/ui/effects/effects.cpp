/*
 * Short effects are built from actions on the node they change, or on a helper node that removes
 * itself at the end. The movements measure from where the node stands at the call:
 * fadeInMoveForm() takes that place as its goal, so the node must be laid out by then.
 */
#include "ui/effects/effects.h"

#include "engine/director.h"
#include "engine/place.h"
#include "engine/timer.h"
#include "tables/text.h"
#include "ui/colors.h"
#include "ui/format.h"

#include <typeinfo>

void grayOut(Node& node, bool gray) {
    node.setGray(gray);
    // Exactly Image: a class derived from it is left alone, along with all it holds.
    for (auto& child : node.children())
        if (typeid(*child) == typeid(Image)) grayOut(*child, gray);
}

void nodeSwing(Node& node) {
    // Turning about {0.5, 0} needs that anchor, and setting it shifts the node. The box before and
    // after tells by how much: if its left edge went from 100 to 80, the position gets 20 back.
    Rect before = node.box();
    node.setAnchor({0.5f, 0});
    Rect after = node.box();
    node.setPosition(node.position() + Vec2{before.x - after.x, before.y - after.y});
    auto turn = [](float degrees) { return eased(ease::inOut(0.1f), rotateBy(0.1, degrees)); };
    // 12 - 25 + 25 - 12 is 0, so the node doesn't drift from round to round.
    node.run(forever(sequence(turn(12), turn(-25), turn(25), turn(-12), delay(3))));
}

void fadeInMoveForm(Node& node, Vec2 from) {
    Vec2 home = node.position();
    node.setPosition(from);
    node.setScale(0);
    node.run(together(scaleTo(0.2, 1), moveTo(0.2, home)));
}

void fadeOutMoveForm(Node& node, Vec2 to, std::function<void()> done) {
    node.run(sequence(together(scaleTo(0.3, 0), moveTo(0.3, to)), call([done = std::move(done)] {
        if (done) done();
    })));
}

void rollLabel(Text& label, int64_t from, int64_t to, std::function<std::string(int64_t)> write) {
    constexpr int TAG = -113;
    if (from == to) return;
    if (Node* other = label.child(TAG)) other->remove();
    int64_t way = to - from;
    // Beyond 120 a step is a 120th of the way, rounded down: 1000 goes by 8, -1000 by -9. Shorter
    // ways go by 1 a frame.
    int64_t step = std::abs(way) > 120 ? int64_t(std::floor(double(way) / 120)) : way > 0 ? 1 : -1;
    Node& roll = label.add(std::make_unique<Node>(), 0, TAG);
    eachFrame(&roll,
        [&label, &roll, before = label.text(), shown = from, step, to, write = std::move(write)](double) mutable {
            // Who has written another number meanwhile knows a newer one.
            if (label.text() != before && label.text() != write(to)) return roll.remove();
            shown += step;
            // The last step may overshoot, so it is cut to the goal.
            if (step > 0 ? shown >= to : shown <= to) shown = to, roll.remove();
            label.setText(before = write(shown));
        });
}

void progressTo(Bar& bar, float percent, int steps) {
    // Ends an earlier run, which would pull against this one; the bar goes on from where that got
    // to. From 20 to 70 in 10 steps adds 5 each time.
    bar.stopActions();
    float from = bar.percent();
    bar.run(repeat(steps, sequence(delay(0.02), call([&bar, from, percent, steps, i = 0]() mutable {
        bar.setPercent(from + (percent - from) * float(++i) / float(steps));
    }))));
}

void addPowerAnimal(int64_t change) {
    Scene* scene = director().running();
    if (!scene) return;
    auto banner = std::make_unique<Row>();
    banner->setGap(16);
    for (auto& [words, color] : {std::pair{text(102163), COLOR_WHITE}, std::pair{signedText(change), COLOR_GOLDEN}}) {
        auto& part = banner->add<Text>(words, 35.f, color);
        part.setStyle({.size = 35, .title = true});
        part.setOutline(2);
    }
    Size window = director().window();
    banner->setAnchor({0.5f, 0.5f});
    banner->setPosition(window.width / 2, window.height * 0.64f);  // a toast may lie above it
    banner->run(sequence(scaleTo(0.3, 1.4f), scaleTo(0.3, 1), delay(0.5), removeSelf()));
    scene->add(std::move(banner), 9999);
}
