// Marches over the world map: how many there are, how many soldiers go, and how long they take.
#pragma once
#include "rules/buff.h"
#include "tables/war.h"

namespace marching {
struct Way {
    double tiles = 0;     // from the middle of the castle to that of the target
    bool isHunt = false;  // an attack on what ObjectKind calls hunted
    bool isReinforcement = false, isRally = false, isToAlly = false;
};
double tilesBetween(int fromX, int fromY, int toX, int toY, int size);     // size: of the target, in tiles
double seconds(const Way& way, const ArmsCounts& army, const Buff& buff);  // all walk with the slowest
double scoutSeconds(double tiles);                                         // they ride alone, and nothing helps them

int atATime(int usual, const Buff& buff);
int64_t room(int square, const Buff& lord, const Buffs& leader);  // for soldiers, by the square's level
int64_t rallyRoom(int warHall, const Buff& buff);
int64_t alliedRoom(int embassy, const Buff& buff);  // for troops of allies in the city
}  // namespace marching
