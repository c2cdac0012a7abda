// The king and his court.
#pragma once
#include "rules/buff.h"

#include <optional>
#include <string>

namespace server {

struct Lord;

std::string kingUid();
std::optional<Lord> foreignKing(std::string_view uid);  // of a neighbouring kingdom
void seatKing();                                        // in the palace, unless there is war
Buffs officeBuffs(const std::string& uid);              // what his place at court brings him
void crown(const std::string& uid);                     // after a war; a new reign begins

}  // namespace server
