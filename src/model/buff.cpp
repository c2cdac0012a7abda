#include "model/buff.h"

static const ReplyKey key("totalBuff", [](const Value& totalBuff) { proxy::buffProxy.setData(totalBuff); });
static const PushCommand push(18008, [](const Value& body) { applyReply(body, {"totalBuff"}); });

void BuffProxy::setData(const Value& totalBuff) {
    if (totalBuff) fill(totals, totalBuff);
}

double BuffProxy::getBuff(int code) const {
    auto total = totals.find(code);
    return total == totals.end() ? 0 : total->second;
}
