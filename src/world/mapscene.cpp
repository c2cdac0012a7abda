/*
 * Joins the camera, the loading of tiles, the marches and the controls of one map into a screen.
 * The constructor builds the parts and links them with callbacks before it moves the camera to the
 * start. From then on a change of tile runs through tileChanged() to the loader, while scrolling,
 * menus and marches lead to refreshEdge(), which settles what shows at the edge. Work for each
 * arrival on the screen is in entered().
 */
#include "world/mapscene.h"

#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/sound.h"
#include "engine/timer.h"
#include "link/plugin.h"
#include "link/settings.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/system.h"
#include "tables/text.h"
#include "ui/doors/world.h"
#include "ui/effects/horn.h"
#include "ui/format.h"
#include "ui/guide/pointer.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/popups/invitation.h"
#include "world/marchlist.h"
#include "world/marchmenu.h"
#include "world/menu.h"
#include "world/scene.h"

static Tile home() {
    const auto [x, y] = proxy::worldProxy.getMyLocation();
    return {x, y};
}

// Who asks for the player's city means the one on the map shown.
static const MapKind& lookAt(const MapKind& kind) {
    // Done while the camera's argument is evaluated, so the view is already right when the camera
    // and the members after it are built.
    global.view = kind.view;
    return kind;
}

MapScene::MapScene(const MapKind& kind, const WorldVisit& visit, Tile start)
    : camera(add<WorldCamera>(lookAt(kind), visit.migrates)),
      tiles(add<TileLoader>(camera)),
      indicator(add<Indicator>([this] { camera.setLocation(home()); })),
      layout(add(Layout::loadScene("layout/Scene_World.csb"), 2)),
      opened(visit.opened),
      leadsBack(visit.leadsBack),
      since(proxy::now()) {
    Audio::playMusic("world", true);
    tiles.setPosition(50, 180);
    camera.onTileChanged = [this](bool isMoving) { tileChanged(isMoving); };
    // Menus count as well as scrolling, because an open one hides the list and the arrow. This can
    // be called before the list exists, so refreshEdge() checks for it.
    camera.onScroll = camera.onMenu = [this] { refreshEdge(); };
    camera.isLoading = [this] { return tiles.isLoading(); };
    connectTaps(camera);
    camera.world.onMigrated = [this](Tile) {
        if (isOwnGround()) goHome();
    };
    addWorldControls(layout, camera);
    kind.changeControls(layout);
    connectMarches();

    // Bound to the new login too, so that the places are asked for again after the connection was
    // lost.
    keep(*this, {notice::LOGGED_IN_AGAIN}, kind.askForPlaces);
    // Comes after the callbacks are set and the controls are in, so that this first move can reach
    // them.
    camera.setLocation(start);
    if (visit.clouded) partClouds(*this);
    listen(this, notice::ON_USE_PROTECT_PROP, [this](const Value&) { goHome(); });
    listen(this, notice::INVITE_JOIN_UNION, [](const Value& data) { showInvitation(data["mailId"].num()); });
}

void MapScene::entered() {
    PopupHorn::checkQueue();
    // The first arrival just clears the flag; each later one asks for the tiles anew, as they may
    // have changed while another screen was up.
    if (!std::exchange(isFirst, false)) tiles.updateTiles();
    // Emptied before it is called, so it runs once even if the player comes back here later.
    if (auto then = std::exchange(opened, {})) then(*this);
}

void MapScene::onKeyBack() {
    if (!config::settings.PP || isInBattleField()) return openCity();
    fire(notice::EXIT_GAME_STATE);  // who is in the middle of the tutorial sees the city next
    // Put off and bound to no node, because the notice before it may bring another screen in place
    // of this one.
    after(nullptr, 0, [] { Alert::ask({.words = text(4000205), .button = text(115039), .then = plugin::exitGame}); });
}

void MapScene::connectMarches() {
    // The tracks are part of the world and move with it; the list of marches added below belongs
    // to the screen and stays put.
    auto& track = camera.world.trackContainer.add<MarchTrack>(camera.world);
    track.setName("marchTrack");
    track.onTapped = [this, &track](int64_t march) { openMarchMenu(march, track, camera); };
    // Passed on to the track's own handler, so a tap in the list and one on the map open the same
    // menu.
    list = add<MarchTip>(camera, [&track](int64_t march) { track.onTapped(march); });
    list->setName("marchTip");
    constexpr float LEFT = 92, BELOW_TOP = 244;  // beside the buttons
    list->setPosition(LEFT, director().window().height - BELOW_TOP);
    proxy::marchProxy.setWorld(*this, {
                                          .updateTiles = [this] { tiles.updateTiles(); },
                                          .checkAndUpdate = [this](int x, int y) { tiles.checkAndUpdate(x, y); },
                                          .addTip =
                                              [this](auto& march) {
                                                  list->addTip(march);
                                                  // The list's box has changed, and the arrow has to
                                                  // keep clear of it.
                                                  refreshEdge();
                                                  // Marches already under way are left out by their
                                                  // start: just one that sets out after the screen was
                                                  // opened leads the player back.
                                                  if (march.state == "go" && march.startTime >= since) leadBack();
                                              },
                                          .removeTip =
                                              [this](auto& march) {
                                                  list->removeTip(march);
                                                  refreshEdge();
                                              },
                                          .addTrack = [&track](auto& march) { track.addTrack(march); },
                                          .removeTrack = [&track](auto& march) { track.removeTrack(march); },
                                      });
}

void MapScene::leadBack() {
    // The flag is cleared as it is read, so a second march doesn't bring the pointer up again.
    if (std::exchange(leadsBack, false)) Guide::show(layout.find("btn_main"), [] { openCity(); }, {.isAdvice = true});
}

void MapScene::tileChanged(bool isMoving) {
    const Tile tile = camera.location();
    layout.find<Text>("txt_location").setText(placeText(tile.x, tile.y));
    tiles.moved(isMoving);
}

void MapScene::goHome() {
    camera.setLocation(home());
    refreshEdge();
    // Asked for explicitly, because the camera may already be at home, while the city itself has
    // changed, for instance by a protection item.
    tiles.updateTiles();
}

void MapScene::refreshEdge() {
    const WorldMap& map = camera.world.map;
    auto* menus = TileMenus::live();
    const bool isMenuOpen = menus && menus->isInView();  // they would lie over its buttons
    if (list) list->setVisible(!isMenuOpen);
    if (isMenuOpen || !isOwnGround()) return indicator.setVisible(false);  // abroad there is no city to point at
    // The way from the city to the middle of the view, in places of the map. The exact location
    // lets the arrow glide instead of jumping from tile to tile. Without a list the rectangle is
    // empty.
    indicator.point(map.tileToPos(camera.exactLocation()) - map.tileToPos(home()), list ? list->box() : Rect{});
}
