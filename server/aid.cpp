#include "server/aid.h"

#include "server/alliance.h"
#include "server/campaign.h"
#include "server/host.h"
#include "server/message.h"
#include "server/realm.h"
#include "tables/city.h"
#include "tables/realm.h"

namespace server {

static int64_t embassyRoom(int level) { return config::allianceHelpConfig[std::min(level, topLevel)].reinforcements; }

static int64_t soldiersOf(const Counts& army) {
    int64_t sum = 0;
    for (auto& [code, num] : army) sum += num;
    return sum;
}

static const Part<int> helpedBy("aidFrom");  // the alliance whose lords have sent theirs

// The two strongest of his alliance, as far as the embassy has room.
static void sendTroops(Player& player, const Alliance& alliance) {
    constexpr int SENDERS = 2;
    constexpr double SHARE = 0.2;
    std::vector<const Lord*> lords;
    for (auto& [uid, member] : alliance.members)
        if (const Lord& lord = realm().lords[uid]; !lord.isPlayer) lords.push_back(&lord);
    std::ranges::sort(lords, std::greater(), [](auto* lord) { return lord->force; });
    int64_t room = embassyRoom(player.levelOf(building::embassy));
    for (auto* lord : lords) {
        const Fighter host = hostOf(*lord, SHARE).fighters[0];
        if ((room -= soldiersOf(host.army)) < 0 || int(aidOf(player).size()) >= SENDERS) return;
        aidOf(player).push_back({{"actionId", 71 + int(aidOf(player).size())}, {"uid", lord->uid}, {"name", lord->name},
            {"image", lord->image}, {"head", lord->head}, {"force", lord->force}, {"army", toValue(host.army)},
            {"hero", {{"code", host.hero}, {"level", host.stats.level}}}});
    }
}

// Those who are no allies any more take their troops home.
static bool follow(Player& player) {
    auto& aid = aidOf(player);
    bool isChanged = std::erase_if(aid, [&](auto& each) { return !areAllies(player.uid, each["uid"].text()); }) > 0;
    const Alliance* alliance = allianceOf(player.uid);
    if (alliance && player.levelOf(building::embassy) && helpedBy(player) != alliance->id) {
        helpedBy(player) = alliance->id;
        if (aid.empty()) sendTroops(player, *alliance);
        isChanged = true;
    }
    return isChanged;
}
static const Beat beat(follow);

bool sendAidHome(Player& player, int64_t actionId) {
    return std::erase_if(aidOf(player), [actionId](auto& aid) { return aid["actionId"].num() == actionId; }) > 0;
}

static const Message getAid("Building_Get_Aid_Info", [](Player& player, const Value&) -> Value {
    follow(player);
    return {{"aidInfo", Value::list(aidOf(player))}};
});

// --- What members send each other

static const Message sendResources("Guild_Res_Help", [](Player& player, const Value& content) -> Value {
    demand(ownAlliance(player).members.contains(content["fid"].text()), Refusal::NoAlliance);
    const int market = player.levelOf(building::market);
    demand(market > 0, Refusal::Locked);
    const Costs sent{content["food"].num(), content["wood"].num(), content["iron"].num(), content["silver"].num()};
    demand(std::min({sent.food, sent.wood, sent.iron, sent.silver}) >= 0, "Nobody can send less than nothing");
    const int64_t weight = sent.food + sent.wood + 6 * sent.iron + 24 * sent.silver;
    demand(weight > 0 && weight <= config::tempBuilding[building::market].currentInfo.at(size_t(market) - 1)[0].value,
        Refusal::Resources);
    const Counts safe = safeStock(player.levelOf(building::storehouse)), held = stockOf(player);
    for (auto [field, amount] : Counts{{FOOD, sent.food}, {WOOD, sent.wood}, {IRON, sent.iron}, {SILVER, sent.silver}})
        demand(!amount || held.at(field) - safe.at(field) >= amount, Refusal::Resources);
    player.pay(sent);
    return player.stocks();
});

// The server's lords build one, too.
static int embassyOf(const Lord& lord) {
    constexpr int FIRST_WITH = 4;  // castle level
    return lord.castleLevel >= FIRST_WITH ? lord.castleLevel - 2 : 0;
}

// Those of other allies, and the player's own, also on the way.
static int64_t troopsAt(const Player& player, const Lord& lord) {
    int64_t troops = 0;
    for (auto& fighter : garrisonOf(lord).fighters)
        if (fighter.uid != lord.uid) troops += soldiersOf(fighter.army);
    for (auto& [id, march] : campaignOf(player).marches)
        if (march.type == Type::reinforce && march.state != "back" && march.target == lord.uid)
            troops += soldiersOf(march.army);
    return troops;
}

int64_t roomForAid(const Player& player, const Lord& lord) {
    return embassyRoom(embassyOf(lord)) - troopsAt(player, lord);
}

static const Message embassy("Guild_Get_BuildingLv", [](Player& player, const Value& content) -> Value {
    const auto lord = findLord(content["fid"].text());
    const bool isEmbassy = content["buildingCode"].num() == building::embassy;
    return {
        {"buildingLv", lord && isEmbassy ? embassyOf(*lord) : 0}, {"totalAidArmy", lord ? troopsAt(player, *lord) : 0}};
});

static const Message head("GetHeadByUid", [](Player&, const Value& content) -> Value {
    const auto lord = findLord(content["fUid"].text());
    return {{"fHead", lord ? lord->head : ""}};
});

}  // namespace server
