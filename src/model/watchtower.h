// The marches that come for the player, as the watchtower reports them.
#pragma once
#include "model/march.h"

struct IncomingMarch {
    std::string uid;
    int64_t actionId = 0;
    int type = 0;  // March::Type
    int64_t guildId = 0;
    std::string guildShortName;
    int fromPosX = 0, fromPosY = 0;
    Seconds massTime, goTime, arriveTime;
    Seconds blackKnightNextTime;  // 0 for none
    Value enemyInfo;              // by uid: {userName, image, head, lv, army, hero, buff, income}
    FIELDS(uid, actionId, type, guildId, guildShortName, fromPosX, fromPosY, massTime, goTime, arriveTime,
        blackKnightNextTime, enemyInfo)
};

class WatchtowerProxy : public Owner {
public:
    void setData(const Value& militaryInformation);
    void addAction(const Value& record);
    void removeAction(const Value& record);

    std::vector<const IncomingMarch*> getData() const;  // those that haven't arrived
    const IncomingMarch* getEffectiveAction() const;    // the one to warn of: the first foreign, else the last friendly
    bool hasAction() const { return getEffectiveAction(); }

    void ignore() { ignored = true; }  // no warning before the next march
    bool isIgnore() const { return ignored; }

private:
    std::vector<IncomingMarch> actions;
    bool ignored = false;
};

namespace proxy {
inline WatchtowerProxy& watchtowerProxy = stateObject<WatchtowerProxy>();
}
