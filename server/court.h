// The king and his court.
#pragma once
#include "rules/buff.h"

#include <string>

namespace server {

std::string kingUid();
Buffs officeBuffs(const std::string& uid);  // what his place at court brings him
void crown(const std::string& uid);         // after a war; a new reign begins

}  // namespace server
