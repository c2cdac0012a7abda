// Troops in a list: who leads them, then the soldiers, two kinds a row. An army is {"42300001": 500}.
#pragma once
#include "engine/fields.h"

class Node;

struct Leader {
    int code = 0, level = 0;  // 0: none, or not known
    FIELDS(code, level)
};
int64_t countOf(const Value& army);
enum class Known { No, About, Exactly };  // how many they are
void addArmy(Node& to, const Value& army, Leader leader, Known counts = Known::Exactly);
