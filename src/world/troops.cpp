#include "world/troops.h"

#include "engine/image.h"
#include "engine/layout.h"
#include "engine/sound.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "link/settings.h"
#include "model/user.h"
#include "tables/war.h"
#include "world/airlift.h"
#include "world/monster.h"
#include "world/world.h"

constexpr float TURN = 57.29578f;
constexpr int OUTCOME_Z = 2000;
constexpr int BANNER_Z = 1000;  // above all soldiers, who hide each other by where they stand

static Vec2 wayOf(float degrees) { return {std::cos(degrees / TURN), std::sin(degrees / TURN)}; }

static std::unique_ptr<Node> cart(int direction, bool isLoaded) {
    auto cart = Layout::loadNode("soldier/carriage.csb");
    cart->setScale(direction > 4 ? -1 : 1, 1);
    cart->timeline().play(std::to_string(direction > 4 ? 8 - direction : direction), {.loop = true});
    cart->find("stuff").setVisible(isLoaded);
    return cart;
}

bool MarchTroops::isReadable(const March& march) {
    const bool hasRanks =
        march.type != March::transport && march.type != March::scout && march.type != March::blackKnight;
    return !hasRanks || Value::parse(march.army).isMap();
}

MarchTroops::MarchTroops(const March& march, float degrees, const MarchStaging& staging)
    : direction(directionOf(wayOf(degrees))) {
    auto alone = [&](const char* kind) { soldiers = {&add<Soldier>(kind)}; };
    if (config::settings.PP) board(march, degrees);
    else if (march.type == March::transport) add(cart(direction, march.state == "go"));
    else if (march.type == March::scout) alone("cavalry");
    else if (march.type == March::blackKnight) alone("anubis");
    else lineUp(march, degrees, staging);
    for (auto* soldier : soldiers) soldier->playWalk(direction);
}

// The ranks follow one another, infantry first; then all are turned to the way.
void MarchTroops::lineUp(const March& march, float degrees, const MarchStaging& staging) {
    static constexpr struct {
        const char* name;
        int code;
        float lead, depth, gap;  // of a rank, in steps; between its men
    } KINDS[] = {{"infantry", 423, 0, 1, 30},
                 {"cavalry", 424, 0.5f, 2, 40},
                 {"archer", 425, 0, 1, 30},
                 {"ballista", 426, 1, 3, 80}};
    constexpr float STEP = 40;
    constexpr int64_t MANY = 10000;

    const Value army = Value::parse(march.army);
    const Vec2 ahead = wayOf(degrees);
    float behind = 0;
    for (size_t kind = 0; kind < std::size(KINDS); ++kind) {
        auto& [name, family, lead, depth, gap] = KINDS[kind];
        int64_t count = 0;
        for (auto [code, num] : army.members())
            if (toNumber(code) / 100000 == family) count += num.num();
        for (int rank = 0; rank < (count <= 0 ? 0 : count < MANY ? 1 : 2); ++rank, behind += depth)
            for (int i = 0; i < staging.numInLine[kind]; ++i) {
                const float x = -(behind + lead) * STEP * staging.depth;
                const float y = (float(i) - float(staging.numInLine[kind] - 1) / 2) * gap * staging.gap;
                const Vec2 place{x * ahead.x - y * ahead.y, x * ahead.y + y * ahead.x};
                auto soldier = std::make_unique<Soldier>(name);
                soldier->setPosition(place);
                if (staging.fadesIn) {
                    soldier->setOpacity(0);
                    soldier->run(sequence(delay(behind), fadeIn(1)));
                }
                soldiers.push_back(soldier.get());
                add(std::move(soldier), int(-place.y));
            }
    }
    addBanner(march);
}

void MarchTroops::board(const March& march, float degrees) {
    if (march.type == March::transport || march.type == March::gather) return void(add(makeTruck(direction)));
    if (march.type == March::scout) return void(add(makeSpy(direction)));
    for (auto& [kind, place] : seatsOf(march, degrees)) {
        auto soldier = std::make_unique<Soldier>(kind);
        soldier->setPosition(place);
        soldiers.push_back(soldier.get());
        add(std::move(soldier), int(-place.y));
    }
    addBalloon(*this, soldiers, march, direction);
}

void MarchTroops::addBanner(const March& march) {
    auto flag = std::make_unique<Image>(fmt::format("soldier/flag/{}.png", direction));
    flag->setAnchor({0.5f, 0.25f});
    flag->setPosition(20, 0);
    add(std::move(flag), BANNER_Z);

    auto* hero = config::tempHeroDetail.find(int(Value::parse(march.hero)["code"].num()));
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

void MarchTroops::playAttack(Vec2 target) {
    stands = true;
    for (auto* soldier : soldiers) soldier->playAttack(target - position() - soldier->position());
}

// For all to see, when it was the player's fight.
static void showOutcome(const World& world, const March& march, Vec2 target) {
    constexpr int WON = 2;  // by who marched
    const bool isOwn = march.isMySelf, isVictory = (march.resultState == WON) == isOwn;
    if (!isOwn && march.targetUid != UserProxy::uid) return;
    Audio::playEffect("sound45");
    constexpr double FOUGHT = 4;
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

void MarchTroops::fight(const World& world, const March& march, Vec2 target) {
    enum Result { standsFirm = 1, falls = 2 };
    fights = true;
    showOutcome(world, march, target);
    auto* object = proxy::worldProxy.getObject(march.toPosX, march.toPosY);
    const bool isLost = dies(march.resultState);
    for (auto* soldier : soldiers) soldier->runToAttack(target - position(), object ? object->size : 1, isLost);
    if (isLost) return void(run(sequence(delay(10), removeSelf())));

    Weak<Monster> monster = object ? dynamic_cast<Monster*>(world.getObject(object->x, object->y)) : nullptr;
    if (monster) monster->playAttack();
    after(this, 5, [this, monster, result = march.resultState] {
        if (monster && result == standsFirm) monster->playStand();
        remove();
    });
    if (!object || march.resultState != falls || object->type != MapObject::monster) return;
    // He goes with the map, however soon the victors do.
    after(&world.trackContainer, 4, [monster] {
        if (!monster) return;
        monster->playDeath();
    });
    after(&world.trackContainer, 7, [x = object->x, y = object->y, code = object->code] {
        auto* fallen = proxy::worldProxy.getObject(x, y);
        if (fallen && fallen->code == code) proxy::worldProxy.removeObject(x, y);
    });
}
