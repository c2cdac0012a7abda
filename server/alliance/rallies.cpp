// Rallies: a lord calls his alliance, gathers its armies for a while and leads them all against a castle or a
// fortress.
#include "server/alliance/rallies.h"

#include "rules/marching.h"
#include "server/alliance/alliance.h"
#include "server/alliance/tech.h"
#include "server/alliance/territory.h"
#include "server/army/host.h"
#include "server/field/field.h"
#include "server/kingdom/strongholds.h"
#include "server/mail/mail.h"
#include "server/message.h"

namespace server {

namespace {
struct Guest {  // who comes along, or the leader
    March way;  // to the leader
    bool isThere = false;
    // Stays 0 for the leader, which puts him first when the guests are sorted by it.
    int64_t since = 0;  // that he has joined it
    FIELDS(way, isThere, since)
};

struct Rally {  // kept with the alliance
    // Stands for the whole rally: its state goes from "mass" to "go" to "back". Its army remains
    // the leader's own troops; those of the others are found in guests. The leader has an entry
    // there too.
    March lead;
    std::map<std::string, Guest> guests;  // by uid
    FIELDS(lead, guests)

    bool gathers() const { return lead.state == "mass"; }
    // Counts the leader and also guests who are still on their way, so their room is taken as soon
    // as they set out.
    int64_t soldiers() const {
        int64_t sum = 0;
        for (auto& [uid, guest] : guests) sum += soldiersOf(guest.way);
        return sum;
    }
};
using Rallies = std::map<int64_t, Rally>;
}  // namespace

static const Part<Rallies, Alliance> ralliesOf("rallies");

// How many soldiers the leader's war hall brings together; that of the server's lords grows with their castle.
static int64_t roomOf(const Player& player, const Rally& rally) {
    // The player's own hall and buffs count only if he leads. Otherwise the castle level stands in
    // for the hall; a leader who can't be found has an empty Lord, and the clamp keeps the level
    // within 1 and topLevel.
    if (rally.lead.uid == player.uid) return marching::rallyRoom(player.levelOf(building::warHall), player.buffs());
    const int level = std::clamp(findLord(rally.lead.uid).value_or(Lord{}).castleLevel, 1, topLevel);
    return marching::rallyRoom(level, Buffs{});
}

static std::vector<const Guest*> inOrder(const Rally& rally) {  // the leader first
    std::vector<const Guest*> guests;
    for (auto& [uid, guest] : rally.guests) guests.push_back(&guest);
    std::ranges::stable_sort(guests, {}, &Guest::since);
    return guests;
}

static Value armiesOf(const Rally& rally) {
    Value armies = Value::map({});
    auto guests = inOrder(rally);
    std::ranges::reverse(guests);
    for (auto* guest : guests) {
        // Only who has arrived belongs to the army shown. Those on the way are sent as marches of
        // their own.
        if (!guest->isThere) continue;
        const March& way = guest->way;
        const Lord lord = findLord(way.uid).value_or(Lord{});
        armies = armies.with(way.uid,
            {{"image", lord.image}, {"head", lord.head}, {"userName", lord.name}, {"army", toValue(way.army)}});
    }
    return armies;
}

static Value record(const Rally& rally) { return record(rally.lead).with("massArmy", armiesOf(rally).json()); }

// --- The player's orders

constexpr Refusal FULL{-9204}, SET_OUT{115305};

void callRally(Player& player, Campaign& campaign, March& march, int64_t lasts) {
    constexpr int64_t LONGEST = HOUR;
    Alliance& alliance = ownAlliance(player);
    demand(player.levelOf(building::warHall) > 0, Refusal::Locked);
    // All fields are set before the march is copied, since from here on there are three copies:
    // the rally's lead, the leader's entry among the guests and the march in the campaign. goesOn
    // later carries changes from the campaign to the lead.
    march.state = "mass";
    march.rally = march.id;
    march.massTime = now();
    // The gathering lasts between a minute and an hour: 20 seconds become 60.
    march.massLastTime = std::clamp<int64_t>(lasts, MINUTE, LONGEST);
    march.goTime = march.massTime + march.massLastTime;
    march.arriveTime = 0;
    const Rally rally{.lead = march, .guests = {{player.uid, {.way = march, .isThere = true}}}};
    // Checked before anything is stored, so a refused call leaves no rally behind.
    demand(rally.soldiers() <= roomOf(player, rally), FULL);
    ralliesOf(alliance)[march.id] = rally;
    campaign.marches[march.id] = march;
    player.push(Push::march, record(rally));
}

void joinRally(Player& player, Campaign& campaign, March& march, int64_t id) {
    Alliance& alliance = ownAlliance(player);
    Rallies& rallies = ralliesOf(alliance);
    auto found = rallies.find(id);
    demand(found != rallies.end() && found->second.gathers(), SET_OUT);
    Rally& rally = found->second;
    demand(!rally.guests.contains(player.uid), Refusal{115212});
    demand(rally.soldiers() + soldiersOf(march) <= roomOf(player, rally), FULL);
    // This link lets leave find marches whose rally no longer exists and send them home.
    march.rally = id;
    march.massTime = rally.lead.massTime;
    march.massLastTime = rally.lead.massLastTime;
    rally.guests[player.uid] = {.way = march, .since = now()};
    campaign.marches[march.id] = march;
    player.push(Push::march, record(march));
}

static const Message info("Get_Mass_Army_Information", [](Player& player, const Value& content) -> Value {
    const Rallies& rallies = ralliesOf(ownAlliance(player));
    auto rally = rallies.find(content["massActionId"].num());
    demand(rally != rallies.end(), Refusal::NotYet);
    return {{"hasMassNum", rally->second.soldiers()}, {"maxMassNum", roomOf(player, rally->second)}};
});

// --- On the way

// His troops go home from where they are.
static void sendHome(Player& player, March& march, int64_t from) {
    // Troops still on the way to the meeting place turn round where they are. Those who have
    // arrived start from there and need the full way back.
    if (march.state == "go" && march.arriveTime > from) turnBack(march);
    else goHome(march, from, travelTime(player, march));
    player.push(Push::march, record(march));
}

static void dismissGuests(Player& player, Campaign& campaign, const Rally& rally) {
    for (auto& [uid, guest] : rally.guests) {
        if (uid == rally.lead.uid) continue;
        auto own = campaign.marches.find(guest.way.id);
        // Only the player's troops have a march in the campaign that can travel home. For the
        // others the client is just told that they have returned.
        if (uid == player.uid && own != campaign.marches.end()) sendHome(player, own->second, now());
        else player.push(Push::march, record(guest.way).with("state", "returned"));
    }
}

static const Message end("World_Mass_Disband", [](Player& player, const Value& content) -> Value {
    Alliance& alliance = ownAlliance(player);
    Rallies& rallies = ralliesOf(alliance);
    auto rally = rallies.find(content["actionId"].num());
    demand(rally != rallies.end() && rally->second.gathers() && rally->second.lead.uid == player.uid, SET_OUT);
    Campaign& campaign = campaignOf(player);
    dismissGuests(player, campaign, rally->second);
    // The rally has the id of its leader's march, so the key finds it. The army was still
    // gathering at his castle, so it is back at once. The rally is erased last, because
    // dismissGuests reads from it.
    March& own = campaign.marches.at(rally->first);
    own.state = "back";
    own.workEndTime = own.backTime = now();
    rallies.erase(rally);
    return Value::map({});
});

static Rally* rallyUnderWay(const Player& player, int64_t id) {
    Alliance* alliance = allianceOf(player.uid);
    if (!alliance) return nullptr;
    Rallies& rallies = ralliesOf(*alliance);
    auto rally = rallies.find(id);
    return rally == rallies.end() || rally->second.lead.state != "go" ? nullptr : &rally->second;
}

bool leaveRally(Player& player, int64_t id) {
    Rally* rally = rallyUnderWay(player, id);
    if (!rally) return false;
    const March& lead = rally->lead;
    auto guest = rally->guests.find(player.uid);
    demand(guest != rally->guests.end(), Refusal::NotYet);
    March& own = campaignOf(player).marches.at(guest->second.way.id);
    // The part of the way covered so far gives the place where he turns off. From x 10 to 50, with
    // 25 of 100 seconds gone, it is 10 + int(0.25 * 40) = 20.
    const double share = double(now() - lead.goTime) / double(lead.arriveTime - lead.goTime);
    own.x = lead.fromX + int(share * (lead.x - lead.fromX));
    own.y = lead.fromY + int(share * (lead.y - lead.fromY));
    goHome(own, now(), travelTime(player, own));
    player.push(Push::march, record(own));
    // Nothing is erased here. On the next beat goesOn finds the leader's own march on its way
    // back, dismisses the guests and has the rally removed.
    if (lead.uid == player.uid) return true;  // and so the rally ends
    rally->guests.erase(guest);
    player.push(Push::march, record(*rally));
    return true;
}

bool hurryRally(Player& player, int64_t id, int percent) {
    Rally* rally = rallyUnderWay(player, id);
    if (!rally) return false;
    March& lead = rally->lead;
    lead.preSpeedUpTime = lead.arriveTime;
    // The percentage applies to the time that is left: with 600 seconds to go, 25 percent leaves
    // 450.
    lead.arriveTime -= (lead.arriveTime - now()) * percent / 100;
    Campaign& campaign = campaignOf(player);
    // Only a leader's campaign has a march with this id. It must get the new time as well, because
    // goesOn copies the arrival from there and would otherwise bring the old one back.
    if (auto own = campaign.marches.find(id); own != campaign.marches.end()) own->second.arriveTime = lead.arriveTime;
    player.push(Push::march, record(*rally));
    return true;
}

// Derived from the guests at hand, so no counter is stored. The first id is 900,000,001, and call
// gets just that one, since it acts only while there are no rallies. An id may therefore return
// after its rally is over.
static int64_t newId(const Rallies& rallies) {
    constexpr int64_t FIRST = 900'000'000;
    int64_t last = FIRST;
    for (auto& [id, rally] : rallies)
        for (auto& [uid, guest] : rally.guests) last = std::max(last, guest.way.id);
    return last + 1;
}

// One more of the server's lords sets out to the leader, also while the player is away. Tells whether one did. The last
// place is the player's.
static bool invite(Player& player, const Alliance& alliance, const Rallies& rallies, Rally& rally) {
    constexpr int64_t PAUSE = 12 * SECOND, WAY = 8 * SECOND;
    const int64_t lords = std::ranges::count_if(rally.guests, [&](auto& each) { return each.first != player.uid; });
    // Departures follow a timetable, not the moment of the call. In a rally of the player's, lords
    // leave 6, 18 and 30 seconds after the start. A lord who leads counts as the first, so his
    // first guest leaves after 18.
    const int64_t time = rally.lead.massTime + lords * PAUSE + PAUSE / 2;
    // One who would arrive after the rally has set out is not sent at all.
    if (lords >= placesInRally(alliance) - 1 || now() < time || time + WAY > rally.lead.goTime) return false;
    for (auto& [uid, member] : alliance.members) {
        const Lord& lord = realm().lords[uid];
        if (lord.isPlayer || rally.guests.contains(uid) || chance(lord.x, lord.y, int(rally.lead.id), 2)) continue;
        const auto [fromX, fromY] = cityTile(lord, rally.lead.fromY);
        const Fighter host = hostOf(lord, 0.4).fighters[0];
        March way{.id = newId(rallies),
            .uid = uid,
            .fromX = fromX,
            .fromY = fromY,
            .type = Type::joinRally,
            .x = rally.lead.fromX,
            .y = rally.lead.fromY,
            .size = 2,
            .target = rally.lead.uid,
            .goTime = time,
            .arriveTime = time + WAY,
            .army = host.army,
            .hero = host.hero,
            .heroLevel = host.stats.level};
        way.rally = rally.lead.id;
        // Ends the search instead of trying a lord with fewer soldiers, so the caller's loop stops
        // here too.
        if (rally.soldiers() + soldiersOf(way) > roomOf(player, rally)) return false;
        // Uses the planned time rather than the present, so the order stays right when several
        // departures are made up at once.
        rally.guests[uid] = {.way = way, .since = time};
        player.push(Push::march, record(way));
        return true;
    }
    return false;
}

static void welcome(Player& player, Campaign& campaign, Rally& rally) {
    for (auto& [uid, guest] : rally.guests) {
        // Arrival is judged by the rally's copy of the march, which goesOn has brought up to date
        // before. The beat calls this ahead of setOut, which drops everybody not marked as there.
        if (guest.isThere || guest.way.arriveTime > now()) continue;
        guest.isThere = true;
        guest.way.state = "follow";
        guest.way.goTime = rally.lead.goTime;
        if (uid == player.uid) campaign.marches[guest.way.id] = guest.way;
        player.push(Push::march, record(guest.way));
    }
}

static void setOut(Player& player, Campaign& campaign, Rally& rally) {
    // Guests on time stay in the rally, but their single marches vanish from the client's map,
    // because the rally's march now stands for them. The iterator moves on through the result of
    // erase, as the erased one is no longer valid.
    for (auto each = rally.guests.begin(); each != rally.guests.end();) {  // who comes too late stays
        auto& [uid, guest] = *each;
        const bool isLate = !guest.isThere;
        if (auto own = campaign.marches.find(guest.way.id);
            isLate && uid == player.uid && own != campaign.marches.end())
            sendHome(player, own->second, now());
        else if (uid != player.uid && uid != rally.lead.uid)
            player.push(Push::march, record(guest.way).with("state", "del"));
        each = isLate ? rally.guests.erase(each) : std::next(each);
    }
    March& lead = rally.lead;
    // A copy that holds the troops of all, only to work out the travel time for the army as a
    // whole. The lead itself must keep the leader's troops alone, because hostOf takes them from
    // there.
    March slowest = lead;
    for (auto& [uid, guest] : rally.guests)
        for (auto& [code, num] : guest.way.army) slowest.army[code] += num;
    lead.type = Type::rally;
    lead.state = "go";
    // Counted from the planned start, so a beat that comes late does not delay the arrival.
    lead.arriveTime = lead.goTime + travelTime(player, slowest);
    if (lead.uid == player.uid) campaign.marches[lead.id] = lead;
    player.push(Push::march, record(rally));
}

// --- The battle

static Side hostOf(const Player& player, const Rally& rally) {
    // The leader has to be the first fighter: remember names the sides after fighter 0. The
    // substitute for an unknown leader keeps his uid, because fight and conquer look up every
    // fighter among the guests with at().
    const March& lead = rally.lead;
    Side side = lead.uid == player.uid ? hostOf(player, lead.army, lead.hero)
                                       : hostOf(findLord(lead.uid).value_or(Lord{.uid = lead.uid}), 0);
    // Whatever hostOf has put together, the troops that count are those who set out with the
    // rally.
    side.fighters[0].army = lead.army;
    for (auto& [uid, guest] : rally.guests) {
        if (uid == lead.uid) continue;
        const March& way = guest.way;
        side.fighters.push_back(uid == player.uid ? hostOf(player, way.army, way.hero).fighters[0]
                                                  : Fighter{.uid = uid,
                                                        .name = findLord(uid).value_or(Lord{}).name,
                                                        .army = way.army,
                                                        .hero = way.hero,
                                                        .stats = {.level = way.heroLevel}});
    }
    return side;
}

static const Part<std::vector<Value>, Alliance> battlesOf("battles");  // the newest first
void remember(const Battle& battle) {
    constexpr size_t MOST = 50;
    const Fighter &attacker = battle.attackers.fighters.at(0), &defender = battle.defenders.fighters.at(0);
    if (!findLord(attacker.uid)) return;  // the Black Knight makes no war
    const Value params{{"attackGuildShortName", shortNameOf(attacker.uid)}, {"attackName", attacker.name},
        {"defenseGuildShortName", shortNameOf(defender.uid)}, {"defenseName", defender.name},
        {"isWin", int(battle.isWon)}};
    // Each side's alliance gets the same entry, told from the attacker's point of view, and a
    // leader without an alliance is skipped. New ones go to the front, so pop_back drops the
    // oldest once there are more than 50.
    for (auto* leader : {&attacker, &defender}) {
        Alliance* alliance = allianceOf(leader->uid);
        if (!alliance) continue;
        auto& battles = battlesOf(*alliance);
        battles.insert(battles.begin(), {{"time", now()}, {"params", params.json()}});
        if (battles.size() > MOST) battles.pop_back();
    }
}

static void fight(Player& player, Campaign& campaign, Rally& rally) {
    March& lead = rally.lead;
    // Empty for a castle. This decides below where the defenders come from, who bears the losses
    // and whether there is anything to take.
    const auto guards = guardsAt(lead.x, lead.y);  // of a fortress, where there is nothing to plunder
    const Lord target = findLord(lead.target).value_or(Lord{});
    const int tile = tileKey(lead.x, lead.y);
    Battle battle{.attackers = hostOf(player, rally),
        .defenders = guards ? *guards : garrisonOf(target, fitShare(campaign, tile)),
        .x = lead.x,
        .y = lead.y};
    battle.fight();
    lead.resultState = battle.isWon ? won : battle.attackers.isGone() ? fallen : beaten;
    // The tile the leader came from counts as weak for a while. call asks for a full fitShare of
    // every lord, so such a castle neither calls a rally nor becomes a target.
    if (!battle.isWon) campaign.weak[tileKey(lead.fromX, lead.fromY)] = now() + RECOVERY;
    if (guards) loseGuards(lead.x, lead.y, battle.defenders);
    else if (!battle.isWon) weaken(campaign, tile, battle.defenders.fighters[0]);
    int64_t load = 0;
    for (auto& fighter : battle.attackers.fighters) {
        // The survivors are written back first, because only they can carry. The sum of what they
        // carry is the limit given to sack.
        March& way = rally.guests.at(fighter.uid).way;
        way.army = fighter.left();
        load += loadOf(player, way);
    }
    const Counts taken = battle.isWon && !guards ? sack(campaign, target, tile, load) : Counts{};

    auto guest = rally.guests.find(player.uid);
    // Without the player among the guests the fight is only counted: he has no losses and no
    // share.
    if (guest == rally.guests.end()) return countFight(player, battle);
    March& own = campaign.marches[guest->second.way.id];
    takeLosses(player, own, *battle.fighter(player.uid));
    // The loot is divided by what each can carry: 300 of 1200 in all is a quarter, so of 400 taken
    // he gets 100. Fractions are cut off, and the 1 prevents a division by zero when nobody can
    // carry anything.
    const double share = double(loadOf(player, own)) / double(std::max<int64_t>(1, load));
    for (auto& [field, amount] : taken) own.income[field] = int64_t(double(amount) * share);
    if (battle.isWon) player.did(Deed::Raid);
    endFight(player, battle, own.income);
}

// At a stronghold the victors stay.
static void conquer(Player& player, Campaign& campaign, Rally& rally, int type) {
    March& lead = rally.lead;
    Side host = hostOf(player, rally);
    std::vector<Troop> troops;
    for (auto& fighter : host.fighters) {
        const March& way = rally.guests.at(fighter.uid).way;
        const bool isPlayer = findLord(fighter.uid).value_or(Lord{}).isPlayer;
        // The march id goes along only for a player's troops; those of the server's lords get 0.
        troops.push_back({fighter.uid, isPlayer ? way.id : 0, fighter.army, way.hero, way.heroLevel});
    }
    const bool isTheirs = storm(player, lead.x, lead.y, host, troops);
    // With a way of no length the lead is home at the time of its arrival, so the same beat
    // removes the rally. The player's troops go on as a march of their own.
    goHome(lead, lead.arriveTime, 0);
    if (lead.uid != player.uid) player.push(Push::march, record(rally).with("state", "returned"));
    auto guest = rally.guests.find(player.uid);
    if (guest == rally.guests.end()) return;
    March& own = campaign.marches[guest->second.way.id];
    own.x = lead.x, own.y = lead.y;
    own.type = type;
    // The link has to be cut, or leave would call these troops back as soon as the rally is gone.
    own.rally = 0;
    // Read from the list after the storm, since that is where the troops are as it left them.
    own.army = std::ranges::find(troops, player.uid, &Troop::uid)->army;
    if (!isTheirs) return sendHome(player, own, lead.arriveTime);
    own.state = "occupy";
    player.push(Push::march, record(own));
}

// At a fortress they stay until it has fallen.
static void tearDown(Player& player, Campaign& campaign, Rally& rally) {
    March& lead = rally.lead;
    for (auto& [uid, guest] : rally.guests) {
        const bool isPlayer = uid == player.uid;
        // The player's troops go on as the march in his campaign. For the others the rally's copy
        // is used, which is gone once the rally is erased.
        March& victors = isPlayer ? campaign.marches[guest.way.id] : guest.way;
        victors.x = lead.x, victors.y = lead.y;
        victors.arriveTime = lead.arriveTime;
        victors.type = Type::attack;
        victors.rally = 0;
        if (!isPlayer) victors.id = 0;  // it lives on only among the troops there
        tearDown(player, victors);
        if (isPlayer) player.push(Push::march, record(victors));
    }
    goHome(lead, lead.arriveTime, 0);
    if (lead.uid != player.uid) player.push(Push::march, record(rally).with("state", "returned"));
}

static void arrive(Player& player, Campaign& campaign, Rally& rally) {
    March& lead = rally.lead;
    if (const auto place = strongholdAt(lead.x, lead.y))
        return conquer(player, campaign, rally, place->type == MapObject::honorCity ? Type::honorCity : Type::palace);
    const auto there = objectAt(player, lead.x, lead.y);
    const bool isFortress = there && there->type == MapObject::fortress;
    // The target is examined again on arrival, since it may have moved away, come under protection
    // or become an ally during the march. Then the army turns round without a fight and the
    // player, if he rides along, is told.
    const bool fights = there && there->uid == lead.target && !there->stateProtect &&
                        !areAllies(lead.uid, lead.target) &&
                        (!isFortress || guardsAt(lead.x, lead.y));  // a ruin is left alone
    if (fights) fight(player, campaign, rally);
    if (fights && isFortress && lead.resultState == won) return tearDown(player, campaign, rally);
    // The way back takes as long as the way there, and a fight adds its own length first.
    goHome(lead, lead.arriveTime + (fights ? FIGHT : 0), lead.arriveTime - lead.goTime);
    player.push(Push::march, record(rally));
    auto guest = rally.guests.find(player.uid);
    if (guest == rally.guests.end()) return;
    if (!fights) tellTurnedBack(player, lead, there.value_or(MapObject{}));
    March& own = campaign.marches[guest->second.way.id];
    own.x = lead.x, own.y = lead.y;
    own.resultState = lead.resultState;
    // If the player leads, his march gets exactly the times of the lead. As a guest he starts from
    // the target when the rally's work is done, but travels at the pace of his own troops.
    if (own.id == lead.id) goHome(own, lead.workEndTime, lead.backTime - lead.workEndTime);
    else sendHome(player, own, lead.workEndTime);
}

// --- The server's lords

// A neighbour whom he may hope to beat with those who join him; null: there is none.
static const Lord* preyOf(const Lord& leader, std::vector<const Lord*> lords, int turn) {
    constexpr size_t NEAREST = 20;
    constexpr double COMPANY = 0.9;  // of his army: he and they
    std::erase_if(lords, [&](auto* lord) { return lord->castleLevel >= leader.castleLevel || lord->isProtected; });
    std::ranges::sort(lords, {}, [&](auto* lord) { return std::hypot(lord->x - leader.x, lord->y - leader.y); });
    lords.resize(std::min(lords.size(), NEAREST));
    if (lords.empty()) return nullptr;
    // The start of the search is shifted, so the nearest one isn't tried first each time. find_if
    // then takes the first whom a trial battle says can be beaten, and the trial changes neither
    // side's real troops.
    std::ranges::rotate(lords, lords.begin() + chance(leader.x, turn, 62, uint32_t(lords.size())));
    const auto found = std::ranges::find_if(lords, [&](auto* lord) {
        Battle trial{.attackers = hostOf(leader, COMPANY), .defenders = garrisonOf(*lord)};
        return trial.fight();
    });
    return found == lords.end() ? nullptr : *found;
}

// An hour after the last rally a strong lord calls the next. If he finds nobody to attack, another one looks around
// soon. Who was beaten lately is left in peace, on either side.
static std::optional<Rally> call(Player& player, const Campaign& campaign, Alliance& alliance, const Rallies& rallies) {
    constexpr int64_t PAUSE = 12 * MINUTE, GATHERS = 10 * MINUTE;
    constexpr int64_t REST = 5;  // turns from one rally to the next
    constexpr size_t STRONGEST = 10;
    const int64_t turn = now() / PAUSE;
    static const Part<int64_t, Alliance> nextTurn("rallyTurn");
    if (!rallies.empty() || turn < nextTurn(alliance)) return {};
    // Set before the search, so there is one attempt in each span of twelve minutes. In turn 100 a
    // failure allows the next attempt in turn 101; a rally that is called moves it to 105, an hour
    // later.
    nextTurn(alliance) = turn + 1;
    std::vector<const Lord*> allies, others;
    for (auto& [uid, lord] : realm().lords)
        if (!lord.isPlayer && fitShare(campaign, tileKey(lord.x, lord.y)) == 1)
            (alliance.members.contains(uid) ? allies : others).push_back(&lord);
    if (allies.empty()) return {};
    std::ranges::sort(allies, std::greater(), &Lord::castleLevel);
    // The stronger half, rounded up and ten at most, may lead: 4 of 7 allies, 10 of 30.
    const size_t leaders = std::min((allies.size() + 1) / 2, STRONGEST);
    const Lord& leader = *allies[chance(alliance.id, int(turn), 63, uint32_t(leaders))];
    const Lord* target = preyOf(leader, std::move(others), int(turn));
    if (!target) return {};
    nextTurn(alliance) = turn + REST;
    const Fighter host = hostOf(leader, 0.6).fighters[0];
    March lead{.id = newId(rallies),
        .uid = leader.uid,
        .fromX = leader.x,
        .fromY = leader.y,
        .type = Type::joinRally,
        .x = target->x,
        .y = target->y,
        .size = 2,
        .target = target->uid,
        .state = "mass",
        .goTime = now() + GATHERS,
        .army = host.army,
        .hero = host.hero,
        .heroLevel = host.stats.level};
    lead.rally = lead.id;
    lead.massTime = now();
    lead.massLastTime = GATHERS;
    Rally rally{.lead = lead, .guests = {{leader.uid, {.way = lead, .isThere = true}}}};
    player.push(Push::march, record(rally));
    return rally;
}

// The leader has moved his castle: there they meet from now on.
static void meetAt(Player& player, Rally& rally, const March& own) {
    rally.lead.fromX = own.fromX, rally.lead.fromY = own.fromY;
    for (auto& [uid, guest] : rally.guests) {
        if (uid == player.uid) continue;
        guest.way.x = own.fromX, guest.way.y = own.fromY;
        player.push(Push::march, record(guest.way));
    }
    player.push(Push::march, record(rally));
    player.push(Push::strength, {{"army", toValue(player.army)}});  // it takes that march for a new one
}

// He may have sped up his troops, called them back or moved his castle. A rally ends with its leader.
static bool goesOn(Player& player, const Alliance& alliance, Campaign& campaign, Rally& rally) {
    const bool isLeader = rally.lead.uid == player.uid;
    if (!alliance.members.contains(rally.lead.uid)) {  // sent away
        dismissGuests(player, campaign, rally);
        player.push(Push::march, record(rally).with("state", "returned").with("guildId", alliance.id));
        return false;
    }
    auto guest = rally.guests.find(player.uid);
    // A rally without the player goes on by itself, unless he is its leader.
    if (guest == rally.guests.end()) return !isLeader;
    auto found = campaign.marches.find(guest->second.way.id);
    // A march that is missing or on its way back means that he has withdrawn. As a guest he is
    // just taken off the list; as the leader he ends the rally, and the false returned makes the
    // beat erase it.
    if (found != campaign.marches.end() && found->second.state != "back") {
        const March& own = found->second;
        March& known = isLeader ? rally.lead : guest->second.way;
        // The player's orders change the march in the campaign, so arrival and origin are copied
        // from there into the rally on every beat.
        known.arriveTime = own.arriveTime;
        if (isLeader && (known.fromX != own.fromX || known.fromY != own.fromY)) meetAt(player, rally, own);
        known.fromX = own.fromX, known.fromY = own.fromY;
        return true;
    }
    if (isLeader) dismissGuests(player, campaign, rally);
    else rally.guests.erase(guest);
    return !isLeader;
}

// Whoever has left the alliance rides with it no more.
static void leave(Player& player, Campaign& campaign, const Rallies& rallies) {
    for (auto& [id, march] : campaign.marches) {
        if (!march.rally || march.state == "back" || rallies.contains(march.rally)) continue;
        // Has to be read before sendHome changes the state. Troops that were gathering for their
        // own leader stand in his castle, so they need no time to get back.
        const bool isHome = march.state == "mass";
        sendHome(player, march, now());
        if (isHome) march.backTime = now();
    }
}

static const Beat beat([](Player& player) {
    Alliance* alliance = allianceOf(player.uid);
    Campaign& campaign = campaignOf(player);
    const size_t pushed = player.pushes.size();
    // With no alliance an empty list is passed, so every march that still belongs to a rally is
    // sent home.
    leave(player, campaign, alliance ? ralliesOf(*alliance) : Rallies{});
    if (!alliance) return player.pushes.size() > pushed;
    Rallies& rallies = ralliesOf(*alliance);
    // The order of the steps matters: goesOn brings the copies up to date before arrivals are
    // judged by them, and a new rally is stored before the loops, so it takes part in this beat
    // already.
    if (auto called = call(player, campaign, *alliance, rallies)) rallies[called->lead.id] = *called;
    for (auto each = rallies.begin(); each != rallies.end();)
        each = goesOn(player, *alliance, campaign, each->second) ? std::next(each) : rallies.erase(each);
    for (auto& [id, rally] : rallies) {
        March& lead = rally.lead;
        if (rally.gathers()) {
            while (invite(player, *alliance, rallies, rally)) {
            }
            welcome(player, campaign, rally);
            // The state is tested anew after each step and not in an else, so a rally whose times
            // have all passed gathers, sets out and arrives within a single beat.
            if (lead.goTime <= now()) setOut(player, campaign, rally);
        }
        if (lead.state == "go" && lead.arriveTime <= now()) arrive(player, campaign, rally);
        if (lead.state == "back" && lead.uid != player.uid && lead.backTime <= now())
            player.push(Push::march, record(rally).with("state", "returned"));
    }
    // The player's own rally can go as soon as it turns back, because his march in the campaign
    // travels on. That of a lord has no other march and stays until he is home.
    std::erase_if(rallies, [&](auto& each) {
        const March& lead = each.second.lead;
        return lead.state == "back" && (lead.uid == player.uid || lead.backTime <= now());
    });
    return player.pushes.size() > pushed;
});

void tellRallies(const Player& player, Next& next) {
    if (const Alliance* alliance = allianceOf(player.uid))
        for (auto& [id, rally] : ralliesOf(*alliance))
            for (int64_t time : {rally.lead.goTime, rally.lead.arriveTime}) next.meet(time);
}

// --- What the alliance's war screen shows

std::vector<Value> alliedMarches(const Player& player) {
    std::vector<Value> marches;
    const Campaign& campaign = campaignOf(player);
    for (auto* own : {&campaign.marches, &campaign.raids})
        for (auto& [id, march] : *own)
            if (march.type == Type::attack || march.type == Type::blackKnight) marches.push_back(record(march));
    if (const Alliance* alliance = allianceOf(player.uid))
        for (auto& [id, rally] : ralliesOf(*alliance)) {
            marches.push_back(record(rally));
            // Who has arrived is already contained in the rally's record, so only guests on the
            // way are added, in the order in which they joined.
            for (auto* guest : inOrder(rally))
                if (!guest->isThere) marches.push_back(record(guest->way));
        }
    return marches;
}

Value alliedMarchList(const Player& player) {
    std::vector<Value> list;
    for (auto& march : alliedMarches(player)) addFlat(list, march);
    return Value::list(list);
}

static const Message wars("GET_ALL_UNION_WARINFO", [](Player& player, const Value&) -> Value {
    return {{"actionList", alliedMarchList(player)}};
});

static const Message battles("GET_GUILD_RECORDWAR_INFO", [](Player& player, const Value&) -> Value {
    std::vector<std::pair<std::string, Value>> records;
    // The keys are "1", "2" and so on from the newest battle, because battlesOf keeps that one in
    // front. They are positions, not lasting ids, and shift with each new battle.
    for (auto& each : battlesOf(ownAlliance(player))) records.emplace_back(std::to_string(records.size() + 1), each);
    return {{"guildAttackRecordMap", Value::map({records.begin(), records.end()})}};
});

}  // namespace server
