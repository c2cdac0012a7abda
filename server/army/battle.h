// How a fight on the map ends: one rule for lords, rallies, monsters and the Black Knight. Luck has no part in it, so
// who scouts well knows what he meets.
//   Battle battle{.attackers = {{ofLord}}, .defenders = {{ofOther}, .wall = 0.2}};
//   if (battle.fight()) …
//   for (auto& [code, toll] : battle.attackers.fighters[0].tolls) …
#pragma once
#include "server/player.h"

namespace server {

struct Toll {  // what became of one kind of soldiers or traps
    int64_t survival = 0, lost = 0, wounded = 0, kill = 0;
    FIELDS(survival, lost, wounded, kill)
    Toll& operator+=(const Toll& other);
};
using Tolls = std::map<int, Toll>;
Toll sumOf(const Tolls& tolls);

struct Fighter {
    std::string uid, name;
    Counts army, traps = {};  // traps of the one whose city it is
    int hero = 0;
    struct Hero stats = {};
    int64_t beds = INT64_MAX;  // for his wounded; those who find none die

    // What the fight has done
    Tolls tolls = {}, trapTolls = {};
    int64_t heroKill = 0;
    int64_t lostForce() const;  // power that died, or lies wounded
    Counts left() const;        // of his army
};

struct Side {
    std::vector<Fighter> fighters;          // the leader first
    std::map<int, Buffs> buffSources = {};  // of the leader, by the text that names where they come from
    double wall = 0;                        // 0.2: a fifth stronger behind it
    bool isAtHome = false;
    double strength = 0;  // of a monster, which has no soldiers; of others fight() tells it

    Buffs buffs() const;
    double heroAttack() const, heroDefence() const;  // of the leader's hero
    bool isGone() const;                             // nobody is left
};

struct Battle {
    Side attackers, defenders;
    int x = 0, y = 0;            // where it is fought
    int fromX = -1, fromY = -1;  // where the attackers have set out, if not from their home city
    int kind = 3;                // as reports name it: 1 over a field, 3 for a city, 4 for a camp or a stronghold
    double deadly = 0.4;         // of those who fall so many die; the others are wounded
    bool isWon = false;          // by the attackers

    bool fight();
    bool attacks(std::string_view uid) const;                    // he, or troops of his that came along
    std::optional<Fighter> fighter(std::string_view uid) const;  // with all the armies that he has there
    Value report(const std::string& reader) const;               // the mail about it for one of those who fought
};

}  // namespace server
