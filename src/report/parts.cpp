#include "report/parts.h"

#include "engine/label.h"
#include "engine/press.h"
#include "tables/resources.h"
#include "ui/format.h"
#include "ui/openers.h"

std::span<const Resource> resourcesAt(int castleLevel) {
    const auto known = std::ranges::count_if(COSTS, [&](auto& kind) { return kind.castleLevel <= castleLevel; });
    return COSTS.first(size_t(known));
}

void showTile(Node& place, int x, int y) {
    place.find<Text>("txt_place").setText(placeText(x, y));
    press(place, [x, y] { openWorld({.x = x, .y = y, .clouded = true}); });
}
