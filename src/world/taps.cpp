#include "engine/log.h"
#include "world/scene.h"

void tapTile(WorldCamera& camera, Tile tile) {
    auto* object = proxy::worldProxy.getObject(tile.x, tile.y);
    log("tile {},{} type {}", tile.x, tile.y, object ? object->type : 0);
    (void)camera;
}
