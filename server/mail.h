// The player's mailbox.
#pragma once
#include "server/world.h"

namespace server {
// A new mail of that type: kept, and told through the push channel.
void deliver(Player& player, std::string_view type, const Value& mail);
}  // namespace server
