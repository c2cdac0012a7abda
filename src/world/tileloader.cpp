/*
 * Requests what stands and who marches round the camera's middle tile, and passes the replies to
 * worldProxy and marchProxy. moved() drops small steps and delays the rest while the map still
 * moves; updateTiles() then sends both requests. The tile kept in last links them: it is what the
 * next move is measured against and where marches are asked for.
 */
#include "world/tileloader.h"

#include "engine/image.h"
#include "link/request.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/palace.h"
#include "model/user.h"

using proxy::userProxy;

constexpr int NEAR = 4;  // tiles

static bool isNear(Tile a, Tile b, int tiles) { return std::abs(a.x - b.x) <= tiles && std::abs(a.y - b.y) <= tiles; }

TileLoader::TileLoader(WorldCamera& camera) : camera(camera), spinner(add<Image>("ui/loading.png")) {
    spinner.setScale(0.5f);
    spinner.setVisible(false);
    spinner.run(forever(rotateBy(1, 720)));
    listen(this, notice::LOGGED_IN_AGAIN, [this](const Value&) { updateTiles(); });
}

void TileLoader::moved(bool isMoving) {
    // Both axes count alone: from (100, 100), (104, 96) is still near, (105, 100) is not.
    if (isNear(camera.location(), last, NEAR)) return;
    waiting.stop();
    if (isMoving) waiting = after(this, 0.3, [this] { updateTiles(); });
    else updateTiles();
}

void TileLoader::checkAndUpdate(int x, int y) {
    if (isNear(camera.location(), {x, y}, NEAR - 1)) updateTiles();
}

void TileLoader::updateTiles() {
    const Tile now = camera.location();
    constexpr double DEGREES = 57.29577951308232;
    // Must be taken before last is overwritten. A step straight down in y gives -90, sent as 270.
    const int angle = int(std::floor(std::atan2(now.y - last.y, now.x - last.x) * DEGREES + 0.5));
    last = now;
    spinner.stopActions();
    spinner.run(forever(rotateBy(1, 720)));
    spinner.setVisible(true);
    ++asked;
    Request::send("World_Get_Items", onMap({{"x", now.x}, {"y", now.y}, {"angle", (angle + 360) % 360}}),
        {.success = [](const Value& reply) { proxy::worldProxy.setData(reply["itemList"]); },
            .error = on(this, [this](int) { waiting = after(this, 3, [this] { updateTiles(); }); }),
            .finished = on(this,
                [this] {
                    --asked;
                    spinner.run(sequence(delay(0.5), hide()));
                }),
            .needsChannel = false});
    askForMarches(std::exchange(isFirst, false));
}

void TileLoader::askForMarches(bool isFirst) {
    const auto [x, y] = proxy::worldProxy.getMyLocation();
    // The first request asks round the player's own place, later ones round the view.
    Value where{{"x", x}, {"y", y}, {"first", 1}};
    if (!isFirst) where = {{"x", last.x}, {"y", last.y}};
    Request::send("World_Login", onMap(where),
        {.success = [](const Value& reply) { proxy::marchProxy.setData(reply["actionList"]); }, .needsChannel = false});
}
