/*
 * Plays a short film of three views, each with one line of text, then hands over to the player's
 * city. Opening keeps a stage with a layout over it: show() empties the stage, builds the next
 * view from the STORY table and runs a veil over it, whose last action calls show() for the
 * following number until the table ends. Each view sets up its scenery in its constructor and
 * starts a camera run of LENGTH seconds. The skip button and the end of the table leave by the
 * same end().
 */
#include "tutorial/opening.h"

#include "city/cityview.h"
#include "city/land.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/sound.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "model/guide.h"
#include "model/system.h"
#include "tables/city.h"
#include "tables/text.h"
#include "ui/doors/city.h"
#include "ui/form.h"
#include "world/marchtrack.h"
#include "world/world.h"

constexpr double LENGTH = 6.5;  // of a view: time to read its line

// Both bounds can come up, in whole numbers: chance(0, 100) / 100 gives 0, 0.01 and so on up to 1.
static float chance(int least, int most) { return float(least + std::rand() % (most - least + 1)); }

namespace {
// A land that the camera crosses while its line is read.
class View : public Node {
protected:
    struct Look {
        Vec2 point;  // in the middle of the window
        float zoom;
    };
    void cross(const Look& from, const Look& to) {
        // The view itself is scaled and moved: a point p of the land appears at position + p *
        // zoom, so the position has to be the window's middle less point * zoom. Halfway from zoom
        // 0.36 to 0.45 the zoom is 0.405.
        auto look = [from, to](Node& view, float progress) {
            const auto [width, height] = director().window();
            const float zoom = from.zoom + (to.zoom - from.zoom) * progress;
            view.setScale(zoom);
            view.setPosition(Vec2{width / 2, height / 2} - (from.point + (to.point - from.point) * progress) * zoom);
        };
        // Sets the first look at once, so that nothing depends on when the action takes its first
        // step.
        look(*this, 0);
        run(eased(ease::sineInOut, overTime(LENGTH, look)));
    }

    Image& shine(Vec2 at, float width, Color color) {
        auto& light = lights.add<Image>("opening/glow.png");
        light.setSize({width, width});
        light.setPosition(at);
        light.setTint(color);
        light.setBlend(Blend::Add);
        return light;
    }

    void burn(Vec2 at, float size, double begin) {
        constexpr Color GLOW{255, 130, 50};
        auto& glow = shine(at, 420 * size, GLOW);
        auto& fire = lights.add(Layout::loadNode("city/castle_burn/castle_burn.csb"));
        fire.setPosition(at);
        fire.setScale(size);
        fire.timeline().play("0", {.loop = true});
        for (Node* each : {static_cast<Node*>(&glow), &fire}) {
            each->setOpacity(0);
            each->run(sequence(delay(begin), fadeIn(0.8)));
        }
        // The flicker waits until the fade-in of 0.8 seconds is over, since both drive the glow's
        // opacity. One round takes half a second.
        glow.run(sequence(delay(begin + 0.8), forever(sequence(fadeTo(0.3, 190), fadeTo(0.2, 255)))));
    }

    Node& land = add<Node>();  // its tint is the hour of the day

private:
    Node& lights = add<Node>();
};

// --- The siege of the palace, at night

class Siege : public View {
public:
    Siege() {
        constexpr Color NIGHT{150, 155, 210};
        land.setTint(NIGHT);
        world.map.updateMap(PALACE);
        for (auto& lord : LORDS) march(lord);
        // The time is raised before it is passed on, so the first fire starts at 2.3 seconds,
        // after the armies have arrived, and the sixth at 3.8.
        double begin = ARRIVAL;
        for (auto [x, y] : {Vec2{-300, 90}, {60, 300}, {330, 60}, {-20, -170}, {-180, 190}, {200, 170}})
            burn(palace + Vec2{x, y}, 1.5f, begin += 0.3);
        cross({palace, FAR}, {palace - Vec2{0, 80}, NEAR});
    }

private:
    static constexpr Tile PALACE{599, 599};
    static constexpr float FAR = 0.36f, NEAR = 0.45f;
    static constexpr double ARRIVAL = 2;
    static constexpr struct Lord {
        Tile castle, gate, camp;  // his army goes from the one to the other
        // The number of his name's text. It is also the id of his army, so no two lords may share
        // it.
        int name;
    } LORDS[] = {{{589, 593}, {592, 596}, {594, 598}, 3111000}, {{593, 589}, {596, 592}, {598, 594}, 3111002},
        {{603, 609}, {602, 606}, {600, 603}, 3111003}, {{609, 603}, {606, 602}, {603, 600}, 3111004},
        {{588, 588}, {591, 591}, {592, 592}, 3111005}};

    void march(const Lord& lord) {
        constexpr int LEVEL = 30;
        drawObject(world,
            {.x = lord.castle.x,
                .y = lord.castle.y,
                .size = 2,
                .type = MapObject::castle,
                .lv = LEVEL,
                .name = text(lord.name),
                .guildShortName = "SPR"},
            false);
        March army;
        army.id = lord.name;
        army.type = March::attack;
        army.state = "go";
        army.size = 1;
        army.fromPosX = lord.gate.x, army.fromPosY = lord.gate.y;
        army.toPosX = lord.camp.x, army.toPosY = lord.camp.y;
        // The march has to end when the timer below starts the attack. The cast drops fractions:
        // an ARRIVAL of 2.5 would add 2 here, while the timer waited 2.5.
        army.startTime = proxy::now(), army.endTime = proxy::now() + int64_t(ARRIVAL);
        army.army = R"({"42300001":9999,"42400001":9999,"42500001":9999,"42600001":9999})";
        track.addTrack(army, {.ranks = {.numInLine = {12, 8, 12, 3}}, .isEnemyAction = true, .isGuide = true});
        after(this, ARRIVAL, [this, id = army.id] {
            if (auto* troops = track.getTroops(id)) troops->playAttack(palace);
        });
    }

    // As large as what is seen from so far.
    World& world = land.add<World>(KINGDOM, Size{director().window().width / FAR, director().window().height / FAR});
    // Needs world, as track does: members are initialized in the order of their declaration, so
    // world must stay ahead of both. All three are ready before the constructor's body calls
    // march().
    const Vec2 palace = world.tileToWorld(PALACE);
    MarchTrack& track = world.trackContainer.add<MarchTrack>(world);
};

// --- A great city

class GreatCity : public View {
protected:
    GreatCity() {
        // The first entry stands at site 1. A zero leaves its site empty, here the thirteenth.
        static constexpr int BUILDINGS[] = {400000, 419000, 404000, 417000, 423000, 424000, 425000, 428000, 426000,
            427000, 416000, 401000, 0, 402000, 403000, 404000, 407000};
        addGround(land);
        addLayout(land, "city/waterfall1.csb", {0, City::MARGIN}, "0");
        for (int site = 1; site <= int(std::size(BUILDINGS)); ++site)
            if (int code = BUILDINGS[site - 1]) build(code, site);
    }

    // The building is set up completely before it is moved into land, which owns it from then on;
    // the pointer here is empty afterwards.
    void build(int code, int site) {
        constexpr int LEVEL = 30;
        auto building = std::make_unique<BuildingNode>(code);
        building->setPosition(City::spot(site));
        building->setLevel(LEVEL);
        building->setPose(BuildingNode::Pose::Idle);
        if (Node* plate = building->panel()) plate->setVisible(false);
        land.add(std::move(building), 1 + config::pitConfig[site].zorder);
    }
};

// --- The battle before it, in the evening

struct Ranks {
    const char* kind;
    // Rows are numbered through the whole army: the cavalry's 6, 3 and 2 give rows 6, 8 and 10,
    // after the infantry's 0 to 5.
    int first, count, step;    // rows
    int columns, columnStep;   // with a gap after every sixth
    float lean, shift, aside;  // of a row against the one before; of the whole
    float size;
};
constexpr Ranks ARMY[] = {{"infantry", 0, 6, 1, 36, 1, 8, 0, 0, 0.5f}, {"cavalry", 6, 3, 2, 36, 1, 9, 0, 30, 0.6f},
    {"archer", 13, 6, 1, 36, 1, 9, 0, 30, 0.6f}, {"ballista", 24, 1, 1, 36, 6, 8, 60, 30, 0.8f}};

class Battle : public GreatCity {
public:
    Battle() {
        constexpr Color EVENING{255, 190, 165};
        land.setTint(EVENING);
        for (auto& ranks : ARMY) lineUp(ranks);
        double begin = 1;
        for (auto [x, y] : {Vec2{3215, 2095}, {2790, 1850}, {2600, 1740}, {3060, 2010}, {2700, 2190}, {3390, 2200}})
            burn({x, y}, 0.9f, begin += 0.3);
        cross({{3400, 1500}, 0.85f}, {{3050, 1830}, 1});
        after(this, 0.5, [] { Audio::playEffect("sound55"); });
    }

private:
    void lineUp(const Ranks& ranks) {
        constexpr float INTERVAL = 15, GAP = 30, COS = 0.8660254f, SIN = 0.5f;
        constexpr int BEFORE_THE_GATE = 5;  // a direction
        for (int i = 0; i < ranks.count; ++i)
            for (int column = 0; column < ranks.columns; column += ranks.columnStep) {
                const float row = float(ranks.first + i * ranks.step);
                // The whole-number division adds the gap once for every six columns: in the first
                // infantry row, columns 5 and 6 lie at 75 and 120, while other neighbors are 15
                // apart.
                const float along = INTERVAL * float(column) + GAP * float(column / 6) + ranks.lean * row + ranks.shift;
                const float across = INTERVAL * row + ranks.aside;
                auto& soldier = static_cast<Soldier&>(land.add(std::make_unique<Soldier>(ranks.kind), 100));
                soldier.setScale(ranks.size);
                // Turns both distances by 30 degrees into a slanted grid: along raises y, across
                // lowers it. With 120 along and 0 across a soldier stands at about 3104, 1560.
                soldier.setPosition(3000 + (along + across) * COS, 1500 + (along - across) * SIN);
                soldier.playStand(BEFORE_THE_GATE);
                sendOut(soldier, ranks);
            }
    }

    // Archers and engines shoot at the wall, whose ends these are. All others run for the gate.
    void sendOut(Soldier& soldier, const Ranks& ranks) {
        constexpr Vec2 LOW{2350, 1650}, HIGH{3600, 2350};
        const std::string_view kind = ranks.kind;
        // The count runs on over all who march, so the rows lined up first tend to leave first.
        // The hundredth man sets out between 1 + 100 / 30 = 4.3 and 1 + 100 / 20 = 6 seconds.
        if (kind != "archer" && kind != "ballista")
            return void(after(&soldier, 1 + float(++marching) / chance(20, 30), [&soldier] { charge(soldier); }));
        const Vec2 target = LOW + (HIGH - LOW) * (chance(0, 100) / 100);
        // The way is divided by the soldier's own scale: at 0.6 a distance of 300 is passed as
        // 500, which that scale brings back to 300.
        after(&soldier, chance(0, 300) / 100,
            [&soldier, way = (target - soldier.position()) * (1 / ranks.size)] { soldier.playAttack(way, 0.5f); });
    }

    static void charge(Soldier& soldier) {
        constexpr float SPEED = 100;
        const Vec2 bridge{chance(3195, 3225), chance(1725, 1745)}, gate{2990, 1868};
        const Vec2 way = bridge - soldier.position(), over = gate - bridge;
        soldier.playWalk(directionOf(way));
        soldier.run(sequence(moveTo(way.length() / SPEED, bridge),
            call([&soldier, to = directionOf(over)] { soldier.playWalk(to); }), moveTo(over.length() / SPEED, gate),
            fadeOut(0.2)));
    }

    int marching = 0;
};

// --- The same in peace, in the morning

class Peace : public GreatCity {
public:
    Peace() {
        using namespace building;
        constexpr int FIELDS[] = {farm, sawmill, farm, ironMine};
        for (int site = BuildingProxy::locationMaxInner + 1; site <= BuildingProxy::locationMax; ++site)
            build(FIELDS[size_t(site) % std::size(FIELDS)], site);
        addLayout(land, "city/tree.csb", {0, City::MARGIN}, "0", 1);
        shine({1900, 3900}, 3600, {215, 185, 120});
        // It ends where the player will see his own castle.
        cross(inside({{2500, 1300}, 0.5f}), inside({CityView::CASTLE, CityView::START_SCALE}));
    }

private:
    // A high window would see over the land's edges.
    static Look inside(Look look) {
        // Half the height of land that the window sees. A window 1400 high at zoom 0.5 has 1400
        // here, so a point at y 1300 is raised to 1400. The land must be at least twice this high,
        // since std::clamp needs its lower bound not to exceed the upper.
        const float half = director().window().height / 2 / look.zoom;
        look.point.y = std::clamp(look.point.y, half, City::EXTENT.height - half);
        return look;
    }
};

// --- The story

template <class T>
std::unique_ptr<Node> make() {
    // A plain function, so that its address fits into a constexpr table and a view is built only
    // when its turn comes.
    return std::make_unique<T>();
}
constexpr struct {
    std::unique_ptr<Node> (*view)();
    int line;
} STORY[] = {{make<Siege>, 3111006}, {make<Battle>, 3111007}, {make<Peace>, 3111008}};

class Opening : public Scene {
    static constexpr double FADE = 0.8;

public:
    Opening() {
        Audio::playMusic("world", true);
        setTaps(layout, {{"btn_skip", [this] { end(); }}});
        show(0);
    }
    void back() override {}

private:
    void show(size_t number) {
        if (number == std::size(STORY)) return end();
        auto& [view, line] = STORY[number];
        stage.removeChildren();
        stage.add(view());
        layout.find<Text>("txt_story").setText(text(line));
        // The parts add up to LENGTH, 0.8 + 4.9 + 0.8 = 6.5 seconds, so the views are exchanged as
        // the camera's run ends and the veil has closed.
        veil.run(sequence(
            fadeOut(FADE), delay(LENGTH - 2 * FADE), fadeIn(FADE), call([this, number] { show(number + 1); })));
    }

    void end() {
        // A skip doesn't stop the veil's sequence, which may still arrive here; only the first
        // call counts.
        if (std::exchange(isOver, true)) return;
        proxy::guideProxy.finishStep(Guide::NEWBEE_ANIMATION);
        if (auto home = cls::SceneMain.make()) director().replace(std::move(home), FADE);
    }

    Node& stage = add<Node>();
    Node& layout = add(Layout::loadLayer("layout/Opening.csb"));
    Node& veil = layout.find("veil");
    bool isOver = false;
};
}  // namespace

std::unique_ptr<Scene> opening() { return std::make_unique<Opening>(); }
