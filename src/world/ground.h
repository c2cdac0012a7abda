// Paints the land round the middle of the view: meadows and moors that melt into each other, lit as they rise and fall,
// cliffs, waters, roads and rivers. tools/art/world_land.py draws the two pictures that all of it is made of.
#pragma once
#include "engine/picture.h"
#include "world/landlines.h"

struct Area {  // of tiles
    int left = 0, top = 0, right = -1, bottom = -1;
    bool holds(int x, int y) const { return x >= left && x <= right && y >= top && y <= bottom; }
};

class Ground {
public:
    explicit Ground(const TileMap& land);

    void paint(const Area& area);
    void draw(Painter& painter, const Transform& at) const;

private:
    enum Layer { Land, Cliffs, Verges, Roads, Banks, Waters, Shores, Rivers, Bridges, LAYERS };
    struct Corner {
        Color light;
        float deep;                                   // water, from 0 to 1
        std::array<float, TileMap::grounds> share{};  // of each ground
    };
    struct Strip;

    Vec2 place(Vec2 corner) const;
    const Corner& at(int x, int y) const;
    Corner look(int x, int y) const;
    float rise(int x, int y) const;
    void paintLand(int x, int y);
    void paintWater(int x, int y);
    void paintCliffs(int x, int y, int level);
    void paintWays(int x, int y);
    void ribbon(Layer layer, const Line& line, const Strip& strip);
    void cliff(Layer layer, const Line& line, const Strip& strip);

    const TileMap& land;
    const PicturePtr grounds, strips;
    std::array<std::vector<Vertex>, LAYERS> layers;  // four corners a piece
    Area known;
    std::vector<Corner> corners;
};
