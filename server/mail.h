// The player's mailbox.
#pragma once
#include "server/world.h"

namespace server {
// A new mail of that type: kept, and told through the push channel.
void deliver(Player& player, std::string_view type, const Value& mail);
Value mailWith(Player& player, int64_t id);  // missing when there is none
int64_t unreadMails(Player& player);
void changeMail(Player& player, const Value& mail);  // in place of the one with its id
}  // namespace server
