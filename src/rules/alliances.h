// What an alliance can grow to.
#pragma once
#include "rules/buff.h"

namespace alliances {
inline int members(const Buff& buff) { return 50 + int(buff(buff::allianceMembers)); }
}  // namespace alliances
