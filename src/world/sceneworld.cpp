// The world map with the controls over it.
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/sound.h"
#include "link/request.h"
#include "model/guide.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/palace.h"
#include "model/territory.h"
#include "model/user.h"
#include "ui/alert.h"
#include "ui/form.h"
#include "ui/horn.h"
#include "ui/openers.h"
#include "world/indicator.h"
#include "world/marchlist.h"
#include "world/marchmenu.h"
#include "world/menu.h"
#include "world/scene.h"
#include "world/tileloader.h"

using proxy::userProxy;

constexpr Tile PALACE{600, 600};

// What all maps of the kingdom need to know.
static void askForPlaces() {
    Request::send("Throne_getInfo", {{"x", PALACE.x}, {"y", PALACE.y}},
                  {.success = [](const Value& reply) { proxy::palaceProxy.setData(reply); }});
    proxy::spaProxy.request();
}
static void askForTerritory() {
    if (!proxy::territoryProxy.hasFortresses())
        Request::send("Get_Fortress", {},
                      {.success = [](const Value& reply) { proxy::territoryProxy.setFortresses(reply["info"]); }});
    if (userProxy.guildId && !proxy::territoryProxy.getMine().code)
        Request::send("Get_Mine", {},
                      {.success = [](const Value& reply) { proxy::territoryProxy.setMine(reply["guildMine"]); }});
}

static Tile home() { return {userProxy.x, userProxy.y}; }

class SceneWorld : public SceneBase {
public:
    explicit SceneWorld(const WorldVisit& visit)
        : camera(add<WorldCamera>(visit.migrates)),
          tiles(add<TileLoader>(camera)),
          indicator(add<Indicator>([this] { camera.setLocation(home()); })),
          layout(add(Layout::loadScene("layout/Scene_World.csb"), 2)) {
        global.view = RootView::World;
        Audio::playMusic("world", true);
        tiles.setPosition(50, 180);
        camera.onTileChanged = [this](bool isMoving) { tileChanged(isMoving); };
        camera.onScroll = camera.onMenu = [this] { pointHome(); };
        camera.isLoading = [this] { return tiles.isLoading(); };
        connectTaps(camera);
        camera.world.onMigrated = [this](Tile tile) {
            camera.setLocation(tile);
            pointHome();
            tiles.updateTiles();
        };
        addWorldControls(layout, camera);
        connectMarches();

        askForPlaces();
        askForTerritory();
        const bool isOwnKingdom = userProxy.kingdom == global.toKingdomSid;
        camera.setLocation(visit.x >= 0 ? Tile{visit.x, visit.y} : isOwnKingdom ? home() : PALACE);
        if (visit.type) lookFor(visit);
        if (proxy::guideProxy.getStep() == Guide::ENTER_WORLD)
            if (auto tutorial = cls::WorldTutorial.make(&camera)) add(std::move(tutorial), 10);
        if (visit.burns) burnAway(*this);
        opened = visit.opened;
    }

    void entered() override {
        PopupHorn::checkQueue();
        if (std::exchange(isFirst, false)) {
            if (opened) opened(*this);
            return;
        }
        askForPlaces();
        tiles.updateTiles();
    }

    void onKeyBack() override { openCity(); }

private:
    void connectMarches() {
        auto& track = camera.world.trackContainer.add<MarchTrack>(camera.world);
        auto openMenu = [this, &track](int64_t march) { openMarchMenu(march, track, camera); };
        track.setName("marchTrack");
        track.onTapped = openMenu;
        auto& list = add<MarchTip>(camera, openMenu);
        list.setName("marchTip");
        constexpr float LEFT = 92, BELOW_TOP = 244;  // beside the buttons
        list.setPosition(LEFT, director().window().height - BELOW_TOP);
        proxy::marchProxy.setWorld(*this, {
                                              .updateTiles = [this] { tiles.updateTiles(); },
                                              .checkAndUpdate = [this](int x, int y) { tiles.checkAndUpdate(x, y); },
                                              .addTip = [&list](auto& march) { list.addTip(march); },
                                              .removeTip = [&list](auto& march) { list.removeTip(march); },
                                              .addTrack = [&track](auto& march) { track.addTrack(march); },
                                              .removeTrack = [&track](auto& march) { track.removeTrack(march); },
                                          });
    }

    void tileChanged(bool isMoving) {
        const Tile tile = camera.location();
        layout.find<Text>("txt_location").setText(fmt::format("X:{} Y:{}", tile.x, tile.y));
        tiles.moved(isMoving);
    }

    void pointHome() {
        const WorldMap& map = camera.world.map;
        auto* menus = TileMenus::live();
        if (menus && menus->isOpen()) return indicator.setVisible(false);  // it would lie over the menu's buttons
        indicator.point(map.tileToPos(camera.exactLocation()) - map.tileToPos(home()));
    }

    // The nearest of its kind, or what stands at that tile.
    void lookFor(const WorldVisit& visit) {
        if (visit.x >= 0) return camera.scrollToPos({visit.x, visit.y});
        findNearest(camera, visit.type, visit.level);
    }

    WorldCamera& camera;
    TileLoader& tiles;
    Indicator& indicator;
    Node& layout;
    std::function<void(Scene&)> opened;
    bool isFirst = true;
};

static const bool opened = cls::SceneWorld.opens<SceneWorld>();
