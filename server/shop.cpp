// What real money buys: the pretend store of the desktop build confirms each order at once.
#include "server/benefits.h"
#include "server/message.h"
#include "tables/offers.h"

namespace server {

static const Message paid("Google_Play_Payment", [](Player& player, const Value& order) -> Value {
    std::string product = order["ProductId"].text();
    // Works on any table whose rows have these three ids, and a match on one of them is enough. It
    // gives a pointer into the table, or null so that the next table is tried.
    auto find = [&](auto& table) {
        auto row = std::find_if(table.begin(), table.end(), [&](auto& each) {
            return each.pelmora_product_id == product || each.pelmora_sku == product || each.sku == product;
        });
        return row == table.end() ? nullptr : &*row;
    };
    if (auto* pack = find(config::tempGoldPrice)) {
        Value bought = player.more["goldPacks"];
        // sale1 comes only with the first purchase of a pack. With gold 100, addgold 10 and sale1
        // 50 he gets 160 the first time and 110 after that.
        player.gold += pack->gold + pack->addgold + (bought[pack->code] ? 0 : pack->sale1);
        player.remember("goldPacks", bought.with(std::to_string(pack->code), 1));
        player.did(Deed::BuyGold, 0, pack->gold);
    } else if (auto* card = find(config::tempMonthlyCard)) {
        // The 30 days count from now. In milliseconds they exceed 32 bits, hence the int64_t.
        Value held{{"state", 1}, {"endTime", now() + int64_t{30} * 86'400'000}};
        player.gold += card->gold;
        player.remember("monthlyCard", player.more["monthlyCard"].with(std::to_string(card->code), held));
    } else if (auto* package = find(config::tempPackage)) {
        player.gold += package->coin;
        for (auto& gift : package->content) player.tools[gift.thing.code] += gift.count;
        // The reply holds only gold, so the new tools have to be pushed.
        player.push(20013, {{"tools", player.toolList()}});
    } else if (!buyGrowthFund(player, product)) {
        throw Refused{Refusal::Broken, fmt::format("Nothing is sold as \"{}\"", product)};
    }
    // Reached only when something was sold; an unknown product has thrown before this.
    player.push(19002, {{"productId", product}});
    player.push(18004, {{"resource", player.stocks()}});
    return {{"gold", player.gold}};
});

}  // namespace server
