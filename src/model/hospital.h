// The wounded, and those who are being healed.
#pragma once
#include "model/army.h"

class HealProxy : public Owner {
public:
    void setData(const Value& reply);  // "wounded", "treatArmy" and the times of the treatment
    void setWounded(const Value& counts);
    void addNewWounded(int armsCode, int64_t count);
    void setTreatEndTime(const Value& milliseconds);

    int64_t getTreatBeginTime() const { return treatBeginTime; }
    int64_t getTreatEndTime() const { return treatEndTime; }
    int64_t getTotalWoundedNum() const;
    int getMaxCapacity() const;  // of all hospitals, without buffs
    int64_t getBeds() const;     // with them
    // They all work on one treatment, but for those that are being built or raised.
    static void setHospitals(int status);

    std::vector<Troops> wounded;
    ArmsCounts treatArmy;     // being healed
    bool justHealed = false;  // the end of the treatment has been sent: once for all hospitals

private:
    JobTime treatBeginTime, treatEndTime;
};

namespace proxy {
inline HealProxy& healProxy = stateObject<HealProxy>();
}
