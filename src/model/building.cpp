/*
 * Keeps the city's buildings by site and answers what stands where, what is under way and what can
 * be built or raised. The server sends either a flat list of the whole city, which setData reads
 * in order, or a single record, which setBuilding merges in. byId and byCode point into the
 * buildings map, so index has to run whenever a building is added, replaced or removed. Both ways
 * in pass the castle's level on to userProxy.
 */
#include "model/building.h"

#include "model/buff.h"
#include "model/goods.h"
#include "model/hospital.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "model/unlock.h"
#include "model/user.h"
#include "model/worker.h"
#include "rules/upgrade.h"
#include "rules/walls.h"
#include "tables/city.h"
#include "tables/lord.h"
#include "tables/text.h"

template BuildingProxy& stateObject<BuildingProxy>();

using namespace building;
using proxy::buildingProxy;

static const ReplyKey keys[] = {
    {"buildings", [](const Value& list) { buildingProxy.setData(list); }},
    {"building", [](const Value& record) { buildingProxy.setBuilding(record); }},
    {"buildingInfo", [](const Value& record) { buildingProxy.setBuilding(record); }},  // of army upgrades
    {"smithy", [](const Value& record) { buildingProxy.setBuilding(record); }},
    {"workshop", [](const Value& record) { buildingProxy.setBuilding(record); }},
};

// firstFreeSite holds site 12 back, so no other building is sent there.
constexpr int lastSite = 58, trapWorkshopSite = 12;
// Each of these is offered while none of its kind stands; those in outerCodes can stand several
// times, up to the num in their row.
constexpr std::array innerCodes{
    barracks, stable, college, square, archeryRange, trapWorkshop, chariotWorkshop, embassy, market, warHall};
constexpr std::array outerCodes{farm, sawmill, tent, hospital, ironMine, mithrilMine};

using proxy::now;

static bool isSite(int64_t site) {
    if (site >= 1 && site <= lastSite) return true;
    log("A building on site {} is dropped", site);
    return false;
}

// Each building begins with the same ten values; what follows depends on its code.
static Building next(FlatList& list) {
    Building each;
    // The values have no names, so the arguments must stand in the order of the list. One too many
    // or too few would shift every building that follows.
    list.take(each.id, each.code, each.level, each.location, each.beginUpgradeTime, each.endUpgradeTime,
        each.beginDestroyTime, each.endDestroyTime, each.status, each.canAskForHelp);
    switch (each.code) {
        case barracks:
        case stable:
        case archeryRange:
        case chariotWorkshop:
            list.take(each.trainningBeginTime, each.trainningEndTime, each.trainningNum, each.trainningCode);
            break;
        case farm:
        case sawmill:
        case ironMine:
        case mithrilMine: list.take(each.speedUpBeginTime, each.speedUpEndTime, each.lastCollectTime); break;
        // For these the list has one more value, which must be taken here, or the next building
        // would begin one value too early.
        case storehouse:
        case watchtower:
        case wall: list.take(each.endUpgradeTime); break;
        case embassy: list.take(each.aidInfo); break;
        case college: list.take(each.studyBeginTime, each.studyEndTime, each.studyCode); break;
        case trapWorkshop:
            list.take(each.productBeginTime, each.productEndTime, each.productId, each.productNum);
            break;
        case blacksmith:
            list.take(each.makeEquipCode, each.needEquip, each.materialCodes, each.workBeginTime, each.workEndTime);
            break;
        case materialWorkshop:
            list.take(each.materialIds, each.finishIds, each.usedSize, each.startProduceTime, each.buyRemainTimes,
                each.firstBuyTime);
            break;
    }
    return each;
}

// Reads the count, then that many buildings. An empty value changes nothing, while a list that
// breaks off still replaces the city with what was read so far. If two buildings name the same
// site, the later one stays.
void BuildingProxy::setData(const Value& flatList) {
    if (!flatList) return;
    std::map<int, Building> city;
    FlatList list(flatList);
    for (int64_t count = list.num(); count > 0; --count) {
        // Only the ten common values can be checked here, since how many follow depends on the
        // code, which is not read yet.
        if (!list.has(10)) {
            log("The list of buildings ends {} too early", count);
            break;
        }
        // next runs before the site is checked, because even a building that is dropped has to be
        // read to reach the one after it.
        if (Building each = next(list); isSite(each.location)) city[each.location] = std::move(each);
    }
    // These three are set here whatever the list says, and replace anything it had on their sites.
    city[55] = {.code = blackStore, .location = 55, .status = 55};
    city[57] = {.code = 435000, .location = 57};
    city[58] = {.code = statue, .location = 58, .status = 1000};

    // Sites missing from the new list are erased and the others assigned one by one, so a site
    // that stays keeps its entry in the map.
    std::erase_if(buildings, [&](auto& each) { return !city.contains(each.first); });
    for (auto& [site, each] : city) buildings[site] = std::move(each);
    index();
    preBuiltCode = 0;
    if (auto* castle = getBuildingByCode(building::castle)) proxy::userProxy.setCastleLevel(castle->level);
}

void BuildingProxy::setBuilding(const Value& record) {
    int64_t site = record["location"].num(), id = record["id"].num();
    // The check must come before buildings[site], which creates an entry if there is none.
    if (!record || !isSite(site)) return;
    Building& here = buildings[int(site)];
    // Another id means that a new building has taken the site, so it starts blank and inherits no
    // times or orders from the old one. A record without an id is merged into whatever stands
    // there.
    if (id && id != here.id) here = {};
    fill(here, record);
    index();
    int code = here.code;
    if (code == castle) proxy::userProxy.setCastleLevel(here.level);
}

void BuildingProxy::removeBuildingById(int64_t id) {
    auto* gone = getBuildingById(id);
    if (!gone) return;
    buildings.erase(gone->location);
    // byId and byCode still point to the erased building until this call; gone must not be used
    // any more either.
    index();
}

// Builds both maps anew. A building without an id can be found by site and code only. Lists from
// getBuildingByCodeList are dropped here, so nobody should hold on to one while buildings change.
void BuildingProxy::index() {
    byId.clear();
    byCode.clear();
    for (auto& [site, each] : buildings) {
        if (each.id) byId[each.id] = &each;
        byCode[each.code].push_back(&each);
    }
}

void BuildingProxy::setLastCollectTime(int code, const Value& milliseconds) {
    for (auto* each : getBuildingByCodeList(code)) fill(each->lastCollectTime, milliseconds);
}

// Does nothing on an empty site. The castle's level reaches userProxy through setData and
// setBuilding, not from here.
void BuildingProxy::setLv(int site, int level) {
    if (auto* each = getBuilding(site)) each->level = level;
}

void BuildingProxy::setStatus(int site, int status) {
    if (auto* each = getBuilding(site)) each->status = status;
}

Building* BuildingProxy::getBuilding(int site) {
    auto found = buildings.find(site);
    return found == buildings.end() ? nullptr : &found->second;
}

Building* BuildingProxy::getBuildingById(int64_t id) {
    auto found = byId.find(id);
    return found == byId.end() ? nullptr : found->second;
}

const std::vector<Building*>& BuildingProxy::getBuildingByCodeList(int code) const {
    // Static, so that a reference to it can be returned for a code of which nothing stands.
    static const std::vector<Building*> none;
    auto found = byCode.find(code);
    return found == byCode.end() ? none : found->second;
}

Building* BuildingProxy::getBuildingByCode(int code) const {
    auto& all = getBuildingByCodeList(code);
    return all.empty() ? nullptr : all.front();
}

Building* BuildingProxy::getHighest(int code) const {
    auto& all = getBuildingByCodeList(code);
    // Among equals max_element gives the first, so of two farms at level 7 the one earlier in the
    // list is taken.
    auto highest = std::max_element(all.begin(), all.end(), [](auto* a, auto* b) { return a->level < b->level; });
    return highest == all.end() ? nullptr : *highest;
}

// Gives 0 if none stands, which hasNeededBuildings relies on: a building that is missing counts as
// one below the needed level.
int BuildingProxy::getLevel(int code) const {
    auto* highest = getHighest(code);
    return highest ? highest->level : 0;
}

std::vector<int> BuildingProxy::levelsOf(int code) const {
    std::vector<int> levels;
    for (auto* each : getBuildingByCodeList(code)) levels.push_back(each->level);
    return levels;
}

int BuildingProxy::levelAt(int site) {
    auto* each = getBuilding(site);
    return each ? each->level : 0;
}

int BuildingProxy::statusAt(int site) {
    auto* each = getBuilding(site);
    return each ? each->status : int(idle);
}

bool BuildingProxy::isOuterBuilding(int code) {
    return std::find(outerCodes.begin(), outerCodes.end(), code) != outerCodes.end();
}

bool BuildingProxy::isProductBuildingByCode(int code) {
    return code == farm || code == sawmill || code == ironMine || code == mithrilMine;
}

bool BuildingProxy::isArmsBuilding(int code) {
    return code == barracks || code == stable || code == archeryRange || code == chariotWorkshop;
}

bool BuildingProxy::isSpeedState(int site) {
    auto* each = getBuilding(site);
    return each && each->speedUpEndTime > now();
}

// Describes the job that the status names: seconds left, the request that speeds it up, and the
// whole length. A job from 1000 to 1600 has 200 of 600 left at 1400, and 0 once its end has
// passed. With neither an upgrade nor work under way the answer is empty.
TimeLeft BuildingProxy::getTimeLeft(const Building& of) const {
    auto job = [](int64_t begin, int64_t end, std::string_view speedUp) {
        return TimeLeft{std::max<int64_t>(0, end - now()), speedUp, end - begin};
    };
    if (of.status == upgrading) {
        TimeLeft left = job(of.beginUpgradeTime, of.endUpgradeTime, "Building_Upgrade_SpeedUp");
        // Only an upgrade has a free part; for other jobs it stays at its default.
        left.free = proxy::buffProxy.getBuildFreeTime();
        return left;
    }
    if (of.status != working) return {};
    if (isArmsBuilding(of.code)) return job(of.trainningBeginTime, of.trainningEndTime, "Building_Training_SpeedUp");
    switch (of.code) {
        case trapWorkshop: return job(of.productBeginTime, of.productEndTime, "Building_Fortress_Make_SpeedUp");
        case college: return job(of.studyBeginTime, of.studyEndTime, "Building_College_Study_SpeedUp");
        // The times of healing are kept by healProxy and not in the building.
        case hospital:
            return job(proxy::healProxy.getTreatBeginTime(), proxy::healProxy.getTreatEndTime(),
                "Building_Firstaid_Treat_SpeedUp");
        case blacksmith:
            // Without an end time nothing is being forged, and the empty answer below applies.
            if (of.workEndTime) return job(of.workBeginTime, of.workEndTime, "CS_EQUIPMENT_MANUFACTURE_SPEEDUP");
    }
    return {};
}

// The level table of the wall: level, traps, defence.
static int wallFigure(int level, int cell) { return config::tempBuilding[wall].figure(level, cell); }

int BuildingProxy::getMaxDefenseValue() const { return wallFigure(getLevel(wall), 3); }
int BuildingProxy::getOldMaxDefenseValue() const { return wallFigure(getLevel(wall) - 1, 3); }

int BuildingProxy::getTrapCapacity() const { return walls::traps(getLevel(wall), buffOf); }

static ToBeBuilt toBeBuilt(int code) {
    return {code, fmt::format("icon/small_{}_icon1", code), fmt::format("city/building_{}.csb", code),
        text(config::tempBuilding[code].name)};
}

std::vector<ToBeBuilt> BuildingProxy::getInnerToBeBuilt() const {
    std::vector<ToBeBuilt> open;
    for (int code : innerCodes)
        if (!countBuildings(code)) open.push_back(toBeBuilt(code));
    return open;
}

std::vector<ToBeBuilt> BuildingProxy::getOuterToBeBuilt() const {
    std::vector<ToBeBuilt> open;
    // With a num of 5 and four standing, one more is offered; with five the code drops out.
    for (int code : outerCodes)
        if (countBuildings(code) < config::tempBuilding[code].num) open.push_back(toBeBuilt(code));
    return open;
}

int BuildingProxy::firstFreeSite(int code) const {
    // Where woods still stand nothing can be built.
    if (int cleared = isOuterBuilding(code) ? freeOuterSite() : noSite; cleared != noSite) return cleared;
    // Outer buildings begin after the inner sites, others at site 5. An outer one comes here only
    // if no cleared site is free, and then gets the first empty one, which is still to be cleared.
    for (int site = isOuterBuilding(code) ? locationMaxInner + 1 : 5; site <= locationMax; ++site)
        if (site != trapWorkshopSite && !buildings.contains(site)) return site;
    return noSite;
}

// Prefers the highest building of the code that stands. If there is none, an inner one goes to the
// empty site that pitConfig sets for it, and only then to the first free one.
int BuildingProxy::siteFor(int code) const {
    if (auto* highest = getHighest(code)) return highest->location;
    if (!isOuterBuilding(code))
        for (auto& site : config::pitConfig)
            if (site.buildingId == code && !buildings.contains(site.location)) return site.location;
    return firstFreeSite(code);
}

// Finds the first outer site that is both empty and cleared, which is lock status 1.
int BuildingProxy::freeOuterSite() const {
    for (int site = locationMaxInner + 1; site <= locationMax; ++site)
        if (!buildings.contains(site) && proxy::unlockPositionProxy.getLockStatusByLoc(site) == 1) return site;
    return noSite;
}

// Picks the highest building from lowest up to, but not including, below. With 1 and 4, levels 2,
// 3 and 5 lead to the one at 3. If none fits, the answer is a free site for a new one.
int BuildingProxy::siteByLevel(int code, int lowest, int below) const {
    Building* chosen = nullptr;
    for (auto* each : getBuildingByCodeList(code))
        if (each->level >= lowest && each->level < below && (!chosen || each->level > chosen->level)) chosen = each;
    return chosen ? chosen->location : firstFreeSite(code);
}

// Finds the site that a mission leads to, or noSite. What task.go means depends on the deed: a
// building code for most of those that use it, but for Clear the site itself.
int BuildingProxy::siteForMission(int mission) const {
    auto& task = config::taskConfig[mission];
    auto siteOf = [&](int code) {
        auto* first = getBuildingByCode(code);
        return first ? first->location : noSite;
    };
    switch (task.deed()) {
        case Deed::Raise: return siteFor(task.go);
        case Deed::Harvest:
        case Deed::Train:
        case Deed::Forge:
        case Deed::Wish: return siteOf(task.go);
        case Deed::Build:
        case Deed::Rebuild:
        case Deed::Found:
        case Deed::Extend:
            // A further outer building needs a site of its own, so this does not lead to one that
            // stands already, as siteFor would.
            if (isOuterBuilding(task.completeValue2)) return freeOuterSite();
            return siteFor(task.completeValue2 ? task.completeValue2 : task.go);
        case Deed::Clear: return task.go;
        // These missions look for a building still below the level to be reached: 0 to 2 here, 1
        // to 3 in the next case.
        case Deed::RaiseTo3: return siteByLevel(task.go, 0, 3);
        case Deed::RaiseTo4: return siteByLevel(task.go, 1, 4);
        case Deed::Research: return siteOf(college);
        case Deed::Outside: return freeOuterSite();
        default: return noSite;
    }
}

bool BuildingProxy::canPayUpgrade(const Building& of) {
    const Costs held = proxy::userProxy.getStocks(),
                costs = upgrade::costs(of.code, of.level, proxy::userProxy.getLevel(), buffOf);
    // Each entry of COSTS names a member of Costs, so the same resource is compared on both sides;
    // having exactly enough will do.
    return std::ranges::all_of(COSTS, [&](auto& each) { return costs.*each.amount <= held.*each.amount; });
}

bool BuildingProxy::hasUpgradeItem(const Building& of) {
    auto item = config::tempBuilding[of.code].itemToLeave(of.level);
    // A count of 0 or less means that this level needs no item.
    return item.count <= 0 || proxy::goodsProxy.getGoodsNum(item.code) >= item.count;
}

bool BuildingProxy::hasNeededBuildings(const Building& of) const {
    // The needs are those of the next level: a building at 4 is checked against the row for 5.
    // Each is met by the highest building of its code, and an empty list is met at once.
    auto& needs = config::tempBuilding[of.code].needs(of.level + 1);
    return std::all_of(needs.begin(), needs.end(), [&](auto& need) { return getLevel(need.code) >= need.level; });
}

// Gives the age that the castle's next level still waits for, or 0 if nothing holds it back. That
// is also the answer for other buildings, for a kingLevelCode that is not among AGES, and once
// openNextRefreshTime has passed.
int BuildingProxy::missingAge(const Building& of) const {
    auto& user = proxy::userProxy;
    const bool isAge = std::ranges::count(upgrade::AGES, user.kingLevelCode, &upgrade::Age::name);
    if (of.code != castle || !isAge || user.openNextRefreshTime <= now()) return 0;
    const int age = upgrade::ageFor(of.level + 1);
    return age > user.kingLevelCode ? age : 0;
}

// The top level is tested first, so the checks after it, which look up the next level, never run
// for a building that has none.
bool BuildingProxy::canUpgrade(const Building& of) const {
    return of.level < topLevel && !missingAge(of) && canPayUpgrade(of) && proxy::workerProxy.hasIdleWorker() &&
           hasUpgradeItem(of) && hasNeededBuildings(of);
}
