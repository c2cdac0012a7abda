// What a player sees of the map while he has it open. He hears of whatever appears, changes or goes there.
#include "server/alliance/rallies.h"
#include "server/field/field.h"
#include "server/kingdom/kingdoms.h"
#include "server/kingdom/strongholds.h"
#include "server/message.h"
#include "server/world/campaign.h"

namespace server {

constexpr int REACH = 16;  // tiles

namespace {
struct Watcher {
    int x = 0, y = 0;           // round which he sees who marches
    int64_t map = 0, time = 0;  // map: as marches name it; 0 is that of his own kingdom
    int landX = -1, landY = 0;  // round which he sees what stands there; -1: he has not asked yet
    std::map<int, std::pair<MapObject, std::string>> objects;  // by tile, with what he was told
    std::map<int64_t, Value> rides;

    int64_t kingdom() const { return map == FIELD_SID ? 0 : map; }  // 0: his own, or none
};
}  // namespace
static std::map<std::string, Watcher> watchers;  // by player
void closeMaps() { watchers.clear(); }

bool isInView(const Player& player, const Value& march) {
    if (march["state"].view() == "returned" || march["state"].view() == "del") return true;
    auto watcher = watchers.find(player.uid);
    return watcher == watchers.end() || watcher->second.map == march["toSid"].num();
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

// Who turns to another map, or to his city, hears of all marches there that he didn't see before.
template <class F>
static void turn(Player& player, F look) {
    std::vector<Value> unseen;
    for (auto& [id, march] : marchesFor(player))
        if (!isInView(player, march)) unseen.push_back(march);
    look();
    for (auto& march : unseen) player.push(Push::march, march);
    // Of some he has heard before: their soldiers don't leave twice.
    if (!unseen.empty()) player.push(Push::strength, {{"army", toValue(player.army)}});
}

// --- What stands there

// In the order in which the client reads them.
static void write(std::vector<Value>& list, const MapObject& each) {
    for (Value value : {Value(each.id), Value(each.x), Value(shownRow(each.y)), Value(each.size), Value(each.code),
             Value(each.uid), Value(each.type), Value(1), Value(each.lv), Value(each.amount), Value(each.army),
             Value(each.hero), Value(each.stateFire), Value(each.stateProtect), Value(0)})
        list.push_back(value);
    if (each.type == MapObject::castle)
        for (Value value : {Value(each.name), Value(each.nameplate), Value(""), Value(each.guildShortName),
                 Value(each.flag), Value(each.userflag), Value(each.skinCode)})
            list.push_back(value);
    if (each.type == MapObject::worldBoss)
        for (int64_t value : {each.expireTime * 1000, each.maxHp, each.curentHp}) list.push_back(value);
    if (each.type == MapObject::trebuchet)
        for (Value value : {Value(each.guildId), Value(each.state), each.occupyInfo}) list.push_back(value);
    else if (each.guildId)
        for (Value value : {Value(each.guildId), Value(each.state), Value(each.guildShortName)}) list.push_back(value);
    if (each.type == MapObject::fortress) list.push_back(each.serialNum);
}

static Value listOf(const std::vector<MapObject>& objects) {
    std::vector<Value> list = {Value(int(objects.size()))};
    for (auto& object : objects) write(list, object);
    return Value::list(list);
}

static auto toldOf(const std::vector<MapObject>& objects) {
    decltype(Watcher::objects) told;
    for (MapObject each : objects) {
        each.curentHp = 0;  // of that he hears otherwise
        told[each.key()] = {each, listOf({each}).json()};
    }
    return told;
}

static void showObjects(Player& player, Watcher& watcher) {
    if (watcher.landX < 0) return;
    const auto objects = objectsNear(player, watcher.landX, watcher.landY, REACH);
    auto before = std::exchange(watcher.objects, toldOf(objects));
    // Where that moves to, the answer to his order says.
    auto isOwnCity = [&](const MapObject& each) { return each.type == MapObject::castle && each.uid == player.uid; };
    std::vector<MapObject> come;
    for (auto& each : objects) {
        auto known = before.find(each.key());
        if (known == before.end() ? !isOwnCity(each) : known->second.second != watcher.objects[each.key()].second)
            come.push_back(each);
    }
    std::vector<Value> gone;
    for (auto& [key, known] : before)
        if (auto& each = known.first; !watcher.objects.contains(key) && !isOwnCity(each))
            gone.push_back({{"x", each.x}, {"y", shownRow(each.y)}});
    if (!come.empty() || !gone.empty())
        player.push(Push::mapObject, {{"gone", Value::list(gone)}, {"itemList", listOf(come)}});
}

static const Sight getItems("World_Get_Items", [](Player& player, const Value& content) -> Value {
    const int x = int(content["x"].num()), y = rowOf(content, "y");
    demand(isPlace(x, y), "There is no such tile");
    const auto objects = objectsNear(player, x, y, REACH);
    Watcher& watcher = watchers[player.uid];
    watcher.landX = x, watcher.landY = y;
    if (const int64_t map = content["toSid"].num(); watcher.map != map) turn(player, [&] { watcher.map = map; });
    watcher.objects = toldOf(objects);
    return {{"itemList", listOf(objects)}};
});

// --- Who marches there

static std::map<int64_t, Value> ridesFor(const Player& player, const Watcher& watcher) {
    const Abroad there(watcher.kingdom());
    auto rides = ridesAmong(player, objectsNear(player, watcher.x, watcher.y, REACH));
    for (auto& [key, place] : strongholds())
        if (std::abs(place.x - watcher.x) <= REACH && std::abs(place.y - watcher.y) <= REACH)
            for (auto& march : place.coming) rides[march.id] = record(march);
    for (auto& [id, ride] : rides) ride = ride.with("toSid", watcher.map);
    return rides;
}

static void showRides(Player& player, Watcher& watcher, std::map<int64_t, Value> rides) {
    for (auto& [id, ride] : rides)
        if (auto before = watcher.rides.find(id);
            before == watcher.rides.end() || before->second["state"].view() != ride["state"].view())
            player.push(Push::march, ride);
    for (auto& [id, ride] : watcher.rides)
        if (!rides.contains(id)) player.push(Push::march, ride.with("state", "returned"));
    watcher.rides = std::move(rides);
}

void showMap(Player& player, int64_t pause) {
    auto found = watchers.find(player.uid);
    if (found == watchers.end() || now() - found->second.time < pause) return;
    Watcher& watcher = found->second;
    watcher.time = now();
    const Abroad there(watcher.kingdom());
    showObjects(player, watcher);
    showRides(player, watcher, ridesFor(player, watcher));
}

static const Message worldLogin("World_Login", [](Player& player, const Value& content) -> Value {
    Watcher& watcher = watchers[player.uid];
    watcher.x = int(content["x"].num()), watcher.y = rowOf(content, "y"), watcher.map = content["toSid"].num();
    watcher.time = now();
    watcher.rides = ridesFor(player, watcher);
    std::map<int64_t, Value> marches = marchesFor(player);
    marches.insert(watcher.rides.begin(), watcher.rides.end());
    std::vector<Value> list;
    for (auto& [id, march] : marches)
        if (isInView(player, march)) addFlat(list, march);
    return {{"actionList", Value::list(list)}};
});

static const Message inCity("SYN_LOCALIZE_PLAYER_INFO", [](Player& player, const Value&) -> Value {
    turn(player, [&] { watchers.erase(player.uid); });
    return Value::map({});
});

}  // namespace server
