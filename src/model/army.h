// Soldiers and traps in the city, and how many can be trained at a time.
#pragma once
#include "model/state.h"
#include "rules/buff.h"
#include "tables/war.h"

struct Troops {
    int armsCode = 0;
    int64_t num = 0;
    bool operator==(const Troops&) const = default;
};

class ArmsProxy : public Owner {
public:
    void setData(const Value& army, const Value& traps);  // of the login
    // Replaces the soldiers, and the traps only if some are among the counts: many replies leave them out.
    void updateArmy(const Value& counts);
    void updateTraps(const Value& counts);
    void setInformation(const Value& reply);  // of GET_ARMY_AND_CONSUME_INFORMATION

    // They leave and come home; a march of the player does so by itself, with its push.
    void go(const Value& counts);
    void back(const Value& counts);
    void lose(int armsCode, int64_t count);

    int64_t getArmsHave(int armsCode) const;
    std::vector<Troops> getAvailableArms() const;   // soldiers, weakest first
    std::vector<Troops> getAvailableTraps() const;  // strongest first
    int64_t getAvailableArmsTotalNum() const;
    int64_t getAvailableTrapsTotalNum() const;

    int64_t getTotalArmyNum() const { return totalArmyNum; }  // with those on the march
    int getTotalNumOfActions() const { return totalNumOfActions; }
    int64_t getTotalConsumeRate() const { return totalConsumeRate; }  // food an hour

    void setArmyMarshallings(const Value& formations) { armyMarshallings = formations; }
    Value getArmyMarshalling(int slot) const { return armyMarshallings[std::to_string(slot)]; }  // 1 to 3

private:
    ArmsCounts arms;
    int64_t totalArmyNum = 0, totalConsumeRate = 0;
    int totalNumOfActions = 0;
    Value armyMarshallings;
};

// What a building's level trains stands in its row: config::tempBuilding[code].openTiers(level), defaultArms(level).
class TrainProxy : public Owner {
public:
    int getMaxCapacity() const;  // soldiers an order

    struct ArmsImage {
        std::string icon, img;  // the icon takes an ending: "_icon1.png", or gray "_icon1_hui.png"
    };
    static ArmsImage getArmsImage(int armsCode);
};

// With 0 nobody leads them.
int64_t marchCapacity(int heroCode);  // soldiers
Buff marchBuff(int heroCode);         // his bonuses and the lord's

namespace proxy {
inline ArmsProxy& armsProxy = stateObject<ArmsProxy>();
inline TrainProxy& trainProxy = stateObject<TrainProxy>();
}  // namespace proxy
