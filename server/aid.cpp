/*
 * Looks after allied troops in the player's city, and checks what he may send to other members.
 * The troops are one list, aidOf: the aid beat removes those who are no allies any more and now
 * and then adds a helper, sendAidHome removes by actionId, and freePlaces counts what room is
 * left. For troops going the other way, canTakeIn weighs the player's own marches and an assumed
 * garrison against the ally's embassy. Resources leave his stocks only after every check has
 * passed.
 */
#include "server/aid.h"

#include "rules/gathering.h"
#include "rules/marching.h"
#include "rules/stores.h"
#include "server/alliance.h"
#include "server/campaign.h"
#include "server/host.h"
#include "server/message.h"
#include "server/realm.h"
#include "tables/city.h"

namespace server {

// The prepared troops are given only to a player who has both an alliance and an embassy;
// otherwise an empty Value is read.
std::vector<Value> firstAid(const Player& player, std::string_view) {
    const bool hasAllies = allianceIdOf(player.uid) && player.levelOf(building::embassy);
    return read<std::vector<Value>>(hasAllies ? fixedReply("Building_Get_Aid_Info")["aidInfo"] : Value());
}

bool sendAidHome(Player& player, int64_t actionId) {
    return std::erase_if(aidOf(player), [actionId](auto& aid) { return aid["actionId"].num() == actionId; }) > 0;
}

static const Message getAid("Building_Get_Aid_Info", [](Player& player, const Value&) -> Value {
    return {{"aidInfo", Value::list(aidOf(player))}};
});

// Room by embassy level and buffs, less every soldier in the list. It can fall below zero if the
// room shrinks while troops are there.
static int64_t freePlaces(const Player& player) {
    int64_t places = marching::alliedRoom(player.levelOf(building::embassy), player.buffs());
    for (Value each : aidOf(player))
        for (auto [code, num] : each["army"].members()) places -= num.num();
    return places;
}

// Of as many as he can spare, those who find a place.
static Value aidBy(const Lord& lord, int64_t actionId, int64_t places) {
    Fighter host = hostOf(lord, 0.3).fighters[0];
    int64_t soldiers = 0;
    for (auto& [code, num] : host.army) soldiers += num;
    // Scales all kinds by the same share: 900 and 300 soldiers with 400 places become 300 and 100.
    // Division rounds down, so they never take more than the places.
    if (soldiers > places)
        for (auto& [code, num] : host.army) num = num * places / soldiers;
    return {{"actionId", actionId}, {"uid", lord.uid}, {"name", lord.name}, {"image", lord.image}, {"head", lord.head},
        {"force", lord.force}, {"army", toValue(host.army)},
        {"hero", {{"code", host.hero}, {"level", host.stats.level}}}};
}

// Now and then another member fills places that are free. Who is no ally any more takes his troops home.
static const Beat aid([](Player& player) {
    constexpr int64_t PAUSE = 30 * 60'000, FEW = 100;
    static const Part<int64_t> lastTurn("aidTurn");
    auto& there = aidOf(player);
    const Alliance* alliance = allianceOf(player.uid);
    // Done before the test for an alliance, so the list is looked through for a player without one
    // too. isLeft reports the change even where no helper comes.
    const bool isLeft =
        std::erase_if(there, [&](auto& each) { return !areAllies(player.uid, each["uid"].text()); }) > 0;
    if (!alliance) return isLeft;
    // Time is cut into half hours, and exchange notes the present one at once, so helpers are
    // sought at most once in each. On the very first turn last is 0 and nobody comes yet.
    const int64_t turn = now() / PAUSE, last = std::exchange(lastTurn(player), turn);
    if (turn == last) return isLeft;
    const int64_t places = freePlaces(player);
    // Only lords led by the server help by themselves, and each has at most one entry in the list.
    auto isFree = [&](auto& member) {
        return !realm().lords[member.first].isPlayer &&
               std::ranges::none_of(there, [&](auto& each) { return each["uid"].view() == member.first; });
    };
    auto helper = std::ranges::find_if(alliance->members, isFree);
    if (!last || places < FEW || helper == alliance->members.end()) return isLeft;
    // New troops go to the end, so the last actionId plus one is the next; an empty list starts at
    // 1.
    there.push_back(
        aidBy(realm().lords[helper->first], there.empty() ? 1 : there.back()["actionId"].num() + 1, places));
    return true;
});

// --- What members send each other

static const Message sendResources("Guild_Res_Help", [](Player& player, const Value& content) -> Value {
    demand(ownAlliance(player).members.contains(content["fid"].text()), Refusal::NoAlliance);
    const int market = player.levelOf(building::market);
    demand(market > 0, Refusal::Locked);
    Costs sent;
    for (auto& each : COSTS) {
        sent.*each.amount = content[each.key].num();
        demand(sent.*each.amount >= 0, "Nobody can send less than nothing");
    }
    const int64_t weight = gathering::weightOf(sent);
    // The weight must be above zero, which refuses an empty load.
    demand(weight > 0 && weight <= stores::market(market, player.buffs()).load, Refusal::Resources);
    const Costs safe = stores::safe(player.levelOf(building::storehouse), player.buffs());
    // Only kinds that are sent are checked. Of 500 wood with 300 safe in the storehouse, 200 may
    // go.
    for (auto& each : COSTS)
        demand(
            !(sent.*each.amount) || player.*each.amount - safe.*each.amount >= sent.*each.amount, Refusal::Resources);
    player.pay(sent);
    return player.stocks();
});

static int embassyOf(const Lord& lord) {
    constexpr int FIRST_WITH = 4;  // castle level at which the server's lords have built one
    // Castle level 10 gives embassy level 8, level 4 gives 2, and below that there is none.
    return lord.castleLevel >= FIRST_WITH ? lord.castleLevel - 2 : 0;
}

// Others are there already; so may be some of the player's.
static int64_t alliedTroopsAt(const Player& player, const Lord& lord) {
    // The garrison of others is assumed, 600 to an embassy level: 4800 at level 8. The player's
    // marches add to it unless they are on the way back.
    int64_t troops = embassyOf(lord) * 600;
    for (auto& [id, march] : campaignOf(player).marches)
        if (march.type == Type::reinforce && march.target == lord.uid && march.state != "back")
            troops += soldiersOf(march);
    return troops;
}

bool canTakeIn(const Player& player, const Lord& lord, int64_t soldiers) {
    return alliedTroopsAt(player, lord) + soldiers <= marching::alliedRoom(embassyOf(lord), Buffs{});
}

static const Message embassy("Guild_Get_BuildingLv", [](Player& player, const Value& content) -> Value {
    // An unknown uid falls back to a default Lord, so the reply still has both fields.
    const Lord lord = findLord(content["fid"].text()).value_or(Lord{});
    return {{"buildingLv", content["buildingCode"].num() == building::embassy ? embassyOf(lord) : 0},
        {"totalAidArmy", alliedTroopsAt(player, lord)}};
});

static const Message head("GetHeadByUid", [](Player&, const Value& content) -> Value {
    const auto lord = findLord(content["fUid"].text());
    return {{"fHead", lord ? lord->head : ""}};
});

}  // namespace server
