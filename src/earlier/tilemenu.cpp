// The earlier menus of the world's tiles: fewer ways from one's own castle and from ruins, more about fields, and only
// who has a war hall may declare war.
#include "model/building.h"
#include "ui/door.h"
#include "world/menu.h"

static std::string keyOf(const std::string& today) {
    const bool hasWarHall = proxy::buildingProxy.getBuildingByCode(building::warHall);
    if (today == "space_r45") return "space";
    if (today == "my_castle") return "earlier_castle";
    if (today == "ruins" || (today.ends_with("resource") && today != "my_resource" && today != "castle_resource"))
        return "earlier_" + today;
    if (today.starts_with("user_castle") || today == "user_camp") return hasWarHall ? "user_castle2" : "user_castle";
    return today;
}

// Over the tile in the middle of the map.
static void openTip(const Value&) {
    auto* menus = TileMenus::live();
    if (!menus) return;
    TileTarget target = targetAt(menus->camera.world, menus->camera.location());
    target.key = keyOf(target.key);
    target.isEarlier = true;
    menus->open(target);
}

static const bool opened = (addDoor("TipTile", openTip), true);
