// What real money buys: the store of the desktop build takes no money, and the order comes here at once.
#include "server/shop/shop.h"

#include "model/shop.h"
#include "server/equip/equip.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "tables/bonuses.h"
#include "tables/goods.h"
#include "tables/offers.h"
#include "tables/text.h"
#include "tables/war.h"

namespace server {

// Packages for a VIP level are numbered from these two bases: level 3 has 30162 to pay for and
// 30172 free. The bases are ten apart, so the paid numbers have room for ten levels.
static constexpr int ONE_DOLLAR = 9, VIP_PAID = 30160, VIP_FREE = 30170;

using Delivery = std::map<std::string, int64_t>;  // counts by what Player::gain calls it

// Sold objects at file scope may be built before this file's own statics. A map inside the
// function is made at the first call, whichever comes first.
static auto& otherProducts() {
    static std::map<std::string, Sold::Deliver, std::less<>> all;
    return all;
}
// The first to name a product keeps it, since emplace doesn't replace an entry.
Sold::Sold(std::string_view product, Deliver deliver) { otherProducts().emplace(product, std::move(deliver)); }

// --- Packages

namespace {
// The keys of packages are the codes on offer, each with the value 1.
struct Offers {  // what is recommended to him for some hours
    int64_t until = 0;
    std::map<int, int> packages;
    FIELDS(until, packages)
};
struct Today {
    int64_t until = 0;
    bool hasGift = false;
    Counts bought;  // packages of which one a day is sold
    FIELDS(until, hasGift, bought)
};
}  // namespace

static const Part<Offers> offersFor("offers");
static const PassingPart<Today> todayOf("shopDay", day::end);
static const Part<int> doubleKind("doubleKind");  // of packages that come double; 0 for none
static const Part<int> lastDouble("lastDouble");  // the one before, for who still sees its mark
// When the kind last changed. For an hour from then comesDouble still honours the kind before.
static const Part<int64_t> doubleSince("doubleSince");
// Both are used as sets of codes: which VIP packages he has, and which packs of gold already gave
// their first bonus.
static const Part<Counts> vipBought("vipPackages"), goldBought("goldPacks");
static const Part<int> hadFirstPackage("firstEventPackage");

// Time is cut into turns of eight hours that begin at the same moments for all players. Returns
// true when a new turn replaced the offers and false while the old ones stand. Each turn moves
// four kinds on through the ten: turn 7 starts at 28, so it takes the kinds at 8, 9, 0 and 1 with
// levels 2, 3, 4 and 0, which gives 30683, 30689, 30006 and 30007.
bool refreshOffers(Player& player) {
    constexpr int KINDS[] = {30002, 30007, 30012, 30017, 30022, 30047, 30148, 30619, 30681, 30686}, MOST = 4,
                  LEVELS = 5;
    Offers& offers = offersFor(player);
    if (offers.until > now()) return false;
    const int64_t turn = now() / (8 * HOUR) + 1;
    offers = {.until = turn * 8 * HOUR, .packages = {}};
    for (int i = 0; i < MOST; ++i)
        offers.packages[KINDS[size_t(turn * MOST + i) % std::size(KINDS)] + int(turn + i) % LEVELS] = 1;
    return true;
}

// Every third day one kind of the shop's packages comes double.
Value doublePackages(Player& player) {
    // Days count from 0 at his first load. Day 2 doubles the first kind and day 5 the next, while
    // the days between have none. The stored kind is one more than the index, so that 0 can mean
    // none.
    const int64_t day = today() - day::of(player.firstLoadTime), turn = day / 3 % int64_t(std::size(PACKAGE_KINDS));
    const int64_t kind = day % 3 == 2 ? turn + 1 : 0;
    // This is where the stored kind changes, and comesDouble and shopRecord read what is stored. A
    // new day thus takes effect for them once this has been called.
    if (const int last = std::exchange(doubleKind(player), int(kind)); last != kind)
        lastDouble(player) = last, doubleSince(player) = now();
    Value packages = Value::map({});
    for (int level = 0; kind && level < PACKAGE_LEVELS; ++level)
        packages = packages.with(std::to_string(PACKAGE_KINDS[turn] + level), {{"ratio", 2}});
    return packages;
}

// A purchase begun just before the change should still bring what was shown, hence the hour of
// grace for the last kind. A kind of 0 must be ruled out first, as it would give the index -1.
static bool comesDouble(const Player& player, int code) {
    auto isMarked = [code](int kind) {
        return kind && code >= PACKAGE_KINDS[kind - 1] && code < PACKAGE_KINDS[kind - 1] + PACKAGE_LEVELS;
    };
    return isMarked(doubleKind(player)) || (now() - doubleSince(player) < HOUR && isMarked(lastDouble(player)));
}

// The two flags differ in sense: payTimes is 1 once the paid package was bought, while freeTimes
// is true as long as the level is reached and the free one not yet taken.
static Value vipPackages(const Player& player) {
    Value packages = Value::map({});
    auto times = [&](int code) { return int(vipBought(player).contains(code)); };
    for (int level = 1; level <= int(config::tempVIP.size()); ++level) {
        const int paid = VIP_PAID + level - 1, free = VIP_FREE + level - 1;
        packages =
            packages.with(std::to_string(level), {{"payCode", paid}, {"payTimes", times(paid)}, {"freeCode", free},
                                                     {"freeTimes", player.vipLevel >= level && !times(free)}});
    }
    return packages;
}

void tellVipPackages(Player& player) { player.push(Push::vipPackages, {{"vipPayPackage", vipPackages(player)}}); }

// Things with a quality get it into the key, less two: code 1001 of quality 5 becomes "1001|3".
// Equal keys add up, which is how a double package gets twice the count.
static void add(const Gifts& gifts, Delivery& to) {
    for (auto& [thing, count] : gifts)
        to[thing.quality ? fmt::format("{}|{}", thing.code, thing.quality - 2) : std::to_string(thing.code)] += count;
}

// Checks what may be bought, marks it as bought and returns what it brings; the caller hands that
// out. A package without choices accepts choice 0 alone.
static Delivery sell(Player& player, const PackageRow& package, size_t choice) {
    demand(choice < std::max<size_t>(1, package.choose.size()), "There is no such choice");
    // The emplace marks the package for today and tells in the same step whether it was there
    // already.
    if (package.type == ONE_DOLLAR) demand(todayOf(player).bought.emplace(package.code, 1).second, Refusal::Bought);
    if (package.code == FIRST_PURCHASE) demand(!std::exchange(hadFirstPackage(player), 1), Refusal::Bought);
    if (const bool isFree = package.code >= VIP_FREE; isFree || package.code >= VIP_PAID) {
        const int level = package.code - (isFree ? VIP_FREE : VIP_PAID) + 1;
        // Other packages have numbers above these bases too. Code 30619 would be level 450, beyond
        // the table, and so it is sold without the VIP rules.
        if (level <= int(config::tempVIP.size())) {
            Counts& bought = vipBought(player);
            demand(player.vipLevel >= level, Refusal::NotYet);
            demand(!bought.contains(package.code), Refusal::Bought);
            // A free package opens once the paid one of its level is bought: 30172 needs 30162.
            demand(!isFree || bought.contains(VIP_PAID + level - 1), Refusal::NotYet);
            bought[package.code] = 1;
            tellVipPackages(player);
        }
    }
    // A recommended package is taken off the list when bought, and he is told just if it was on
    // it.
    if (auto& offers = offersFor(player).packages; offers.erase(package.code))
        player.push(Push::offers, {{"eventPackagePush", toValue(offers)}});
    Delivery all;
    // Doubling repeats the whole content, with the gold, the reward and the chosen part.
    for (int times = comesDouble(player, package.code) ? 2 : 1; times > 0; --times) {
        all["gold"] += package.coin;
        add(package.content, all);
        add(package.reward, all);
        if (!package.choose.empty()) add(package.choose[choice], all);
    }
    return all;
}

Value packagesToday(Player& player) {
    std::vector<Value> codes;
    for (auto& [code, count] : todayOf(player).bought) codes.emplace_back(code);
    return Value::list(codes);
}

static const Beat recommend([](Player& player) {
    if (!refreshOffers(player)) return false;
    const Offers& offers = offersFor(player);
    player.push(Push::offersTime, {{"packageNextRefreshTime", offers.until}});
    player.push(Push::offers, {{"eventPackagePush", toValue(offers.packages)}});
    return true;
});

static const Message gift("CS_GET_DAY_REWARD", [](Player& player, const Value&) -> Value {
    // Marks the gift as taken while asking whether it was, so a second request on the same day is
    // refused before anything is given.
    demand(!std::exchange(todayOf(player).hasGift, true), Refusal::Bought);
    const Counts gifts{{200201, 2}, {200350, 1}, {200301, 1}};
    for (auto& [code, count] : gifts) player.tools[code] += count;
    return {{"reward", toValue(gifts)}, {"tools", player.toolList()}};
});

// --- Cards

namespace {
// A card pays out once a day: claimedUntil is the end of the day of the last claim, and the next
// one is open after it. Both times are moments, so no count of days is kept.
struct Card {
    int64_t endTime = 0, claimedUntil = 0;
    FIELDS(endTime, claimedUntil)
};
using Cards = std::map<int, Card>;  // monthly ones and subscriptions, by code
}  // namespace

static const Part<Cards> cardsOf("cards");

// 0 means that the card has run out, 1 that today's reward waits, and 2 that it was claimed. The
// end is tested first, so a card that has ended is 0 even if claimed today.
static int stateOf(const Card& card) { return card.endTime <= now() ? 0 : card.claimedUntil > now() ? 2 : 1; }
// Looks the card up without creating it. One he never had is 0, the same as one that has ended.
static int stateOf(const Player& player, int code) {
    auto card = cardsOf(player).find(code);
    return card == cardsOf(player).end() ? 0 : stateOf(card->second);
}

static Value cardsRecord(const Player& player) {
    Value record = Value::map({});
    for (auto& [code, card] : cardsOf(player))
        if (int state = stateOf(card))
            record = record.with(std::to_string(code), {{"state", state}, {"endTime", card.endTime}});
    return record;
}

// Buying again adds to the time left: with 10 days to go the card then runs for 40. The gold here
// comes once with the purchase, the daily reward through claim. claimedUntil is left alone, so
// renewing doesn't open a second claim today.
static Delivery sell(Player& player, const CardRow& card) {
    Card& held = cardsOf(player)[card.code];
    held.endTime = std::max(held.endTime, now()) + 30 * DAY;
    return {{"gold", card.gold}};
}

// The tables share one range of codes here, and the monthly cards are asked first. The result is
// null if neither has the code.
static const CardRow* rowOf(int code) {
    const CardRow* row = config::tempMonthlyCard.find(code);
    return row ? row : config::tempSubscriptions.find(code);
}

static Value claim(Player& player, const Value& content) {
    const int code = int(content["code"].num());
    // State 1 rules out a missing card, an ended one and one claimed today. It also makes the row
    // lookup below sound, as cards are added by sell from a row of these tables.
    demand(stateOf(player, code) == 1, Refusal::NotYet);
    cardsOf(player)[code].claimedUntil = day::end(now());
    const CardRow& row = *rowOf(code);
    Value reward{{"gold", row.gold}};
    player.gold += row.gold;
    for (auto& [item, count] : row.reward) {
        player.tools[item] += count;
        reward = reward.with(std::to_string(item), count);
    }
    return {{"gold", player.gold}, {"tools", player.toolList()}, {"reward", reward}, {"state", 2}};
}
static const Message claimMonthly("Collect_Monthly_Reward", claim);
static const Message claimSubscription("CS_GET_SUB_REWARD_DATA", claim);

static constexpr int SUBSCRIPTION = 30004;
static constexpr struct {
    int buff;
    double value;
} GRANTS[] = {{buff::resourceOutput, 0.1}, {buff::troopSpeed, 0.1}};

// Unlike boosts from the bag, these are added to what buffs already holds. They last as long as
// the card runs, whether or not today's reward was claimed.
void addSubscription(const Player& player, Buffs& buffs) {
    if (stateOf(player, SUBSCRIPTION) == 0) return;
    for (auto& [buff, value] : GRANTS) buffs[buff] += value;
}

static const Message subscription("CS_GET_SUB_REWARD", [](Player& player, const Value&) -> Value {
    std::vector<Value> buffs;
    // Read from the same GRANTS that addSubscription applies, so what he is shown and what he gets
    // change together.
    for (auto& [buff, value] : GRANTS) {
        auto& icon = config::tempVIPIcon[buff];
        buffs.push_back(
            {{"buffName", icon.name.id}, {"buffValue", "+" + percentText(value * 100)}, {"icon", icon.icon + ".png"}});
    }
    const CardRow& row = *rowOf(SUBSCRIPTION);
    Value reward{{"gold", row.gold}};
    for (auto& [item, count] : row.reward) reward = reward.with(std::to_string(item), count);
    const int state = stateOf(player, SUBSCRIPTION);
    return {{"buffInfo", Value::list(buffs)}, {"subReward", reward},
        {"subCard", {{std::to_string(SUBSCRIPTION), Value{{"state", state}}}}}};
});

// --- Rewards for gold that is bought or spent, a week long

namespace {
// Serves both the gold bought and the gold spent. The keys of claimed differ: the number of the
// step for the first, the code of the tier for the second.
struct Race {
    int64_t until = 0, gold = 0;
    Counts claimed;
    FIELDS(until, gold, claimed)
};
// The gold is the total to reach in the week, not the distance from the step before.
struct Step {
    int64_t gold;
    Counts reward;
};
}  // namespace

// Must stay in rising order, because the next goal is found as the first step above the gold he
// has. Claims are stored by position from 1, so a step put in between would shift the meaning of
// those already saved.
static const std::vector<Step>& steps() {
    static const std::vector<Step> all = {{200, {{200201, 5}, {200301, 1}}}, {1000, {{200200, 3}, {200350, 5}}},
        {3000, {{200200, 10}, {200370, 1}, {200321, 2}}}, {8000, {{200202, 5}, {201270, 5}, {200352, 1}}},
        {20000, {{200202, 15}, {201271, 5}, {200353, 1}}}};
    return all;
}

// Gathers the rewards he reached but didn't claim. With 3500 gold and step 1 claimed, those are
// steps 2 and 3.
static void sendLeft(Player& player, const Race& race) {
    constexpr int NAME = 109074;
    Value gift = Value::map({});
    int lv = 0;
    for (auto& [gold, reward] : steps())
        if (!race.claimed.contains(++lv) && race.gold >= gold) gift = together(gift, toValue(reward));
    sendLeft(player, NAME, gift);
}

// Just boughtGold is given sendLeft to run on what was left; spentGold is made without it.
static const PassingPart<Race> boughtGold("recharge", day::weekEnd, sendLeft), spentGold("spending", day::weekEnd);
static const Beat week([](Player& player) {
    boughtGold(player);  // ends with it, whoever looks
    return false;
});

static const Message recharge("CS_GIFT_ACC_RECHARGE_INFO", [](Player& player, const Value&) -> Value {
    const Race& race = boughtGold(player);
    Value list = Value::map({});
    int64_t next = 0;
    int lv = 0;
    for (auto& [gold, reward] : steps()) {
        if (race.gold < gold && !next) next = gold;
        // Here 0 is claimed, 1 ready and 2 not yet reached, which differs from the cards and from
        // the spending below, where 2 means claimed.
        const int receive = race.claimed.contains(++lv) ? 0 : race.gold >= gold ? 1 : 2;
        list = list.with(
            std::to_string(lv), {{"lv", lv}, {"coin", gold}, {"receive", receive}, {"reward", toValue(reward)}});
    }
    return {{"toGold", race.gold}, {"nextGold", next}, {"endTime", race.until}, {"rechargeGold", list}};
});

static const Message claimStep("CS_GIFT_ACC_RECHARGE", [](Player& player, const Value& content) -> Value {
    Race& race = boughtGold(player);
    const int lv = int(content["lv"].num());
    // Steps are numbered from 1, so the range is checked before lv - 1 serves as an index.
    demand(lv >= 1 && lv <= int(steps().size()), "There is no such step");
    const Step& step = steps()[size_t(lv) - 1];
    demand(race.gold >= step.gold && !race.claimed.contains(lv), Refusal::NotYet);
    race.claimed[lv] = 1;
    for (auto& [code, count] : step.reward) player.tools[code] += count;
    return Value::map({});
});

void countSpentGold(Player& player, int64_t gold) { spentGold(player).gold += gold; }

static Value spending(Player& player) {
    const Race& race = spentGold(player);
    Value boxes = Value::map({});
    for (auto& tier : config::tempConsumption) {
        // 2 is claimed; otherwise the comparison itself gives 1 for reached and 0 for not.
        const int state = race.claimed.contains(tier.code) ? 2 : race.gold >= tier.coin;
        boxes = boxes.with(std::to_string(tier.code), {{"state", state}});
    }
    return {{"consumeGold", boxes}, {"eventTotalConsumeGold", race.gold}, {"eventConsumeGoldStage", 1},
        {"eventConsumeGoldBeginTime", race.until - 7 * DAY}, {"eventConsumeGoldEndTime", race.until}};
}
static const Message spent("Get_ReCharge_Info", [](Player& player, const Value&) { return spending(player); });

static const Message claimTier("Get_ReCharge", [](Player& player, const Value& content) -> Value {
    Race& race = spentGold(player);
    const int code = int(content["code"].num());
    auto* tier = config::tempConsumption.find(code);
    // The tier is tested for null first, as an unknown code has no coin to compare.
    demand(tier && race.gold >= tier->coin && !race.claimed.contains(code), Refusal::NotYet);
    race.claimed[code] = 1;
    for (size_t i = 0; i < tier->content.size(); ++i) player.tools[tier->content[i]] += tier->number[i];
    return spending(player).with("tools", player.toolList());
});

// --- Gift codes

bool redeem(Player& player, const std::string& code) {
    static const Part<std::map<std::string, int64_t>> usedCodes("giftCodes");  // and when
    constexpr int TITLE = 101211, ABOUT = 101280;
    constexpr std::string_view CODE = "WELCOME";
    // The typed text is raised to capitals letter by letter, so case doesn't matter, but the
    // length must match. The unsigned char keeps letters beyond ASCII from reaching toupper as
    // negative numbers.
    const bool isRight = std::ranges::equal(code, CODE, {}, [](unsigned char c) { return toupper(c); });
    // What is stored is CODE and not the text he typed, so another spelling doesn't count as a new
    // code. A wrong one returns before the emplace and leaves no trace.
    if (!isRight || !usedCodes(player).emplace(CODE, now()).second) return false;
    deliver(player, "mailAJiaSha",
        {{"subtype", "eventScore"}, {"title", TITLE}, {"content", ABOUT}, {"isReceived", false},
            {"gift", {{"gold", 100}, {"200201", 10}, {"200301", 2}, {"200331", 2}}}});
    return true;
}

// --- Orders

static Delivery sell(Player& player, const std::string& product, size_t choice) {
    // A product may be named by any of three columns, and the first row that fits is taken. Null
    // means that this table doesn't sell it, and the next one is asked.
    auto find = [&](auto& table) {
        auto row = std::ranges::find_if(table, [&](auto& each) {
            return each.pelmora_product_id == product || each.pelmora_sku == product || each.sku == product;
        });
        return row == table.end() ? nullptr : &*row;
    };
    if (auto* pack = find(config::tempGoldPrice)) {
        // True for the first purchase of this pack alone, which adds sale1. With 500 gold, 50
        // added and a sale1 of 500, the first brings 1050 and later ones 550.
        const bool isFirst = goldBought(player).emplace(pack->code, 1).second;
        return {{"gold", pack->gold + pack->addgold + (isFirst ? pack->sale1 : 0)}};
    }
    if (auto* card = find(config::tempMonthlyCard)) return sell(player, *card);
    if (auto* subscribed = find(config::tempSubscriptions)) return sell(player, *subscribed);
    if (auto* package = find(config::tempPackage)) return sell(player, *package, choice);
    auto other = otherProducts().find(product);
    demand(other != otherProducts().end(), fmt::format("Nothing is sold as \"{}\"", product));
    // Such a product does its own delivery, so there is nothing left to return for the caller to
    // hand out.
    other->second(player);
    return {};
}

static const Part<std::map<std::string, Value>> ordersOf("orders");  // that were delivered, and what they brought

// An order may come again when its answer was lost.
static const Message paid("Google_Play_Payment", [](Player& player, const Value& order) -> Value {
    const std::string product = order["ProductId"].text(), id = order["OrderId"].text();
    auto* row = config::payMoney.find(product);
    const int64_t code = order["ProductCode"].num();
    // The number is checked where both sides have one: a product without a row, or an order
    // without a number, passes. Otherwise it must be one of the two in the row.
    demand(!row || !code || code == row->code || code == row->codeLx,
        fmt::format("The store sells {} by another number", product));
    // An order already in the map is answered again without a second delivery. One without an id
    // can't be recognised, so it is delivered each time.
    if (id.empty() || !ordersOf(player).contains(id)) {
        // Selling comes first because it may refuse, and then the order isn't recorded as
        // delivered. A negative choice becomes a huge size_t, which the check for packages turns
        // down.
        const Value reward = toValue(sell(player, product, size_t(order["ChoseIndex"].num())));
        for (auto [kind, count] : reward.members()) player.gain(kind, count.num());
        ordersOf(player)[id] = reward;
        // Counts all the gold that was delivered towards the week's steps, bonuses and doubling
        // included.
        boughtGold(player).gold += reward["gold"].num();
        player.did(Deed::BuyGold, 0, reward["gold"].num());
        player.push(Push::delivered, {{"productId", product}});
        player.push(Push::stocks, {{"resource", player.stocks()}});
    }
    // The reward is read from the stored order, so a repeated request gets the first answer again,
    // next to the present gold and tools.
    return {{"gold", player.gold}, {"tools", player.toolList()}, {"heros", player.herosRecord()},
        {"vipPayPackage", vipPackages(player)}, {"reward", ordersOf(player)[id]}};
});

// Reports the offers and the double kind as they are stored and renews neither, so refreshOffers
// and doublePackages must have run before if the record is to be current. firstCharge is true
// while a pack still has its first bonus to give.
Value shopRecord(Player& player) {
    const Offers& offers = offersFor(player);
    Counts firstCharge;
    for (auto& pack : config::tempGoldPrice) firstCharge[pack.code] = !goldBought(player).contains(pack.code);
    Value record{{"firstCharge", toValue(firstCharge)}, {"monthlyCard", cardsRecord(player)},
        {"vipPayPackage", vipPackages(player)}, {"randomDoubleType", doubleKind(player) > 0},
        {"randomDoubleCode", doubleKind(player)}, {"firstEventPackage", hadFirstPackage(player)},
        {"shopEveryDayGift", !todayOf(player).hasGift}, {"eventPackagePush", toValue(offers.packages)},
        {"packageNextRefreshTime", offers.until}};
    // The spending fields go in beside the others, not under a key of their own.
    for (auto [key, value] : spending(player).members()) record = record.with(key, value);
    return record;
}

}  // namespace server
