// The wishing well, the looks of the castle and the ship's gifts.
#include "server/activity/benefits.h"
#include "server/message.h"
#include "tables/goods.h"
#include "tables/resources.h"

namespace server {

// --- Wishes

// Each day begins with new free wishes and the first price; gifts and luck stay.
void refreshWishes(Player& player) {
    static const Part<int64_t> dayOf("wishDay");
    // The exchange stores today's date and compares the old one with it, so the clearing happens
    // once a day. The erased counts then read as 0, and priceOf begins at the first price again.
    if (std::exchange(dayOf(player), today()) == today()) return;
    std::erase_if(wishesOf(player), [](auto& each) { return each.first != "extraFreeWish" && each.first != "turn"; });
}

// What is left of the day's free wishes, over all kinds together and not below 0, plus the gifts.
// With 5 free, 3 made and 2 gifts that is 4. Without a well there are 3 free ones, and a level
// beyond the table takes its last place.
static int64_t freeWishes(Player& player) {
    auto& wishes = wishesOf(player);
    int64_t made = 0;
    for (auto* each : WishRow::KINDS) made += wishes[std::string(each->key)];
    int level = player.levelOf(building::wishingWell);
    int64_t free = level ? config::tempWish[std::min(level, int(config::tempWish.size()))].free : 3;
    return std::max<int64_t>(0, free - made) + wishes["extraFreeWish"];
}

constexpr int64_t FIRST_PRICE = 2, DEARER = 2, MOST_PAID = 20;  // of wishes for gold, a day

// The first price is stored only if the kind has none yet. The reference leads into the stored
// wishes, so raising it there lasts for the day.
static int64_t& priceOf(Player& player, const std::string& name) {
    return wishesOf(player).try_emplace(name + "WishGold", FIRST_PRICE).first->second;
}

static Value wishRecord(Player& player) {
    int64_t paid = 0;
    // Paid wishes have no counter of their own; the price tells them: at 8, (8 - 2) / 2 = 3 were
    // paid. The limit of 20 holds for the sum over all kinds, while each kind has its own price.
    for (auto* each : WishRow::KINDS) paid += (priceOf(player, std::string(each->key)) - FIRST_PRICE) / DEARER;
    return {{"totalCount", freeWishes(player) + std::max<int64_t>(0, MOST_PAID - paid)},
        {"wishTimes", toValue(wishesOf(player))}};
}

static const Message wishes("Building_Refresh_WishTimes", [](Player& player, const Value&) {
    refreshWishes(player);
    return wishRecord(player);
});

static const Message wish("Building_Fountain_Wish", [](Player& player, const Value& content) -> Value {
    refreshWishes(player);
    std::string name = content["resName"].text();
    // Level 0 is raised to 1, so that wishing works without a well too.
    auto& row = config::tempWish[std::clamp(player.levelOf(building::wishingWell), 1, int(config::tempWish.size()))];
    for (auto* kind : WishRow::KINDS) {
        if (kind->key != name) continue;
        auto& wishes = wishesOf(player);
        if (freeWishes(player) <= 0) {
            // No free wishes are left here, so the total counts only those that may still be
            // bought.
            demand(wishRecord(player)["totalCount"].num() > 0, Refusal::NotYet);
            int64_t& price = priceOf(player, name);
            player.payGold(price);
            price += DEARER;
        } else if (wishes["extraFreeWish"] > 0) {
            // Gifts go first and aren't counted under the name, since freeWishes would otherwise
            // take them off the day's free ones as well.
            --wishes["extraFreeWish"];
        } else {
            ++wishes[name];
        }
        // Luck by a fixed turn: half of the wishes once the amount, the others two, five or ten times.
        static constexpr int turns[] = {1, 2, 1, 5, 1, 2, 1, 10, 1, 2, 1, 5, 1, 2, 1, 10, 1, 5, 1, 2};
        // The turn outlives the day, and the remainder brings it back to the start after 20
        // wishes. At turn 7 the factor is 10, so an amount of 100 brings 1000.
        const int times = turns[wishes["turn"]++ % int64_t(std::size(turns))];
        const int64_t gained = row.*kind->amount * times;
        player.*kind->amount += gained;
        player.did(Deed::Wish, 0);
        return join(join(player.stocks(), wishRecord(player)),
            {{"steel", player.steel}, {"inCome", gained}, {"calculation", times}});
    }
    throw Refused{Refusal::Broken, fmt::format("Nobody wishes for {}", name)};
});

// --- Looks of the castle

static const Part<int> skinOf("castleSkin");        // that it wears
static const Part<Counts> skinEnds("castleSkins");  // of those that he owns

static bool hasSkin(const Player& player, int code) {
    auto end = skinEnds(player).find(code);
    return end != skinEnds(player).end() && end->second > now();
}

// Tests the end itself, because an expired skin stays in skinOf until wornOut has run.
int wornSkin(const Player& player) { return hasSkin(player, skinOf(player)) ? skinOf(player) : 0; }

static void prolong(Player& player, const GoodsRow& skin, int64_t times) {
    int64_t& end = skinEnds(player)[skin.code];
    // Adds to the time that is left, or starts from now if it is over or the skin is new. With 2
    // days left, two items of 7 days each make 16 days. The amount is in seconds, the end in
    // milliseconds.
    end = std::max(end, now()) + skin.para.amount * int64_t{1000} * times;
}

// They also come as items: those go to the others by themselves.
static const Beat unpackSkins([](Player& player) {
    const size_t held = player.tools.size();
    // The test also does the work: each skin is credited with its full number just before it
    // leaves the bag.
    std::erase_if(player.tools, [&player](auto& tool) {
        auto* row = config::tempGoods.find(tool.first);
        const bool isSkin = row && row->useType == "skin";
        if (isSkin) prolong(player, *row, tool.second);
        return isSkin;
    });
    // An unchanged size means that no skin was found, so the client is sent no new bag.
    if (player.tools.size() == held) return false;
    player.push(Push::bag, {{"tools", player.toolList()}});
    return true;
});

static Value skins(const Player& player) {
    std::vector<Value> list;
    for (auto& [code, end] : skinEnds(player))
        if (hasSkin(player, code))
            list.push_back({{"id", code}, {"skinCode", code}, {"skinEndTime", end}, {"inuse", code == skinOf(player)}});
    return {{"mycastleskins", Value::list(list)}};
}

static const Message ownSkins("CS_GET_CASTLE_SKINS", [](Player& player, const Value&) { return skins(player); });

static const Message buySkin("CS_BUY_CASTLE_SKIN", [](Player& player, const Value& content) -> Value {
    int code = int(content["code"].num());
    auto& item = config::tempGoods[code];
    // Checked before gold is taken, so nothing is paid for an item that is no skin or has no
    // price.
    demand(item.useType == "skin" && item.price > 0, fmt::format("{} isn't for sale", code));
    player.payGold(item.price);
    prolong(player, item, 1);
    return {{"gold", player.gold}};
});

static const Message useSkin("CS_USE_CASTLE_SKIN", [](Player& player, const Value& content) -> Value {
    const int code = int(content["id"].num());
    // Code 0 takes the skin off and needs no ownership.
    demand(code == 0 || hasSkin(player, code), Refusal::Items);
    skinOf(player) = code;
    player.push(Push::castleSkin, {{"code", code}});
    return {{"skinCode", code}};
});

// Resets the skin once its time is over and tells the client, which would otherwise go on showing
// it.
static const Beat wornOut([](Player& player) {
    if (!skinOf(player) || hasSkin(player, skinOf(player))) return false;
    skinOf(player) = 0;
    player.push(Push::castleSkin, {{"code", 0}});
    return true;
});

// The login tells nothing of the look that the castle wears.
static const Command bound(Push::bind, [](Player& player, const Value&) {
    if (const int code = wornSkin(player)) player.push(Push::castleSkin, {{"code", code}});
});

// --- The ship brings something every hour

static const Message ship("Time_Reward", [](Player& player, const Value&) -> Value {
    ShipGift& gift = shipGiftOf(player);
    demand(gift.nextTime <= now(), Refusal::NotYet);
    // The gift on board is handed over before the next one replaces it.
    player.tools[gift.code] += gift.num;
    static constexpr int gifts[] = {200201, 200300, 200330, 200203};
    const int64_t turn = gift.turn + 1;
    // The hour runs from the moment of collecting, so hours missed don't pile up. After turn 3
    // comes 4, and 4 % 4 = 0 begins the list again.
    gift = {.code = gifts[turn % 4], .num = 1, .nextTime = now() + HOUR, .turn = turn};
    return {{"tools", player.toolList()}, {"timeReward", toValue(gift)}};
});

}  // namespace server
