// Races for power, the castle that grows, and the flower festival.
#include "server/activity/activities.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/realm.h"

namespace server {

static Value entry(int name, const char* icon, int about) {
    return {
        {"name", name}, {"des1", about}, {"des4", about}, {"icon", std::string("limit_") + icon}, {"iconbig", icon}};
}

// --- Who gains most power while the race runs

namespace {
struct Racer {
    std::string name;
    int64_t gained = 0;
    bool isOwn = false;
};
}  // namespace

constexpr int ALLIANCES = 40002;  // the race between them

static int64_t powerOf(const Player& player) { return player.powers()["force"].num(); }

static const Part<int64_t, Parts> powerAtStart("power");  // 0: he wasn't there

// `record`: his, of the round that is raced.
static std::vector<Racer> race(const Event& event, const Player& player, Parts& record) {
    const int64_t whole = event.plan.days * 24, start = powerAtStart(record);
    // A record of an earlier round is raced to its full length, since it may be paid when the
    // event has already moved on to another round. A record without a round is not over.
    const bool isOver = roundOf(record) && roundOf(record) < event.round();
    // In the rest before a round the difference is negative and is held to 0, so the other lords
    // have gained nothing yet.
    const int64_t hours = isOver ? whole : std::clamp<int64_t>((now() - event.begin()) / HOUR, 0, whole);
    // Only the player's own gain is measured, and a loss counts as 0; the gains of the others are
    // estimated and grow evenly with the hours. A lord with castle 10 and killingNum 4500 gets 10
    // * (2000 + 500) = 25000 for all 96 hours, and 12500 after 48.
    auto gain = [&](const Lord& lord) {
        if (lord.uid == player.uid) return start ? std::max<int64_t>(0, powerOf(player) - start) : 0;
        return lord.castleLevel * (2000 + lord.killingNum % 4000) * hours / whole;  // about as who plays each day
    };
    std::vector<Racer> racers;
    if (event.plan.code == ALLIANCES)
        for (auto& [id, alliance] : realm().alliances) {
            auto& racer = racers.emplace_back(Racer{alliance.name, 0, alliance.members.contains(player.uid)});
            for (auto& [uid, member] : alliance.members) racer.gained += gain(realm().lords[uid]);
        }
    else
        for (auto& [uid, lord] : realm().lords) racers.push_back({lord.name, gain(lord), uid == player.uid});
    // A stable sort leaves equal gains in the order in which they were collected.
    std::ranges::stable_sort(racers, std::greater(), &Racer::gained);
    return racers;
}

static void payRace(const Event& event, Player& player, Parts& record) {
    if (!powerAtStart(record)) return;
    int place = 0;
    for (auto& racer : race(event, player, record)) {
        ++place;
        if (racer.isOwn && racer.gained > 0)
            for (Value tier : fixedReply("powerrace")["rewardList"]) {
                // A range written "4-10" is cut into 4, with 10 left in `last`; one written "4"
                // leaves `last` empty, and `first` then serves as its end as well.
                std::string_view last = tier["range"].view();
                const int64_t first = toNumber(Cell::cut(last, '-'));
                if (place >= first && place <= toNumber(last, first))
                    sendPrize(player, event.plan.entry["name"], tier["reward"], place,
                        event.plan.code == ALLIANCES ? ALLIANCE_PLACE : OWN_PLACE);
            }
    }
}

static const Event lordRace(
    {.code = 40001, .days = 4, .pause = 3, .entry = entry(105743, "race", 6404001), .ended = payRace});
static const Event allianceRace({.code = ALLIANCES,
    .days = 4,
    .pause = 3,
    .since = -1,
    .entry = entry(105744, "alliances", 6404002),
    .ended = payRace});

// Everybody runs, whoever looks at it.
static bool start(const Event& event, Player& player) {
    // `power` refers into the record: once set, it stays for the round, so later looks do not move
    // the mark from which his gain is measured.
    int64_t& power = powerAtStart(event.record(player));
    if (!event.isRunning() || power) return false;
    power = powerOf(player);
    return true;
}
static const Beat starting([](Player& player) {
    // The first result is kept in a variable and named last, since || would otherwise skip the
    // second race whenever the first has just started.
    const bool hasLords = start(lordRace, player);
    return start(allianceRace, player) || hasLords;
});

static Value tellRace(const Event& event, Player& player, const char* list) {
    // Looking at the ranking also enters him, if no beat has done so yet; his gain then counts
    // from this moment.
    start(event, player);
    std::vector<Value> ranking;
    Value reply{{"rewardList", fixedReply("powerrace")["rewardList"]}};
    for (auto& racer : race(event, player, event.record(player))) {
        if (racer.gained <= 0) break;  // who hasn't moved has no place
        ranking.push_back({{"name", racer.name}, {"addForce", racer.gained}});
        if (racer.isOwn) reply = join(reply, {{"myRank", int(ranking.size())}, {"myPreForce", racer.gained}});
    }
    return reply.with(list, Value::list(ranking));
}
static const Message races[] = {
    {"CS_RANK_LEADER_UP", [](Player& player, const Value&) { return tellRace(lordRace, player, "rankList"); }},
    {"CS_RANK_GUILD_UP", [](Player& player, const Value&) { return tellRace(allianceRace, player, "guildList"); }}};

// --- The castle wins a chest at each fifth level.

static const Part<int64_t, Parts> castleOf("castle");  // its level when he looked last

// Looks at the levels after `from`, up to and including `to`: going from 9 to 15 brings the chests
// of 10 and 15, at the places 1 and 2 of the list.
static void payGrowth(const Event& event, Player& player, int64_t from, int64_t to) {
    constexpr int STEP = 5;
    const Value chests = fixedReply("powerrace")["castleRewards"];
    for (int64_t each = from + 1; each <= to; ++each)
        if (each % STEP == 0)
            sendPrize(player, event.plan.entry["name"], chests[each / STEP - 1]["reward"], each, 6404005);
}

static const Event growth({.code = 40003,
    .entry = entry(105745, "growth", 6404003),
    .ended = [](const Event& event, Player& player, Parts& record) {
        // Pays for the levels gained since the last beat that saw the round running; 0 means that
        // he was not seen in it.
        if (castleOf(record)) payGrowth(event, player, castleOf(record), player.castleLevel());
    }});

static const Message castle("CS_CASTLE_UP_INFO", [](Player& player, const Value&) -> Value {
    return {{"rewardList", fixedReply("powerrace")["castleRewards"]}, {"myCastleLevel", player.castleLevel()}};
});

static const Beat growing([](Player& player) {
    if (!growth.isRunning()) return false;
    // The new level is stored at once, so the next beat starts from it and does not pay it again.
    // At the first look of a round `kept` is 0: the level becomes the mark to count from, without
    // a chest for what was built before.
    const int64_t level = player.castleLevel(), kept = std::exchange(castleOf(growth.record(player)), level);
    if (kept == level) return false;
    if (kept) payGrowth(growth, player, kept, level);
    return true;
});

// --- Flowers

static const Event festival({.code = 40004, .entry = entry(101241, "flowers", 6404004)});

namespace {
struct Flowers {
    int64_t day = 0;
    int count = 0, free = 0;
    FIELDS(day, count, free)
};
constexpr int FREE_FLOWERS = 5, SEED = 200813;
}  // namespace

// The way to the last chest is as long as the festival, with some free flowers each day.
static Flowers& flowersOf(Player& player) {
    static const Part<Flowers, Parts> flowersIn("flowers");
    Flowers& flowers = flowersIn(festival.record(player));
    // On the first look of a new day the free flowers are set, not added, so unused ones do not
    // pile up.
    if (std::exchange(flowers.day, today()) != today()) flowers.free = FREE_FLOWERS;
    return flowers;
}

static const Message garden("CS_FLOWER_INFO", [](Player& player, const Value&) -> Value {
    const Flowers& flowers = flowersOf(player);
    return {{"count", flowers.count}, {"freeCount", flowers.free}, {"total", FREE_FLOWERS}};
});

static const Message flower("CS_FLOWER_CLICK", [](Player& player, const Value&) -> Value {
    demand(festival.isRunning(), Refusal::NotYet);
    // Keyed by the flowers clicked in this round. With free ones alone the last chest, at 21,
    // opens on the fifth day, since four days bring 20.
    static const std::map<int, Counts> CHESTS = {{1, {{200200, 1}}}, {3, {{200300, 2}}}, {6, {{200201, 3}}},
        {10, {{200202, 1}}}, {15, {{200203, 2}}}, {21, {{200414, 1}}}};
    static constexpr int FINDS[] = {200200, 200300, 200330, 200380};
    Flowers& flowers = flowersOf(player);
    if (flowers.free > 0) --flowers.free;
    else player.payTool(SEED);
    Counts found{{FINDS[below(std::size(FINDS))], 1}};
    // The count grows by one, so no chest is passed over. If the third flower finds a 200300, the
    // chest's two are added to it and he gets three.
    if (auto chest = CHESTS.find(++flowers.count); chest != CHESTS.end())
        for (auto [code, count] : chest->second) found[code] += count;
    for (auto [code, count] : found) player.tools[code] += count;
    return {{"count", flowers.count}, {"freeCount", flowers.free}, {"openGoods", toValue(found)},
        {"tools", player.toolList()}};
});

}  // namespace server
