/*
 * Builds the figure of a monster from its code and moves it by clips and actions. Constructing
 * picks the picture, and for some a second figure beside it; after that playStand, playAttack and
 * playDeath switch what it does. World bosses, feast monsters and ordinary ones take different
 * paths in all three. Clips go through play(), which first stops the running actions and puts the
 * figures back in place, so a walk has to be started after it.
 */
#include "world/monster.h"

#include "engine/bars.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/timeline.h"
#include "link/settings.h"
#include "model/notices.h"
#include "model/system.h"
#include "tables/text.h"
#include "tables/war.h"
#include "ui/colors.h"
#include "ui/format.h"
#include "ui/keep.h"

using proxy::worldProxy;

constexpr int HALLOW = 20000000, FIRST_BOSS = 100001, SECOND_BOSS = 100002;

// Four codes in a row, from HALLOW to HALLOW + 3; the constructor takes the size from the same
// offset.
bool Monster::isHallowMonster() const { return code >= HALLOW && code < HALLOW + 4; }
bool Monster::isWorldBoss() const { return code == FIRST_BOSS || code == SECOND_BOSS; }

Monster::Monster(int code) : code(code) {
    auto* row = config::tempMonster.find(code);
    auto ofType = [this](int type) { return &add(Layout::loadNode(fmt::format("monster/monster{}.csb", type))); };
    constexpr int PAIR = 2;
    if (row && row->type == PAIR && config::settings.PP) mate = ofType(PAIR);
    if (row) look = ofType(row->type);
    else if (isWorldBoss())
        look = &add(Layout::loadNode(code == FIRST_BOSS ? "monster/worldboss.csb" : "monster/worldboss2.csb"));
    else look = &add<Image>("activity/ng.png");
    // Gives both their smaller size from the start, as turn() sets size and direction together.
    if (mate) turn(*look, -1), turn(*mate, -1);
    // Grows by a tenth with the code: 0.6 for the first, 0.9 for the fourth.
    if (isHallowMonster()) look->setScale(0.6f + float(code - HALLOW) * 0.1f);
}

// A picture without a "body" is taken to be centred, so its foot lies half its height down.
float Monster::foot() const {
    const Node* body = look->seek("body");
    return body ? body->box().y : -look->size().height / 2;
}

static void showHealth(Node& panel, Vec2 tile) {
    auto* boss = worldProxy.getObject(int(tile.x), int(tile.y));
    // The boss may be gone from the map data, and without a highest health there is nothing to
    // divide by; the panel then stays as it is.
    if (!boss || boss->maxHp <= 0) return;
    // Rounded to two decimals of a percent: 1 of 3 gives 3333 and so 33.33.
    const double percent = std::round(double(boss->curentHp) * 10000 / double(boss->maxHp)) / 100;
    panel.find<Bar>("bar_health").setPercent(float(percent));
    panel.find<Text>("txt_pecent").setText(percentText(percent));
}

static void showDamage(Node& panel, const Value& hit) {
    auto& label = panel.add<Text>(number_format(-hit["damage"].num()), 28.f, COLOR_LIGHT_RED);
    label.setOutline(2);
    label.setPosition(100, 100);
    // Waits half a second, then rises for two while it fades in the first 1.5 of them, and removes
    // itself so that labels don't pile up.
    label.run(sequence(delay(0.5), together(moveBy(2, {0, 100}), fadeOut(1.5)), removeSelf()));
}

// The other constructor runs first, so `look` is there by now. Its layout must have the "health"
// panel.
Monster::Monster(const MapObject& boss) : Monster(boss.code) {
    Node& panel = look->find("health");
    panel.find<Text>("txt_lvlimit").setText(code == SECOND_BOSS ? "(20-30)" : "(10-19)");
    const Vec2 tile{float(boss.x), float(boss.y)};
    auto& time = panel.find<Text>("txt_countdown");
    keepTicking(time, [&time, end = int64_t(boss.expireTime)] {
        // Held at 0 once the time is up, so the clock doesn't go negative.
        const int64_t left = std::max<int64_t>(0, end - proxy::now());
        time.setText(text(108659) + clockText(left));
    });
    // Keeps the tile and not the boss, so each run looks up the object afresh.
    keep(panel, [&panel, tile] { showHealth(panel, tile); });
    listen(&panel, notice::UPDATE_WORLD_BOSS, [&panel, tile](const Value& hit) {
        // The notice tells of a hit by its tile, so hits on another boss are passed over.
        if (hit["x"].num() == int(tile.x) && hit["y"].num() == int(tile.y) && hit["damage"]) showDamage(panel, hit);
    });
}

// Where he stands when he doesn't walk about.
Vec2 Monster::postOf(const Node& one) const {
    constexpr Vec2 APART{38, -12};
    return !mate ? Vec2{} : &one == mate ? APART : APART * -1;
}

void Monster::play(std::string_view clip, bool loops) {
    for (Node* one : {look, mate}) {
        if (!one) continue;
        // Ends a walk or hop that would otherwise go on under the new clip. The figure may have
        // been stopped midway, hence the position set next.
        one->stopActions();
        one->setPosition(postOf(*one));
        if (one->timeline().has(clip)) one->timeline().play(clip, {.loop = loops});
    }
}

// They are drawn as looking left. A boss has words beside it, which can't be mirrored.
void Monster::turn(Node& one, float right) const {
    const float size = mate ? 0.7f : 1;
    // Just the width changes sign, which mirrors the figure: one of a pair looking right gets -0.7
    // by 0.7. A `right` of 0 counts as left.
    if (!isWorldBoss()) one.setScale(right > 0 ? -size : size, size);
}

// The other edition's go to and fro, half of them to the right at first; of two, each his own way.
void Monster::wander() {
    const bool isRight = code % 2;
    auto stroll = [this](Node& one, Vec2 from, Vec2 way) {
        constexpr double SECONDS = 5;
        one.setPosition(from);
        // The way back undoes the way there, so the endless walk doesn't drift from `from`. The
        // turn comes before each stretch.
        one.run(forever(sequence(call([this, &one, way] { turn(one, way.x); }), moveBy(SECONDS, way),
            call([this, &one, way] { turn(one, -way.x); }), moveBy(SECONDS, way * -1))));
    };
    if (!mate) return stroll(*look, {0, -40}, isRight ? Vec2{60, 60} : Vec2{-60, 50});
    const Vec2 way = isRight ? Vec2{40, 40} : Vec2{-40, 30};
    stroll(*look, postOf(*look), way);
    stroll(*mate, postOf(*mate), way * -1);
}

void Monster::playStand(bool mayWander) {
    if (!isHallowMonster()) {
        play(isWorldBoss() ? "stand0" : "daiji", true);
        // Has to follow play(), which would stop the walk.
        if (config::settings.PP && mayWander && !isWorldBoss()) wander();
        return;
    }
    look->stopActions();
    look->setPosition(0, 0);
    // After three seconds' rest it hops up to 25 and then back down to 0.
    look->run(forever(sequence(delay(3), jumpTo(0.3, {0, 25}, 15, 1), jumpTo(0.3, {0, 0}, 15, 1))));
}

void Monster::playAttack(Vec2 enemy) {
    if (isHallowMonster()) return;
    play(isWorldBoss() ? "attack1" : "gongji", true);
    // The sign of enemy.x gives the direction, so the default enemy leaves them looking left.
    for (Node* one : {look, mate})
        if (one) turn(*one, enemy.x);
}

void Monster::playDeath() {
    // A boss has no death to show here. A feast monster has no clip and fades out after a second
    // instead.
    if (isWorldBoss()) return;
    if (!isHallowMonster()) return play("siwang", false);
    look->stopActions();
    look->run(sequence(delay(1), fadeOut(1.5)));
}
