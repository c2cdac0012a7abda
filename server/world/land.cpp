// What stands on the world map. A tile's object follows from its place, so nothing of it is kept but what players
// change.
#include "server/world/land.h"

#include "server/army/host.h"
#include "server/field/field.h"
#include "server/kingdom/kingdoms.h"
#include "server/kingdom/strongholds.h"
#include "server/message.h"
#include "server/world/campaign.h"
#include "server/world/marches.h"
#include "tables/realm.h"
#include "tables/resources.h"
#include "tables/terrain.h"
#include "tables/text.h"
#include "tables/war.h"

namespace server {

// The same place and question give the same number at each call, so the map can be worked out anew
// instead of being stored. A new rule needs a question number of its own, or its outcome will go
// together with that of the rule that already uses it. Numbers stay below QUESTIONS, since the
// next thousand belongs to another kingdom. below must not be 0, for it divides.
uint32_t chance(int x, int y, int question, uint32_t below) {
    constexpr int QUESTIONS = 1000;  // of each kingdom
    return dice(x, y, question + firstOf(QUESTIONS)) % below;
}

// The battlefield has a tile map of its own. The row alone decides which one is asked, and
// shownRow gives the row within it.
static const TileMap& landAt(int row) { return TileMap::get(isOnField(row) ? "world/battleField1" : "world/WorldMap"); }
static bool isSpace(int x, int y) { return landAt(y).isSpace(x, shownRow(y)); }

// Nothing else stands in an honor city; its walls reach so far from its tile.
static bool isInHonorCity(int x, int y) {
    // Counted to each side, so the square is 7 by 7 tiles with the city's tile in the middle.
    constexpr int REACH = 3;
    return std::ranges::any_of(config::honorCities,
        [&](auto& city) { return std::abs(city.x - x) <= REACH && std::abs(city.y - y) <= REACH; });
}

// Nothing hides under the first castle, to appear when its lord moves.
static bool isFirstHome(int x, int y, int size) {
    // Two squares overlap if each begins before the other ends. The home castle covers 384 to 385
    // across and 400 to 401 down, so a single tile at 385, 401 is refused and one at 386, 401 is
    // not.
    return x < HOME_X + 2 && HOME_X < x + size && y < HOME_Y + 2 && HOME_Y < y + size;
}

// Asks only the land and the fixed places, never what players or lords have put there. Its answer
// for a tile therefore stays the same, which lets landmarks remember it.
static bool isFree(int x, int y, int size) {
    if (isInHonorCity(x, y) || isFirstHome(x, y, size)) return false;
    for (int dy = 0; dy < size; ++dy)
        for (int dx = 0; dx < size; ++dx)
            if (!isSpace(x + dx, y + dy) || landAt(y).isNeutral(x + dx, shownRow(y) + dy)) return false;
    return true;
}

// The richer and stronger the nearer to the palace, but there is something for beginners everywhere.
static int levelAt(int x, int y, int most) {
    // On the battlefield the distance doesn't count. Castles ask with most at 25 and get 6 to 24;
    // most has to be above 6 here, or chance would divide by zero.
    if (isOnField(y)) return 6 + int(chance(x, y, 1, uint32_t(most - 6)));
    // The larger of the two distances, so levels fall in square rings around the middle of the
    // map. Halfway to the edge with most at 30, best is 30 - 15 = 15; at the edge it would be 0
    // and is raised to 1.
    const int far = std::max(std::abs(x - worldWidth / 2), std::abs(y - worldWidth / 2));
    const uint32_t best = uint32_t(std::max(1, most - far * most / (worldWidth / 2)));
    // The lower of two draws makes high levels rare: with best at 2, level 2 needs both draws to
    // be 1, about one case in four. The second draw has to be another question, or it would repeat
    // the first.
    return 1 + int(std::min(chance(x, y, 1, best), chance(x, y, 10, best)));
}

// The first row of the level counts. A level that the table lacks gets the table's first monster,
// so the table must not be empty.
static int monsterOf(int level) {
    for (auto& row : config::tempMonster)
        if (row.level == level) return row.code;
    return config::tempMonster.begin()->code;
}

// Some castles are held by raiders, who belong to nobody.
static bool isRaiders(int x, int y) { return !isOnField(y) && chance(x, y, 17, 14) == 0; }

// The uid of who has only a castle on the map is its tile's number; he may live elsewhere by now.
static std::optional<std::pair<int, int>> tileIn(std::string_view uid) {
    // The reverse of how lordAt builds a uid. What follows "lord" may be no number or lie outside
    // this kingdom's range; the tile is then no valid one, and lordByPlace has isPlace check it
    // before use.
    if (!uid.starts_with("lord")) return {};
    const int place = int(toNumber(uid.substr(4), -1)) - firstOf(PLACES);
    return std::pair{place % worldWidth, place / worldWidth};
}
// Goes by the tile in the uid, not by where the lord stands now, so that raiders stay raiders when
// their castle moves.
bool isRaiders(const Lord& lord) {
    const auto tile = tileIn(lord.uid);
    return tile && isRaiders(tile->first, tile->second);
}

// Each square of CELL tiles has room for one object.
static constexpr int CELL = 4;

// Of each square another number, without an order that one could see.
static int64_t turnOf(int x, int y) {
    // Multiplying by a prime and taking the rest scatters neighbouring squares but never gives two
    // squares of a map the same number, as long as ACROSS is no multiple of that prime. 64 bits
    // are needed for the product.
    constexpr int64_t ACROSS = worldWidth / CELL + 1, SQUARES = ACROSS * ACROSS, SHUFFLED = 48271;
    return (shownRow(y) / CELL * ACROSS + x / CELL) * SHUFFLED % SQUARES;
}

// Lords of whom nobody knows more than their castle.
static Lord lordAt(int x, int y) {
    // All of it follows from the tile, except the level, which also depends on the kingdom's age,
    // and the last visit, which is counted back from now. Calling it twice for a tile thus gives
    // the same lord.
    static constexpr const char* NAMES[] = {"Alaric", "Berengar", "Cunegund", "Dietmar", "Edda", "Fulko", "Sieglind",
        "Hartwin", "Isolde", "Jorund", "Kriemel", "Leofric"};
    static constexpr const char* FLAGS[] = {"", "DE", "FR", "JP", "US"};
    const int level = castleAfter(levelAt(x, y, 25), kingdomAge());
    // The turn is split into a name and a number, so different turns never share both. Turn 25
    // gives 25 % 12 = 1, Berengar, and 25 / 12 + 10 = 12: "Berengar 12".
    const size_t turn = size_t(turnOf(x, y)), names = std::size(NAMES);
    return {.uid = fmt::format("lord{}", tileKey(x, y) + firstOf(PLACES)),
        .name = isRaiders(x, y) ? text(6403033) : fmt::format("{} {}", NAMES[turn % names], turn / names + 10),
        .userflag = FLAGS[chance(x, y, 5, 5)],
        .image = 10001 + int(chance(x, y, 20, 5)),
        .level = level + 1,
        .castleLevel = level,
        .x = x,
        .y = y,
        .force = int64_t{1500} * level * level + chance(x, y, 21, uint32_t(1000 * level)),
        .killingNum = chance(x, y, 22, uint32_t(4000 * level)),
        .lastLoadTime = now() - int64_t(1 + chance(x, y, 23, 48)) * HOUR,
        .isProtected = chance(x, y, 6, 5) == 0};
}

// A code other than 0 marks raiders here; visitorAt and strangersNear leave out castles by it.
MapObject castleOf(const Lord& lord) {
    const Alliance* alliance = allianceOf(lord.uid);
    return {.id = tileKey(lord.x, lord.y),
        .x = lord.x,
        .y = lord.y,
        .size = objectKind(MapObject::castle).size,
        .code = isRaiders(lord) ? MapObject::RAIDERS : 0,
        .uid = lord.uid,
        .type = MapObject::castle,
        .lv = lord.castleLevel,
        .stateProtect = lord.isProtected,
        .name = lord.name,
        .guildShortName = alliance ? alliance->shortName : "",
        .userflag = lord.userflag,
        .flag = alliance ? alliance->flag : 0};
}

// The heart of the map: one draw chooses the kind for the square, two more the tile in it, and the
// tile then decides level, code and owner. If the land there isn't free, the square stays empty;
// no other tile is tried.
static std::optional<MapObject> objectIn(int cellX, int cellY) {
    // Of 100 draws in the kingdom, 0 to 29 are resources, 30 to 54 monsters, 55 to 66 castles, 67
    // to 71 ruins, and the rest is empty. Moving a bound changes what stands on tiles all over the
    // map.
    const uint32_t kind = chance(cellX, cellY, 9, 100);
    // On the battlefield low draws mean castles, so they mustn't count as small there.
    const bool isSmall = kind < 55 && !isOnField(cellY * CELL);
    // Small objects begin 0 to 2 tiles into the square, large ones 0 or 1. A castle of two tiles
    // then covers at most tiles 1 and 2, and the last row and column stay empty between
    // neighbours.
    const uint32_t room = isSmall ? CELL - 1 : CELL - 2;  // castles and ruins keep apart
    const int x = cellX * CELL + int(chance(cellX, cellY, 7, room)),
              y = cellY * CELL + int(chance(cellX, cellY, 8, room));
    MapObject object;
    if (isOnField(y)) {
        constexpr uint32_t CASTLES = 25;
        if (kind >= CASTLES) return {};
        object = castleOf(lordAt(x, y));
    } else if (kind < 30) {
        // One field in 15 holds gold, the others one of four codes from 10001 to 10004. At level 5
        // that makes 50 gold or 150000 of the rest.
        const bool isGold = chance(x, y, 15, 15) == 0;
        object.type = MapObject::resource;
        object.code = isGold ? resource::gold.field : 10001 + int(chance(x, y, 2, 4));
        object.lv = levelAt(x, y, 8);
        object.amount = object.lv * (isGold ? 10 : 30000);
    } else if (kind < 55) {
        object.type = MapObject::monster;
        object.lv = levelAt(x, y, 30);
        object.code = monsterOf(object.lv);
    } else if (kind < 67) {
        object = castleOf(lordAt(x, y));
    } else if (kind < 72) {
        object.type = MapObject::ruins;
        object.code = 10006;
        object.size = objectKind(object.type).size;
    } else {
        return {};
    }
    object.x = x;
    object.y = y;
    object.id = tileKey(x, y);
    if (!isFree(x, y, object.size)) return {};
    if (object.type != MapObject::castle) return object;
    const auto known = realm().lords.find(object.uid);  // who has moved doesn't live here any more
    // A known lord who still lives here passes. In the kingdom objectsNear has put his real castle
    // on the tile already, and this copy gives way to it.
    if (known != realm().lords.end() && tileKey(known->second.x, known->second.y) != object.id) return {};
    return object;
}

// --- Lords of the neighbourhood gather in fields and camp. Who does it, and where, follows from the time; each place
// has its own hour of change.

static std::optional<Lord> visitorAt(int x, int y, uint32_t odds) {
    // Nothing is stored of visits either: within one stay the same place asks the same questions
    // and so gets the same answers.
    constexpr int64_t STAY = 2 * HOUR;
    constexpr int NEAR = 2, REACH = 10;  // cells, tiles
    constexpr int GROWN = 4;             // the castle of who has soldiers to spare
    // Each place is ahead by up to a whole stay. One that is ahead by 30 minutes changes half an
    // hour before one that isn't ahead at all.
    const int64_t time = now() + chance(tileKey(x, y), 0, 29, uint32_t(STAY));
    // The number of the stay serves as a coordinate for chance, so it is cut down to fit an int.
    const int turn = int(time / STAY % 1'000'000);
    // Only a draw of 0 brings a visitor, which is one stay in odds.
    if (isOnField(y) || chance(tileKey(x, y), turn, 30, odds)) return {};
    // Lords whom the realm knows come first; the castles that follow from the map are searched
    // only if there are none.
    std::vector<Lord> lords;
    for (auto& [uid, lord] : realm().lords)
        if (!lord.isPlayer && lord.castleLevel >= GROWN && std::hypot(lord.x - x, lord.y - y) <= REACH)
            lords.push_back(lord);
    // The search ends after the first row of squares that yields somebody. It has to ask objectIn
    // and not objectNow, which would call visitorAt again without end.
    for (int cellY = std::max(0, y / CELL - NEAR); cellY <= y / CELL + NEAR && lords.empty(); ++cellY)
        for (int cellX = std::max(0, x / CELL - NEAR); cellX <= x / CELL + NEAR; ++cellX)
            if (auto castle = objectIn(cellX, cellY);
                castle && castle->type == MapObject::castle && !castle->code && castle->lv >= GROWN)
                lords.push_back(lordAt(castle->x, castle->y));
    if (lords.empty()) return {};
    return lords[chance(tileKey(x, y), turn, 31, uint32_t(lords.size()))];
}

// The uid is what makes a field count as taken: findObject passes over it and demandFreeField
// refuses it.
static void occupy(MapObject& place, const Lord& lord) {
    constexpr double SHARE = 0.15;  // of his soldiers
    const Fighter host = hostOf(lord, SHARE).fighters[0];
    place.uid = lord.uid;
    place.name = lord.name;
    place.guildShortName = shortNameOf(lord.uid);
    place.army = toValue(host.army).json();
    place.hero = Value{{"code", host.hero}, {"level", host.stats.level}}.json();
}

// Adds what changes with time to what objectIn fixes. Visitors only settle in squares that
// objectIn leaves empty; where it finds something, that stays.
static std::optional<MapObject> objectNow(int cellX, int cellY) {
    constexpr uint32_t GATHERS = 7, CAMPS = 40;  // one of so many places
    auto object = objectIn(cellX, cellY);
    if (object && object->type == MapObject::resource)
        if (const auto lord = visitorAt(object->x, object->y, GATHERS)) occupy(*object, *lord);
    if (object) return object;
    // One tile into the square, so a camp touches no border of it.
    const int x = cellX * CELL + 1, y = cellY * CELL + 1;
    const auto lord = isFree(x, y, 1) ? visitorAt(x, y, CAMPS) : std::nullopt;
    if (!lord) return {};
    MapObject camp{.id = tileKey(x, y), .x = x, .y = y, .type = MapObject::camp};
    occupy(camp, *lord);
    return camp;
}

// The map gives only the castle, so the lord himself is built again from his uid. Raiders are left
// out.
std::vector<Lord> strangersNear(const Player& player, int x, int y, int reach) {
    std::vector<Lord> strangers;
    for (auto& each : objectsNear(player, x, y, reach))
        if (each.type == MapObject::castle && !each.code && !realm().lords.contains(each.uid))
            if (auto lord = lordByPlace(each.uid)) strangers.push_back(*lord);
    return strangers;
}

// ---

MapObject cityOf(const Player& player) {
    // Position, level, fire and shield are taken from the player himself, over what his record
    // among the lords says. The id follows from the tile and must be set after it.
    MapObject city = castleOf(realm().lords[player.uid]);
    city.x = player.x;
    city.y = player.y;
    city.id = city.key();
    city.lv = player.castleLevel();
    city.stateFire = player.burningEndTime > now();
    city.stateProtect = isShielded(player);
    city.skinCode = wornSkin(player);
    return city;
}

// Names each field that goes out; one added to MapObject reaches the pushes only if it is added
// here too.
Value told(const MapObject& is) {
    return {{"id", is.id}, {"x", is.x}, {"y", is.y}, {"size", is.size}, {"code", is.code}, {"uid", is.uid},
        {"type", is.type}, {"lv", is.lv}, {"name", is.name}, {"userflag", is.userflag}, {"flag", is.flag},
        {"guildShortName", is.guildShortName}, {"guildId", is.guildId}, {"state", is.state},
        {"serialNum", is.serialNum}};
}

// Squares that merely touch don't overlap: a castle at 10 with size 2 ends before 12, so an object
// at 12 may stand beside it.
bool overlap(const MapObject& a, const MapObject& b) {
    return a.x < b.x + b.size && b.x < a.x + a.size && a.y < b.y + b.size && b.y < a.y + a.size;
}

// The player's city must come first, since the others are compared with front(). Whoever overlaps
// it is left out. If he lives elsewhere, the list may still be empty, and front() isn't reached.
static std::vector<MapObject> castlesOfKingdom(const Player& player) {
    std::vector<MapObject> castles;
    if (livesHere(player)) castles.push_back(cityOf(player));
    for (auto& [uid, lord] : realm().lords)
        if (MapObject castle = castleOf(lord);
            uid != player.uid && (!livesHere(player) || !overlap(castle, castles.front())))
            castles.push_back(castle);
    return castles;
}

// What is written over a world boss lies on the tiles behind him.
static bool leavesRoom(const MapObject& object, const MapObject& built) {
    constexpr int BEHIND = 3;
    if (built.type != MapObject::worldBoss) return !overlap(object, built);
    // The square begins three tiles earlier and ends where the boss does: at 50 with size 2 it
    // covers 47 to 51.
    return !overlap(object, {.x = built.x - BEHIND, .y = built.y - BEHIND, .size = built.size + BEHIND});
}

// A static within a function exists as soon as somebody asks for it. Standing objects in other
// files register before main, in no fixed order, and would otherwise find no list.
static std::vector<Standing::Near>& standings() {
    static std::vector<Standing::Near> all;
    return all;
}
Standing::Standing(Near near) { standings().push_back(near); }

// Who is put in first keeps his ground: castles, then the large and the small of the standing
// rules, tracked monsters, and last what follows from the squares. reach is counted to each side
// and looks only at the tile where an object begins.
std::vector<MapObject> objectsNear(const Player& player, int x, int y, int reach) {
    auto isNear = [&](const MapObject& each) { return std::abs(each.x - x) <= reach && std::abs(each.y - y) <= reach; };
    // These aren't cut to the reach yet. A castle that begins just outside can still cover a tile
    // inside and must keep other objects off it.
    std::vector<MapObject> objects = isOnField(y) ? castlesOnField(player) : castlesOfKingdom(player), small;
    for (auto near : standings())
        for (auto& each : near(x, y, reach)) {
            each.size = objectKind(each.type).size;
            (each.size > 1 ? objects : small).push_back(each);
        }
    // Those already accepted are in objects by then, so of two small ones on a tile the first
    // stays.
    for (auto& each : small)
        if (std::ranges::none_of(objects, [&](auto& other) { return overlap(each, other); })) objects.push_back(each);
    if (livesHere(player))
        for (auto& [tile, level] : campaignOf(player).tracked)
            objects.push_back({.id = tile,
                .x = tile % worldWidth,
                .y = tile / worldWidth,
                .code = monsterOf(int(level)),
                .type = MapObject::monster,
                .lv = int(level)});
    // Objects of the squares are compared only with what was there before them, since squares keep
    // apart from each other.
    const size_t built = objects.size();
    // Squares that the reach touches at all are asked, and isNear then drops what begins outside.
    // With x at 10 and reach 0 that is square 2, tiles 8 to 11, of which only an object beginning
    // at 10 stays.
    for (int cellY = std::max(0, y - reach) / CELL; cellY <= (y + reach) / CELL; ++cellY)
        for (int cellX = std::max(0, x - reach) / CELL; cellX <= (x + reach) / CELL; ++cellX)
            if (auto object = objectNow(cellX, cellY); object && isNear(*object) &&
                                                       std::all_of(objects.begin(), objects.begin() + long(built),
                                                           [&](auto& each) { return leavesRoom(*object, each); }))
                objects.push_back(*object);
    // His marks may add camps from anywhere on the map, so the cut to the reach has to come after
    // them.
    if (livesHere(player)) leaveMarks(player, objects);
    std::erase_if(objects, [&](auto& each) { return !isNear(each); });
    return objects;
}

// Finds an object only by the tile at which it begins; the other tiles of a castle give nothing.
std::optional<MapObject> objectAt(const Player& player, int x, int y) {
    const auto objects = objectsNear(player, x, y, 0);
    return objects.empty() ? std::nullopt : std::optional(objects.front());
}

// Unlike isFree it looks at everything that stands there now, the player's own city included, but
// allows neutral land and the first home.
bool cityFits(const Player& player, int x, int y) {
    // Objects are found by their first tile, so a large one that begins a few tiles before must be
    // within reach to be seen.
    constexpr int NEAR = 4;
    const MapObject city{.x = x, .y = y, .size = objectKind(MapObject::castle).size};
    for (auto& each : objectsNear(player, x, y, NEAR))
        if (overlap(each, city)) return false;
    if (isInHonorCity(x, y)) return false;
    for (auto [dx, dy] : {std::pair{0, 0}, {0, 1}, {1, 0}, {1, 1}})
        if (!isSpace(x + dx, y + dy)) return false;
    return true;
}

bool cityIsSeen(const Player& player, int x, int y) {
    constexpr int APART = 3;  // castles are taller than their tiles
    return cityFits(player, x, y) && std::ranges::none_of(objectsNear(player, x, y, APART),
                                         [](auto& each) { return each.type == MapObject::castle; });
}

// Goes outward in square rings, beginning with the tile itself and ending 39 tiles away. Corners
// count as near as sides, and within a ring the upper rows come first. fits is also asked about
// tiles beyond the map's edge and has to refuse them itself.
std::optional<std::pair<int, int>> nearestPlace(int x, int y, const std::function<bool(int x, int y)>& fits) {
    constexpr int FARTHEST = 40;
    for (int reach = 0; reach < FARTHEST; ++reach)
        for (int dy = -reach; dy <= reach; ++dy)
            for (int dx = -reach; dx <= reach; ++dx)
                if (std::max(std::abs(dx), std::abs(dy)) == reach && fits(x + dx, y + dy))
                    return std::pair{x + dx, y + dy};
    return {};
}
// If nothing within those rings is free, the asked tile comes back as it is, so the result isn't
// always free land.
std::pair<int, int> castleRoomNear(int x, int y) {
    return nearestPlace(x, y, [](int atX, int atY) { return isFree(atX, atY, 2); }).value_or(std::pair{x, y});
}

// Works out every square of the kingdom at each call, so it is costly. Lords who have moved aren't
// found here, because objectIn leaves out their old castles.
std::vector<Lord> lordsByPlace(const std::function<bool(const std::string& name)>& fits) {
    std::vector<Lord> lords;
    for (int cellY = 0; cellY < worldWidth / CELL; ++cellY)
        for (int cellX = 0; cellX < worldWidth / CELL; ++cellX)
            if (auto object = objectIn(cellX, cellY); object && object->type == MapObject::castle && fits(object->name))
                lords.push_back(lordAt(object->x, object->y));
    return lords;
}

std::optional<Lord> lordByPlace(std::string_view uid) {
    const auto tile = tileIn(uid);
    if (!tile || !isPlace(tile->first, tile->second)) return {};
    const auto [x, y] = *tile;
    auto object = objectIn(x / CELL, y / CELL);
    // The square may hold a castle on another tile, or nothing since its lord moved; only the same
    // uid proves that he lives here.
    return object && object->uid == uid ? std::optional(lordAt(x, y)) : std::nullopt;
}

// The nearest of a kind, from the inside out.
template <class F>
static std::optional<MapObject> nearest(const Player& player, int x, int y, F fits) {
    // The square grows by 10 tiles at a time and the search stops at the first that holds a match,
    // so far land is worked out only when near land has none.
    constexpr int FARTHEST = 60;
    auto distance = [&](const MapObject& each) { return std::hypot(each.x - x, each.y - y); };
    for (int reach = 10; reach <= FARTHEST; reach += 10) {
        std::optional<MapObject> found;
        for (auto& each : objectsNear(player, x, y, reach))
            if (fits(each) && (!found || distance(each) < distance(*found))) found = each;
        if (found) return found;
    }
    return {};
}

// Where no monster of a level lives, his scouts track one down not far from his castle.
static MapObject track(Player& player, int level) {
    constexpr int NEAREST = 6, FARTHEST = 40;
    // Walks the four sides of a ring, reach steps each, on every second tile. With reach 6, step 7
    // is side 1 and along is 1 * 2 - 6 = -4: six tiles to the right and four up.
    for (int reach = NEAREST; reach < FARTHEST; ++reach)
        for (int step = 0; step < 4 * reach; ++step) {
            const int along = step % reach * 2 - reach, side = step / reach;
            const int x = player.x + (side == 0 ? along : side == 1 ? reach : side == 2 ? -along : -reach);
            const int y = player.y + (side == 0 ? -reach : side == 1 ? along : side == 2 ? reach : -along);
            const MapObject den{.x = x, .y = y};
            if (!isTile(x, y) || !isFree(x, y, 1)) continue;
            // The dearest test comes last. It looks three tiles around, since a larger object that
            // begins beside the den can cover it.
            if (std::ranges::any_of(objectsNear(player, x, y, 3), [&](auto& each) { return overlap(each, den); }))
                continue;
            // With the old mark leaveMarks would hide the new monster as well.
            campaignOf(player).fallen.erase(den.key());  // who stood there before
            // From now on objectsNear puts the monster there at each call, until advanceMarches
            // takes it out after its fall.
            campaignOf(player).tracked[den.key()] = level;
            return den;
        }
    throw Refused{Refusal::NotYet, {}};
}

// Troops already on the way back no longer claim their target.
static bool isHunted(const Player& player, const MapObject& object) {
    return std::ranges::any_of(campaignOf(player).marches, [&](auto& each) {
        return each.second.state != "back" && each.second.x == object.x && each.second.y == object.y;
    });
}

// Without a level it is a monster of those that he can beat. What his troops have set out for is theirs.
static const Sight findObject("CS_WORLD_GET_RESOURCE_POINT", [](Player& player, const Value& content) -> Value {
    // Also the highest level that levelAt gives to monsters.
    constexpr int STRONGEST = 30;
    const int type = int(content["type"].num());
    int level = int(content["lv"].num());
    if (type == MapObject::monster && !level) level = std::max(1, strongestBeaten(player));
    auto found = nearest(player, int(content["x"].num()), int(content["y"].num()), [&](const MapObject& each) {
        // A number above 10000 is the code of one sort, a smaller one a whole type.
        const bool isKind = type > 10000 ? each.code == type : each.type == type;
        const bool isTaken = each.type == MapObject::resource && !each.uid.empty();
        return isKind && !isTaken && each.uid != player.uid && (!level || each.lv == level) && !isHunted(player, each);
    });
    // Tracked monsters are shown only while he lives in this kingdom, so elsewhere none is
    // tracked.
    if (!found && type == MapObject::monster && level <= STRONGEST && livesHere(player)) found = track(player, level);
    if (!found) return {{"typeList", Value::list({})}};
    return {{"typeList", Value::list({Value{{"x", found->x}, {"y", found->y}}})}};
});

// Where a new lord fights first; he gets some soldiers for that.
static const Message firstFight("Guide_Get_Farm", [](Player& player, const Value&) -> Value {
    constexpr int GIFT = 300;
    auto found = nearest(player, player.x, player.y,
        [](const MapObject& each) { return each.type == MapObject::monster && each.lv == 1; });
    // Asked before the gift, so that it isn't used up when there is nobody to fight.
    demand(found.has_value(), "There is no monster near");
    static const Part<bool> hasSoldiers("firstFight");
    // The mark is set in the same step in which it is read; a second call finds it and gives
    // nothing.
    if (!std::exchange(hasSoldiers(player), true)) {
        for (int code : {42300001, 42400001, 42500001}) player.army[code] += GIFT;
        player.push(Push::strength, {{"army", toValue(player.army)}});
    }
    return {{"x", found->x}, {"y", found->y}};
});

}  // namespace server
