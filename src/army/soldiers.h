// What screens show of a kind of soldiers or traps.
#pragma once
#include <functional>

class Node;

void showSoldier(const Node& in, int armsCode);  // fills a layout with the names of res/layout/Soldier.xml
void loadArmy(std::function<void()> then);       // fresh figures for ArmsProxy; then also when they didn't come
