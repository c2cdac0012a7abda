// The map of a kingdom: the player's own, or one that he visits.
#include "hud/hud.h"
#include "link/request.h"
#include "model/palace.h"
#include "model/territory.h"
#include "model/user.h"
#include "ui/doors/world.h"
#include "world/mapscene.h"
#include "world/menu.h"
#include "world/scene.h"

using proxy::userProxy;

// Both the place that askForPlaces() asks about and the view's start for a visitor who names no
// tile.
constexpr Tile PALACE{600, 600};

static void askForPlaces() {
    Request::send("Throne_getInfo", onMap({{"x", PALACE.x}, {"y", PALACE.y}}),
        {.success = [](const Value& reply) { palaceOnMap().setData(reply); }});
    citiesOnMap().request();
}
// Asks only for what the proxy does not hold yet, so opening the map again costs no needless
// requests. The mine also needs a guild: without one there is nothing to ask for.
static void askForTerritory() {
    if (!proxy::territoryProxy.hasFortresses())
        Request::send("Get_Fortress", {},
            {.success = [](const Value& reply) { proxy::territoryProxy.setFortresses(reply["info"]); }});
    if (userProxy.guildId && !proxy::territoryProxy.getMine().code)
        Request::send(
            "Get_Mine", {}, {.success = [](const Value& reply) { proxy::territoryProxy.setMine(reply["guildMine"]); }});
}

static void addPlaces(World& world) {
    addPalace(world);
    addHonorCities(world);
}

const MapKind KINGDOM{.view = RootView::World,
    .land = "world/WorldMap",
    .picture = "world/thumb.jpg",
    .addPlaces = addPlaces,
    .askForPlaces = askForPlaces,
    .emptyTile = emptyKingdomTile,
    .changeControls = [](Node& layout) { layout.find("btn_quit").remove(); }};

// A negative x means that no tile was given. {25, 30} starts there; with x = -1 the map starts at
// the player's city in his own kingdom, and at {600, 600} in another, where his own coordinates
// would mean nothing.
static Tile startOf(const WorldVisit& visit) {
    if (visit.x >= 0) return {visit.x, visit.y};
    return userProxy.kingdom == global.toKingdomSid ? Tile{userProxy.x, userProxy.y} : PALACE;
}

class SceneWorld : public MapScene {
public:
    // The base class gets its start before the body runs, so lookFor() moves a view that already
    // stands somewhere sensible. A type of 0 means that nothing is sought.
    explicit SceneWorld(const WorldVisit& visit) : MapScene(KINGDOM, visit, startOf(visit)) {
        askForTerritory();
        if (visit.type) lookFor(visit);
        if (auto tutorial = cls::Tutorial.make()) add(std::move(tutorial), 10);
    }

private:
    // The nearest of its kind, or what stands at that tile.
    void lookFor(const WorldVisit& visit) {
        if (visit.x >= 0) return camera.scrollToPos({visit.x, visit.y});
        // For these two no search is sent, and the view stays where startOf() put it.
        if (visit.type == MapObject::castle || visit.type == MapObject::worldBoss) return;  // which one?
        findNearest(camera, visit.type, visit.level);
    }
};

static const bool opened = cls::SceneWorld.opens<SceneWorld>();
