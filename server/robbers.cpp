// Robber barons: while their event runs, some lords of the map live off what others gather. Their hoards are worth a
// fight.
#include "server/activities.h"
#include "server/land.h"
#include "server/message.h"

namespace server {

static const Event robbers({.code = 90027,
    .days = 3,
    .pause = 4,
    .since = -24,  // on the second day
    .entry = {
        {"name", 6403034}, {"des1", 6403035}, {"des4", 6403035}, {"icon", "limit_raiders"}, {"iconbig", "raiders"}}});

bool isRobber(const Lord& lord) {
    constexpr int ONE_IN = 6;
    return lord.uid.starts_with("lord") && chance(lord.x, lord.y, 80, ONE_IN) == 0 && robbers.isRunning();
}

// The way to the nearest.
static const Message goThere("CS_GOTO_RESOURCE_CASTLE", [](Player& player, const Value&) -> Value {
    constexpr int REACH = 60;
    auto objects = objectsNear(player, player.x, player.y, REACH);
    std::erase_if(objects, [](auto& each) { return each.code != ROBBER; });
    demand(!objects.empty(), Refusal::NotYet);
    auto& nearest = *std::ranges::min_element(
        objects, {}, [&](auto& each) { return std::hypot(each.x - player.x, each.y - player.y); });
    return {{"x", nearest.x}, {"y", nearest.y}};
});

}  // namespace server
