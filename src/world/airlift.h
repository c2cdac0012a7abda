// The other edition's marches: a balloon carries the soldiers and sets them down at their target; trucks fetch goods.
#pragma once
#include "world/troops.h"

std::unique_ptr<Node> makeTruck(int direction);
std::unique_ptr<Node> makeSpy(int direction);  // who scouts

// Where they stand about their middle: each kind in an arc behind it, more of them from 10,000 on. Those who come home
// are seen as their riders alone.
struct AirSeat {
    const char* kind;
    Vec2 place;
};
std::vector<AirSeat> seatsOf(const March& march, float degrees);

// Hides the soldiers but for the riders, until they get out.
void addBalloon(MarchTroops& troops, const std::vector<Soldier*>& soldiers, const March& march, int direction);

// They stay where they are and shoot; riders charge past the enemy and back.
void bombard(Soldier& soldier, Vec2 enemy, bool dies);
