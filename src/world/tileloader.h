// Asks the server for what stands and who marches round the middle of the view.
#pragma once
#include "engine/timer.h"
#include "world/worldcamera.h"

class TileLoader : public Node {
public:
    explicit TileLoader(WorldCamera& camera);

    void moved(bool isMoving);  // the middle has changed
    void updateTiles();
    void checkAndUpdate(int x, int y);  // if that tile is near the middle
    bool isLoading() const { return waiting.running() || asked > 0; }

private:
    void askForMarches(bool isFirst);

    WorldCamera& camera;
    Tile last{-1000, -1000};  // where it has asked
    bool isFirst = true;
    int asked = 0;  // requests without an answer yet
    Timer waiting;
    Node& spinner;
};
