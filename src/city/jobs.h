// What keeps the buildings busy, and how it ends. Whoever ends a job, a tap on the building, its bar or a builder's
// hammer: the server is asked once, and the map follows its answer.
#pragma once
#include "model/building.h"

namespace jobs {

enum class Kind { None, Build, Upgrade, Destroy, Study, Heal, Train, Forge, Materials };
Kind kindOf(const Building& record);

struct Span {
    int64_t begin = 0, end = 0;  // seconds
};
Span spanOf(const Building& record);

constexpr bool isBuilding(Kind kind) { return kind >= Kind::Build && kind <= Kind::Destroy; }
// What was made waits for the player, the rest ends by itself.
constexpr bool isCollected(Kind kind) { return kind >= Kind::Train; }

bool canFinish(const Building& record);  // over, or its last minutes are free
void finish(int site);
void finishInTime(int site);  // what ends by itself, once it is over: to be called each second
// A building was built or is a level higher: what the reply says of it goes to the state, then the city shows it.
void rise(const Building& before, const Value& reply, int64_t power);  // the lord's, before he asked for it
void askForHelp(int site);                                             // of the alliance

}  // namespace jobs
