// What screens show of a kind of soldiers or traps.
#pragma once
class Node;

void showSoldier(const Node& in, int armsCode);  // fills a layout with the names of res/layout/Soldier.xml
