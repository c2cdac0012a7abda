// Troops in a list: who leads them, then the soldiers, two kinds a row. An army is {"42300001": 500}.
#pragma once
#include "engine/fields.h"

class Node;

struct Leader {
    int code = 0, level = 0;  // 0: none
    FIELDS(code, level)
};
int64_t countOf(const Value& army);
void addArmy(Node& to, const Value& army, Leader leader, bool areCounted = true);
