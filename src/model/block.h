// The players whom the player has blocked.
#pragma once
#include "model/state.h"

struct BlockedPlayer {
    std::string uid, name, guildShortName, head;
    int image = 0;
    int64_t power = 0;
    FIELDS(uid, name, guildShortName, head, image, power)
};

// Holds the blocked players in a map by uid, so isBlocked is a lookup of the key, and getBlocked
// gives them in the order of their uids as text, "10" before "9".
class BlockProxy : public Owner {
public:
    void setData(const Value& blockUsers);
    const std::map<std::string, BlockedPlayer>& getBlocked() const { return blocked; }  // by uid
    bool isBlocked(const std::string& uid) const { return blocked.contains(uid); }

private:
    std::map<std::string, BlockedPlayer> blocked;
};

namespace proxy {
inline BlockProxy& blockProxy = stateObject<BlockProxy>();
}
