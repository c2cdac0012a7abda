// What the map shows beside the player's own marches: lords of the neighbourhood, who ride out as he does.
#include "server/alliance/rallies.h"
#include "server/field/field.h"
#include "server/kingdom/kingdoms.h"
#include "server/kingdom/strongholds.h"
#include "server/message.h"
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

namespace {
struct Watcher {  // who has the map open
    int x = 0, y = 0;
    int64_t map = 0, time = 0;  // map: as marches name it; 0 is that of his own kingdom
    std::map<int64_t, Value> shown;
};
}  // namespace
static std::map<std::string, Watcher> watchers;  // by player

bool isInView(const Player& player, const Value& march) {
    if (march["state"].view() == "returned" || march["state"].view() == "del") return true;
    auto watcher = watchers.find(player.uid);
    return watcher == watchers.end() || watcher->second.map == march["toSid"].num();
}

static std::map<int64_t, Value> ridesNear(const Player& player, const Watcher& watcher) {
    constexpr int REACH = 16;
    std::map<int64_t, Value> rides;
    const Abroad there(isOnField(watcher.y) ? 0 : watcher.map);
    const auto objects = objectsNear(player, watcher.x, watcher.y, REACH);
    for (auto& lord : objects)
        if (lord.type == MapObject::castle && lord.uid != player.uid)
            if (auto march = ride(player, lord, objects)) rides[march->id] = record(*march);
    for (auto& [key, place] : strongholds())
        if (std::abs(place.x - watcher.x) <= REACH && std::abs(place.y - watcher.y) <= REACH)
            for (auto& march : place.coming) rides[march.id] = record(march);
    for (auto& [id, ride] : rides) ride = ride.with("toSid", watcher.map);
    return rides;
}

void showRides(Player& player) {
    constexpr int64_t PAUSE = 1000;
    auto found = watchers.find(player.uid);
    if (found == watchers.end() || now() - found->second.time < PAUSE) return;
    Watcher& watcher = found->second;
    watcher.time = now();
    auto rides = ridesNear(player, watcher);
    for (auto& [id, ride] : rides)
        if (auto before = watcher.shown.find(id);
            before == watcher.shown.end() || before->second["state"].view() != ride["state"].view())
            player.push(Push::march, ride);
    for (auto& [id, ride] : watcher.shown)
        if (!rides.contains(id)) player.push(Push::march, ride.with("state", "returned"));
    watcher.shown = std::move(rides);
}

// Of his own, those that come for him, and his alliance's: by their ids.
static std::map<int64_t, Value> marchesFor(const Player& player) {
    std::map<int64_t, Value> marches;
    const Campaign& campaign = campaignOf(player);
    for (auto* each : {&campaign.marches, &campaign.raids})
        for (auto& [id, march] : *each) marches[id] = record(march);
    for (auto& march : alliedMarches(player)) marches[march["id"].num()] = march;  // a rally with its members
    return marches;
}

static const Message worldLogin("World_Login", [](Player& player, const Value& content) -> Value {
    Watcher& watcher = watchers[player.uid];
    watcher = {.x = int(content["x"].num()), .y = rowOf(content, "y"), .map = content["toSid"].num(), .time = now()};
    watcher.shown = ridesNear(player, watcher);
    std::map<int64_t, Value> marches = marchesFor(player);
    marches.insert(watcher.shown.begin(), watcher.shown.end());
    std::vector<Value> list;
    for (auto& [id, march] : marches)
        if (isInView(player, march)) addFlat(list, march);
    return {{"actionList", Value::list(list)}};
});

// There he hears of all his marches, also of those on the map at which he didn't look.
static const Message inCity("SYN_LOCALIZE_PLAYER_INFO", [](Player& player, const Value&) -> Value {
    std::vector<Value> unseen;
    for (auto& [id, march] : marchesFor(player))
        if (march["uid"].text() == player.uid && !isInView(player, march)) unseen.push_back(march);
    watchers.erase(player.uid);
    for (auto& march : unseen) player.push(Push::march, march);
    return Value::map({});
});

}  // namespace server
