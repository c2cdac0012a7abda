// The bridge of one stick: it grows while the finger is down, then falls. It must end on the next pillar.
#include "engine/layout.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "games/game.h"
#include "ui/doors/world.h"
#include "ui/popups/toast.h"

namespace {
constexpr float HEIGHT = 300, LEFT = 100, THICK = 4;  // of the pillars, of the one he stands on, of the stick

// begin() grows the stick, release() lets it fall, and walk() measures it and leads to goOn() or
// fall(). isBusy holds from the touch until goOn() has the next pillar in place; fall() leaves it
// set, so no new stick starts before the replay.
class SceneRat : public Game {
public:
    SceneRat()
        : Game("dawn"),
          pillar(&addPillar(LEFT)),
          next(&addPillar(float(between(200, 500)))),
          stick(layout.add<Image>("games/plank.png")),
          walker(layout.add<Node>()),
          figure(walker.add(Layout::loadNode("soldier/infantry.csb"))) {
        stick.setName("stick");
        stick.setEdges({2, 2, 2, 2});
        stick.setAnchor({0, 0});
        walker.setName("walker");
        walker.setPosition(edge(), HEIGHT);
        figure.setPosition(-12, 2);  // before the edge
        grow(0);
        look("stand2");
        press(layout.find("score"), {.scale = 0.95f}, [this] {
            constexpr int ENOUGH = 30;
            // The score is also a way out: from 30 points on, a tap on it leaves the scene.
            if (score() >= ENOUGH) director().pop();
            else Toast::show(text(6540007));
        });
    }

private:
    Image& addPillar(float x) {
        auto& added = layout.add<Image>("games/pillar.png");
        added.setName("pillar");
        added.setEdges({4, 4, 18, 2});
        added.setAnchor({0, 0});
        added.setSize({float(between(10, 100)), HEIGHT});
        added.setPosition(x, 0);
        return added;
    }
    // Reckons from LEFT and not from the pillar's position, as goOn() needs this goal while the
    // pillar is still sliding there.
    float edge() const { return LEFT + pillar->size().width; }
    void look(std::string_view clip) { figure.timeline().play(clip, {.loop = true}); }

    void grow(float to) {
        length = to;
        stick.setSize({THICK, length});
        stick.setVisible(length > 0);
    }

    bool begin(Vec2) override {
        if (isBusy) return false;
        isBusy = true;
        stick.setRotation(0);
        // Upright on the last THICK units of the pillar. The anchor is its lower left corner,
        // about which release() turns it over the gap.
        stick.setPosition(edge() - THICK, HEIGHT);
        growing = eachFrame(this, [this](double) { grow(length + 1); });
        return true;
    }

    void release() override {
        growing.stop();
        stick.run(sequence(rotateTo(1, 90), call([this] { walk(); })));
    }

    void walk() {
        // The lengths that end on the next pillar. With him at 150 and a pillar 60 wide at 300
        // they go from 150 to 210: 180 holds and he walks to 360, its far edge; 120 takes him to
        // 270, where he falls.
        const float from = walker.position().x, least = next->position().x - from, most = least + next->size().width;
        const bool holds = length >= least && length <= most;
        look("walk2");
        walker.run(sequence(eased(ease::exponentialOut, moveTo(1, {from + (holds ? most : length), HEIGHT})),
            call([this, holds] { holds ? goOn() : fall(); })));
    }

    void fall() {
        walker.run(sequence(together(rotateBy(1, 720), moveTo(1, {walker.position().x, -10})),
            call([this] { offerReplay<SceneRat>(); })));
    }

    void goOn() {
        look("stand2");
        grow(0);
        pillar->run(sequence(moveTo(0.5, {-LEFT, 0}), removeSelf()));
        // From here on edge() measures the new pillar, so the old one is sent off before this and
        // the walker's goal is taken after it.
        pillar = next;
        pillar->run(moveTo(1, {LEFT, 0}));
        // The same distance in the same time as the pillar below him, so he stays at its edge.
        walker.run(moveTo(1, {edge(), HEIGHT}));
        next = &addPillar(1000);
        next->run(sequence(moveTo(1, {float(between(200, 500)), 0}), call([this] {
            // Touches count again once the new pillar stands still, as walk() reads its position.
            isBusy = false;
            addPoint();
        })));
    }

    Image *pillar, *next;
    Image& stick;
    Node &walker, &figure;
    float length = 0;
    Timer growing;
    bool isBusy = false;
};
const bool opened = cls::SceneRat.opens<SceneRat>();
}  // namespace
