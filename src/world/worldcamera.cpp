/*
 * Keeps one tile in the middle of the window, whether a finger, a jump or a slide moves the view.
 * shifted() holds the middle on the map, has the land painted round it and tells listeners of a
 * new tile. It does nothing before the first setLocation, so that call has to come first.
 */
#include "world/worldcamera.h"

#include "engine/director.h"
#include "engine/timer.h"

WorldCamera::WorldCamera(const MapKind& kind, bool playMigrate)
    : world(content().add<World>(kind, director().window(), playMigrate)) {
    setSize(director().window());
    setInnerSize(world.size());
    // Equal limits leave the zoom fixed.
    setZoomLimits(DEFAULT_SCALE, DEFAULT_SCALE);
    // A finger that moves the map is the view's own.
    world.onTouch({.pressed = [](const Touch& touch) { return !touch.taken; },
        .released =
            [this](const Touch& touch) {
                if (auto& f = touch.isHasty ? onTouchedAgain : onTileTouched) f(world.touchedTile(touch.at));
            },
        .swallows = false,
        .watches = true});
}

Vec2 WorldCamera::exactLocation() const {
    // The way from content to window is undone: with a window 1000 wide, an offset of -600 and a
    // zoom of 0.8 the middle is at (500 + 600) / 0.8 = 1375.
    return world.toTile((Vec2{size().width / 2, size().height / 2} - offset()) * (1 / zoom()));
}

void WorldCamera::setLocation(Tile tile) {
    if (tile == center) return;
    // isPlaced has to be set before the move, or shifted() would ignore it. While isSent holds,
    // onTileChanged hears that nothing is moving.
    isPlaced = isSent = true;
    moveTo(offsetTo(tile), DEFAULT_SCALE);
    isSent = false;
}

void WorldCamera::slideTo(Vec2 tile, double seconds) { moveTo(offsetTo(tile), DEFAULT_SCALE, seconds); }

void WorldCamera::scrollToPos(Tile tile, const std::function<void()>& arrived) {
    slideTo(tile, 0.5);
    after(this, 0.5, [this, tile, arrived] { touch(tile, arrived); });
}

// What stands there may still have to be learned.
void WorldCamera::touch(Tile tile, const std::function<void()>& arrived) {
    // It asks again every tenth of a second until the surroundings are loaded, and only then taps.
    if (isLoading && isLoading()) return (void)after(this, 0.1, [this, tile, arrived] { touch(tile, arrived); });
    if (onArrived) onArrived();
    if (onTileTouched) onTileTouched(tile);
    if (arrived) arrived();
}

void WorldCamera::shifted() {
    if (!isPlaced) return;
    const Vec2 exact = exactLocation();
    const Vec2 last{float(world.map.land.width - 1), float(world.map.land.height - 1)};
    const Vec2 inside{std::clamp(exact.x, 0.f, last.x), std::clamp(exact.y, 0.f, last.y)};
    constexpr float ROUNDING = 0.01f;
    // A middle at x = -3 is put back to 0. The tolerance keeps tiny errors of the conversion from
    // being corrected again and again.
    if ((exact - inside).length() > ROUNDING) return put(offsetTo(inside));  // the map ends here
    const Tile tile = nearest(inside);
    if (tile == center) return;
    // The tile is stored first, so that location() is already right for whoever onTileChanged
    // calls.
    center = tile;
    world.map.updateMap(tile);
    if (onTileChanged) onTileChanged(!isSent);
}
