// The ranking lists, kept for half an hour.
#pragma once
#include "model/state.h"

enum class Rank { LordPower = 1, LordKills, LordCastleLevel, LordPlayerLevel, AlliancePower, AllianceKills };

class RankProxy : public Owner {
public:
    void setRank(Rank kind, const Value& content);
    Value getRank(Rank kind) const;  // missing when it has to be asked for

private:
    struct Kept {
        Value content;
        int64_t time = 0;
    };
    std::map<Rank, Kept> ranks;
};

namespace proxy {
inline RankProxy& rankProxy = stateObject<RankProxy>();
}
