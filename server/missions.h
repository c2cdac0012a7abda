// The missions of a player: code and step, DONE when the reward waits.
#pragma once
#include "server/world.h"

struct TaskRow;

namespace server {

constexpr int DONE = -1, CLAIMED = -2;  // only missions of chapters stay when claimed

void showMissions(Player& player);   // fills the list up
void checkMissions(Player& player);  // after whatever changed
Value missionList(const Player& player);
Value mainMission(const Player& player);  // the one that the city recommends

void openChapter(Player& player, int number);  // 1 to 6
Value chapterInfo(const Player& player);

}  // namespace server
