#include "report/parts.h"

#include "engine/label.h"
#include "engine/press.h"
#include "ui/openers.h"

std::span<const Resource> resourcesAt(int castleLevel) {
    static constexpr Resource ALL[] = {{"food", 102211}, {"wood", 102209}, {"iron", 102210}, {"silver", 102208}};
    return {ALL, castleLevel < 10 ? 2u : castleLevel < 15 ? 3u : 4u};
}

void showTile(Node& place, int x, int y) {
    place.find<Text>("txt_place").setText(fmt::format("X:{} Y:{}", x, y));
    press(place, [x, y] { openWorld({.x = x, .y = y, .burns = true}); });
}
