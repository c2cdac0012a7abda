// The marches of a player and those that come for him, for the files that move them.
#pragma once
#include "model/march.h"
#include "server/army/battle.h"
#include "server/world/land.h"

namespace server {

using Type = ::March::Type;

struct March {
    int64_t id = 0;
    std::string uid;  // whose it is
    int fromX = 0, fromY = 0;
    int homeX = -1, homeY = 0;  // where the castle has moved meanwhile
    int type = 0, x = 0, y = 0, size = 1, code = 0;
    int place = 0;       // what it goes to: a type of MapObject
    std::string target;  // whose that is; nobody's if it is a stronghold
    std::string state = "go";
    int64_t goTime = 0, arriveTime = 0, workEndTime = 0, backTime = 0, preSpeedUpTime = 0;
    Counts army;
    int hero = 0, heroLevel = 0, resultState = 0, exploreLevel = 1;
    Counts income;                                      // what it brings home, by the code of the field
    int64_t rally = 0, massTime = 0, massLastTime = 0;  // that it belongs to: since when it gathers, and how long
    struct Gathering {                                  // its speed may change while they are at it
        int64_t room = 0, gathered = 0, since = 0;      // so much until that time
        double speed = 0;                               // a second, since then
        FIELDS(room, gathered, since, speed)

        int64_t by(int64_t time) const {
            return std::min(room, gathered + int64_t(double(time - since) / 1000 * speed));
        }
        int64_t end() const {  // a moment later, so that nothing is left behind
            return speed > 0 ? since + int64_t(double(room - gathered) / speed * 1000) + 1 : since;
        }
    } gathering;
    FIELDS(id, uid, fromX, fromY, homeX, homeY, type, x, y, size, code, place, target, state, goTime, arriveTime,
        workEndTime, backTime, preSpeedUpTime, army, hero, heroLevel, resultState, exploreLevel, income, rally,
        massTime, massLastTime, gathering)
};

enum Result { beaten = 1, won = 2, fallen = 4 };  // how a fight ends for who marches; fallen: nobody comes back
constexpr int64_t FIGHT = 5000;                   // how long the map shows it
constexpr int64_t ABSENCE = 600'000;              // of a beaten monster
constexpr int64_t RECOVERY = 4 * HOUR;            // of a beaten lord

struct Campaign {  // of a player
    std::map<int64_t, March> marches, raids;
    // By tile: when a monster comes again; what a field has given; until when a beaten castle burns, and its lord has
    // too few soldiers
    Counts fallen, taken, burning, weak;
    Counts chased, tracked;  // until when who gathered or camped there stays away; levels of monsters found for him
    int64_t regrown = 0;     // until when fields have grown back
    int64_t lastId = 1'000'000, nextRaid = 0;
    FIELDS(marches, raids, fallen, taken, burning, weak, chased, tracked, regrown, lastId, nextRaid)
};
inline const Part<Campaign> campaignOf("campaign");
int firstHunt(const Player& player, std::string_view key);
inline const Part<int> strongestBeaten("killMonsterMaxLv", firstHunt);  // the level of a monster

Value record(const March& march);                            // as the client reads it
void addFlat(std::vector<Value>& list, const Value& march);  // its values alone, as lists of marches come
int64_t soldiersOf(const March& march);
Buff buffsOf(const Player& player, const March& march);        // and of who leads it; none if it isn't his
int64_t travelTime(const Player& player, const March& march);  // in milliseconds
int64_t loadOf(const Player& player, const March& march);      // that it can carry of food
void goHome(March& march, int64_t from, int64_t travelTime);
void turnBack(March& march);  // on the way there

// What happens at a target, and the report of it

void takeLosses(Player& player, March& march, const Fighter& fighter);  // the wounded are brought home

// How many of a lord's soldiers are there: those who fell at his castle come back by and by.
double fitShare(const Campaign& campaign, int tile);
void weaken(Campaign& campaign, int tile, const Fighter& lord);  // who has held it
// What victors carry off. The castle burns then, and its lord has few soldiers for a while.
Counts sack(Campaign& campaign, const Lord& lord, int tile, int64_t load);
// They could do nothing: a peace shield, a lord who is an ally by now, guards too strong, or nobody.
void tellTurnedBack(Player& player, const March& march, const MapObject& there);
void attackFortress(Player& player, March& march, Side garrison);
void scoutFortress(Player& player, const MapObject& fortress, const Side& garrison);
Value journeyReport(Player& player, const March& march, int64_t sent, const Counts& goods);  // puts them into the bag

// Of a field of that level, 0 for one that his alliance has built; tells it.
void takeAlong(Player& player, March& march, int64_t load, int level);

// The road that every fight between lords goes: their alliances remember it, and if he has taken part it counts to his
// fame. The second sends him the report, too.
void countFight(Player& player, const Battle& battle);
void endFight(Player& player, const Battle& battle, const Counts& income = {});

// The Black Knight
constexpr std::string_view BLACK_KNIGHT = "blackKnight";  // his uid
Lord blackKnight(const March& march);                     // as others see him
std::optional<March> nextWave(Player& player);            // if its time has come
int64_t nextWaveTime(const Player& player);               // -1 for none
void endWave(Player& player, const March& march, const Battle& battle);

void closeMaps();                                 // of all players
void showMap(Player& player, int64_t pause = 0);  // what has changed, to who has it open; after so many milliseconds
std::map<int64_t, Value> ridesAmong(const Player& player, const std::vector<MapObject>& objects);  // of other lords
void advanceRaids(Player& player, Campaign& campaign);  // those that come for him

}  // namespace server
