/*
 * Takes the blocked players from the blockUsers of a reply into the map of BlockProxy.
 */
#include "model/block.h"

#include "model/stateobject.h"

template BlockProxy& stateObject<BlockProxy>();

void BlockProxy::setData(const Value& blockUsers) { fill(blocked, blockUsers); }

static const ReplyKey blockUsers("blockUsers", [](const Value& users) { proxy::blockProxy.setData(users); });
