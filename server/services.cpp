// The wishing well, the looks of the castle and the ship's gifts.
#include "server/benefits.h"
#include "server/message.h"
#include "tables/goods.h"

namespace server {

// --- Wishes

// Each day begins with new free wishes and the first price; gifts and luck stay.
void refreshWishes(Player& player) {
    // Days are counted from now() in milliseconds, so a new one begins at each multiple of
    // 86,400,000 and not a day after the last wish.
    const int64_t today = now() / 86'400'000;
    if (player.more["wishDay"].num() == today) return;
    player.remember("wishDay", today);
    const Value wishes = player.more["wishTimes"];
    // Only these two members are carried over. The counts by kind and the "WishGold" prices drop
    // out, so the counts read as 0 and wishRecord() fills in the first price. Whatever else should
    // outlive the day must be copied here.
    player.remember("wishTimes", {{"extraFreeWish", wishes["extraFreeWish"].num()}, {"turn", wishes["turn"].num()}});
}

static int64_t freeWishes(const Player& player) {
    Value wishes = player.more["wishTimes"];
    int64_t made = 0;
    for (auto* each : WishRow::KINDS) made += wishes[each->key].num();
    int level = player.levelOf(building::wishingWell);
    // Without a well there are 3 free wishes. A level beyond the table gets the last row, which
    // relies on rows numbered from 1 up to the size.
    int64_t free = level ? config::tempWish[std::min(level, int(config::tempWish.size()))].free : 3;
    // Gifts are added after the floor at 0, so used-up daily wishes can't eat them: 3 free, 3 made
    // and 2 gifts leave 2.
    return std::max<int64_t>(0, free - made) + wishes["extraFreeWish"].num();
}

// Each kind has a price of its own that climbs by DEARER, but MOST_PAID is shared by all kinds
// together.
constexpr int64_t FIRST_PRICE = 2, DEARER = 2, MOST_PAID = 20;  // of wishes for gold, a day

static Value wishRecord(const Player& player) {
    Value wishes = player.more["wishTimes"];
    int64_t paid = 0;
    for (auto* each : WishRow::KINDS) {
        const std::string price = fmt::format("{}WishGold", each->key);
        if (!wishes[price]) wishes = wishes.with(price, FIRST_PRICE);
        // Paid wishes aren't stored; they are read back from the prices. A price of 6 means (6 -
        // 2) / 2 = 2 paid. So a price may only move in steps of DEARER from FIRST_PRICE, or the
        // day's limit goes wrong.
        paid += (wishes[price].num() - FIRST_PRICE) / DEARER;
    }
    return {{"totalCount", freeWishes(player) + std::max<int64_t>(0, MOST_PAID - paid)}, {"wishTimes", wishes}};
}

static const Message wishes("Building_Refresh_WishTimes", [](Player& player, const Value&) {
    refreshWishes(player);
    return wishRecord(player);
});

static const Message wish("Building_Fountain_Wish", [](Player& player, const Value& content) -> Value {
    refreshWishes(player);
    std::string name = content["resName"].text();
    auto& row = config::tempWish[std::clamp(player.levelOf(building::wishingWell), 1, int(config::tempWish.size()))];
    for (auto* kind : WishRow::KINDS) {
        if (kind->key != name) continue;
        Value record = wishRecord(player)["wishTimes"];
        if (freeWishes(player) > 0) {
            // Gifts are spent first and leave the kind's count alone, since freeWishes() takes
            // that count off the daily wishes only.
            int64_t extra = record["extraFreeWish"].num();
            record = extra > 0 ? record.with("extraFreeWish", extra - 1) : record.with(name, record[name].num() + 1);
        } else {
            // No free wish is left here, so totalCount is just what remains of the paid ones.
            demand(wishRecord(player)["totalCount"].num() > 0, Refusal::NotYet);
            int64_t price = record[name + "WishGold"].num();
            // Paying comes before anything of this wish is remembered, so a throw here leaves
            // count, price and turn as they were.
            player.payGold(price);
            record = record.with(name + "WishGold", price + DEARER);
        }
        // Luck by a fixed turn: half of the wishes once the amount, the others two, five or ten times.
        static constexpr int turns[] = {1, 2, 1, 5, 1, 2, 1, 10, 1, 2, 1, 5, 1, 2, 1, 10, 1, 5, 1, 2};
        // The turn is read before it is raised, and refreshWishes() keeps it from day to day:
        // turns 7 and 27 both give ten times the amount.
        int times = turns[record["turn"].num() % int64_t(std::size(turns))];
        player.remember("wishTimes", record.with("turn", record["turn"].num() + 1));
        const int64_t gained = row.*kind->amount * times;
        player.*kind->amount += gained;
        player.did(Deed::Wish, 0);
        return join(join(player.stocks(), wishRecord(player)),
            {{"steel", player.steel}, {"inCome", gained}, {"calculation", times}});
    }
    throw Refused{Refusal::Broken, fmt::format("Nobody wishes for {}", name)};
});

// --- Looks of the castle

static Value skins(const Player& player) {
    std::vector<Value> list;
    int64_t used = player.more["castleSkin"].num();
    // Looks that have run out stay in the record and are only left out of the list.
    for (auto [code, end] : player.more["castleSkins"].members())
        if (end.num() > now())
            list.push_back({{"id", toNumber(code)}, {"skinCode", toNumber(code)}, {"skinEndTime", end},
                {"inuse", toNumber(code) == used}});
    return {{"mycastleskins", Value::list(list)}};
}

static const Message ownSkins("CS_GET_CASTLE_SKINS", [](Player& player, const Value&) { return skins(player); });

static const Message buySkin("CS_BUY_CASTLE_SKIN", [](Player& player, const Value& content) -> Value {
    int code = int(content["code"].num());
    auto& item = config::tempGoods[code];
    demand(item.useType == "skin" && item.price > 0, fmt::format("{} isn't for sale", code));
    player.payGold(item.price);
    Value owned = player.more["castleSkins"];
    // Buying a look that still runs adds to its end; one that has run out, or was never owned,
    // starts from now. The amount is in seconds, and the 64-bit factor keeps the milliseconds from
    // overflowing.
    int64_t end = std::max(owned[code].num(), now()) + item.para.amount * int64_t{1000};
    player.remember("castleSkins", owned.with(std::to_string(code), end));
    return {{"gold", player.gold}};
});

static const Message useSkin("CS_USE_CASTLE_SKIN", [](Player& player, const Value& content) -> Value {
    int64_t code = content["id"].num();
    // Code 0 takes the look off and needs no ownership; any other must still be running.
    demand(code == 0 || player.more["castleSkins"][code].num() > now(), Refusal::Items);
    player.remember("castleSkin", code);
    player.push(20020, {{"code", code}});
    return {{"skinCode", code}};
});

// The login tells nothing of the look that the castle wears.
static const Command bound(10001, [](Player& player, const Value&) {
    const int64_t code = player.more["castleSkin"].num();
    if (player.more["castleSkins"][code].num() > now()) player.push(20020, {{"code", code}});
});

// --- The ship brings something every hour

static const Message ship("Time_Reward", [](Player& player, const Value&) -> Value {
    Value gift = player.more["timeReward"];
    demand(gift["nextTime"].num() <= now(), Refusal::NotYet);
    // He gets the gift remembered at the last visit, the one he was shown, and only then is the
    // next one chosen.
    player.tools[int(gift["code"].num())] += gift["num"].num();
    static constexpr int gifts[] = {200201, 200300, 200330, 200203};
    // The turn picks the next gift in a circle of four: turn 5 gives gifts[1], 200300. The hour
    // counts from this visit, so missed hours don't pile up.
    int64_t turn = gift["turn"].num() + 1;
    player.remember(
        "timeReward", {{"code", gifts[turn % 4]}, {"num", 1}, {"nextTime", now() + 3'600'000}, {"turn", turn}});
    return {{"tools", player.toolList()}, {"timeReward", player.more["timeReward"]}};
});

}  // namespace server
