/*
 * Lets alliances found fortresses, fields and snowmen on the map, and has armies build, guard,
 * repair, tear down, gather from and explore them. They are entries of realm().sites, each with
 * its durability as of a stored moment; the present value is worked out from its state and the
 * soldiers there. An arriving march goes through the table of errands to work() or besiege(),
 * joins a site by enter() and goes by leaveSite(). Both settle the durability with catchUp()
 * before they change who is there. The beat finishes work that is due, sends helpers and removes
 * old snowmen.
 */
#include "server/alliance/territory.h"

#include "model/buff.h"
#include "model/goods.h"
#include "model/territory.h"
#include "rules/gathering.h"
#include "server/activity/activities.h"
#include "server/alliance/alliance.h"
#include "server/alliance/tech.h"
#include "server/army/host.h"
#include "server/kingdom/kingdoms.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/errands.h"
#include "tables/bonuses.h"
#include "tables/realm.h"
#include "tables/resources.h"
#include "tables/war.h"

namespace server {

namespace {
// Gathered shares the number 3 with Ruined: at a field it means that somebody gathers, at a
// fortress that it lies in ruins, so whoever reads a 3 must know the kind of site. The order
// matters too, as tests like state > Rising mean that it has been built once, and both IDLE and
// the LISTS in record() are indexed by state.
enum State { Begun, Rising, Finished, Ruined, Repaired, Guarded, Falling, Gathered = 3 };
// Indexed by the state in which the last troops leave: Rising falls back to Begun and Repaired to
// Ruined, while a fortress whose destroyers leave early is Finished again. The durability stays as
// it was. Entry 3 is meant for ruins, so leaveSite() treats a gathered field separately.
constexpr int IDLE[] = {Begun, Begun, Finished, Ruined, Ruined, Finished, Finished};  // once nobody is there
constexpr int64_t EXPLORATION = 600 * SECOND;
constexpr int FIELD_AMOUNT = 5'000'000;
constexpr int LAND = TerritoryProxy::affectRange / 2;  // tiles around a fortress that are its alliance's

constexpr Refusal NO_ROOM{108732};
}  // namespace

static bool isFortress(const Site& site) { return site.code == territory::FORTRESS; }
static bool isSnowman(const Site& site) { return site.code == territory::SNOWMAN; }
static bool isField(const Site& site) { return territory::isField(site.code); }
static int64_t mostHp(const Site& site) { return isFortress(site) ? 180'000 : 5'000; }

static int64_t soldiersAt(const Site& site) {
    int64_t sum = 0;
    for (auto& each : site.troops)
        for (auto& [code, num] : each.army) sum += num;
    return sum;
}

// --- Building, repairing and tearing down: the more soldiers, the faster

static double pace(const Site& site) {  // durability in a second
    // The size of the building cancels out: 10,000 soldiers take 3,000,000 / 10,000 = 300 seconds
    // for all of a fortress, at 600 points a second, and just as long for all of a field or
    // snowman, at about 16.7.
    constexpr double WORK = 3'000'000;  // seconds that one soldier would take for all of it
    const double each = double(soldiersAt(site)) * double(mostHp(site)) / WORK;
    // In the other states soldiers may be present, as guards, gatherers or explorers, without
    // changing the durability.
    return site.state == Rising || site.state == Repaired ? each : site.state == Falling ? -each : 0;
}

static double within(const Site& site, double hp) { return std::clamp(hp, 0.0, double(mostHp(site))); }

// Works from the stored hp and time and writes neither. When the work is over but finish() hasn't
// run yet, the elapsed time goes past its end, and the clamp keeps the result between 0 and the
// full durability.
static int64_t hpNow(const Site& site) {
    return int64_t(within(site, double(site.hp) + pace(site) * double(now() - site.time) / SECOND));
}

static int64_t endOf(const Site& site) {  // of the work on it; 0 when there is none
    const double speed = pace(site);
    if (speed == 0) return 0;
    // A new fortress has 30,000 of 180,000 points, so 10,000 soldiers at 600 a second need 250
    // seconds for the other 150,000. When it is torn down both left and speed are negative, so the
    // quotient is positive again.
    const double left = (speed > 0 ? double(mostHp(site)) : 0) - within(site, double(site.hp));
    // The cast cuts off a fraction; the 1 makes up for it, so that the end isn't reported a moment
    // too early.
    return site.time + int64_t(left / speed * SECOND) + 1;
}

// Before its troops change: from here on it goes at another pace.
static void catchUp(Site& site) {
    // Must come before time is set: hpNow() measures from the old time, and would otherwise find
    // that none has passed and lose the progress.
    site.hp = hpNow(site);
    site.time = now();
}

// True only for the call that completes the work, since the new state has no pace and endOf() then
// gives 0. The durability is settled while the old state and troops still set the pace; only then
// are all troops dismissed.
static bool finish(Site& site) {
    const int64_t end = endOf(site);
    if (!end || end > now()) return false;
    catchUp(site);
    site.state = site.state == Falling ? Ruined : Finished;
    site.troops.clear();
    return true;
}

// The first fitting fortress ends the search, so several in reach don't add up. Reach is a square
// of LAND tiles to each side. One that is being torn down still helps until it is ruined, as
// Falling passes the test.
Buffs fortressBuffs(const Player& player) {
    const int alliance = allianceIdOf(player.uid);
    for (auto& [id, site] : realm().sites)
        if (alliance && site.alliance == alliance && isFortress(site) && site.state >= Finished &&
            site.state != Ruined && site.state != Repaired && std::abs(site.x - player.x) <= LAND &&
            std::abs(site.y - player.y) <= LAND)
            return {{buff::troopAttack, 0.05}, {buff::protectedShare, 0.05}, {buff::resourceOutput, 0.05},
                {buff::gatheringSpeed, 0.1}};
    return {};
}

// --- Fields

static int resourceOf(const Site& site) { return resource::food.field + site.code - territory::FARM; }

// By each march, in a second; with the bonus that alliances' fields give.
static double yieldOf(const Player& player, const March& march) {
    constexpr double BONUS = 1.15;
    // Reads march.code, which therefore has to be set to the resource beforehand. An hourly 3,600
    // becomes 1 a second, and 1.15 with the bonus.
    return gathering::hourly(march.code, player.castleLevel(), buffsOf(player, march)) / 3600 * BONUS;
}

static double speedOf(const Site& site, std::string_view uid = {}) {  // of all, or of one lord's troops
    double speed = 0;
    for (auto& each : site.troops)
        if (site.state == Gathered && (uid.empty() || uid == each.uid)) speed += each.speed;
    return speed;
}

// The stored amount shrinks only when gatherers leave. What they have collected so far is taken
// off here: with 5,000,000 stored and two armies at 1,000 and 500, it gives 4,998,500.
static int64_t amountNow(const Site& site) {
    double taken = 0;
    for (auto& each : site.troops) taken += each.gathered(now());
    return isField(site) && site.state == Gathered ? site.amount - int64_t(taken) : site.amount;
}

void addFirstSites(Realm& fresh) {
    constexpr struct {
        int alliance, code, x, y, state;
    } ROWS[] = {{11, territory::FORTRESS, 402, 397, Guarded}, {11, territory::FARM, 387, 393, Finished},
        {12, territory::FORTRESS, 362, 406, Guarded}, {12, territory::IRON_MINE, 372, 411, Finished}};
    snowballsOf(fresh.alliances[11 + firstOf(IDS)]) = 41'800;
    for (auto& row : ROWS) {
        // The size is read before the new entry exists, so the first site gets firstOf(IDS) + 1,
        // the next one + 2, and so on.
        const int id = firstOf(IDS) + int(fresh.sites.size()) + 1, alliance = row.alliance + firstOf(IDS);
        const auto [x, y] = roomFor(row.x, row.y);
        Site& site = fresh.sites[id] = {.id = id, .alliance = alliance, .code = row.code, .x = x, .y = y};
        site.number = isFortress(site);
        site.state = row.state;
        site.hp = mostHp(site);
        site.amount = isField(site) ? FIELD_AMOUNT : 0;
        site.time = now();
        // Guarded fortresses start with a part of the army of each member whose role is at most 2.
        // The 0 stands in place of a march's id, as these troops didn't come by one.
        for (auto& [uid, member] : fresh.alliances[alliance].members)
            if (row.state == Guarded && member.role <= 2)
                site.troops.push_back({uid, hostOf(fresh.lords[uid], 0.2).fighters[0].army, 0, now()});
    }
}

// --- As the client reads it

static int typeOf(int code) {
    return code == territory::FORTRESS  ? MapObject::fortress
           : code == territory::SNOWMAN ? MapObject::allianceBuilding
                                        : MapObject::mine;
}

static MapObject objectOf(const Site& site) {
    auto found = realm().alliances.find(site.alliance);
    // Stands in for an alliance that can't be found, so that the reference below has something
    // lasting to refer to and the names come out as those of a default Alliance.
    static const Alliance none;
    const Alliance& owner = found == realm().alliances.end() ? none : found->second;
    return {.id = tileKey(site.x, site.y),
        .x = site.x,
        .y = site.y,
        .size = objectKind(typeOf(site.code)).size,
        .code = site.code,
        .uid = std::to_string(site.id),
        .type = typeOf(site.code),
        .name = owner.name,
        .guildShortName = owner.shortName,
        .guildId = site.alliance,
        .state = site.state,
        .serialNum = site.number};
}

// The list is made anew from the realm's sites at each call, so founding or erasing a site needs
// no further registration here.
static const Standing buildings([](int, int, int) {
    std::vector<MapObject> objects;
    for (auto& [id, site] : realm().sites) objects.push_back(objectOf(site));
    return objects;
});

static Value armiesOf(const Site& site) {
    std::vector<Value> list;
    for (auto& each : site.troops) {
        // Troops whose lord can't be found are still listed, with the fields of an empty Lord.
        const Lord lord = findLord(each.uid).value_or(Lord{});
        list.push_back({{"uid", each.uid}, {"userName", lord.name}, {"userImage", lord.image}, {"userHead", lord.head},
            {"army", toValue(each.army)}});
    }
    return Value::list(list);
}

static Value record(const Site& site) {
    constexpr int64_t ROOM = 100'000;
    Value record{{"castleId", site.id}, {"code", site.code}, {"guildId", site.alliance},
        {"guildShortName", objectOf(site).guildShortName}, {"serialNum", site.number}, {"castleName", "UNKNOWN"},
        {"state", site.state}, {"completeTime", endOf(site)}, {"posX", site.x}, {"posY", site.y},
        {"type", typeOf(site.code)}, {"hp", hpNow(site)}, {"maxHp", mostHp(site)}, {"armyLimit", ROOM},
        {"currentAmount", amountNow(site)}};
    // One name for each state from 0 to 6; an empty one adds nothing. The same armies also go into
    // armyList in every state, which is the only list for gatherers. A new state needs an entry
    // here.
    static constexpr const char* LISTS[] = {"", "buildArmy", "", "", "repairArmy", "guardArmy", "destroyArmy"};
    const Value armies = armiesOf(site);
    if (*LISTS[site.state]) record = record.with(LISTS[site.state], armies);
    return record.with("armyList", armies);
}

static void tell(Player& player, const Site& site) {
    const Value object = told(objectOf(site));
    if (isFortress(site)) player.push(Push::fortress, {{"guildCastleInfo", object}});
    else
        player.push(
            Push::allianceSite, {{site.code == territory::SNOWMAN ? "guildSnowmanInfo" : "guildMineInfo", object}});
}

// Refuses an id that no site has, so callers may use the reference without a check.
static Site& siteWith(const Value& id) {
    auto found = realm().sites.find(int(toNumber(id.text())));
    demand(found != realm().sites.end(), Refusal::Gone);
    return found->second;
}
static Site* siteAt(int x, int y) {
    for (auto& [id, site] : realm().sites)
        if (site.x == x && site.y == y) return &site;
    return nullptr;
}

// Gives the first site that fits, or an empty Value when there is none or the player has no
// alliance. Callers test for that and choose their own reply.
static Value ownRecord(const Player& player, const std::function<bool(const Site&)>& fits) {
    const int alliance = allianceIdOf(player.uid);
    for (auto& [id, site] : realm().sites)
        if (alliance && site.alliance == alliance && fits(site)) return record(site);
    return {};
}

static const Message fortresses("Get_Fortress", [](Player&, const Value&) -> Value {
    // One flat list without keys: the values of one fortress follow those of another, each in the
    // order of Fortress::fieldNames(). That order is therefore part of the message.
    std::vector<Value> list;
    for (auto& [id, site] : realm().sites) {
        if (!isFortress(site)) continue;
        const Value values = record(site);
        for (auto name : Fortress::fieldNames()) list.push_back(values[name]);
    }
    return {{"info", Value::list(list)}};
});
static const Message mine("Get_Mine", [](Player& player, const Value&) -> Value {
    const Value found = ownRecord(player, isField);
    return {{"guildMine", found ? found : Value::map({})}};
});
static const Message snowman("GET_UNION_SNOWMAN", [](Player& player, const Value&) -> Value {
    const Value reply{{"guildSnowmanOpen", 0}}, found = ownRecord(player, isSnowman);
    return found ? reply.with("guildSnowman", found) : reply;
});

static const Sight fortressInfo("Get_Fortress_Info", [](Player&, const Value& content) -> Value {
    return {{"info", record(siteWith(content["castleId"]))}};
});
static Value armyInfo(Player&, const Value& content) { return {{"mine", record(siteWith(content["mineId"]))}}; }
static const Sight mineArmy("Get_Mine_Army", armyInfo), snowmanArmy("GET_GUILD_BUILD_ARMY", armyInfo);
static const Sight snowmanInfo("WORLD_GET_SNOWMAN_INFO", [](Player&, const Value& content) -> Value {
    return {{"hp", hpNow(siteWith(content["id"]))}};
});

static const Sight mineInfo("World_Get_Mine_Info", [](Player& player, const Value& content) -> Value {
    const Site& site = siteWith(content["id"]);
    // While it is being built its durability counts, afterwards what is left in it and how fast
    // that goes.
    if (site.state <= Rising) return {{"hp", hpNow(site)}};
    return {{"currentAmount", amountNow(site)}, {"speed", speedOf(site)}, {"mySpeed", speedOf(site, player.uid)}};
});

// Its borders: the tiles at the ends of its rows and columns.
static const Sight borders("CS_GUILD_TERRITORY_MAP_INFO", [](Player&, const Value& content) -> Value {
    Value all = Value::map({});
    for (Value id : content["castleIds"]) {
        const Site& site = siteWith(id);
        std::vector<Value> tiles;
        auto add = [&](int x, int y) {
            if (isTile(x, y)) tiles.push_back({{"x", x}, {"y", y}});
        };
        // Walks all four sides at once: for each i one tile on the left and right columns and one
        // on the top and bottom rows. Tiles beyond the edge of the map are dropped by add().
        for (int i = -LAND; i <= LAND; ++i)
            for (int end : {-LAND, LAND}) add(site.x + end, site.y + i), add(site.x + i, site.y + end);
        all = all.with(id.text(), Value::list(tiles).json());
    }
    return {{"territoy", all}};
});

// --- The snowman

// Each winter alliances build a new one.
static const Event winter({.code = 90020,
    .days = 14,
    .pause = 0,
    .entry = {{"name", 109103}, {"icon", "limit_snow"}, {"iconbig", "snow"}, {"des1", 109121}, {"des4", 109121}}});

// Returns a reference into the player's record of the event, so that work() can count up through
// it.
static int& explorations(Player& player) {
    static const Part<int, Parts> made("made");
    return made(winter.record(player));
}

// Adds the marches still on their way, so that nobody sends more than he may make. On arrival
// work() counts the march as made and enter() changes its state from "go", so it isn't counted
// twice.
static int64_t explorationsBegun(Player& player) {
    return explorations(player) + std::ranges::count_if(campaignOf(player).marches, [](auto& each) {
        return each.second.type == Type::exploreSnowman && each.second.state == "go";
    });
}

static const Message explored("GET_SNOWMAN_EXPLORE_COUNT", [](Player& player, const Value&) -> Value {
    return {{"exploreCount", explorationsBegun(player)}};
});

// Who is still there finishes what he does.
static bool isMelting(const Site& site) {
    return isSnowman(site) && site.number < winter.round() && site.troops.empty();
}

void rollSnow(Alliance& alliance) {
    constexpr int64_t HELPING = 4;  // one of so many members
    const int64_t most = config::tempAllianceBuilding[AllianceBuildingRow::snowman].totalforce;
    int64_t& snowballs = snowballsOf(alliance);
    // Whole groups of four count: 30 members bring 7 times SNOWBALLS, 3 members none. The sum
    // stops at what a snowman costs, but the outer max keeps a store that is already above that
    // from being cut down.
    snowballs = std::max(
        snowballs, std::min(most, snowballs + int64_t(alliance.members.size()) / HELPING * territory::SNOWBALLS));
}

static const Message donate("GUILD_DONATION_SNOWMAN", [](Player& player, const Value& content) -> Value {
    enum { Item = 1, Food, Wood };
    Alliance& alliance = ownAlliance(player);
    int64_t& snowballs = snowballsOf(alliance);
    // Checked before anything is paid, so a full store costs the giver nothing. The last donation
    // may still carry the store past the limit, as a whole portion is added.
    demand(snowballs < config::tempAllianceBuilding[AllianceBuildingRow::snowman].totalforce, Refusal::Locked);
    switch (content["donationType"].num()) {
        case Item: player.payTool(goods::snowball); break;
        case Food: player.pay({.food = territory::DONATION}); break;
        case Wood: player.pay({.wood = territory::DONATION}); break;
        default: demand(false, "Nobody gives that");
    }
    snowballs += territory::SNOWBALLS;
    scoreOf(alliance) += territory::SNOWBALLS;
    return join(
        player.stocks(), {{"guildSnowmanValue", snowballs}, {"score", scoreOf(alliance)},
                             {"guildHonor", earnHonor(player, territory::SNOWBALLS)}, {"tools", player.toolList()}});
});

// --- To build

static int countSites(const Alliance& alliance, const std::function<bool(const Site&)>& fits) {
    return int(std::ranges::count_if(
        realm().sites, [&](auto& each) { return each.second.alliance == alliance.id && fits(each.second); }));
}

// Whether it has grown enough, and has none yet.
static bool isReadyFor(const Alliance& alliance, int code) {
    // A field needs a fortress that has been built, and no other field of the same alliance,
    // whatever its kind.
    if (territory::isField(code))
        return !countSites(alliance, isField) &&
               countSites(alliance, [](auto& site) { return isFortress(site) && site.state > Rising; });
    // The requirements grow with each fortress: an alliance that has one is measured by row 2 of
    // the table.
    const int number = countSites(alliance, isFortress) + 1;
    const bool isOfSnow = code == territory::SNOWMAN;
    // Comes before the table is read, so that number stays within MOST_FORTRESSES there.
    if (isOfSnow ? countSites(alliance, isSnowman) > 0 : number > territory::MOST_FORTRESSES) return false;
    auto& row = config::tempAllianceBuilding[isOfSnow ? int(AllianceBuildingRow::snowman) : number];
    // A snowman is paid with snowballs, so its row's totalforce is compared with the store instead
    // of the alliance's force.
    return int(alliance.members.size()) >= row.Persons &&
           (isOfSnow ? snowballsOf(alliance) : alliance.force()) >= row.totalforce &&
           levelsOf(alliance) >= row.skillnumber;
}

// Fortresses keep apart.
static bool hasRoom(const Player& player, int code, int x, int y) {
    // Too close means less than affectRange in both directions; enough distance in one of them
    // will do. Only fortresses are held apart, and fortresses of any alliance count.
    auto isClose = [&](auto& each) {
        return isFortress(each.second) && std::abs(each.second.x - x) < TerritoryProxy::affectRange &&
               std::abs(each.second.y - y) < TerritoryProxy::affectRange;
    };
    return (code != territory::FORTRESS || std::ranges::none_of(realm().sites, isClose)) && cityFits(player, x, y);
}

// Takes the lowest free one: with numbers 1 and 3 standing, the new one is 2. The row of
// requirements in isReadyFor() goes by the count instead.
static int freeNumber(const Alliance& alliance) {  // of a fortress: others may have been torn down
    int number = 1;
    while (countSites(alliance, [&](auto& site) { return isFortress(site) && site.number == number; })) ++number;
    return number;
}

static const Site& found(Player& player, Alliance& alliance, int code, int x, int y) {
    // A snowman carries the winter's round as its number, by which isMelting() and work() tell
    // this winter's from older ones.
    const int number = code == territory::FORTRESS  ? freeNumber(alliance)
                       : code == territory::SNOWMAN ? winter.round()
                                                    : 0;
    // One above the highest id in use, which rbegin() gives as the sites are ordered by id.
    const int id = (realm().sites.empty() ? firstOf(IDS) : realm().sites.rbegin()->first) + 1;
    Site& site =
        realm().sites[id] = {.id = id, .alliance = alliance.id, .code = code, .x = x, .y = y, .number = number};
    // Work starts from a sixth: 30,000 for a fortress, 833 for the others.
    site.hp = mostHp(site) / 6;
    site.amount = isField(site) ? FIELD_AMOUNT : 0;
    site.time = now();
    tell(player, site);
    if (code != territory::SNOWMAN) return site;
    // Paid here, once the site stands; isReadyFor() must have found enough snowballs before.
    snowballsOf(alliance) -= config::tempAllianceBuilding[AllianceBuildingRow::snowman].totalforce;
    tellMembers(player);
    return site;
}

static Value build(Player& player, const Value& content, int code) {
    Alliance& alliance = ownAlliance(player);
    const int x = int(content["x"].num()), y = int(content["y"].num());
    // All demands come before found(), so a refusal leaves the realm unchanged. The code may come
    // straight from the message, hence the test that it has a name.
    demand(territory::mayBuild(roleOf(alliance, player.uid)), Refusal::Rank);
    demand(territory::name(code) != 0, "Alliances don't build that");
    demand(isReadyFor(alliance, code), Refusal::Locked);
    demand(hasRoom(player, code, x, y), NO_ROOM);
    return {{"info", record(found(player, alliance, code, x, y))}};
}

void buildTogether(Player& player, Alliance& alliance) {
    if (territory::mayBuild(roleOf(alliance, player.uid))) return;  // that is his to do
    // An exhausted field would still count in isReadyFor() and block a new one. It goes only when
    // Finished, that is, when nobody is gathering there.
    std::erase_if(realm().sites, [&](auto& each) {
        const Site& site = each.second;
        return site.alliance == alliance.id && isField(site) && site.state == Finished && site.amount <= 0;
    });
    const Lord& leader = alliance.leader();
    // A fortress is tried first, and at most one building is founded in a call. It goes to the
    // nearest place to the leader that the player can also see.
    for (int code : {territory::FORTRESS, territory::FARM}) {
        if (!isReadyFor(alliance, code)) continue;
        auto fits = [&](int x, int y) { return hasRoom(player, code, x, y) && cityIsSeen(player, x, y); };
        if (const auto place = nearestPlace(leader.x, leader.y, fits))
            return void(found(player, alliance, code, place->first, place->second));
    }
}

static const Message buildFortress("Build_Alliance_Fortress",
    [](Player& player, const Value& content) { return build(player, content, territory::FORTRESS); });
static const Message buildMine("Build_Alliance_Mine",
    [](Player& player, const Value& content) { return build(player, content, int(content["code"].num())); });
static const Message buildSnowman("BUILD_UNION_SNOWMAN",
    [](Player& player, const Value& content) { return build(player, content, territory::SNOWMAN); });

static const Message destroy("Destroy_Alliance_Building", [](Player& player, const Value& content) -> Value {
    const Alliance& alliance = ownAlliance(player);
    const Site& site = siteWith(content["castleId"]);
    demand(site.alliance == alliance.id, Refusal::Gone);
    demand(territory::mayBuild(roleOf(alliance, player.uid)), Refusal::Rank);
    // Marches there aren't called back here; leaveSite() and workEndOf() cope with a site that is
    // gone.
    realm().sites.erase(site.id);
    return {};
});

// --- Troops

bool isAtSite(const March& march) {
    // These are the words that enter() is given for a march's state, so a new kind of work has to
    // be added here as well.
    static constexpr std::string_view STATES[] = {"guildBuild", "repairing", "guildGuard", "guildDestroy"};
    return std::ranges::count(STATES, march.state) > 0 || (march.type == Type::collect && march.state == "work") ||
           (march.type == Type::exploreSnowman && march.state == "explore");
}

// Settles the durability at the old pace before the state and the troops change. The march's id is
// kept with its army, which is how leaveSite() and workEndOf() find it again.
static void enter(Site& site, int state, March& march, const char* doing) {
    catchUp(site);
    site.state = state;
    site.troops.push_back({march.uid, march.army, march.id, march.arriveTime});
    march.state = doing;
}

// Its guards fight as one.
static Side garrisonOf(const Site& site) {
    Side garrison{.isAtHome = true};
    // One fighter for each troop in the same order, on which loseGuards() relies. Unless the state
    // is Guarded nobody defends, even if soldiers are there. The bonuses come from the first host
    // that has some.
    for (auto& each : site.troops) {
        if (site.state != Guarded) break;
        Side host = hostOf(findLord(each.uid).value_or(Lord{}), 0);
        host.fighters[0].army = each.army;
        garrison.fighters.push_back(host.fighters[0]);
        if (garrison.buffSources.empty()) garrison.buffSources = host.buffSources;
    }
    // Keeps the side from being empty: a fighter without an army, under the alliance's name.
    if (garrison.fighters.empty()) garrison.fighters.push_back({.name = objectOf(site).name});
    return garrison;
}

// Nothing when there is no fortress to attack, which includes one in ruins; an unguarded one still
// gives a side.
std::optional<Side> guardsAt(int x, int y) {
    const Site* site = siteAt(x, y);
    if (!site || !isFortress(*site) || site->state == Ruined) return {};
    return garrisonOf(*site);
}

void loseGuards(int x, int y, const Side& garrison) {
    Site& site = *siteAt(x, y);
    if (site.state != Guarded) return;
    auto& troops = site.troops;
    // Matches troops and fighters by their position, so the garrison must come from garrisonOf()
    // with the troops unchanged since.
    for (size_t i = 0; i < troops.size(); ++i) troops[i].army = garrison.fighters[i].left();
    std::erase_if(troops, [](auto& each) { return each.army.empty(); });
}

void tearDown(Player& player, March& victors) {
    Site& site = *siteAt(victors.x, victors.y);
    // Whoever built, repaired or guarded has to give way, while those who are already tearing it
    // down stay and the victors join them.
    if (site.state != Falling) site.troops.clear();
    enter(site, Falling, victors, "guildDestroy");
    victors.workEndTime = endOf(site);
    tell(player, site);
}

static bool scoutSite(Player& player, Campaign&, March&, const MapObject& fortress) {
    scoutFortress(player, fortress, garrisonOf(*siteAt(fortress.x, fortress.y)));
    return true;
}

static bool besiege(Player& player, Campaign&, March& march, const MapObject& fortress) {
    const auto guards = guardsAt(fortress.x, fortress.y);
    if (!guards || fortress.guildId == allianceIdOf(player.uid)) return false;
    // Taken before the fight. Without guards there is none, and the march starts tearing down at
    // once; otherwise it must win first.
    const bool isGuarded = fortress.state == Guarded;
    if (isGuarded) attackFortress(player, march, *guards);
    if (!isGuarded || march.resultState == won) tearDown(player, march);
    return true;
}

static void demandExploration(Player& player, const March&, const MapObject&) {
    // Counts marches on the way too, unlike the check in work(), which goes by the explorations
    // made.
    demand(explorationsBegun(player) < territory::EXPLORATIONS, Refusal::NotYet);
}

// At what his own alliance builds.
static bool work(Player& player, Campaign& campaign, March& march, const MapObject& there) {
    Site& site = *siteAt(there.x, there.y);
    const int state = site.state;
    int64_t left = site.amount;  // by his other armies
    // Holds back what his armies already there will still fill: of 5,000,000, with one that has
    // room for 1,200,000, this march may take 3,800,000 at most.
    for (auto& [id, other] : campaign.marches)
        if (isAtSite(other) && siteAt(other.x, other.y) == &site) left -= other.gathering.room;
    if (site.alliance != allianceIdOf(player.uid)) return false;
    if ((march.type == Type::buildFortress || march.type == Type::buildMine) && state <= Rising) {
        enter(site, Rising, march, "guildBuild");
    } else if (march.type == Type::repair && (state == Ruined || state == Repaired)) {
        enter(site, Repaired, march, "repairing");
    } else if (march.type == Type::garrison && (state == Finished || state == Guarded)) {
        enter(site, Guarded, march, "guildGuard");
    } else if (march.type == Type::collect && state > Rising && left > 0) {
        // Has to come first, as yieldOf() and the weight below depend on it.
        march.code = resourceOf(site);
        const double speed = yieldOf(player, march);
        if (speed <= 0) return false;
        // Soldiers carry less of a heavy resource: a load of 100,000 at a weight of 4 makes
        // 25,000, or what is left if that is less.
        const int64_t load = std::min(loadOf(player, march) / gathering::weightOf(march.code), left);
        march.gathering = {.room = load, .since = march.arriveTime, .speed = speed};
        march.workEndTime = march.gathering.end();
        enter(site, Gathered, march, "work");
        // enter() has just added this troop at the end, without a speed; speedOf() needs it there.
        site.troops.back().speed = speed;
    } else if (march.type == Type::exploreSnowman && state > Rising && site.number == winter.round() &&
               explorations(player) < territory::EXPLORATIONS) {
        // Counted on arrival, so leaving early doesn't give the exploration back.
        ++explorations(player);
        march.workEndTime = march.arriveTime + EXPLORATION;
        // Passes the state on unchanged, since exploring does nothing to the building.
        enter(site, state, march, "explore");
    } else {
        return false;
    }
    // Only now does the pace include this army, so builders get the true common end. Guards get 0,
    // as their work has none.
    if (auto end = workEndOf(march)) march.workEndTime = *end;
    tell(player, site);
    return true;
}

// Only fortresses can be scouted, attacked or repaired by this table. Armies build a snowman by
// the same type of march as a field, so buildMine stands here twice.
static const Errands errands({{MapObject::fortress, Type::scout, Errand::others, scoutSite},
    {MapObject::fortress, Type::attack, Errand::others, besiege}, {MapObject::fortress, Type::joinRally},
    {MapObject::fortress, Type::buildFortress, Errand::allies, work},
    {MapObject::fortress, Type::garrison, Errand::allies, work},
    {MapObject::fortress, Type::repair, Errand::allies, work}, {MapObject::mine, Type::buildMine, Errand::allies, work},
    {MapObject::mine, Type::collect, Errand::allies, work},
    {MapObject::allianceBuilding, Type::buildMine, Errand::allies, work},
    {MapObject::allianceBuilding, Type::exploreSnowman, Errand::allies, work, demandExploration}});

// Builders, repairers and destroyers share the site's end, which moves as others join or leave, so
// it is worked out anew. Gatherers and explorers keep their own.
std::optional<int64_t> workEndOf(const March& march) {
    Site* site = siteAt(march.x, march.y);
    const bool isEnemy = march.state == "guildDestroy";
    // Nothing for a march on the wrong side, such as a builder who has since changed his alliance
    // or a destroyer whose own alliance now holds the site, nor for one that isn't among the
    // troops.
    if (!site || isEnemy == (site->alliance == allianceIdOf(march.uid)) ||
        !std::ranges::count(site->troops, march.id, &Site::Troops::march))
        return {};
    const bool hasOwnEnd = march.type == Type::collect || march.type == Type::exploreSnowman;
    return hasOwnEnd ? march.workEndTime : endOf(*site);
}

// Some are always found, others with luck.
static void bringGifts(Player& player, const March& march) {
    auto& row = config::tempExplore[territory::SNOWMAN];
    Counts found;
    for (auto& each : row.reward2) found[each.code] += each.count;
    // The march's id decides, so the same march would get the same gift again: id 17 with 5 gifts
    // takes 17 % 5 = 2, the third. The test also prevents a division by zero.
    if (!row.reward3.empty()) ++found[row.reward3[size_t(march.id) % row.reward3.size()].code];
    deliver(player, "mailExplore",
        journeyReport(player, march, soldiersOf(march), found).with("exploreId", int(territory::SNOWMAN)));
}

void leaveSite(Player& player, March& march, int64_t time) {
    Site* site = siteAt(march.x, march.y);
    if (march.type == Type::collect) {  // also where the field has been demolished meanwhile
        const int64_t load = march.gathering.by(time);
        // Armies of several lords may together have gathered more than there was, so the amount
        // stops at 0.
        if (site) site->amount = std::max<int64_t>(0, site->amount - load);
        takeAlong(player, march, load, 0);
    } else if (march.type == Type::exploreSnowman && time >= march.workEndTime) {
        // Only for those who stayed to the end; who is called back earlier brings nothing.
        bringGifts(player, march);
    }
    // If the work is done by now, finish() has already dismissed everybody and set the state, so
    // nothing is left to do.
    if (!site || finish(*site)) return;
    // Before the troops go, so that their work until now still counts at the full pace.
    catchUp(*site);
    std::erase_if(site->troops, [&](auto& each) { return each.march == march.id; });
    // At a field 3 means Gathered, but IDLE would read it as Ruined; hence the case of its own.
    if (site->troops.empty()) site->state = isField(*site) && site->state == Gathered ? Finished : IDLE[site->state];
    tell(player, *site);
}

// --- The others

static void sendHelp(const Alliance& alliance, Site& site) {
    constexpr int64_t PAUSE = 40 * SECOND;
    constexpr size_t MOST = 3;
    // Every helper resets site.time through catchUp(), so they come at least 40 seconds apart, and
    // only while fewer than three troops are there.
    if (site.state > Rising || site.troops.size() >= MOST || now() - site.time < PAUSE) return;
    for (auto& [uid, member] : alliance.members) {
        const Lord& lord = realm().lords[uid];
        if (lord.isPlayer || std::ranges::count(site.troops, uid, &Site::Troops::uid)) continue;
        catchUp(site);
        site.state = Rising;
        // Without a march, so the id is 0; these troops stay until finish() clears the site or a
        // conqueror drives them out.
        site.troops.push_back({uid, hostOf(lord, 0.5).fighters[0].army, 0, now()});
        return;
    }
}

static const Beat beat([](Player& player) {
    bool changed = std::erase_if(realm().sites, [](auto& each) { return isMelting(each.second); }) > 0;
    for (auto& [id, site] : realm().sites) {
        // sendHelp() returns nothing, but a changed time shows that somebody came: it acts only 40
        // seconds or more after the old one.
        const int64_t time = site.time;
        if (site.alliance == allianceIdOf(player.uid)) sendHelp(realm().alliances[site.alliance], site);
        // finish() runs for the sites of all alliances, so work is completed even when no march of
        // this player is involved. Untouched sites aren't told again.
        if (!finish(site) && site.time == time) continue;
        tell(player, site);
        changed = true;
    }
    return changed;
});

}  // namespace server
