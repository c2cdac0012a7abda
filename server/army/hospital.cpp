// The wounded: healing and dismissing them.
#include "model/gold.h"
#include "rules/healing.h"
#include "server/city/jobs.h"
#include "server/lord/missions.h"
#include "tables/war.h"

namespace server {

// Idle and working hospitals change together, since they share one batch of patients. One that is
// rising keeps its status, and rise() in city.cpp lets it join the others when it is done.
static void setHospitals(Player& player, int status) {
    for (auto& [id, building] : player.buildings)
        if (building.code == building::hospital && building.status != Building::Rising) {
            building.status = status;
            building.canAskForHelp = status == Building::Working;
        }
}

static Value reply(const Player& player) {
    return join(join(player.stocks(), player.powers()),
        join(player.hospital(), {{"army", toValue(player.army)}, {"buildings", player.buildingsRecord()}}));
}

// Sends the batch back to the army and ends the treatment. With an empty batch it only resets the
// times and the hospitals, so a second call adds no soldiers.
static void discharge(Player& player) {
    for (auto& [code, num] : player.treatArmy) {
        player.army[code] += num;
        player.did(Deed::Heal, 0, num);
        player.count("treatArmyNum", num);
    }
    player.treatArmy.clear();
    player.treatEndTime = player.treatBeginTime = now();
    setHospitals(player, Building::Idle);
}

static Counts takeWounded(Player& player, const Value& soldiers) {
    Counts taken = read<Counts>(soldiers);
    demand(!taken.empty(), "Nobody is named");
    for (auto& [code, num] : taken) take(player.wounded, code, num);
    return taken;
}

static const Message treat("Building_Firstaid_Treat", [](Player& player, const Value& content) -> Value {
    // There is one batch at a time: the assignment below would overwrite soldiers still under
    // treatment.
    demand(player.treatArmy.empty(), Refusal::AtWork);
    bool atOnce = content["isNow"].flag();
    player.treatArmy = takeWounded(player, content["soldiers"]);
    const Buff buff = player.buffs();
    player.pay(healing::costs(player.treatArmy, buff), atOnce || content["usingGold"].flag());
    const int64_t time = healing::seconds(player.treatArmy, buff);
    player.treatBeginTime = now();
    // The rules reckon in seconds, the clock in milliseconds: 90 seconds end 90000 after now.
    player.treatEndTime = now() + time * 1000;
    if (atOnce) {
        // Healing at once costs gold for the time on top of the costs paid above.
        player.payGold(GoldProxy::calculateGold(time));
        discharge(player);
    } else {
        setHospitals(player, Building::Working);
    }
    return reply(player);
});

static const Message complete("Building_Firstaid_Treat_Complete", [](Player& player, const Value&) -> Value {
    // If the beat below has already discharged the batch, the end time is in the past and this
    // still answers with the current state.
    demand(player.treatEndTime <= now(), Refusal::NotYet);
    discharge(player);
    return reply(player);
});
// Discharges a batch whose time is over without a request, and returns true only when it did so.
static const Beat unasked([](Player& player) {
    const bool isDone = !player.treatArmy.empty() && isOverdue(player.treatEndTime);
    if (isDone) discharge(player);
    return isDone;
});

static const Message hurry("Building_Firstaid_Treat_SpeedUp", [](Player& player, const Value&) -> Value {
    demand(!player.treatArmy.empty(), Refusal::NotYet);
    player.payGold(GoldProxy::calculateGold(secondsLeft(player.treatEndTime)));
    discharge(player);
    return reply(player);
});

static const Message dismiss("Building_Firstaid_Fire", [](Player& player, const Value& content) -> Value {
    Value soldiers = content["soldiers"];
    // Without a map of soldiers the request names a single kind by code and num.
    if (!soldiers) soldiers = Value::map({{content["code"].text(), content["num"]}});
    // What is taken from the wounded is dropped here, so these soldiers are gone.
    takeWounded(player, soldiers);
    return reply(player);
});

}  // namespace server
