// Two bosses roam the world while their event runs. They are too strong for anyone alone: what counts is the damage.
#include "model/system.h"
#include "server/activity/activities.h"
#include "server/army/host.h"
#include "server/kingdom/kingdoms.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/errands.h"
#include "tables/war.h"

namespace server {

constexpr int FIRST_BOSS = 100001, SECOND_BOSS = 100002;

// Declared ahead because bosses names it, while its body needs helpers further down that use
// bosses themselves.
static void payHunt(const Event& event, Player& player, Parts& record);
static const Event bosses({.code = 90028,
    .days = 3,
    .pause = 4,
    .entry = {{"name", 122230}, {"des1", 122280}, {"des4", 122280}, {"icon", "limit_boss"}, {"iconbig", "boss"}},
    .ended = payHunt});

// The kingdom wears them down by and by.
static int64_t healthOf(int boss) {
    // Health follows from the time alone; no blow lowers it. Times are in milliseconds, so after
    // three days passed is 259,200,000: the first boss has then lost 9,006,949 and keeps 993,051,
    // the second keeps 2,994,595. The clamp holds these values afterwards, so health never reaches
    // zero.
    const int64_t passed = std::clamp<int64_t>(now() - bosses.begin(), 0, 3 * DAY);
    return 10'000'000 - passed * (boss == FIRST_BOSS ? 9 : 7) / 259;
}

std::vector<MapObject> worldBosses() {
    static constexpr struct { int code, x, y; } PLACES[] = {{FIRST_BOSS, 396, 398}, {SECOND_BOSS, 372, 402}};
    if (!bosses.isRunning()) return {};
    std::vector<MapObject> objects;
    for (auto& each : PLACES) {
        // Remembers where roomFor put each boss, by kingdom and code, so that he stands at the
        // same spot on every call. A new entry starts as 0, 0, and an x of 0 means that no place
        // has been sought yet.
        static std::map<std::pair<int, int>, std::pair<int, int>> found;
        auto& place = found[{realm().kingdom, each.code}];
        if (!place.first) place = roomFor(each.x, each.y);
        MapObject boss;
        boss.type = MapObject::worldBoss;
        boss.code = each.code;
        boss.size = objectKind(boss.type).size;
        boss.lv = each.code == FIRST_BOSS ? 10 : 20;
        std::tie(boss.x, boss.y) = place;
        boss.id = boss.key();
        boss.maxHp = 10'000'000;
        boss.curentHp = healthOf(each.code);
        boss.expireTime = bosses.end() / 1000;
        objects.push_back(boss);
    }
    return objects;
}

static const Standing standing([](int, int, int) { return worldBosses(); });

// Damage is kept in the record of the round under the boss's code as text, such as "100001". The
// reference lets fightBoss add to it.
static int64_t& damageIn(Parts& record, int boss) {
    const std::string key = std::to_string(boss);
    return Part<int64_t, Parts>(key)(record);
}
static int64_t& damageOf(Player& player, int boss) { return damageIn(bosses.record(player), boss); }
static const Part<int64_t, Parts> lastBlow("lastBlow");  // when he struck a boss

// Only the player's damage is real; that of the others is worked out from their kills, castle
// level and the hours given. With killingNum 50, castle level 10 and 5 hours against boss 100001
// it is 100051 % 97 = 44, times 50, so 2200. It grows by the hour without being stored. The stable
// sort keeps equal lords in the realm's order, and the pointers lead into realm().lords.
static std::vector<std::pair<int64_t, const Lord*>> huntersOf(
    const Player& player, int64_t boss, int64_t own, int64_t hours) {
    std::vector<std::pair<int64_t, const Lord*>> hunters;
    for (auto& [uid, lord] : realm().lords)
        hunters.emplace_back(uid == player.uid ? own : (lord.killingNum + boss) % 97 * lord.castleLevel * hours, &lord);
    std::ranges::stable_sort(hunters, std::greater(), [](auto& each) { return each.first; });
    return hunters;
}

// For the damage that he has done to both, for his best place, and for the last blow before they fell.
static void payHunt(const Event& event, Player& player, Parts& record) {
    const Value prizes = fixedReply("worldboss");
    // Reads the record handed in and not bosses.record, which damageOf would use. Whoever struck
    // neither boss gets no mail.
    const int64_t damage = damageIn(record, FIRST_BOSS) + damageIn(record, SECOND_BOSS);
    if (!damage) return;
    Value gift = Value::map({});
    // The steps add up: he gets the reward of each step that his damage has reached, not just the
    // highest.
    for (Value step : prizes["damageRewardList"])
        if (damage >= step["damage"].num()) gift = together(gift, step["reward"]);
    int64_t best = INT64_MAX;
    for (int boss : {FIRST_BOSS, SECOND_BOSS}) {
        const auto hunters = huntersOf(player, boss, damageIn(record, boss), event.plan.days * 24);
        const auto own = std::ranges::find(hunters, player.uid, [](auto& each) { return each.second->uid; });
        // Places count from 1. A boss that he never struck is passed over, or a place among those
        // without damage could count as his best.
        if (damageIn(record, boss)) best = std::min<int64_t>(best, own - hunters.begin() + 1);
    }
    for (Value tier : prizes["rankRewardList"]) {
        // A tier names either a single rank or a range; the single rank stands in for a bound that
        // is not given.
        const int64_t only = tier["rank"].num();
        if (best >= tier["minRank"].num(only) && best <= tier["maxRank"].num(only))
            gift = together(gift, tier["reward"]);
    }
    // Decided by time: his latest blow has to fall less than an hour before the end of the round.
    if (event.endOf(roundOf(record)) - lastBlow(record) < HOUR) gift = together(gift, prizes["lastReward"]);
    sendPrize(player, event.plan.entry["name"], gift, best);
}

static bool fightBoss(Player& player, Campaign&, March& march, const MapObject& boss) {
    constexpr int HURT = 20;  // one of so many
    // Counted before the losses are taken off below, as the report tells how many set out.
    const int64_t sent = soldiersOf(march);
    // Only the attackers are filled in. The strength they have after fight(), cut to a whole
    // number, is the damage.
    Battle blow{.attackers = hostOf(player, march.army, march.hero)};
    blow.fight();
    const auto damage = int64_t(blow.attackers.strength);
    int64_t lostForce = 0, beds = freeBeds(player), wounded = 0;
    for (auto& [code, num] : march.army) {
        // Of 1000 soldiers of a kind 50 are hurt; with 30 beds free, 30 are wounded and 20 count
        // as lost. Kinds that come first in the army take the beds first, and fewer than 20 of a
        // kind lose nobody.
        const int64_t hurt = num / HURT, force = config::tempArms[code].battle;
        lostForce += hurt * force / 10;
        num -= hurt;
        const int64_t nursed = std::min(hurt, beds - wounded);
        if (nursed) player.wounded[code] += nursed;
        wounded += nursed;
        player.count("lossArmyNum", hurt - nursed);
    }
    march.resultState = beaten;
    // Both are needed later: the damage for the ranks and steps, the time of the blow for the last
    // reward in payHunt.
    damageOf(player, boss.code) += damage;
    lastBlow(bosses.record(player)) = now();

    deliver(player, "mailActivity",
        join(journeyReport(player, march, sent, {}),
            {{"subtype", "fightWorldBoss"}, {"title", 110250}, {"bossKind", boss.code}, {"currentHp", boss.curentHp},
                {"maxHp", boss.maxHp}, {"addScore", damage}, {"injuredNum", wounded}, {"lostForce", lostForce},
                {"isReceived", false}, {"gift", {{"food", damage}, {"wood", damage}}}}));
    player.push(Push::strength, {{"wounded", toValue(player.wounded)}});
    return true;
}
static const Errands errands({{MapObject::worldBoss, Type::attack, Errand::anyone, fightBoss}});

// Once a round each lord hears where the boss is that is his match.
static const Beat herald([](Player& player) {
    constexpr int SETTLED = 5, STRONGER = 20;  // castle levels; the last meets the second boss
    static const Part<bool, Parts> isTold("isTold");
    // Tested before isTold is set, so a lord who reaches the castle level in the middle of a round
    // still hears of it.
    if (!bosses.isRunning() || player.castleLevel() < SETTLED) return false;
    if (std::exchange(isTold(bosses.record(player)), true)) return false;
    // The list has both bosses here because the event is running. The boss is copied, as the list
    // is gone after this line.
    const MapObject boss = worldBosses()[player.castleLevel() < STRONGER ? 0 : 1];
    deliver(player, "mailActivity",
        {{"subtype", "noticeWorldBoss"}, {"title", 110249}, {"content", 122232}, {"para1", boss.x}, {"para2", boss.y},
            {"para3", SystemProxy::formatDate(bosses.end() / 1000)}});
    return true;
});

// --- What the client asks

static const Message ranks("CS_GET_WORLD_BOSS_RANK", [](Player& player, const Value& content) -> Value {
    const int64_t kind = content["bossKind"].num();
    // The hour that has begun counts in full, so the last hour of three days gives 72, the same as
    // payHunt uses. With no event it is 0, which leaves the other lords without damage.
    const int64_t hours = bosses.isRunning() ? 1 + (now() - bosses.begin()) / HOUR : 0;
    const int64_t own = damageOf(player, int(kind));
    std::vector<Value> ranking;
    int rank = -1;
    for (auto [damage, lord] : huntersOf(player, kind, own, hours)) {
        // The list falls from the greatest damage, so nobody after the first zero has any. A
        // player without damage keeps rank -1.
        if (!damage) break;
        ranking.push_back({{"name", lord->name}, {"damage", damage}});
        if (lord->uid == player.uid) rank = int(ranking.size());
    }
    return {{"rankList", Value::list(ranking)}, {"myRankInfo", {{"rank", rank}, {"damage", own}}}};
});

static const Message positions("CS_GET_SMALLWORLD_POSITION", [](Player&, const Value&) -> Value {
    std::vector<Value> places;
    // One flat list, three numbers to a boss: x, y and type.
    for (auto& boss : worldBosses()) places.insert(places.end(), {Value(boss.x), Value(boss.y), Value(boss.type)});
    return {{"bossPosition", Value::list(places)}};
});

static const Message prizes("CS_GET_WORLD_BOSS_REWARD", [](Player& player, const Value&) -> Value {
    return fixedReply("worldboss").with("myDamage", damageOf(player, FIRST_BOSS) + damageOf(player, SECOND_BOSS));
});

}  // namespace server
