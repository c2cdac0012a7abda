// The bag: buying, using, opening and composing items.
#include "model/reward.h"
#include "rules/energy.h"
#include "server/activity/benefits.h"
#include "server/city/jobs.h"
#include "server/field/field.h"
#include "server/lord/missions.h"
#include "server/shop/shop.h"
#include "server/world/marches.h"
#include "tables/bonuses.h"
#include "tables/goods.h"
#include "tables/offers.h"

namespace server {

// What the boosts of the city grant while they run.
static constexpr struct {
    // Both ends of a range belong to it. A range may stand in several rows, one for each buff:
    // 200427 and 200428 have four, so one boost raises the gathering of all four resources.
    int from, to, buff;
    double value;
} boosts[] = {{200409, 200413, buff::peaceShield, 1}, {200414, 200415, buff::troopAttack, 0.2},
    {200416, 200417, buff::troopDefence, 0.2}, {200424, 200425, buff::hidden, 1}, {200426, 200426, buff::strawArmy, 1},
    {200427, 200428, buff::foodGathering, 0.5}, {200427, 200428, buff::woodGathering, 0.5},
    {200427, 200428, buff::ironGathering, 0.5}, {200427, 200428, buff::silverGathering, 0.5},
    {200450, 200450, buff::marchShare, 0.25}, {200451, 200451, buff::marchShare, 0.5}};

// Either sign of a new player is enough: a castle of level 9 has the truce on its first day, and
// one of level 5 has it long after. An attack of his own ends it in both cases.
bool hasTruce(const Player& player) {
    constexpr int GROWN = 6;
    constexpr int64_t FIRST_DAYS = 2 * DAY;
    const bool isNew = player.castleLevel() < GROWN || now() - player.firstLoadTime < FIRST_DAYS;
    return isNew && !hasAttacked(player);
}
// The Buffs start empty and are filled by addBoosts alone, so a shield from any other source
// doesn't count here. The time may lie ahead, which tells whether a shield will still hold at that
// moment.
bool isShielded(const Player& player, int64_t time) {
    Buffs boosts;
    addBoosts(player, boosts, time);
    return boosts.of(buff::peaceShield) > 0 || boosts.of(buff::truce) > 0;
}

// Both codes belong to the range. An entry may still be in usingGoods after its end, so finding
// the code isn't enough and the end is compared with now as well.
bool isInUse(const Player& player, int first, int last) {
    return std::ranges::any_of(player.usingGoods,
        [=](auto& each) { return each.first >= first && each.first <= last && each.second > now(); });
}

// Boosts of one buff don't add up, the greatest value counts: with 200450 and 200451 both running
// marchShare is 0.5, not 0.75. A value that the caller put into buffs before takes part in this
// too, so it matters what is added before this call and what after it.
void addBoosts(const Player& player, Buffs& buffs, int64_t time) {
    for (auto& [code, end] : player.usingGoods)
        for (auto& each : boosts)
            if (end > time && code >= each.from && code <= each.to)
                buffs[each.buff] = std::max(buffs[each.buff], each.value);
    // The truce is judged by the present moment, whatever time was passed.
    if (hasTruce(player)) buffs[buff::truce] = 1;
}

// Moves an end time back by the seconds saved and leaves it there, even if it now lies in the
// past; nothing is completed here. The kind and the state of the building decide which clock is
// meant: the healing, the job or the building work.
static void hurry(Player& player, const std::string& kind, int64_t building, int64_t seconds) {
    int64_t saved = seconds * 1000;
    Building& at = player.building(building);
    // A hospital that is itself being built or torn down is hurried like other buildings.
    // Otherwise a plain speedUp there goes to the wounded, and is refused when there are none.
    const bool heals = at.code == building::hospital && at.status != Building::Rising;
    if (kind == "treatEndTime" || (kind == "speedUp" && heals)) {
        demand(!player.treatArmy.empty(), Refusal::NotYet);
        player.treatEndTime -= saved;
        return;
    }
    // A working building takes any kind that gets this far except endUpgradeTime, which is meant
    // for building work and would otherwise be spent on the job.
    demand(
        at.status == Building::Rising || (at.status == Building::Working && kind != "endUpgradeTime"), Refusal::NotYet);
    if (at.status == Building::Working) {
        at.job.end -= saved;
        return;
    }
    (at.isTornDown() ? at.endDestroyTime : at.endUpgradeTime) -= saved;
    // Just building work gets here, since healing and jobs have returned above. The worker has an
    // end time of his own, which must move by the same amount, or he would stay busy after his
    // building is done.
    for (auto& [id, worker] : player.workers)
        if (worker.buildingId == at.id) worker.workEndTime -= saved;
}

// The points are a running total that no level uses up, and lvexp is compared with that total. One
// gain can therefore pass several levels: if levels 3 and 4 ask for 100 and 300, a player of level
// 2 who reaches 350 goes through both. The loop ends at the last level, which has no next row.
void gainVipPoints(Player& player, int64_t points) {
    auto& levels = config::tempVIP;
    player.vipPoints += int(points);
    while (levels.find(player.vipLevel + 1) && player.vipPoints >= levels[player.vipLevel + 1].lvexp) ++player.vipLevel;
    tellVipPackages(player);
}

// What an item did, for the caller to finish: reply holds the fields that changed, and opened the
// goods that came out, which are not yet in the bag.
struct Effect {
    Value reply = Value::map({});
    Counts opened;
};

// Does what useType says, for num items at once. Payment is the caller's part and comes before,
// and so is putting effect.opened into the bag. The order of the cases counts: a useType that
// names a stock is taken first, and para1 is looked at when no kind before it matched.
static void apply(Player& player, const GoodsRow& item, int64_t num, const Value& content, Effect& effect) {
    int64_t amount = item.para.amount * num;
    auto add = [&](std::string_view key, const Value& value) { effect.reply = effect.reply.with(key, value); };
    auto& kind = item.useType;

    if (int64_t* stock = player.stock(kind)) {
        *stock += amount;
        add(kind, *stock);
    } else if (kind == "speedUp" || kind == "endUpgradeTime" || kind.ends_with("EndTime")) {
        int64_t building = content["id"].num();
        hurry(player, kind, building, amount);
        // The quest counts items, not the time they save.
        countQuest(player, Quest::SpeedUp, num);
        // The hospital, the building and the workers all go into the reply, because hurry may have
        // changed any of them.
        effect.reply = join(join(effect.reply, player.hospital()),
            {{"building", player.building(building).record()}, {"workers", player.workersRecord()}});
    } else if (kind == "exp") {
        player.gainExp(amount);
        add("exp", player.exp);
    } else if (kind == "manual") {
        // The inner min stops the gain at MOST, and the outer max keeps energy that was already
        // above it. If MOST were 100, then 90 and 50 more would give 100, while 130 would stay 130
        // and not drop.
        player.energy = std::max(player.energy, std::min(player.energy + int(amount), energy::MOST));
        add("manual", player.energy);
        add("manualLastRefreshTime", player.energyTime);
    } else if (kind == "vipPoints") {
        // Asked before the points are added, since at the highest level they would lead nowhere.
        demand(config::tempVIP.find(player.vipLevel + 1), Refusal{-2712});  // the highest level
        gainVipPoints(player, amount);
        add("vipPoints", player.vipPoints);
        add("vipLevel", player.vipLevel);
    } else if (kind == "vipTime") {
        // Time still left is kept and added to. If it ran out long ago the count starts from now,
        // or part of the new time would already be over.
        player.vipEndTime = std::max(player.vipEndTime, now()) + amount * 1000;
        add("vipEndTime", player.vipEndTime);
        add("totalBuff", toValue(player.buffs()));
    } else if (kind == "buff" || kind == "8117") {
        int64_t begin = now();  // those of a kind run one after the other, the strongest and longest first
        for (auto& row : config::tempCityBuff)
            for (auto& [other, end] : player.usingGoods) {
                // Just boosts that still run and share a row of tempCityBuff with the new item
                // affect its time. Others run beside it untouched.
                if (end <= now() || !std::ranges::count(row.items, item.code) || !std::ranges::count(row.items, other))
                    continue;
                // A higher code counts as the stronger one. If 200415 for one hour joins 200414
                // with two hours left, it starts now and 200414 ends in three hours. The other way
                // round, the new 200414 waits until 200415 ends. The same code again lands in the
                // else branch and so extends itself.
                if (other < item.code) end += amount * 1000;
                else begin = std::max(begin, end);
            }
        player.usingGoods[item.code] = begin + amount * 1000;
        add("usingGoods", toValue(player.usingGoods));
        add("totalBuff", toValue(player.buffs()));
    } else if (kind == "worker") {
        Worker& worker = player.workers[2];
        // As with vipTime, the hire goes on from its present end, or from now if that is past.
        worker.exceedTime = std::max(worker.exceedTime, now()) + amount * 1000;
        add("workers", player.workersRecord());
    } else if (kind == "wish") {
        // Here num itself is added, and the amount in the item's row plays no part.
        wishesOf(player)["extraFreeWish"] += num;
        add("wishTimes", toValue(wishesOf(player)));
    } else if (kind == "resetSkill") {
        player.talents.clear();
        effect.reply = join(effect.reply, player.talentRecord());
    } else if (kind == "feast") {  // his guests are no part of this world
    } else if (!item.para1.empty()) {
        for (auto& [code, count] : item.para1) effect.opened[code] += count * num;
    } else {
        throw Refused{Refusal::Broken, fmt::format("Item {} isn't used so", item.code)};
    }
}

// A request without a number means one. Zero and less are refused, since a negative count would
// turn a payment into a gain. The upper limit keeps products small: an int price times a million
// stays far inside int64_t.
static int64_t countOf(const Value& content) {
    int64_t num = content["num"].num(1);
    demand(num > 0 && num < 1'000'000, fmt::format("{} of them", num));
    return num;
}

// Pays, applies, then puts what was opened into the bag. The tool list is made last so that it
// shows both the payment and the new goods.
static Value use(Player& player, const Value& content) {
    int code = int(content["code"].num());
    int64_t num = countOf(content);
    player.payTool(code, num);
    Effect effect;
    apply(player, config::tempGoods[code], num, content, effect);
    for (auto& [opened, count] : effect.opened) player.tools[opened] += count;
    Value reply = join(effect.reply, {{"useCode", code}, {"useNum", num}, {"tools", player.toolList()}});
    return effect.opened.empty() ? reply : reply.with("openGoods", toValue(effect.opened));
}
static const Message useGoods("Use_Goods", use);
// The handler goes by the code in the content and not by the name of the message, so these three
// can share it.
static const Message useWish("Use_Goods_200031", use);
static const Message feast("Use_Goods_200800", use);

static const Message moveAnywhere("Use_Goods_200001", [](Player& player, const Value& content) -> Value {
    player.payTool(200001);
    const auto [x, y] = moveByChance(player, rowOf(content, "y"));
    return {{"x", x}, {"y", shownRow(y)}, {"useCode", 200001}, {"useNum", 1}, {"tools", player.toolList()}};
});

// Takes the gold and nothing more; handing over the item is left to the caller. A price of zero
// means that the item isn't sold, not that it is free.
static void buy(Player& player, int code, int64_t num) {
    auto* item = config::tempGoods.find(code);
    demand(item && item->price > 0, fmt::format("{} isn't for sale", code));
    player.payGold(item->price * num);
}

static const Message purchase("Purchase_Goods", [](Player& player, const Value& content) -> Value {
    int code = int(content["code"].num());
    int64_t num = countOf(content);
    buy(player, code, num);
    player.tools[code] += num;
    return {{"gold", player.gold}, {"tools", player.toolList()}, {"addGoods", toValue(Counts{{code, num}})}};
});

// The item itself doesn't enter the bag, just what it opens. One is bought and used, whatever
// number the request holds.
static const Message purchaseAndUse("Purchase_And_Use_Goods", [](Player& player, const Value& content) -> Value {
    int code = int(content["code"].num());
    buy(player, code, 1);
    Effect effect;
    apply(player, config::tempGoods[code], 1, content, effect);
    for (auto& [opened, count] : effect.opened) player.tools[opened] += count;
    return join({{"gold", player.gold}, {"tools", player.toolList()}}, effect.reply);
});

// All that there is goes into as many as it covers.
static const Message compose("Compose_Goods", [](Player& player, const Value& content) -> Value {
    int code = int(content["code"].num());
    auto* recipe = config::tempCompose.find(code);
    demand(recipe, fmt::format("{} isn't made of others", code));
    // Starts at the greatest number so that the first material sets it.
    int64_t num = std::numeric_limits<int64_t>::max();
    for (size_t i = 0; i < recipe->material.size(); ++i) {
        auto held = player.tools.find(recipe->material[i]);
        // The scarcest material decides, and a missing one makes it zero, which min then keeps.
        // Holding 7 and 10 where 3 and 4 are needed gives min(2, 2) = 2, so 6 and 8 are paid and 1
        // and 2 are left.
        num = held == player.tools.end() ? 0 : std::min(num, held->second / recipe->num[i]);
    }
    demand(num > 0, Refusal::Items);
    for (size_t i = 0; i < recipe->material.size(); ++i) player.payTool(recipe->material[i], recipe->num[i] * num);
    player.tools[code] += num;
    return {{"tools", player.toolList()}, {"addGoods", toValue(Counts{{code, num}})}};
});

static const Message sell("SELL_GOODS", [](Player& player, const Value& content) -> Value {
    int code = int(content["code"].num());
    int64_t num = countOf(content);
    // The price is a list of goods written as text in the item's row. It is read and checked
    // before payment, so an item without one stays in the bag.
    const auto price = readRewards(std::string_view(config::tempGoods[code].saleRewards));
    demand(!price.empty(), fmt::format("{} can't be sold", code));
    player.payTool(code, num);
    Counts gained;
    // Summed by code first, so that goods listed twice are one entry in the reply.
    for (auto& each : price) gained[each.code] += each.num * num;
    for (auto& [item, count] : gained) player.tools[item] += count;
    return {{"tools", player.toolList()}, {"reward", toValue(gained)}};
});

// At Christmas pieces of snow buy looks of the castle, the dearest of ice.
static constexpr int snow = 201150;
// From the code of the look to the pieces it costs.
static const Counts snowPrices = {{200805, 5}, {200859, 20}, {200866, 40}, {200867, 60}};

static const Message snowInfo("GET_CHRISMAS_CASTLE_INFO", [](Player& player, const Value&) -> Value {
    return {{"changeMap", toValue(snowPrices)}, {"requireCode", snow}, {"myNum", player.tools[snow]}};
});

static const Message snowTrade("CS_GET_CHRISMAS_CASTLE", [](Player& player, const Value& content) -> Value {
    auto offer = snowPrices.find(int(content["code"].num()));
    // The price comes from the table and not from the request, so a code that isn't listed can't
    // be traded.
    demand(offer != snowPrices.end(), "It isn't on offer");
    auto [code, price] = *offer;
    player.payTool(snow, price);
    ++player.tools[code];
    return {{"deleteGoods", toValue(Counts{{snow, price}})}, {"addGoods", toValue(Counts{{code, 1}})},
        {"myNum", player.tools[snow]}};
});

}  // namespace server
