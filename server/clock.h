// The world's own clock, in milliseconds. What has come to pass while nobody was there is lived through at its own
// time: then the clock stands in the past.
#pragma once
#include "rules/day.h"

#include <algorithm>

namespace server {

int64_t now();
int64_t shownTime();  // what the player's clock shows, also while the past is lived through
inline int64_t today() { return day::of(now()); }
void setClock(int64_t now);

class Past {  // while it lives, the clock stands where it is put
public:
    explicit Past(int64_t time) { moveTo(time); }
    ~Past() { moveTo(0); }
    Past(const Past&) = delete;
    void moveTo(int64_t time);
    static bool lives();
};

struct Next {  // the first of several times that are still ahead
    int64_t after = 0, time = INT64_MAX;
    void meet(int64_t other) {
        if (other > after) time = std::min(time, other);
    }
};

}  // namespace server
