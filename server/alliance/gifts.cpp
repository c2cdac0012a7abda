// What alliances give their members: gifts, a box that all of them fill, and chests of gold to share out.
#include "model/alliance.h"
#include "rules/alliances.h"
#include "server/alliance/alliance.h"
#include "server/lord/missions.h"
#include "server/message.h"
#include "server/world/land.h"

namespace server {

namespace {
// Hands out gifts that come by the clock, a box that fills as gifts are claimed, and treasury
// chests whose gold the members share. Gifts and box are kept with the player and brought up to
// date when he asks for the list. Chests lie in the alliance's treasury: send makes them once a
// day from yesterday's points, openChest gives the player his share, and beat lets the other lords
// take theirs and removes lapsed chests.
constexpr int FIRST_CHEST = 200560;  // and those that follow hold ever more
using enum GiftRecord::Status;

struct Gift {
    int _id = 0, code = 0, status = Waiting;
    int64_t expired = 0;
    FIELDS(_id, code, status, expired)
};
// A lastId of 0 means that he has never had a gift, which brings the welcome in bringGifts. score
// counts claimed gifts not yet spent on the box.
struct Gifts {  // of a member
    std::vector<Gift> gifts;
    int lastId = 0, level = 1, score = 0;  // of the box
    int64_t nextGift = 0;
    FIELDS(gifts, lastId, level, score, nextGift)

    int total() const { return 5 * level; }
};

// uids and names grow side by side, and the number of openers is also the index of the next share
// in golds. The shares are fixed when the chest is made.
struct Chest {
    int _id = 0, code = 0;
    int64_t expired = 0, nextShare = 0;
    std::vector<std::string> uids, names;
    std::vector<int64_t> golds;
    FIELDS(_id, code, expired, nextShare, uids, names, golds)

    bool isEmpty() const { return uids.size() >= golds.size(); }
    bool hasOpened(const std::string& uid) const { return std::ranges::count(uids, uid) > 0; }
};
// Of an alliance's treasury
const Part<std::vector<Chest>, Parts> chestsOf("chests");
const Part<int, Parts> lastChest("lastId");
const Part<int64_t, Parts> sentDay("sentDay");
}  // namespace

// --- Points

// All lords are at work all day long, each at his own pace.
static int64_t pointsOf(const Alliance& alliance, int64_t from, int64_t until) {
    // Each lord's amount for the day is drawn from his place and the day, and counts by the time
    // gone by: of 200 a day, 50 after six hours. The product comes before the division, as part of
    // a day divided by DAY would be 0. Players are left out; the callers add this player's points.
    constexpr uint32_t MOST = 260;
    int64_t sum = 0;
    for (auto& [uid, member] : alliance.members) {
        const Lord& lord = realm().lords[uid];
        if (!lord.isPlayer) sum += chance(lord.x, lord.y, int(day::of(from)), MOST) * (until - from) / DAY;
    }
    return sum;
}
// That yesterday's points have earned.
static int chestsOfYesterday(Player& player, const Alliance& alliance) {
    // Taken from midnight to midnight, so each lord's day counts in full. Every threshold reached
    // is worth one chest.
    const int64_t midnight = day::midnight(today()),
                  points = pointsOf(alliance, midnight - DAY, midnight) + yesterdaysPoints(player);
    return int(std::ranges::count_if(alliances::CHEST_POINTS, [&](int64_t need) { return points >= need; }));
}

// --- The treasury

static Chest newChest(Alliance& alliance) {
    const int id = ++lastChest(alliance.treasury);
    Chest made{._id = id,
        .code = FIRST_CHEST + int(chance(alliance.id, id, 1, 4)),
        .expired = now() + 2 * DAY,
        .nextShare = now() + MINUTE};
    for (size_t i = 0; i < UnionGiftProxy::shares; ++i) made.golds.push_back(2 + chance(id, int(i), 2, 30));
    return made;
}

static void open(Chest& chest, const Lord& lord) {
    // Takes the next share without looking; callers check isEmpty and hasOpened first.
    chest.uids.push_back(lord.uid);
    chest.names.push_back(lord.name);
}

static Value record(const Chest& chest, const Player& player) {
    return toValue(chest)
        .with("status", int(chest.hasOpened(player.uid) ? Taken : Waiting))
        .with("gotNum", int(chest.uids.size()));
}

// --- Gifts

static const Part<Gifts> giftsOf("gifts");
constexpr int64_t LASTS = DAY;  // until a gift lapses

static void give(Gifts& to, int64_t time) {
    // The code goes round with the id: 1 gives FIRST_CHEST + 1, 4 gives FIRST_CHEST. A gift
    // brought late lives from its due time, not from now.
    const int id = ++to.lastId;
    to.gifts.insert(to.gifts.begin(), {._id = id, .code = FIRST_CHEST + id % 4, .expired = time + LASTS});
}

// What the others buy brings all members gifts, by the clock: also to who is away.
static void bringGifts(Gifts& to, int64_t joinTime) {
    constexpr int64_t PAUSE = 2 * HOUR;
    if (!to.lastId) {
        for (int i = 0; i < 3; ++i) give(to, now());  // a welcome
        to.nextGift = now() + PAUSE;
    }
    // Nothing is given for the time before he joined, nor for gifts that would have lapsed long
    // ago. After a week away the clock starts one day back: thirteen gifts are made, the oldest
    // lapses at once and is removed below, and twelve remain.
    to.nextGift = std::max({to.nextGift, joinTime + PAUSE, now() - LASTS});
    for (; to.nextGift <= now(); to.nextGift += PAUSE) give(to, to.nextGift);
    std::erase_if(to.gifts, [](auto& each) { return each.expired <= now(); });
}

static const Message list("CS_GET_GUILD_GIFT_LIST", [](Player& player, const Value&) -> Value {
    const Alliance* alliance = allianceOf(player.uid);
    if (!alliance) return {{"gifts", Value::list({})}, {"treasury", Value::list({})}, {"showGuildLevelGift", -1}};
    Gifts& own = giftsOf(player);
    bringGifts(own, alliance->members.at(player.uid).joinTime);
    std::vector<Value> chests;
    for (auto& each : chestsOf(alliance->treasury)) chests.push_back(record(each, player));
    return {{"points", pointsOf(*alliance, day::midnight(today()), now()) + dailyRecord(player)["points"].num()},
        {"yesterdayBoxNum", chestsOfYesterday(player, *alliance)},
        {"yesterdayIsSent", sentDay(alliance->treasury) == today()}, {"gifts", toValue(own.gifts)},
        {"treasury", Value::list(chests)}, {"showGuildLevelGift", own.level}, {"score", own.score},
        {"total", own.total()}};
});

static const Message claim("CS_GET_GUILD_GIFT", [](Player& player, const Value& content) -> Value {
    Gifts& own = giftsOf(player);
    auto gift = std::ranges::find(own.gifts, int(content["gid"].num()), &Gift::_id);
    // A lapsed gift stays stored until bringGifts runs, so its time is checked here too.
    demand(gift != own.gifts.end() && gift->status == Waiting && gift->expired > now(), Refusal::NotYet);
    gift->status = Taken;
    ++own.score;
    ++player.tools[gift->code];
    return {{"code", gift->code}};
});

static const Message claimBox("CS_GET_GUILD_LVGIFT", [](Player& player, const Value& content) -> Value {
    constexpr int SPEED_UP = 200201, FOOD = 200331, SNOWBALL = 200703;
    Gifts& own = giftsOf(player);
    // The level must be the present one, so a repeated request doesn't open the next box.
    demand(content["level"].num() == own.level && own.score >= own.total(), Refusal::NotYet);
    // total depends on level, so the cost is taken before the level rises. At level 3 the box
    // costs 15 points and gives 3 of each reward.
    own.score -= own.total();
    const int count = own.level++;
    std::vector<Value> rewards;
    for (int code : {SPEED_UP, FOOD, SNOWBALL}) {
        player.tools[code] += count;
        rewards.push_back({{"code", code}, {"num", count}});
    }
    return {{"level", own.level}, {"total", own.total()}, {"rewards", Value::list(rewards)}};
});

static const Message send("CS_GET_GUILD_SEND_TREASURY", [](Player& player, const Value&) -> Value {
    Alliance& alliance = ownAlliance(player);
    demand(sentDay(alliance.treasury) != today(), Refusal::NotYet);
    // The day is marked for the whole alliance, even when yesterday earned no chest.
    sentDay(alliance.treasury) = today();
    for (int i = chestsOfYesterday(player, alliance); i > 0; --i)
        chestsOf(alliance.treasury).push_back(newChest(alliance));
    return {};
});

static const Message openChest("CS_GET_GUILD_OPEN_TREASURY", [](Player& player, const Value& content) -> Value {
    Alliance& alliance = ownAlliance(player);
    auto& chests = chestsOf(alliance.treasury);
    auto chest = std::ranges::find(chests, int(content["gid"].num()), &Chest::_id);
    demand(chest != chests.end() && !chest->isEmpty() && !chest->hasOpened(player.uid), Refusal::NotYet);
    // Read before open, which moves the index on to the next share.
    player.gold += chest->golds[chest->uids.size()];
    open(*chest, realm().lords[player.uid]);
    return {{"gold", player.gold}, {"giftBox", record(*chest, player)}};
});

// The other members take their shares.
static const Beat beat([](Player& player) {
    Alliance* alliance = allianceOf(player.uid);
    if (!alliance) return false;
    auto& chests = chestsOf(alliance->treasury);
    bool changed = std::erase_if(chests, [](auto& each) { return each.expired <= now(); }) > 0;
    for (auto& each : chests) {
        // One pass offers the chest to each member once. nextShare moves on from its old value,
        // not from now, so shares missed between beats are made up. The player is passed over, as
        // his share comes through openChest.
        for (auto& [uid, member] : alliance->members) {
            if (each.isEmpty() || each.nextShare > now()) break;
            const Lord& lord = realm().lords[uid];
            if (lord.isPlayer || each.hasOpened(uid)) continue;
            open(each, lord);
            each.nextShare += MINUTE;
            changed = true;
        }
    }
    return changed;
});

}  // namespace server
