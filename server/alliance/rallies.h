// Rallies of the player's alliance.
#pragma once
#include "server/world/campaign.h"

namespace server {

// His troops are mustered already.
void callRally(Player& player, Campaign& campaign, March& march, int64_t lasts);
void joinRally(Player& player, Campaign& campaign, March& march, int64_t id);

// These two tell whether there is one under way.
bool hurryRally(Player& player, int64_t id, int percent);
bool leaveRally(Player& player, int64_t id);  // his troops go home; all do if he leads them

void remember(const Battle& battle);  // in the records of both leaders' alliances

std::vector<Value> alliedMarches(const Player& player);  // battles under way
Value alliedMarchList(const Player& player);             // the same as a flat list
void tellRallies(const Player& player, Next& next);      // when they set out and arrive

}  // namespace server
