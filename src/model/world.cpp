/*
 * Holds the objects around the open map view and tells the view what to redraw. Replies and pushes
 * are parsed into MapObjects, checked by isSound and stored in an Area, which finds them by tile.
 * Full and partial lists are compared with what was held, so that only visible changes reach the
 * view. The view's callbacks may be called only while map is alive, which each path tests first.
 * The player's own castle is also tracked through userProxy, whose position setMyLocation updates.
 */
#include "model/world.h"

#include "link/request.h"
#include "model/notices.h"
#include "model/palace.h"
#include "model/stateobject.h"
#include "model/territory.h"
#include "model/user.h"

#include <list>

template WorldProxy& stateObject<WorldProxy>();

using proxy::territoryProxy;
using proxy::userProxy;
using proxy::worldProxy;

// What is told happens in his own kingdom: the map of another doesn't show it.
static std::function<void(const Value&)> atHome(void (*show)(const Value& body)) {
    // The kingdom is checked when the push arrives, not when the handler is registered.
    return [show](const Value& body) {
        if (!isAbroad()) show(body);
    };
}

static const PushCommand pushes[] = {
    {Push::castle,
        [](const Value& body) {
            const Value castle = body["migrateInfo"];
            // His own castle passes even abroad, because addCastle must then update his location.
            if (castle && (!isAbroad() || castle["uid"].text() == UserProxy::uid)) worldProxy.addCastle(castle);
        }},
    {Push::palace, atHome([](const Value& body) {
         Value record = body["kingdomInfo"];
         if (record["type"].num() == MapObject::trebuchet) worldProxy.refreshObject(record);
     })},
    {Push::mapObject,
        [](const Value& body) {
            if (body["itemList"]) worldProxy.update(body["gone"], body["itemList"]);  // of the map that he sees
            else if (!isAbroad()) worldProxy.refreshObject(body["objectInfo"]);
        }},
    {Push::trebuchetShot, atHome([](const Value& body) {
         fire(notice::TREBUCHET_ANIMAL, {{"object", body}});
     })},
    {Push::bossHurt, atHome([](const Value& body) { worldProxy.damageBoss(body); })},
    {Push::fortress, atHome([](const Value& body) { worldProxy.addFortress(body["guildCastleInfo"]); })},
    {Push::allianceSite, atHome([](const Value& body) {
         if (Value snowman = body["guildSnowmanInfo"]) worldProxy.addSnowman(snowman);
         else worldProxy.addMine(body["guildMineInfo"]);
     })},
};

bool isOwnSide(const std::string& uid, int64_t guildId) {
    // A guildId of 0 means no alliance, so two players without one aren't on the same side.
    return uid == UserProxy::uid || (userProxy.guildId && userProxy.guildId == guildId);
}

static bool isSound(MapObject& object) {
    constexpr int largest = 16;
    // This also repairs the object: a size of 0 becomes 1, and a monster takes one tile whatever
    // it was sent with. It has to run before the object is stored, since the tile keys rely on
    // valid coordinates.
    if (!object.size || object.type == MapObject::monster) object.size = 1;
    if (isTile(object.x, object.y) && object.size >= 1 && object.size <= largest) return true;
    log("The map object {} of size {} at {},{} is dropped", object.id, object.size, object.x, object.y);
    return false;
}

// All objects begin with the same fifteen values; what follows depends on the type.
static void readNext(FlatList& list, MapObject& each) {
    Unread beltLv, liftTime, nationality;
    // The order is that of the list. The Unread values are taken only to step over their places;
    // leaving one out would shift everything after it.
    list.take(each.id, each.x, each.y, each.size, each.code, each.uid, each.type, beltLv, each.lv, each.amount,
        each.army, each.hero, each.stateFire, each.stateProtect, liftTime);
    // Each case must take exactly the values its type carries, or the next object would start at
    // the wrong place. Other types end after the shared values.
    switch (each.type) {
        case MapObject::castle:
            list.take(
                each.name, each.nameplate, nationality, each.guildShortName, each.flag, each.userflag, each.skinCode);
            break;
        case MapObject::fortress: list.take(each.guildId, each.state, each.guildShortName, each.serialNum); break;
        case MapObject::mine:
        case MapObject::allianceBuilding: list.take(each.guildId, each.state, each.guildShortName); break;
        case MapObject::trebuchet: list.take(each.guildId, each.state, each.occupyInfo); break;
        case MapObject::worldBoss: list.take(each.expireTime, each.maxHp, each.curentHp); break;
    }
}

// Whether an object may stay as it is drawn. Amounts are told by its menu.
static bool looksLike(const MapObject& a, const MapObject& b) {
    auto look = [](const MapObject& of) {
        // Size, army, hero, hit points, guildId and occupyInfo aren't compared, so a change in
        // these alone is stored without a redraw.
        return std::tie(of.x, of.y, of.type, of.code, of.uid, of.lv, of.state, of.stateFire, of.stateProtect, of.name,
            of.guildShortName, of.userflag, of.nameplate, of.flag, of.skinCode);
    };
    return look(a) == look(b);
}

template <class F>
static void eachTile(const MapObject& object, F f) {
    // Cut off at the map's edge: an object of size 2 at x 1200 covers only column 1200, as x 1201
    // would give the key of the next row's first tile.
    for (int y = object.y; y < std::min(object.y + object.size, worldWidth); ++y)
        for (int x = object.x; x < std::min(object.x + object.size, worldWidth); ++x) f(tileKey(x, y));
}

// Those of a flat list, which begins with their number.
template <class F>
static void eachObject(const Value& itemList, F f) {
    constexpr size_t values = 15;  // at least
    FlatList list(itemList);
    for (int64_t count = list.num(); count > 0; --count) {
        // A list that ends early stops the reading, but the objects before that point have already
        // been handed to f.
        if (!list.has(values)) return log("The list of map objects ends {} too early", count);
        MapObject object;
        readNext(list, object);
        if (isSound(object)) f(std::move(object));
    }
}

// The objects with two indexes into them. A std::list is used because its iterators stay valid
// while other objects come and go. Change it only through add and erase, which keep the indexes in
// step.
struct WorldProxy::Area {
    struct Item : MapObject {
        bool found = false;  // by a search
    };
    using Items = std::list<Item>;

    Items objects;                                     // as received
    // Where objects overlap, a tile belongs to the one added last.
    std::unordered_map<int, Items::iterator> covered;  // by every tile that they cover
    std::unordered_map<std::string, int> castles;      // by owner

    MapObject* at(int key) {
        auto found = covered.find(key);
        return found == covered.end() ? nullptr : &*found->second;
    }
    MapObject* beginningAt(int key) {
        auto* object = at(key);
        // An object that merely covers the tile doesn't count; its own first tile must be this
        // one.
        return object && object->key() == key ? object : nullptr;
    }

    void coverTiles() {  // of the newest object
        auto item = std::prev(objects.end());
        // Whatever began on the same tile is dropped first. The new object isn't in covered yet,
        // so this can't hit the object itself.
        erase(item->key());
        eachTile(*item, [&](int key) { covered[key] = item; });
        if (item->type == MapObject::castle && !item->uid.empty()) castles[item->uid] = item->key();
    }
    MapObject& add(MapObject object) {
        objects.push_back({std::move(object)});
        coverTiles();
        return objects.back();
    }
    bool erase(int key) {
        if (!beginningAt(key)) return false;
        // The iterator is copied, since the loop below erases the very entry it came from.
        auto item = covered[key];
        eachTile(*item, [&](int tile) {
            // Tiles that a newer object has taken over stay with that one.
            if (at(tile) == &*item) covered.erase(tile);
        });
        // The owner's entry goes only if it still names this tile, as his castle may have been
        // recorded elsewhere since.
        if (auto castle = castles.find(item->uid); castle != castles.end() && castle->second == key)
            castles.erase(castle);
        objects.erase(item);
        return true;
    }
};

WorldProxy::WorldProxy() : area(std::make_unique<Area>()) {}
// Defined here, where Area is complete, because unique_ptr needs the full type to delete it.
WorldProxy::~WorldProxy() = default;

void WorldProxy::setWorld(Owner& newMap, WorldView newView) {
    clear();
    map = newMap;
    view = std::move(newView);
}

void WorldProxy::clear() {
    // The view's callbacks stay set, so an empty map is what keeps them from being called.
    map = {};
    area = std::make_unique<Area>();
}

void WorldProxy::setData(const Value& itemList) {
    if (!itemList || !map) return;
    // The old area is kept aside for the comparison. Its search marks go with it, so searches
    // start afresh.
    auto before = std::exchange(area, std::make_unique<Area>());
    constexpr size_t values = 15;  // of each
    area->covered.reserve(itemList.size() / values);
    eachObject(itemList, [this](MapObject&& object) { area->add(std::move(object)); });

    auto differs = [](const MapObject& object, Area& from) {
        // An object that only covers this tile has other coordinates, so looksLike reports it as
        // different.
        auto* other = from.at(object.key());
        return !other || !looksLike(object, *other);
    };
    std::vector<int> gone, come;
    // A changed object lands in both lists: a castle that rises from lv 5 to 6 is taken down and
    // drawn again under the same key.
    for (auto& old : before->objects)
        if (differs(old, *area)) gone.push_back(old.key());
    for (auto& now : area->objects)
        if (differs(now, *before)) come.push_back(now.key());
    view.updateObjects(gone, come);
}

static int keyOf(const Value& record) {
    // No tile has a negative key, so looking this one up finds nothing. Callers can therefore pass
    // records without a position.
    constexpr int NOWHERE = -1;
    const int64_t x = record["x"].num(-1), y = record["y"].num(-1);
    const bool isThere = x >= 0 && y >= 0 && x < worldWidth && y < worldWidth;
    return isThere ? tileKey(int(x), int(y)) : NOWHERE;
}

void WorldProxy::update(const Value& tiles, const Value& itemList) {
    if (!map) return;
    std::vector<int> gone, come;
    for (Value tile : tiles)
        if (const int key = keyOf(tile); area->erase(key)) gone.push_back(key);
    eachObject(itemList, [&](MapObject&& object) {
        // The comparison must come before add, which erases the object it is made with.
        auto* before = area->beginningAt(object.key());
        if (!before || !looksLike(*before, object)) come.push_back(object.key());
        area->add(std::move(object));
    });
    // What comes is also listed as gone, so that an old drawing is cleared first: with 10 removed
    // and 20 changed, gone is {10, 20} and come is {20}.
    gone.insert(gone.end(), come.begin(), come.end());
    view.updateObjects(gone, come);
}

void WorldProxy::remove(int key) {
    if (area->erase(key) && map) view.removeObject(key);
}

void WorldProxy::addObject(MapObject object, bool moved) {
    if (!map || !isSound(object)) return;
    if (object.type == MapObject::castle)
        if (auto old = area->castles.find(object.uid); old != area->castles.end()) remove(old->second);
    // add would replace an object on this tile without telling the view; remove takes down its
    // drawing as well.
    remove(object.key());
    view.addObject(area->add(std::move(object)), moved);
}

void WorldProxy::addCastle(const Value& record) {
    auto castle = read<MapObject>(record);
    if (castle.uid != UserProxy::uid) return addObject(std::move(castle), true);
    if (!isSound(castle) || isMyLocation(castle.x, castle.y)) return;  // the reply may have told it, too
    // The location is set before the view is told, so that the view finds the new one when it
    // asks. The castle itself isn't added here.
    setMyLocation(castle.x, castle.y);
    if (map) view.onMigrate(castle.x, castle.y);
}

void WorldProxy::refreshObject(const Value& record) {
    auto* held = area->beginningAt(keyOf(record));
    // A push for an object that isn't held, or for a tile where another type now stands, is
    // ignored.
    if (!map || !held || held->type != record["type"].num()) return;
    // A copy is changed because add erases the held object, which would leave the pointer
    // dangling.
    MapObject object = *held;
    fill(object, record);
    if (isSound(object)) view.refreshObject(area->add(std::move(object)));
}

void WorldProxy::addWith(std::string_view message, const Value& record, std::function<void(const Value&)> store) {
    Request::send(message, {}, {.success = on(this, [this, record, store = std::move(store)](const Value& content) {
        // The territory data is stored before the object is added, since drawing it relies on that
        // data. If the request doesn't succeed, nothing is added.
        store(content);
        addObject(read<MapObject>(record), true);
    })});
}

void WorldProxy::addFortress(const Value& record) {
    if (map) addWith("Get_Fortress", record, [](auto& content) { territoryProxy.setFortresses(content["info"]); });
}

void WorldProxy::addMine(const Value& record) {
    // Another alliance's mine doesn't depend on the player's territory data, so it is added
    // without a request.
    if (record["guildId"].num() != userProxy.guildId) addObject(read<MapObject>(record), true);
    else if (map) addWith("Get_Mine", record, [](auto& content) { territoryProxy.setMine(content["guildMine"]); });
}

void WorldProxy::addSnowman(const Value& record) {
    if (record["guildId"].num() != userProxy.guildId) addObject(read<MapObject>(record), true);
    else if (map)
        addWith("GET_UNION_SNOWMAN", record, [](auto& content) { territoryProxy.setSnowMan(content["guildSnowman"]); });
}

void WorldProxy::damageBoss(const Value& record) {
    // Any tile of the boss will do here. The hit points are changed in place and announced by a
    // notice instead of through the view.
    auto* boss = area->at(keyOf(record));
    if (!boss) return;
    fill(boss->curentHp, record["curentHp"]);
    fill(boss->maxHp, record["maxHp"]);
    fire(notice::UPDATE_WORLD_BOSS, record);
}

const MapObject* WorldProxy::getObject(int x, int y) const { return area->at(tileKey(x, y)); }

template <class F>
const MapObject* WorldProxy::search(F fits) {
    const MapObject* first = nullptr;
    for (auto& each : area->objects) {
        if (!fits(each)) continue;
        // Unmarked matches come first: with A, B and C on the map, three calls return them in turn
        // and a fourth returns A. Searches by type and by code share the marks, and an object that
        // is replaced loses its own.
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

std::pair<int, int> WorldProxy::getMyLocation() const {
    if (!userProxy.isNowInBattleField()) return {userProxy.x, userProxy.y};
    auto& field = userProxy.getBattleField();
    return {field.x, field.y};
}

void WorldProxy::setMyLocation(int x, int y) {
    if (isMyLocation(x, y)) return;
    const auto [oldX, oldY] = getMyLocation();
    // The old castle must go while getMyLocation still gives the old place. The owner is checked
    // because something else may stand there by now.
    if (auto* old = getObject(oldX, oldY); old && old->uid == UserProxy::uid) remove(old->key());
    if (userProxy.isNowInBattleField()) return userProxy.moveOnBattleField(x, y);
    userProxy.x = x;
    userProxy.y = y;
}

Vec2 WorldProxy::getMyTile() const {
    const auto [x, y] = getMyLocation();
    // Half a tile is added each way, so a castle at 10,20 gives 10.5,20.5.
    return Vec2{float(x), float(y)} + Vec2{0.5, 0.5};
}
