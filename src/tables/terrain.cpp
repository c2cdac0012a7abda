#include "tables/terrain.h"

#include "engine/codec.h"
#include "engine/files.h"
#include "engine/log.h"

#include <unordered_map>

const TileMap& TileMap::get(const std::string& name) {
    static std::unordered_map<std::string, TileMap> maps;
    auto [place, isNew] = maps.try_emplace(name);
    TileMap& map = place->second;
    if (!isNew) return map;

    auto file = files::read(name);
    auto land = file ? codec::inflate(*file, 16 << 20) : std::nullopt;
    auto byte = [&](size_t at) { return int(uint8_t((*land)[at])); };
    if (land && land->size() > 5) {
        int width = byte(0) | byte(1) << 8, height = byte(2) | byte(3) << 8, layers = byte(4);
        if (land->size() == 5 + size_t(width) * height * layers) {
            map.width = width, map.height = height, map.layers = layers;
            map.tiles = land->substr(5);
            return map;
        }
    }
    log("the map {} can't be read", name);
    return map;
}

int TileMap::picture(int x, int y, int layer) const {
    if (!holds(x, y) || layer < 0 || layer >= layers) return 0;
    return uint8_t(tiles[(size_t(layer) * height + y) * width + x]);
}

const Terrain& TileMap::terrain(int picture) {
    static const Terrain open{Terrain::space, 108617}, water{Terrain::stop, 108619}, soil{Terrain::neutrally, 108621},
        wild{Terrain::stop, 108622};
    auto among = [&](int first, int last) { return picture >= first && picture <= last; };
    if (among(5, 19) || among(114, 115)) return water;
    if (among(20, 34)) return soil;
    if (among(116, 131)) return wild;
    return open;
}

const TileSheet& TileMap::sheet(int picture) {
    static const TileSheet ground{"world/1.png", 1, 98, 256, 140}, upright{"world/2.png", 99, 49, 256, 256};
    return picture < upright.first ? ground : upright;
}

bool TileMap::isSpace(int x, int y) const {
    for (int layer = 0, tile; (tile = picture(x, y, layer)); ++layer)
        if (terrain(tile).type == Terrain::stop) return false;
    return holds(x, y);
}

bool TileMap::isNeutral(int x, int y) const {
    for (int layer = 0, tile; (tile = picture(x, y, layer)); ++layer)
        if (terrain(tile).type == Terrain::neutrally) return true;
    return false;
}
