#include "model/army.h"

#include "model/buff.h"
#include "model/building.h"
#include "model/hero.h"
#include "model/notices.h"
#include "model/stateobject.h"
#include "model/user.h"
#include "tables/city.h"

template ArmsProxy& stateObject<ArmsProxy>();
template TrainProxy& stateObject<TrainProxy>();

using proxy::armsProxy;

static const ReplyKey keys[] = {
    {"army", [](const Value& counts) { armsProxy.updateArmy(counts); }},
    {"traps", [](const Value& counts) { armsProxy.updateTraps(counts); }},
    {"armyMarshallings", [](const Value& formations) { armsProxy.setArmyMarshallings(formations); }},
};

static const PushCommand pushes[] = {
    {12002,
        [](const Value& march) {
            constexpr int joinsRally = 9;
            if (!march["uid"] || march["uid"].text() != UserProxy::uid) return;
            std::string state = march["state"].text();
            Value army = Value::parse(march["army"].view());
            bool starts = march["type"].num() != joinsRally && !march["preSpeedUpTime"].num();
            if (state == "mass" || (state == "go" && starts)) armsProxy.go(army);
            if (state == "returned") armsProxy.back(army);
        }},
    {20013, [](const Value& body) {}},
};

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
    arms.merge(army);
}

void ArmsProxy::updateTraps(const Value& counts) { merge(arms, counts); }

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

void ArmsProxy::reduceDenfenseArmyInCity(int armsCode, int64_t count) {
    if (auto held = arms.find(armsCode); held != arms.end()) held->second -= count;
}

int64_t ArmsProxy::getArmsHave(int armsCode) const {
    auto held = arms.find(armsCode);
    return held == arms.end() ? 0 : held->second;
}

static std::vector<Troops> select(const ArmsCounts& arms, bool traps) {
    std::vector<Troops> chosen;
    for (auto& [code, count] : arms)
        if (count && isTrap(code) == traps) chosen.push_back({code, count});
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
    int capacity = 10 + int(proxy::buffProxy.getBuff(buff::trainingPlaces));
    for (auto* tent : proxy::buildingProxy.getBuildingByCodeList(building::tent))
        capacity += config::tempBuilding[building::tent].figure(tent->level, 2);
    return capacity;
}

double TrainProxy::getTrainingSpeedFromTents() const {
    int percent = 0;
    for (auto* tent : proxy::buildingProxy.getBuildingByCodeList(building::tent))
        percent += config::tempBuilding[building::tent].codeFigure(tent->level, 2);
    return percent / 100.0;
}

// Of traps there are three kinds; only the third looks different at each rank.
TrainProxy::ArmsImage TrainProxy::getArmsImage(int armsCode) {
    std::string icon = "icon/army_", code = std::to_string(armsCode);
    if (!isTrap(armsCode)) return {icon + code, "army/" + code + ".png"};
    int rank = armsCode % 100;
    icon += std::to_string(rank % 3 ? armsCode - rank + rank % 3 : armsCode);
    return {icon, icon + "_icon1.png"};
}

int64_t marchCapacity(int heroCode) {
    constexpr int BUFF = buff::marchTroops, SHARE_BUFF = buff::marchShare, WITHOUT_SQUARE = 1000;
    constexpr int OPENS_AT[] = {1, 60, 100};  // the hero's skills, by his level
    const int square = proxy::buildingProxy.getLevel(building::square);
    const int base = square ? config::tempBuilding[building::square].codeFigure(square) : WITHOUT_SQUARE;
    auto most = int64_t((base + proxy::buffProxy.getBuff(BUFF)) * (1 + proxy::buffProxy.getBuff(SHARE_BUFF)) + 1e-6);
    const Hero* hero = heroCode ? proxy::heroProxy.getHeroByName(heroCode) : nullptr;
    if (!hero) return most;
    const auto skills = proxy::heroProxy.getHeroSkillBuff(hero->code);
    for (size_t i = 0; i < skills.size() && hero->level >= OPENS_AT[i]; ++i)
        for (auto [buff, value] : skills[i])
            if (buff == BUFF) most += int64_t(value);
    return most;
}
