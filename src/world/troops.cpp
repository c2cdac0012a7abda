/*
 * Builds the figures of one march and plays their walk, siege and fight. The constructor chooses
 * between a balloon, a cart, a lone soldier and full ranks; the figures are children of the node,
 * and soldiers merely points at those that walk and fight. fight() sets began and ends by the
 * server's clock, and a check in every frame removes the node once ends has passed, so endFight()
 * and entered() work by changing ends alone. The outcome ribbon and a monster's death are timed on
 * the map's trackContainer instead, because they may come after the march is gone.
 */
#include "world/troops.h"

#include "engine/image.h"
#include "engine/layout.h"
#include "engine/sound.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "model/exacttime.h"
#include "model/user.h"
#include "tables/war.h"
#include "world/airlift.h"
#include "world/monster.h"
#include "world/world.h"

// Degrees in a radian. wayOf(90) divides to about 1.5708 and gives (0, 1), so angles run from the
// x axis towards y.
constexpr float TURN = 57.29578f;
constexpr int OUTCOME_Z = 2000;
constexpr int BANNER_Z = 1000;  // above all soldiers, who hide each other by where they stand

static Vec2 wayOf(float degrees) { return {std::cos(degrees / TURN), std::sin(degrees / TURN)}; }

static std::unique_ptr<Node> cart(int direction, bool isLoaded) {
    auto cart = std::make_unique<Figure>("soldier/carriage.csb");
    cart->play("", direction);
    cart->find("stuff").setVisible(isLoaded);
    return cart;
}

// Carts, scouts and black knights are drawn without their army, so they pass whatever it holds.
// The others need one that parses to a map or a list, as lineUp() reads its ranks from it.
bool MarchTroops::isReadable(const March& march) {
    const bool hasRanks =
        march.type != March::transport && march.type != March::scout && march.type != March::blackKnight;
    const Value army = Value::parse(march.army);
    return !hasRanks || army.isMap() || army.isList();
}

MarchTroops::MarchTroops(const March& march, float degrees, const MarchStaging& staging)
    : staging(staging), direction(directionOf(wayOf(degrees))) {
    // Carts, trucks and spies never enter soldiers, so for them the loops over it, here and in
    // playStand() or fight(), do nothing.
    auto alone = [&](const char* kind) { soldiers = {&add<Soldier>(kind)}; };
    if (staging.flies) board(march, degrees);
    else if (march.type == March::transport) add(cart(direction, march.state == "go"));
    else if (march.type == March::scout) alone("cavalry");
    else if (march.type == March::blackKnight) alone("anubis");
    else lineUp(march, degrees);
    for (auto* soldier : soldiers) soldier->playWalk(direction);
}

// Turned to their way. Engines spread round what they attack.
void MarchTroops::lineUp(const March& march, float degrees) {
    const Vec2 ahead = wayOf(degrees);
    int engines = 0;
    for (auto& [kind, at, behind] : ranksOf(Value::parse(march.army), staging.ranks).places) {
        // Turns the place in the ranks by the march's angle; at.x points ahead. Heading along (0,
        // 1), a place of (10, 5) becomes (-5, 10).
        const Vec2 place{at.x * ahead.x - at.y * ahead.y, at.x * ahead.y + at.y * ahead.x};
        auto& soldier = addSoldier(kind, place);
        // Engines get lines in turn on both sides of the middle: 0, 1, -1, 2, -2. The counter goes
        // up after its use, so the first stays in the middle.
        if (kind == std::string_view("ballista"))
            soldier.line = (engines % 2 ? 1 : -1) * ((engines + 1) / 2), ++engines;
        // Without a gate to come through, soldiers are visible at once. Otherwise a soldier 2
        // ranks behind, at 0.5 seconds a rank, starts to appear after 1 second.
        if (!staging.fadesIn) continue;
        soldier.setOpacity(0);
        soldier.run(sequence(delay(behind * staging.fadesIn), fadeIn(1)));
    }
    addBanner(march);
}

Soldier& MarchTroops::addSoldier(std::string_view kind, Vec2 place) {
    auto made = std::make_unique<Soldier>(kind);
    Soldier& soldier = *made;
    soldier.setPosition(place);
    // A higher place gives a lower order: y 30 is drawn at -30, behind y -10 at 10.
    add(std::move(made), int(-place.y));  // they hide each other by where they stand
    soldiers.push_back(&soldier);
    return soldier;
}

void MarchTroops::board(const March& march, float degrees) {
    if (march.type == March::transport || march.type == March::gather) return void(add(makeTruck(direction)));
    if (march.type == March::scout) return void(add(makeSpy(direction)));
    for (auto& [kind, place] : seatsOf(march, degrees)) addSoldier(kind, place);
    addBalloon(*this, soldiers, march, direction);
}

void MarchTroops::addBanner(const March& march) {
    auto flag = std::make_unique<Image>(fmt::format("soldier/flag/{}.png", direction));
    flag->setAnchor({0.5f, 0.25f});
    flag->setPosition(20, 0);
    add(std::move(flag), BANNER_Z);

    auto* hero = config::tempHeroDetail.find(int(Value::parse(march.hero)["code"].num()));
    // The flag is already up by now; a march whose hero isn't in the table goes with the flag
    // alone.
    if (!hero) return;
    auto card = Layout::loadNode("layout/Node_TroopsHero.csb");
    card->find<Image>("img_frame").setPicture(fmt::format("common/common_itembg{}.png", std::clamp(hero->color, 1, 7)));
    card->find<Image>("img_hero").setPicture("hero/" + hero->pic + ".png");
    card->setPosition(20, 0);
    add(std::move(card), BANNER_Z + 1);
}

void MarchTroops::playStand() {
    stands = true;
    for (auto* soldier : soldiers) soldier->playStand(direction);
}

void MarchTroops::setPaused(bool paused) {
    isPaused = paused;
    pauseActions(paused);
    for (auto& child : children())
        if (auto* figure = dynamic_cast<Figure*>(child.get())) figure->setPaused(paused);
}

void MarchTroops::playAttack(Vec2 target) {
    stands = true;
    // The target is on the map, a soldier's place is within the march. Taking off both gives each
    // his own direction to it.
    for (auto* soldier : soldiers) soldier->playAttack(target - position() - soldier->position());
}

// For all to see, when it was the player's fight.
static void showOutcome(const World& world, const March& march, Vec2 target) {
    constexpr int WON = 2;  // by who marched
    // The result is told from the marcher's side, so it is turned round for a defender: a 2
    // against the player's castle gives true == false, a defeat. For an own march the same 2 is a
    // victory.
    const bool isOwn = march.isMySelf, isVictory = (march.resultState == WON) == isOwn;
    if (!isOwn && march.targetUid != UserProxy::uid) return;
    Audio::playEffect("sound45");
    constexpr double FOUGHT = 4;
    // Timed on the map's layer, and with no pointer to the march, which may be removed before or
    // while the ribbon shows.
    after(&world.trackContainer, FOUGHT, [&layer = world.trackContainer, isVictory, target] {
        constexpr float HIGH = 150;
        auto ribbon = Layout::loadPart("layout/Node_FightOutcome.csb", isVictory ? "won" : "lost");
        ribbon->setAnchor({0.5f, 0.5f});
        ribbon->setPosition(target + Vec2{0, HIGH});
        ribbon->setScale(0);
        ribbon->run(sequence(eased(ease::backOut, scaleTo(0.4, 1)), delay(2),
            together(moveBy(0.5, {0, 60}), fadeOut(0.5)), removeSelf()));
        layer.add(std::move(ribbon), OUTCOME_Z);
        Audio::playEffect(isVictory ? "sound47" : "sound15");
    });
}

// Once that second of the server's clock has come, or as soon as the map is seen again.
static void at(Node& map, double time, std::function<void()> f) {
    // The callback has to stop the very timer that is assigned only after the callback is made, so
    // both share it. Stopping it before f() lets f() run once.
    auto timer = std::make_shared<Timer>();
    *timer = eachFrame(&map, [=, f = std::move(f)](double) {
        if (exactTime() < time) return;
        timer->stop();
        f();
    });
}

void MarchTroops::fight(const World& world, const March& march, Vec2 target) {
    enum Result { standsFirm = 1, falls = 2 };
    constexpr double ALL_HAVE_FALLEN = 13;
    const bool isLost = dies(march.resultState);
    fights = true;
    began = exactTime();
    // A lost fight lasts its fixed time, whatever the staging says, to leave room for all to fall.
    ends = began + (isLost ? ALL_HAVE_FALLEN : staging.fight);

    auto* object = proxy::worldProxy.getObject(march.toPosX, march.toPosY);
    // No single blow fells a world boss: a letter tells what it was worth.
    const bool isDecided = !object || object->type != MapObject::worldBoss;
    if (isDecided && !staging.isSilent) showOutcome(world, march, target);
    // The monster can leave the map during the fight, so it is held weakly and tested again before
    // each later use.
    Weak<Monster> monster = object ? dynamic_cast<Monster*>(world.getObject(object->x, object->y)) : nullptr;
    const Vec2 enemy = target - position() - Vec2{0, monster ? Monster::FEET : 0};
    // Monsters are larger than what they stand on; castles have walls to keep before.
    const int size = object ? object->size : 1, room = size + (size > 1 ? 4 : monster ? 1 : 0);
    for (auto* soldier : soldiers) {
        if (staging.flies) bombard(*soldier, enemy, isLost);
        else soldier->runToAttack(enemy, room, isLost);
    }
    if (monster && !isLost) monster->playAttack(enemy * -1);
    eachFrame(this, [this, monster, result = march.resultState](double) {
        if (exactTime() < ends) return;
        if (monster && result == standsFirm) monster->playStand();
        remove();
    });

    if (!object || march.resultState != falls || object->type != MapObject::monster) return;
    // He goes with the map, however soon the victors do.
    at(world.trackContainer, began + 4, [monster, &names = world.labelContainer, key = object->key()] {
        if (!monster) return;
        monster->playDeath();
        if (Node* name = names.child(key)) name->run(fadeOut(1));
    });
    at(world.trackContainer, began + 7, [x = object->x, y = object->y, code = object->code] {
        // Looked up again after 7 seconds: the tile may be empty by then or hold something else,
        // and an object with another code must stay.
        auto* fallen = proxy::worldProxy.getObject(x, y);
        if (fallen && fallen->code == code) proxy::worldProxy.removeObject(x, y);
    });
}

// Who comes back to the map soon enough still sees the end.
void MarchTroops::entered() {
    constexpr double SEEN = 4, LATEST = 11;
    // Never shortens a fight. If it began at 100 and ends at 105, coming back at 103 moves the end
    // to 107, and at 109 to 111, the latest. An ends of 0 is left alone, or endFight() would be
    // undone.
    if (fights && ends) ends = std::max(ends, std::min(exactTime() + SEEN, began + LATEST));
}
