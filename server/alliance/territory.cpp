#include "server/alliance/territory.h"

#include "model/buff.h"
#include "model/territory.h"
#include "rules/gathering.h"
#include "server/alliance/alliance.h"
#include "server/alliance/tech.h"
#include "server/army/host.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "tables/bonuses.h"
#include "tables/realm.h"
#include "tables/resources.h"
#include "tables/war.h"

namespace server {

namespace {
enum State { Begun, Rising, Finished, Ruined, Repaired, Guarded, Falling, Gathered = 3 };
constexpr int IDLE[] = {Begun, Begun, Finished, Ruined, Ruined, Finished, Finished};  // once nobody is there
constexpr int64_t SECOND = 1000, EXPLORATION = 600 * SECOND;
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
    constexpr double WORK = 3'000'000;  // seconds that one soldier would take for all of it
    const double each = double(soldiersAt(site) * mostHp(site)) / WORK;
    return site.state == Rising || site.state == Repaired ? each : site.state == Falling ? -each : 0;
}

static int64_t hpNow(const Site& site) {
    const double hp = double(site.hp) + pace(site) * double(now() - site.time) / SECOND;
    return std::clamp(int64_t(hp), int64_t{0}, mostHp(site));
}

static int64_t endOf(const Site& site) {  // of the work on it; 0 when there is none
    const double speed = pace(site);
    if (speed == 0) return 0;
    const double left = speed > 0 ? double(mostHp(site) - site.hp) : -double(site.hp);
    return site.time + int64_t(left / speed * SECOND) + 1;
}

// Before its troops change: from here on it goes at another pace.
static void settle(Site& site) {
    site.hp = hpNow(site);
    site.time = now();
}

static bool finish(Site& site) {
    const int64_t end = endOf(site);
    if (!end || end > now()) return false;
    settle(site);
    site.state = site.state == Falling ? Ruined : Finished;
    site.troops.clear();
    return true;
}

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
    return gathering::hourly(march.code, player.castleLevel(), buffsOf(player, march)) / 3600 * BONUS;
}

static double speedOf(const Site& site, std::string_view uid = {}) {  // of all, or of one lord's troops
    double speed = 0;
    for (auto& each : site.troops)
        if (site.state == Gathered && (uid.empty() || uid == each.uid)) speed += each.speed;
    return speed;
}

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
    snowballsOf(fresh.alliances[11]) = 41'800;
    for (auto& row : ROWS) {
        const int id = int(fresh.sites.size()) + 1;
        const auto [x, y] = castleRoomNear(row.x, row.y);
        Site& site = fresh.sites[id] = {.id = id, .alliance = row.alliance, .code = row.code, .x = x, .y = y};
        site.number = isFortress(site);
        site.state = row.state;
        site.hp = mostHp(site);
        site.amount = isField(site) ? FIELD_AMOUNT : 0;
        site.time = now();
        for (auto& [uid, member] : fresh.alliances[row.alliance].members)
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
    static const Alliance none;
    const Alliance& owner = found == realm().alliances.end() ? none : found->second;
    return {.id = tileKey(site.x, site.y),
        .x = site.x,
        .y = site.y,
        .size = 2,
        .code = site.code,
        .uid = std::to_string(site.id),
        .type = typeOf(site.code),
        .name = owner.name,
        .guildShortName = owner.shortName,
        .guildId = site.alliance,
        .state = site.state,
        .serialNum = site.number};
}

std::vector<MapObject> allianceBuildings() {
    std::vector<MapObject> objects;
    for (auto& [id, site] : realm().sites) objects.push_back(objectOf(site));
    return objects;
}

static Value armiesOf(const Site& site) {
    std::vector<Value> list;
    for (auto& each : site.troops) {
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
    static constexpr const char* LISTS[] = {"", "buildArmy", "", "", "repairArmy", "guardArmy", "destroyArmy"};
    const Value armies = armiesOf(site);
    if (*LISTS[site.state]) record = record.with(LISTS[site.state], armies);
    return record.with("armyList", armies);
}

static void tell(Player& player, const Site& site) {
    const MapObject is = objectOf(site);
    const Value object{{"id", is.id}, {"x", is.x}, {"y", is.y}, {"size", is.size}, {"code", is.code}, {"uid", is.uid},
        {"type", is.type}, {"guildShortName", is.guildShortName}, {"guildId", is.guildId}, {"state", is.state},
        {"serialNum", is.serialNum}};
    if (isFortress(site)) player.push(Push::fortress, {{"guildCastleInfo", object}});
    else
        player.push(
            Push::allianceSite, {{site.code == territory::SNOWMAN ? "guildSnowmanInfo" : "guildMineInfo", object}});
}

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

static Value ownRecord(const Player& player, const std::function<bool(const Site&)>& fits) {
    const int alliance = allianceIdOf(player.uid);
    for (auto& [id, site] : realm().sites)
        if (alliance && site.alliance == alliance && fits(site)) return record(site);
    return {};
}

static const Message fortresses("Get_Fortress", [](Player&, const Value&) -> Value {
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

static const Message fortressInfo("Get_Fortress_Info", [](Player&, const Value& content) -> Value {
    return {{"info", record(siteWith(content["castleId"]))}};
});
static Value armyInfo(Player&, const Value& content) { return {{"mine", record(siteWith(content["mineId"]))}}; }
static const Message mineArmy("Get_Mine_Army", armyInfo), snowmanArmy("GET_GUILD_BUILD_ARMY", armyInfo);
static const Message snowmanInfo("WORLD_GET_SNOWMAN_INFO", [](Player&, const Value& content) -> Value {
    return {{"hp", hpNow(siteWith(content["id"]))}};
});

static const Message mineInfo("World_Get_Mine_Info", [](Player& player, const Value& content) -> Value {
    const Site& site = siteWith(content["id"]);
    if (site.state <= Rising) return {{"hp", hpNow(site)}};
    return {{"currentAmount", amountNow(site)}, {"speed", speedOf(site)}, {"mySpeed", speedOf(site, player.uid)}};
});

// Its borders: the tiles at the ends of its rows and columns.
static const Message borders("CS_GUILD_TERRITORY_MAP_INFO", [](Player&, const Value& content) -> Value {
    Value all = Value::map({});
    for (Value id : content["castleIds"]) {
        const Site& site = siteWith(id);
        std::vector<Value> tiles;
        auto add = [&](int x, int y) {
            if (isTile(x, y)) tiles.push_back({{"x", x}, {"y", y}});
        };
        for (int i = -LAND; i <= LAND; ++i)
            for (int end : {-LAND, LAND}) add(site.x + end, site.y + i), add(site.x + i, site.y + end);
        all = all.with(id.text(), Value::list(tiles).json());
    }
    return {{"territoy", all}};
});

// --- The snowman

static const Part<int> explorations("snowman");

static const Message explored("GET_SNOWMAN_EXPLORE_COUNT", [](Player& player, const Value&) -> Value {
    return {{"exploreCount", explorations(player)}};
});

static const Message donate("GUILD_DONATION_SNOWMAN", [](Player& player, const Value& content) -> Value {
    constexpr int SNOWBALL = 200703, PRICE = 3000;
    enum { Item = 1, Food, Wood };
    Alliance& alliance = ownAlliance(player);
    int64_t& snowballs = snowballsOf(alliance);
    demand(snowballs < config::tempAllianceBuilding[AllianceBuildingRow::snowman].totalforce, Refusal::Locked);
    switch (content["donationType"].num()) {
        case Item: player.payTool(SNOWBALL); break;
        case Food: player.pay({.food = PRICE}); break;
        case Wood: player.pay({.wood = PRICE}); break;
        default: demand(false, "Nobody gives that");
    }
    snowballs += territory::SNOWBALLS;
    scoreOf(alliance) += territory::SNOWBALLS;
    return join(
        player.stocks(), {{"guildSnowmanValue", snowballs}, {"score", scoreOf(alliance)},
                             {"guildHonor", earnHonor(player, territory::SNOWBALLS)}, {"tools", player.toolList()}});
});

// --- To build

static Value build(Player& player, const Value& content, int code) {
    Alliance& alliance = ownAlliance(player);
    demand(territory::mayBuild(roleOf(alliance, player.uid)), Refusal::Rank);
    const int x = int(content["x"].num()), y = int(content["y"].num());
    auto count = [&](auto fits) {
        return int(std::ranges::count_if(
            realm().sites, [&](auto& each) { return each.second.alliance == alliance.id && fits(each.second); }));
    };
    int number = 0;
    if (code == territory::FORTRESS) {
        number = count(isFortress) + 1;
        demand(number <= territory::MOST_FORTRESSES, Refusal::Locked);
        auto& row = config::tempAllianceBuilding[number];
        demand(int(alliance.members.size()) >= row.Persons && alliance.force() >= row.totalforce &&
                   levelsOf(alliance) >= row.skillnumber,
            Refusal::Locked);
        for (auto& [id, site] : realm().sites)
            demand(!isFortress(site) || std::abs(site.x - x) >= TerritoryProxy::affectRange ||
                       std::abs(site.y - y) >= TerritoryProxy::affectRange,
                NO_ROOM);
    } else if (code == territory::SNOWMAN) {
        auto& row = config::tempAllianceBuilding[AllianceBuildingRow::snowman];
        demand(
            !count(isSnowman) && int(alliance.members.size()) >= row.Persons && snowballsOf(alliance) >= row.totalforce,
            Refusal::Locked);
    } else {
        demand(territory::isField(code), "Alliances don't build that");
        demand(!count(isField) && count([](auto& site) { return isFortress(site) && site.state > Rising; }),
            Refusal::Locked);
    }
    demand(cityFits(player, x, y), NO_ROOM);

    const int id = realm().sites.empty() ? 1 : realm().sites.rbegin()->first + 1;
    Site& site =
        realm().sites[id] = {.id = id, .alliance = alliance.id, .code = code, .x = x, .y = y, .number = number};
    site.hp = mostHp(site) / 6;
    site.amount = isField(site) ? FIELD_AMOUNT : 0;
    site.time = now();
    tell(player, site);
    return {{"info", record(site)}};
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
    realm().sites.erase(site.id);
    return {};
});

// --- Troops

bool isAtSite(const March& march) {
    static constexpr std::string_view STATES[] = {"guildBuild", "repairing", "guildGuard", "guildDestroy"};
    return std::ranges::count(STATES, march.state) > 0 || (march.type == Type::collect && march.state == "work") ||
           (march.type == Type::exploreSnowman && march.state == "explore");
}

static void enter(Site& site, int state, March& march, const char* doing) {
    settle(site);
    site.state = state;
    site.troops.push_back({march.uid, march.army, march.id, march.arriveTime});
    march.state = doing;
}

// Its guards fight as one.
static Side garrisonOf(const Site& site) {
    Side garrison{.isAtHome = true};
    for (auto& each : site.troops) {
        if (site.state != Guarded) break;
        Side host = hostOf(findLord(each.uid).value_or(Lord{}), 0);
        host.fighters[0].army = each.army;
        garrison.fighters.push_back(host.fighters[0]);
        if (garrison.buffSources.empty()) garrison.buffSources = host.buffSources;
    }
    if (garrison.fighters.empty()) garrison.fighters.emplace_back();
    return garrison;
}

std::optional<Side> guardsAt(int x, int y) {
    const Site* site = siteAt(x, y);
    if (!site || !isFortress(*site) || site->state == Ruined) return {};
    return garrisonOf(*site);
}

void tearDown(Player& player, March& victors) {
    Site& site = *siteAt(victors.x, victors.y);
    if (site.state != Falling) site.troops.clear();
    enter(site, Falling, victors, "guildDestroy");
    victors.workEndTime = endOf(site);
    tell(player, site);
}

bool enterSite(Player& player, March& march) {
    Site* site = siteAt(march.x, march.y);
    if (!site) return false;
    if (march.type == Type::scout) {
        scoutFortress(player, objectOf(*site), garrisonOf(*site));
        return false;
    }
    if (site->alliance != allianceIdOf(player.uid)) {
        const auto guards = guardsAt(site->x, site->y);
        if (!guards || march.type != Type::attack) return false;
        if (site->state == Guarded) attackFortress(player, march, *guards);
        if (site->state == Guarded && march.resultState != won) return false;
        tearDown(player, march);
        return true;
    }
    const int state = site->state;
    if ((march.type == Type::buildFortress || march.type == Type::buildMine) && state <= Rising) {
        enter(*site, Rising, march, "guildBuild");
    } else if (march.type == Type::repair && (state == Ruined || state == Repaired)) {
        enter(*site, Repaired, march, "repairing");
    } else if (march.type == Type::garrison && (state == Finished || state == Guarded)) {
        enter(*site, Guarded, march, "guildGuard");
    } else if (march.type == Type::collect && isField(*site) && state > Rising && site->amount > 0) {
        march.code = resourceOf(*site);
        const double speed = yieldOf(player, march);
        if (speed <= 0) return false;
        const int64_t load = std::min(loadOf(player, march) / gathering::weightOf(march.code), amountNow(*site));
        march.workEndTime = march.arriveTime + int64_t(double(load) / speed * SECOND);
        enter(*site, Gathered, march, "work");
        site->troops.back().speed = speed;
    } else if (march.type == Type::exploreSnowman && isSnowman(*site) && state > Rising &&
               explorations(player) < territory::EXPLORATIONS) {
        ++explorations(player);
        march.workEndTime = march.arriveTime + EXPLORATION;
        enter(*site, state, march, "explore");
    } else {
        return false;
    }
    if (auto end = workEndOf(march)) march.workEndTime = *end;
    tell(player, *site);
    return true;
}

std::optional<int64_t> workEndOf(const March& march) {
    Site* site = siteAt(march.x, march.y);
    const bool isEnemy = march.state == "guildDestroy";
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
    if (!row.reward3.empty()) ++found[row.reward3[size_t(march.id) % row.reward3.size()].code];
    deliver(player, "mailExplore",
        journeyReport(player, march, soldiersOf(march), found).with("exploreId", int(territory::SNOWMAN)));
}

void leaveSite(Player& player, March& march, int64_t time) {
    Site* site = siteAt(march.x, march.y);
    if (site && march.type == Type::collect) {
        auto own = std::ranges::find(site->troops, march.id, &Site::Troops::march);
        const int64_t load = own == site->troops.end() ? 0 : std::min(int64_t(own->gathered(time)), site->amount);
        site->amount -= load;
        takeAlong(player, march, load, 1);
    } else if (march.type == Type::exploreSnowman && time >= march.workEndTime) {
        bringGifts(player, march);
    }
    if (!site || finish(*site)) return;
    settle(*site);
    std::erase_if(site->troops, [&](auto& each) { return each.march == march.id; });
    if (site->troops.empty()) site->state = isField(*site) && site->state == Gathered ? Finished : IDLE[site->state];
    tell(player, *site);
}

// --- The others

static void sendHelp(const Alliance& alliance, Site& site) {
    constexpr int64_t PAUSE = 40 * SECOND;
    constexpr size_t MOST = 3;
    if (site.state > Rising || site.troops.size() >= MOST || now() - site.time < PAUSE) return;
    for (auto& [uid, member] : alliance.members) {
        const Lord& lord = realm().lords[uid];
        if (lord.isPlayer || std::ranges::count(site.troops, uid, &Site::Troops::uid)) continue;
        settle(site);
        site.state = Rising;
        site.troops.push_back({uid, hostOf(lord, 0.5).fighters[0].army, 0, now()});
        return;
    }
}

static const Beat beat([](Player& player) {
    bool changed = false;
    for (auto& [id, site] : realm().sites) {
        const int64_t time = site.time;
        if (site.alliance == allianceIdOf(player.uid)) sendHelp(realm().alliances[site.alliance], site);
        if (!finish(site) && site.time == time) continue;
        tell(player, site);
        changed = true;
    }
    return changed;
});

}  // namespace server
