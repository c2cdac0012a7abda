// The ranking lists, kept for half an hour.
#pragma once
#include "model/state.h"

enum class Ranking { LordPower = 1, LordKills, LordCastleLevel, LordPlayerLevel, AlliancePower, AllianceKills };

class RankProxy : public Owner {
public:
    void setRank(Ranking kind, const Value& content);
    Value getRank(Ranking kind) const;  // missing when it has to be asked for

private:
    struct Kept {
        Value content;
        int64_t time = 0;
    };
    std::map<Ranking, Kept> ranks;
};

namespace proxy {
inline RankProxy& rankProxy = stateObject<RankProxy>();
}
