// What the local game server knows of a player. Everything is computed from the game tables; times are in milliseconds.
#pragma once
#include "link/commands.h"
#include "model/building.h"
#include "model/equip.h"
#include "rules/day.h"
#include "rules/heroes.h"
#include "server/clock.h"
#include "server/part.h"
#include "tables/city.h"
#include "tables/lord.h"

#include <map>

namespace server {

// Refuses the request under way, which then changes nothing. The codes are also the texts that the client shows.
enum class Refusal : int {
    Resources = -2005,
    Gold = -2122,
    Items = -7506,
    NotYet = -2103,  // a job isn't done, a time hasn't come
    AtWork = -7905,  // the building or the builder is busy
    Locked = -7104,  // a building, level or research is missing
    NoPoints = -7118,
    NoHero = -2711,
    FiveStars = -2708,
    NoAlliance = -2231,
    InAlliance = -2232,
    Full = -2233,  // the alliance
    Rank = -2234,  // too low for this
    NameTaken = -2235,
    Bought = -7601,  // what he can have once, or once a day
    Gone = -2236,    // an invitation, a request or an alliance
    Broken = -1005   // what no honest client sends; `info` says what
};
struct Refused {
    Refusal code;
    std::string info;
};
inline void demand(bool holds, Refusal otherwise) {
    if (!holds) throw Refused{otherwise, {}};
}
inline void demand(bool holds, const std::string& broken) {
    if (!holds) throw Refused{Refusal::Broken, broken};
}

using Counts = std::map<int, int64_t>;             // by code
void take(Counts& from, int code, int64_t count);  // refuses when there are fewer

struct Job {  // training, traps, research, forging
    int64_t begin = 0, end = 0;
    int code = 0;
    int64_t num = 0;
    bool isCounted = false;  // as done
    FIELDS(begin, end, code, num, isCounted)
};

struct Workshop {  // the queue of the material workshop
    struct Material {
        int code = 0;
        int64_t needTime = 0;
        FIELDS(code, needTime)
    };
    std::vector<Material> materialIds;
    std::vector<int> finishIds;
    int usedSize = 1;
    int64_t startProduceTime = 0;
    int buyRemainTimes = 0;
    int64_t firstBuyTime = 0;
    FIELDS(materialIds, finishIds, usedSize, startProduceTime, buyRemainTimes, firstBuyTime)
};

struct Building {
    enum Status { Idle, Rising, Working };
    int id = 0, code = 0, level = 0, location = 0;
    int status = Idle;
    int64_t beginUpgradeTime = 0, endUpgradeTime = 0, beginDestroyTime = 0, endDestroyTime = 0;
    bool canAskForHelp = false;
    Job job;
    int64_t speedUpBeginTime = 0, speedUpEndTime = 0, lastCollectTime = 0;  // of those that bring resources
    Workshop workshop;
    FIELDS(id, code, level, location, status, beginUpgradeTime, endUpgradeTime, beginDestroyTime, endDestroyTime,
        canAskForHelp, job, speedUpBeginTime, speedUpEndTime, lastCollectTime, workshop)

    const BuildingRow& row() const { return config::tempBuilding[code]; }
    bool isTornDown() const { return endDestroyTime > 0; }
    Value record() const;  // as the client reads it
};

struct Worker {
    int buildingId = 0;
    int64_t workEndTime = 0, exceedTime = 0;  // exceedTime: the end of his hire
    FIELDS(buildingId, workEndTime, exceedTime)
};

struct Hero {
    int level = 1, exp = 0, starstep = 0;
    int status = 0;                       // 1 defends the city, 2 marches
    std::map<int, int> skills, skillExp;  // levels, and what was learned since, by skill
    FIELDS(level, exp, starstep, status, skills, skillExp)

    HeroStats figures(int code) const;
};

struct Player : Costs {  // what he has
    std::string uid, name;
    int x = 0, y = 0;
    int64_t firstLoadTime = 0;
    int level = 1, exp = 0;  // of the lord
    int energy = 100;
    int64_t energyTime = 0;  // until when its growth is counted
    int64_t fedTime = 0;     // until when his soldiers have eaten
    int vipLevel = 1, vipPoints = 0;
    int64_t vipEndTime = 0;

    std::map<int, Building> buildings;  // by id
    std::map<int, Worker> workers;      // 1 always, 2 for hire
    std::map<int, Hero> heros;          // by code
    std::map<int64_t, Equip> equips;    // by id
    std::map<int64_t, Crystal> crystals;
    Counts army, traps, wounded, brokenTraps;
    Counts treatArmy;
    int64_t treatBeginTime = 0, treatEndTime = 0;
    Counts tools;       // the bag
    Counts research;    // levels
    Counts talents;     // levels
    Counts usingGoods;  // ends of the boosts in use, by item
    Counts sites;       // groups of building sites: 1 cleared
    Counts missions;    // steps of those shown, -1 when done
    int defenseValue = 0;
    int64_t burningBeginTime = 0, burningEndTime = 0, addDefenseValueEndTime = 0;
    Parts more;

    FIELDS(uid, name, x, y, firstLoadTime, food, wood, iron, silver, gold, steel, stone, ball, level, exp, energy,
        energyTime, fedTime, vipLevel, vipPoints, vipEndTime, buildings, workers, heros, equips, crystals, army, traps,
        wounded, brokenTraps, treatArmy, treatBeginTime, treatEndTime, tools, research, talents, usingGoods, sites,
        missions, defenseValue, burningBeginTime, burningEndTime, addDefenseValueEndTime, more)

    // City
    Building& building(const Value& id);  // refuses when there is none
    Building* at(int location);
    int levelOf(int buildingCode) const;  // of the highest one
    std::vector<int> levelsOf(int buildingCode) const;
    int castleLevel() const { return levelOf(building::castle); }
    Building& build(int code, int location, int level = 0);
    Worker& startWork(const Building& building, int64_t end);  // refuses when all are busy
    void endWork(int buildingId);
    int maxDefense() const;
    bool serves(const HeroRow& hero) const;  // him, at any of his stars

    // What he has. Paying refuses when it is too little; `lackForGold` buys the rest, and gives the gold that took.
    int64_t pay(const Costs& costs, bool lackForGold = false);
    void payGold(int64_t amount);
    void payTool(int code, int64_t count = 1) { take(tools, code, count); }
    int64_t* stock(std::string_view kind);  // "food", "steel", …; null for what is no stock
    void gain(const Costs& stock);
    void gain(std::string_view kind, int64_t count);          // "food", "gold", "exp", … or the code of an item
    int64_t gainExp(int64_t amount);                          // how much it was: good counsel doubles it
    void did(Deed deed, int subject = 0, int64_t count = 1);  // subject: the hall, or the monster's level
    void count(const std::string& deed, int64_t times);       // to his fame: killingNum, scoutNum, …

    double buff(int code) const { return buffs().of(code); }
    Buffs buffs() const;                       // of research, talents, VIP and boosts
    std::map<int, Buffs> buffSources() const;  // the same by the text that names where they come from

    // As replies carry them, most under the key of the same name.
    Value stocks() const;   // what he has
    Value powers() const;   // force and its parts, exp, lv and level
    Value figures() const;  // the same, and what he is known for
    Value toolList() const;
    Value workersRecord() const;
    Value workerOf(int buildingId) const;
    Value herosRecord() const;
    Value hospital() const;      // wounded, treatArmy and the times of the treatment
    Value talentRecord() const;  // lordSkill, skillPoint and the buffs that follow
    Value buildingsRecord() const;

    // What the push channel brings right after the reply.
    void push(Push::Command command, Value body) { pushes.emplace_back(command, std::move(body)); }
    std::vector<std::pair<int, Value>> pushes;
    void tellNews();  // of his power, his fame and his bonuses
    Value toldFigures, toldBuffs;
};

std::string digits(int count);                                             // by chance
int below(size_t count);                                                   // by chance, from 0
bool isInUse(const Player& player, int first, int last);                   // one of these items
void addBoosts(const Player& player, Buffs& buffs, int64_t time = now());  // of items in use
void addPosts(const Player& player, Buffs& buffs);                         // that his heroes hold in the city
bool hasSealedVaults(const Player& player);                                // nobody can plunder him
void addSkills(const Player& player, Buffs& buffs);                        // that the lord has cast
void bringIn(Player& player, int hours);                                   // of all farms, woods and mines
void growEnergy(Player& player);
void feedArmy(Player& player);
int64_t talentPoints(const Player& player);  // not yet spent
bool siteIsClear(const Player& player, int location);
bool isChristmas();
int wornSkin(const Player& player);      // by his castle, 0 for none
int standingWall(const Player& player);  // what a fire has left of its value
Value wallRecord(const Player& player);
void setOnFire(Player& player, int64_t begin, int64_t lasts);
bool hasTruce(const Player& player);                          // that new lords enjoy
bool isShielded(const Player& player, int64_t time = now());  // nobody can attack him

Player newPlayer(const std::string& uid);
Player midGamePlayer(const std::string& uid);

}  // namespace server
