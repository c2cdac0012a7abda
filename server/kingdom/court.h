// The king and his court.
#pragma once
#include "engine/value.h"
#include "rules/buff.h"

#include <string>

namespace server {

std::string kingUid();
void crown(const std::string& uid);         // after a war; a new reign begins. Nobody: the throne is free
void resign(const std::string& uid);        // from whatever he is
int officeOf(const std::string& uid);       // as the chat marks it: 1 the king, then the posts; 0 for none
Buffs officeBuffs(const std::string& uid);  // what his place at court brings him
Value courtRecord();                        // as lists of kingdoms show it

}  // namespace server
