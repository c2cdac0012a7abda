// What the map shows beside the player's own marches: lords of the neighbourhood, who ride out as he does.
#include "server/field/field.h"
#include "server/world/campaign.h"

namespace server {

// Each rides out now and then, to a monster near him, on the battle field to another lord. When and where follows from
// the time.
static std::optional<March> ride(const Player& player, const MapObject& lord, const std::vector<MapObject>& objects) {
    constexpr int64_t ROUND = 150'000;
    constexpr int FARTHEST = 9, SECONDS = 7;  // tiles, and for each of them
    const int64_t time = now() + chance(lord.x, lord.y, 20, ROUND), round = time / ROUND, begin = now() - time % ROUND;
    auto draw = [&](int question, uint32_t below) { return chance(lord.key(), int(round), question, below); };
    std::vector<const MapObject*> targets;
    const int prey = isOnField(lord.y) ? MapObject::castle : MapObject::monster;
    for (auto& each : objects)
        if (each.type == prey && each.key() != lord.key() && each.uid != player.uid &&
            std::hypot(each.x - lord.x, each.y - lord.y) <= FARTHEST)
            targets.push_back(&each);
    if (targets.empty() || draw(1, 10) < 3) return {};
    auto& target = *targets[draw(2, uint32_t(targets.size()))];

    const auto way = int64_t(std::hypot(target.x - lord.x, target.y - lord.y) * SECONDS * 1000);
    March march{.id = lord.key() * int64_t{1000} + round % 1000,
        .uid = lord.uid,
        .fromX = lord.x,
        .fromY = lord.y,
        .type = Type::attack,
        .x = target.x,
        .y = target.y,
        .size = target.size,
        .target = target.uid,
        .goTime = begin,
        .arriveTime = begin + way,
        .army = {{42300001, 200}}};
    if (draw(3, 2)) march.army[42400001] = 100;
    if (draw(4, 2)) march.army[42500001] = 100;
    if (draw(5, 4) == 0) march.army[42600001] = 20;
    if (march.arriveTime <= now()) {
        march.resultState = 1;  // the monster stands firm
        goHome(march, march.arriveTime + FIGHT, way);
    }
    return march.state == "back" && march.backTime <= now() ? std::nullopt : std::optional(march);
}

std::map<int64_t, Value> ridesAmong(const Player& player, const std::vector<MapObject>& objects) {
    std::map<int64_t, Value> rides;
    for (auto& lord : objects)
        if (lord.type == MapObject::castle && lord.uid != player.uid)
            if (auto march = ride(player, lord, objects)) rides[march->id] = record(*march);
    return rides;
}

}  // namespace server
