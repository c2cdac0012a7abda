// Troops of the player who explore ruins: how deep they are by now, and what they have met on their way.
#include "engine/bars.h"
#include "engine/listview.h"
#include "model/march.h"
#include "model/system.h"
#include "model/territory.h"
#include "tables/war.h"
#include "ui/doors/world.h"
#include "ui/figures/ranks.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/screen.h"

#include <random>

namespace {
struct Depth {
    int level = 1;
    int64_t spent = 0, length = 0;  // seconds on this level
};

// Takes the length of each finished level off the elapsed time. With levels of 100 and 200
// seconds, 150 elapsed gives level 2 with 50 of 200 spent; exactly 100 is still level 1. Past the
// last level, spent can exceed length.
Depth depthAfter(int64_t elapsed) {
    Depth depth{.spent = elapsed};
    for (auto& row : config::tempExplore) {
        // The rows from SNOWMAN on don't count as depths.
        if (row.level == territory::SNOWMAN) break;
        if (depth.length) ++depth.level, depth.spent -= depth.length;
        depth.length = row.time;
        if (depth.spent <= depth.length) break;
    }
    return depth;
}

// Looking again shows the same events as before. By march, the text of each level.
std::map<int64_t, std::vector<int>> logs;

// Both bounds are included, so one of five texts is drawn. The generator is seeded once and kept
// between calls.
int drawEvent() {
    static std::mt19937 random{std::random_device{}()};
    return std::uniform_int_distribution(108661, 108665)(random);
}

// They walk to the right, about the middle of the picture.
void showArmy(Node& place, const Value& army) {
    constexpr int RIGHT = 2;
    constexpr float HALF_A_STEP = 20, USUAL_LENGTH = 4;
    const Ranks ranks = ranksOf(army, {.numInLine = {4, 3, 4, 1}});
    Node& all = place.add<Node>();
    // Shifts longer ranks to the right to keep them centred: a length of 6 moves them by 40, the
    // usual 4 by nothing.
    all.setPosition(HALF_A_STEP * (ranks.length - USUAL_LENGTH), 0);
    for (auto& each : ranks.places) {
        auto soldier = std::make_unique<Soldier>(each.kind);
        soldier->setPosition(each.at);
        soldier->playWalk(RIGHT);
        // Whoever stands lower gets a higher order and is drawn in front.
        all.add(std::move(soldier), int(-each.at.y));
    }
}

// A picture, its mirror image and the picture once more: so the land never ends.
void passBy(Node& land) {
    constexpr float SPEED = 60;
    // The land is three pictures wide, and it looks the same again after two. A width of 1800
    // gives a period of 1200, passed in 20 seconds; the jump back then can't be seen.
    const float period = land.size().width * 2 / 3;
    land.run(forever(sequence(moveBy(period / SPEED, {-period, 0}), moveBy(0, {period, 0}))));
}

class SceneExplore : public Screen {
public:
    explicit SceneExplore(int64_t id)
        : Screen("layout/Scene_Explore.csb", 108655, {.closesAll = true}),
          id(id),
          events(layout.find<ListView>("list_event")) {
        if (auto* march = proxy::marchProxy.getMarch(id)) showArmy(layout.find("army"), Value::parse(march->army));
        // Rows of an earlier visit come back from the log before the first refresh adds new ones.
        for (int event : logs[id]) addEvent(event);
        passBy(layout.find("land"));
        keepTicking(*this, [this] { refresh(); });
        setTaps(layout, {{"btn_withdraw", [this] { withdraw(); }}});
    }

private:
    void refresh() {
        // Looked up at each tick, because the march can end or change its state while the screen
        // is open.
        auto* march = proxy::marchProxy.getMarch(id);
        const int64_t now = proxy::now();
        if (!march || march->state != "explore" || now >= march->endTime) return leave();
        const Depth depth = depthAfter(now - march->startTime);
        // Each finished level has one event, so level 3 needs two. After a long absence the loop
        // catches up on all the missing ones at once, storing each and adding its row.
        for (auto& log = logs[id]; int(log.size()) < depth.level - 1;) addEvent(log.emplace_back(drawEvent()));
        setTexts(layout, {{"txt_level", levelText(depth.level)},
                             {"txt_time", clockText(std::max<int64_t>(depth.length - depth.spent, 0))}});
        layout.find("txt_none").setVisible(!events.rowCount());
        // Needs a table with a level before SNOWMAN whose time isn't 0, as length is the divisor.
        layout.find<Bar>("progress").setPercent(100 * float(depth.spent) / float(depth.length));
    }

    void addEvent(int event) {
        // Row and level go together: the first row tells of level 1. This holds because events are
        // added in order and one for each level.
        const int level = events.rowCount() + 1;
        setTexts(events.addRow<FormNode>("layout/Scene_Explore.csb", "event"),
            {{"txt_at", levelText(level)}, {"txt_event", event}});
        events.showRow(level - 1, 0.3);
    }

    void withdraw() {
        auto* march = proxy::marchProxy.getMarch(id);
        if (!march) return leave();
        submit({.message = "World_Go_Home",
            .content = {{"actionId", id}, {"toPosX", march->toPosX}, {"toPosY", march->toPosY}},
            .screen = on(this, [this](const Value&) { leave(); })});
    }

    // The constructor may already lead here through refresh, so leaving is put off by a timer.
    // isOver lets it happen once, though the ticks go on.
    void leave() {  // once it is open
        if (!std::exchange(isOver, true)) after(this, 0, [this] { onKeyBack(); });
    }

    const int64_t id;
    ListView& events;
    bool isOver = false;
};

class SceneExploring : public Screen {
public:
    SceneExploring() : Screen("layout/Scene_Exploring.csb", 108736) {}
};
const bool opened = cls::SceneExplore.opens<SceneExplore>() && cls::SceneExploring.opens<SceneExploring>();
}  // namespace
