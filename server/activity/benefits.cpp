/*
 * Answers the client about rewards for a growing castle, a bought fund, days of coming, daily
 * supplies and the ages of the kingdom. The first three share one path: a Benefit holds the steps,
 * receiveOf judges a step, listOf shows them and claim pays one. An age is a round of the event
 * `ages`, so its gift is marked in that event's record. On a new day welcome has to run before
 * benefitsRecord, since it counts the day and may set the supplies back to the first.
 */
#include "server/activity/benefits.h"

#include "rules/upgrade.h"
#include "server/activity/activities.h"
#include "server/activity/tasks.h"
#include "server/lord/missions.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/realm.h"
#include "server/shop/shop.h"
#include "tables/lord.h"
#include "tables/offers.h"

namespace server {

// Lists of rewards, each once the player is that far. `receive`: 0 claimed, 1 to claim, 2 still ahead.
namespace {
struct Step {
    int at;  // a castle level or a day
    const char* reward;
};
enum Receive { Taken, Ready, Ahead };

// `claims` is keyed by a step's `at`, not by its place, so a changed `at` in a table would open a
// reward already taken. `reached` is compared with `at` and must be in the same unit.
struct Benefit {
    Part<Counts> claims;
    const char* at;  // the name of a step's level or day
    std::vector<Step> steps;
    int (*reached)(const Player& player);
};
}  // namespace

static const Part<int> hasFund("hasGrowthFund");

static int castle(const Player& player) { return player.castleLevel(); }
static int days(const Player& player) { return loginDays(player); }
// Without the fund he stands at 0, below the first step, so all of them stay ahead; once he buys
// it, the steps that his castle has already passed can be claimed at once.
static int fundedCastle(const Player& player) { return hasFund(player) ? player.castleLevel() : 0; }

static const Benefit fund{Part<Counts>("fundClaims"), "lv",
    {{5, "gold,300"}, {8, "gold,500"}, {10, "gold,800"}, {12, "gold,1000"}, {15, "gold,1500"}, {18, "gold,2000"},
        {20, "gold,2500"}, {22, "gold,3000"}, {25, "gold,4000"}, {28, "gold,5000"}, {30, "gold,6000"}},
    fundedCastle};
static const Benefit logins{Part<Counts>("loginClaims"), "id",
    {{1, "200201,5;200300,2"}, {2, "200330,3;200061,5"}, {3, "500002|2,1;200203,3"}, {4, "200202,1;200301,2"},
        {5, "201270,2;200031,2"}, {6, "200350,1;200331,2"}, {7, "201271,1;200202,2"}, {8, "70101,1;200063,5"}},
    days};
static const Benefit castles{Part<Counts>("castleClaims"), "rank",
    {{3, "200300,2;200330,2"}, {5, "200201,10;200301,1"}, {8, "200202,1;200331,2;200031,1"}, {10, "200202,2;200350,1"},
        {12, "201270,2;200302,1;200332,1"}, {14, "200562,1;200061,10"}, {16, "200202,3;200303,1;200333,1"},
        {18, "201271,1;200352,1"}, {20, "200002,1;200202,5"}, {25, "200565,10;200063,5"}},
    castle};

// Cuts the text at ';' into pairs and a pair at ',' into key and count: "200201,5;200300,2"
// becomes 200201: 5 and 200300: 2. A key may hold a '|', as "500002|2" does, and is kept whole for
// payReward.
static Value rewardOf(const Step& step) {
    Value reward = Value::map({});
    for (std::string_view rest = step.reward; !rest.empty();) {
        std::string_view count = Cell::cut(rest, ';'), key = Cell::cut(count, ',');
        reward = reward.with(key, toNumber(count));
    }
    return reward;
}

// Taken is asked first, so a claimed step does not turn ready again. With the fund bought, a
// castle of level 12 that has claimed step 5 gets Taken for 5, Ready for 8, 10 and 12, and Ahead
// from 15 on.
static Receive receiveOf(const Player& player, const Benefit& benefit, const Step& step) {
    if (benefit.claims(player).contains(step.at)) return Taken;
    return benefit.reached(player) >= step.at ? Ready : Ahead;
}

static Value listOf(const Player& player, const Benefit& benefit) {
    Value list = Value::map({});
    int index = 0;
    for (auto& step : benefit.steps) {
        const Value reward = rewardOf(step);
        list = list.with(
            std::to_string(++index), {{benefit.at, step.at}, {"receive", int(receiveOf(player, benefit, step))},
                                         {"reward", reward}, {"gold", reward["gold"].num()}});
    }
    return list;
}

static int waiting(const Player& player, const Benefit& benefit) {
    return int(
        std::ranges::count_if(benefit.steps, [&](auto& step) { return receiveOf(player, benefit, step) == Ready; }));
}

// The client names the step by its level or day, not by its key in the list. Both checks come
// before anything changes, and the claim is noted before the reward is paid.
static Value claim(Player& player, const Benefit& benefit, const Value& content) {
    const int at = int(content["item"].num());
    auto step = std::ranges::find(benefit.steps, at, &Step::at);
    demand(step != benefit.steps.end(), "There is no such reward");
    demand(receiveOf(player, benefit, *step) == Ready, Refusal::NotYet);
    benefit.claims(player)[at] = 1;
    const Value told = payReward(player, rewardOf(*step));
    return join(told, {{"gold", player.gold}});
}

constexpr std::string_view FUND = "prop.tvl.growthfund";

static const Message answers[] = {
    {"CS_GIFT_GROWTH_FUNK_INFO",
        [](Player& player, const Value&) -> Value {
            return {{"growthFundCount", waiting(player, fund)},
                {"growthFund", {{"isBuy", hasFund(player)}, {"growthList", listOf(player, fund)}}},
                {"fundInfo", {{"pelmora_product_id", FUND}}}};
        }},
    {"CS_EIGHT_DAY_LOGIN",
        [](Player& player, const Value&) -> Value {
            return {{"days", days(player)}, {"eightDayLogin", listOf(player, logins)}};
        }},
    {"CS_CASTLE_UPGRADE_REWARD_INFO",
        [](Player& player, const Value&) -> Value {
            return {
                {"kingSevenDayRewardCount", waiting(player, castles)}, {"kingSevenDayReward", listOf(player, castles)}};
        }},
    {"CS_GIFT_GROWTH_FUNK_GET", [](Player& player, const Value& content) { return claim(player, fund, content); }},
    {"CS_EIGHT_DAY_LOGIN_RE", [](Player& player, const Value& content) { return claim(player, logins, content); }},
    {"CS_CASTLE_UPGRADE_REWARD_GET",
        [](Player& player, const Value& content) { return claim(player, castles, content); }},
};

// The flag is set and its old value tested in one step: the first purchase finds 0 and passes, a
// second finds 1 and is refused.
static const Sold soldFund(FUND, [](Player& player) { demand(!std::exchange(hasFund(player), 1), Refusal::Bought); });

// --- Daily supplies

constexpr std::pair<int, int> SUPPLIES[] = {
    {200201, 2}, {200300, 1}, {200330, 1}, {200203, 2}, {200381, 1}, {200031, 1}, {200202, 1}};

static const Part<int64_t> suppliesDay("suppliesDay"), suppliesTaken("supplies");
static bool hasSupplies(const Player& player) { return suppliesDay(player) < today(); }

static const Message supplies("Reward_Continue_Login", [](Player& player, const Value&) -> Value {
    demand(hasSupplies(player), Refusal::NotYet);
    int64_t& count = suppliesTaken(player);
    // Should the count still stand at 7, this turns it to 0 before it serves as an index. The next
    // line raises it, so the reply tells 1 after the first supplies.
    count %= int64_t(std::size(SUPPLIES));
    auto& [code, num] = SUPPLIES[count++];
    player.tools[code] += num;
    suppliesDay(player) = today();
    countQuest(player, Quest::SignIn);
    return {{"canRewardLogin", 0}, {"continuousLoginRewardCount", count}, {"tools", player.toolList()}};
});

// --- The ages of the kingdom

static const Value AGE_GIFTS[] = {{{"200202", 2}, {"200301", 3}, {"200331", 3}},
    {{"200202", 3}, {"200302", 2}, {"200332", 2}}, {{"200202", 5}, {"200303", 2}, {"200333", 2}}};
constexpr int LAST_AGE = int(std::size(upgrade::AGES));

static const Part<int, Parts> hasAgeGift("claimed");

// The last age goes on for ever, and brings its gift once.
static void endAge(const Event& event, Player& player, Parts& before) {
    // `before` is the record of the round that is over, so this is the number of the age that
    // ended, counted from 1.
    const int age = roundOf(before);
    // From the last age on, the mark moves into the new round's record, or a further round would
    // offer the gift again. An earlier age sends by mail what he has not claimed.
    if (age >= LAST_AGE) hasAgeGift(event.record(player)) = hasAgeGift(before);
    else if (!hasAgeGift(before)) sendLeft(player, upgrade::AGES[age - 1].name, AGE_GIFTS[age - 1]);
}
// With 120 of its 480 hours gone at the founding, the first age ends 15 days later; without a
// pause the next follows at once.
static const Event ages({.code = 137201, .days = 20, .pause = 0, .since = 120, .ended = endAge});

// Rounds are counted on without end, so the number is held to the ages there are.
static int age() { return std::clamp(ages.round(), 1, LAST_AGE); }
int ageName() { return upgrade::AGES[age() - 1].name; }
// 0 once it has nothing more to bring.
static int agePage(Player& player) { return age() == LAST_AGE && hasAgeGift(ages.record(player)) ? 0 : ageName(); }
int highestCastle() { return upgrade::AGES[age() - 1].castle; }

static const Message openAge("GET_OPEN_CASTLE_LEL_INFO", [](Player& player, const Value&) -> Value {
    int64_t castles = 0, power = 0;
    for (auto& [uid, lord] : realm().lords) castles += lord.castleLevel >= 15, power += lord.force;
    Value info{{"code", ageName()}, {"kingLevel", highestCastle()}, {"LvLimit", int(config::tempLordExp.size())},
        {"requireLevel", 15}, {"curentLevelNumber", castles}, {"requireNumber", 8}, {"curentContribution", power},
        {"contribution", 9'000'000}, {"reward", AGE_GIFTS[age() - 1]}};
    // age() counts from 1, so as an index it already points to the next age; in the last one there
    // is none, and both fields are left out.
    if (age() < LAST_AGE)
        info = join(info, {{"nextCode", upgrade::AGES[age()].name}, {"openNextRefreshTime", ages.end()}});
    return {{"openCastleInfo", info}, {"receiveFlag", hasAgeGift(ages.record(player)) ? 0 : 1}};
});

static const Message ageReward("GET_OPENLEVEL_REWARD", [](Player& player, const Value&) -> Value {
    demand(!std::exchange(hasAgeGift(ages.record(player)), 1), Refusal::NotYet);
    payReward(player, AGE_GIFTS[age() - 1]);
    return {{"addGoodsMap", AGE_GIFTS[age() - 1]}, {"kingLevelCode", agePage(player)}};
});

// --- The login

static const Part<int> daysInARow("continuousLogin", asAtFirst);

// Each day in a row brings more VIP points; who misses one begins anew.
void welcome(Player& player) {
    static const Part<int64_t> lastLogin("lastLogin");
    // The day of the last login is replaced at once, so a second login on the same day stops at
    // the next line and counts nothing twice.
    const int64_t last = std::exchange(lastLogin(player), today());
    if (last == today()) return;
    ++loginDays(player);
    // On the very first login `last` is 0 and the row keeps its starting value. Otherwise 4 days
    // in a row become 5 if he came yesterday, and 1 if he missed a day.
    if (last) daysInARow(player) = last == today() - 1 ? daysInARow(player) + 1 : 1;
    // A row longer than the table goes on earning the points of its last day.
    const int days = std::clamp(daysInARow(player), 1, int(config::tempVIPPoint.size()));
    gainVipPoints(player, config::tempVIPPoint[days].vippoint);
    // The supplies begin again at the first if he took none yesterday or has had all seven.
    if (suppliesDay(player) < today() - 1 || suppliesTaken(player) == std::ssize(SUPPLIES)) suppliesTaken(player) = 0;
}

Value benefitsRecord(Player& player) {
    std::vector<Value> week;
    for (auto& [code, num] : SUPPLIES) week.push_back({{"code", code}, {"num", num}});
    return {{"growthFundCount", waiting(player, fund)}, {"eightLoginCount", waiting(player, logins)},
        {"kingHonorCount", waiting(player, castles)}, {"canRewardLogin", hasSupplies(player) ? 1 : 0},
        {"continuousLogin", daysInARow(player)}, {"heroRecruitInfo", drawsRecord(player)},
        {"heroRefreshInfo", hiresRecord(player)}, {"continuousLoginRewardCount", suppliesTaken(player)},
        {"continueLoginReward", Value::list(week)}, {"kingLevelCode", agePage(player)},
        {"kingLevelState", hasAgeGift(ages.record(player)) ? 0 : 1},
        {"openNextRefreshTime", age() < LAST_AGE ? ages.end() : 0}};
}

}  // namespace server
