/*
 * Counts soldiers and traps in the city in one map by code, where isTrap tells the two apart.
 * Replies set the counts through updateArmy and updateTraps, while pushes of the player's own
 * marches take off those who leave with go and add those who return with back. The rest lists and
 * sums what the map holds, or works out from buildings, bonuses and the leading hero how many
 * soldiers can be trained or sent.
 */
#include "model/army.h"

#include "model/buff.h"
#include "model/building.h"
#include "model/hero.h"
#include "model/march.h"
#include "model/stateobject.h"
#include "model/user.h"
#include "rules/marching.h"
#include "rules/training.h"

template ArmsProxy& stateObject<ArmsProxy>();
template TrainProxy& stateObject<TrainProxy>();

using proxy::armsProxy;

static const ReplyKey keys[] = {
    {"army", [](const Value& counts) { armsProxy.updateArmy(counts); }},
    {"traps", [](const Value& counts) { armsProxy.updateTraps(counts); }},
    {"armyMarshallings", [](const Value& formations) { armsProxy.setArmyMarshallings(formations); }},
};

static const PushCommand pushes[] = {
    {Push::march,
        [](const Value& march) {
            // Marches of other players are pushed too and must not touch these counts.
            if (!march["uid"] || march["uid"].text() != UserProxy::uid) return;
            std::string state = march["state"].text();
            Value army = Value::parse(march["army"].view());
            const int64_t type = march["type"].num();
            const bool isRally = type == March::rally || (type == March::palace && march["massActionId"].num());
            const bool starts = !isRally && !march["preSpeedUpTime"].num();  // of a rally they left when it gathered
            // Troops may be taken off only once for each march. Those of a rally leave at "mass",
            // so its later "go" is passed over, and so is a "go" with preSpeedUpTime. If 500 of
            // 800 leave, a second subtraction would give -200 in place of 300.
            if (state == "mass" || (state == "go" && starts)) armsProxy.go(army);
            if (state == "returned") armsProxy.back(army);
        }},
};

// Sets each count and does not add to it; codes that counts leaves out keep their number.
static void merge(ArmsCounts& arms, const Value& counts) {
    for (auto [code, count] : counts.members()) arms[int(toNumber(code))] = count.num();
}

void ArmsProxy::setData(const Value& army, const Value& traps) {
    arms.clear();
    merge(arms, army);
    merge(arms, traps);
}

void ArmsProxy::updateArmy(const Value& counts) {
    if (!counts) return;
    ArmsCounts army;
    merge(army, counts);
    bool withTraps = std::any_of(army.begin(), army.end(), [](auto& each) { return isTrap(each.first); });
    std::erase_if(arms, [&](auto& each) { return withTraps || !isTrap(each.first); });
    // This moves over only codes that arms lacks. The line above has erased each kind that army
    // can contain, so none stays behind.
    arms.merge(army);
}

void ArmsProxy::updateTraps(const Value& counts) {
    // The old traps go first, so a kind missing from the counts is gone and does not keep its old
    // number.
    std::erase_if(arms, [](auto& each) { return isTrap(each.first); });
    merge(arms, counts);
}

void ArmsProxy::setInformation(const Value& reply) {
    applyReply(reply);
    totalArmyNum = reply["totalArmyNum"].num();
    totalNumOfActions = int(reply["totalNumOfActions"].num());
    totalConsumeRate = reply["totalConsumeRate"].num();
}

void ArmsProxy::go(const Value& counts) {
    for (auto [code, count] : counts.members()) arms[int(toNumber(code))] -= count.num();
}

void ArmsProxy::back(const Value& counts) {
    for (auto [code, count] : counts.members()) arms[int(toNumber(code))] += count.num();
}

void ArmsProxy::lose(int armsCode, int64_t count) {
    // A code that is not held is passed over, so no entry with a negative count arises from it.
    if (auto held = arms.find(armsCode); held != arms.end()) held->second -= count;
}

int64_t ArmsProxy::getArmsHave(int armsCode) const {
    auto held = arms.find(armsCode);
    return held == arms.end() ? 0 : held->second;
}

static std::vector<Troops> select(const ArmsCounts& arms, bool traps) {
    std::vector<Troops> chosen;
    // A kind stays in the map after its last soldier has left, so counts of 0 are filtered out
    // here.
    for (auto& [code, count] : arms)
        if (count > 0 && isTrap(code) == traps) chosen.push_back({code, count});
    return chosen;
}

static int64_t total(const ArmsCounts& arms, bool traps) {
    int64_t sum = 0;
    for (auto& [code, count] : arms)
        if (isTrap(code) == traps) sum += count;
    return sum;
}

std::vector<Troops> ArmsProxy::getAvailableArms() const { return select(arms, false); }

std::vector<Troops> ArmsProxy::getAvailableTraps() const {
    auto traps = select(arms, true);
    std::reverse(traps.begin(), traps.end());
    return traps;
}

int64_t ArmsProxy::getAvailableArmsTotalNum() const { return total(arms, false); }
int64_t ArmsProxy::getAvailableTrapsTotalNum() const { return total(arms, true); }

int TrainProxy::getMaxCapacity() const {
    return training::places(proxy::buildingProxy.levelsOf(building::tent), buffOf);
}

// Of traps there are three kinds; only the third looks different at each rank.
TrainProxy::ArmsImage TrainProxy::getArmsImage(int armsCode) {
    std::string icon = "icon/army_", code = std::to_string(armsCode);
    if (!isTrap(armsCode)) return {icon + code, "army/" + code + ".png"};
    // The last two digits are the rank. Ranks not divisible by 3 share the picture of rank 1 or 2:
    // 7 % 3 is 1, so a code ending in 07 takes the icon of the one ending in 01, while 03, 06 and
    // 09 each have their own.
    int rank = armsCode % 100;
    icon += std::to_string(rank % 3 ? armsCode - rank + rank % 3 : armsCode);
    return {icon, icon + "_icon1.png"};
}

static Buffs leading(int heroCode) {
    // Code 0 and a hero who is not found both give empty bonuses, so the callers then count with
    // the lord's alone.
    const Hero* hero = heroCode ? proxy::heroProxy.getHeroByName(heroCode) : nullptr;
    return hero ? heroes::leading(hero->stats()) : Buffs{};
}

int64_t marchCapacity(int heroCode) {
    return marching::room(proxy::buildingProxy.getLevel(building::square), buffOf, leading(heroCode));
}

Buff marchBuff(int heroCode) { return joined(buffOf, leading(heroCode)); }
