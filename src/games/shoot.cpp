// A cannon against a ball on a post: it rises while the finger is down, and fires when that lifts.
#include "engine/timer.h"
#include "games/game.h"
#include "ui/doors/world.h"

#include <numbers>

namespace {
constexpr float GROUND = 100, SPEED = 500;
constexpr Vec2 PIVOT{70, 125};  // of the barrel

// A round runs through begin(), fire(), fly() and then hit() or lose(). isBusy is true until the
// first post has arrived, and from a touch until the next one has, so no second shot can start.
// lose() leaves it set.
class SceneShoot : public Game {
public:
    SceneShoot() : Game("day"), cannon(layout.add<Node>()), barrel(cannon.add<Image>("games/barrel.png")) {
        barrel.setName("barrel");
        barrel.setAnchor({0.1f, 0.5f});
        barrel.setPosition(PIVOT);
        cannon.add<Image>("games/carriage.png").setPosition(PIVOT - Vec2{0, 12});
        addTarget();
    }

private:
    void addTarget() {
        // The post slides in at 320 units a second wherever it stops: for x = 320 that takes (1280
        // - 320) / 320 = 3 seconds.
        const float x = float(between(200, 500)), from = 1280, seconds = (from - x) / 320;
        height = float(between(20, 300));
        post = &layout.add<Image>("games/post.png");
        post->setName("post");
        post->setEdges({4, 4, 12, 2});
        post->setAnchor({0.5f, 0});
        post->setSize({30, height});
        post->setPosition(from, GROUND);
        post->run(sequence(moveTo(seconds, {x, GROUND}), call([this] { isBusy = false; })));
        ball = &layout.add<Image>("games/target.png");
        ball->setName("ball");
        ball->setSize({40, 40});
        // 20 is half the ball's height, so it sits on the post. Both move for the same time, which
        // keeps it there on the way.
        ball->setPosition(from, GROUND + height + 20);
        ball->run(moveTo(seconds, {x, GROUND + height + 20}));
        // Kept for lose(), which has to stop it.
        blinking = ball->run(forever(blink(1, 10)));
        angle = 0;
        barrel.run(rotateTo(0.5, 0));
    }

    bool begin(Vec2) override {
        if (isBusy) return false;
        isBusy = isAiming = true;
        aiming = eachFrame(this, [this](double) {
            // One degree a frame. At -90 the barrel points straight up and fires by itself.
            barrel.setRotation(float(--angle));
            if (angle == -90) fire();
        });
        return true;
    }
    void release() override {
        if (isAiming) fire();
    }

    void fire() {
        // Cleared here so that lifting the finger after the shot at -90 doesn't fire again.
        isAiming = false;
        aiming.stop();
        constexpr float LENGTH = 50;
        // Turns the barrel's negative degrees into radians that count upwards: -90 becomes pi / 2,
        // for which way(50) is about (0, 50).
        heading = float(-angle) * std::numbers::pi_v<float> / 180;
        auto& shot = layout.add<Image>("games/shot.png");
        shot.setName("shot");
        shot.setSize({12, 12});
        shot.setPosition(PIVOT + way(LENGTH));
        flight = eachFrame(&shot, [this, &shot](double dt) { fly(shot, shot.position() + way(SPEED * float(dt))); });
    }
    Vec2 way(float length) const { return {length * std::cos(heading), length * std::sin(heading)}; }

    void fly(Image& shot, Vec2 to) {
        const Size window = director().window();
        const bool isAtTarget = std::abs(to.x - post->position().x) < 20;
        // The ground isn't tested, as headings from 0 to half a turn don't lead down.
        if (to.x < 0 || to.x > window.width || to.y > std::max(1100.f, window.height)) {
            shot.remove();
            lose();
        } else if (isAtTarget && to.y < GROUND + height) {
            // Swaps left and right but keeps the climb: 60 degrees become 120. The shot stays
            // where it was for this frame.
            heading = std::numbers::pi_v<float> - heading;  // off the post
        } else if (isAtTarget && to.y < GROUND + height + 40) {
            shot.remove();
            hit();
        } else {
            shot.setPosition(to);
        }
    }

    void hit() {
        ball->run(sequence(scaleTo(0.5, 0), call([this] {
            ball->remove();
            // The old post has to be sent off before addTarget() puts a new one into the same
            // pointer.
            post->run(sequence(moveBy(2, {-640, 0}), removeSelf()));
            addTarget();
            addPoint();
        })));
    }

    // The ball comes for the cannon.
    void lose() {
        const Vec2 from = ball->position();
        ball->stopAction(blinking);
        // The blinking may have been stopped while the ball was hidden.
        ball->setVisible(true);
        ball->run(
            sequence(bezierTo(1, from, {(from.x - 50) / 2, from.y + 200}, {70, 110}), scaleTo(0.5, 200), call([this] {
                ball->remove();
                cannon.remove();
                offerReplay<SceneShoot>();
            })));
    }

    Node& cannon;
    Image& barrel;
    Image *post = nullptr, *ball = nullptr;
    float height = 0, heading = 0;
    int angle = 0, blinking = 0;  // degrees, 0 or below; the action
    Timer aiming, flight;
    bool isBusy = true, isAiming = false;
};
const bool opened = cls::SceneShoot.opens<SceneShoot>();
}  // namespace
