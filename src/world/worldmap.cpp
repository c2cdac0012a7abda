/*
 * Converts between tiles and points of the isometric map, and keeps nodes only for the things near
 * the middle of the view. updateMap moves that window and touches only what enters or leaves it.
 */
#include "world/worldmap.h"

#include "engine/image.h"

// Floor rounds the same way on both sides of zero: -0.6 becomes -1 and -0.4 becomes 0.
Tile nearest(Vec2 tile) { return {int(std::floor(tile.x + 0.5f)), int(std::floor(tile.y + 0.5f))}; }

// A window 1136 high gives 1136 / 128 = 8.875, so 9 tiles are kept on each side of the middle.
WorldMap::WorldMap(const std::string& file, Size window)
    : land(TileMap::get(file)), ground(land), displayOffset(int(std::ceil(window.height / TILE.height))) {
    setSize({float(land.width) * TILE.width, float(land.height) * TILE.height});
}

Vec2 WorldMap::tileToPos(Vec2 tile) const {
    // A step in x goes 128 right and 64 down, a step in y 128 left and 64 down.
    return {(float(land.width - 1) + tile.x - tile.y) * TILE.width / 2,
        (float(land.height - 1) - (tile.x + tile.y) / 2) * TILE.height};
}

Vec2 WorldMap::posToTile(Vec2 pos) const {
    // across is (x - y) / 2 and down is (x + y) / 2, so their sum gives x and their difference y.
    float across = pos.x / TILE.width - float(land.width - 1) / 2, down = float(land.height - 1) - pos.y / TILE.height;
    return {down + across, down - across};
}

Area WorldMap::around(Tile tile) const {
    // The bounds are inclusive and cut off at the map's edge, so land.thing is never asked beyond
    // it.
    return {std::max(0, tile.x - displayOffset), std::max(0, tile.y - displayOffset),
        std::min(land.width - 1, tile.x + displayOffset), std::min(land.height - 1, tile.y + displayOffset)};
}

void WorldMap::updateMap(Tile next) {
    if (center == next) return;
    const Area before = center ? around(*center) : Area{}, now = around(next);
    for (int y = before.top; y <= before.bottom; ++y)
        for (int x = before.left; x <= before.right; ++x)
            if (Node* thing = now.holds(x, y) ? nullptr : child(tagOf(x, y))) thing->remove();
    for (int y = now.top; y <= now.bottom; ++y)
        for (int x = now.left; x <= now.right; ++x)
            if (!before.holds(x, y) && land.thing(x, y)) addThing(x, y);
    // Past the edge the sea goes on.
    ground.paint({next.x - displayOffset, next.y - displayOffset, next.x + displayOffset, next.y + displayOffset});
    center = next;
}

void WorldMap::addThing(int x, int y) {
    auto thing = std::make_unique<Image>();
    thing->setPicture(picture(fmt::format("world/thing{}", land.thing(x, y))));
    thing->setAnchor({0.5f, 0});
    // tileToPos gives the lower left corner, so half a width more puts the thing's foot in the
    // middle of the lower edge.
    thing->setPosition(tileToPos(Tile{x, y}) + Vec2{TILE.width / 2, 0});
    add(std::move(thing), tagOf(x, y), tagOf(x, y));
}
