// The window onto the world map: the finger moves it, or it is sent to a tile.
#pragma once
#include "engine/mapview.h"
#include "world/world.h"

class WorldCamera : public MapView {
public:
    static constexpr float DEFAULT_SCALE = 0.8f;
    explicit WorldCamera(const MapKind& kind, bool playMigrate = false);

    World& world;

    Tile location() const { return center; }  // the tile in the middle
    Vec2 exactLocation() const;
    void setLocation(Tile tile);
    void slideTo(Vec2 tile, double seconds);
    void scrollToPos(Tile tile, const std::function<void()>& arrived = {});  // slides there and taps it

    std::function<void(bool isMoving)> onTileChanged;  // another tile is in the middle; it may not be the last
    std::function<void(Tile)> onTileTouched;
    std::function<void(Tile)> onTouchedAgain;  // in haste, as its menu comes up or goes
    std::function<void()> onArrived;           // at the end of a slide, before it taps the tile
    std::function<void()> onMenu;              // one has opened over a tile, or closed
    std::function<bool()> isLoading;           // what stands round the middle

private:
    void shifted() override;
    void touch(Tile tile, const std::function<void()>& arrived);
    Vec2 offsetTo(Vec2 tile) const { return offsetFor(world.tileToWorld(tile), DEFAULT_SCALE); }

    Tile center{-1, -1};
    bool isPlaced = false;  // it has been sent to its first tile
    bool isSent = false;    // by setLocation, right now
};
