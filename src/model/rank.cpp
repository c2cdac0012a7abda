/*
 * Stores each ranking with the server time of its arrival and gives an empty Value once it is
 * older than FRESH; exactly 1800 seconds still count as fresh.
 */
#include "model/rank.h"

#include "model/stateobject.h"
#include "model/system.h"

template RankProxy& stateObject<RankProxy>();

constexpr int64_t FRESH = 1800;  // seconds

void RankProxy::setRank(Ranking kind, const Value& content) { ranks[kind] = {content, proxy::now()}; }

Value RankProxy::getRank(Ranking kind) const {
    auto rank = ranks.find(kind);
    bool fresh = rank != ranks.end() && proxy::now() - rank->second.time <= FRESH;
    return fresh ? rank->second.content : Value();
}
