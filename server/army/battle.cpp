/*
 * Decides a battle by comparing the strength of two sides, and tells the outcome as a mail.
 * fight() turns soldiers, traps, buffs, wall and the leader's hero into strength, lets the
 * stronger side win, then writes the fallen and the kills into each Fighter. What asks about the
 * outcome, such as isGone(), left(), lostForce() and report(), reads those tolls and means
 * something only after fight(). A Battle is fought once, because strength is added to what a side
 * already holds. The first fighter of a side is its leader, and only his hero counts.
 */
#include "server/army/battle.h"

#include "rules/battle.h"
#include "server/field/field.h"
#include "server/message.h"
#include "server/realm.h"
#include "tables/war.h"

#include <numeric>

namespace server {

Toll& Toll::operator+=(const Toll& other) {
    survival += other.survival, lost += other.lost, wounded += other.wounded, kill += other.kill;
    return *this;
}

Toll sumOf(const Tolls& tolls) {
    Toll sum;
    for (auto& [code, toll] : tolls) sum += toll;
    return sum;
}

// The wounded count like the dead, and traps are included. Each kind is rounded down by itself: 5
// lost and 10 wounded of battle value 12 make 18.
int64_t Fighter::lostForce() const {
    int64_t force = 0;
    for (auto* each : {&tolls, &trapTolls})
        for (auto& [code, toll] : *each) force += (toll.lost + toll.wounded) * config::tempArms[code].battle / 10;
    return force;
}

// Kinds without survivors are left out, so a beaten army comes back as an empty map.
Counts Fighter::left() const {
    Counts left;
    for (auto& [code, toll] : tolls)
        if (toll.survival) left[code] = toll.survival;
    return left;
}

// The same buff from several sources adds up.
Buffs Side::buffs() const {
    Buffs sums;
    for (auto& [source, values] : buffSources)
        for (auto& [buff, value] : values) sums[buff] += value;
    return sums;
}

static HeroStats leaderOf(const Side& side) {
    // A side may have no fighters, as with a monster, or a leader without a hero; both yield empty
    // figures.
    if (side.fighters.empty() || !side.fighters[0].hero) return {};
    return side.fighters[0].stats.figures(side.fighters[0].hero);
}
double Side::heroAttack() const { return leaderOf(*this).attack; }
double Side::heroDefence() const { return leaderOf(*this).defence; }

// Only soldiers matter, not traps. A side without fighters counts as gone, and so does any side
// before fight() has filled the tolls.
bool Side::isGone() const {
    return std::ranges::all_of(fighters, [](auto& each) { return sumOf(each.tolls).survival == 0; });
}

// --- The rule

namespace {
// The reference points into a Toll or a Fighter. Map entries stay in place while other kinds are
// added, but the list of fighters must not change between muster() and credit().
struct Share {  // of a side's strength, and whose victims it counts
    double strength;
    int64_t& kill;
};
}  // namespace

static std::vector<Share> muster(Side& side, const Side& enemy) {
    constexpr double HERO =
        0.0005;  // a point of his attack strengthens his side by this, one of defence weakens others
    // The side's wall and the enemy hero's defence scale everything alike: a wall of 0.2 against a
    // defence of 400 gives 1.2 / 1.2 = 1, so they cancel out.
    const double led = (1 + side.wall) / (1 + HERO * enemy.heroDefence());
    const Buff buff = side.buffs();
    const battle::Occasion here{side.isAtHome, enemy.fighters.empty()};
    std::vector<Share> parts;
    double soldiers = 0;
    for (auto& each : side.fighters) {
        for (auto [counts, tolls] : {std::pair{&each.army, &each.tolls}, {&each.traps, &each.trapTolls}})
            for (auto& [code, num] : *counts) {
                auto& arms = config::tempArms[code];
                const double strength =
                    double(num) * arms.battle / 10 * battle::strength(arms.armytype, here, buff) * led;
                // Looking up the kind creates its toll, so each kind has an entry before anybody
                // falls.
                parts.push_back({strength, (*tolls)[code].kill});
                soldiers += strength;
            }
    }
    // The hero's part is a share of the soldiers' strength and his kills are kept apart: an attack
    // of 200 adds a tenth. Without soldiers he adds nothing.
    if (!side.fighters.empty()) parts.push_back({soldiers * HERO * side.heroAttack(), side.fighters[0].heroKill});
    // Strength is added, not set, so a monster without fighters keeps the strength it was given.
    for (auto& part : parts) side.strength += part.strength;
    return parts;
}

// The share that falls. Victors lose the less the weaker their enemy; of the beaten at least half fall, and all when
// there was no hope.
static double fallen(double own, double enemy, bool isWon) {
    // With 1000 against 500 the victor loses 0.2 * 0.5, a tenth, and the beaten 1 - 0.5 / 2, three
    // quarters. Below 250 against 1000 everybody on the beaten side falls.
    constexpr double DEAREST = 0.2, HOPELESS = 0.25;
    if (isWon) return own > 0 ? DEAREST * enemy / own : 0;
    return own < HOPELESS * enemy ? 1 : 1 - own / enemy / 2;
}

static int64_t fell(Side& side, double share, double deadly) {
    int64_t all = 0;
    const Buff buff = side.buffs();
    std::map<std::string_view, int64_t> free;
    for (auto& each : side.fighters) {
        // Beds belong to a lord, not to an army. The first of his armies sets their number, and
        // the later ones use what is left.
        int64_t& beds = free.try_emplace(each.uid, each.beds).first->second;
        for (auto& [code, num] : each.army) {
            Toll& toll = each.tolls[code];
            // Soldiers are rounded up: a share of 0.11 of 10 takes 2, so a small troop doesn't get
            // through unharmed.
            const auto fallen = int64_t(std::ceil(double(num) * share));
            // With deadly at 0.4, 10 fallen give 4 dead and 6 wounded; with only 4 beds it is 6
            // dead and 4 wounded. beds must not be negative, since clamp needs an upper bound of
            // at least 0. Lower codes get beds first.
            toll.wounded = std::clamp<int64_t>(fallen - int64_t(double(fallen) * deadly), 0, beds);
            toll.lost = fallen - toll.wounded;
            toll.survival = num - fallen;
            beds -= toll.wounded;
            all += fallen;
        }
        // Some of the dead return unharmed, kind by kind in the order of codes: 5 saved among 3
        // and 4 dead bring back 3 and then 2. They are also taken off the total, so the enemy gets
        // no kills for them.
        for (int64_t saved = battle::saved(sumOf(each.tolls).lost, buff); auto& [code, toll] : each.tolls) {
            const int64_t back = std::min(saved, toll.lost);
            toll.lost -= back, toll.survival += back;
            saved -= back, all -= back;
        }
        for (auto& [code, num] : each.traps) {
            Toll& toll = each.trapTolls[code];
            // Traps are rounded down, have no wounded and stay out of the returned total, so
            // destroying them brings no kills.
            toll.lost = int64_t(double(num) * share);
            toll.survival = num - toll.lost;
        }
    }
    return all;
}

// Everyone has his part in it, and the sum is right.
static void credit(const std::vector<Share>& parts, double strength, int64_t victims) {
    double sum = 0;
    int64_t given = 0;
    for (auto& part : parts) {
        sum += part.strength;
        // The running sum is rounded, not each part. 10 victims among three equal parts give 3, 7
        // and 10 so far, so the parts get 3, 4 and 3 and none is lost.
        const auto due = strength > 0 ? std::llround(double(victims) * sum / strength) : 0;
        part.kill = due - given;
        given = due;
    }
}

bool Battle::fight() {
    // Both sides are weighed before anyone falls, so neither strikes with an army already reduced.
    const auto attacking = muster(attackers, defenders), defending = muster(defenders, attackers);
    // A tie goes to the defenders.
    isWon = attackers.strength > defenders.strength;
    const double hope = attackers.strength, dread = defenders.strength;
    const int64_t fallenAttackers = fell(attackers, fallen(hope, dread, isWon), deadly);
    const int64_t fallenDefenders = fell(defenders, fallen(dread, hope, !isWon), deadly);
    // Kills come from the other side's fallen, so credit() has to wait until both sides have been
    // through fell().
    credit(attacking, hope, fallenDefenders);
    credit(defending, dread, fallenAttackers);
    return isWon;
}

// Each lord once, however many armies he has there.
static std::vector<Fighter> lordsOf(const Side& side) {
    // These are copies with the soldiers' tolls added up; hero, name and traps stay those of the
    // lord's first entry. As heroKill is credited to the leader, who stands first, his is kept.
    std::vector<Fighter> lords;
    for (auto& each : side.fighters) {
        auto known = std::ranges::find(lords, each.uid, &Fighter::uid);
        if (known == lords.end()) lords.push_back(each);
        else
            for (auto& [code, toll] : each.tolls) known->tolls[code] += toll;
    }
    return lords;
}

bool Battle::attacks(std::string_view uid) const {
    return std::ranges::count(attackers.fighters, uid, &Fighter::uid) > 0;
}
std::optional<Fighter> Battle::fighter(std::string_view uid) const {
    // Whoever isn't among the attackers is looked for among the defenders, and a lord who wasn't
    // there at all yields nothing.
    const auto lords = lordsOf(attacks(uid) ? attackers : defenders);
    auto found = std::ranges::find(lords, uid, &Fighter::uid);
    return found == lords.end() ? std::nullopt : std::optional(*found);
}

// --- Its report

static Value heroOf(const Fighter& fighter, bool isLost) {
    return {
        {"code", fighter.hero}, {"level", fighter.stats.level}, {"kill", fighter.heroKill}, {"isLost", int(isLost)}};
}

static Value details(const Side& side) {
    Value members = Value::map({});
    for (auto& each : lordsOf(side)) {
        Value member{{"name", each.name}, {"army", toValue(each.tolls)}};
        // The hero is lost when the whole side has nobody left, not when his own lord's troops are
        // gone.
        if (each.hero) member = member.with("hero", heroOf(each, side.isGone()));
        if (!each.trapTolls.empty()) member = member.with("trapDetails", toValue(each.trapTolls));
        members = members.with(each.uid, member);
    }
    return members;
}

// Only what counts in battle.
static Value told(const Buffs& buffs) {
    Buffs told;
    for (int kind = 1; kind <= battle::KINDS; ++kind)
        for (auto figure : battle::FIGURES)
            for (int buff : battle::buffs(kind, figure))
                if (auto value = buffs.find(buff); value != buffs.end() && value->second != 0) told.insert(*value);
    // Several kinds may share a buff; insert() keeps it once. Buffs with the value 0 are left out.
    return toValue(told);
}

static Value sourcesOf(const Side& side) {
    Value sources = Value::map({});
    for (auto& [source, buffs] : side.buffSources)
        if (Value values = told(buffs); values.size() > 0) sources = sources.with(std::to_string(source), values);
    return sources;
}

Value Battle::report(const std::string& reader) const {
    // The mail is written from the reader's point of view: keys with m are his side, those with f
    // the other. A reader who didn't attack is treated as a defender.
    const bool isAttacker = attacks(reader);
    std::vector<Value::Member> members;
    // A deque leaves its strings in place as it grows, so what refers to a key stays valid until
    // the value is built. A vector would move them.
    std::deque<std::string> keys;
    auto tell = [&](char whose, const Side& side) {
        auto add = [&](const char* key, const Value& value) {
            members.emplace_back(keys.emplace_back(whose + std::string(key)), value);
        };
        Toll troops, traps;
        int64_t brought = 0, force = 0;
        for (auto& each : side.fighters) {
            const Toll own = sumOf(each.tolls);
            troops.survival += own.survival, troops.lost += own.lost, troops.wounded += own.wounded;
            traps.lost += sumOf(each.trapTolls).lost;
            brought += own.survival + own.lost + own.wounded;
            force += each.lostForce();
        }
        // Both sides need a fighter here: at() throws for a side without any, such as a monster.
        const Fighter& leader = side.fighters.at(0);
        const Lord lord = findLord(leader.uid).value_or(Lord{});
        const bool isHome = &side == &defenders;
        add("Name", leader.name), add("Uid", isRaiders(lord) ? "" : leader.uid);
        add("Image", lord.image), add("Head", lord.head);
        add("GuildShortName", shortNameOf(leader.uid));
        // A negative fromX means that the attackers set out from the leader's city, so his own
        // place is shown. Defenders are shown where the fight is.
        const bool isFromHome = fromX < 0;
        add("X", isHome ? x : isFromHome ? lord.x : fromX);
        add("Y", shownRow(isHome ? y : isFromHome ? lord.y : fromY));
        add("AttackArmyNum", brought), add("LostArmyNum", troops.lost), add("InjuredNum", troops.wounded);
        add("SurvivalNum", troops.survival), add("LostTrapNum", traps.lost), add("LostForce", -force);
        add("HAdd", int64_t(side.heroAttack())), add("HReduce", int64_t(side.heroDefence()));
        add("Buff", told(side.buffs())), add("BuffDetail", sourcesOf(side));
    };
    tell('m', isAttacker ? attackers : defenders);
    tell('f', isAttacker ? defenders : attackers);
    // The reader has won if his role matches the outcome: a defender with isWon false gets 1. The
    // state is 1 only for an attacker whose side has nobody left.
    return join(Value::map(members),
        {{"uid", reader}, {"isAttack", int(isAttacker)}, {"isWin", int(isAttacker == isWon)},
            {"state", int(isAttacker && attackers.isGone())}, {"fightType", kind}, {"atX", x}, {"atY", shownRow(y)},
            {"toSid", mapOf(y)}, {"massDetails", details(attackers)}, {"enemyDetails", details(defenders)}});
}

}  // namespace server
