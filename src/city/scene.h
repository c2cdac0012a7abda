// What the home screen is put together from, a file each. `layout` is layout/Scene_Main.csb.
#pragma once
#include <string_view>

class Node;

void addBuilders(Node& layout);  // what the two of them do
void addWeather(Node& layout);
void addTaskTip(Node& layout);      // what the lord should do next
void addPointer(Node& layout);      // to that
void addOverview(Node& layout);     // what the whole city is doing
void addCastleLevel(Node& layout);  // the event of that name

void goToWork(int builder);  // 1 or 2: to the site where he is most needed
void hireBuilder();          // the second one

void checkSubscriptions();  // with the store
