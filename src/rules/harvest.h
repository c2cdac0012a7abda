// What farms, sawmills and mines bring in. A kind is the code of its building.
#pragma once
#include "rules/buff.h"

#include <cstdint>

namespace harvest {
struct Field {
    int code = 0, level = 0;
    int64_t since = 0;                     // it was collected last; seconds, as all times here
    int64_t boostBegin = 0, boostEnd = 0;  // in which it brings twice as much
};

double bonus(int kind, const Buff& buff);              // 0.25: a quarter more
double hourly(int kind, int level, const Buff& buff);  // without a boost
double room(int kind, int level, const Buff& buff);    // then it stands still, unless boosted
double ready(const Field& field, int64_t now, const Buff& buff);
}  // namespace harvest
