/*
 * Runs an alliance's technologies, the donations that raise them and the shop stocked from its
 * score. A player's donation costs him goods or gold, moves his clock on and earns him honour, and
 * the same points go to the technology, the alliance's score and his own share as a member. The
 * score then buys stock, through an officer's order or restock, and members buy that stock with
 * their honour. Finished levels act through bonuses on the room in the alliance, the places in a
 * rally and the members' buffs. The server's lords give through the beat, without price or clock.
 */
#include "server/alliance/tech.h"

#include "rules/alliances.h"
#include "rules/bonuses.h"
#include "server/alliance/alliance.h"
#include "server/message.h"
#include "server/world/land.h"
#include "tables/goods.h"
#include "tables/realm.h"
#include "tables/resources.h"
#include "tables/war.h"

namespace server {

// The refusals' texts
constexpr Refusal LITTLE_HONOR{-9201}, NO_OFFICER{-9202}, FEW_POINTS{-9203};

namespace {
// The level goes up as soon as its last star is filled, and the building time runs after that. So
// level already includes the one in progress, donate counts the stars towards the next level and
// exp the points towards the next star.
struct Technology {
    int level = 0, donate = 0;
    int64_t exp = 0;
    std::string needRes = "food";
    int64_t levelUpStartTime = 0, levelUpEndTime = 0;
    FIELDS(level, donate, exp, needRes, levelUpStartTime, levelUpEndTime)

    bool rises() const { return levelUpEndTime > now(); }
    // While a level is still rising the one below it counts: level 3 with its end ahead works as
    // level 2. The subtraction can't go below 0, since add raises the level before it sets the
    // end.
    BuffValue effect(int code) const { return bonuses::ofTechnology(code, level - rises()); }
};
using Technologies = std::map<int, Technology>;

struct Share {                  // what a member has given: in a day, in a week, in all
    int64_t day = 0, week = 0;  // counted since 1970
    int64_t today = 0, thisWeek = 0, total = 0;
    FIELDS(day, week, today, thisWeek, total)
};

struct Clock {  // each donation takes a while; when too many have come together, the next ones must wait
    int64_t end = 0;
    // Time alone doesn't clear this, so it means something only together with end: whoever reads
    // it must also check that end is still ahead.
    bool isFull = false;
    Counts given;  // by technology
    FIELDS(end, isFull, given)
};

// With no pause between them, the 19th donation brings the clock to 13680 seconds, which is not
// yet over MOST - EACH; the 20th brings it to 14400 and closes it.
constexpr int64_t EACH = 720 * SECOND, MOST = 14400 * SECOND;
constexpr int64_t EARNED[] = {200, 1000, 5000};  // by slot
}  // namespace

// The starting value comes from the fixed "alliance" reply under the part's key; the alliance
// passed in plays no role.
template <class T>
static T asAtFirst(const Alliance&, std::string_view key) {
    return read<T>(fixedReply("alliance")[key]);
}
static const Part<Technologies, Alliance> technologiesOf("skill", asAtFirst);
static const Part<Counts, Alliance> stockOf("storeItemList", asAtFirst);  // of its shop

int64_t firstScore(const Alliance& alliance, std::string_view key) { return asAtFirst<int64_t>(alliance, key); }

void beginTechnology(Alliance& alliance) {
    Technologies& all = technologiesOf(alliance) = {};
    // Indexing creates the entry, so each technology in the table is present at level 0 and shows
    // up in the records sent out.
    for (auto& row : config::tempAllianceScience) all[row.code];
    stockOf(alliance).clear();
    scoreOf(alliance) = 0;
}

// Levels still rising count here too, unlike in effect, so a technology can be unlocked by one
// that isn't finished.
int64_t levelsOf(const Alliance& alliance) {
    int64_t sum = 0;
    for (auto& [code, each] : technologiesOf(alliance)) sum += each.level;
    return sum;
}

Value technologyRecord(const Alliance& alliance) {
    return {{"skill", toValue(technologiesOf(alliance))}, {"skillLevel", levelsOf(alliance)},
        {"storeItemList", toValue(stockOf(alliance))}, {"score", scoreOf(alliance)}};
}

int roomIn(const Alliance& alliance) {
    Buffs buffs;
    for (auto& [code, each] : technologiesOf(alliance)) {
        const BuffValue effect = each.effect(code);
        buffs[effect.buff] += effect.value;
    }
    return alliances::members(buffs);
}

int placesInRally(const Alliance& alliance) {
    // This is a copy on purpose: indexing may insert an empty technology, which must not end up in
    // the alliance itself.
    auto all = technologiesOf(alliance);
    return int(all[alliances::WAR_BANNER].effect(alliances::WAR_BANNER).value);
}

void addAllianceBuffs(const Player& player, Buffs& buffs) {
    const Alliance* alliance = allianceOf(player.uid);
    if (!alliance) return;
    for (auto& [code, each] : technologiesOf(*alliance)) {
        const BuffValue effect = each.effect(code);
        if (effect.buff && effect.value) buffs[effect.buff] += effect.value;
    }
}

// --- Donations

static const Part<Clock> clockOf("donations");
static const Part<int64_t> honorOf("guildHonor", asAtFirst);
static const Part<Share, Alliance::Member> shareOf("donated");

// The first slot is always there; luck opens the others, some of them for gold.
static Value offersFor(const Player& player, int code) {
    // The turn depends only on the code and the player's donations to that technology, so what he
    // was shown still holds when he donates. With code 1203 and none given, the turn is 12: slot 2
    // is open for gold (12 divides by 4), slot 3 is shut. Gold turns, multiples of 4 and 10,
    // always fall on turns when their slot is open, multiples of 2 and 5.
    auto& given = clockOf(player).given;
    const auto turn = uint32_t((given.contains(code) ? given.at(code) : 0) + code / 100);
    return {{"1", 1}, {"2", int(turn % 2 == 0)}, {"3", int(turn % 5 == 0)}, {"leftResType", int(turn % 4 == 0)},
        {"rightResType", int(turn % 10 == 0)}};
}

int64_t earnHonor(Player& player, int64_t points) { return honorOf(player) += points; }

// Points for the alliance honour himself while he has none.
void gainHonor(Player& player, std::string_view kind, int64_t count) {
    // Any other kind leaves this null as well, and then the points go to the player's own honour.
    Alliance* alliance =
        findGain(&Resource::key, kind)->name == resource::alliancePoints.name ? allianceOf(player.uid) : nullptr;
    if (!alliance) return void(earnHonor(player, count));
    scoreOf(*alliance) += count;
    player.push(Push::alliance, {{"guildInfo", alliance->record()}});
}

Value donationRecord(const Player& player) {
    std::vector<std::pair<std::string, Value>> offers;
    for (auto& row : config::tempAllianceScience)
        offers.emplace_back(std::to_string(row.code), offersFor(player, row.code));
    const Clock& clock = clockOf(player);
    return {{"guildHonor", honorOf(player)}, {"guildCritDonation", Value::map({offers.begin(), offers.end()})},
        {"guildDonationEndTime", std::max(now(), clock.end)}, {"isDonationCD", int(clock.isFull && clock.end > now())}};
}

static void count(Alliance::Member& member, int64_t points) {
    Share& share = shareOf(member);
    const int64_t week = day::week(now());
    // The exchange stores today's number and hands back the old one, so the sum is cleared at the
    // first donation of a new day. Until then an old sum stays in place, and readers must compare
    // day and week themselves.
    if (std::exchange(share.day, today()) != today()) share.today = 0;
    if (std::exchange(share.week, week) != week) share.thisWeek = 0;
    for (auto* each : {&share.today, &share.thisWeek, &share.total}) *each += points;
}

// Fills a star; the last one of a level begins the next.
static void add(Technology& to, const AllianceScienceRow& row, int64_t exp) {
    // One call fills one star at most, and the rest carries over: 900 points plus 200 against a
    // need of 1000 leave 100. With the last star of a level the rest is dropped. The level must be
    // below the highest when this is called, as isOpen ensures, because it indexes dom.
    to.exp += exp;
    const int64_t need = row.dom.at(size_t(to.level));
    if (to.exp < need) return;
    to.exp -= need;
    if (++to.donate < row.donate) return;
    ++to.level;
    to.donate = 0;
    to.exp = 0;
    to.levelUpStartTime = now();
    to.levelUpEndTime = now() + row.time * SECOND;
}

static void give(Alliance& alliance, int code, const std::string& uid, int64_t points) {
    add(technologiesOf(alliance)[code], config::tempAllianceScience[code], points);
    scoreOf(alliance) += points;
    count(alliance.members.at(uid), points);
}

// A technology takes no points while it rises or at its top level, nor before the levels of the
// whole alliance add up to row.points.
static bool isOpen(Alliance& alliance, const AllianceScienceRow& row) {
    const Technology& technology = technologiesOf(alliance)[row.code];
    return !technology.rises() && technology.level < row.max_lv && levelsOf(alliance) >= row.points;
}

static const Message donate("Guild_Donation", [](Player& player, const Value& content) -> Value {
    Alliance& alliance = ownAlliance(player);
    const int code = int(content["code"].num());
    auto* row = config::tempAllianceScience.find(code);
    demand(row, fmt::format("There is no technology {}", code));
    demand(isOpen(alliance, *row), Refusal::Locked);

    Clock& clock = clockOf(player);
    // Once full, the clock has to run out entirely before the next donation; a little room is not
    // enough.
    demand(!clock.isFull || clock.end <= now(), Refusal::NotYet);
    const int64_t slot = content["donationType"].num();
    const Value offers = offersFor(player, code);
    // Must come before EARNED[slot - 1] below, which has just three entries.
    demand(offers[slot].num() > 0, Refusal::NotYet);
    // 3000 on floor 1, 7000 on floor 3. Goods cost the same in each slot, though a higher slot
    // earns more points.
    const int64_t price = 3000 + 2000 * (row->floor - 1);
    Value paid;
    if (offers[slot == 2 ? "leftResType" : slot == 3 ? "rightResType" : ""].num()) {
        player.payGold(slot == 2 ? 10 : 20);
        paid = {{"gold", player.gold}};
    } else if (technologiesOf(alliance)[code].needRes == "wood") {
        player.pay({.wood = price});
        paid = {{"wood", player.wood}};
    } else {
        player.pay({.food = price});
        paid = {{"food", player.food}};
    }

    // An expired clock starts from now, a running one is extended, so waits add up and idle time
    // isn't saved.
    clock.end = std::max(now(), clock.end) + EACH;
    clock.isFull = clock.end - now() > MOST - EACH;  // no room for another one
    // Moves the turn on, so offersFor in the reply below already gives the next offers, not those
    // just used.
    ++clock.given[code];
    const int64_t points = EARNED[slot - 1];
    earnHonor(player, points);
    give(alliance, code, player.uid, points);
    player.did(Deed::Donate);
    return join(paid,
        {{"guildDonationEndTime", clock.end}, {"isDonationCD", int(clock.isFull)}, {"guildHonor", honorOf(player)},
            {"guildInfo", alliance.record()}, {"code", code}, {"guildCritDonation", offersFor(player, code)}});
});

static const Message endWait("Guild_Cleanup_Donation_Time", [](Player& player, const Value&) -> Value {
    constexpr int64_t FOR_GOLD = 120 * SECOND;
    Clock& clock = clockOf(player);
    // One gold for each 120 seconds begun: 250 seconds left cost 3, a full clock of 14400 costs
    // 120, an expired one nothing.
    player.payGold((std::max<int64_t>(0, clock.end - now()) + FOR_GOLD - 1) / FOR_GOLD);
    clock.end = 0;
    clock.isFull = false;
    return {{"guildDonationEndTime", clock.end}, {"isDonationCD", 0}, {"gold", player.gold}};
});

// --- Who has given how much

static const Message ranking("Guild_Donation_List", [](Player& player, const Value& content) -> Value {
    const Alliance& alliance = ownAlliance(player);
    const std::string kind = content["donationType"].text();
    const bool isDaily = kind == "dailyDonation", isWeekly = kind == "weekDonation";
    std::vector<std::pair<int64_t, std::string>> order;
    for (auto& [uid, member] : alliance.members) {
        const Share& share = shareOf(member);
        // Shares are cleared only when their member gives again, so a sum from an earlier day or
        // week is multiplied by 0 here.
        const int64_t points = isDaily    ? (share.day == today()) * share.today
                               : isWeekly ? (share.week == day::week(now())) * share.thisWeek
                                          : share.total;
        // Negated so that the plain ascending sort puts the largest first; equal points go by uid.
        // The sign is turned back in the reply.
        if (points > 0) order.emplace_back(-points, uid);
    }
    std::sort(order.begin(), order.end());
    std::vector<Value> users;
    for (auto& [points, uid] : order) {
        const Lord& lord = realm().lords[uid];
        const Value user{{"uid", uid}, {"name", lord.name}, {"image", lord.image}, {"head", lord.head}};
        const int64_t reset = isDaily ? day::end(now()) : day::weekEnd(now());
        users.push_back(isDaily || isWeekly ? user.with("donation",
                                                  {{"point", -points}, {"honor", -points}, {"nextRefreshTime", reset}})
                                            : user.with("donation", -points).with("guildHonor", -points));
    }
    return {{"users", Value::list(users)}};
});

// The server's lords have given before, and go on.
static const Part<int64_t, Alliance> lastTurn("donationTurn");
static const Beat beat([](Player& player) {
    constexpr int64_t PAUSE = 10 * MINUTE;
    Alliance* alliance = allianceOf(player.uid);
    const int64_t turn = now() / PAUSE;
    // The turn is kept on the alliance, so it gives once per ten minutes however many of its
    // players have a beat. Turns missed meanwhile are not made up for.
    if (!alliance || lastTurn(*alliance) == turn) return false;
    const bool isFirst = !std::exchange(lastTurn(*alliance), turn);
    std::vector<std::string> lords;
    for (auto& [uid, member] : alliance->members) {
        const Lord& lord = realm().lords[uid];
        if (lord.isPlayer) continue;
        lords.push_back(uid);
        // Fills only the lord's own share, larger with his castle level; neither the technologies
        // nor the alliance's score get these points.
        if (isFirst) count(member, 200 * int64_t(chance(lord.x, lord.y, 40, 20) + 2 * uint32_t(lord.castleLevel)));
    }
    std::vector<int> open;
    for (auto& row : config::tempAllianceScience)
        if (isOpen(*alliance, row)) open.push_back(row.code);
    // The turn is already stored by now, so it is spent even if nobody can give or nothing is
    // open.
    if (lords.empty() || open.empty()) return true;
    const auto luck = size_t(turn);
    // The turn number walks through both lists. Turn 10 with 3 open technologies and 4 lords picks
    // open[1] and lords[2] for 200 points; each fourth turn, such as 12, gives 1000.
    give(*alliance, open[luck % open.size()], lords[luck % lords.size()], EARNED[luck % 4 == 0]);
    player.push(Push::alliance, {{"guildInfo", alliance->record()}});
    return true;
});

int64_t givenBy(const Alliance::Member& member) { return shareOf(member).total; }

// --- The shop

void restock(Alliance& alliance) {
    constexpr int64_t ENOUGH = 5;
    Counts& stock = stockOf(alliance);
    const GoodsRow* rarest = nullptr;
    // Looks before indexing, so that asking doesn't leave entries of zero in the stock.
    auto held = [&](const GoodsRow& row) { return stock.contains(row.code) ? stock[row.code] : 0; };
    // Takes the affordable item with the fewest in stock, the earlier row on a tie, and skips
    // those with 5 already. Each call buys one piece at most.
    for (auto& row : config::tempGoods)
        if (row.alliance_order && row.alliance_price <= scoreOf(alliance) && held(row) < ENOUGH &&
            (!rarest || held(row) < held(*rarest)))
            rarest = &row;
    if (!rarest) return;
    scoreOf(alliance) -= rarest->alliance_price;
    ++stock[rarest->code];
}

static const GoodsRow& offered(const Value& code) {
    auto* row = config::tempGoods.find(int(code.num()));
    demand(row && row->alliance_order, "The alliance's shop doesn't have that");
    return *row;
}

// Costs the player's honour and leaves the score alone, which order or restock charged when the
// piece went into stock.
static const Message buy("Guild_Purchase_Goods_By_Honor", [](Player& player, const Value& content) -> Value {
    Alliance& alliance = ownAlliance(player);
    const GoodsRow& row = offered(content["code"]);
    take(stockOf(alliance), row.code, 1);
    demand(honorOf(player) >= row.alliance_price, LITTLE_HONOR);
    honorOf(player) -= row.alliance_price;
    ++player.tools[row.code];
    return {{"storeItemList", toValue(stockOf(alliance))}, {"guildHonor", honorOf(player)},
        {"tools", player.toolList()}, {"addGoods", toValue(Counts{{row.code, 1}})}};
});

static const Message order("Guild_Purchase_Goods", [](Player& player, const Value& content) -> Value {
    constexpr int OFFICER = 2;
    Alliance& alliance = ownAlliance(player);
    // Lower numbers rank higher: roles up to 2 may order, 3 may not.
    demand(alliance.members.at(player.uid).role <= OFFICER, NO_OFFICER);
    const GoodsRow& row = offered(content["code"]);
    demand(scoreOf(alliance) >= row.alliance_price, FEW_POINTS);
    scoreOf(alliance) -= row.alliance_price;
    // The limit of 5 in restock doesn't apply to orders.
    ++stockOf(alliance)[row.code];
    return {{"storeItemList", toValue(stockOf(alliance))}, {"score", scoreOf(alliance)}};
});

}  // namespace server
