// The contests of lords and of alliances: five days, each with its own way to earn points. The server's lords take part
// as well as their castles let them; the best are rewarded by mail.
#include "engine/files.h"
#include "model/reward.h"
#include "model/system.h"
#include "server/activity/activities.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/land.h"
#include "server/world/marches.h"
#include "tables/offers.h"

namespace server {

// Runs two contests over the same code: for alliances the points of their lords are summed, and
// the event's code picks the ranking, tables and mail texts. Deeds pass through ruleOf() and
// score() into the player's record of the round, by stage. ranking() sets these points beside
// those that rivalScore() works out for the other lords whenever they are asked for, so no rival's
// points are stored. While a contest runs, payday pays the stages that are over; payAll() pays the
// rest and the whole contest when the round ends. Both use payStages(), whose count keeps a stage
// from being paid twice.
constexpr int LORDS = 50000, ALLIANCES = 60000, STAGES = 5;

// Stages count from 1, one a day: 30 hours after the beginning it is 30 / 24 + 1 = 2. 0 means that
// the contest isn't running.
static int stageOf(const Event& event) { return event.isRunning() ? int((now() - event.begin()) / DAY) + 1 : 0; }

// --- Points

// What a deed is in config::tempScore.
static int ruleOf(Deed deed, int subject) {
    // The rules for gathering don't follow from the subject by a sum, so they are listed. The
    // other deeds add the subject to a base, as 47018 + 3 = 47021 for Kill. 0 stands for no rule,
    // and score() drops it.
    static const std::map<int, int> FIELDS{{10001, 47000}, {10002, 47001}, {10003, 47063}, {10004, 47064}};
    switch (deed) {
        case Deed::Gather: return FIELDS.contains(subject) ? FIELDS.at(subject) : 0;
        case Deed::Soldier: return 47008 + subject;
        case Deed::Trap: return 47064 + subject;
        case Deed::Kill: return 47018 + subject;
        case Deed::Break: return 47069 + subject;
        case Deed::Grow: return 47029 + subject;
        case Deed::Monster: return 47032 + subject;
        default: return 0;
    }
}

static const Part<std::map<int, int64_t>, Parts> scoresOf("scores");  // by stage

static void score(const Event& event, Player& player, Deed deed, int subject, int64_t count) {
    const int stage = stageOf(event), rule = ruleOf(deed, subject);
    auto& counted = config::tempLimitedCompetition[stage].quest;
    // A deed earns nothing on a day whose stage doesn't list its rule.
    if (!rule || std::ranges::none_of(counted, [&](int each) { return each == rule; })) return;
    scoresOf(event.record(player))[stage] += count * config::tempScore[rule].points;
}

// --- Rankings

namespace {
struct Place {
    std::string name, guildShortName;
    int64_t score = 0;
    bool isOwn = false;
};
using Ranking = std::vector<Place>;  // the best first
struct Stages {
    int first, last;
};
}  // namespace

// Works out a rival's points from his castle instead of storing them. Example: a last target of
// 1000 in stage 2, level 25, luck 100 and half of the day gone give 1000 * 40 * 25 * 100 * 50 /
// 250,000 = 20,000.
static int64_t rivalScore(const Event& event, int round, const Lord& lord, int stage) {
    // How often a lord with a castle of level 25 reaches the last target in a day of each stage.
    constexpr int64_t STRONG = 25, REACHED[] = {2, 40, 1, 1, 2};
    // Negative for a stage still to come and more than a day for one that is over; the clamp below
    // turns these into 0 and 100 percent. In a past round every stage counts in full.
    const int64_t begun = now() - event.begin() - (stage - 1) * DAY;
    const int64_t passed = round < event.round() ? 100 : std::clamp<int64_t>(begun * 100 / DAY, 0, 100);
    // Stages stay below 10, so 10 * round + stage is a different number for each stage of each
    // round: round 3, stage 2 gives 32.
    const int64_t luck = 40 + chance(lord.x, lord.y, 10 * round + stage, 80);
    return config::tempLimitedCompetition[stage].scores.back() * REACHED[stage - 1] * lord.castleLevel * luck * passed /
           (STRONG * 10'000);
}

// `record`: what the player did in that round.
static Ranking ranking(const Event& event, const Player& player, Parts& record, Stages stages) {
    // The round comes from the record, so the same code ranks the running round and past ones.
    // Points are summed over the stages from first to last, both included.
    Ranking lords;
    std::map<int, Place> alliances;
    for (auto& [uid, lord] : realm().lords) {
        const Alliance* alliance = allianceOf(uid);
        Place place{lord.name, alliance ? alliance->shortName : "", 0, uid == player.uid};
        for (int stage = stages.first; stage <= stages.last; ++stage)
            place.score += place.isOwn ? scoresOf(record)[stage] : rivalScore(event, roundOf(record), lord, stage);
        if (alliance) {
            Place& joint = alliances[alliance->id];
            // The old sum is read before the new Place is assigned. An alliance is the player's
            // own as soon as one of its members is the player.
            joint = {alliance->name, alliance->shortName, joint.score + place.score, joint.isOwn || place.isOwn};
        }
        lords.push_back(place);
    }
    // Here the alliances take the place of the lords, so lords without an alliance drop out.
    if (event.plan.code == ALLIANCES) {
        lords.clear();
        for (auto& [id, joint] : alliances) lords.push_back(joint);
    }
    // Equal scores keep the order they had: that of the realm for lords, that of the ids for
    // alliances.
    std::ranges::stable_sort(lords, std::greater(), &Place::score);
    return lords;
}

// Counts from 1. 0 means no place: the player or his alliance isn't in the ranking or has no
// points, and then no prize for rank is due.
static int ownPlace(const Ranking& ranking) {
    auto own = std::ranges::find(ranking, true, &Place::isOwn);
    return own == ranking.end() || own->score == 0 ? 0 : int(own - ranking.begin()) + 1;
}

static Value topTen(const Ranking& ranking) {
    std::vector<Value> top;
    for (auto& place : ranking)
        if (top.size() < 10) top.push_back({{"name", place.name}, {"guildShortName", place.guildShortName}});
    return Value::list(top);
}

// --- Prizes

using Gifts = std::map<std::string, int64_t>;

// Adds up by key, so the same thing won by several targets and by rank becomes one entry in the
// mail.
static void add(Gifts& gifts, std::string_view rewards) {
    for (auto& reward : readRewards(rewards)) gifts[reward.key] += reward.num;
}

// A band for each of the first ten places, then one for ten places each.
static void addRank(Gifts& gifts, const Value& prizes, int place) {
    // Place 10 takes the tenth band of the first list. Places 11 to 20 give (place - 1) / 10 = 1,
    // the first band of the second list, and place 21 the second. The place must be at least 1.
    const bool isTop = place <= 10;
    std::string_view bands = prizes[isTop ? "rankreward1" : "rankreward2"].view(), band;
    for (int at = isTop ? place : (place - 1) / 10; at > 0; --at) band = Cell::cut(bands, '|');
    add(gifts, band);
}

// Stage 0, here and below: the whole contest.
static void send(const Event& event, Player& player, int stage, int place, const Gifts& gifts) {
    // Without gifts there is no mail, though payStages() has counted the stage as paid by then.
    if (gifts.empty()) return;
    const bool isLords = event.plan.code == LORDS;
    const int about = stage ? (isLords ? 6403021 : 6403036) : (isLords ? 6403022 : ALLIANCE_PLACE);
    deliver(player, "mailAJiaSha",
        {{"subtype", "eventScore"}, {"title", event.plan.entry["name"]}, {"content", about}, {"para1", place},
            {"para2", stage}, {"isReceived", false}, {"gift", toValue(gifts)}});
}

// From the tables that the client gets.
static Value prizesOf(const Event& event, Player& player, int stage) {
    const bool isLords = event.plan.code == LORDS;
    // Asks the handler that answers the client, so what is paid can't differ from what is shown.
    // Rows count from 0 and stages from 1, hence stage - 1 below.
    const Value tables = (*Message::find(isLords ? "LimitComp_Message" : "GuildLimitComp_Message"))(player, {});
    if (stage) return tables[isLords ? "tempLimitedComp" : "tempAlliLimitedComp"][stage - 1];
    return tables[isLords ? "tempLimitedCompReward" : "tempAlliLimitedCompReward"][0];
}

// For the stages before this one that haven't been paid yet.
static const Part<int, Parts> paidStages("paid");
// Pays up to the stage before `before`: with 1 paid and `before` 4 it pays 2 and 3. payAll()
// passes STAGES + 1 to include the last one.
static void payStages(const Event& event, Player& player, Parts& record, int before) {
    while (paidStages(record) < before - 1) {
        const int stage = ++paidStages(record);
        const Ranking all = ranking(event, player, record, {stage, stage});
        const int place = ownPlace(all);
        const int64_t score = place ? all[size_t(place) - 1].score : 0;  // of alliances: what all members have won
        Gifts gifts;
        const Value prizes = prizesOf(event, player, stage);
        std::string_view targets = prizes["scores"].view(), rewards = prizes["rewards"].view();
        while (!targets.empty()) {
            // The reward is cut off before its target is tested, so both lists move in step even
            // if the target was missed. All targets reached are paid, not just the highest: with
            // targets 100,500,900 and a score of 600 the first two rewards are added.
            const std::string_view reward = Cell::cut(rewards, ';');
            if (score >= toNumber(Cell::cut(targets, ','))) add(gifts, reward);
        }
        if (place) addRank(gifts, prizes, place);
        send(event, player, stage, place, gifts);
    }
}

// The first ten of past rounds as they were when they ended, by event and round: since then their castles have grown.
static const Part<std::map<int, std::map<int, Value>>> championsOf("champions");
constexpr int KEPT = 3;

static void payAll(const Event& event, Player& player, Parts& record) {
    payStages(event, player, record, STAGES + 1);
    // The stages are paid one by one above; this ranking over all five decides the prize for the
    // whole contest, which has no targets, only places.
    const Ranking all = ranking(event, player, record, {1, STAGES});
    auto& champions = championsOf(player)[event.plan.code];
    champions[roundOf(record)] = topTen(all);
    // In round 7 those before round 4 go, which leaves the three that pastRanks() shows: 6, 5 and
    // 4.
    std::erase_if(champions, [&](auto& each) { return each.first < event.round() - KEPT; });
    const int place = ownPlace(all);
    Gifts gifts;
    if (place) addRank(gifts, prizesOf(event, player, 0), place);
    send(event, player, 0, place, gifts);
}

// As many days as stages, since stageOf() moves on by one each day.
static const Event lords({.code = LORDS,
    .days = STAGES,
    .pause = 2,
    .entry = {{"name", 105842}, {"des1", 105809}, {"des2", 105855}, {"icon", "limit_lords"}, {"iconbig", "lords"}},
    .did = score,
    .ended = payAll});
static const Event alliances({.code = ALLIANCES,
    .days = STAGES,
    .pause = 2,
    .entry = {{"name", 6403020}, {"des1", 4301002}, {"des2", 105855}, {"icon", "limit_alliances"},
        {"iconbig", "alliances"}},
    .did = score,
    .ended = payAll});

// What has grown since the last look; so has the army, by soldiers who wait to be called out.
static void countGrowth(Player& player) {
    // The order matters: the index is the subject of Deed::Grow, so ruleOf() makes 47029, 47030
    // and 47031 of these.
    constexpr const char* PARTS[] = {"buildingForce", "scienceForce", "armyForce"};
    static const Part<Value> powersOf("grown");
    Value powers = player.powers();
    powers = powers.with("armyForce", powers["armyForce"].num() + forceReady(player));
    // The new powers are stored whether or not they earn anything. On the first look there is
    // nothing to compare with, and without the test of `before` all that was ever built would
    // count as growth. After a loss the lower value is the new start: from 500 to 300 earns
    // nothing, back to 500 counts 200.
    const Value before = std::exchange(powersOf(player), powers);
    for (int part = 0; part < int(std::size(PARTS)); ++part) {
        const int64_t gain = powers[PARTS[part]].num() - before[PARTS[part]].num();
        if (before && gain > 0) player.did(Deed::Grow, part, gain);
    }
}

static const Beat payday([](Player& player) {
    countGrowth(player);
    bool hasPaid = false;
    for (auto* event : {&lords, &alliances}) {
        const int stage = stageOf(*event);
        Parts& record = event->record(player);
        // Outside the contest the stage is 0 and payAll() does the paying. On the first day no
        // stage is over yet, so nothing is due.
        if (!stage || paidStages(record) >= stage - 1) continue;
        payStages(*event, player, record, stage);
        hasPaid = true;
    }
    return hasPaid;
});

// --- What the client asks

static Value stageRecord(const Event& event) {
    const int stage = stageOf(event);
    // On the last day this is the end of the contest, and with stage 0 it is event.begin().
    return {{"eventScoreCurrentStage", stage}, {"eventScoreNextStageBeginTime", event.begin() + stage * DAY}};
}

Value contestRecord() {
    const Value lord = stageRecord(lords), alliance = stageRecord(alliances);
    return join(lord, {{"guildEventScoreCurrentStage", alliance["eventScoreCurrentStage"]},
                          {"guildEventScoreNextStageBeginTime", alliance["eventScoreNextStageBeginTime"]}});
}

static Value scores(const Event& event, Player& player) {
    const int stage = stageOf(event);
    if (!stage) return stageRecord(event);
    Parts& record = event.record(player);
    const Ranking now = ranking(event, player, record, {stage, stage});
    auto own = std::ranges::find(now, true, &Place::isOwn);
    // stageRank covers today alone, totalRank all stages up to and including today.
    return join(stageRecord(event), {{"stageScore", own == now.end() ? 0 : own->score}, {"stageRank", ownPlace(now)},
                                        {"totalRank", ownPlace(ranking(event, player, record, {1, stage}))}});
}

static Value stageRanks(const Event& event, Player& player) {
    Value lists = Value::map({});
    // Only stages that are over are listed: on the third day stageRank1 and stageRank2, on the
    // first day none.
    for (int stage = 1; stage < stageOf(event); ++stage)
        lists = lists.with(
            fmt::format("stageRank{}", stage), topTen(ranking(event, player, event.record(player), {stage, stage})));
    return lists;
}

static Value pastRanks(const Event& event, Player& player) {
    // Comes first because payAll() stores the champions of the round that has ended; the loop
    // would otherwise work them out from today's castles.
    event.endLastRound(player);
    std::vector<Value> past;
    for (int round = event.round() - 1; round > std::max(0, event.round() - 1 - KEPT); --round) {
        Value& champions = championsOf(player)[event.plan.code][round];
        if (!champions) {  // he wasn't there
            // An empty record with just the round set: the player counts with 0 points and the
            // rivals with their full scores. The result is kept through the reference, so it is
            // worked out once.
            Parts record;
            roundOf(record) = round;
            champions = topTen(ranking(event, player, record, {1, STAGES}));
        }
        past.push_back({{"time", SystemProxy::formatDate2(event.endOf(round) / 1000)}, {"info", champions}});
    }
    return {{"rankInfo", Value::list(past)}};
}

static const Message answers[] = {
    {"Event_Get_Score", [](Player& player, const Value&) { return scores(lords, player); }},
    {"Alliance_Event_Get_Score", [](Player& player, const Value&) { return scores(alliances, player); }},
    {"Event_Get_Stage_Rank", [](Player& player, const Value&) { return stageRanks(lords, player); }},
    {"Alliance_Event_Get_Stage_Rank", [](Player& player, const Value&) { return stageRanks(alliances, player); }},
    {"Event_Get_Total_Rank", [](Player& player, const Value&) { return pastRanks(lords, player); }},
    {"Alliance_Event_Get_Total_Rank", [](Player& player, const Value&) { return pastRanks(alliances, player); }},
};

}  // namespace server
