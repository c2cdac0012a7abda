#include "model/territory.h"

#include "model/user.h"
#include "model/world.h"
#include "tables/realm.h"

using proxy::userProxy;

constexpr int snowmanRow = 21;

void TerritoryProxy::setFortresses(const Value& flatList) {
    known = true;
    fortresses.clear();
    byTile.clear();
    constexpr size_t values = std::tuple_size_v<decltype(std::declval<Fortress>().fields())>;
    for (FlatList list(flatList); list.has(values);) add(list.record<Fortress>());
}

void TerritoryProxy::addFortress(const Value& record) {
    if (known) add(read<Fortress>(record));
}

void TerritoryProxy::add(Fortress fortress) {
    if (!isTile(fortress.posX, fortress.posY)) return log("The fortress {} stands nowhere", fortress.castleId);
    removeFortress(fortress.castleId);
    Fortress& held = fortresses[fortress.castleId] = std::move(fortress);
    byTile[tileKey(held.posX, held.posY)] = &held;
}

void TerritoryProxy::removeFortress(int64_t castleId) {
    auto gone = fortresses.find(castleId);
    if (gone == fortresses.end()) return;
    byTile.erase(tileKey(gone->second.posX, gone->second.posY));
    fortresses.erase(gone);
}

const Fortress* TerritoryProxy::getFortress(int64_t castleId) const {
    auto found = fortresses.find(castleId);
    return found == fortresses.end() ? nullptr : &found->second;
}

static bool isOwn(const Fortress& fortress) {
    return userProxy.guildId && fortress.guildId == userProxy.guildId;
}

std::vector<const Fortress*> TerritoryProxy::getAllianceFortresses() const {
    std::vector<const Fortress*> own;
    for (auto& [id, each] : fortresses)
        if (isOwn(each)) own.push_back(&each);
    return own;
}

bool TerritoryProxy::isAllianceFortress(int x, int y) const {
    auto found = byTile.find(tileKey(x, y));
    return found != byTile.end() && isOwn(*found->second);
}

bool TerritoryProxy::buildFortressAvailable(int x, int y) const {
    return std::none_of(fortresses.begin(), fortresses.end(), [&](auto& each) {
        return std::abs(each.second.posX - x) < affectRange && std::abs(each.second.posY - y) < affectRange;
    });
}

bool TerritoryProxy::canBuildMine() const {
    auto own = getAllianceFortresses();
    return !mine.code && std::any_of(own.begin(), own.end(), [](auto* each) { return each->state > 1; });
}

static int64_t sum(const Value& records, std::string_view key) {
    int64_t sum = 0;
    for (Value each : records) sum += each[key].num();
    return sum;
}

static BuildCheck check(std::vector<BuildCheck::Condition> conditions) {
    bool met = std::all_of(conditions.begin(), conditions.end(),
                           [](auto& each) { return each.currentValue >= each.totalValue; });
    return {met, std::move(conditions)};
}

BuildCheck TerritoryProxy::canBuildFortress(int level) const {
    const Value& alliance = userProxy.getGuildInfo();
    auto& row = config::tempAllianceBuilding[level];
    std::vector<BuildCheck::Condition> conditions{{int64_t(alliance["members"].size()), row.Persons},
                                                  {sum(alliance["members"], "force"), row.totalforce}};
    if (row.skillnumber) conditions.push_back({sum(alliance["skill"], "level"), row.skillnumber});
    return check(std::move(conditions));
}

BuildCheck TerritoryProxy::canBuildSnowMan() const {
    const Value& alliance = userProxy.getGuildInfo();
    auto& row = config::tempAllianceBuilding[snowmanRow];
    auto result = check(
        {{int64_t(alliance["members"].size()), row.Persons}, {alliance["guildSnowmanValue"].num(), row.totalforce}});
    result.allowed = result.allowed && !snowman.code;
    return result;
}
