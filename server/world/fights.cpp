// What happens when the player's troops meet monsters and lords, and when his scouts arrive.
#include "rules/gathering.h"
#include "server/alliance/rallies.h"
#include "server/alliance/territory.h"
#include "server/army/host.h"
#include "server/field/field.h"
#include "server/kingdom/strongholds.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/campaign.h"
#include "server/world/errands.h"
#include "tables/bonuses.h"
#include "tables/text.h"
#include "tables/war.h"

namespace server {

constexpr int64_t FALL = 2000;   // of a beaten monster
constexpr int64_t BURNS = HOUR;  // a beaten castle

// What the reports of fights and explorations have in common.
Value journeyReport(Player& player, const March& march, int64_t sent, const Counts& goods) {
    // The goods are booked here, together with the report, so a second call for the same journey
    // would give them twice.
    for (auto& [code, num] : goods) player.tools[code] += num;
    // The caller has to count "sent" before the fight, since march.army holds only the survivors
    // by now. The 0 for injuredNum stands for journeys without a fight; fightMonster gives its own
    // number.
    return {{"x", march.x}, {"y", march.y}, {"image", findLord(player.uid).value_or(Lord{}).image},
        {"totalArmyNum", sent}, {"leftArmyNum", soldiersOf(march)}, {"injuredNum", 0},
        {"income", toValue(goods).json()}};
}

void takeLosses(Player& player, March& march, const Fighter& fighter) {
    // The wounded leave the march at once and are added to those the player has already, so only
    // the survivors are still on the road. Kinds without wounded get no entry.
    march.army = fighter.left();
    for (auto& [code, toll] : fighter.tolls)
        if (toll.wounded) player.wounded[code] += toll.wounded;
}

static void bringBack(Player& player, March& march, const Battle& battle) {
    // Needs a battle that has been fought. A defeat is "fallen" only if nobody of the attackers is
    // left, otherwise "beaten". Only the first attacker's losses are booked, which is the player's
    // own host in the fights here.
    march.resultState = battle.isWon ? won : battle.attackers.isGone() ? fallen : beaten;
    takeLosses(player, march, battle.attackers.fighters[0]);
}
static void tellWounded(Player& player) { player.push(Push::strength, {{"wounded", toValue(player.wounded)}}); }

// --- Monsters

int firstHunt(const Player& player, std::string_view key) { return asAtFirst<int>(player, key); }

// What it carries, by turns. A purse comes only each third time: the gold must not pay for the energy.
static int lootOf(const MonsterRow& monster, int64_t hunt) {
    constexpr int64_t SELDOM = 3;
    auto& carried = monster.screen;
    // Needs a list that isn't empty, which the caller checks. With three items, hunt 7 is turn 2
    // and takes the item at index 1. If that is gold, it is replaced by the first item, because 2
    // % 3 isn't 0; hunts 0 to 2 and 9 to 11 may bring the gold.
    const int64_t size = int64_t(carried.size()), turn = hunt / size;
    const int item = carried[size_t(hunt % size)];
    return config::tempGoods[item].useType == "gold" && turn % SELDOM ? int(carried.front()) : item;
}

// False is kept for a march that found nothing to fight. A defeat gives true as well, since its
// losses are booked and its report is sent.
static bool fightMonster(Player& player, Campaign& campaign, March& march, const MapObject& monster) {
    if (auto fallen = campaign.fallen.find(monster.key()); fallen != campaign.fallen.end() && fallen->second > now())
        return false;  // another march has just beaten it
    auto& enemy = config::tempMonster[monster.code];
    // Counted before bringBack replaces the army with the survivors.
    const int64_t sent = soldiersOf(march);
    Battle battle{.attackers = hostOf(player, march.army, march.hero),
        .defenders = {.strength = enemy.battle / 10.0},
        .deadly = 0};  // it doesn't pursue them
    const bool isWon = battle.fight();
    // Judged before strongestBeaten is raised further down. If the best so far is level 5, level 7
    // is a first win, and a later 6 or 7 is not.
    const bool isFirstWin = isWon && enemy.level > strongestBeaten(player);
    bringBack(player, march, battle);

    const int64_t exp = isWon ? player.gainExp(enemy.exp) : 0;
    Counts loot;
    // The march's id chooses the item, so the same march would get the same loot if this were
    // worked out again.
    if (isWon && !enemy.screen.empty()) loot[lootOf(enemy, march.id)] = 1;
    deliver(player, "mailFightMonster",
        join(journeyReport(player, march, sent, loot),
            {{"monsterCode", monster.code}, {"isWin", int(isWon)}, {"isFirstWin", int(isFirstWin)},
                {"injuredNum", sumOf(battle.attackers.fighters[0].tolls).wounded},
                {"lostForce", battle.attackers.fighters[0].lostForce()}, {"exp", exp}}));
    tellWounded(player);
    player.count("lossArmyNum", sumOf(battle.attackers.fighters[0].tolls).lost);
    // Losses, wounded and report are the same for both outcomes; what follows is for a victory
    // only.
    if (!isWon) return true;

    // The time on the map and the fall come on top of the absence: 5000 + 2000 + 600000
    // milliseconds, a little over ten minutes. Until then the check at the top turns other marches
    // away.
    campaign.fallen[monster.key()] = now() + FIGHT + FALL + ABSENCE;
    if (isFirstWin) strongestBeaten(player) = enemy.level;
    player.did(Deed::Monsters);
    player.did(Deed::Monster, enemy.level);
    return true;
}

// --- Lords

double fitShare(const Campaign& campaign, int tile) {
    auto beaten = campaign.weak.find(tile);
    // A castle that was never beaten, or whose time is over, has 0 left and so its full share of
    // 1. With one of the four hours left the share is 0.75, and just after a sack it is 0. The
    // clamp keeps the result between 0 and 1.
    const int64_t left = beaten == campaign.weak.end() ? 0 : std::clamp<int64_t>(beaten->second - now(), 0, RECOVERY);
    return 1 - double(left) / RECOVERY;
}

void weaken(Campaign& campaign, int tile, const Fighter& lord) {
    const Toll all = sumOf(lord.tolls);
    // The share of his soldiers that still stand. The 1 avoids a division by zero: a garrison of
    // nobody counts as 0, so it needs the whole recovery.
    const double left = double(all.survival) / double(std::max<int64_t>(1, all.survival + all.lost + all.wounded));
    // Earlier weakness is kept by multiplying. If he was at 0.75 and half of those survive, 0.375
    // is left, so the time is set to 0.625 of four hours, two and a half. Asked right afterwards,
    // fitShare gives that same 0.375.
    campaign.weak[tile] = now() + int64_t((1 - fitShare(campaign, tile) * left) * RECOVERY);
}

Counts sack(Campaign& campaign, const Lord& lord, int tile, int64_t load) {
    // Asks whether the castle burns before the next line sets it on fire. The other way round,
    // each castle would be plundered as one that burns already.
    const Counts taken = plunder(stockOf(lord, campaign.burning.contains(tile)), safeStock(lord.castleLevel), load);
    campaign.burning[tile] = now() + BURNS;
    // The whole recovery, whatever the lord has lost in the fight: fitShare starts at 0 and is at
    // a half after two hours.
    campaign.weak[tile] = now() + RECOVERY;
    return taken;
}

void tellTurnedBack(Player& player, const March& march, const MapObject& there) {
    constexpr int MARCH = 101415, PEACE = 6208117, TURNED_BACK = 3110118, SHIELDED = 3110119, GONE = 3110120,
                  ALLIED = 3110121, GUARDED = 3110122, NOTHING_TO_DO = 6542001;
    const bool isBeaten = there.type == MapObject::monster;  // by the march before this one
    // A place with a guildId counts as still there even if its uid has changed. For others the
    // owner must be the one the march set out against.
    const bool isStillThere = !isBeaten && there.type == march.place && (there.uid == march.target || there.guildId);
    // The first reason that fits is told, so an ally with a shield is reported as an ally. A
    // monster ends at GONE, because isStillThere is false for it.
    const int why = areAllies(march.uid, march.target) ? ALLIED
                    : there.stateProtect               ? SHIELDED
                    : !isStillThere                    ? GONE
                    : there.type == MapObject::ruins   ? GUARDED
                                                       : NOTHING_TO_DO;
    deliver(player, "mailWarTip",
        {{"tiptitle", why == SHIELDED ? PEACE : MARCH}, {"title", TURNED_BACK}, {"content", why}});
}

static bool attackCastle(Player& player, Campaign& campaign, March& march, const MapObject& castle) {
    if (castle.stateProtect || areAllies(march.uid, castle.uid)) return false;  // since they have set out
    // If the lord isn't found, an empty one takes his place, so the fight and its report still
    // have something to read.
    const Lord lord = findLord(castle.uid).value_or(Lord{});
    // The share makes a castle that was beaten a short while ago meet the attack with fewer
    // soldiers.
    Battle battle{.attackers = hostOf(player, march.army, march.hero),
        .defenders = garrisonOf(lord, fitShare(campaign, castle.key())),
        .x = castle.x,
        .y = castle.y};
    // The comma joins both assignments under the one condition, so the start of the march is told
    // either whole or not at all.
    if (isOnField(march.y)) battle.fromX = march.fromX, battle.fromY = march.fromY;
    battle.fight();
    bringBack(player, march, battle);
    if (battle.isWon) {
        // Must come after bringBack: the load is that of the soldiers who survived, not of all who
        // set out.
        march.income = sack(campaign, lord, castle.key(), loadOf(player, march));
        player.did(Deed::Raid);
    } else {
        // Only the first defender, the lord of the castle, decides how long it stays weak. After a
        // victory sack has set that time already.
        weaken(campaign, castle.key(), battle.defenders.fighters[0]);
    }
    endFight(player, battle, march.income);
    return true;
}

static Side garrisonAt(const MapObject& place) {
    Side side = hostOf(findLord(place.uid).value_or(Lord{}), 0);
    // The tile tells in JSON how many stand there, and that replaces the soldiers hostOf has
    // filled in. Hero and bonuses stay as hostOf gave them.
    side.fighters[0].army = read<Counts>(Value::parse(place.army));
    return side;
}

// Who is driven from a field leaves what he has gathered.
static bool attackVisitor(Player& player, Campaign& campaign, March& march, const MapObject& place) {
    // Checked on arrival, because the two may have become allies while the march was on its way.
    if (areAllies(march.uid, place.uid)) return false;
    constexpr int GATHERED = 10;  // one of so many parts
    const bool isCamp = place.type == MapObject::camp;
    Battle battle{.attackers = hostOf(player, march.army, march.hero),
        .defenders = garrisonAt(place),
        .x = place.x,
        .y = place.y,
        .kind = isCamp ? 4 : 1};
    battle.fight();
    bringBack(player, march, battle);
    if (battle.isWon) {
        // Set for camps as well as fields, so that whoever was driven off doesn't come back at
        // once.
        campaign.chased[place.key()] = now() + RECOVERY;
        // A camp gives nothing. From a field comes a tenth of its amount, or less if the survivors
        // can't carry it: of 5000 that is 500, but a load of 1200 at a weight of 6 holds only 200.
        // The load is measured in food, hence the division by weight.
        if (!isCamp)
            march.income[place.code] =
                std::min(place.amount / GATHERED, loadOf(player, march) / gathering::weightOf(place.code));
    }
    endFight(player, battle, march.income);
    return true;
}

void attackFortress(Player& player, March& march, Side garrison) {
    Battle battle{.attackers = hostOf(player, march.army, march.hero),
        .defenders = std::move(garrison),
        .x = march.x,
        .y = march.y};
    battle.fight();
    // Takes the defenders out of the battle after the fight, since only then do they have their
    // losses.
    loseGuards(march.x, march.y, battle.defenders);
    bringBack(player, march, battle);
    endFight(player, battle);
}

// What his hero, his soldiers and his traps have killed, together.
static int64_t killsOf(const Fighter& fighter) {
    return fighter.heroKill + sumOf(fighter.tolls).kill + sumOf(fighter.trapTolls).kill;
}

void countFight(Player& player, const Battle& battle) {
    // Comes before the player is looked for, so that a battle without him is remembered too. All
    // that follows needs him among the fighters.
    remember(battle);
    const auto own = battle.fighter(player.uid);
    if (!own) return;
    const bool attacks = battle.attacks(player.uid);
    player.count("killingNum", killsOf(*own));
    player.count("lossArmyNum", sumOf(own->tolls).lost);
    // isWon is told from the attackers' side, so a defender has won when both are false: that
    // counts as "defenseCityWinNum". An attacker with isWon false gives "attackCityLoseNum".
    player.count(
        fmt::format("{}City{}Num", attacks ? "attack" : "defense", attacks == battle.isWon ? "Win" : "Lose"), 1);

    // Of all who fell, so many by his men.
    int64_t kills = 0;
    for (auto& each : (attacks ? battle.attackers : battle.defenders).fighters) kills += killsOf(each);
    // If his side killed 120 and he 30 of them, his share is 0.25. The 1 avoids a division by zero
    // when his side has killed nobody.
    const double share = double(killsOf(*own)) / double(std::max<int64_t>(1, kills));
    auto tell = [&](Deed deed, const Tolls& tolls) {
        // Wounded enemies count like the dead. Each kind is rounded for itself: a share of 0.25 in
        // 50 fallen is 12.5 and counts as 13.
        for (auto& [code, toll] : tolls)
            player.did(deed, config::tempArms[code].level, std::llround(double(toll.lost + toll.wounded) * share));
    };
    for (auto& enemy : (attacks ? battle.defenders : battle.attackers).fighters) {
        if (enemy.uid == BLACK_KNIGHT) continue;  // his event counts them
        tell(Deed::Kill, enemy.tolls);
        tell(Deed::Break, enemy.trapTolls);
    }
}

void endFight(Player& player, const Battle& battle, const Counts& income) {
    countFight(player, battle);
    // countFight doesn't tell whether he took part, so it is asked again here. Without him there
    // is no report.
    if (!battle.fighter(player.uid)) return;
    deliver(player, "mailWar", battle.report(player.uid).with("income", byName(income)));
    tellWounded(player);
}

static void countScouting(Player& player) {
    player.did(Deed::Scout);
    player.count("scoutNum", 1);
}

static Value scoutReport(const Side& garrison, int times) {
    const Fighter& own = garrison.fighters[0];
    // Takes the army as a copy, so multiplying changes the report and not the garrison. It is used
    // for the first fighter's soldiers only; traps and allies are shown as they are.
    auto seen = [times](Counts army) {
        for (auto& [code, num] : army) num *= times;
        return toValue(army);
    };
    Value allies = Value::map({});
    // Starts behind the first fighter, who is reported as the owner. The garrison therefore needs
    // at least one; if he is alone, aidInfo stays empty.
    for (auto each = garrison.fighters.begin() + 1; each != garrison.fighters.end(); ++each) {
        const Lord ally = findLord(each->uid).value_or(Lord{});
        allies = allies.with(each->uid, {{"image", ally.image}, {"name", each->name}, {"level", ally.level},
                                            {"army", toValue(each->army)}, {"hero", {{"code", each->hero}}}});
    }
    return {{"army", seen(own.army)}, {"trap", toValue(own.traps)}, {"hero", {{"code", own.hero}}}, {"aidInfo", allies},
        {"fBuff", toValue(garrison.buffs())}};
}

static bool scoutStronghold(Player& player, Campaign&, March& march, const MapObject&) {
    // Relies on a stronghold at the target, which holds because warfare names this errand only for
    // the palace, the trebuchet and the honorCity.
    const Stronghold place = *strongholdAt(march.x, march.y);
    const Lord lord = findLord(place.holder).value_or(Lord{});
    // A place that nobody holds has an empty uid, and then gets a name from the text table and a
    // fixed image.
    Value report{{"isScout", 1}, {"scoutType", place.type}, {"uid", lord.uid},
        {"name", lord.uid.empty() ? text(123109) : lord.name}, {"guildShortName", shortNameOf(lord.uid)},
        {"image", lord.uid.empty() ? 10001 : lord.image}, {"head", lord.head}, {"x", place.x}, {"y", place.y}};
    // An empty garrison is left out, because scoutReport reads its first fighter. The report then
    // has no members about an army at all.
    if (!place.garrison.empty()) report = join(report, scoutReport(garrisonOf(player, place), 1));
    countScouting(player);
    deliver(player, "mailScout", report);
    return true;
}

static bool scoutVisitor(Player& player, Campaign&, March&, const MapObject& place) {
    const Lord lord = findLord(place.uid).value_or(Lord{});
    const Value report{{"isScout", 1}, {"buffCode", 0}, {"scoutType", place.type}, {"uid", lord.uid},
        {"name", lord.name}, {"guildShortName", shortNameOf(lord.uid)}, {"image", lord.image}, {"head", lord.head},
        {"x", place.x}, {"y", place.y}};
    deliver(player, "mailScout", join(report, scoutReport(garrisonAt(place), 1)));
    countScouting(player);
    return true;
}

void scoutFortress(Player& player, const MapObject& fortress, const Side& garrison) {
    // The guard shown is the first of the garrison, so the caller must not pass an empty one.
    const Lord guard = findLord(garrison.fighters[0].uid).value_or(Lord{});
    const Value report{{"isScout", 1}, {"buffCode", 0}, {"image", guard.image}, {"head", guard.head},
        {"scoutType", fortress.type}, {"subtype", "scoutGuildCastle"}, {"name", fortress.name},
        {"guildShortName", fortress.guildShortName}, {"x", fortress.x}, {"y", fortress.y}};
    deliver(player, "mailScout", join(report, scoutReport(garrison, 1)));
    countScouting(player);
}

static bool scoutCastle(Player& player, Campaign& campaign, March&, const MapObject& castle) {
    const Lord lord = findLord(castle.uid).value_or(Lord{});
    const uint32_t luck = chance(castle.x, castle.y, 50, 12);
    // A shield goes before luck, which counts only for a castle without one. Values other than 0
    // and 1 leave the ward at 0, and the scouts see all.
    const int ward = castle.stateProtect ? buff::peaceShield
                     : luck == 0         ? buff::hidden
                     : luck == 1         ? buff::strawArmy
                                         : 0;
    Value report{{"isScout", 1}, {"buffCode", ward}, {"scoutType", MapObject::castle}, {"uid", lord.uid},
        {"name", lord.name}, {"guildShortName", shortNameOf(lord.uid)}, {"image", lord.image}, {"head", lord.head},
        {"x", castle.x}, {"y", shownRow(castle.y)}, {"toSid", mapOf(castle.y)}};
    // Behind a shield, or when hidden, the report names only the lord, the place and the ward, and
    // the visit doesn't count as scouting.
    if (!ward || ward == buff::strawArmy) {
        // Worked out like the defenders in attackCastle, so the scouts see a beaten castle as weak
        // as an attack at that moment would find it.
        const Side garrison = garrisonOf(lord, fitShare(campaign, castle.key()));
        // Straw men double what is seen: 500 soldiers are shown as 1000.
        report = join(report, scoutReport(garrison, ward == buff::strawArmy ? 2 : 1));
        Counts stock = stockOf(lord, campaign.burning.contains(castle.key())), fresh;
        // A part of each stock, in percent and rounded down: if chance gives 15, a stock of 4000
        // shows 600.
        for (auto& [field, amount] : stock) fresh[field] = amount * chance(castle.x, castle.y, field, 20) / 100;
        report = join(report, {{"resource", byName(stock)}, {"unCollectedResource", byName(fresh)}});
        countScouting(player);
    }
    deliver(player, "mailScout", report);
    // True even if a ward kept them out, since a report has been sent and the march did its work.
    return true;
}

// Shared by attacks and scouts: a field where nobody gathers has no uid and is refused at the
// start, before it could come to a fight with nobody.
static void demandVisitor(Player&, const March&, const MapObject& field) {
    demand(!field.uid.empty(), Refusal::AtWork);
}

// Monsters are open to anyone, the other places only to those who aren't allies of the owner. A
// row without a function at its end has nothing to check at the start.
static const Errands warfare({{MapObject::monster, Type::attack, Errand::anyone, fightMonster},
    {MapObject::castle, Type::attack, Errand::others, attackCastle},
    {MapObject::castle, Type::scout, Errand::others, scoutCastle}, {MapObject::castle, Type::joinRally},
    {MapObject::resource, Type::attack, Errand::others, attackVisitor, demandVisitor},
    {MapObject::resource, Type::scout, Errand::others, scoutVisitor, demandVisitor},
    {MapObject::camp, Type::attack, Errand::others, attackVisitor},
    {MapObject::camp, Type::scout, Errand::others, scoutVisitor},
    {MapObject::palace, Type::scout, Errand::others, scoutStronghold, demandWar},
    {MapObject::trebuchet, Type::scout, Errand::others, scoutStronghold, demandWar},
    {MapObject::honorCity, Type::scout, Errand::others, scoutStronghold, demandWar}});

}  // namespace server
