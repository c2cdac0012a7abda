/*
 * Gives a figure the moves of a soldier. Clips are started through act, which notes where he
 * looks; runToAttack reads that to choose his place, gets him there with runTo and then calls
 * playAttack. Events of the attack clip call shoot, which adds a stone or an arrow to the soldier
 * and removes it at the end of its flight. playDeath fades the picture, but leaves the node to its
 * owner.
 */
#include "ui/figures/soldier.h"

#include "engine/action.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/particles.h"

#include <random>

constexpr float TURN = 57.29578f;

static float between(float least, float most) {
    static std::mt19937 random{std::random_device{}()};
    return std::uniform_real_distribution<float>(least, most)(random);
}

Soldier::Soldier(std::string_view kind) : Figure(fmt::format("soldier/{}.csb", kind)), kind(kind) {}

void Soldier::act(std::string_view what, int direction, PlayOptions options) {
    // Keeps the true direction, so tip and runToAttack needn't know which clips count otherwise.
    looksTo = direction % 8;
    // The clips of the Black Knight count from the other side.
    play(what, kind == "anubis" ? (looksTo + 4) % 8 : looksTo, std::move(options));
}

void Soldier::playStand(int direction) { act(kind == "anubis" ? "walk" : "stand", direction, {}); }
void Soldier::playWalk(int direction) { act("walk", direction); }

void Soldier::playDeath(int direction) {
    act("death", direction, {});
    body().run(sequence(delay(1.5), fadeOut(1)));
}

void Soldier::playAttack(Vec2 target, float spread) {
    act("attack", directionOf(target),
        {.loop = true, .event = [this, target, spread](std::string_view) { shoot(target, spread); }});
}

void Soldier::runTo(Vec2 place, std::function<void()> arrived) {
    constexpr float SPEED = 150;
    // 300 away takes 2 s. This moves him only: the clip has to be started as well, as runToAttack
    // does.
    run(sequence(moveTo((place - position()).length() / SPEED, place), call([arrived = std::move(arrived)] {
        if (arrived) arrived();
    })));
}

void Soldier::runToAttack(Vec2 target, int size, bool dies) {
    constexpr float ARC = 67;
    const bool isEngine = kind == "ballista", isArcher = kind == "archer";
    // They stand round the target on the side that they come from.
    const float aside = isEngine ? 22.5f * float(line) : between(-ARC, ARC);
    // Direction d points to d * 45 - 90 degrees, so + 90 is the opposite side: one who looks
    // right, 2, ends up at 180, left of the target. This has to come before playWalk, which
    // changes looksTo.
    const float angle = (float(looksTo) * 45 + 90 + aside) / TURN;
    // An archer stops 140 to 160 away from a target of size 1, an engine 230 to 250.
    const float radius = between(30, 50) + float(size) * (isEngine ? 50.f : 30.f) +
                         (isEngine      ? 150.f
                             : isArcher ? 80.f
                                        : 0.f);
    const Vec2 off{std::cos(angle) * radius, std::sin(angle) * radius};
    playWalk(directionOf(target + off - position()));
    runTo(target + off, [=, this] {
        // From his place the target lies at -off. The size serves as the spread, so arrows scatter
        // more over a larger target.
        playAttack(off * -1, float(size));
        if (dies) run(sequence(delay(between(5, 8)), call([this] { playDeath(looksTo); })));
    });
}

// An arrow tips over on its arc. One that comes towards the player or flies away from him is seen from its end, at
// first or at last.
static void tip(Node& arrow, int direction, double seconds) {
    constexpr float OVER = 125;
    auto bent = [&](Action action) {
        // Straight to the right or left, 2 and 6, the arrow turns evenly.
        if (direction % 4 == 2) return action;
        const bool isAway = direction > 2 && direction < 6;
        return eased(isAway ? ease::in(2) : ease::out(2), std::move(action));
    };
    if (direction % 4) {
        const bool isLeft = direction > 4;
        arrow.setRotation(isLeft ? -135 : -45);
        arrow.run(bent(rotateBy(seconds, isLeft ? -OVER : OVER)));
    } else {
        const bool isAway = direction == 4;
        arrow.setRotation(isAway ? -90 : 90);
        arrow.setScale(isAway ? 1 : 0, 1);
        arrow.run(bent(scaleTo(seconds, isAway ? 0 : 1, 1)));
    }
}

std::unique_ptr<Node> makeStone(Node& ground) {
    auto stone = Layout::loadNode("soldier/Node_StoneEffect.csb");
    stone->setName("stone");
    for (auto& part : stone->children())
        if (auto* dust = dynamic_cast<Particles*>(part.get())) dust->setFree(ground);
    return stone;
}

void Soldier::shoot(Vec2 target, float spread) {
    const bool isEngine = kind == "ballista";
    const Vec2 start{0, isEngine ? 60.f : 40.f};
    // Stones hit the point itself; arrows miss it by up to 40 sideways and 20 up or down, times
    // the spread.
    const Vec2 end = isEngine ? target : target + Vec2{between(-40, 40) * spread, between(-20, 20) * spread};
    const float high = (target - start).length() * (isEngine ? 1.5f : 1);
    // Over a distance of 300 an arrow flies 1 s, a stone 0.6 s.
    const double seconds = target.length() / (isEngine ? 500 : 300);

    Node& shot = add(isEngine ? makeStone(*this) : std::make_unique<Image>("soldier/archer/arrow.png"));
    shot.setPosition(start);
    if (!isEngine) tip(shot, looksTo, seconds);
    const Vec2 top{target.x / 2, (target.y - start.y) / 2 + high};
    shot.run(sequence(eased(ease::out(2), bezierTo(seconds, start, top, end)), removeSelf()));
}
