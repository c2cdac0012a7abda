/*
 * Leads troops from the player's order to their return. setOut checks and pays for the order;
 * advanceMarches later moves the march on, calling arrive, finishWork and comeHome when their
 * times have come. What happens at a target is an Errand, registered by the type of place and of
 * march. The state of a march decides its next step, and its stored times, not the moment of the
 * call, decide the results. Campaign keeps what the troops have changed, and leaveMarks draws that
 * on the map.
 */
#include "server/world/marches.h"

#include "engine/registry.h"
#include "rules/energy.h"
#include "rules/gathering.h"
#include "rules/marching.h"
#include "server/alliance/aid.h"
#include "server/alliance/rallies.h"
#include "server/alliance/territory.h"
#include "server/army/host.h"
#include "server/equip/equip.h"
#include "server/field/field.h"
#include "server/kingdom/kingdoms.h"
#include "server/kingdom/strongholds.h"
#include "server/lord/missions.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/errands.h"
#include "server/world/landmarks.h"
#include "tables/goods.h"
#include "tables/resources.h"
#include "tables/war.h"

namespace server {

// The refusals' texts
constexpr Refusal NO_TROOPS{105112}, TOO_MANY{122228}, NO_ENERGY{4000148}, NOTHING_THERE{-7117}, SHIELDED{-7115},
    ALL_OUT{-7116};

int mostMarches(const Player& player) { return marching::atATime(BASE_MARCHES, player.buffs()); }
int countMarches(const Player& player) { return int(campaignOf(player).marches.size()); }

// muster takes soldiers out of the player's army, so those abroad have to be added to it for a
// full count.
Counts armyAbroad(const Player& player) {
    Counts army;
    for (auto& [id, march] : campaignOf(player).marches)
        for (auto& [code, num] : march.army) army[code] += num;
    return army;
}

static Value leader(const March& march) {
    return march.hero ? Value{{"code", march.hero}, {"level", march.heroLevel}} : Value::map({});
}

Value record(const March& march) {
    // A march that belongs to no lord is told as the black knight's. A target that nobody owns
    // gives an empty lord, whose level and image are sent as 0.
    const Lord home = findLord(march.uid).value_or(blackKnight(march)),
               target = findLord(march.target).value_or(Lord{});
    return {{"id", march.id}, {"uid", march.uid}, {"userName", home.name}, {"image", home.image}, {"head", home.head},
        {"guildId", allianceIdOf(march.uid)}, {"guildShortName", shortNameOf(march.uid)}, {"fromPosX", march.fromX},
        {"fromPosY", shownRow(march.fromY)}, {"toUserName", target.name},
        {"toCastleLv", target.uid.empty() ? 0 : target.castleLevel}, {"toImage", target.uid.empty() ? 0 : target.image},
        {"toGuildShortName", shortNameOf(march.target)}, {"toPosX", march.x}, {"toPosY", shownRow(march.y)},
        {"toSid", mapOf(march.y)}, {"type", march.type}, {"goTime", march.goTime}, {"arriveTime", march.arriveTime},
        {"workEndTime", march.workEndTime}, {"backTime", march.backTime}, {"preSpeedUpTime", march.preSpeedUpTime},
        {"army", toValue(march.army).json()}, {"state", march.state}, {"size", march.size},
        {"income", toValue(march.income).json()}, {"hero", leader(march).json()}, {"resultState", march.resultState},
        {"targetUid", march.target}, {"massActionId", march.rally}, {"massTime", march.massTime},
        {"massLastTime", march.massLastTime}, {"blackKnightNextTime", -1}};
}

// The values go without their names, so their order is all that the reader has; it must stay that
// of the model's fields.
void addFlat(std::vector<Value>& list, const Value& march) {
    for (auto name : ::March::fieldNames()) list.push_back(march[name]);
}

// --- The way

Buff buffsOf(const Player& player, const March& march) {
    // Raids on the player pass through here too, and his bonuses must not speed up his enemies.
    if (march.uid != player.uid) return Buffs{};
    auto hero = player.heros.find(march.hero);
    return joined(
        player.buffs(), hero == player.heros.end() ? Buffs{} : heroes::leading(hero->second.figures(march.hero)));
}

int64_t travelTime(const Player& player, const March& march) {
    // A negative homeX means that the city hasn't moved since they set out; otherwise the way is
    // measured from the new home.
    const auto [homeX, homeY] =
        march.homeX < 0 ? std::pair(march.fromX, march.fromY) : std::pair(march.homeX, march.homeY);
    const double tiles = marching::tilesBetween(homeX, homeY, march.x, march.y, march.size);
    const int own = allianceIdOf(march.uid);
    const marching::Way way{.tiles = tiles,
        .isHunt = march.type == Type::attack && objectKind(march.place).isHunted,
        .isReinforcement = march.type == Type::reinforce,
        .isRally = march.type == Type::joinRally || march.type == Type::rally,
        .isToAlly = own && own == allianceIdOf(march.target)};
    // Scouts have a rule of their own, as they have no army whose speed could count. The result is
    // in milliseconds.
    return int64_t(1000 * (march.type == Type::scout ? marching::scoutSeconds(tiles)
                                                     : marching::seconds(way, march.army, buffsOf(player, march))));
}

int64_t loadOf(const Player& player, const March& march) {
    return gathering::loadOf(march.army, buffsOf(player, march));
}

// from is when they leave the target, which may lie in the past if the call comes late. After a
// move they return to the new home. The note of a hurry ends here, since it belonged to the way
// there.
void goHome(March& march, int64_t from, int64_t travel) {
    if (march.homeX >= 0) march.fromX = march.homeX, march.fromY = march.homeY;
    march.state = "back";
    march.workEndTime = from;
    march.backTime = from + travel;
    march.preSpeedUpTime = 0;
}

// As if it had been there and were as far on the way back as it is now.
void turnBack(March& march) { goHome(march, 2 * now() - march.arriveTime, march.arriveTime - march.goTime); }

// --- The order

static int64_t capacity(const Player& player, int hero) {
    // at() throws for a hero whom he doesn't have; muster makes sure of him first.
    return marching::room(
        player.levelOf(building::square), player.buffs(), heroes::leading(player.heros.at(hero).figures(hero)));
}

// Made at the first call, so that errands of other files can register before main in whatever
// order. One pair of place and march has one errand.
static auto& errands() {
    static Registry<std::pair<int, int>, Errand> all("errand");
    return all;
}
Errands::Errands(std::initializer_list<Errand> list) {
    for (auto& each : list) errands().add({each.place, each.march}, each);
}
const Errand* Errands::find(int place, int march) { return errands().find({place, march}); }

// A field in which a lord gathers, or his camp.
static bool isVisited(const MapObject& place) {
    return (place.type == MapObject::resource || place.type == MapObject::camp) && !place.uid.empty();
}

// Free land is a place without a type.
static MapObject placeAt(const Player& player, int x, int y) {
    // A stronghold goes before whatever the map would give for its tile.
    if (const auto stronghold = strongholdAt(x, y)) return objectOf(*stronghold);
    return objectAt(player, x, y).value_or(MapObject{});
}

// Decides by sides. A place without an owner is open to all. For allies the owner must be in the
// player's alliance, for others he must not be, and in neither case may it be the player himself.
// An attack on an ally's castle thus has isOwnSide true where it should be false, and is refused.
static void demandAccess(const Player& player, const March& march, const MapObject& place, Errand::Side side) {
    const int own = allianceIdOf(player.uid);
    // Some places belong to an alliance as a whole; for the rest the owner's alliance counts.
    const int64_t owner = place.guildId ? place.guildId : allianceIdOf(place.uid);
    const bool isOwnSide = place.uid == player.uid || (own && own == owner);
    const bool isRight = isOwnSide == (side == Errand::allies) && place.uid != player.uid;
    demand(place.uid.empty() || side == Errand::anyone || isRight, Refusal::Locked);
    // A shield keeps off attacks but not scouts.
    demand(side != Errand::others || march.type == Type::scout || !place.stateProtect, SHIELDED);
}

static void payEnergy(Player& player, int points) {
    // What has grown since the last time is added first, or he would be refused energy that he
    // already has.
    growEnergy(player);
    demand(player.energy >= points, NO_ENERGY);
    player.energy -= points;
    countQuest(player, Quest::Energy, points);
    player.push(Push::energy, {{"manual", player.energy}, {"manualLastRefreshTime", player.energyTime}});
}

// Status 0 is a hero at home and 2 one on a march; comeHome sets it back. His level is copied, so
// that the march keeps it even if he rises meanwhile.
static void muster(Player& player, March& march, const Counts& army) {
    auto hero = player.heros.find(march.hero);
    demand(hero != player.heros.end() && hero->second.status == 0, Refusal::NoHero);
    int64_t total = 0;
    for (auto& [code, num] : army) take(player.army, code, num), total += num;
    demand(total > 0, NO_TROOPS);
    demand(total <= capacity(player, march.hero), TOO_MANY);
    hero->second.status = 2;
    march.heroLevel = hero->second.level;
    march.army = army;
}

// A target of level 12 costs 1200.
static int64_t scoutingCost(const MapObject& target) {
    return target.type == MapObject::fortress ? 2000 : target.lv * 100;
}

// Who acts against others is no longer safe from them.
static void endShield(Player& player) {
    // Does nothing without a shield, so hasAttacked is set only for who gave one up.
    if (!isShielded(player)) return;
    std::erase_if(player.usingGoods, [](auto& each) { return config::tempGoods[each.first].isShield(); });
    hasAttacked(player) = true;
    player.push(Push::bonuses, {{"usingGoods", toValue(player.usingGoods)}, {"totalBuff", toValue(player.buffs())}});
}

static const Part<int> deepestRuins("passExploreMax");  // their level

// How deep he may go into ruins: two levels further than before.
static int deepest(const Player& player) {
    // The table may end earlier, so it counts down to a level that exists: after level 5 he may
    // try 7, or 6 if the table has no 7.
    int level = deepestRuins(player) + 2;
    while (!config::tempExplore.find(level)) --level;
    return level;
}

// The order of the steps matters. The place is checked before anything is taken from the player,
// the army must be known before travel time can be reckoned, and the march is stored last.
static void setOut(Player& player, const Value& order) {
    Campaign& campaign = campaignOf(player);
    const int row = rowOf(order, "toPosY");
    // He may have a city on each map; troops start from the one on the target's map.
    const auto [fromX, fromY] = cityTile(player, row);
    March march{.id = ++campaign.lastId,
        .uid = player.uid,
        .fromX = fromX,
        .fromY = fromY,
        .type = int(order["type"].num()),
        .x = int(order["toPosX"].num()),
        .y = row,
        .goTime = now(),
        .hero = int(order["heroCode"].num()),
        .exploreLevel = int(std::clamp<int64_t>(order["exploreNum"].num(1), 1, deepest(player)))};
    demand(isPlace(march.x, march.y), "There is no such tile");
    const MapObject place = placeAt(player, march.x, march.y);
    const Errand* errand = Errands::find(place.type, march.type);
    // Free land has no type but can still have an errand, that of settling. A tile with neither is
    // empty, while a known place without an errand refuses this kind of march.
    demand(place.type || errand, NOTHING_THERE);
    demand(errand, Refusal::Locked);
    // Calling and joining a rally share one type of march, and only the order's state tells them
    // apart. Who joins goes to an ally, so the side of the errand itself doesn't hold for him.
    const bool callsRally = march.type == Type::joinRally && order["state"].view() == "mass";
    const bool joinsRally = march.type == Type::joinRally && !callsRally;  // at its leader's
    demandAccess(player, march, place, joinsRally ? Errand::allies : errand->side);
    march.place = place.type;
    march.size = place.size;
    // Strongholds may change hands on the way. With the holder left out here, arrive accepts them
    // whoever holds them.
    if (!strongholdAt(march.x, march.y)) march.target = place.uid;  // whoever holds those
    demand(int(campaign.marches.size()) < mostMarches(player), ALL_OUT);

    const ObjectKind& kind = objectKind(place.type);
    if (march.type != Type::scout) {
        muster(player, march, read<Counts>(Value::parse(order["army"].view())));
    } else if (!kind.visit) {
        // Scouts take neither hero nor soldiers. They cost food, except to places that ask for
        // energy instead.
        player.pay({.food = scoutingCost(place)});
        player.push(Push::stocks, {{"resource", player.stocks()}});
    }
    if (const int energy = march.type == Type::scout ? kind.visit : march.type == Type::attack ? kind.attack : 0)
        payEnergy(player, energy);
    // The errand's own conditions, such as a free field or a visit left today, can still refuse
    // the march here, before it is stored.
    if (errand->begin) errand->begin(player, march, place);
    if (errand->side == Errand::others && !joinsRally && !place.uid.empty()) endShield(player);

    // Comes after muster, since the soldiers and their hero decide the speed.
    march.arriveTime = march.goTime + travelTime(player, march);
    // Marches of a rally are handed over to it; only the others are stored and told here.
    if (callsRally) {
        callRally(player, campaign, march, order["massLastTime"].num());
    } else if (march.type == Type::joinRally) {
        joinRally(player, campaign, march, order["massActionId"].num());
    } else {
        campaign.marches[march.id] = march;
        player.push(Push::march, record(march));
    }
}
static const Command order(Push::setOut, setOut);

// --- What happens at the target

int64_t soldiersOf(const March& march) {
    int64_t sum = 0;
    for (auto& [code, num] : march.army) sum += num;
    return sum;
}

static double speedOf(const Player& player, const March& march) {  // a second
    return gathering::hourly(march.code, player.castleLevel(), buffsOf(player, march)) / 3600;
}

// The rarer the resource, the less of it they can carry.
static void startGathering(const Player& player, March& march, int64_t amount) {
    // Needs march.code, by which weight and speed are found. A load of 1000 at weight 4 gives room
    // for 250; if the field holds only 150, that is the room. It counts from the arrival and not
    // from now, so a late call loses nothing.
    march.state = "work";
    march.gathering = {.room = std::min(loadOf(player, march) / gathering::weightOf(march.code), amount),
        .since = march.arriveTime,
        .speed = speedOf(player, march)};
    march.workEndTime = march.gathering.end();
}

// To be called when bonuses have changed. What has been gathered at the old speed is kept as the
// new start, and only the rest runs at the new one: with 100 of 300 done, a rise from 1 to 2 a
// second leaves 100 seconds instead of 200.
void keepPace(Player& player) {
    for (auto& [id, march] : campaignOf(player).marches) {
        if (march.state != "work" || isAtSite(march)) continue;
        const double speed = speedOf(player, march);
        if (speed == march.gathering.speed) continue;
        march.gathering = {march.gathering.room, march.gathering.by(now()), now(), speed};
        march.workEndTime = march.gathering.end();
        player.push(Push::march, record(march));
    }
}

static void arrive(Player& player, Campaign& campaign, March& march) {
    // If the city hasn't moved, the way back takes as long as the way there did.
    const int64_t travel = march.homeX < 0 ? march.arriveTime - march.goTime : travelTime(player, march);
    const MapObject place = placeAt(player, march.x, march.y);
    // The target must still have the owner it had when they set out. If a field has been taken or
    // a castle is gone, there is no errand for them, and they are told that they turned back.
    const bool isAsKnown = place.uid == march.target || strongholdAt(march.x, march.y);
    const Errand* errand = isAsKnown ? Errands::find(place.type, march.type) : nullptr;
    march.preSpeedUpTime = 0;
    const bool hasFound = errand && errand->arrive && errand->arrive(player, campaign, march, place);
    if (!hasFound) tellTurnedBack(player, march, place);
    // An errand that keeps them there has set another state, such as "work" or "camp". Who is
    // still on "go" has nothing more to do and returns, after the time of a fight if there was
    // one.
    if (march.state != "go") return;
    goHome(march, march.arriveTime + (march.resultState ? FIGHT : 0), travel);
    // Nobody is left to walk home, so advance ends the march at once.
    if (march.resultState == fallen) march.state = "del";
}

static bool makeCamp(Player& player, Campaign&, March& march, const MapObject&) {
    // No end is set, and advance has no step for this state: they stay until they are called home.
    march.state = "camp";
    deliver(player, "mailOccupy",
        {{"x", march.x}, {"y", shownRow(march.y)}, {"toSid", mapOf(march.y)}, {"name", player.name},
            {"guildShortName", shortNameOf(player.uid)}, {"lv", player.castleLevel()}, {"army", toValue(march.army)},
            {"hero", leader(march)}});
    return true;
}

static void demandFreeField(Player& player, const March&, const MapObject& field) {
    demand(field.uid.empty(), Refusal::AtWork);
    // Nothing an hour means that his castle is too low for this resource.
    demand(gathering::usualHourly(field.code, player.castleLevel()) > 0, Refusal::Locked);
}
static bool gather(Player& player, Campaign&, March& march, const MapObject& field) {
    // Must come before startGathering, which reads it.
    march.code = field.code;
    startGathering(player, march, field.amount);
    return true;
}

static bool beatGuards(const Player& player, const March& march, int level) {
    // Each level is fought with the full army of the march; losses aren't carried from one to the
    // next. The table has strength in tenths.
    Battle battle{.attackers = hostOf(player, march.army, march.hero),
        .defenders = {.strength = config::tempExplore[level].battle / 10.0}};
    return battle.fight();
}

// Who is weaker than the guards of a level gets no deeper.
static bool explore(Player& player, Campaign&, March& march, const MapObject&) {
    // All levels are decided on arrival, and only their times are added up. If 3 were ordered and
    // the guards of 3 are too strong, exploreLevel becomes 2 and the work ends after the times of
    // 1 and 2. If even the first is lost, they turn back.
    int level = 0;
    march.workEndTime = march.arriveTime;
    while (level < march.exploreLevel && beatGuards(player, march, level + 1))
        march.workEndTime += config::tempExplore[++level].time * 1000;
    march.exploreLevel = level;
    if (!level) return false;
    march.state = "explore";
    return true;
}

static void demandPlaces(Player& player, const March& march, const MapObject&) {
    constexpr Refusal NO_PLACES{-9205};
    demand(canTakeIn(player, findLord(march.target).value_or(Lord{}), soldiersOf(march)), NO_PLACES);
}
static bool reinforce(Player&, Campaign&, March& march, const MapObject&) {
    // Asked again on arrival, since either may have left the alliance while they were on the way.
    if (!areAllies(march.uid, march.target)) return false;
    march.state = "aid";
    return true;
}

static const Errands peaceful({{0, Type::settle, Errand::anyone, makeCamp},
    {MapObject::resource, Type::gather, Errand::anyone, gather, demandFreeField},
    {MapObject::ruins, Type::explore, Errand::anyone, explore},
    {MapObject::castle, Type::reinforce, Errand::allies, reinforce, demandPlaces}});

// Only loads the march; the city gets it in comeHome. The quests count it from here on, though.
void takeAlong(Player& player, March& march, int64_t load, int level) {
    march.income[march.code] = load;
    deliver(player, "mailGather",
        {{"x", march.x}, {"y", march.y}, {"lv", level}, {"resource", byName({{march.code, load}})},
            {"item", Value::map({})}});
    player.did(Deed::Gather, march.code, load);
    findSoulStones(player, load);
}

// The levels of the ruins that they have left behind; who is called back early keeps what these held.
static int exploredBy(const March& march, int64_t time) {
    // Walks through the same times as explore. If levels 1 and 2 take 60 and 120 seconds, who is
    // called after 100 has finished 1, because the second ends only at 180.
    int level = 0;
    for (int64_t end = march.arriveTime; level < march.exploreLevel; ++level)
        if ((end += config::tempExplore[level + 1].time * 1000) > time) break;
    return level;
}

// time is when the work ended, which may be earlier than now. Camps and aid bring nothing and just
// go home.
static void finishWork(Player& player, Campaign& campaign, March& march, int64_t time) {
    const int64_t travel = travelTime(player, march);
    if (isAtSite(march)) {
        leaveSite(player, march, time);
    } else if (march.state == "work") {
        const int64_t load = march.gathering.by(time);
        // Must be asked before the load is added to taken: a field that this empties would be gone
        // from the map, and its level with it.
        const auto field = objectAt(player, march.x, march.y);
        campaign.taken[tileKey(march.x, march.y)] += load;
        takeAlong(player, march, load, field ? field->lv : 1);
    } else if (const int level = march.state == "explore" ? exploredBy(march, time) : 0) {
        constexpr int64_t EXP = 20;                     // a level
        constexpr int PURSE = 200364, SELDOM = 10'000;  // it takes so many seconds in the ruins to find one
        // The purse is drawn apart from the other goods, so it is taken out of the list first.
        std::vector<int> found(config::tempExplore[level].screen.begin(), config::tempExplore[level].screen.end());
        std::erase(found, PURSE);
        Counts goods;
        // One thing, and one more for every three levels: level 7 brings 3. The march's id chooses
        // where in the list they begin.
        for (int i = 0; i < 1 + level / 3; ++i) ++goods[found[size_t(march.id + i) % found.size()]];
        // The longer they stay, the likelier: 1800 seconds give 18 in 100.
        if (below(SELDOM) < (time - march.arriveTime) / SECOND) ++goods[PURSE];
        const Value told = journeyReport(player, march, soldiersOf(march), goods);
        const int64_t exp = player.gainExp(EXP * level);
        // Whether it is his first win has to be told before the record is raised in the next step.
        deliver(player, "mailExplore",
            join(told, {{"exploreId", level}, {"exp", exp}, {"isFirstWin", int(level > deepestRuins(player))}}));
        deepestRuins(player) = std::max(deepestRuins(player), level);
        player.did(Deed::Ruins);
    }
    goHome(march, time, travel);
}

// Gives back soldiers, hero and load. A march that ended as "del" keeps that state, by which the
// client can tell it from a return.
static void comeHome(Player& player, March& march) {
    if (march.state == "back") march.state = "returned";
    for (auto& [code, num] : march.army) player.army[code] += num;
    if (auto hero = player.heros.find(march.hero); hero != player.heros.end()) hero->second.status = 0;
    for (auto& [code, num] : march.income)
        if (auto* each = findGain(&Resource::field, code)) player.*each->amount += num;
    player.push(Push::stocks, {{"resource", player.stocks()}});
}

static bool isOver(const March& march) { return march.state == "returned" || march.state == "del"; }

// Whether anything has changed for it.
static bool workOnSite(Player& player, Campaign& campaign, March& march) {
    const auto end = workEndOf(march);
    // An end of 0 is open. As long as the work lasts, only a changed end counts as news, so that
    // the client isn't told the same thing again.
    if (end && (*end == 0 || *end > now())) return std::exchange(march.workEndTime, *end) != *end;
    // An end in the past is used as it is, one still ahead is cut to now, and without one the work
    // ends now.
    const int64_t known = end ? *end : march.workEndTime;
    finishWork(player, campaign, march, known ? std::min(known, now()) : now());
    return true;
}

// Takes one step and says whether another may follow; false means that nothing is due or that the
// march is over.
static bool advance(Player& player, Campaign& campaign, March& march) {
    const bool works = march.state == "work" || march.state == "explore";
    if (march.rally && march.state != "back") return false;  // it goes with the others
    if (isAtSite(march)) {
        if (!workOnSite(player, campaign, march)) return false;
    } else if (march.state == "go" && march.arriveTime <= now()) arrive(player, campaign, march);
    else if (march.state == "aid" && !areAllies(march.uid, march.target)) finishWork(player, campaign, march, now());
    else if (works && march.workEndTime <= now()) finishWork(player, campaign, march, march.workEndTime);
    else if (march.state == "back" && march.backTime <= now()) comeHome(player, march);
    else return false;
    // It never gets to "back", so this is where its hero becomes free again.
    if (march.state == "del") comeHome(player, march);  // the hero alone
    player.push(Push::march, record(march));
    return !isOver(march);
}

// ---

// What was taken from fields grows back, hour by hour.
static void regrow(Campaign& campaign) {
    // Of each field, an hour. Only whole hours count and the rest is kept for later: after two and
    // a half hours 10000 grows back, and regrown moves on by two hours.
    constexpr int64_t GROWS = 5000;
    if (!campaign.regrown) campaign.regrown = now();
    const int64_t hours = (now() - campaign.regrown) / HOUR;
    if (hours <= 0) return;
    campaign.regrown += hours * HOUR;
    for (auto& [tile, amount] : campaign.taken) amount -= hours * GROWS;
    std::erase_if(campaign.taken, [](auto& each) { return each.second <= 0; });
}

// Names the times at which something may be due, for the player's own marches and for the raids on
// him.
void tellArrivals(const Player& player, Next& next) {
    const Campaign& campaign = campaignOf(player);
    for (auto* marches : {&campaign.marches, &campaign.raids})
        for (auto& [id, march] : *marches)
            for (int64_t time : {march.goTime, march.arriveTime, march.workEndTime, march.backTime}) next.meet(time);
    next.meet(campaign.nextRaid);
    next.meet(nextWaveTime(player));
}

// Returns whether something has happened, judged by new pushes or a changed time for the next
// raid. A step that changes a march must therefore push it, or its change goes unnoticed here.
bool advanceMarches(Player& player) {
    showMap(player, SECOND);
    Campaign& campaign = campaignOf(player);
    regrow(campaign);
    for (auto& [tile, again] : campaign.fallen)  // whom his scouts tracked down doesn't come again
        if (again <= now() + ABSENCE) campaign.tracked.erase(tile);
    const size_t pushed = player.pushes.size();
    const int64_t nextRaid = campaign.nextRaid;
    // After a long absence a march can arrive, work and return in one call. Nothing may be erased
    // from the map while this runs; those that are over go afterwards.
    for (auto& [id, march] : campaign.marches)
        while (advance(player, campaign, march)) {
        }
    advanceRaids(player, campaign);
    if (player.pushes.size() == pushed && campaign.nextRaid == nextRaid) return false;
    std::erase_if(campaign.marches, [](auto& each) { return isOver(each.second); });
    for (auto* ends : {&campaign.fallen, &campaign.burning, &campaign.weak, &campaign.chased})
        std::erase_if(*ends, [](auto& each) { return each.second <= now(); });
    return true;
}

// Changes the common map into what this player sees, so the order counts: what others hold is
// settled first, then what is left in the fields, and last his own troops, whose uid would
// otherwise be cleared with the rest.
void leaveMarks(const Player& player, std::vector<MapObject>& objects) {
    const Campaign& campaign = campaignOf(player);
    std::erase_if(objects, [&](auto& each) {
        auto fallen = campaign.fallen.find(each.key());
        // The noted time is when it comes back. It is hidden only within ABSENCE before that; if
        // the time lies further ahead, it still stands there.
        return fallen != campaign.fallen.end() && fallen->second > now() && fallen->second <= now() + ABSENCE;
    });
    for (auto& object : objects)
        if (auto burning = campaign.burning.find(object.key()); burning != campaign.burning.end())
            object.stateFire = burning->second > now();
    // Other lords stay away from where he has beaten them, and from where his troops work or will.
    for (auto& object : objects) {
        if (!isVisited(object)) continue;
        // A march without a target's uid set out for a place that nobody held, and so claims it.
        const bool isHis = std::ranges::any_of(campaign.marches, [&](auto& each) {
            return each.second.x == object.x && each.second.y == object.y && each.second.target.empty();
        });
        if (isHis || campaign.chased.contains(object.key())) object.uid.clear();
    }
    // Has to follow the clearing: a field without its visitor remains a field, but a camp without
    // its lord is nothing.
    std::erase_if(objects, [](auto& each) { return each.type == MapObject::camp && each.uid.empty(); });
    // The map gives a field in full each time; what was carried off is known only to the campaign.
    for (auto& object : objects)
        if (auto taken = campaign.taken.find(object.key()); taken != campaign.taken.end())
            object.amount -= taken->second;
    std::erase_if(objects, [](auto& each) { return each.type == MapObject::resource && each.amount <= 0; });
    for (auto& [id, march] : campaign.marches) {
        if (march.state == "camp")
            objects.push_back({.id = id, .x = march.x, .y = march.y, .type = MapObject::camp, .name = player.name});
        if (isAtSite(march) || (march.state != "work" && march.state != "explore" && march.state != "camp")) continue;
        for (auto& object : objects)
            if (object.x == march.x && object.y == march.y) {
                object.uid = player.uid;
                object.army = toValue(march.army).json();
                object.hero = leader(march).json();
            }
    }
}

static const Message scouting("World_Souct", [](Player& player, const Value& content) -> Value {
    const int x = int(content["toPosX"].num()), y = rowOf(content, "toPosY");
    // Answers what scouting would cost before any scouts leave: food for strongholds and lords,
    // visits left for landmarks.
    if (const auto place = strongholdAt(x, y)) return {{"food", scoutingCost(objectOf(*place))}};
    const auto target = objectAt(player, x, y);
    demand(target && Errands::find(target->type, Type::scout), NOTHING_THERE);
    if (objectKind(target->type).visit) return visitsLeft(player, target->type);
    const Lord lord = findLord(target->uid).value_or(Lord{});
    return {{"name", target->name}, {"guildShortName", target->guildShortName}, {"image", lord.image},
        {"head", lord.head}, {"food", scoutingCost(*target)}};
});

static const Sight collection("World_Get_Resource_Collection_Info", [](Player& player, const Value& content) -> Value {
    const int key = int(content["mapId"].num());
    const auto field = objectAt(player, key % worldWidth, key / worldWidth);
    demand(field && field->type == MapObject::resource, NOTHING_THERE);
    for (auto& [id, march] : campaignOf(player).marches)
        if (march.state == "work" && tileKey(march.x, march.y) == key)
            return {{"currentAmount", field->amount - march.gathering.by(now())}, {"speed", march.gathering.speed},
                {"gatherMax", march.gathering.room}};
    return {{"currentAmount", field->amount}, {"speed", 0}};
});

// By their slots, of which the city's overview shows each.
static const Message slots("CS_ARMY_GO_OUT", [](Player& player, const Value&) -> Value {
    std::map<size_t, Value> bySlot;
    // size() is read before the insertion, which numbers the slots 0, 1, 2 in the order of the
    // marches' ids.
    for (auto& [id, march] : campaignOf(player).marches) bySlot.emplace(bySlot.size(), record(march));
    return {{"actionList", toValue(bySlot)}};
});

// --- Orders on the way

static Value leftOf(const Player& player) { return {{"gold", player.gold}, {"tools", player.toolList()}}; }

// The common frame of orders to one march: find it, act, tell the client. If act refuses, nothing
// is pushed.
static Value change(Player& player, const Value& content, const std::function<void(Campaign&, March&)>& act) {
    Campaign& campaign = campaignOf(player);
    auto march = campaign.marches.find(content["actionId"].num());
    demand(march != campaign.marches.end(), Refusal::Gone);
    act(campaign, march->second);
    player.push(Push::march, record(march->second));
    return leftOf(player);
}

static void payItem(Player& player, const Value& content, std::string_view kind) {
    const int code = int(content["code"].num());
    auto* item = config::tempGoods.find(code);
    // The kind must match, or any item could stand in for a recall or a hurry.
    demand(item && item->useType == kind, "That item is for something else");
    if (content["isPurchaseAndUse"].num()) player.payGold(item->price);
    else player.payTool(code);
}

static const Message callHome("World_Go_Home", [](Player& player, const Value& content) -> Value {
    if (sendAidHome(player, content["actionId"].num())) return {};
    return change(player, content, [&](Campaign& campaign, March& march) {
        static constexpr std::string_view STAYS[] = {"work", "explore", "camp", "aid", "occupy"};
        demand(std::ranges::count(STAYS, march.state) > 0 || isAtSite(march), Refusal::NotYet);
        // Ends the work as of now, so they bring what they have gathered or explored so far.
        finishWork(player, campaign, march, now());
    });
});

static const Message recall("World_Recall", [](Player& player, const Value& content) -> Value {
    constexpr int RALLY_HORN = 200006;
    payItem(player, content, "recall");
    const bool isOfRally = leaveRally(player, content["actionId"].num());
    // The horn is for rallies and nothing else is: either mismatch is refused.
    demand(isOfRally == (content["code"].num() == RALLY_HORN), "That item is for something else");
    if (isOfRally) return leftOf(player);
    return change(player, content, [&](Campaign&, March& march) {
        demand(march.state == "go", Refusal::NotYet);
        // Out at 0, due at 100 and called back at 30, they count as having left the target at 2 *
        // 30 - 100 = -40. With 100 for the way they are home at 60, 30 after the call.
        turnBack(march);
    });
});

static const Message hurry("World_SpeedUp", [](Player& player, const Value& content) -> Value {
    if (hurryRally(player, content["actionId"].num(), config::tempGoods[int(content["code"].num())].para.amount)) {
        payItem(player, content, "march");
        return leftOf(player);
    }
    return change(player, content, [&](Campaign&, March& march) {
        demand(march.state == "go" || march.state == "back", Refusal::NotYet);
        payItem(player, content, "march");
        int64_t& end = march.state == "go" ? march.arriveTime : march.backTime;
        march.preSpeedUpTime = end;
        // Takes off a share of what is left of the way, in percent: with 60 minutes to go, an item
        // of 50 leaves 30. The old end was kept just before, for the client to compare.
        end -= (end - now()) * config::tempGoods[int(content["code"].num())].para.amount / 100;
    });
});

void tellNewHome(Player& player, int x, int row) {
    for (auto& [id, march] : campaignOf(player).marches) {
        // A move on one map doesn't concern troops that started from the other.
        if (isOnField(march.fromY) != isOnField(row)) continue;
        march.homeX = x, march.homeY = row;
        if (march.state == "go") continue;  // they keep to their road; only the one back leads there
        march.fromX = x, march.fromY = row;
        if (march.rally != id) player.push(Push::march, record(march));  // a rally tells it with its members
    }
}

// Takes no travel time: soldiers and loads are in the city at once. With fromField only marches to
// the battlefield are brought back.
void bringAllHome(Player& player, bool fromField) {
    Campaign& campaign = campaignOf(player);
    auto comes = [fromField](auto& each) { return !fromField || isOnField(each.second.y); };
    for (auto& each : campaign.marches) {
        auto& march = each.second;
        if (!comes(each)) continue;
        // Must come before comeHome, which pays out only what finishWork has loaded.
        if (march.state == "work" || march.state == "explore" || isAtSite(march))
            finishWork(player, campaign, march, now());
        comeHome(player, march);
        // Also for those who were still on their way out, since comeHome changes only "back".
        march.state = "returned";
        if (fromField) player.push(Push::march, record(march));
    }
    std::erase_if(campaign.marches, comes);
}

}  // namespace server
