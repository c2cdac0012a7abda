/*
 * Keeps the fortresses of the map and tells where and when the alliance can build. They are held
 * by castle id, and a second index by tile points into that store, so the two have to change
 * together: add and removeFortress see to that for single ones, while setFortresses and clear
 * empty both. Until a full list has arrived, single records are ignored. Whether a fortress is the
 * alliance's own is decided at each question from the player's present guildId.
 */
#include "model/territory.h"

#include "model/alliance.h"
#include "model/stateobject.h"
#include "model/user.h"
#include "model/world.h"

template TerritoryProxy& stateObject<TerritoryProxy>();

using proxy::userProxy;

int territory::name(int code) {
    static const std::map<int, int> NAMES = {{FORTRESS, 4300030}, {FARM, 4300014}, {SAWMILL, 4300015},
        {IRON_MINE, 4300016}, {SILVER_MINE, 4300017}, {SNOWMAN, 109103}};
    auto found = NAMES.find(code);
    return found == NAMES.end() ? 0 : found->second;
}

int territory::stateText(int code, int state) {
    switch (state) {
        case 0: return 172025;
        case 1: return 4300035;
        case 2: return code == FORTRESS ? 4300036 : code == SNOWMAN ? 4300139 : 4300126;
        case 3: return code == FORTRESS ? 4300039 : 108735;
        case 4: return 4300041;
        case 5: return 4300037;
        case 6: return 4300038;
    }
    return 0;
}

void TerritoryProxy::setFortresses(const Value& flatList) {
    known = true;
    fortresses.clear();
    byTile.clear();
    constexpr size_t values = Fortress::fieldNames().size();
    // Each step takes as many values as a Fortress has fields, so an incomplete record at the end
    // is left out.
    for (FlatList list(flatList); list.has(values);) add(list.record<Fortress>());
}

void TerritoryProxy::clear() {
    known = false;
    fortresses.clear();
    byTile.clear();
    mine = snowman = {};
}

void TerritoryProxy::addFortress(const Value& record) {
    if (known) add(read<Fortress>(record));
}

// A record without a valid tile is turned away before anything changes, so an earlier one of the
// same id stays. Otherwise the old record goes first, together with its tile: a fortress that
// moves from 10, 10 to 12, 10 leaves nothing behind at 10, 10.
void TerritoryProxy::add(Fortress fortress) {
    if (!isTile(fortress.posX, fortress.posY)) return log("The fortress {} stands nowhere", fortress.castleId);
    removeFortress(fortress.castleId);
    Fortress& held = fortresses[fortress.castleId] = std::move(fortress);
    byTile[tileKey(held.posX, held.posY)] = &held;
}

void TerritoryProxy::removeFortress(int64_t castleId) {
    auto gone = fortresses.find(castleId);
    if (gone == fortresses.end()) return;
    // The tile has to go first, as its key is read from the record that the next line destroys.
    byTile.erase(tileKey(gone->second.posX, gone->second.posY));
    fortresses.erase(gone);
}

const Fortress* TerritoryProxy::getFortress(int64_t castleId) const {
    auto found = fortresses.find(castleId);
    return found == fortresses.end() ? nullptr : &found->second;
}

// Without the first check, a player in no alliance would own the fortresses that have an equally
// empty guildId.
static bool isOwn(const Fortress& fortress) { return userProxy.guildId && fortress.guildId == userProxy.guildId; }

std::vector<const Fortress*> TerritoryProxy::getAllianceFortresses() const {
    std::vector<const Fortress*> own;
    for (auto& [id, each] : fortresses)
        if (isOwn(each)) own.push_back(&each);
    std::ranges::stable_sort(own, {}, &Fortress::serialNum);  // as the map counts them
    return own;
}

bool TerritoryProxy::isAllianceFortress(int x, int y) const {
    auto found = byTile.find(tileKey(x, y));
    return found != byTile.end() && isOwn(*found->second);
}

// A fortress of any alliance blocks the tile, but only when it is near in both directions: if
// affectRange were 10, one at a distance of 9 and 9 would block, one at 9 and 10 would not.
bool TerritoryProxy::buildFortressAvailable(int x, int y) const {
    return std::none_of(fortresses.begin(), fortresses.end(), [&](auto& each) {
        return std::abs(each.second.posX - x) < affectRange && std::abs(each.second.posY - y) < affectRange;
    });
}

bool TerritoryProxy::canBuildMine() const {
    auto own = getAllianceFortresses();
    return !mine.code && std::any_of(own.begin(), own.end(), [](auto* each) { return each->state > 1; });
}

// The conditions are returned whether met or not: 30 members of 25 and a power of 900 of 1000 give
// false along with both pairs.
static BuildCheck check(std::vector<BuildCheck::Condition> conditions) {
    bool met = std::all_of(
        conditions.begin(), conditions.end(), [](auto& each) { return each.currentValue >= each.totalValue; });
    return {met, std::move(conditions)};
}

BuildCheck TerritoryProxy::canBuildFortress(int level) const {
    auto& members = proxy::unionMemberProxy;
    auto& row = config::tempAllianceBuilding[level];
    std::vector<BuildCheck::Condition> conditions{
        {members.getMemberCount(), row.Persons}, {members.getAlliancePower(), row.totalforce}};
    // A row that asks for no techs gets no such condition, which keeps a need of 0 out of the
    // list.
    if (row.skillnumber) conditions.push_back({UnionTechProxy::getTechCount(), row.skillnumber});
    return check(std::move(conditions));
}

BuildCheck TerritoryProxy::canBuildSnowMan() const {
    auto& row = config::tempAllianceBuilding[AllianceBuildingRow::snowman];
    auto result = check({{proxy::unionMemberProxy.getMemberCount(), row.Persons},
        {userProxy.getGuildInfo()["guildSnowmanValue"].num(), row.totalforce}});
    // A snowman that already stands forbids another without showing up among the conditions, so
    // these can all be met while allowed is false.
    result.allowed = result.allowed && !snowman.code;
    return result;
}
