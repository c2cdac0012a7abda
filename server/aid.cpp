#include "server/aid.h"

#include "server/message.h"
#include "server/realm.h"

namespace server {

Value aidOf(const Player& player) {
    const bool hasAllies = allianceIdOf(player.uid) && player.levelOf(building::embassy);
    if (Value kept = player.more["aid"]) return kept;
    return hasAllies ? fixedReply("Building_Get_Aid_Info")["aidInfo"] : Value::list({});
}

bool sendAidHome(Player& player, int64_t actionId) {
    std::vector<Value> others;
    const Value all = aidOf(player);
    for (Value aid : all)
        if (aid["actionId"].num() != actionId) others.push_back(aid);
    if (others.size() == all.size()) return false;
    player.remember("aid", Value::list(others));
    return true;
}

static const Message getAid("Building_Get_Aid_Info", [](Player& player, const Value&) -> Value {
    return {{"aidInfo", aidOf(player)}};
});

}  // namespace server
