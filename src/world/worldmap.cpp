#include "world/worldmap.h"

#include "engine/image.h"

static std::string frameOf(int picture) { return "__MAP__" + std::to_string(picture); }

static void cutSheets() {
    static const bool isDone = [] {
        for (int picture = 1; picture <= TileMap::pictures; ++picture) {
            auto& sheet = TileMap::sheet(picture);
            addFrame(frameOf(picture), sheet.image,
                     {float(sheet.x(picture)), float(sheet.y(picture)), float(sheet.width), float(sheet.height)});
        }
        return true;
    }();
    (void)isDone;
}

Tile nearest(Vec2 tile) { return {int(std::floor(tile.x + 0.5f)), int(std::floor(tile.y + 0.5f))}; }

WorldMap::WorldMap(const std::string& file, Size window)
    : land(TileMap::get(file)), displayOffset(int(std::ceil(window.height / TILE.height))) {
    cutSheets();
    setSize({float(land.width) * TILE.width, float(land.height) * TILE.height});
}

Vec2 WorldMap::tileToPos(Vec2 tile) const {
    return {(float(land.width - 1) + tile.x - tile.y) * TILE.width / 2,
            (float(land.height - 1) - (tile.x + tile.y) / 2) * TILE.height};
}

Vec2 WorldMap::posToTile(Vec2 pos) const {
    float across = pos.x / TILE.width - float(land.width - 1) / 2, down = float(land.height - 1) - pos.y / TILE.height;
    return {down + across, down - across};
}

WorldMap::Area WorldMap::around(Tile tile) const {
    return {std::max(0, tile.x - displayOffset), std::max(0, tile.y - displayOffset),
            std::min(land.width - 1, tile.x + displayOffset), std::min(land.height - 1, tile.y + displayOffset)};
}

void WorldMap::updateMap(Tile next) {
    if (center == next) return;
    const Area before = center ? around(*center) : Area{}, now = around(next);
    for (int y = before.top; y <= before.bottom; ++y)
        for (int x = before.left; x <= before.right; ++x)
            if (!now.holds(x, y)) child(tagOf(x, y))->remove();
    for (int y = now.top; y <= now.bottom; ++y)
        for (int x = now.left; x <= now.right; ++x)
            if (!before.holds(x, y)) addTile(x, y);
    center = next;
}

void WorldMap::addTile(int x, int y) {
    constexpr float OVERLAP = 1.02f;  // hides the seams
    auto ground = std::make_unique<Image>(frameOf(land.picture(x, y, 0)));
    ground->setAnchor({0, 0});
    ground->setPosition(tileToPos(Tile{x, y}));
    ground->setScale(OVERLAP);
    for (int layer = 1; layer < land.layers; ++layer)
        if (int picture = land.picture(x, y, layer)) ground->add<Image>(frameOf(picture)).setAnchor({0, 0});
    add(std::move(ground), tagOf(x, y), tagOf(x, y));
}
