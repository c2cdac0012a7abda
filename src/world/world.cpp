/*
 * Keeps the drawn objects in step with worldProxy. Lists of changes come in through updateObjects:
 * what is gone is removed at once, what is new waits in objectQueue, and drawSome takes a few from
 * it each frame. addObject then clears the old drawing and has drawObject make the new one; single
 * objects reach it directly from the proxy. The parts of one object lie in several layers under
 * the same key, which is how eachNode finds them to remove or fade. A change of alliance sends
 * what is drawn through the same queue again.
 */
#include "world/world.h"

#include "engine/action.h"
#include "engine/timer.h"
#include "model/alliance.h"
#include "model/user.h"
#include "ui/keep.h"

using proxy::worldProxy;

// The player is tested first, so that he is Own and not a Friend in his own alliance. Without an
// alliance everybody else is Other.
Relation relationTo(const std::string& uid) {
    if (uid == UserProxy::uid) return Relation::Own;
    const bool isMember = proxy::userProxy.guildId && proxy::unionMemberProxy.getMemberByUid(uid);
    return isMember ? Relation::Friend : Relation::Other;
}

Color colorOf(Relation relation) {
    // The order has to be that of Relation, whose value is the index.
    constexpr Color COLORS[] = {{255, 224, 138}, {126, 226, 214}, {255, 244, 220}};
    return COLORS[int(relation)];
}

// The layers are made in the order in which world.h declares them, not in the order written here,
// so moving a declaration there changes what covers what.
World::World(const MapKind& kind, Size window, bool playMigrate)
    : kind(kind),
      map(add<WorldMap>(kind.land, window)),
      groundContainer(addLayer()),
      territoryContainer(addLayer()),
      objectContainer(addLayer()),
      labelContainer(addLayer()),
      trackContainer(addLayer()),
      menuContainer(addLayer()),
      playMigrate(playMigrate),
      alliance(proxy::userProxy.guildId) {
    // One window's width and height stay free on each side, hence twice the window in the size
    // below.
    map.setPosition(window.width, window.height);
    setSize({map.size().width + 2 * window.width, map.size().height + 2 * window.height});
    kind.addPlaces(*this);
    // The handlers draw into the layers, so these have to exist before the proxy gets them.
    worldProxy.setWorld(*this, {
                                   .updateObjects = [this](auto& gone, auto& come) { updateObjects(gone, come); },
                                   .addObject = [this](auto& object, bool moved) { addObject(object, moved); },
                                   .removeObject = [this](int key) { removeObject(key); },
                                   .refreshObject = [this](auto& object) { refreshObject(object); },
                                   .onMigrate =
                                       [this](int x, int y) {
                                           // The constructor's parameter has the same name and
                                           // would hide the member without "this". The flag only
                                           // waits here; addObject uses it up when the city is
                                           // drawn.
                                           this->playMigrate = true;
                                           if (onMigrated) onMigrated({x, y});
                                       },
                               });
    eachFrame(this, [this](double) { drawSome(); });
    keep(*this, [this] { recolour(); });
}

// Towers and heads rise over the tiles behind: who touches one means what it belongs to.
Tile World::touchedTile(Vec2 at) const {
    // Larger x and y lie further in front. For a touch on (10, 10) the search goes from (14, 14)
    // back to (10, 10), 25 tiles in all, and the first hit wins.
    constexpr int HIGHEST = 4;  // tiles
    const Tile tile = nearest(toTile(toLocal(at)));
    // An object on the touched tile itself wins before any picture is measured.
    if (worldProxy.getObject(tile.x, tile.y)) return tile;
    for (int y = tile.y + HIGHEST; y >= tile.y; --y)  // the foremost first
        for (int x = tile.x + HIGHEST; x >= tile.x; --x) {
            const Node* node = getObject(x, y);
            if (!node) continue;
            if (const Node* body = node->seek("body")) node = body;
            const Size size = node->size();
            // The touch has to lie in the ellipse that fills the node's box. In a box of 200 by
            // 100 a point 80 right and 10 above the middle gives 0.82 and hits; 80 right and 40
            // above gives 1.13 and misses. A node without size is never hit.
            const Vec2 from = node->toLocal(at) - Vec2{size.width, size.height} * 0.5f;
            // Pictures are empty in their corners.
            if (std::hypot(from.x * 2 / size.width, from.y * 2 / size.height) < 1) return {x, y};
        }
    return tile;
}

Node& World::addLayer() { return add<Node>(); }

void World::updateObjects(const std::vector<int>& gone, const std::vector<int>& come) {
    for (int key : gone) {
        // The key holds both coordinates: were worldWidth 1000, key 5012 would be tile (12, 5).
        const Tile tile{key % worldWidth, key / worldWidth};
        const MapObject* next = worldProxy.getObject(tile.x, tile.y);
        // The tile may be covered by an object with another key, so the keys are compared too.
        // With the same key the old drawing stays until addObject replaces it, and no gap is seen.
        if (next && next->key() == key) continue;  // it stays until that takes its place
        removeObject(key);
        if (onRedrawn && !next) onRedrawn(tile);
    }
    // Keys whose tile has emptied while they waited are dropped before the new ones join at the
    // end.
    std::erase_if(objectQueue, [](int key) { return !worldProxy.getObject(key % worldWidth, key / worldWidth); });
    objectQueue.insert(objectQueue.end(), come.begin(), come.end());
}

// A list of hundreds never stalls a frame.
void World::drawSome() {
    // At least one is taken each frame, even if the setting is 0, so the queue always moves on.
    // With 5 a frame, 12 keys take three frames.
    for (int left = std::max(1, proxy::userProxy.worldCacheInsert); left > 0 && !objectQueue.empty(); --left) {
        const int key = objectQueue.front();
        objectQueue.pop_front();
        auto* object = worldProxy.getObject(key % worldWidth, key / worldWidth);
        // Since the key was queued, its object may have gone or another may have come to cover the
        // tile.
        if (object && object->key() == key) addObject(*object);
    }
}

void World::addObject(const MapObject& object, bool arrives) {
    const int key = object.key();
    const Tile tile{object.x, object.y};  // an answer to what the drawing asks may bring the object anew
    // This has to be asked before the old drawing is removed. Only what wasn't there fades in; a
    // redrawn object would flicker.
    const bool isNew = !objectContainer.child(key);
    removeObject(key);
    const bool isOwnCity = object.type == MapObject::castle && object.uid == UserProxy::uid;
    // The flag is taken only when the player's own city is drawn, so other objects drawn earlier
    // don't use it up.
    if (isOwnCity && std::exchange(playMigrate, false)) arrives = true;
    drawObject(*this, object, arrives);
    if (isNew) fadeIn(key);
    if (onRedrawn) onRedrawn(tile);
}

// Who joins or leaves an alliance has other friends.
void World::recolour() {
    // The new alliance is stored and compared with the old in one step, so each change queues the
    // objects once.
    if (std::exchange(alliance, proxy::userProxy.guildId) == proxy::userProxy.guildId) return;
    // The tag is the object's key. drawSome passes over tags for which the proxy has no such
    // object.
    for (auto& object : objectContainer.children()) objectQueue.push_back(object->tag());
}

// Tracks and menus are left out: they don't vanish or fade with the object.
void World::eachNode(int key, const std::function<void(Node&)>& f) {
    for (Node* layer : {&groundContainer, &territoryContainer, &objectContainer, &labelContainer})
        if (Node* node = layer->child(key)) f(*node);
}

void World::removeObject(int key) {
    eachNode(key, [](Node& node) { node.remove(); });
}

// The land is there before what stands on it.
void World::fadeIn(int key) {
    eachNode(key, [](Node& node) {
        // Each node returns to the opacity it was drawn with, so a half transparent one doesn't
        // end up solid.
        const int opacity = node.opacity();
        node.setOpacity(0);
        node.run(fadeTo(0.2, opacity));
    });
}

// A castle is drawn anew as a whole, a trebuchet is only brought up to date, and other types are
// left as they are.
void World::refreshObject(const MapObject& object) {
    if (object.type == MapObject::castle) addObject(object);
    if (object.type == MapObject::trebuchet) refreshTrebuchet(*this, object);
}
