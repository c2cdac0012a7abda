// The land of a map: what lies and stands on its tiles, and whether one may settle there.
//
// res/world/<name> is packed with zlib: the width and the height in tiles (two bytes each, the low one first), then
// four fields, a byte a place, row by row. Ground and level are told for the corners of the tiles, a row and a column
// more than there are tiles; ways and things for the tiles. tools/terrain/ makes the files.
#pragma once
#include <cstdint>
#include <string>

// A number that seems thrown and is always the same for a place and a question.
inline uint32_t dice(int x, int y, int question) {
    uint32_t mix = uint32_t(x) * 0x9E3779B1u ^ uint32_t(y) * 0x85EBCA77u ^ uint32_t(question) * 0xC2B2AE3Du;
    mix = (mix ^ mix >> 15) * 0x2C1B3C6Du;
    mix = (mix ^ mix >> 12) * 0x297A2D39u;
    return mix ^ mix >> 15;
}

struct Terrain {
    enum Type { space, neutrally, stop };  // open; open but not to be occupied; blocked
    Type type;
    int name;  // text id
};

class TileMap {
public:
    static const TileMap& get(const std::string& name);  // "world/WorldMap"; read once

    int width = 0, height = 0;
    bool holds(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }

    // Of corners: (x, y) is the top one of that tile. Past the edge the land goes on as it ends.
    enum Ground { meadow, heath, steppe, snow, forest, stone, soil, grounds };
    Ground ground(int x, int y) const { return Ground(corner(0, x, y)); }
    enum Level { deep, shallow, plain, hill, mountain };  // waters, land, and the land above its cliffs
    int level(int x, int y) const { return corner(1, x, y); }

    // Of tiles. Ways are told by the sides they lead to: 1 lower right, 2 lower left, 4 upper left, 8 upper right.
    int river(int x, int y) const { return tile(0, x, y) & 15; }
    int road(int x, int y) const { return tile(0, x, y) >> 4; }  // over a river it is a bridge
    int thing(int x, int y) const { return tile(1, x, y); }      // 0, or the number of its picture

    // The pictures of things: woods come first, then rocks and peaks, what one may build over, and what is afloat.
    static constexpr int rocks = 17, small = 25, things = 63;

    bool isCliff(int x, int y) const;            // one whose face is seen: those that look away or aside bar nothing
    const Terrain& terrain(int x, int y) const;  // of a tile on the map
    bool isSpace(int x, int y) const { return holds(x, y) && terrain(x, y).type != Terrain::stop; }
    bool isNeutral(int x, int y) const { return holds(x, y) && terrain(x, y).type == Terrain::neutrally; }

private:
    int corner(int field, int x, int y) const;
    int tile(int field, int x, int y) const;
    std::string fields;
};
