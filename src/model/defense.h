// The defence of the city wall, and its burning.
#pragma once
#include "model/state.h"

class DefenseProxy : public Owner {
public:
    void setData(const Value& player);
    // What a reply lacks changes nothing.
    void updateDefense(const Value& value);
    void updateBurningBeginTime(const Value& milliseconds);
    void updateBurningEndTime(const Value& milliseconds);
    void updateBurnSpeedTime(const Value& milliseconds);
    void updateAddDefenseValueEndTime(const Value& milliseconds);
    void restoreDefense();   // full
    void raise(int points);  // what a fire has burnt since still counts

    int getDefenseValue() const;                          // less what has burnt
    bool hasFallen() const { return wallsDefense <= 0; }  // by the server's own word
    int getMaxValue() const;                              // with the buff
    bool isOnFire() const;
    bool isBroken() const;
    bool isIncreasingDefenseValue() const;
    int64_t getBurningEndTime() const { return burningEndTime; }
    int64_t getBurnSpeedTime() const { return burnSpeedTime > 0 ? int64_t(burnSpeedTime) : 54; }  // seconds a point
    int64_t getAddDefenseValueEndTime() const { return addDefenseValueEndTime; }

private:
    int wallsDefense = 0;
    JobTime burningBeginTime, burningEndTime, addDefenseValueEndTime, burnSpeedTime = 54;
};

namespace proxy {
inline DefenseProxy& defenseProxy = stateObject<DefenseProxy>();
}

void applyFire(const Value& reply);  // applyReply, where a fire comes with the value of the wall that it eats at
