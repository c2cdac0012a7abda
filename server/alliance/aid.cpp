/*
 * Looks after allied troops on both sides and carries resources between members. Troops in the
 * player's city are the list aidOf, which the aid beat clears and refills; his own troops at an
 * ally's are marches, which the follow beat keeps at the ally's castle. Resources sent to another
 * player wait as carts on that player's Lord until his unload beat takes them in, while a lord led
 * by the server answers with a letter at once. canTakeIn tells whether an ally's embassy has room
 * for more.
 */
#include "server/alliance/aid.h"

#include "rules/gathering.h"
#include "rules/marching.h"
#include "rules/stores.h"
#include "server/alliance/alliance.h"
#include "server/army/host.h"
#include "server/chat/chat.h"
#include "server/message.h"
#include "server/realm.h"
#include "server/world/campaign.h"
#include "tables/city.h"
#include "tables/resources.h"
#include "tables/text.h"

namespace server {

std::vector<Value> firstAid(const Player& player, std::string_view) {
    const bool hasAllies = allianceIdOf(player.uid) && player.levelOf(building::embassy);
    return read<std::vector<Value>>(hasAllies ? fixedReply("Building_Get_Aid_Info")["aidInfo"] : Value());
}

// Removes by actionId and tells whether there was such an entry; false means that the id belongs
// to no ally's troops here.
bool sendAidHome(Player& player, int64_t actionId) {
    return std::erase_if(aidOf(player), [actionId](auto& aid) { return aid["actionId"].num() == actionId; }) > 0;
}

static const Message getAid("Building_Get_Aid_Info", [](Player& player, const Value&) -> Value {
    return {{"aidInfo", Value::list(aidOf(player))}};
});

static int64_t soldiersOf(const Value& aid) {
    int64_t soldiers = 0;
    for (auto [code, num] : aid["army"].members()) soldiers += num.num();
    return soldiers;
}
// Can fall below zero if the room shrinks while troops are there; the aid beat then finds too few
// places and adds nobody.
static int64_t freePlaces(const Player& player) {
    int64_t places = marching::alliedRoom(player.levelOf(building::embassy), player.buffs());
    for (auto& each : aidOf(player)) places -= soldiersOf(each);
    return places;
}

// Of as many as he can spare, those who find a place.
static Value aidBy(const Lord& lord, int64_t actionId, int64_t places) {
    Fighter host = hostOf(lord, 0.3).fighters[0];
    int64_t soldiers = 0;
    for (auto& [code, num] : host.army) soldiers += num;
    // Scales all kinds by the same share, rounding down: 50 and 150 soldiers with 100 places
    // become 25 and 75.
    if (soldiers > places)
        for (auto& [code, num] : host.army) num = num * places / soldiers;
    return {{"actionId", actionId}, {"uid", lord.uid}, {"name", lord.name}, {"image", lord.image}, {"head", lord.head},
        {"force", lord.force}, {"army", toValue(host.army)},
        {"hero", {{"code", host.hero}, {"level", host.stats.level}}}};
}

// Compares what is left with what the lord could spare now, with no limit on places: if that is
// 2000, then 199 are spent and 200 stay. A lord who cannot be found counts as spent. INT64_MAX
// also keeps aidBy from scaling, where the product would overflow.
static bool isSpent(const Value& aid) {
    constexpr int64_t WORTH_STAYING = 10;  // percent of what he can spare
    const auto lord = findLord(aid["uid"].text());
    return !lord || soldiersOf(aid) * 100 < soldiersOf(aidBy(*lord, 0, INT64_MAX)) * WORTH_STAYING;
}

// Now and then another member fills places that are free. Who is no ally any more takes his troops home, and so does
// who has hardly any left; he may come again.
static const Beat aid([](Player& player) {
    constexpr int64_t PAUSE = 30 * MINUTE, FEW = 100;
    static const Part<int64_t> lastTurn("aidTurn");
    auto& there = aidOf(player);
    const Alliance* alliance = allianceOf(player.uid);
    // The turn is noted before the list is cleared, because the costlier test isSpent runs only
    // when a new half hour has begun. Allies are checked on every beat.
    const int64_t turn = now() / PAUSE, last = std::exchange(lastTurn(player), turn);
    const bool isLeft = std::erase_if(there, [&](auto& each) {
        return !areAllies(player.uid, each["uid"].text()) || (turn != last && isSpent(each));
    }) > 0;
    if (!alliance || turn == last) return isLeft;
    // Counted after the clearing, so places just given up are free again, and a lord just sent
    // home may be chosen anew.
    const int64_t places = freePlaces(player);
    auto isFree = [&](auto& member) {
        return !realm().lords[member.first].isPlayer &&
               std::ranges::none_of(there, [&](auto& each) { return each["uid"].view() == member.first; });
    };
    auto helper = std::ranges::find_if(alliance->members, isFree);
    // A last of 0 means the first turn, when nobody comes yet.
    if (!last || places < FEW || helper == alliance->members.end()) return isLeft;
    // Entries are appended, so the last actionId plus one is the next, and an empty list starts at
    // 1.
    there.push_back(
        aidBy(realm().lords[helper->first], there.empty() ? 1 : there.back()["actionId"].num() + 1, places));
    return true;
});

// The player's troops at an ally's go where he moves his castle.
static const Beat follow([](Player& player) {
    // The beat reports a change only if it pushed a march, which the number of pushes shows.
    const size_t pushed = player.pushes.size();
    for (auto& [id, march] : campaignOf(player).marches) {
        // Sought with find, since [] would add a lord for a target that is none. Only marches in
        // state "aid" are moved; those under way keep their goal.
        auto host = realm().lords.find(march.target);
        if (march.state != "aid" || host == realm().lords.end()) continue;
        const Lord& ally = host->second;
        if (march.x == ally.x && march.y == ally.y) continue;
        march.x = ally.x, march.y = ally.y;
        player.push(Push::march, record(march));
    }
    return player.pushes.size() > pushed;
});

// --- What members send each other

namespace {
// One load on its way to a player. The goods are those left after the tax, so unload adds them as
// they are.
struct Carts {
    std::string from;  // his uid
    Costs goods;
    FIELDS(from, goods)
};
}  // namespace
static const Part<std::vector<Carts>, Lord> cartsFor("carts");  // a player, until he looks

// The writer signs the letter and the sender is named in its text. They differ when a lord led by
// the server thanks the player: the member writes, and the text names the player. Kinds of which
// nothing was sent are left out.
static void tellOfCarts(Player& player, const Lord& writer, const std::string& sender, const Costs& goods) {
    constexpr int ABOUT = 6530045;
    std::string list;
    for (auto& each : COSTS)
        if (const int64_t amount = goods.*each.amount)
            list += fmt::format("{}{} {}", list.empty() ? "" : ", ", text(each.name), number_format(amount));
    writeLetter(player, writer, text(ABOUT, sender, list));
}

static const Beat unload([](Player& player) {
    // Takes the carts and leaves an empty list in one step, so no load is gained twice.
    const auto carts = std::exchange(cartsFor(realm().lords[player.uid]), {});
    for (auto& [from, goods] : carts) {
        player.gain(goods);
        // The goods are gained even if the sender can no longer be found; only the letter is
        // dropped.
        if (const auto sender = findLord(from)) tellOfCarts(player, *sender, sender->name, goods);
    }
    if (!carts.empty()) player.push(Push::stocks, {{"resource", player.stocks()}});
    return !carts.empty();
});

static const Message sendResources("Guild_Res_Help", [](Player& player, const Value& content) -> Value {
    const std::string uid = content["fid"].text();
    demand(ownAlliance(player).members.contains(uid) && uid != player.uid, Refusal::NoAlliance);
    const int level = player.levelOf(building::market);
    demand(level > 0, Refusal::Locked);
    const stores::Market market = stores::market(level, player.buffs());
    // The player pays sent, and the member gets taxed: 1000 at a tax of 15 arrive as 850.
    Costs sent, taxed;
    for (auto& each : COSTS) {
        const int64_t amount = sent.*each.amount = content[each.key].num();
        // Each amount is held to the load before it is multiplied or weighed, which keeps those
        // sums small and refuses negative amounts.
        demand(amount >= 0 && amount <= market.load, "Nobody can send so much");
        taxed.*each.amount = std::llround(double(amount * (100 - market.tax)) / 100);
    }
    // The load is measured by the whole amount, before the tax. A weight of zero is an empty cart
    // and is refused.
    const int64_t weight = gathering::weightOf(sent);
    demand(weight > 0 && weight <= market.load, Refusal::Resources);
    const Costs safe = stores::safe(player.levelOf(building::storehouse), player.buffs());
    // What the storehouse keeps safe cannot be sent. Kinds of which nothing is sent are not
    // checked, so having less than the safe amount of them does no harm.
    for (auto& each : COSTS)
        demand(
            !(sent.*each.amount) || player.*each.amount - safe.*each.amount >= sent.*each.amount, Refusal::Resources);
    // Paid only after the last demand, so a refusal costs nothing.
    player.pay(sent);
    Lord& member = realm().lords[uid];
    if (member.isPlayer) cartsFor(member).push_back({player.uid, taxed});
    else tellOfCarts(player, member, player.name, taxed);
    return player.stocks();
});

// The level is derived from the castle: level 12 gives 10, level 4 gives 2, level 3 gives 0.
static int embassyOf(const Lord& lord) {
    constexpr int FIRST_WITH = 4;  // castle level at which the server's lords have built one
    return lord.castleLevel >= FIRST_WITH ? lord.castleLevel - 2 : 0;
}

// Others are there already; so may be some of the player's.
static int64_t alliedTroopsAt(const Player& player, const Lord& lord) {
    // Counts 600 assumed soldiers to each embassy level, then the player's reinforcements for this
    // lord, those still on the way included. Marches going back no longer take up room.
    int64_t troops = embassyOf(lord) * 600;
    for (auto& [id, march] : campaignOf(player).marches)
        if (march.type == Type::reinforce && march.target == lord.uid && march.state != "back")
            troops += soldiersOf(march);
    return troops;
}

// The ally's room is taken without buffs; soldiers that fill it exactly are still let in.
bool canTakeIn(const Player& player, const Lord& lord, int64_t soldiers) {
    return alliedTroopsAt(player, lord) + soldiers <= marching::alliedRoom(embassyOf(lord), Buffs{});
}

static const Message embassy("Guild_Get_BuildingLv", [](Player& player, const Value& content) -> Value {
    const Lord lord = findLord(content["fid"].text()).value_or(Lord{});
    return {{"buildingLv", content["buildingCode"].num() == building::embassy ? embassyOf(lord) : 0},
        {"totalAidArmy", alliedTroopsAt(player, lord)}};
});

static const Message head("GetHeadByUid", [](Player&, const Value& content) -> Value {
    // An unknown uid gets an empty head rather than a refusal.
    const auto lord = findLord(content["fUid"].text());
    return {{"fHead", lord ? lord->head : ""}};
});

}  // namespace server
