// The player's mailbox.
#pragma once
#include "server/player.h"

namespace server {
struct Lord;
// A new mail of that type: kept, and told through the push channel.
void deliver(Player& player, std::string_view type, const Value& mail);
// A prize that he claims there, under the name of what has brought it. `about`: a text that may name a place or a
// level.
constexpr int OWN_PLACE = 110244, ALLIANCE_PLACE = 6403037;
void sendPrize(Player& player, const Value& title, const Value& gift, int64_t para, int about = OWN_PLACE);
// What he has reached there and not claimed, once its time is up: it stays his.
void sendLeft(Player& player, const Value& title, const Value& gift);
void tellShieldHeld(Player& player, const Lord& attacker);
Value together(Value gift, const Value& more);  // counts by kind
Value mailWith(Player& player, int64_t id);     // missing when there is none
int64_t unreadMails(Player& player);
void changeMail(Player& player, const Value& mail);  // in place of the one with its id
}  // namespace server
