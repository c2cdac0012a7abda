// What a player sets for himself, and others see of him.
#pragma once
#include "server/player.h"

namespace server {

inline const Part<std::string> newGameOf("newGame");  // the other game that he has asked for: its uid

void keepLogins(const Player& player, const Value& phone);  // those that his phone knows and the world has lost

inline const Part<int> imageOf("image", [](const Player&, std::string_view) { return 10001; });
inline const Part<std::string> headOf("head");  // the address of a picture of his own
inline const Part<std::string> flagOf("userflag", [](const Player&, std::string_view) { return std::string("GB"); });

}  // namespace server
