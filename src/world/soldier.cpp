/*
 * Plays the animations of one soldier and moves him into a fight. The public play methods choose
 * an act and a direction, and play() turns them into a named animation, mirrored if need be.
 * runToAttack() picks a place round the target, runs there and starts the looping attack, whose
 * timeline events let shoot() send off a missile each time. The place depends on the direction
 * kept from the last animation, so he should stand or walk towards the target before he is told to
 * run.
 */
#include "world/soldier.h"

#include "engine/image.h"
#include "engine/layout.h"
#include "engine/timeline.h"

#include <random>

// Degrees in a radian.
constexpr float TURN = 57.29578f;

// Rounds to the nearest eighth. The 10 turns the count so that down is 0 and keeps the sum
// positive: {0, -1} is -90 degrees, so -2 + 10 = 8, which gives 0; {1, 0} gives 10 % 8 = 2, to the
// right.
int directionOf(Vec2 way) { return int(std::floor(std::atan2(way.y, way.x) * TURN / 45 + 0.5f) + 10) % 8; }

static float between(float least, float most) {
    static std::mt19937 random{std::random_device{}()};
    return std::uniform_real_distribution<float>(least, most)(random);
}

Soldier::Soldier(std::string_view kind)
    : kind(kind), figure(add(Layout::loadNode(fmt::format("soldier/{}.csb", kind)))) {}

// Those who look left are drawn as mirrored ones who look right; with the Black Knight it is the other way round.
void Soldier::play(std::string_view act, int towards, bool loops, std::function<void()> shoots) {
    const bool isKnight = kind == "anubis";
    // Only 0 to 4 exist as animations; 5 to 7 are their mirror images. Direction 6 plays number 8
    // - 6 = 2 with a scale of -1. For the knight, 2 becomes 6 and is thus the mirrored one.
    const int seen = isKnight ? (towards + 4) % 8 : towards;
    direction = towards;
    // The figure is mirrored and not the soldier himself, because shots are added to him and would
    // be flipped as well.
    figure.setScale(seen > 4 ? -1 : 1, 1);
    figure.timeline().play(fmt::format("{}{}", act, seen > 4 ? 8 - seen : seen),
                           {.loop = loops, .event = [shoots = std::move(shoots)](std::string_view) {
                                if (shoots) shoots();
                            }});
}

void Soldier::playStand(int towards) { play(kind == "anubis" ? "walk" : "stand", towards, false); }
void Soldier::playWalk(int towards) { play("walk", towards, true); }

void Soldier::playDeath(int towards) {
    play("death", towards, false);
    // Only the figure fades, 1.5 seconds after the fall begins. The node itself stays until its
    // owner removes it.
    figure.run(sequence(delay(1.5), fadeOut(1)));
}

void Soldier::playAttack(Vec2 target, float spread) {
    play("attack", directionOf(target), true, [this, target, spread] { shoot(target, spread); });
}

void Soldier::runToAttack(Vec2 target, int size, bool dies) {
    constexpr float SPEED = 150, ARC = 67;
    const bool isEngine = kind == "ballista", isArcher = kind == "archer";
    // They stand round the target on the side that they come from.
    const float angle = (float(direction) * 45 + 90 + (isEngine ? 0 : between(-ARC, ARC))) / TURN;
    // For a target of size 2, infantry stops 90 to 110 away, an archer 170 to 190 and a ballista
    // 280 to 300.
    const float radius = between(30, 50) + float(size) * (isEngine ? 50.f : 30.f) +
                         (isEngine   ? 150.f
                          : isArcher ? 80.f
                                     : 0.f);
    const Vec2 off{std::cos(angle) * radius, std::sin(angle) * radius}, way = target + off - position();
    playWalk(directionOf(way));
    // playAttack() wants the target as seen from his new place, which is the opposite of off. The
    // target's size becomes the spread, so arrows scatter wider over a bigger one.
    run(sequence(moveBy(way.length() / SPEED, way), call([=, this] { playAttack(off * -1, float(size)); })));
    // Falls 5 to 8 seconds after arriving. The direction is read only then, when the attack has
    // already set it.
    if (dies) run(sequence(delay(way.length() / SPEED + between(5, 8)), call([this] { playDeath(direction); })));
}

// An arrow or a stone on its arc, turned the way it flies.
void Soldier::shoot(Vec2 target, float spread) {
    const bool isStone = kind == "ballista";
    const Vec2 start = isStone ? Vec2{0, 100} : Vec2{0, 40};
    const Vec2 end = isStone ? target : target + Vec2{between(-40, 40) * spread, between(-20, 20) * spread};
    const float high = (target - start).length() * (isStone ? 1.5f : 1);
    // The control point of the curve below: halfway along, and raised by the distance, or by one
    // and a half times that for a stone.
    const Vec2 top{target.x / 2, (target.y - start.y) / 2 + high};
    auto at = [=](float t) {
        const float s = 1 - t;
        // A cubic Bezier curve whose first two control points are both the start. The weights add
        // up to 1, so t = 0 gives the start and t = 1 the end.
        return start * (s * s * s + 3 * s * s * t) + top * (3 * s * t * t) + end * (t * t * t);
    };
    auto shot = isStone ? Layout::loadNode("soldier/Node_StoneEffect.csb")
                        : std::make_unique<Image>("soldier/archer/arrow.png");
    shot->run(sequence(eased(ease::out(2), overTime(target.length() / (isStone ? 500 : 300),
                                                    [at](Node& node, float t) {
                                                        // The way to a point slightly further on the curve
                                                        // gives the angle. It is negated because rotation
                                                        // counts clockwise and atan2 counterclockwise.
                                                        const Vec2 place = at(t), way = at(t + 0.01f) - place;
                                                        node.setPosition(place);
                                                        node.setRotation(-std::atan2(way.y, way.x) * TURN);
                                                    })),
                       removeSelf()));
    shot->setPosition(start);
    add(std::move(shot));
}
