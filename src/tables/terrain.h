// The land of a map: which pictures stand on a tile, and whether one may settle there.
//
// res/world/<name> is packed with zlib: the width and the height (two bytes each, the low one first), the number of
// layers (one byte), then the layers, a byte a tile, row by row: the number of the picture, 0 where there is none. The
// first layer is the ground and has no gaps. tools/terrain/ makes the files. The pictures:
//
//   1-4               meadow
//   5-19, 20-34       water, black soil   These meet the meadow in the corners of a tile: 1 for its top corner,
//   35-49, 50-64      steppe, snow        2 right, 4 bottom, 8 left; so 5 is water at the top alone, 19 all water.
//   99-113            road                In the same way by the sides it leads to: 1 lower right, 2 lower left,
//                                         4 upper left, 8 upper right.
//   114, 115          bridge              from the upper left, from the upper right, straight across
//   116-119, 120-123  leafy wood, pine wood
//   124-127, 128-131  rocks, snowy peaks
//   132-139, 140-147  bushes, flowers, stones and the like on green land, on dry land
#pragma once
#include <string>

struct Terrain {
    enum Type { space, neutrally, stop };  // open; open but not to be occupied; blocked
    Type type;
    int name;  // text id
};

struct TileSheet {
    const char* image;
    int first, count;   // numbers of its pictures, seven in a row
    int width, height;  // of a picture
    int x(int picture) const { return 4 + (picture - first) % 7 * (width + 6); }
    int y(int picture) const { return 4 + (picture - first) / 7 * (height + 6); }
};

class TileMap {
public:
    static constexpr int pictures = 147;
    static const TileMap& get(const std::string& name);  // "world/WorldMap"; read once

    int width = 0, height = 0, layers = 0;
    bool holds(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }
    int picture(int x, int y, int layer) const;  // layers count from 0; 0 outside the map
    static const Terrain& terrain(int picture);
    static const TileSheet& sheet(int picture);

    bool isSpace(int x, int y) const;    // a castle may stand here
    bool isNeutral(int x, int y) const;  // nobody may occupy it

private:
    std::string tiles;
};
