// Whether the store goes on with the player's subscriptions: the server hears of it once after the login.
#include "city/scene.h"
#include "link/plugin.h"
#include "link/request.h"
#include "model/shop.h"
#include "model/stateobject.h"

struct ToldSubscriptions {
    bool isTold = false;
};
static ToldSubscriptions& subscriptions = stateObject<ToldSubscriptions>();

// "x|state", or "x|state|time of purchase"; the store says anything else when it knows of none.
static void tell(int card, std::string_view status) {
    std::vector<std::string> parts;
    for (size_t at = 0; at <= status.size();) {
        const size_t end = std::min(status.find('|', at), status.size());
        parts.emplace_back(status.substr(at, end - at));
        at = end + 1;
    }
    if (parts.size() != 2 && parts.size() != 3) return;
    Value content{{"subCode", card}, {"subState", parts[1]}};
    if (parts.size() == 3) content = content.with("purchaseTime", parts[2]);
    Request::send("CS_CHECK_SUB_STATE", content, {});
}

void checkSubscriptions() {
    if (std::exchange(subscriptions.isTold, true)) return;
    for (auto& card : config::tempSubscriptions)
        for (auto& product : proxy::shopProxy.getProductIds(card.code))
            plugin::getSubStatus(product, proxy::shopProxy.getSubscription(card.code).pelmora_sku,
                [code = card.code](const std::string& status) { tell(code, status); });
}
