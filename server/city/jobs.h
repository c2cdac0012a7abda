// Work that takes time: how long is left, what ends early, and the orders of training halls, traps and the college.
#pragma once
#include "server/message.h"

namespace server {

int64_t secondsLeft(int64_t end);           // rounded up, 0 when over
int64_t freeSeconds(const Player& player);  // building jobs with no more left are finished for nothing

struct Order {
    Costs costs;
    int64_t seconds = 0;
    int code = 0;
    int64_t num = 1;
};
// Takes costs and time, or with the content's `isNow` gold for all of it and calls `finish` at once. Gives the common
// keys of the reply.
Value give(
    Player& player, Building& building, const Value& content, const Order& order, const std::function<void()>& finish);
void speedUp(Player& player, Building& building);  // for gold; the job then is over, but not yet collected
void endJob(Building& building);                   // refuses before its time
// What waits to be collected counts from its end on. Tells once that it has come.
bool comesToCount(Building& building);
// The client asks for the end of other work as soon as that comes; who isn't there doesn't.
bool isOverdue(int64_t end);
void tellEnds(const Player& player, Next& next);  // of all that is under way in his city

}  // namespace server
