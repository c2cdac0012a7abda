#include "model/world.h"

#include "link/request.h"
#include "model/notices.h"
#include "model/territory.h"
#include "model/user.h"

using proxy::territoryProxy;
using proxy::userProxy;
using proxy::worldProxy;

static const PushCommand pushes[] = {
    {12008, [](const Value& body) { worldProxy.addCastle(body["migrateInfo"]); }},
    {12009,
     [](const Value& body) {
         Value record = body["kingdomInfo"];
         if (record["type"].num() == MapObject::trebuchet) worldProxy.refreshObject(record);
     }},
    {12010, [](const Value& body) { worldProxy.refreshObject(body["objectInfo"]); }},
    {12011,
     [](const Value& body) {
         fire(notice::TREBUCHET_ANIMAL, {{"object", body}});
     }},
    {12013, [](const Value& body) { worldProxy.damageBoss(body); }},
    {17006, [](const Value& body) { worldProxy.addFortress(body["guildCastleInfo"]); }},
    {17010,
     [](const Value& body) {
         if (Value snowman = body["guildSnowmanInfo"])
             worldProxy.addSnowman(snowman);
         else
             worldProxy.addMine(body["guildMineInfo"]);
     }},
};

bool isOwnSide(const std::string& uid, int64_t guildId) {
    return uid == UserProxy::uid || (userProxy.guildId && userProxy.guildId == guildId);
}

static bool isSound(MapObject& object) {
    constexpr int largest = 16;
    if (!object.size) object.size = 1;
    if (isTile(object.x, object.y) && object.size >= 1 && object.size <= largest) return true;
    log("The map object {} of size {} at {},{} is dropped", object.id, object.size, object.x, object.y);
    return false;
}

// All objects begin with the same fifteen values; what follows depends on the type.
static MapObject next(FlatList& list) {
    MapObject each;
    Unread beltLv, liftTime, nationality;
    list.take(each.id, each.x, each.y, each.size, each.code, each.uid, each.type, beltLv, each.lv, each.amount,
              each.army, each.hero, each.stateFire, each.stateProtect, liftTime);
    switch (each.type) {
        case MapObject::castle:
            list.take(each.name, each.nameplate, nationality, each.guildShortName, each.flag, each.userflag,
                      each.skinCode);
            break;
        case MapObject::fortress:
            list.take(each.guildId, each.state, each.guildShortName, each.serialNum);
            break;
        case MapObject::mine:
        case MapObject::allianceBuilding:
            list.take(each.guildId, each.state, each.guildShortName);
            break;
        case MapObject::trebuchet:
            list.take(each.guildId, each.state, each.occupyInfo);
            break;
        case MapObject::worldBoss:
            list.take(each.expireTime, each.maxHp, each.curentHp);
            break;
    }
    return each;
}

// Whether an object may stay as it is drawn. Levels and amounts are told by its menu.
static bool looksLike(const MapObject& a, const MapObject& b) {
    auto look = [](const MapObject& of) {
        return std::tie(of.x, of.y, of.type, of.code, of.uid, of.state, of.stateFire, of.stateProtect);
    };
    return look(a) == look(b);
}

void WorldProxy::setWorld(Owner& newMap, WorldView newView) {
    clear();
    map = newMap;
    view = std::move(newView);
}

void WorldProxy::clear() {
    map = {};
    objects.clear();
    covered.clear();
    castles.clear();
}

void WorldProxy::setData(const Value& itemList) {
    if (!itemList || !map) return;
    Items before = std::exchange(objects, {});
    auto coveredBefore = std::exchange(covered, {});
    castles.clear();
    covered.reserve(coveredBefore.size());
    FlatList list(itemList);
    for (int64_t count = list.num(); count > 0; --count) {
        if (!list.has(15)) {
            log("The list of map objects ends {} too early", count);
            break;
        }
        if (MapObject object = next(list); isSound(object)) place(std::move(object));
    }

    auto differs = [](const MapObject& object, const Covered& from) {
        auto other = from.find(object.key());
        return other == from.end() || !looksLike(object, *other->second);
    };
    std::vector<int> gone, come;
    for (auto& old : before)
        if (differs(old, covered)) gone.push_back(old.key());
    for (auto& now : objects)
        if (differs(now, coveredBefore)) come.push_back(now.key());
    view.updateObjects(gone, come);
}

template <class F>
static void eachTile(const MapObject& object, F f) {
    for (int y = object.y; y < std::min(object.y + object.size, worldWidth); ++y)
        for (int x = object.x; x < std::min(object.x + object.size, worldWidth); ++x) f(tileKey(x, y));
}

void WorldProxy::place(MapObject object) {
    erase(object.key());
    auto item = objects.insert(objects.end(), {std::move(object)});
    eachTile(*item, [&](int key) { covered[key] = item; });
    if (item->type == MapObject::castle && !item->uid.empty()) castles[item->uid] = item->key();
}

bool WorldProxy::erase(int key) {
    auto found = covered.find(key);
    if (found == covered.end() || found->second->key() != key) return false;
    auto item = found->second;
    eachTile(*item, [&](int tile) {
        if (auto here = covered.find(tile); here != covered.end() && here->second == item) covered.erase(here);
    });
    if (auto castle = castles.find(item->uid); castle != castles.end() && castle->second == key) castles.erase(castle);
    objects.erase(item);
    return true;
}

void WorldProxy::remove(int key) {
    if (erase(key) && map) view.removeObject(key);
}

void WorldProxy::addObject(MapObject object, bool moved) {
    if (!map || !isSound(object)) return;
    if (auto old = castles.find(object.uid); object.type == MapObject::castle && old != castles.end())
        remove(old->second);
    remove(object.key());
    int key = object.key();
    place(std::move(object));
    view.addObject(*covered[key], moved);
}

void WorldProxy::addCastle(const Value& record) {
    auto castle = read<MapObject>(record);
    if (castle.uid != UserProxy::uid) return addObject(std::move(castle), true);
    if (!isSound(castle)) return;
    setMyLocation(castle.x, castle.y);
    if (map) view.onMigrate(castle.x, castle.y);
}

void WorldProxy::refreshObject(const Value& record) {
    int key = tileKey(int(record["x"].num()), int(record["y"].num()));
    auto found = covered.find(key);
    if (!map || found == covered.end() || found->second->key() != key) return;
    MapObject object = *found->second;
    if (object.type != record["type"].num()) return;
    fill(object, record);
    if (!isSound(object)) return;
    place(std::move(object));
    view.refreshObject(*covered[key]);
}

void WorldProxy::addWith(std::string_view message, const Value& record, std::function<void(const Value&)> store) {
    Request::send(message, {}, {.success = on(this, [this, record, store = std::move(store)](const Value& content) {
                                    store(content);
                                    addObject(read<MapObject>(record), true);
                                })});
}

void WorldProxy::addFortress(const Value& record) {
    if (map) addWith("Get_Fortress", record, [](auto& content) { territoryProxy.setFortresses(content["info"]); });
}

void WorldProxy::addMine(const Value& record) {
    if (record["guildId"].num() != userProxy.guildId)
        addObject(read<MapObject>(record), true);
    else if (map)
        addWith("Get_Mine", record, [](auto& content) { territoryProxy.setMine(content["guildMine"]); });
}

void WorldProxy::addSnowman(const Value& record) {
    if (record["guildId"].num() != userProxy.guildId)
        addObject(read<MapObject>(record), true);
    else if (map)
        addWith("GET_UNION_SNOWMAN", record, [](auto& content) { territoryProxy.setSnowMan(content["guildSnowman"]); });
}

void WorldProxy::damageBoss(const Value& record) {
    auto found = covered.find(tileKey(int(record["x"].num()), int(record["y"].num())));
    if (found == covered.end()) return;
    MapObject& boss = *found->second;
    fill(boss.curentHp, record["curentHp"]);
    fill(boss.maxHp, record["maxHp"]);
    fill(boss.damage, record["damage"]);
    fire(notice::UPDATE_WORLD_BOSS);
}

const MapObject* WorldProxy::getObject(int x, int y) const {
    auto found = covered.find(tileKey(x, y));
    return found == covered.end() ? nullptr : &*found->second;
}

template <class F>
const MapObject* WorldProxy::search(F fits) {
    const Item* first = nullptr;
    for (Item& each : objects) {
        if (!fits(each)) continue;
        if (!std::exchange(each.found, true)) return &each;
        if (!first) first = &each;
    }
    return first;
}

const MapObject* WorldProxy::searchItemByType(int type) {
    return search([type](const MapObject& each) { return each.type == type; });
}

const MapObject* WorldProxy::searchItemByCode(int code) {
    return search([code](const MapObject& each) { return each.code == code; });
}

void WorldProxy::setMyLocation(int x, int y) {
    if (isMyLocation(x, y)) return;
    if (auto* old = getObject(userProxy.x, userProxy.y); old && old->uid == UserProxy::uid) remove(old->key());
    userProxy.x = x;
    userProxy.y = y;
}

bool WorldProxy::isMyLocation(int x, int y) const {
    return x == userProxy.x && y == userProxy.y;
}

Vec2 WorldProxy::getMyTile() const {
    auto& field = userProxy.getBattleField();
    bool there = userProxy.isNowInBattleField();
    return Vec2{float(there ? field.x : userProxy.x), float(there ? field.y : userProxy.y)} + Vec2{0.5, 0.5};
}
