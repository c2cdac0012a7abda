// The land of a map: an isometric grid of tiles, of which only those round the middle of the view exist as nodes.
#pragma once
#include "engine/node.h"
#include "tables/terrain.h"

#include <optional>

struct Tile {  // x runs to the lower right, y to the lower left
    int x = 0, y = 0;
    bool operator==(const Tile&) const = default;
    operator Vec2() const { return {float(x), float(y)}; }
};

class WorldMap : public Node {
public:
    static constexpr Size TILE{256, 128};
    WorldMap(const std::string& file, Size window);

    const TileMap& land;

    Vec2 tileToPos(Vec2 tile) const;  // the lower left corner of its box
    Vec2 posToTile(Vec2 pos) const;   // the way back; both take parts of tiles
    Vec2 middleOf(Vec2 tile) const { return tileToPos(tile) + Vec2{TILE.width, TILE.height} * 0.5f; }
    Vec2 tileAt(Vec2 point) const { return posToTile(point - Vec2{TILE.width, TILE.height} * 0.5f); }

    void updateMap(Tile center);  // the window of tiles moves there

private:
    struct Area {
        int left = 0, top = 0, right = -1, bottom = -1;
        bool holds(int x, int y) const { return x >= left && x <= right && y >= top && y <= bottom; }
    };
    Area around(Tile tile) const;
    void addTile(int x, int y);
    int tagOf(int x, int y) const { return x + y * land.width + 1; }

    const int displayOffset;  // half the side of the window, in tiles
    std::optional<Tile> center;
};

Tile nearest(Vec2 tile);
