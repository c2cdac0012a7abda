#include "server/kept.h"

#include "server/kingdom/kingdoms.h"
#include "server/kingdom/strongholds.h"
#include "tables/buildings.h"
#include "tables/goods.h"

namespace server {

static bool hasCastle(const Value& player) {
    for (auto [id, each] : player["buildings"].members())
        if (each["code"].num() == building::castle && each["level"].num() > 0) return true;
    return false;
}

static bool isKnown(const Value& world, std::string_view uid) {
    auto lives = [uid](const Value& realm) { return realm["lords"][uid]["lastLoadTime"].num() > 0; };
    if (lives(world["realm"])) return true;
    for (auto [number, realm] : world["farKingdoms"].members())
        if (lives(realm)) return true;
    return false;
}

bool canBeEntered(const Value& world) {
    if (!world["players"].isMap()) return false;
    for (auto [uid, player] : world["players"].members()) {
        if (!isKnown(world, uid) || player["uid"].view() != uid || !player["defenseValue"] || !hasCastle(player))
            return false;
    }
    return true;
}

static void limit(Counts& counts, int64_t most) {
    std::erase_if(counts, [](auto& each) { return each.second <= 0; });
    for (auto& [code, count] : counts) count = std::min(count, most);
}

static void keepWithinBounds(Player& player) {
    constexpr int CRYSTAL = 21;
    constexpr int64_t SOLDIERS = 100'000'000, ITEMS = 1'000'000, CRYSTALS = 1000;  // of a kind
    for (auto& [id, building] : player.buildings) building.level = std::clamp(building.level, 0, topLevel);
    for (Counts* troops : {&player.army, &player.traps, &player.wounded, &player.brokenTraps, &player.treatArmy})
        limit(*troops, SOLDIERS);
    limit(player.tools, ITEMS);
    for (auto& [code, count] : player.tools)  // each becomes a record of its own
        if (config::tempGoods[code].type == CRYSTAL) count = std::min(count, CRYSTALS);
    std::erase_if(player.equips, [](auto& each) { return !config::DB_tempEquips.find(each.second.code); });
}

void keepWithinBounds(std::map<std::string, Player>& players) {
    for (auto& [uid, player] : players) keepWithinBounds(player);
    for (auto& [number, realm] : farKingdoms()) enterKingdom(number), mendStrongholds();
    enterKingdom(1);
    mendStrongholds();
}

}  // namespace server
