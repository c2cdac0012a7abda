/*
 * Works out where soldiers stand and, but for ranksOf, puts figures there. ranksOf gives only
 * places, from the sums that countKinds makes of an army. Army keeps its figures and moves them
 * when its direction changes, while makePatrol, makeParade and makeSquare build a node once and
 * hand it to the caller. Army and makeParade lay out their places for one direction first and turn
 * them afterwards.
 */
#include "ui/figures/ranks.h"

#include "engine/action.h"
#include "link/settings.h"

constexpr float TURN = 57.29578f;

static Vec2 turned(Vec2 place, float degrees) {  // counterclockwise
    const float cos = std::cos(degrees / TURN), sin = std::sin(degrees / TURN);
    return {place.x * cos - place.y * sin, place.x * sin + place.y * cos};
}

// Those who are nearer hide those behind them.
static int depthOf(Vec2 place) { return int(-place.y); }

KindCounts countKinds(const Value& army) {
    KindCounts counts{};
    // Codes are matched without their last five digits: 42300105 counts as infantry. Codes of one
    // family add up, and those of other families are left out.
    for (auto [code, num] : army.members())
        for (size_t kind = 0; kind < SOLDIER_KINDS.size(); ++kind)
            if (toNumber(code) / 100000 == SOLDIER_KINDS[kind].family) counts[kind] += num.num();
    return counts;
}

Ranks ranksOf(const Value& army, const RankLook& look) {
    static constexpr struct {
        float lead, depth, gap;  // of a rank, in steps; between its men
    } ROOM[] = {{0, 1, 30}, {0.5f, 2, 40}, {0, 1, 30}, {1, 3, 80}};
    constexpr float STEP = 40;
    constexpr int64_t MANY = 10000;

    Ranks ranks;
    const KindCounts counts = countKinds(army);
    for (size_t kind = 0; kind < counts.size(); ++kind) {
        auto& [lead, depth, gap] = ROOM[kind];
        // No rank without soldiers, one for up to 9,999, look.most from 10,000 on.
        const int rows = counts[kind] <= 0 ? 0 : counts[kind] < MANY ? 1 : look.most, men = look.numInLine[kind];
        // length is where the next rank begins, and lead sets the men back within their own. With
        // one rank each of infantry and cavalry and the usual look, the first stands at x 0, the
        // second at -(1 + 0.5) * 40 = -60, and length is then 3.
        for (int row = 0; row < rows; ++row, ranks.length += depth)
            for (int i = 0; i < men; ++i)
                ranks.places.push_back({SOLDIER_KINDS[kind].name,
                    {-(ranks.length + lead) * STEP * look.depth, (float(i) - float(men - 1) / 2) * gap * look.gap},
                    ranks.length});
    }
    return ranks;
}

// --- One kind

// Each a little to the right of the one before; the columns fall back to the front.
static Vec2 crowdPlace(bool areEngines, int number, int count) {
    const Vec2 step = areEngines ? Vec2{30, 60} : Vec2{12, 24};
    // Of 9 men a column has 3, so number 4 stands at 48, 24. For engines it can be a fraction,
    // hence fmod: of 3 it is 1.5, and number 2 stands at 60, 30.
    const double column = areEngines ? count / 2.0 : std::ceil(std::sqrt(count));
    return {float(number) * step.x, float(std::fmod(number, column)) * step.y};
}

static Vec2 diamondStep(std::string_view kind) {
    return kind == "infantry"  ? Vec2{66, 33}
           : kind == "cavalry" ? Vec2{80, 40}
           : kind == "archer"  ? Vec2{20, 10}
                               : Vec2{70, 35};
}

// A line turns whatever the setting says. A diamond keeps its places, and its men only look
// another way. The size spreads out a crowd, but not a line or a diamond.
Army::Army(std::string_view kind, int count, bool isLine, float size) : turns(isLine || !config::settings.PP) {
    for (int i = 0; i < count; ++i) {
        constexpr float GAP = 20;
        const Vec2 place = isLine  ? Vec2{(float(i) - float(count - 1) / 2) * GAP, 0}
                           : turns ? crowdPlace(kind == "ballista", i, count) * size
                                   : diamondPlace(i, int(std::ceil(std::sqrt(count))), diamondStep(kind));
        figures.emplace_back(&add<Figure>(fmt::format("soldier/{}.csb", kind)), place);
        figures.back().first->setPosition(place);
        figures.back().first->setScale(size);
    }
    playStand(0);
}

void Army::play(std::string_view act, int direction, const PlayOptions& options) {
    for (auto& [figure, place] : figures) {
        constexpr double TURN_SECONDS = 0.5;
        // Turned from the kept place, not from where the figure is, so a call in the middle of a
        // move still ends right: for direction 2 the man at -20, 0 goes to 0, -20.
        const Vec2 now = turns ? turned(place, 45 * float(direction)) : place;
        figure->stopActions();
        figure->run(moveTo(TURN_SECONDS, now));
        figure->setZ(depthOf(now));
        figure->play(act, direction, options);
    }
}

std::unique_ptr<Node> makePatrol(const Patrol& patrol) {
    auto column = std::make_unique<Node>();
    const Vec2 ahead = turned({1, 0}, -patrol.angle);
    // The angle 0 leads to the right: out is 2 and back is 6.
    const int out = directionOf(ahead), back = (out + 4) % 8;
    for (int i = 0; i < patrol.guards; ++i) {
        auto& guard = column->add<Figure>("city/patrol1.csb");
        // The ways are equally long and take the same time, so the guards keep their gap and turn
        // together. By default the third goes from 60 to 360.
        const Vec2 from = ahead * (float(i) * patrol.gap), to = from + ahead * patrol.way;
        guard.setPosition(from);
        guard.run(forever(sequence(call([&guard, out] { guard.play("walk", out); }), moveTo(patrol.seconds, to),
            call([&guard, back] { guard.play("walk", back); }), moveTo(patrol.seconds, from))));
    }
    return column;
}

// --- Parades

static void post(Node& parade, std::string_view kind, Vec2 place, int direction) {
    auto soldier = std::make_unique<Soldier>(kind);
    soldier->setPosition(place);
    soldier->playStand(direction);
    parade.add(std::move(soldier), depthOf(place));
}

std::unique_ptr<Node> makeParade(const KindCounts& figures, int blocksInRow, int side) {
    static constexpr struct {
        int direction;
        float turn;
    } SIDES[] = {{5, -150}, {7, -30}, {1, 30}, {3, 150}};
    constexpr float BLOCK = 100;
    // A side outside 0 to 3 counts as 0, and isBehind below agrees with that.
    auto& [direction, turn] = SIDES[side >= 1 && side <= 3 ? side : 0];
    const float slant = direction == 1 || direction == 5 ? -1 : 1;

    auto parade = std::make_unique<Node>();
    int block = 0;
    for (size_t kind = 0; kind < figures.size(); ++kind) {
        const ParadeBlock& shape = PARADE_BLOCKS[kind];
        const bool isCavalry = kind == 1, isEngine = kind == 3, isBehind = side != 1 && side != 2;
        const Vec2 shift = isEngine ? Vec2{10, 10} : isCavalry && isBehind ? Vec2{0, 20} : Vec2{};
        // Blocks are numbered on from kind to kind, so a new kind begins a new block: 30 infantry
        // stand as 12, 12 and 6.
        for (int64_t left = figures[kind]; left > 0; left -= shape.full(), ++block) {
            const auto row = float(block / blocksInRow);
            // With 3 blocks in a row and a slant of 1, block 4 begins at 166.7, 100: one block
            // along, and two thirds of one aside for its row. blocksInRow must be above 0.
            const Vec2 first{(float(block % blocksInRow) + slant * row * 2 / 3) * BLOCK, row * BLOCK};
            for (int i = 0; i < std::min<int64_t>(left, shape.full()); ++i) {
                const auto across = float(i % shape.across), back = float(i / shape.across);
                const Vec2 place = first + shift + Vec2{15 * (across + slant * back), 20 * back};
                post(*parade, SOLDIER_KINDS[kind].name, turned(place, turn), direction);
            }
        }
    }
    return parade;
}

std::unique_ptr<Node> makeSquare(std::string_view kind, int count, int rows, int across) {
    constexpr float SLANT = 27, GAP = 30;
    constexpr int AWAY = 3;
    auto square = std::make_unique<Node>();
    // Men beyond rows * across are left out. The next man across stands 26.7 to the right and 13.6
    // lower, the next row 26.7 to the left and 13.6 lower.
    for (int i = 0; i < std::min(count, rows * across); ++i)
        post(*square, kind, turned({GAP, 0}, -SLANT) * float(i % across) - turned({GAP, 0}, SLANT) * float(i / across),
            AWAY);
    return square;
}
