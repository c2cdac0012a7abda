// What the city is put together from, a file each.
#pragma once
#include "city/city.h"

void addLand(City& city);              // its pictures, trees, clouds and birds
void addSites(City& city);             // where one can build, and the woods that have to be cleared first
void addTaps(City& city);              // what a tap on the map does
void openWoods(City& city, int code);  // asks what it takes to clear them
void addSquare(City& city);            // the army that stands on its square
void addGoblins(City& city);           // who run about and leave something when they are caught
void addTimeReward(City& city);
void addFootball(City& city);
void addJobBar(City& city, const Building& record);  // how long a building is still busy
void addProduction(City& city);                      // the bubbles over farms and mines
void addMarkers(City& city);                         // what else stands on the buildings
constexpr int RECRUITS = 4568;                       // tag of
void addRecruits(City& city);                        // who walk from their training to the square
void addSocks(City& city);                           // what a sleigh drops at Christmas
void addGreetings(City& city);
void addTrainingTip(City& city);
