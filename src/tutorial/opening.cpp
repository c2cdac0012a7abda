#include "tutorial/opening.h"

#include "city/city.h"
#include "city/land.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/sound.h"
#include "engine/timer.h"
#include "model/guide.h"
#include "model/system.h"
#include "tables/city.h"
#include "tables/text.h"
#include "ui/cls.h"
#include "world/marchtrack.h"
#include "world/world.h"

static float chance(int least, int most) { return float(least + std::rand() % (most - least + 1)); }

namespace {
// Nothing in them can be touched or skipped.
class OpeningScene : public Scene {
public:
    void back() override {}

protected:
    template <class Next>
    void goOn(double seconds) {
        constexpr double FADE = 2;
        after(this, seconds, [] { director().replace(std::make_unique<Next>(), FADE); });
    }
    const Size window = director().window();
};

// --- A great city, seen from above

class GreatCity : public Node {
public:
    GreatCity() {
        static constexpr int BUILDINGS[] = {400000, 419000, 404000, 417000, 423000, 424000, 425000, 428000, 426000,
                                            427000, 416000, 401000, 0,      402000, 403000, 404000, 407000};
        addGround(*this);
        for (int site = 1; site <= int(std::size(BUILDINGS)); ++site) {
            const int code = BUILDINGS[site - 1];
            if (!code) continue;
            auto& building = static_cast<BuildingNode&>(
                add(std::make_unique<BuildingNode>(code), 1 + config::pitConfig[site].zorder));
            building.setPosition(City::spot(site));
            building.setLevel(30);
            building.setPose(BuildingNode::Pose::Idle);
            if (Node* plate = building.panel()) plate->setVisible(false);
        }
        setScale(1.2f);
        setPosition(-400, -1000 - middle);
    }
    Vec2 at(float x, float y) const { return {x, y - middle}; }

private:
    const float middle = director().window().height / 2;
};

class CityInPeace : public OpeningScene {
public:
    CityInPeace() {
        constexpr double PAN = 3, FADE = 3;
        city.setPosition(city.at(-690, -2640));  // from the castle over the roofs
        city.run(moveTo(PAN, city.at(-2556, -1860)));
        after(this, PAN, [] {
            proxy::guideProxy.finishStep(Guide::NEWBEE_ANIMATION);
            if (auto home = cls::SceneMain.make()) director().replace(std::move(home), FADE);
        });
    }

private:
    GreatCity& city = add<GreatCity>();
};

// --- The battle before it

struct Ranks {
    const char* kind;
    int first, count, step;    // rows
    int columns, columnStep;   // with a gap after every sixth
    float lean, shift, aside;  // of a row against the one before; of the whole
    float size;
};
constexpr Ranks ARMY[] = {{"infantry", 0, 6, 1, 36, 1, 8, 0, 0, 0.5f},
                          {"cavalry", 6, 3, 2, 36, 1, 9, 0, 30, 0.6f},
                          {"archer", 13, 6, 1, 36, 1, 9, 0, 30, 0.6f},
                          {"ballista", 24, 1, 1, 36, 6, 8, 60, 30, 0.8f}};

class Battle : public OpeningScene {
public:
    Battle() {
        for (auto& ranks : ARMY) lineUp(ranks);
        city.run(sequence(moveTo(2, city.at(-3500, -1150)), delay(2), moveTo(2, city.at(-3800, -850))));
        after(this, 0.5, [] { Audio::playEffect("sound55"); });
        goOn<CityInPeace>(4);
    }

private:
    void lineUp(const Ranks& ranks) {
        constexpr float INTERVAL = 15, GAP = 30, COS = 0.8660254f, SIN = 0.5f;
        constexpr int BEFORE_THE_GATE = 5;  // a direction
        for (int i = 0; i < ranks.count; ++i)
            for (int column = 0; column < ranks.columns; column += ranks.columnStep) {
                const float row = float(ranks.first + i * ranks.step);
                const float along = INTERVAL * float(column) + GAP * float(column / 6) + ranks.lean * row + ranks.shift;
                const float across = INTERVAL * row + ranks.aside;
                auto& soldier = static_cast<Soldier&>(city.add(std::make_unique<Soldier>(ranks.kind), 100));
                soldier.setScale(ranks.size);
                soldier.setPosition(3000 + (along + across) * COS, 1500 + (along - across) * SIN);
                soldier.playStand(BEFORE_THE_GATE);
                sendOut(soldier, ranks.kind);
            }
    }

    void sendOut(Soldier& soldier, std::string_view kind) {
        if (kind == "archer")
            return after(&soldier, chance(0, 100) / 100,
                         [&soldier] {
                             soldier.playAttack({chance(-2000, -1500), chance(-300, 300)});
                         }),
                   void();
        if (kind == "ballista") return soldier.playAttack({chance(-2000, -1500), chance(1000, 1600)});
        after(&soldier, 1 + float(++marching) / chance(20, 30), [&soldier] { charge(soldier); });
    }

    static void charge(Soldier& soldier) {
        constexpr float SPEED = 100;
        const Vec2 gate{chance(3230, 3280), chance(1730, 1750)}, inside{2900, 1954};
        const Vec2 way = gate - soldier.position();
        soldier.playWalk(directionOf(way));
        soldier.run(sequence(moveTo(way.length() / SPEED, gate),
                             call([&soldier, to = directionOf(inside - gate)] { soldier.playWalk(to); }),
                             moveTo(3, inside)));
    }

    GreatCity& city = add<GreatCity>();
    int marching = 0;
};

// --- The siege of the palace

class Siege : public OpeningScene {
public:
    Siege() {
        Audio::playMusic("world", true);
        const Vec2 palace = world.tileToWorld(PALACE), middle{window.width / 2, window.height / 2};
        world.map.updateMap(PALACE);
        world.setScale(FAR);
        world.setPosition(middle - palace * FAR);
        for (auto& lord : LORDS) march(lord);
        world.run(together(scaleTo(3, 1), moveTo(3, middle - palace)));
        goOn<Battle>(3);
    }

private:
    static constexpr Tile PALACE{599, 599};
    static constexpr float FAR = 0.4f;
    static constexpr struct Lord {
        int x, y, name;
    } LORDS[] = {
        {594, 597, 3111000}, {602, 604, 3111002}, {604, 601, 3111003}, {596, 602, 3111004}, {597, 594, 3111005}};

    void march(const Lord& lord) {
        constexpr int LEVEL = 30;
        drawObject(world,
                   {.x = lord.x,
                    .y = lord.y,
                    .size = 2,
                    .type = MapObject::castle,
                    .lv = LEVEL,
                    .name = text(lord.name),
                    .guildShortName = "SPR"},
                   false);
        float way = std::hypot(float(lord.x - PALACE.x), float(lord.y - PALACE.y));
        if (way > 1.5f) way -= 1.5f;
        const int64_t now = proxy::now();
        March army;
        army.id = lord.name;
        army.type = March::attack;
        army.state = "go";
        army.size = 5;
        army.fromPosX = lord.x, army.fromPosY = lord.y;
        army.toPosX = PALACE.x - 2, army.toPosY = PALACE.y - 2;
        army.startTime = now, army.endTime = now + int64_t(std::ceil(way));
        army.army = R"({"42300001":10000,"42400001":10000,"42500001":10000,"42600001":10000})";
        track.addTrack(army, {.numInLine = {8, 6, 8, 2}, .isEnemyAction = true, .isGuide = true});
        after(this, way, [this, id = army.id] {
            if (auto* troops = track.getTroops(id)) troops->playStand();
        });
    }

    // As large as what is seen from so far.
    World& world = add<World>(KINGDOM, Size{window.width, window.height / FAR});
    MarchTrack& track = world.trackContainer.add<MarchTrack>(world);
};
}  // namespace

std::unique_ptr<Scene> opening() { return std::make_unique<Siege>(); }
