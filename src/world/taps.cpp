// What a tap on a tile does.
#include "engine/director.h"
#include "engine/sound.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "hud/hud.h"
#include "model/guide.h"
#include "model/march.h"
#include "tables/text.h"
#include "ui/doors/world.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"
#include "world/menu.h"
#include "world/scene.h"

// Lets other screens reach the map's menus without owning them. It is weak, so live() gives null
// once they are gone, and callers must check.
static Weak<TileMenus> newest;

TileMenus* TileMenus::live() { return newest.get(); }

// Hooks itself to the camera and its world with handlers that hold `this`. It lives in that same
// world's menuContainer, so they belong together.
TileMenus::TileMenus(WorldCamera& camera) : camera(camera) {
    newest = *this;
    camera.onTileTouched = [this](Tile tile) { tap(tile); };
    camera.onTouchedAgain = [this](Tile tile) { findHiddenGames(tile); };
    camera.onArrived = [this] { removeTip(true); };
    camera.world.onRedrawn = [this](Tile tile) { redrawn(tile); };
    keep(*this, [this] {  // war and peace change what one can do at a place
        // Compares with the kind noted when the menu was opened, so a menu whose place still
        // offers the same is left alone.
        if (tip && kindAt(tip->target.tile) != kind) redrawn(tip->target.tile);
    });
}

// Moves the map that is open only if it shows the player's own ground and has this tile. Otherwise
// the world is opened anew there. Screens above the map are popped first, or the move would go
// unseen.
void visitTile(Tile tile) {
    auto* menus = TileMenus::live();
    const bool isHere = menus && isOwnGround() && menus->camera.world.map.land.holds(tile.x, tile.y);
    if (!isHere) return openWorld({.x = tile.x, .y = tile.y});
    director().popToRoot();
    menus->camera.setLocation(tile);
}

void connectTaps(WorldCamera& camera) { camera.world.menuContainer.add<TileMenus>(camera); }

// Explains each kind of thing to those who tap it for the first time.
static void helpOnce(const char* flag, int topic) {
    if (store::flag(flag)) return;
    store::set(flag, true);
    cls::PopupWorldHelp.show(topic);
}

static void meet(const MapObject& monster) {
    cls::PopupNpc.show(monster);
    // While the guide still runs the help is held back and its flag stays unset, so it comes with
    // a later tap.
    if (proxy::guideProxy.getStep() > Guide::FINISH_GUIDE) helpOnce("has_clicked_monster", 2);
}

// The order of the cases matters, from the special to the general. Monsters, and ruins that the
// player's march explores, have screens of their own; empty land closes a visible menu; a type
// without an entry in the table gets a toast; the rest opens a menu.
void TileMenus::tap(Tile tile) {
    const TileTarget target = targetAt(camera.world, tile);
    const MapObject& object = target.object;
    auto* march = proxy::marchProxy.getMyAction(target.tile.x, target.tile.y);
    if (object.type == MapObject::monster) {
        removeTip(true);
        meet(object);
    } else if (object.type == MapObject::ruins && march && march->state == "explore") {
        removeTip(true);
        Audio::playEffect(target.sound);
        cls::SceneExplore.push(march->id);
    } else if (!object.type && isInView()) {
        removeTip();
    } else if (object.type && !objectKind(object.type).type) {
        constexpr int UNKNOWN = 108611;
        removeTip(true);
        Toast::show(text(UNKNOWN));
    } else {
        if (object.type == MapObject::resource) helpOnce("has_clicked_resource", 1);
        if (target.key.starts_with("user_castle")) helpOnce("has_clicked_castle", 3);
        Audio::playEffect(target.sound);
        open(target);
    }
    if (object.type != MapObject::palace) findHiddenGames(tile);
}

// Tests just the menu's origin: one that is partly outside still counts as in view while this
// point is inside.
bool TileMenus::isInView() const {
    const Size window = director().window();
    return tip && Rect{0, 0, window.width, window.height}.contains(tip->toWindow({}));
}

void TileMenus::open(const TileTarget& target) {
    // The old menu goes before the key is checked, so a target without a key still closes it.
    removeTip(true);
    if (target.key.empty()) return;
    tip = add<TipWorld>(camera.world, target);
    kind = kindAt(target.tile);
    openMenu = tip.get();
    showWhole(*tip);
    if (camera.onMenu) camera.onMenu();
}

std::string TileMenus::kindAt(Tile tile) const { return targetAt(camera.world, tile).key; }

void TileMenus::removeTip(bool atOnce) {
    if (tip) atOnce ? tip->remove() : tip->hide();
    // Forgotten at once, even if hide() has yet to finish, so that a new menu can take its place.
    tip = {};
    if (camera.onMenu) camera.onMenu();
}

// What has come to stand there may have another menu. Who has left needs none.
void TileMenus::redrawn(Tile tile) {
    if (!tip || tip->target.tile != tile) return;
    const TileTarget target = targetAt(camera.world, tile);
    // Here the menu may leave with hide(), since none follows it.
    if (!target.object.type) return removeTip();
    open(target);
    if (target.object.type == MapObject::monster) meet(target.object);
}

// The map makes room for a menu that would lie under the controls at the window's edges.
void TileMenus::showWhole(const Node& menu) {
    constexpr float REACH = 200;  // of the menu, from its middle
    constexpr float TOP = 235, BOTTOM = 160, SIDE = 90;
    const Size window = director().window();
    const float reach = REACH * camera.zoom();
    const Vec2 at = menu.toWindow({});
    const Vec2 inside{std::clamp(at.x, SIDE + reach, window.width - SIDE - reach),
        std::clamp(at.y, BOTTOM + reach, window.height - TOP - reach)};
    if (inside != at) camera.moveTo(camera.offset() + inside - at, camera.zoom(), 0.2);
}

void TileMenus::findHiddenGames(Tile tile) {
    constexpr int TAPS = 5;
    if (tile == Tile{25, 25}) {
        // All five taps must fall within one second of the first. A later one starts the count
        // again as the new first.
        if (!taps || runTime() > firstTap + 1) {
            taps = 0;
            firstTap = runTime();
        }
        if (++taps >= TAPS) cls::SceneShoot.push();
    }
    // Notes this tap and fetches what the last one was, so {26, 26} counts only directly after
    // {24, 24}; a tap elsewhere that comes through here breaks the pair.
    const bool wasAtCat = std::exchange(isAtCat, tile == Tile{24, 24});
    if (wasAtCat && tile == Tile{26, 26}) cls::SceneCat.push();
}
