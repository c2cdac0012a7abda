/*
 * Turns a tile map into textured quads and draws them. paint first works out light and ground
 * shares for each tile corner of an area, then each tile adds its land, water, cliffs and ways to
 * separate layers. draw goes through the layers in order, so what a later layer holds covers the
 * earlier ones across tile borders. Each layer is a flat list with four vertices to a quad, and
 * whatever adds to it must keep to that.
 */
#include "world/ground.h"

constexpr float HALF_WIDTH = 128, HALF_HEIGHT = 64;  // of a tile

// world/ground: pictures of ground that repeat after 8 × 8 half tiles, each with a half tile more than that.
constexpr int REPEAT_X = 1024, REPEAT_Y = 512, GUARD = 2, COLUMNS = 2;
// A tile is 256 wide and starts at a multiple of 128 below 1024, so it reaches at most 896 + 256 =
// 1152, which is the repeat plus one half tile. In height it is 448 + 128 = 576 in the same way.
constexpr float CELL_WIDTH = REPEAT_X + HALF_WIDTH + 2 * GUARD, CELL_HEIGHT = REPEAT_Y + HALF_HEIGHT + 2 * GUARD;
constexpr int WATER = TileMap::grounds;  // its picture is the one after those of the land

// world/strips: what runs along a line, one below the other.
constexpr float STRIP_LENGTH = 256, STRIP_WIDTH = 64, STRIP_GAP = 8, STRIPS_WIDTH = 272, STRIPS_HEIGHT = 648;
struct Ground::Strip {
    int number;
    float width;   // on the ground; of a cliff its height
    float up = 0;  // lifted so much
    int from = 0, to = BENDS;
    bool fades = false, thins = false;  // towards its end
    bool hides = false;                 // where its left side looks away from the viewer
    bool rises = false, sinks = false;  // out of the ground, into it
    // Rising follows a sine from 0 to 1 along the bends, sinking a cosine from 1 to 0. With both,
    // the middle reaches only about half the height.
    float height(size_t bend) const {
        const float along = float(bend) / BENDS * float(M_PI_2);
        return (rises ? std::sin(along) : 1) * (sinks ? std::cos(along) : 1);
    }
};

Ground::Ground(const TileMap& land)
    : land(land), grounds(picture("world/ground.jpg")), strips(picture("world/strips.png")) {}

// Corner (0, 0) is the top of the diamond. A step in x goes 128 right and 64 down, a step in y 128
// left and 64 down.
Vec2 Ground::place(Vec2 corner) const {
    return {(float(land.width) + corner.x - corner.y) * HALF_WIDTH,
        (float(land.height) * 2 - corner.x - corner.y) * HALF_HEIGHT};
}

// Adding 0.5 rounds to the nearest: 0.5 becomes 128. The clamp comes first, since a value out of
// range wouldn't fit the byte.
static uint8_t part(float of) { return uint8_t(std::clamp(of, 0.f, 1.f) * 255 + 0.5f); }
static Color veiled(Color color, float alpha) { return {color.r, color.g, color.b, part(alpha)}; }

float Ground::rise(int x, int y) const {
    const auto atX = float(x), atY = float(y);
    return rolling(atX, atY, 4) * 0.35f + rolling(atX, atY, 11) + float(land.level(x, y)) * 0.3f;
}

// Averages the 3 × 3 tiles around a corner, so that neighbouring tiles agree on their common
// corners and show no seams. At the map's edge this asks land for tiles beyond it.
Ground::Corner Ground::look(int x, int y) const {
    Corner corner{};
    int woods = 0;
    for (int dy = -1; dy <= 1; ++dy)
        for (int dx = -1; dx <= 1; ++dx) {
            corner.share[land.ground(x + dx, y + dy)] += 1 / 9.f;
            corner.deep += land.level(x + dx, y + dy) == TileMap::deep ? 1 / 9.f : 0;
            const int thing = land.thing(x + dx, y + dy);
            // Counts only the four tiles that meet at this corner, and of their things those from
            // 1 to below rocks.
            if (dx < 1 && dy < 1) woods += thing && thing < TileMap::rocks;
        }
    // The sun stands in the upper left, and the land is now fresher, now drier.
    const float light = std::clamp(0.95f + 0.075f * (rise(x + 1, y) - rise(x - 1, y)), 0.74f, 1.f),
                dry = rolling(float(x), float(y), 19), shade = 1 - 0.05f * float(woods);
    // Green takes just half of the shade: four woods give a shade of 0.8, but green keeps 0.9, so
    // the ground near them looks greener and not only darker. Dry land gains red and loses blue.
    corner.light = {part(light * shade * (0.95f + 0.06f * dry)), part(light * (1 + shade) / 2),
        part(light * shade * (0.94f - 0.08f * dry))};
    return corner;
}

// Valid only within the area painted last. A row has one corner more than tiles: with left 10 and
// right 12 it has 4, so x 11 in the second row is at index 5.
const Ground::Corner& Ground::at(int x, int y) const {
    return corners[size_t(y - known.top) * size_t(known.right - known.left + 2) + size_t(x - known.left)];
}

void Ground::paint(const Area& area) {
    known = area;
    corners.clear();
    for (auto& layer : layers) layer.clear();
    // All corners come before the first tile, as each tile also reads those to its right and
    // below; hence one more row and column.
    for (int y = area.top; y <= area.bottom + 1; ++y)
        for (int x = area.left; x <= area.right + 1; ++x) corners.push_back(look(x, y));
    for (int y = area.top; y <= area.bottom; ++y)
        for (int x = area.left; x <= area.right; ++x) {
            paintLand(x, y);
            paintWater(x, y);
            for (int level : {TileMap::hill, TileMap::mountain}) paintCliffs(x, y, level);
            paintWays(x, y);
        }
}

namespace {
// Where a point of a tile lies on a picture of ground.
struct Cloth {
    Vec2 tile, corner;  // on the map, on the picture
    // top is the upper corner of the tile's diamond; stepping half a width left gives the upper
    // left of the box around it.
    Cloth(int ground, int x, int y, Vec2 top) : tile(top - Vec2{HALF_WIDTH, 0}) {
        // The remainder of a negative number is negative in C++, so the repeat is added and the
        // remainder taken again: -128 becomes 896 of 1024. Tiles side by side thus continue the
        // picture.
        auto within = [](int at, int repeat) { return float((at % repeat + repeat) % repeat); };
        corner = {float(ground % COLUMNS) * CELL_WIDTH + GUARD + within((x - y - 1) * int(HALF_WIDTH), REPEAT_X),
            float(ground / COLUMNS) * CELL_HEIGHT + GUARD + within((x + y) * int(HALF_HEIGHT), REPEAT_Y)};
    }
    Vertex operator()(Vec2 at, Color color) const {
        constexpr float WIDTH = CELL_WIDTH * COLUMNS, HEIGHT = CELL_HEIGHT * 4;
        // The picture counts downwards and the map upwards, hence the opposite signs for y.
        return {at.x, at.y, color, (corner.x + at.x - tile.x) / WIDTH, (corner.y + tile.y - at.y) / HEIGHT};
    }
};
}  // namespace

// Lays the grounds over each other, each with its share as opacity at the four corners. Meadow
// counts as 1 everywhere, so the blend has an opaque base.
void Ground::paintLand(int x, int y) {
    constexpr int AROUND[][2] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    auto& pieces = layers[Land];
    const size_t before = pieces.size();
    for (int ground = 0; ground < TileMap::grounds; ++ground) {
        const Cloth cloth(ground, x, y, place({float(x), float(y)}));
        float least = 1, most = 0;
        Vertex piece[4];
        for (size_t i = 0; i < 4; ++i) {
            const int atX = x + AROUND[i][0], atY = y + AROUND[i][1];
            const Corner& corner = at(atX, atY);
            const float share =
                ground == TileMap::meadow ? 1 : std::clamp(corner.share[size_t(ground)] * 1.7f - 0.35f, 0.f, 1.f);
            least = std::min(least, share), most = std::max(most, share);
            piece[i] = cloth(place({float(atX), float(atY)}), veiled(corner.light, share));
        }
        // An opaque ground drops the quads that this tile has added so far; before marks where
        // they start, so other tiles keep theirs.
        if (least == 1) pieces.resize(before);  // it hides what lies below
        if (most > 0) pieces.insert(pieces.end(), std::begin(piece), std::end(piece));
    }
}

void Ground::paintWater(int x, int y) {
    const Cloth cloth(WATER, x, y, place({float(x), float(y)}));
    // The depth inside the tile is blended from its four corners, first along x, then along y.
    // Full depth takes most from red and least from blue.
    auto vertex = [&](Vec2 point) {
        const float s = point.x - float(x), t = point.y - float(y);
        const float above = at(x, y).deep * (1 - s) + at(x + 1, y).deep * s,
                    below = at(x, y + 1).deep * (1 - s) + at(x + 1, y + 1).deep * s, deep = above + (below - above) * t;
        return cloth(place(point), {part(1 - 0.38f * deep), part(1 - 0.25f * deep), part(1 - 0.1f * deep)});
    };
    cutZone({land, TileMap::deep, TileMap::shallow}, x, y, [&](const ZonePart& piece) {
        const auto& fan = piece.fan;
        // Two triangles of the fan make one quad. Six points give 0-1-2-3 and 0-3-4-5. With five,
        // the last is 0-3-4-4, whose second triangle has no area.
        for (size_t i = 1; i + 1 < fan.size(); i += 2)
            for (size_t corner : {size_t(0), i, i + 1, std::min(i + 2, fan.size() - 1)})
                layers[Waters].push_back(vertex(fan[corner]));
        if (!piece.hasRim) return;
        Line shore;  // seen from the land: it is the higher side
        for (size_t i = 0; i < shore.size(); ++i) {
            // Walking the rim backwards also needs its directions turned round. cliff expects the
            // land on the right, while the rim comes with the water there.
            const Bend& bend = piece.rim[shore.size() - 1 - i];
            shore[i] = {bend.at, bend.along * -1};
        }
        cliff(Shores, shore, {.number = 1, .width = 36, .up = 7});
        ribbon(Shores, shore, {.number = 2, .width = 14});
    });
}

void Ground::paintCliffs(int x, int y, int level) {
    // Only the side towards the tile at x + 1, y + 1, which lies straight below on the screen,
    // gets a cliff; slopes at the back would be hidden.
    auto isFace = [&](int x, int y) { return land.level(x, y) >= level && land.level(x + 1, y + 1) < level; };
    if (!isFace(x, y)) return;
    cutZone({land, level, TileMap::mountain}, x, y, [&](const ZonePart& piece) {
        auto isLast = [&](const Bend& end) {  // no cliff goes on in the tile beyond
            // Steps a little past the end, away from the tile's middle, to find the neighbour. In
            // tile (4, 6) an end at (5, 6.5) leads to (5.05, 6.5), so tile (5, 6) is asked. floor
            // also works left of 0, where a cast would round towards 0.
            const Vec2 beyond = end.at + (end.at - Vec2{float(x) + 0.5f, float(y) + 0.5f}) * 0.1f;
            return !isFace(int(std::floor(beyond.x)), int(std::floor(beyond.y)));
        };
        const bool rises = isLast(piece.rim.front()), sinks = isLast(piece.rim.back());
        cliff(Cliffs, piece.rim, {.number = 0, .width = 70, .rises = rises, .sinks = sinks});
        ribbon(Cliffs, piece.rim, {.number = 2, .width = 16, .hides = true, .rises = rises, .sinks = sinks});
    });
}

// Where a river ends in water it fades out; on land it narrows to a point, as roads do. A bridge
// is added only where road and river share the tile, and it leaves out the first and last bend.
void Ground::paintWays(int x, int y) {
    enum { River = 10, Road = 20 };
    const int river = land.river(x, y), road = land.road(x, y);
    const bool isWet = land.level(x, y) < TileMap::plain;
    lead(x, y, river, River, [&](const Line& line, bool ends) {
        ribbon(Banks, line, {.number = 3, .width = 84, .up = 6, .fades = ends && isWet, .thins = ends && !isWet});
        ribbon(Rivers, line, {.number = 4, .width = 66, .fades = ends && isWet, .thins = ends && !isWet});
    });
    lead(x, y, road, Road, [&](const Line& line, bool ends) {
        ribbon(Verges, line, {.number = 5, .width = 62, .thins = ends});
        ribbon(Roads, line, {.number = 6, .width = 48, .thins = ends});
        if (river) ribbon(Bridges, line, {.number = 7, .width = 64, .up = 8, .from = 1, .to = BENDS - 1});
    });
}

// A direction on the map as one of length 1 on the screen: (1, 0) becomes about (0.89, -0.45). The
// lower bound keeps a zero direction from dividing by zero.
static Vec2 onScreen(Vec2 along) {
    const Vec2 way{(along.x - along.y) * HALF_WIDTH, -(along.x + along.y) * HALF_HEIGHT};
    return way * (1 / std::max(way.length(), 0.001f));
}
// Strips lie 80 apart, 64 of picture with a gap of 8 on either side, so strip 2 starts at 8 + 160
// = 168.
static Vec2 onStrip(int strip, size_t bend, float across) {
    return {(STRIP_GAP + STRIP_LENGTH * float(bend) / BENDS) / STRIPS_WIDTH,
        (STRIP_GAP + float(strip) * (STRIP_WIDTH + 2 * STRIP_GAP) + STRIP_WIDTH * across) / STRIPS_HEIGHT};
}

// How much of a slope is seen that looks so far towards the viewer.
static float facing(float towards) { return std::clamp((towards - 0.35f) * 2.2f, 0.f, 1.f); }

void Ground::ribbon(Layer layer, const Line& line, const Strip& strip) {
    auto vertex = [&](size_t i, float side) {
        const float left = 1 - float(i) / BENDS;
        const Vec2 way = onScreen(line[i].along), aside = Vec2{-way.y, way.x} * (strip.width / 2 * side);
        // The square root keeps a thinning line wide for long: halfway it still has about 0.71 of
        // its width.
        const Vec2 at = place(line[i].at) + aside * (strip.thins ? std::sqrt(left) : 1) + Vec2{0, strip.up};
        const Vec2 uv = onStrip(strip.number, i, 0.5f - side / 2);
        // Nothing is seen up to 0.35 and all from about 0.8. For hides, -way.x is the same measure
        // that cliff uses, so a cliff and the edge along it vanish together.
        float seen = (strip.hides ? facing(-way.x) : 1) * strip.height(i);
        if (strip.fades) seen *= left;
        // At the tip both sides meet in one point, which is made transparent so that the line
        // doesn't end hard.
        if (strip.thins && i == BENDS) seen = 0;
        return Vertex{at.x, at.y, veiled(WHITE, seen), uv.x, uv.y};
    };
    for (auto i = size_t(strip.from); i < size_t(strip.to); ++i)
        for (auto& corner : {vertex(i, 1), vertex(i + 1, 1), vertex(i + 1, -1), vertex(i, -1)})
            layers[layer].push_back(corner);
}

// Falls from the line towards the viewer, deep where its side looks at him; the land is to the right of the line.
void Ground::cliff(Layer layer, const Line& line, const Strip& strip) {
    auto vertex = [&](size_t i, bool isLow) {
        const Vec2 way = onScreen(line[i].along), out{-way.y, way.x};
        // The height shrinks with what is seen, so a cliff that turns sideways gets lower until it
        // has none.
        const float seen = facing(-out.y) * strip.height(i), drop = strip.width * seen;
        const Vec2 at = place(line[i].at), uv = onStrip(strip.number, i, isLow);
        // With the sun at the upper left, a side that looks right is darker: 0.78 fully to the
        // right, while one to the left is capped at 1.
        const float light = 0.93f - 0.15f * out.x;
        // Opacity is full from a quarter of the height on, so only the very low ends turn
        // transparent.
        return Vertex{at.x, at.y + strip.up - (isLow ? drop : 0),
            {part(light), part(light * 0.97f), part(light * 0.91f), part(seen * 4)}, uv.x, uv.y};
    };
    for (size_t i = 0; i < BENDS; ++i)
        for (auto& corner : {vertex(i, false), vertex(i + 1, false), vertex(i + 1, true), vertex(i, true)})
            layers[layer].push_back(corner);
}

void Ground::draw(Painter& painter, const Transform& at) const {
    for (size_t layer = 0; layer < LAYERS; ++layer) {
        const auto& pieces = layers[layer];
        if (pieces.empty()) continue;
        // Land and water take their pictures from grounds, the other layers from strips; one
        // lookup serves the whole layer.
        const auto look = (layer == Land || layer == Waters ? grounds : strips)->look();
        for (size_t i = 0; i < pieces.size(); i += 4) {
            Vertex piece[4];
            float left = 1e9f, low = 1e9f, right = -1e9f, high = -1e9f;
            for (size_t k = 0; k < 4; ++k) {
                const Vertex& corner = pieces[i + k];
                const Vec2 point = at * Vec2{corner.x, corner.y};
                left = std::min(left, point.x), right = std::max(right, point.x);
                low = std::min(low, point.y), high = std::max(high, point.y);
                // The vertices count from 0 to 1 within their own picture, and look.uv says where
                // that picture lies in the texture.
                piece[k] = {point.x, point.y, corner.color, look.uv.x + corner.u * look.uv.width,
                    look.uv.y + corner.v * look.uv.height};
            }
            // Tested by the box around the transformed corners, so a quad that is partly in view
            // is still drawn.
            if (painter.sees({left, low, right - left, high - low})) painter.corners(look.texture, piece);
        }
    }
}
