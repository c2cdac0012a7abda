// What lords conquer and hold together: the palace with its trebuchets, and the honor cities.
#pragma once
#include "server/realm.h"
#include "server/world/campaign.h"

namespace server {

struct Troop {        // of a garrison
    std::string uid;  // nobody: the place's own guard
    int64_t march = 0;
    Counts army;
    int hero = 0, heroLevel = 1;
    FIELDS(uid, march, army, hero, heroLevel)
};

struct Stronghold {
    int x = 0, y = 0, type = 0;
    int state = 0;             // as the client reads it; the area that the place belongs to knows what it means
    bool isOpen = false;       // for war
    int64_t until = 0;         // the end of the state
    std::string holder, told;  // told: what the players know of state and holder
    std::vector<Troop> garrison, leaving;  // leaving: until their lords hear of it
    std::vector<March> coming;             // lords of the server who are on the way
    int64_t nextAttack = 0;
    Value records = Value::list({});  // of battles, the newest first
    Parts more;                       // what only its own kind has
    FIELDS(x, y, type, state, isOpen, until, holder, told, garrison, leaving, coming, nextAttack, records, more)

    int key() const { return tileKey(x, y); }
    int size() const { return objectKind(type).size; }
    bool isHeldBy(const std::string& uid) const;  // or by his alliance
    int64_t soldiers() const;
    bool isNews();  // once for each change
};
using Strongholds = std::map<int, Stronghold>;  // by tile
Strongholds& strongholds();                     // of the kingdom at hand
void mendStrongholds();                         // each of them once, and where it belongs
std::optional<Stronghold> strongholdAt(int x, int y);
Strongholds freshPalace();
Strongholds freshHonorCities();

constexpr int64_t GARRISON = 500'000;  // soldiers that find room
MapObject objectOf(const Stronghold& place);
Value occupierOf(const Stronghold& place);
Value garrisonRecord(const Stronghold& place);  // {armys, armyNum, armyLimit}
Side garrisonOf(const Player& player, const Stronghold& place);

// They fight for it if another side holds it. Tells whether it is theirs now; whoever has lost goes home.
bool storm(Player& player, Stronghold& place, Side& attackers, std::vector<Troop>& troops);
bool storm(Player& player, int x, int y, Side& attackers, std::vector<Troop>& troops);
void demandWar(Player& player, const March& march, const MapObject& place);  // refuses while it is closed
void sendAllHome(Stronghold& place);
// {type: the text that tells it, attacker, defender}
void remember(Stronghold& place, const Value& fight);
void tellWars(Next& next);            // their beginnings, ends and attacks
void giveUp(const std::string& uid);  // all that he holds; his troops have left already

// A lord of another alliance sets out when it is time, and fights when he is there. Tells whether something happened.
bool besiege(Player& player, Stronghold& place, int64_t pause);

Buffs cityBuffs(const std::string& uid);  // of honor cities that his alliance holds

// Everybody hears of it, those who are away when they come back.
void proclaim(Push::Command command, const Value& body);
constexpr Refusal NONE_LEFT{110152}, HAD_HIS{110153};  // of gifts that a king or an alliance hands out
void present(const std::string& uid, int item, const std::string& words, int64_t num = 1);  // by mail

}  // namespace server
