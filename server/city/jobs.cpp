/*
 * Carries timed work in a building from order to end. The function give takes the costs and writes
 * the job, which gold then finishes at once or which sets the building to Working. It stays
 * Working until endJob is called after the job's end; speedUp only moves that end to now.
 */
#include "server/city/jobs.h"

#include "model/gold.h"
#include "rules/upgrade.h"

namespace server {

// With 1 ms left, (1 + 999) / 1000 gives 1, so 0 appears only when the end has come.
int64_t secondsLeft(int64_t end) { return std::max<int64_t>(0, (end - now() + 999) / 1000); }

int64_t freeSeconds(const Player& player) { return upgrade::freeSeconds(player.buffs()); }

Value give(
    Player& player, Building& building, const Value& content, const Order& order, const std::function<void()>& finish) {
    demand(building.level > 0 && building.status == Building::Idle, Refusal::AtWork);
    bool atOnce = content["isNow"].flag();
    int64_t paid = player.pay(order.costs, atOnce || content["usingGold"].flag());
    // Must be written before finish runs, which may read the job's code, as learn does.
    building.job = {now(), now() + order.seconds * 1000, order.code, order.num};
    if (atOnce) {
        int64_t price = GoldProxy::calculateGold(order.seconds);
        player.payGold(price);
        paid += price;
        building.job.end = now();
        finish();
    } else {
        building.status = Building::Working;
        building.canAskForHelp = true;
    }
    return join(join(player.stocks(), player.powers()), {{"building", building.record()}, {"needGold", paid}});
}

void speedUp(Player& player, Building& building) {
    demand(building.status == Building::Working, Refusal::NotYet);
    player.payGold(GoldProxy::calculateGold(secondsLeft(building.job.end)));
    building.job.end = now();
}

void endJob(Building& building) {
    demand(building.status == Building::Working && building.job.end <= now(), Refusal::NotYet);
    building.status = Building::Idle;
}

bool comesToCount(Building& building) {
    // The end is tested first, so asking too early leaves isCounted as it was.
    return building.job.end <= now() && !std::exchange(building.job.isCounted, true);
}

constexpr int64_t UNASKED = 10 * SECOND;
bool isOverdue(int64_t end) { return end + UNASKED <= now(); }

void tellEnds(const Player& player, Next& next) {
    // Each end counts twice: when it comes, and ten seconds later, when isOverdue first turns
    // true.
    auto meet = [&next](int64_t end) { next.meet(end), next.meet(end + UNASKED); };
    meet(player.treatEndTime);
    for (auto& [id, building] : player.buildings)
        for (int64_t end : {building.endUpgradeTime, building.endDestroyTime, building.job.end}) meet(end);
}

}  // namespace server
