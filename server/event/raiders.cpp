// Robber barons: while their event runs, the raiders of the map have hoarded what others gather.
#include "server/activity/activities.h"
#include "server/message.h"
#include "server/world/land.h"

namespace server {

static const Event robbers({.code = 90027,
    .days = 3,
    .pause = 4,
    .since = -24,  // on the second day
    .entry = {
        {"name", 6403041}, {"des1", 6403042}, {"des4", 6403042}, {"icon", "limit_raiders"}, {"iconbig", "raiders"}}});

bool haveRaidersHoarded() { return robbers.isRunning(); }

// The way to the nearest where there is something to take.
static const Message goThere("CS_GOTO_RESOURCE_CASTLE", [](Player& player, const Value&) -> Value {
    constexpr int REACH = 60;
    auto objects = objectsNear(player, player.x, player.y, REACH);
    std::erase_if(objects, [](auto& each) { return each.code != MapObject::RAIDERS; });
    demand(!objects.empty(), Refusal::NotYet);
    auto& nearest = *std::ranges::min_element(objects, {}, [&](auto& each) {
        return std::pair(each.stateFire || each.stateProtect, std::hypot(each.x - player.x, each.y - player.y));
    });
    return {{"x", nearest.x}, {"y", nearest.y}};
});

}  // namespace server
