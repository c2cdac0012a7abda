// The palace of the kingdom and its four honor cities.
#pragma once
#include "model/world.h"
#include "tables/realm.h"

#include <optional>

struct Palace {
    int state = 0;  // see PalaceProxy
    bool isOpen = false;
    int64_t guildId = 0;  // of the occupier
    Occupier occupyInfo;
    int64_t stateEndTime = 0;  // seconds
    FIELDS(state, isOpen, guildId, occupyInfo)
};

int getObjectType(int x, int y);  // MapObject::palace, MapObject::trebuchet or 0: these never move

class PalaceProxy : public Owner {
public:
    void setData(const Value& record);  // of Throne_getInfo
    const std::optional<Palace>& getData() const { return palace; }

    bool isPeace() const { return isState(0) || isOver(); }
    bool isEmpty() const { return isState(1); }
    bool isOccupied() const { return isState(2); }
    bool isOver() const { return isState(3); }
    bool isOpen() const { return palace && palace->isOpen; }  // for war
    bool isSelf() const;                                      // held by the player or his alliance

private:
    bool isState(int state) const { return palace && palace->state == state; }

    std::optional<Palace> palace;
};

struct HonorCity {
    int posX = 0, posY = 0;
    int state = 0, nextState = 0;  // 0 peace, 1 fight, 2 income
    std::string occupyId;          // empty when nobody holds it
    int64_t guildId = 0;
    std::string occupier;
    Occupier occupyInfo;
    Value satraps, armys, buffList;  // those who held it, the garrison
    Value specialRewards, firstRewards, specialRewardsNum, firstRewardsNum;
    int64_t stateEndTime = 0;  // seconds
    FIELDS(posX, posY, state, nextState, occupyId, guildId, occupier, occupyInfo, satraps, armys, buffList,
        specialRewards, firstRewards, specialRewardsNum, firstRewardsNum)
};

class SpaProxy : public Owner {
public:
    explicit SpaProxy(int kingdom = 0) : kingdom(kingdom) {}  // 0: the player's own
    void setData(const Value& cities);                        // of CS_FAMOUS_CITY_GET_INFO
    const std::vector<HonorCity>&
    getData();                         // asks the server now and then, until it has told them and when a time is up
    HonorCity* getCity(int x, int y);  // on that tile, if the server has told it
    void updateData(int x, int y, const Value& specialRewards, const Value& firstRewards);
    void request();                                         // asks anew, once at a time
    static const HonorCityRow* getHonorCity(int x, int y);  // which one of the four stands there

private:
    const int kingdom;
    std::vector<HonorCity> cities;
    bool asked = false, told = false;
    int64_t askAgain = 0, pause = 10;  // seconds
};

namespace proxy {
inline PalaceProxy& palaceProxy = stateObject<PalaceProxy>();
inline SpaProxy& spaProxy = stateObject<SpaProxy>();
}  // namespace proxy

// What the map shows may be another kingdom than the player's own.
bool isAbroad();
Value onMap(const Value& question);  // names it to the server then, as it does the battle field
PalaceProxy& palaceOnMap();
SpaProxy& citiesOnMap();
