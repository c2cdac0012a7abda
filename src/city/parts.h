// What the city is put together from, a file each.
#pragma once
#include "city/city.h"

void addLand(City& city);     // its pictures, trees, clouds and birds
void addSites(City& city);    // where one can build, and the woods that have to be cleared first
void addTaps(City& city);     // what a tap on the map does
void addSquare(City& city);   // the army that stands on its square
void addGoblins(City& city);  // who run about and leave something when they are caught
void addTimeReward(City& city);
void addFootball(City& city);
void addJobBar(City& city, const Building& record);  // how long a building is still busy
