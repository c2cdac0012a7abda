// What alliances build on the world map, and what the player's own may build.
#pragma once
#include "model/state.h"

namespace territory {
enum Code { FORTRESS = 10007, FARM, SAWMILL, IRON_MINE, SILVER_MINE, SNOWMAN = 10014 };
constexpr bool isField(int code) { return code >= FARM && code <= SILVER_MINE; }

constexpr bool mayBuild(int role) { return role == 1 || role == 2; }  // of the alliance's members

constexpr int MOST_FORTRESSES = 5, EXPLORATIONS = 3;  // of an alliance; of its snowman by each member
constexpr int SNOWBALLS = 200, DONATION = 3000;       // that a donation brings, of the food or wood that it is

// Texts
int name(int code);
int stateText(int code, int state);
}  // namespace territory

struct Fortress {
    std::string userId;
    int64_t castleId = 0, guildId = 0;
    std::string guildShortName;
    int serialNum = 0;
    std::string castleName;  // "UNKNOWN" for none
    int state = 0;           // as of the MapObject
    Seconds createTime, lastBuildTimeStamp, completeTime;
    int posX = 0, posY = 0, type = 0;
    int64_t hp = 0, maxHp = 0;
    Value buff;
    // In the order of the server's lists.
    FIELDS(userId, castleId, guildId, guildShortName, serialNum, castleName, state, createTime, lastBuildTimeStamp,
        completeTime, posX, posY, type, hp, maxHp, buff)
};

struct AllianceBuilding {               // the mine or the snowman
    int code = 0;                       // 0: there is none
    int state = 0;                      // 0, 1 unfinished; 2 finished; 3 at work
    int64_t hp = 0, currentAmount = 0;  // currentAmount: resources left
    int posX = 0, posY = 0;
    FIELDS(code, state, hp, currentAmount, posX, posY)
};

struct BuildCheck {
    struct Condition {
        int64_t currentValue = 0, totalValue = 0;
    };
    bool allowed = false;
    std::vector<Condition> conditions;
};

class TerritoryProxy : public Owner {
public:
    static constexpr int affectRange = 14;  // tiles around a fortress

    bool hasFortresses() const { return known; }  // told by the server
    void setFortresses(const Value& flatList);    // of Get_Fortress
    void clear();                                 // the player has left his alliance
    void addFortress(const Value& record);
    void removeFortress(int64_t castleId);
    const Fortress* getFortress(int64_t castleId) const;
    std::vector<const Fortress*> getAllianceFortresses() const;
    bool isAllianceFortress(int x, int y) const;
    bool buildFortressAvailable(int x, int y) const;  // no other one is near
    BuildCheck canBuildFortress(int level) const;     // members, power and perhaps technologies

    const AllianceBuilding& getMine() const { return mine; }
    void setMine(const Value& record) { mine = read<AllianceBuilding>(record); }
    void removeMine() { mine = {}; }
    bool canBuildMine() const;

    const AllianceBuilding& getSnowMan() const { return snowman; }
    void setSnowMan(const Value& record) { snowman = read<AllianceBuilding>(record); }
    BuildCheck canBuildSnowMan() const;  // members and snowman value

    int guildSnowmanOpen = 0;                                    // its event has news
    std::unordered_map<int64_t, std::string> territoryLineData;  // borders by castleId, as the map has loaded them

private:
    void add(Fortress fortress);

    bool known = false;
    std::map<int64_t, Fortress> fortresses;
    std::unordered_map<int, const Fortress*> byTile;
    AllianceBuilding mine, snowman;
};

namespace proxy {
inline TerritoryProxy& territoryProxy = stateObject<TerritoryProxy>();
}
