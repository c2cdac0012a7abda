// The Black Knight besieges the player in waves, each stronger than the last. Who stands firm earns a score.
#include "server/army/host.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/campaign.h"
#include "tables/resources.h"
#include "tables/text.h"

namespace server {

namespace {
// Runs the Black Knight's siege of one player: sends the waves, scores them, and mails the
// rewards. Begin and next together hold the phase: without begin the siege is still to come, with
// both it is under way, and with begin alone it is over but its day still runs. nextWave moves
// this on by the clock, and endWave adds the outcome of each battle. Rankings set the player's
// real score beside scores computed for the other lords. Once the day has passed, payRanks pays
// the places and the record starts afresh.
struct Siege {
    enum Status { Closed, Open, Begun, Over };
    int64_t begin = 0, next = 0;  // of the first wave and the next one, or when the last one is over; 0 for none
    int wave = 0, failures = 0;
    int64_t score = 0, rewarded = 0;  // the last stage that brought its reward
    int alliance = 0;                 // at the last look
    FIELDS(begin, next, wave, failures, score, rewarded, alliance)
};
constexpr int WAVES = 5;
constexpr int64_t PAUSE = 10 * MINUTE;
constexpr int64_t FIRST = HOUR, OPEN = 12 * HOUR;  // to call him; then he comes by himself
constexpr int NAME = 109032;
}  // namespace

static const Part<Siege> siegeOf("siege");
static const Part<Counts> pastScores("siegeScores");  // by the day on which it began

// A truce hides every other state. A siege whose time has come counts as begun even before
// nextWave has sent the first wave and set begin.
static Siege::Status statusOf(const Player& player, const Siege& siege) {
    if (hasTruce(player)) return Siege::Closed;
    if (!siege.begin) return !siege.next || siege.next > now() ? Siege::Open : Siege::Begun;
    return siege.next ? Siege::Begun : Siege::Over;
}

// Here march.code serves as the knight's castle level, so the stronger waves come from waveOf
// raising that code.
Lord blackKnight(const March& march) {
    return {.uid = march.uid, .name = text(NAME), .castleLevel = march.code, .x = march.fromX, .y = march.fromY};
}

static March waveOf(const Player& player, int wave) {
    constexpr int FAR = 12;
    // The code is his level, two more with each wave: against a castle of level 10 it runs from 8
    // in wave 1 to 16 in wave 5. It is at least 1, and the starting x at least 0, for low castles
    // and for those near the edge.
    March march{.uid = std::string(BLACK_KNIGHT),
        .fromX = std::max(0, player.x - FAR),
        .fromY = player.y,
        .type = Type::blackKnight,
        .x = player.x,
        .y = player.y,
        .size = 2,
        .code = std::max(1, player.castleLevel() - 4 + 2 * wave),
        .target = player.uid,
        .goTime = now(),
        .arriveTime = now() + MINUTE};
    // Comes last, since the army is worked out from the level and place already set in the march.
    march.army = hostOf(blackKnight(march), 0.6).fighters[0].army;
    return march;
}

// The number of the content text is the one after the title, so 110245 goes with 110246.
static void tell(Player& player, const char* what, int title) {
    deliver(player, "mailActivity", {{"subtype", what}, {"title", title}, {"content", title + 1}});
}

static void reward(Player& player, Siege& siege);
static void payRanks(Player& player, const Siege& siege);

static void begin(Player& player, Siege& siege) {
    siege.begin = now();
    tell(player, "blackKnightActionStart", 110245);
}

// Leaves begin as it is, so the score stands until the siege's day is over and payRanks has used
// it.
static void end(Player& player, Siege& siege) {
    siege.next = 0;
    tell(player, "blackKnightActionEnd", 110247);
}

std::optional<March> nextWave(Player& player) {
    Siege& siege = siegeOf(player);
    // While a truce lasts, each call before the siege sets the time an hour ahead again, so he
    // doesn't come at the very moment it ends.
    if (!siege.begin && (!siege.next || hasTruce(player))) siege.next = now() + FIRST;
    if (siege.begin && now() - siege.begin > DAY) {  // also of one that he has missed
        // Must come before the reset, which clears the score and the day that the places are
        // reckoned from. The reset also clears waves, failures and the stages already rewarded.
        payRanks(player, siege);
        siege = {.next = now() + OPEN};
    }
    const int alliance = allianceIdOf(player.uid);
    // Stages also ask for an alliance score, so a change of alliance may open some without another
    // battle. The exchange stores the new one, so each change is looked at once.
    if (siege.begin && std::exchange(siege.alliance, alliance) != alliance) reward(player, siege);
    std::optional<March> march;
    // After the fifth wave next holds its arrival, so the siege ends then and no sixth is sent.
    // Unlike a wave, this doesn't wait for a truce to end.
    if (siege.next <= now() && siege.next && siege.wave == WAVES) {
        end(player, siege);
    } else if (siege.next <= now() && siege.next && !hasTruce(player)) {
        // Only when he comes by himself; if the player called him, begin is set already and the
        // mail is sent.
        if (!siege.begin) begin(player, siege);
        march = waveOf(player, ++siege.wave);
        // Counts the pause from the sending, not from the battle: waves go out 10 minutes apart
        // and arrive a minute after they leave.
        siege.next = siege.wave < WAVES ? now() + PAUSE : march->arriveTime;
    }
    return march;
}

// Gives -1 when no wave is to come, also after the fifth, when next only marks the end.
int64_t nextWaveTime(const Player& player) {
    const Siege& siege = siegeOf(player);
    return siege.next && siege.wave < WAVES ? siege.next : -1;
}

// --- Scores

constexpr int64_t DAYS_SHOWN = 2;  // before this one

// The others face as many knights as their castles' levels call for, and beat some of them.
static int64_t scoreOf(const Lord& lord, int64_t day) {
    // The castle level sets the most that can be reached, and chance a share of 10 to 69 percent.
    // At level 8 the most is 150 * 10^1.65, about 6700, so the score lies between 670 and 4623.
    const double most = 150 * std::pow(lord.castleLevel + 2, 1.65);
    return int64_t(most * (10 + chance(lord.x, lord.y, int(day), 60)) / 100);
}

// The others' scores are those of the day on which it began.
static int64_t dayOf(const Siege& siege) { return day::of(siege.begin ? siege.begin : now()); }

namespace {
// Serves lords and alliances alike: the id is a uid or an alliance's number as text, so placeOf
// can search both lists.
struct Rank {
    std::string id, name;
    int64_t score = 0;
};
}  // namespace
// Highest first, as placeOf takes the index for the place. Equal scores stand in no fixed order.
static void sortRanks(std::vector<Rank>& ranks) { std::ranges::sort(ranks, std::greater(), &Rank::score); }

static std::vector<Rank> lordRanks(const Player& player, int64_t day, int64_t own) {
    std::vector<Rank> ranks;
    // The player's score is handed in by the caller, as it may be that of the current siege or of
    // a past day.
    for (auto& [uid, lord] : realm().lords)
        ranks.push_back({uid, lord.name, uid == player.uid ? own : scoreOf(lord, day)});
    sortRanks(ranks);
    return ranks;
}
static std::vector<Rank> allianceRanks(const Player& player, int64_t day, int64_t own) {
    std::vector<Rank> ranks;
    for (auto& [id, alliance] : realm().alliances) {
        Rank& rank = ranks.emplace_back(Rank{std::to_string(id), alliance.name});
        // An alliance's score is the sum over its members, with the player's real one among them.
        for (auto& [uid, member] : alliance.members)
            rank.score += uid == player.uid ? own : scoreOf(realm().lords[uid], day);
    }
    sortRanks(ranks);
    return ranks;
}

// Returns score and place, counted from 1. An id that isn't in the list gives 0 for both.
static std::pair<int64_t, int> placeOf(const std::vector<Rank>& ranks, const std::string& id) {
    auto found = std::ranges::find(ranks, id, &Rank::id);
    if (found == ranks.end()) return {0, 0};
    return {found->score, int(found - ranks.begin()) + 1};
}

static const Message scores("CS_GET_BLACK_KNIGHT_SCORE", [](Player& player, const Value&) -> Value {
    const int64_t own = siegeOf(player).score, day = dayOf(siegeOf(player));
    const auto [score, rank] = placeOf(lordRanks(player, day, own), player.uid);
    const auto [unionScore, unionRank] =
        placeOf(allianceRanks(player, day, own), std::to_string(allianceIdOf(player.uid)));
    return {{"score", score}, {"rank", rank}, {"unionScore", unionScore}, {"unionRank", unionRank}};
});

static Value history(Player& player, std::vector<Rank> (*ranksOf)(const Player&, int64_t, int64_t)) {
    constexpr size_t SHOWN = 10;
    std::vector<Value> lists;
    const int64_t current = dayOf(siegeOf(player));
    // The two days before the current siege's, the later one first.
    for (int64_t day = current - 1; day >= current - DAYS_SHOWN; --day) {
        std::vector<Value> list;
        // A day for which payRanks stored nothing counts as 0 for the player, while the others
        // still get their computed scores.
        for (auto& rank : ranksOf(player, day, pastScores(player)[int(day)]))
            if (list.size() < SHOWN)
                list.push_back(
                    {{"id", rank.id}, {"rank", int(list.size()) + 1}, {"name", rank.name}, {"score", rank.score}});
        lists.push_back({{"time", day::midnight(day)}, {"rankList", Value::list(list)}});
    }
    return {{"rankLists", Value::list(lists)}};
}
static const Message lordHistory("CS_GET_BLACK_KNIGHT_SCORE_RANKLIST_HISTORY",
    [](Player& player, const Value&) { return history(player, lordRanks); });
static const Message allianceHistory("CS_GET_BLACK_KNIGHT_UNION_SCORE_RANKLIST_HISTORY",
    [](Player& player, const Value&) { return history(player, allianceRanks); });

static const Message info("CS_GET_BLACK_KNIGHT_ACTIVE_INFO", [](Player& player, const Value&) -> Value {
    const Siege& siege = siegeOf(player);
    const Siege::Status status = statusOf(player, siege);
    if (status == Siege::Closed) return {{"status", status}};  // nobody knows when his truce ends
    // Before the siege this is the planned time, or now if that has passed already.
    const int64_t begin = siege.begin ? siege.begin : std::max(siege.next, now());
    // While it is open the next change is the beginning; afterwards it is the end of the day that
    // started with it.
    return {{"status", status}, {"nextStatusStartTime", status == Siege::Open ? begin : begin + DAY},
        {"activeStartTime", begin}, {"activeEndTime", begin + DAY}};
});

static const Message start("CS_START_BLACK_KNIGHT_ACTIVE", [](Player& player, const Value&) -> Value {
    Siege& siege = siegeOf(player);
    demand(statusOf(player, siege) == Siege::Open, Refusal::NotYet);
    // Makes the first wave due at the next call of nextWave. That finds begin set and so doesn't
    // announce the siege again.
    siege.next = now();
    begin(player, siege);
    return Value::map({});
});

// --- A wave at the gate

static Value giftOf(const Value& rewards, const Value& number) {
    const Value reward = rewards["monsterRewardItems"][number.text()];
    Value gift = Value::map({});
    // Takes only the keys that findGain knows as resources; the lists of items and their numbers
    // are read below.
    for (auto [kind, count] : reward.members())
        if (findGain(&Resource::key, kind)) gift = gift.with(kind, count);
    // The two lists belong together by index: item[0] comes num[0] times.
    for (int i = 0; i < int(reward["item"].size()); ++i) gift = gift.with(reward["item"][i].text(), reward["num"][i]);
    return gift;
}

// The best lords and the best alliances, once the siege's day is over.
static void payRanks(Player& player, const Siege& siege) {
    // A siege without a score, such as one that was missed, is neither stored nor ranked.
    if (siege.score <= 0) return;
    Counts& scores = pastScores(player);
    scores[int(dayOf(siege))] = siege.score;
    // Keeps only the days that the history can show: on day 100 those before 98 go.
    std::erase_if(scores, [](auto& each) { return each.first < today() - DAYS_SHOWN; });
    const Value rewards = fixedReply("CS_GET_BLACK_KNIGHT_REWARDS");
    // The day on which the siege began, since the others' scores depend on the day and today is
    // already a later one.
    const int64_t day = dayOf(siege);
    const int own = placeOf(lordRanks(player, day, siege.score), player.uid).second,
              allies =
                  placeOf(allianceRanks(player, day, siege.score), std::to_string(allianceIdOf(player.uid))).second;
    // A tier is paid only when its id equals the place exactly, for the player's own place and for
    // his alliance's.
    for (auto& [list, place, about] : {std::tuple{"monsterSiegeRankRewardItems", own, OWN_PLACE},
             {"monsterSiegeUnionRankRewardItems", allies, ALLIANCE_PLACE}})
        for (Value tier : rewards[list])
            if (tier["id"].num() == place) sendPrize(player, NAME, giftOf(rewards, tier["reward"]), place, about);
}

static void reward(Player& player, Siege& siege) {
    const Value rewards = fixedReply("CS_GET_BLACK_KNIGHT_REWARDS");
    // The alliance's score, not its place: first of the pair from placeOf, where payRanks takes
    // second.
    const int64_t allies =
        placeOf(allianceRanks(player, dayOf(siege), siege.score), std::to_string(allianceIdOf(player.uid))).first;
    for (Value stage : rewards["monsterSiegeRewardItems"]) {
        const bool isReached = siege.score >= stage["member_kill"].num() && allies >= stage["alliance_kill"].num();
        // Keeps a stage from being paid twice. As rewarded holds just the last id, the stages must
        // be listed by rising id. Several reached at once each send their own mail.
        if (stage["id"].num() <= siege.rewarded || !isReached) continue;
        siege.rewarded = stage["id"].num();
        deliver(player, "mailAJiaSha",
            {{"subtype", "blackKnightScoreReward"}, {"title", NAME}, {"content", 6403038}, {"para1", stage["id"]},
                {"gift", giftOf(rewards, stage["reward"])}, {"isReceived", false}});
    }
}

void endWave(Player& player, const March& march, const Battle& battle) {
    Siege& siege = siegeOf(player);
    // The knights are the attackers, so the battle's isWon is theirs, and the player wins when
    // they don't.
    const bool isWon = !battle.isWon;
    const Toll knights = sumOf(battle.attackers.fighters[0].tolls);
    const Fighter& own = battle.defenders.fighters[0];
    const Toll losses = sumOf(own.tolls);
    // Wounded knights count like the dead, and a win doubles the sum: 300 lost and 200 wounded
    // score 1000 when he wins, 500 when he doesn't.
    const int64_t killed = knights.lost + knights.wounded, score = killed * (isWon ? 2 : 1);
    siege.score += score;
    // Counts failures in a row; a win sets it back to 0.
    siege.failures = isWon ? 0 : siege.failures + 1;
    constexpr int GIVES_UP = 2;
    Counts wounded;
    for (auto& [code, toll] : own.tolls)
        if (toll.wounded) wounded[code] = toll.wounded;
    deliver(player, "mailSiege",
        {{"isWin", isWon}, {"locationX", march.x}, {"locationY", march.y}, {"blackKNightLevel", march.code},
            {"continuityFailTimes", siege.failures}, {"soldierCount", killed + knights.survival}, {"beKilled", killed},
            {"lostForce", own.lostForce()}, {"wounded", losses.wounded}, {"lost", losses.lost}, {"score", score},
            {"woundedArmy", toValue(wounded)}});
    // Comes after the score is raised, so a stage reached by this very wave is paid now.
    reward(player, siege);
    // The second failure in a row ends the siege early. With next at 0 no more waves come, but the
    // score still counts for the ranks.
    if (siege.failures >= GIVES_UP) end(player, siege);
}

}  // namespace server
