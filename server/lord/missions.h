// The missions of a player: code and step, DONE when the reward waits.
#pragma once
#include "server/player.h"

struct TaskRow;

namespace server {

constexpr int DONE = -1, CLAIMED = -2;  // only missions of chapters stay when claimed

inline const Part<Counts> missionsDone("missionsDone");

void showMissions(Player& player);   // fills the list up
void checkMissions(Player& player);  // after whatever changed
Value missionList(const Player& player);
Value mainMission(const Player& player);  // the one that the city recommends

// The quests of a day, as far as the city has them; did() counts the rest.
enum class Quest {
    Food = 5000000,
    Wood = 5000001,
    Iron = 5000020,
    Silver = 5000021,
    Raise = 5000007,
    Study = 5000008,
    Collect = 5000015,
    Help = 5000011,
    Tavern = 5000013,
    SignIn = 5000014,
    Heal = 5000018,
    Energy = 5000019,
    SpeedUp = 5000023,
    Wares = 5000025
};
void countQuest(Player& player, Quest quest, int64_t count = 1);
Value dailyRecord(Player& player);
int64_t yesterdaysPoints(Player& player);

Value honours(Player& player);       // achievements by code
void tellOfHonours(Player& player);  // of those that have come to a new grade

void openChapter(Player& player, int number);  // 1 to 6
Value chapterInfo(const Player& player);

}  // namespace server
