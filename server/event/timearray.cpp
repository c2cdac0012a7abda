// The trial of arms: formations to beat one after the other. What has fallen stays fallen, a beaten one leaves a chest.
// Victories earn military points, which raise a lord's military rank for good.
#include "model/reward.h"
#include "server/activity/activities.h"
#include "server/army/host.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/land.h"
#include "tables/lord.h"
#include "tables/offers.h"
#include "tables/resources.h"

namespace server {

namespace {
// Runs a trial of up to thirty formations a week. trialOf() gets the state from the round's record
// and raises the first formation, so handlers must fetch it there. A fight sets the player's
// soldiers against what is left of the formation: a victory earns points, fills a chest and raises
// the next one, a defeat keeps the losses it took. Military points outlive the round and are also
// written to the player's lord, by which ranking() compares him with the others. At the end of the
// round payPlace() rewards the place and sends what is in unopened chests.
constexpr int STAGES = 30;

struct Trial {                // kept for the round
    int stage = 0;            // from 0
    // From trialOf() on it holds one entry more than stage, the last being 0 for the formation not
    // beaten yet.
    std::vector<int> chests;  // of the stages up to this one: 1 full, 2 opened
    Counts army;              // left of the formation
    // Soldiers when the formation was raised; it stays as it is while army shrinks.
    int64_t whole = 0;
    int fights = 0, changes = 0;  // at this stage; of formations, in all
    FIELDS(stage, chests, army, whole, fights, changes)
};
struct Service {  // kept for good
    int64_t points = 0;
    std::map<int, int> rewards;  // by rank: 1 claimed
    FIELDS(points, rewards)
};
}  // namespace

static const Part<Service> serviceOf("military");
// A copy of Service::points, written by earn().
static const Part<int64_t, Lord> pointsFor("militaryPoints");  // of a player, whom the ranking knows as a lord
static const Part<Trial, Parts> trialIn("trial");

// --- The best

static int64_t pointsOf(const Lord& lord) {
    if (lord.isPlayer) return pointsFor(lord);
    return lord.castleLevel * int64_t(8 + chance(lord.x, lord.y, 17, 12));
}

static std::vector<const Lord*> ranking(const Player& player) {
    // Must come before the loop, so that the player is among the lords and placeOf() finds him.
    enrol(player);
    std::vector<const Lord*> lords;
    for (auto& [uid, lord] : realm().lords) lords.push_back(&lord);
    std::ranges::stable_sort(lords, std::greater{}, [](auto* lord) { return pointsOf(*lord); });
    return lords;
}

static int placeOf(const Player& player) {
    const auto lords = ranking(player);
    return int(std::ranges::find(lords, player.uid, &Lord::uid) - lords.begin()) + 1;
}

// Every fifth chest holds a crystal, each time of another kind.
static Value rewardsOf(int stage) {
    constexpr int WOOD = 200308, FIRST_CRYSTAL = 201082, LEVELS = 7;
    const auto [extra, num] =
        stage % 5 == 4 ? std::pair(FIRST_CRYSTAL + LEVELS * (stage / 5), 1) : std::pair(WOOD, 1 + stage / 10);
    return Value::list(
        {fmt::format("res,{},{}", COSTS[size_t(stage) % COSTS.size()].key, (stage + 1) * (stage % 4 < 2 ? 5000 : 1000)),
            fmt::format("tools,200201,{}", 1 + stage / 5), fmt::format("tools,{},{}", extra, num)});
}

static void payPlace(const Event&, Player& player, Parts& record) {
    constexpr int TRIAL = 122252;
    const Trial& trial = trialIn(record);
    if (!trial.stage) return;  // he hasn't beaten anybody
    // The place goes by military points of all time, not by the stage reached in this round.
    const int place = placeOf(player);
    Value gift = Value::map({}), left = gift;
    // Lv is a range of places here, with both ends included.
    for (auto& row : config::tempTimeArrayRank)
        if (place >= row.Lv.first && place <= row.Lv.last)
            for (auto& prize : row.rewards) gift = together(gift, {{std::to_string(prize.code.id), prize.count}});
    // Chests marked 1 were won but not opened; those marked 2 have been paid by openChest.
    for (int stage = 0; stage < trial.stage; ++stage)
        if (trial.chests[size_t(stage)] == 1)
            for (auto& reward : readRewards(rewardsOf(stage))) left = together(left, {{reward.key, reward.num}});
    sendPrize(player, TRIAL, gift, place);
    sendLeft(player, TRIAL, left);
}
// With no pause the next round follows at once.
static const Event event({.code = 40009, .days = 7, .pause = 0, .ended = payPlace});

static Value tellRanks(Player& player) {
    constexpr size_t SHOWN = 100;
    // Ends a round that is over before the ranks are told.
    event.endLastRound(player);
    std::vector<Value> best;
    for (auto* lord : ranking(player)) {
        if (best.size() == SHOWN) break;
        const Alliance* alliance = allianceOf(lord->uid);
        best.push_back({{"rank", int(best.size()) + 1}, {"name", lord->name},
            {"unionName", alliance ? alliance->name : ""}, {"matrixRankScore", pointsOf(*lord)}});
    }
    const Service& service = serviceOf(player);
    return {{"myRank", placeOf(player)}, {"rankList", Value::list(best)}, {"endTime", event.end()},
        {"matrixRankScore", service.points}, {"matrixMilitaryReward", toValue(service.rewards)}};
}

static const Message claimRank("CS_GET_MILITARY_REWARD_MATRIX", [](Player& player, const Value& content) -> Value {
    Service& service = serviceOf(player);
    auto* rank = config::tempMilitaryRank.find(int(content["index"].num()));
    demand(rank, "There is no such rank");
    // Only the lower bound is tested, so ranks a player has already passed can still be claimed,
    // each once.
    demand(rank->ranknum.low <= service.points, Refusal::NotYet);
    demand(!service.rewards[rank->code], Refusal::Bought);
    service.rewards[rank->code] = 1;
    std::vector<Value> rewards;
    for (auto& gift : rank->rewards) {
        player.gain(std::to_string(gift.code.id), gift.count);
        rewards.push_back(fmt::format("tools,{},{}", gift.code.id, gift.count));
    }
    return {{"matrixMilitaryReward", toValue(service.rewards)}, {"rewards", Value::list(rewards)}};
});

// --- The formations

// Each is somewhat stronger than the one before; another one comes for each change.
static Side formationOf(const Player& player, const Trial& trial) {
    // A made-up lord. His level trails the player's castle and catches up: castle 10 gives 10 - 5
    // + 0 = 5 at stage 0 and 9 at stage 12, never less than 1. Stage and changes stand in for his
    // position, so that either makes a different leader.
    const Lord leader{.uid = "trial",
        .name = std::to_string(trial.stage + 1),
        .castleLevel = std::max(1, player.castleLevel() - 5 + trial.stage / 3),
        .x = trial.stage,
        .y = trial.changes};
    // The second value rises from 0.4 at stage 0 by 0.1 a stage, reaching 1.0 at stage 6.
    Side side = hostOf(leader, 0.4 + 0.1 * trial.stage);
    side.fighters[0].hero = 0;
    return side;
}

// Replaces the army in full and counts it anew. Stage and changes must be up to date before the
// call, since formationOf() builds from them.
static void raise(const Player& player, Trial& trial) {
    trial.army = formationOf(player, trial).fighters[0].army;
    trial.whole = 0;
    for (auto& [code, num] : trial.army) trial.whole += num;
}

static Trial& trialOf(Player& player) {
    Trial& trial = trialIn(event.record(player));
    // A record without chests is that of a round just begun; a later call leaves the army as the
    // fights have left it.
    if (trial.chests.empty()) {
        trial.chests = {0};
        raise(player, trial);
    }
    return trial;
}

// The first change of a round is free, the fourth costs 60, and from the eleventh on it stays at
// 200.
static int64_t priceOf(const Trial& trial) { return std::min(trial.changes, 10) * int64_t{20}; }  // of a change

static Value matrixData(const Player& player, const Trial& trial) {
    // fight reckons with the basePoint and addPoint given here, so the client sees the same
    // numbers that are paid.
    return {{"curIndex", trial.stage}, {"states", toValue(trial.chests)}, {"armySum", trial.whole},
        {"curArmy", toValue(trial.army)}, {"curBuff", toValue(formationOf(player, trial).buffs())},
        {"fightNum", trial.fights}, {"addPoint", 10}, {"basePoint", 5 + trial.stage}};
}

static const Message info("CS_GET_MATRIX_INFO", [](Player& player, const Value& content) -> Value {
    // A request with a type wants the ranking, one without it the trial itself.
    if (content["type"]) return tellRanks(player);
    const Trial& trial = trialOf(player);
    return {{"endTime", event.end()}, {"indexSum", STAGES}, {"matrixRankScore", serviceOf(player).points},
        {"myRank", placeOf(player)}, {"gold", priceOf(trial)}, {"curRewards", rewardsOf(trial.stage)},
        {"matrixData", matrixData(player, trial)}};
});

static const Message change("CS_CHANGE_MATRIX", [](Player& player, const Value&) -> Value {
    Trial& trial = trialOf(player);
    demand(trial.stage < STAGES, Refusal::Gone);
    player.payGold(priceOf(trial));
    // Counted after paying, so this change has the old price and the answer names that of the
    // next. Fights at this stage aren't reset: a new formation doesn't bring back the full extra
    // points.
    ++trial.changes;
    raise(player, trial);
    return {{"needGold", priceOf(trial)}, {"gold", player.gold}, {"curArmy", toValue(trial.army)}};
});

static const Message openChest("CS_GET_REWARD_MATRIX", [](Player& player, const Value& content) -> Value {
    Trial& trial = trialOf(player);
    const int64_t stage = content["index"].num();
    // The client counts stages from 1, the chests from 0.
    demand(stage >= 1 && stage <= int64_t(trial.chests.size()), "There is no such stage");
    int& chest = trial.chests[size_t(stage - 1)];
    // Refuses both a chest already opened, 2, and that of the formation still standing, 0.
    demand(chest == 1, Refusal::Bought);
    chest = 2;
    const Value rewards = rewardsOf(int(stage) - 1);
    for (auto& reward : readRewards(rewards)) player.gain(reward.key, reward.num);
    return {{"rewards", rewards}};
});

static void earn(Player& player, int64_t points) {
    // The player needs his lord in the realm before the points are written there. The line below
    // adds to the lasting sum and copies the result to the lord, which keeps both equal.
    enrol(player);
    pointsFor(realm().lords[player.uid]) = serviceOf(player).points += points;
}

// Those who fall are wounded; nobody dies who finds a bed.
static const Message fight("CS_FIGHT_MATRIX", [](Player& player, const Value& content) -> Value {
    const auto army = read<Counts>(Value::parse(content["armys"].view()));
    Trial& trial = trialOf(player);
    demand(trial.stage < STAGES, Refusal::Gone);
    demand(!army.empty(), "Nobody fights");
    for (auto& [code, num] : army) {
        demand(num > 0, "Nobody fights");
        // Those who fight leave the army here; the survivors are added back after the battle.
        take(player.army, code, num);
    }
    const int hero = int(content["heroes"].num());
    demand(!hero || player.heros.contains(hero), Refusal::NoHero);

    Battle battle{
        .attackers = hostOf(player, army, hero), .defenders = formationOf(player, trial), .kind = 13, .deadly = 0};
    // formationOf() builds the formation at full strength; this puts in what earlier fights have
    // left of it.
    battle.defenders.fighters[0].army = trial.army;
    battle.fight();
    for (auto& [code, toll] : battle.attackers.fighters[0].tolls) {
        player.army[code] += toll.survival;
        if (toll.wounded) player.wounded[code] += toll.wounded;
    }

    // Taken before the trial moves on, so points, rewards and answer belong to the formation just
    // fought and not to the next.
    const Value data = matrixData(player, trial), rewards = rewardsOf(trial.stage);
    // The extra shrinks by 2 for each earlier fight at this stage: 10 at the first try, 6 at the
    // third, 0 from the sixth on. Beating stage 3 at the second try earns 8 + 8 = 16.
    const int64_t base = data["basePoint"].num(),
                  added = battle.isWon ? std::max<int64_t>(0, data["addPoint"].num() - 2 * trial.fights) : 0;
    ++trial.fights;
    if (battle.isWon) {
        earn(player, base + added);
        // Fills the chest of this stage and adds an empty one for the next, in step with ++stage.
        // raise() comes last because it needs the new stage.
        trial.chests.back() = 1;
        trial.chests.push_back(0);
        ++trial.stage;
        trial.fights = 0;
        raise(player, trial);
    } else {
        // What survived stays for the next attempt, so a strong formation can be worn down in
        // several fights.
        for (auto& [code, toll] : battle.defenders.fighters[0].tolls) trial.army[code] = toll.survival;
    }
    deliver(player, "mailWar",
        battle.report(player.uid).with("income", {{"basePoint", battle.isWon ? base : 0}, {"getAddPoint", added}}));
    player.push(Push::strength, {{"wounded", toValue(player.wounded)}});  // the client has added those of the report
    return {{"army", toValue(player.army)}, {"wounded", toValue(player.wounded)}, {"isWin", battle.isWon},
        {"curRewards", rewards}, {"matrixData", data}};
});

}  // namespace server
