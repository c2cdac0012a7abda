/*
 * Reads a land once, keeps it, and answers what a tile is. corner() and tile() turn a field and a
 * place into an index of one string of bytes, and terrain() weighs their answers in a fixed order:
 * water first, then cliffs and things that block, then black soil, else open land.
 */
#include "tables/terrain.h"

#include "engine/codec.h"
#include "engine/files.h"
#include "engine/log.h"

#include <algorithm>
#include <unordered_map>

const TileMap& TileMap::get(const std::string& name) {
    static std::unordered_map<std::string, TileMap> maps;
    // The map goes in before the file is read, so one that fails stays as an empty land of 0 by 0
    // and isn't tried again.
    auto [place, isNew] = maps.try_emplace(name);
    TileMap& map = place->second;
    if (!isNew) return map;

    constexpr size_t HEAD = 4;
    auto file = files::read(name);
    auto land = file ? codec::inflate(*file, 16 << 20) : std::nullopt;
    auto byte = [&](size_t at) { return size_t(uint8_t((*land)[at])); };
    if (land && land->size() > HEAD) {
        const size_t width = byte(0) | byte(1) << 8, height = byte(2) | byte(3) << 8;
        // The size must fit exactly, since corner() and tile() don't check the end: 2 by 2 tiles
        // take 4 + 18 + 8 = 30 bytes.
        if (land->size() == HEAD + 2 * (width + 1) * (height + 1) + 2 * width * height) {
            map.width = int(width), map.height = int(height);
            map.fields = land->substr(HEAD);
            return map;
        }
    }
    log("the map {} can't be read", name);
    return map;
}

int TileMap::corner(int field, int x, int y) const {
    if (fields.empty()) return 0;
    x = std::clamp(x, 0, width), y = std::clamp(y, 0, height);
    // With 2 by 2 tiles, field 1 at (1, 2) is byte (3 + 2) * 3 + 1 = 16.
    return uint8_t(fields[size_t(field * (height + 1) + y) * size_t(width + 1) + size_t(x)]);
}

int TileMap::tile(int field, int x, int y) const {
    if (!holds(x, y)) return 0;
    const size_t corners = size_t(width + 1) * size_t(height + 1) * 2;
    return uint8_t(fields[corners + size_t(field * height + y) * size_t(width) + size_t(x)]);
}

bool TileMap::isCliff(int x, int y) const { return level(x, y) > level(x + 1, y + 1); }

const Terrain& TileMap::terrain(int x, int y) const {
    static const Terrain open{Terrain::space, 108617}, water{Terrain::stop, 108619}, black{Terrain::neutrally, 108621},
        wild{Terrain::stop, 108622};
    // One corner under plain makes the whole tile water.
    const int lowest = std::min({level(x, y), level(x + 1, y), level(x, y + 1), level(x + 1, y + 1)});
    if (lowest < plain || river(x, y)) return water;
    if (isCliff(x, y) || (thing(x, y) && thing(x, y) < small)) return wild;
    constexpr int PALACE = 600, REACH = 25;  // its ground is a square, though the soil is painted round
    // From 575 to 625 both ways, on maps that reach that far.
    if (holds(PALACE, PALACE) && std::max(std::abs(x - PALACE), std::abs(y - PALACE)) <= REACH) return black;
    for (int corner = 0; corner < 4; ++corner)
        if (ground(x + corner % 2, y + corner / 2) == soil) return black;
    return open;
}
