// Which menu a tile gets: by what stands there, whose it is, and whether the player's troops are there.
#include "link/settings.h"
#include "model/alliance.h"
#include "model/march.h"
#include "model/palace.h"
#include "model/territory.h"
#include "model/user.h"
#include "world/menu.h"

using proxy::userProxy;

// The middle of the palace. Both its target and the square of tiles that open its menu are worked
// out from here.
constexpr Tile PALACE{599, 599};

// The relation serves as the index, so the prefixes must stay in the order of its values, and a
// new relation needs a prefix here too.
static std::string sideOf(const std::string& uid) {
    constexpr const char* SIDES[] = {"my_", "friend_", "user_"};
    return SIDES[int(relationTo(uid))];
}

// The special menu of bare land takes both the setting and a rank of 4 or 5 in the alliance.
static std::string spaceKey() {
    const int rank = proxy::unionMemberProxy.getRank();
    return config::settings.OPEN_TERRITORY && (rank == 4 || rank == 5) ? "space_r45" : "space";
}

static std::string castleKey(const MapObject& castle) {
    // Comes first, so that raiders are not sorted by whose side they are on.
    if (castle.code == MapObject::RAIDERS) return "castle_resource";
    // The second castle menu is for a stranger's castle, and just while the player has an
    // alliance.
    const bool canRally = relationTo(castle.uid) == Relation::Other && userProxy.getGuildInfo();
    return sideOf(castle.uid) + (canRally ? "castle2" : "castle");
}

// What the own alliance builds has a menu of its own while the player's troops are at it.
static std::string buildingKey(const MapObject& building) {
    auto* march = proxy::marchProxy.getMyAction(building.x, building.y);
    const std::string at = march ? march->state : "";
    // Gives the ending while the player's march is in one of the two states. `other` is "" by
    // default, and so is `at` when there is no march; without the check for empty these two would
    // match and the ending would appear with no troops there.
    auto during = [&](const char* state, const char* suffix, const char* other = "") {
        return !at.empty() && (at == state || at == other) ? suffix : "";
    };
    // The player's guildId is tested first, so two missing ids don't make a building his own.
    const bool isOwn = userProxy.guildId && building.guildId == userProxy.guildId, isBegun = building.state <= 1;

    if (building.type == MapObject::fortress) {
        constexpr int RUINED = 3;
        if (!isOwn && building.state == RUINED) return "user_fortress_destroyed";
        if (!isOwn) return std::string("user_fortress") + during("work", "_attacking", "guildDestroy");
        // States come in groups that share a menu. An own fortress in state 4 with a march in
        // "repairing" gives "my_fortress_destroyed_repairing"; with no march there it is
        // "my_fortress_destroyed".
        switch (building.state) {
            case 0:
            case 1: return std::string("my_fortress_uncomplete") + during("guildBuild", "_building");
            case 2:
            case 5: return std::string("my_fortress_complete") + during("work", "_garrison", "guildGuard");
            case 3:
            case 4: return std::string("my_fortress_destroyed") + during("guildBuild", "_repairing", "repairing");
            case 6: return "my_fortress_destroying";
        }
        // A state outside 0 to 6 gets the empty key, which means no menu.
        return {};
    }
    if (building.type == MapObject::mine) {
        if (!isOwn) return "user_mine";
        if (isBegun) return std::string("my_mine_uncomplete") + during("guildBuild", "_building");
        // Troops that are still on their way to a finished mine count as collecting too.
        return std::string("my_mine_complete") + (at == "work" || at == "go" ? "_collecting" : "");
    }
    // Of the remaining alliance buildings just the snowman has a menu.
    if (building.code != territory::SNOWMAN) return {};
    if (!isOwn) return "user_snowBuild";
    if (isBegun) return std::string("my_snowBuild_uncomplete") + during("guildBuild", "_building");
    return std::string("my_snowBuild_complete") + during("explore", "_exploring");
}

static std::string palaceKey() {
    auto& palace = palaceOnMap();
    // The order matters: the first that holds wins, so who sits in the palace counts just when it
    // is open, not at peace and not empty.
    if (!palace.isOpen()) return "palace_notopen";
    if (palace.isPeace()) return "palace_peace";
    if (palace.isEmpty()) return "palace_empty";
    return palace.isSelf() ? "palace_self" : "palace_enemy";
}

static std::string trebuchetKey(const MapObject& trebuchet) {
    switch (trebuchet.state) {
        case 0: return "trebuchet_peace";
        case 1: return "trebuchet_empty";
        case 2: {
            // The occupier is read from the object's text in this state alone, as the other two
            // menus don't depend on him.
            const bool isOwn = isOwnSide(read<Occupier>(trebuchet.occupyInfo).occupyId, trebuchet.guildId);
            return isOwn ? "trebuchet_self" : "trebuchet_enemy";
        }
    }
    return {};
}

static std::string honorCityKey(const MapObject& object) {
    citiesOnMap().getData();  // asks for it when nobody has
    auto* city = citiesOnMap().getCity(object.x, object.y);
    // Until the data has arrived no city is found and the tile has no menu.
    if (!city) return {};
    switch (city->state) {
        case 0: return "spa_peace";
        case 1:
            if (city->occupyId.empty()) return "spa_fight_noper";
            return isOwnSide(city->occupyId, city->guildId) ? "spa_fight_myself" : "spa_fight_enemy";
        case 2: return "spa_income";
    }
    return {};
}

static std::string resourceSound(int code) {
    static const std::map<int, std::string> sounds = {{resource::food.field, "sound12"},
        {resource::wood.field, "sound10"}, {resource::iron.field, "sound11"}, {resource::silver.field, "sound9"},
        {resource::gold.field, "sound31"}};
    auto sound = sounds.find(code);
    return sound == sounds.end() ? "" : sound->second;
}

static TileTarget palace() {
    // Built from the constant rather than from a map object, so it works for tiles around the
    // palace where no object is found.
    return {PALACE, palaceKey(), {.x = PALACE.x, .y = PALACE.y, .size = 2, .type = MapObject::palace}};
}

static std::string keyOf(const MapObject& object) {
    switch (object.type) {
        // A field without a uid is held by nobody and gets the plain key.
        case MapObject::resource: return object.uid.empty() ? "resource" : sideOf(object.uid) + "resource";
        case MapObject::castle: return castleKey(object);
        case MapObject::camp: return sideOf(object.uid) + "camp";
        case MapObject::fortress:
        case MapObject::mine:
        case MapObject::allianceBuilding: return buildingKey(object);
        case MapObject::trebuchet: return trebuchetKey(object);
        case MapObject::honorCity: return honorCityKey(object);
    }
    return objectKind(object.type).menu;
}

static TileTarget targetOn(const MapObject& object) {
    if (object.type == MapObject::palace) return palace();
    const bool isField = object.type == MapObject::resource;
    // The tile is the object's own and not the one tapped, so marches go to where it really
    // stands.
    return {{object.x, object.y}, keyOf(object), object,
        isField ? resourceSound(object.code) : objectKind(object.type).sound};
}

// These never move, and their pictures reach over the tiles around them.
static std::optional<TileTarget> placeAt(Tile tile) {
    // Tests a square around the place. With 2 the palace answers from 597 to 601 on both axes;
    // with 1 an honor city covers 3 by 3 tiles.
    auto reaches = [tile](Tile place, int far) {
        return std::abs(tile.x - place.x) <= far && std::abs(tile.y - place.y) <= far;
    };
    if (reaches(PALACE, 2)) return palace();
    for (auto& [index, x, y, name, key] : config::honorCities)
        if (reaches({x, y}, 1)) return targetOn({.x = x, .y = y, .size = 2, .type = MapObject::honorCity});
    return {};
}

TileTarget emptyKingdomTile(Tile tile) {
    // Large places are tried first; what is left is bare land with an object of type 0.
    return placeAt(tile).value_or(TileTarget{tile, spaceKey(), {}, objectKind(0).sound});
}

TileTarget targetAt(const World& world, Tile tile) {
    // A known object wins over the land. Without one, a tile on the map is left to the kind of
    // world, and a tile off the map gets the empty key.
    if (const MapObject* object = proxy::worldProxy.getObject(tile.x, tile.y)) return targetOn(*object);
    return world.map.land.holds(tile.x, tile.y) ? world.kind.emptyTile(tile) : TileTarget{tile, ""};
}
