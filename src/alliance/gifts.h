// What members get from their alliance: gifts with a time limit, and a box for all that they have collected.
#pragma once
#include "model/state.h"

#include <functional>

class ListView;
class Node;

struct GiftRecord {  // of CS_GET_GUILD_GIFT_LIST
    enum Status { Taken = 2, Waiting = 3 };
    Value _id;
    int code = 0, status = 0;
    Seconds expired;
    FIELDS(_id, code, status, expired)
};

void loadGifts(std::function<void()> then);  // into UnionGiftProxy
// Fills layout/Node_AllianceGifts.csb; `changed` follows each claim.
void showGifts(const Node& in, const std::function<void()>& changed);
