/*
 * Turns tile coordinates into smooth lines, with no state kept between calls. Repeatable dice move
 * the points where a line crosses the sides of a tile, bend() joins two such points into a curve,
 * and cutZone() and lead() hand the finished pieces to the caller's function. A side shared by two
 * tiles is worked out from the same numbers for both, which is what makes their lines meet.
 */
#include "world/landlines.h"

// From -1 to 1.
static float chance(int x, int y, int question) { return float(dice(x, y, question) & 0xFFFF) / 32767.5f - 1; }

// Mixes the chances of the four grid corners around the place. With wide 8, {12, 4} becomes {1.5,
// 0.5}; both weights are then 0.5 and the result is the plain average of the four. The width also
// picks the dice, so hills of different whole widths don't repeat each other. It must not be 0.
float rolling(float x, float y, float wide) {
    x /= wide, y /= wide;
    const float left = std::floor(x), top = std::floor(y);
    auto soft = [](float t) { return t * t * (3 - 2 * t); };
    const float s = soft(x - left), t = soft(y - top);
    auto at = [&, question = int(wide)](int dx, int dy) { return chance(int(left) + dx, int(top) + dy, question); };
    const float above = at(0, 0) + (at(1, 0) - at(0, 0)) * s, below = at(0, 1) + (at(1, 1) - at(0, 1)) * s;
    return above + (below - above) * t;
}

// A cubic Hermite curve in BENDS equal steps of t. Directions are stretched by the distance
// between the ends, so short and long curves have the same shape. Halfway, the place is the
// midpoint plus (start - end) / 8.
static Line bend(const Bend& from, const Bend& to) {
    const float far = (to.at - from.at).length();
    const Vec2 start = from.along * far, end = to.along * far;
    Line line;
    for (int i = 0; i <= BENDS; ++i) {
        const float t = float(i) / BENDS, back = 1 - t;
        const Vec2 at = from.at * (back * back * (1 + 2 * t)) + start * (back * back * t) +
                        to.at * (t * t * (3 - 2 * t)) - end * (t * t * back);
        // The derivative of the place above, cut to length 1. The lower bound avoids dividing by
        // zero where both ends coincide.
        const Vec2 along = (to.at - from.at) * (6 * t * back) + start * (back * (1 - 3 * t)) + end * (t * (3 * t - 2));
        line[size_t(i)] = {at, along * (1 / std::max(along.length(), 0.001f))};
    }
    return line;
}

namespace {
struct Spot {
    int x, y;
    operator Vec2() const { return {float(x), float(y)}; }
};
}  // namespace

// The side from a corner to the next one to the right or below.
static Bend crossing(const Zone& zone, Spot from, bool isDown) {
    // Keeps the crossing between 0.26 and 0.74 of the side, away from the corners.
    constexpr float SWAY = 0.24f;
    const int x = from.x, y = from.y;
    const float t = 0.5f + SWAY * chance(x, y, isDown);
    // Here dx runs along the side and dy across it, whichever way the side lies.
    auto in = [&](int dx, int dy) { return float(isDown ? zone.holds(x + dy, y + dx) : zone.holds(x + dx, y + dy)); };
    // Exactly one end of the side must be in the zone: along is then 1 or -1, so inward is never
    // zero. The corners on both sides of it tilt the direction.
    const float along = in(1, 0) - in(0, 0), across = (in(0, 1) + in(1, 1) - in(0, -1) - in(1, -1)) / 2;
    const Vec2 inward = isDown ? Vec2{across, along} : Vec2{along, across};
    const Vec2 at = isDown ? Vec2{float(x), float(y) + t} : Vec2{float(x) + t, float(y)};
    // A quarter turn from inward keeps the zone on the right: with y growing downwards, inward {0,
    // 1} gives {1, 0}.
    return {at, Vec2{inward.y, -inward.x} * (1 / inward.length())};
}

void cutZone(const Zone& zone, int x, int y, const std::function<void(const ZonePart&)>& each) {
    const Spot corners[] = {{x, y}, {x + 1, y}, {x + 1, y + 1}, {x, y + 1}};
    auto corner = [&](int i) { return corners[i & 3]; };
    auto isIn = [&](int i) { return zone.holds(corner(i).x, corner(i).y); };
    const int count = isIn(0) + isIn(1) + isIn(2) + isIn(3);
    if (count == 0) return;
    if (count == 4) return each({.fan = {corner(0), corner(1), corner(2), corner(3)}});
    auto side = [&](int i) {  // from a corner to the next
        const Spot a = corner(i), b = corner(i + 1);
        // The lower corner goes first whichever way round the tile is walked, so the neighbour
        // asks for the same crossing.
        return crossing(zone, a.x < b.x || a.y < b.y ? a : b, a.x == b.x);
    };
    for (int first = 0; first < 4; ++first) {
        // A piece starts at an inside corner whose predecessor is outside. Two opposite corners
        // make two pieces, two adjacent ones a single piece.
        if (!isIn(first) || isIn(first + 3)) continue;
        int last = first;
        while (isIn(last + 1)) ++last;
        ZonePart piece{.hasRim = true, .rim = bend(side(last), side(first + 3))};
        // With three corners inside, the fan must start from the middle one, opposite the cut. For
        // corners 3, 0 and 1, first is 3 and last 5, so the hub is 4, which wraps to corner 0.
        const int hub = last - first == 2 ? first + 1 : first;
        for (int i = hub; i <= last; ++i) piece.fan.push_back(corner(i));
        for (auto& point : piece.rim) piece.fan.push_back(point.at);
        for (int i = first; i < hub; ++i) piece.fan.push_back(corner(i));
        each(piece);
    }
}

// Where a way leaves the tile by one of its sides.
static Bend gate(int x, int y, int side, int kind) {
    constexpr float SWAY = 0.22f, TURN = 0.45f;
    const bool isAcross = side % 2 == 0;  // it leads along x
    // Sides 0 to 3 are right, bottom, left and top. The right side of x and the left side of x + 1
    // get the same numbers here, hence the same gate.
    const int atX = x + (side == 0), atY = y + (side == 1);
    // A kind uses four questions in a row, such as 10 to 13 for kind 10, so kinds closer than 4
    // would share dice.
    const float aside = 0.5f + SWAY * chance(atX, atY, kind + isAcross),
                turn = TURN * chance(atX, atY, kind + 2 + isAcross);
    const float out = side < 2 ? 1 : -1, length = std::hypot(1.f, turn);
    if (isAcross) return {{float(atX), float(y) + aside}, Vec2{1, turn} * (out / length)};
    return {{float(x) + aside, float(atY)}, Vec2{turn, 1} * (out / length)};
}

static Bend back(Bend bend) { return {bend.at, bend.along * -1}; }

void lead(int x, int y, int sides, int kind, const std::function<void(const Line&, bool ends)>& each) {
    std::vector<int> open;
    for (int side = 0; side < 4; ++side)
        if (sides >> side & 1) open.push_back(side);
    if (open.empty()) return;
    auto through = [&](int from, int to) { return bend(back(gate(x, y, from, kind)), gate(x, y, to, kind)); };
    if (open.size() == 1) {
        const Bend from = back(gate(x, y, open[0], kind));
        return each(bend(from, {Vec2{float(x) + 0.5f, float(y) + 0.5f}, from.along}), true);
    }
    if (open.size() == 2) return each(through(open[0], open[1]), false);
    // With three or four sides open, one opposite pair is complete. Sides 0, 1 and 3 give 11, and
    // 11 & 5 is 1, so the main way runs from 1 to 3 and side 0 joins it.
    const int straight = (sides & 5) == 5 ? 0 : 1;
    const Line main = through(straight, straight + 2);
    for (int side : open) {
        if (side % 2 == straight) continue;
        const Bend from = back(gate(x, y, side, kind)), &to = main[BENDS / 2];
        const Vec2 way = to.at - from.at;
        each(bend(from, {to.at, way * (1 / std::max(way.length(), 0.001f))}), false);
    }
    // The main way comes last, so a caller that paints in this order lays it over the ends of the
    // branches.
    each(main, false);
}
