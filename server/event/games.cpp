// Games of luck and skill: the slot machine of the tavern, and the football cup.
#include "server/event/games.h"

#include "rules/events.h"
#include "server/activity/activities.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/realm.h"

namespace server {

// Plays two games in which the player's own luck is drawn by below(), while the other lords' luck
// is a hash of lord and turn, so that their results needn't be stored and come out the same when
// asked again. The slot machine takes gold, feeds half of it into a pool kept with the player and
// may pay half of that pool back. The cup is an event: kicks add to the score in the round's
// record, scorers() ranks it against rivalScore(), and payCup() rewards the best when the round
// ends. Cups for kicking or showing come from cupOf(), which renews the free kicks.
static size_t luckOf(const Lord& lord, int64_t turn) {
    return std::hash<std::string>{}(lord.uid + std::to_string(turn));
}

// --- The slot machine

// Half of what is paid goes into the pool. Others play, too: what they add in an hour, one of them wins at its end.
static const Part<int64_t> poolOf("reelPool", [](const Player&, std::string_view) { return int64_t{18'000}; });
// Differs from hour to hour between 6000 and 14,990: hour 100 gives 3700 % 900 = 100, so 6000 +
// 1000 = 7000.
static int64_t addedIn(int64_t hour) { return 6000 + hour * 37 % 900 * 10; }
// The sum of the running hour grows evenly: of 7000, half an hour adds 3500. At the full hour it
// starts from 0 again, while the player's own part stays.
static int64_t poolNow(Player& player) { return poolOf(player) + addedIn(now() / HOUR) * (now() % HOUR) / HOUR; }

namespace {
struct Spin {
    std::vector<Value> symbols;
    // Tools by code, or gold under "reward" for the jackpot. It starts as an empty map, so a spin
    // that wins nothing still has its entry.
    Value won = Value::map({});
};
}  // namespace

// How many of the five are alike decides; the jackpot's own sign takes half of the pool.
static Spin spin(Player& player) {
    constexpr int REELS = 5, JACKPOT = 0, JACKPOT_IN = 400;  // so rare that in the long run gold is lost
    static constexpr int GOODS[] = {200203, 200300, 200310, 200330, 200350, 200380, 201209, 200061};
    // Repeated entries are the odds: of ten draws six give two alike, two give three, one four and
    // one five. COUNTS is read by how many are alike: two win nothing, three 1, four 2, five 4.
    static constexpr int ALIKE[] = {2, 2, 2, 2, 2, 2, 3, 3, 4, 5}, COUNTS[] = {0, 0, 0, 1, 2, 4};
    const bool isJackpot = below(JACKPOT_IN) == 0;
    const int alike = isJackpot ? REELS : ALIKE[below(std::size(ALIKE))], first = below(std::size(GOODS));
    const int sign = isJackpot ? JACKPOT : GOODS[first];
    // The rest is filled with the goods that follow the sign in the list. With first = 6 and two
    // alike these are places 0, 1 and 2 of the eight, so they match neither the sign nor each
    // other, and exactly `alike` are the same.
    std::vector<int> codes(size_t(alike), sign);
    while (codes.size() < REELS) codes.push_back(GOODS[(size_t(first) + codes.size()) % std::size(GOODS)]);
    // Shuffles, so that the equal signs don't always stand first.
    for (size_t i = codes.size(); i > 1; --i) std::swap(codes[i - 1], codes[size_t(below(i))]);

    Spin result;
    for (int code : codes) result.symbols.push_back(fmt::format("1:{}", code));
    if (isJackpot) {
        const int64_t share = poolNow(player) / 2;
        // The share also covers the sum of the running hour, so it can exceed the player's own
        // part: with 2000 of his own and 6000 of the hour it is 4000, and his part stops at 0.
        poolOf(player) = std::max<int64_t>(0, poolOf(player) - share);
        player.gold += share;
        result.won = {{"reward", share}};
    } else if (const int64_t count = COUNTS[alike]) {
        player.tools[sign] += count;
        result.won = result.won.with(std::to_string(sign), count);
    }
    return result;
}

static const Message reelsTurn("CS_SLOT_MACHINE", [](Player& player, const Value& content) -> Value {
    // Whatever isn't 10 counts as a single spin.
    const int count = content["type"].num() == 10 ? 10 : 1;
    player.payGold(count * reels::PRICE);
    // Added before the spins, so a jackpot already includes half of what this turn has cost.
    poolOf(player) += count * reels::PRICE / 2;
    std::vector<Value> spins, won;
    for (int i = 0; i < count; ++i) {
        const Spin each = spin(player);
        spins.push_back(Value::list(each.symbols));
        won.push_back(each.won);
    }
    for (int gift : reels::GIFTS) player.tools[gift] += count;
    return {{"gold", player.gold}, {"banditDatas", Value::list(spins)}, {"rewards", Value::list(won)}};
});

static const Message pool("CS_ONEARMBANDIT_GET", [](Player& player, const Value&) -> Value {
    std::vector<const Lord*> others;
    for (auto& [uid, lord] : realm().lords)
        if (!lord.isPlayer) others.push_back(&lord);
    std::vector<Value> winners;
    for (int64_t end = now() / HOUR; winners.size() < 3; --end) {
        // The lowest hash of the hour wins. As it depends only on lord and hour, the list names
        // the same winners at each request while the lords stay the same.
        auto luck = [end](const Lord* each) { return luckOf(*each, end); };
        const Lord& lord = **std::ranges::min_element(others, {}, luck);
        // The prize is what was added in the hour that ended at this time, hence end - 1.
        winners.push_back({{"uid", lord.uid}, {"name", lord.name}, {"guildName", shortNameOf(lord.uid)},
            {"image", lord.image}, {"head", lord.head}, {"time", end * HOUR}, {"prizePool", addedIn(end - 1)}});
    }
    return {{"prizePool", poolNow(player)}, {"records", Value::list(winners)}};
});

// --- The football cup

static const Value& cupPrizes() {
    // By place, the best first. Its length also decides how many places payCup() rewards.
    static const Value prizes =
        Value::list({{{"200200", 30}, {"200414", 3}, {"200366", 1}}, {{"200200", 20}, {"200414", 2}, {"200365", 2}},
            {{"200200", 10}, {"200414", 1}, {"200365", 1}}, {{"200200", 8}, {"200301", 5}},
            {{"200200", 6}, {"200301", 4}}, {{"200200", 5}, {"200301", 3}}, {{"200200", 4}, {"200301", 2}},
            {{"200200", 3}, {"200301", 2}}, {{"200200", 2}, {"200301", 1}}, {{"200200", 1}, {"200301", 1}}});
    return prizes;
}

namespace {
struct Cup {
    int64_t score = 0;
    int freetimes = 0;
    // When the free kicks were last renewed; cupOf() compares it with today.
    int64_t day = 0;
    FIELDS(score, freetimes, day)
};
}  // namespace

static const Part<Cup, Parts> cupIn("football");

// Declared ahead because the season names it, while its body needs the season through scorers()
// and cupRecord().
static void payCup(const Event&, Player& player, Parts& record);
static const Event season({.code = 90032, .days = 7, .pause = 0, .ended = payCup});

constexpr int FREE_KICKS = 3;                                  // a day
// Three of five kicks are goals, which makes (3 * 10 + 2 * 2) / 5 = 6.8 points a kick on average.
constexpr int GOAL = 10, POINTS[] = {GOAL, GOAL, GOAL, 2, 2};  // by luck

// All take their free kicks by and by, and buy as many more as befits their castles.
static int64_t rivalScore(const Lord& lord, int round) {
    const int64_t hours = season.plan.days * 24, left = std::max<int64_t>(0, season.endOf(round) - now()) / HOUR;
    // At level 30 with luck 100 this buys 900 * 100 / 1500 = 60 kicks. With the 21 free ones that
    // makes 81, of which 81 * 84 / 168 = 40 are taken by the middle of the week. For a past round
    // no hours are left, so all count.
    const int luck = 40 + int(luckOf(lord, round) % 80), bought = lord.castleLevel * lord.castleLevel * luck / 1500;
    const int64_t kicks = (season.plan.days * FREE_KICKS + bought) * (hours - left) / hours;
    int64_t score = 0;
    // Each kick has a turn of its own, so later kicks add to the score without changing the
    // earlier ones.
    for (int64_t kick = 1; kick <= kicks; ++kick)
        score += POINTS[luckOf(lord, round * 1000 + kick) % std::size(POINTS)];
    return score;
}

// `record`: what the player did in that round.
using Scorers = std::vector<std::pair<int64_t, const Lord*>>;  // the best first
// The player's score comes from the record, the others' are worked out for the round of that
// record. The pointers lead into the realm's lords.
static Scorers scorers(const Player& player, Parts& record) {
    Scorers ranking;
    for (auto& [uid, lord] : realm().lords)
        ranking.emplace_back(uid == player.uid ? cupIn(record).score : rivalScore(lord, roundOf(record)), &lord);
    std::ranges::stable_sort(ranking, std::greater(), &Scorers::value_type::first);
    return ranking;
}

static void payCup(const Event&, Player& player, Parts& record) {
    constexpr int CUP = 122994;
    const int64_t score = cupIn(record).score;
    const Scorers ranking = scorers(player, record);
    const auto own = std::ranges::find(ranking, player.uid, [](auto& each) { return each.second->uid; });
    const int64_t place = own - ranking.begin() + 1;
    // Without a score there is no prize, even if the place is among the first.
    if (score && place <= int64_t(cupPrizes().size())) sendPrize(player, CUP, cupPrizes()[place - 1], place);
    player.push(Push::strength, {{"football", cupRecord(player)}});  // the next has begun
}

static Cup& cupOf(Player& player) {
    Cup& cup = cupIn(season.record(player));
    // Stores today and tests the day before it in one step. Free kicks are set, not added, so
    // unused ones don't pile up.
    if (std::exchange(cup.day, today()) != today()) cup.freetimes = FREE_KICKS;
    return cup;
}
Value cupRecord(Player& player) { return toValue(cupOf(player)); }

static const Message kicks("CS_FOOTBALL_REWARD", [](Player& player, const Value& content) -> Value {
    // Type 1 is a free kick, 2 a single one for gold, 3 a series at a price of its own.
    constexpr int FREE = 1, SERIES = 3;
    const int64_t type = content["type"].num();
    demand(type >= FREE && type <= SERIES, "There is no such kick");
    Cup& cup = cupOf(player);
    if (type == FREE) demand(cup.freetimes-- > 0, Refusal::NotYet);
    else player.payGold(type == SERIES ? ::cup::SERIES : ::cup::KICK);
    std::vector<Value> results, goods;
    for (int i = 0; i < (type == SERIES ? ::cup::KICKS : 1); ++i) {
        static constexpr int GIFTS[] = {200201, 200300, 200330, 200380, 200061};
        const int points = POINTS[below(std::size(POINTS))];
        const bool isGoal = points == GOAL;
        // A goal gives two of the gift, any other kick one, so none goes without.
        const int gift = GIFTS[below(std::size(GIFTS))], count = isGoal ? 2 : 1;
        player.tools[gift] += count;
        cup.score += points;
        results.push_back(int(isGoal));
        goods.push_back(toValue(Counts{{gift, count}}));
    }
    return {{"football", toValue(cup)}, {"gold", player.gold}, {"wood", player.wood}, {"result", Value::list(results)},
        {"goodsList", Value::list(goods)}};
});

static const Message cupRanks("CS_FOOTBALL_RANK", [](Player& player, const Value&) -> Value {
    std::vector<Value> best;
    for (auto [score, lord] : scorers(player, season.record(player))) {
        // The list is sorted, so the first lord without points ends it; at most 20 are sent.
        if (!score || best.size() == 20) break;
        const Alliance* alliance = allianceOf(lord->uid);
        best.push_back({{"uid", lord->uid}, {"name", lord->name}, {"guildId", alliance ? alliance->id : 0},
            {"guildShortName", alliance ? alliance->shortName : ""}, {"guildName", alliance ? alliance->name : ""},
            {"image", lord->image}, {"head", lord->head}, {"userflag", lord->userflag}, {"score", score}});
    }
    return {{"footballRank", Value::list(best)}};
});

static const Message cupRankPrizes("CS_FOOTBALL_RANK_REWARD", [](Player&, const Value&) -> Value {
    return {{"footballRank", cupPrizes()}};
});

}  // namespace server
