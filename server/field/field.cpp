/*
 * Gives lords a second place on the battle field, whose rows run on from the kingdom's by FIELD,
 * so one row number tells which map is meant. A player's stay is kept in his "battleField" part
 * with the row counted from the field's own edge: cityTile adds FIELD when reading, moveCity and
 * apply take it off when writing. Applying writes that part, and quitting or the end of the event
 * brings his marches home and empties it. The castles of other lords have no such record and are
 * placed anew at each call.
 */
#include "server/field/field.h"

#include "link/settings.h"
#include "server/activity/activities.h"
#include "server/message.h"
#include "server/world/campaign.h"
#include "server/world/marches.h"

namespace server {

bool isPlace(int x, int row) {
    // On the field row 2299 shows as 299 and is a place, while 2300 shows as 300 and isn't.
    return isOnField(row) ? x >= 0 && x < FIELD_WIDTH && shownRow(row) < FIELD_WIDTH : isTile(x, row);
}

int rowOf(const Value& content, std::string_view name) {
    // The row is clamped before FIELD is added, so a large number alone can't lead from the
    // kingdom to the field. With toSid 900, a row of 150 becomes 2150.
    const auto row = int(std::clamp<int64_t>(content[name].num(), 0, FIELD - 1));
    return content["toSid"].num() == FIELD_SID ? FIELD + row : row;
}

namespace {
struct Visit {  // as the client reads it
    int status = 0, fieldSid = 0;
    std::string fieldUrl;
    int x = 0, y = 0;
    FIELDS(status, fieldSid, fieldUrl, x, y)
};
}  // namespace
static const Part<Visit> visitOf("battleField");

bool takesPart(const Player& player) { return visitOf(player).status == 1; }

std::pair<int, int> cityTile(const Player& player, int row) {
    if (!isOnField(row)) return {player.x, player.y};
    demand(takesPart(player), Refusal::Locked);
    return {visitOf(player).x, FIELD + visitOf(player).y};
}

std::pair<int, int> cityTile(const Lord& lord, int row) {
    constexpr int FROM = 120, REACH = 60;
    if (!isOnField(row)) return {lord.x, lord.y};
    // Questions 60 and 61 keep the column and the row apart; both start from his tile in the
    // kingdom.
    return castleRoomNear(
        FROM + int(chance(lord.x, lord.y, 60, REACH)), FIELD + FROM + int(chance(lord.x, lord.y, 61, REACH)));
}

void moveCity(Player& player, int x, int row) {
    demand(!isOnField(row) || takesPart(player), Refusal::Locked);
    if (isOnField(row)) visitOf(player).x = x, visitOf(player).y = shownRow(row);
    else player.x = x, player.y = row;
    tellNewHome(player, x, row);
    // The comparison is with his tile in the kingdom, which a move on the field leaves as it was.
    // The raids themselves stay in the campaign; only the client is told.
    for (auto& [id, raid] : campaignOf(player).raids)  // who comes for him finds nobody
        if (raid.x != player.x || raid.y != player.y)
            player.push(Push::raidOver, {{"uid", raid.uid}, {"actionId", id}});
}

std::pair<int, int> moveByChance(Player& player, int firstRow) {
    const auto width = uint32_t(isOnField(firstRow) ? FIELD_WIDTH : worldWidth);
    int x = 0, y = 0, question = 60;
    do {
        // The question goes up with each use, 60 and 61, then 62 and 63, so no try repeats an
        // earlier one. Nothing is moved until cityFits agrees.
        x = int(chance(player.x, player.y, question++, width));
        y = firstRow + int(chance(player.x, player.y, question++, width));
    } while (!cityFits(player, x, y));
    moveCity(player, x, y);
    return {x, y};
}

// Castles are taller than their tiles: these want room between them.
static bool isClose(const MapObject& castle, int x, int y) {
    // Both distances must be below 4: a castle 3 columns and 3 rows away is close, one 4 columns
    // away isn't, whatever its row.
    constexpr int ROOM = 4;
    return std::abs(castle.x - x) < ROOM && std::abs(castle.y - y) < ROOM;
}

std::vector<MapObject> castlesOnField(const Player& player) {
    constexpr int STRONG = 10;
    auto on = [](MapObject castle, std::pair<int, int> tile) {
        std::tie(castle.x, castle.y) = tile;
        castle.id = castle.key();
        return castle;
    };
    std::vector<MapObject> castles;
    for (auto& [uid, lord] : realm().lords) {
        if (lord.isPlayer || lord.castleLevel < STRONG) continue;
        MapObject castle = on(castleOf(lord), cityTile(lord, FIELD));
        // The first lord in the realm's order keeps his place, and a later one too close to him is
        // left out.
        if (std::ranges::none_of(castles, [&](auto& each) { return isClose(each, castle.x, castle.y); }))
            castles.push_back(std::move(castle));
    }
    if (!takesPart(player)) return castles;
    const MapObject own = on(cityOf(player), cityTile(player, FIELD));  // he may have moved as near as he likes
    // His own castle is added after this, or it would be erased for overlapping itself.
    std::erase_if(castles, [&](auto& each) { return overlap(each, own); });
    castles.push_back(own);
    return castles;
}

static void leaveField(Player& player) {
    if (!takesPart(player)) return;
    // The marches are called home while the visit still says where he stands. Emptying it sets
    // status to 0, so a second call does nothing.
    bringAllHome(player, true);
    visitOf(player) = {};
}

static const Event war({.code = 90031,
    .entry = {{"name", 6403030}, {"des1", 6403029}, {"icon", "limit_field"}, {"iconbig", "field"}, {"des4", 6403031}},
    .ended = [](const Event&, Player& player, Parts&) {
        leaveField(player);
        player.push(Push::castle, {{"battleField", toValue(visitOf(player))}});
    }});

// He gets a place among the others.
static const Message apply("SERVERS_WAR_APPLY", [](Player& player, const Value&) -> Value {
    constexpr int FROM = 135, REACH = 30;
    demand(war.isRunning(), Refusal::NotYet);
    war.record(player);  // its end will find him
    // Writing the visit is what ends the loop. One who takes part already skips it and gets his
    // present place again. The swapped x and y give column and row different questions though
    // tries is the same.
    for (int tries = 0; !takesPart(player); ++tries) {
        const auto [x, row] = castleRoomNear(FROM + int(chance(player.x, player.y, tries, REACH)),
            FIELD + FROM + int(chance(player.y, player.x, tries, REACH)));
        const auto near = objectsNear(player, x, row, REACH);
        if (std::ranges::none_of(near, [x = x, row = row](auto& each) { return isClose(each, x, row); }))
            visitOf(player) = {1, FIELD_SID, config::settings.SERVER_URL, x, shownRow(row)};
    }
    return {{"battleField", toValue(visitOf(player))}};
});

static const Message quit("SERVERS_WAR_QUIT", [](Player& player, const Value&) -> Value {
    demand(takesPart(player), Refusal::NotYet);
    leaveField(player);
    return {{"battleField", toValue(visitOf(player))}};
});

}  // namespace server
