// How far a lord is with what missions, achievements and events ask of him.
#pragma once
#include "server/activity/activities.h"

namespace server {

// What he has of it, or has done since `before`. What he has reached stays reached, whatever he loses before he claims
// it.
int64_t reached(Player& player, Deed deed, int subject, int64_t target, const Deeds& before = {});

}  // namespace server
