// Jobs of buildings that gold or items finish ahead of time, as getTimeLeft names them: "Building_Upgrade_SpeedUp".
#pragma once
#include "link/request.h"
#include "model/building.h"

namespace speedup {
TimeLeft timeLeft(int64_t buildingId);
std::string_view completeMessage(std::string_view speedUp);  // tells what is done, in notices and to the server
// Pays for the rest of a building's job; `done` follows a success, also when the screen has gone.
void buy(int64_t buildingId, std::string_view speedUp, int64_t cost, std::function<void()> done,
    Request::Callbacks callbacks);
void storeHealed(const Value& reply);     // the soldiers who are well again
void raiseDefense(const Building& wall);  // by what its new level adds; others are passed over
}  // namespace speedup
