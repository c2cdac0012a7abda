// The land of a map: an isometric grid of tiles, of which only those round the middle of the view are painted.
#pragma once
#include "engine/node.h"
#include "world/ground.h"

#include <optional>

struct Tile {  // x runs to the lower right, y to the lower left
    int x = 0, y = 0;
    bool operator==(const Tile&) const = default;
    Tile operator+(Tile by) const { return {x + by.x, y + by.y}; }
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

    void draw(Painter& painter, const Transform& at, Color) override { ground.draw(painter, at); }

private:
    Area around(Tile tile) const;
    void addThing(int x, int y);
    int tagOf(int x, int y) const { return x + y * land.width + 1; }

    Ground ground;
    const int displayOffset;  // half the side of the window, in tiles
    std::optional<Tile> center;
};

Tile nearest(Vec2 tile);
