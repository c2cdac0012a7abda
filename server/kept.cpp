/*
 * Judges a saved world and mends what can be mended. On the raw values, canBeEntered refuses a
 * world if a single player in it fails, and withinBounds puts zero for outsized whole numbers. On
 * loaded players, keepWithinBounds cuts their numbers to the limits here and in the tables. It
 * mends the kingdoms before it asks which one a player lives in, and leaves the first kingdom
 * entered.
 */
#include "server/kept.h"

#include "server/field/field.h"
#include "server/kingdom/kingdoms.h"
#include "server/kingdom/strongholds.h"
#include "server/message.h"
#include "tables/buildings.h"
#include "tables/goods.h"

namespace server {

static bool hasCastle(const Value& player) {
    for (auto [id, each] : player["buildings"].members())
        if (each["code"].num() == building::castle && read<int>(each["level"]) > 0) return true;
    return false;
}

static bool isKnown(const Value& world, std::string_view uid) {
    auto lives = [uid](const Value& realm) { return realm["lords"][uid]["lastLoadTime"].num() > 0; };
    if (lives(world["realm"])) return true;
    for (auto [number, realm] : world["farKingdoms"].members())
        if (lives(realm)) return true;
    return false;
}

static bool canBeEntered(const Value& world, std::string_view uid, const Value& player) {
    // A missing coordinate or defence reads as -1, so a player without a defence value is refused
    // while one at 0 passes.
    return player["uid"].view() == uid && isKnown(world, uid) && hasCastle(player) &&
           isPlace(int(player["x"].num(-1)), int(player["y"].num(-1))) && player["defenseValue"].num(-1) >= 0;
}

bool canBeEntered(const Value& world) {
    const Value& players = world["players"];
    if (!players.isMap() || !players.size()) return false;
    for (auto [uid, player] : players.members())
        if (!canBeEntered(world, uid, player)) return false;
    return true;
}

Value withinBounds(const Value& kept) {
    constexpr int64_t MOST = 100'000'000'000'000;  // a time in a thousand years; what it is multiplied by still fits
    return changed(kept, [](const Value& each) {
        // The bound itself is kept: 100'000'000'000'000 stays, one more becomes 0, and so does its
        // negative.
        return each.kind() == Value::Kind::Whole && std::abs(each.num(MOST + 1)) > MOST ? Value(0) : each;
    });
}

static void limit(Counts& counts, int64_t most) {
    // Counts of zero or less go first, so the loop below has but an upper bound to keep.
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
    for (auto& [code, level] : player.research)
        level = std::clamp<int64_t>(level, 0, config::tempCollegeBuff[code].maxLv);
    for (auto& [code, level] : player.talents)
        level = std::clamp<int64_t>(level, 0, config::tempLordScience[code].max_lv);
    // An item without a row in the table must be gone before the next loop, which reads its row.
    std::erase_if(player.equips, [](auto& each) { return !config::DB_tempEquips.find(each.second.code); });
    // If the row lists six powers, the quality ends between 0 and 5.
    for (auto& [id, equip] : player.equips)
        equip.quality = std::clamp(equip.quality, 0, int(equip.row().power.size()) - 1);
}

void keepWithinBounds(std::map<std::string, Player>& players) {
    mendKingdoms();
    for (auto& [uid, player] : players) {
        keepWithinBounds(player);
        if (!farKingdoms().contains(int(kingdomOf(player)))) kingdomOf(player) = 1;  // once there was but one
    }
    // mendStrongholds is given no kingdom, so each has to be entered first. The loop leaves the
    // last one at hand, hence the return to the first.
    for (const Realm* each : allKingdoms()) enterKingdom(each->kingdom), mendStrongholds();
    enterKingdom(1);
}

}  // namespace server
