// The mystery shop: other goods each day, and at each refresh.
#include "server/lord/missions.h"
#include "server/message.h"
#include "server/shop/shop.h"
#include "server/world/land.h"
#include "tables/goods.h"

namespace server {

namespace {
// The wares themselves aren't kept. The day in until and the number of refreshes are enough for
// wareAt to work them out again, and sold holds ids such as 23 for row 2, place 3.
struct Market {
    int64_t until = 0;
    int refreshed = 0;
    Counts sold;  // places
    FIELDS(until, refreshed, sold)
};
// The cost is for all the pieces together, not for one. costType is "gold" or the name of a stock
// that Player::stock knows.
struct Ware {
    int code = 0;
    int64_t count = 0, cost = 0;
    std::string_view costType;
    int grade = 0;  // 1 to 3
};
constexpr int ROWS = 4, PLACES = 4;
constexpr int SPECIAL = 21;  // row and place of what is praised, and stays, for the whole day
// Resources, speed-ups, boosts and others; all have a price in the shop.
constexpr int WARES[ROWS][8] = {{200301, 200311, 200321, 200331, 200300, 200310, 200320, 200330},
    {200200, 200201, 200202, 200203, 200204, 200206, 200208, 200216},
    {200410, 200414, 200416, 200422, 200427, 200450, 200220, 200380},
    {200002, 200031, 200033, 200350, 200370, 200004, 200380, 200001}};
}  // namespace

static const PassingPart<Market> marketOf("blackMarket", day::end);

// Works out what lies at a place from the day, the refreshes and the place alone. The list and the
// purchase both rely on getting the same answer here, so a change to the dice or to WARES changes
// what is on offer during a running day.
static Ware wareAt(const Market& market, int row, int place) {
    const bool isSpecial = row == SPECIAL / 10 && place == SPECIAL % 10;
    // Each place has ten question numbers to itself, 230 to 239 for row 2, place 3, so the five
    // throws below don't meet those of a neighbour. The special place throws as if nothing had
    // been refreshed, which keeps it the same all day.
    auto dice = [&, question = row * 100 + place * 10](int which, uint32_t below) {
        return chance(int(day::of(market.until)), isSpecial ? 0 : market.refreshed, question + which, below);
    };
    // The places take turns, so that no row has the same twice.
    const int code = WARES[row - 1][(place * 2 - 2 + int(dice(0, 2))) % 8];
    const int grade = isSpecial ? 3 : int(dice(1, 4));
    // An item without a price counts as one gold apiece, so that the cost below has something to
    // start from.
    const int64_t count = 1 + dice(2, 5), price = std::max(1, config::tempGoods[code].price);
    // Each grade takes another 20 percent off: 4 pieces at 50 gold in grade 2 cost 200 * 50 / 100
    // = 100. Division rounds down, so the cost is held at one gold or more.
    const int64_t gold = std::max<int64_t>(1, count * price * (90 - 20 * grade) / 100);
    constexpr int64_t WOOD_A_GOLD = 400;
    // The first row and the special place are always for gold. Elsewhere a throw of zero out of
    // four leads on to wood or food.
    if (row == 1 || isSpecial || dice(3, 4)) return {code, count, gold, "gold", grade};
    return {code, count, gold * WOOD_A_GOLD, dice(4, 2) ? "wood" : "food", grade};
}

// The item id is what the purchase sends back. The discount is the counterpart of the percentage
// in wareAt: grade 2 pays 50 and shows 50, so the two formulas must change together.
static Value goodsOf(const Market& market) {
    Value rows = Value::map({});
    for (int row = 1; row <= ROWS; ++row) {
        Value wares = Value::map({});
        for (int place = 1; place <= PLACES; ++place) {
            const Ware ware = wareAt(market, row, place);
            const int id = row * 10 + place;
            wares = wares.with(std::to_string(place),
                {{"code", ware.code}, {"count", ware.count}, {"cost", ware.cost}, {"costType", ware.costType},
                    {"discount", 10 + 20 * ware.grade}, {"color", ware.grade}, {"receive", !market.sold.contains(id)},
                    {"item", id}});
        }
        rows = rows.with(std::to_string(row), wares);
    }
    return rows;
}

static int64_t refreshPrice(const Market& market) { return int64_t{50} * market.refreshed; }  // the first is free

static const Message wares("CS_BLACK_MARKET", [](Player& player, const Value&) -> Value {
    const Market& market = marketOf(player);
    const Ware special = wareAt(market, SPECIAL / 10, SPECIAL % 10);
    // The full price for all the pieces, to set against the lowered cost.
    const int64_t price = special.count * config::tempGoods[special.code].price;
    return {{"goodsList", goodsOf(market)},
        {"todayValues", {{"code", special.code}, {"count", special.count}, {"cost", special.cost}, {"oldCost", price}}},
        {"needGold", refreshPrice(market)}, {"nextDay", market.until}};
});

static const Message refresh("CS_BLACK_MARKET_REFRESH", [](Player& player, const Value&) -> Value {
    Market& market = marketOf(player);
    // Paid before the count goes up, because the price depends on it: 0, then 50, then 100. The
    // needGold in the reply is already that of the next refresh.
    player.payGold(refreshPrice(market));
    ++market.refreshed;
    market.sold.clear();
    return {{"gold", player.gold}, {"goodsList", goodsOf(market)}, {"needGold", refreshPrice(market)}};
});

static const Message buy("CS_BLACK_MARKET_BUY", [](Player& player, const Value& content) -> Value {
    Market& market = marketOf(player);
    const int id = int(content["item"].num()), row = id / 10, place = id % 10;
    // The id is split into its digits, so both need checking: 47 would be row 4, place 7, which
    // WARES has no place for.
    demand(row >= 1 && row <= ROWS && place >= 1 && place <= PLACES, "It isn't on offer");
    demand(!market.sold.contains(id), Refusal::Bought);
    const Ware ware = wareAt(market, row, place);
    // Another day may have begun since he saw it.
    const bool isShown = content["code"].num(ware.code) == ware.code && content["cost"].num(ware.cost) == ware.cost;
    // The code and cost he saw are compared with the ware as it is now, before anything is paid. A
    // field he didn't send takes the present value and so passes.
    demand(isShown, Refusal::Gone);
    if (ware.costType == "gold") player.payGold(ware.cost);
    else
        demand(*player.stock(ware.costType) >= ware.cost, Refusal::Resources),
            *player.stock(ware.costType) -= ware.cost;
    market.sold[id] = 1;
    countQuest(player, Quest::Wares);
    player.tools[ware.code] += ware.count;
    return join(player.stocks(), {{"reward", toValue(Counts{{ware.code, ware.count}})}});
});

}  // namespace server
