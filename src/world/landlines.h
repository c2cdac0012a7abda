// Where the lines of a land run: shores, cliffs, roads and rivers. All of it follows from the corners and sides of the
// tiles alone, so that the lines of two neighbours meet in one point and one direction.
//
// Places are corners of tiles, and parts of the way between them.
#pragma once
#include "engine/geometry.h"
#include "tables/terrain.h"

#include <array>
#include <functional>
#include <vector>

struct Bend {
    Vec2 at, along;  // the way it runs there
};
constexpr int BENDS = 6;
using Line = std::array<Bend, BENDS + 1>;

float rolling(float x, float y, float wide);  // soft hills from -1 to 1, so many tiles wide

// The land between two levels.
struct Zone {
    const TileMap& land;
    int least, most;
    bool holds(int x, int y) const {
        const int level = land.level(x, y);
        return level >= least && level <= most;
    }
};

// A tile's part of a zone. Each has a corner from which all of it can be seen, so it is drawn as a fan round that.
struct ZonePart {
    std::vector<Vec2> fan;
    bool hasRim = false;  // else the whole tile is inside
    Line rim{};           // the zone lies to the right of who walks along it
};
void cutZone(const Zone& zone, int x, int y, const std::function<void(const ZonePart&)>& each);

// The ways that lead through a tile by its sides; one that ends here has `ends` set.
void lead(int x, int y, int sides, int kind, const std::function<void(const Line&, bool ends)>& each);
