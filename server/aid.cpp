#include "server/aid.h"

#include "server/alliance.h"
#include "server/host.h"
#include "server/message.h"
#include "server/realm.h"
#include "tables/city.h"

namespace server {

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

static const Message embassy("Guild_Get_BuildingLv", [](Player&, const Value& content) -> Value {
    constexpr int FIRST_WITH = 4;  // castle level at which the server's lords have built one
    const auto lord = findLord(content["fid"].text());
    const int level = lord && lord->castleLevel >= FIRST_WITH ? lord->castleLevel - 2 : 0;
    return {
        {"buildingLv", content["buildingCode"].num() == building::embassy ? level : 0}, {"totalAidArmy", level * 600}};
});

static const Message head("GetHeadByUid", [](Player&, const Value& content) -> Value {
    const auto lord = findLord(content["fUid"].text());
    return {{"fHead", lord ? lord->head : ""}};
});

}  // namespace server
