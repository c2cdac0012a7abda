// The wars of the player's alliance: attacks on its members and by them, and its rallies.
#pragma once
#include "model/march.h"

struct RallyMember {
    std::string uid, userName, head;
    int image = 0;
    Value army;  // counts by code
    FIELDS(uid, userName, head, image, army)
};

struct AllianceMarch : March {
    std::vector<RallyMember> massArmy2;  // of a rally: who is still on his way, then the members, its leader last
};

class UnionWarProxy : public Owner {
public:
    void setData(const Value& actionList);  // a flat list
    void setActions(const std::vector<March>& marches);
    const std::vector<AllianceMarch>& getData() const { return wars; }  // by departure
    const std::vector<March>& getBlackData() const { return blackKnights; }
    void clear() { setActions({}); }
    void forget(int64_t id);  // its time is up

    void updateMarch(const March& march);  // a pushed one, of anyone

private:
    void addMember(const March& march);
    void insertAction(const March& march);
    void removeAction(const March& march);

    std::vector<AllianceMarch> wars;
    std::vector<March> blackKnights;
};

namespace proxy {
inline UnionWarProxy& unionWarProxy = stateObject<UnionWarProxy>();
}
