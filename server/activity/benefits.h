// Rewards for coming every day and for a growing castle.
#pragma once
#include "server/player.h"

namespace server {

inline const Part<int> loginDays("loginDays");  // on which he has come

// Wishes at the well by resource, and the prices of the next ones.
inline const Part<std::map<std::string, int64_t>> wishesOf("wishTimes");
void refreshWishes(Player& player);  // on a new day

struct ShipGift {  // the next one
    int code = 200201;
    int64_t num = 1, nextTime = 0, turn = 0;
    FIELDS(code, num, nextTime, turn)
};
inline const Part<ShipGift> shipGiftOf(
    "timeReward", [](const Player&, std::string_view) -> ShipGift { return {.nextTime = now() + 300'000}; });

void welcome(Player& player);          // counts the days on which he comes
Value benefitsRecord(Player& player);  // what the login tells
Value drawsRecord(Player& player);     // of the tavern: how many are free today
Value hiresRecord(Player& player);     // of the earlier one: who is for hire, and when others may be seen
int ageName();                         // the present one of the kingdom
int highestCastle();                   // in it

}  // namespace server
