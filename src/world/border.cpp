/*
 * Draws the outline of the land around a fortress. addBorder takes the tiles from the
 * territoryLineData cache, or requests them and draws once the reply has filled it. drawBorder
 * reduces the tiles to the ends of each row and column and sets line pieces there, with a growing
 * second outline for the player's own guild.
 */
#include "world/border.h"

#include "engine/image.h"
#include "link/request.h"
#include "model/palace.h"
#include "model/territory.h"
#include "model/user.h"
#include "world/world.h"

using proxy::territoryProxy;

namespace {
// Starts inverted, so that the first add sets both ends: after add(5) alone, least and most are 5.
struct Reach {  // of one row or column of tiles
    int least = worldWidth, most = -1;
    void add(int at) { least = std::min(least, at), most = std::max(most, at); }
};
}  // namespace

// Each tile at the end of its row or column has a piece of the line along its outer side.
static void drawBorder(World& world, const MapObject& fortress, const std::string& tiles) {
    // Tiles 3, 4 and 5 in row 7 leave a reach of 3 to 5, and the line pieces stand at 2.5 and 5.5,
    // on the outer sides.
    std::map<int, Reach> rows, columns;
    for (Value tile : Value::parse(tiles)) {
        const int x = int(tile["x"].num()), y = int(tile["y"].num());
        rows[y].add(x);
        columns[x].add(y);
    }
    // The key finds what was drawn earlier for this fortress, so drawing again replaces it instead
    // of stacking a second border.
    if (Node* before = world.territoryContainer.child(fortress.key())) before->remove();
    Node& border = world.territoryContainer.add(std::make_unique<Node>(), fortress.key(), fortress.key());
    border.setPosition(world.tileToWorld(Tile{fortress.x, fortress.y}));

    // The first test keeps a player without a guild, whose id is 0, from matching a fortress whose
    // guildId is 0 too.
    const bool isOwn = proxy::userProxy.guildId && fortress.guildId == proxy::userProxy.guildId;
    Node& frame = border.add<Node>();  // grows from the fortress to the border
    frame.setPosition(0, -64);
    if (isOwn) frame.run(forever(sequence(scaleTo(0, 0), scaleTo(3, 1))));

    // Turns tile offsets into screen offsets from the fortress: one step in x is (128, -64), one
    // in y is (-128, -64).
    auto piece = [&](Node& on, const char* picture, float x, float y, bool flipX, bool flipY) {
        const float dx = x - float(fortress.x), dy = y - float(fortress.y);
        auto& line = on.add<Image>(picture);
        line.setFlip(flipX, flipY);
        line.setPosition((dx - dy) * 128, -(dx + dy) * 64);
        line.setTint(isOwn ? Color{94, 200, 240} : Color{240, 110, 80});
    };
    auto line = [&](float x, float y, bool flipX, bool flipY) {
        piece(border, "territory/territory_line.png", x, y, flipX, flipY);
    };
    // These pieces get half a tile less in x and in y than the lines, which lifts them by 64. That
    // cancels the -64 of frame, so at full scale the ripple lies exactly on the line.
    auto ripple = [&](float x, float y, bool flipX, bool flipY) {
        if (isOwn) piece(frame, "territory/territory_frame.png", x, y, flipX, flipY);
    };
    for (auto& [at, reach] : rows) {
        const float y = float(at), first = float(reach.least), last = float(reach.most);
        line(first - 0.5f, y, false, false);
        line(last + 0.5f, y, true, true);
        ripple(first - 1, y - 0.5f, false, false);
        ripple(last, y - 0.5f, true, true);
    }
    for (auto& [at, reach] : columns) {
        const float x = float(at), first = float(reach.least), last = float(reach.most);
        line(x, first - 0.5f, true, false);
        line(x, last + 0.5f, false, true);
        ripple(x - 0.5f, first - 1, true, false);
        ripple(x - 0.5f, last, false, true);
    }
}

void addBorder(World& world, const MapObject& fortress) {
    const int64_t castleId = toNumber(fortress.uid);
    auto& lines = territoryProxy.territoryLineData;
    if (auto known = lines.find(castleId); known != lines.end()) return drawBorder(world, fortress, known->second);
    Request::send("CS_GUILD_TERRITORY_MAP_INFO", onMap({{"castleIds", Value::list({castleId})}}),
        {.success =
                [](const Value& reply) {
                    for (auto [id, tiles] : reply["territoy"].members())
                        territoryProxy.territoryLineData[toNumber(id)] = tiles.text();
                },
            .screen = on(&world, [&world, castleId, at = Tile{fortress.x, fortress.y}](const Value&) {
                auto* there = proxy::worldProxy.getObject(at.x, at.y);
                auto known = territoryProxy.territoryLineData.find(castleId);
                if (there && known != territoryProxy.territoryLineData.end() && world.getObject(at.x, at.y))
                    drawBorder(world, *there, known->second);
            })});
}
