/*
 * Tells from a building's record which job it is doing, when that runs and whether it can end,
 * then asks the server to end it and applies the answer. finish() picks the request by kind, and
 * finishInTime() takes the same path by the clock. These requests pass through ask(), which
 * remembers those under way so that a tap and the clock don't send twice. Success callbacks change
 * the stored state and screen callbacks show the result; a rise does both in success. askForHelp()
 * stands apart and sends directly.
 */
#include "city/jobs.h"

#include "city/risen.h"
#include "engine/sound.h"
#include "link/request.h"
#include "model/buff.h"
#include "model/defense.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/hospital.h"
#include "model/notices.h"
#include "model/study.h"
#include "model/system.h"
#include "model/user.h"
#include "model/worker.h"
#include "tables/city.h"
#include "tables/text.h"
#include "tables/war.h"
#include "ui/doors/equip.h"
#include "ui/effects/celebration.h"
#include "ui/effects/winnings.h"
#include "ui/popups/toast.h"

#include <map>

using namespace building;
using jobs::Kind;
using proxy::buildingProxy;
using proxy::userProxy;

// The workshop is judged by its two lists alone, whatever its status. For the others, upgrading
// covers three jobs: tearing down is checked first, then level 0 means a new building and a higher
// level an upgrade.
Kind jobs::kindOf(const Building& record) {
    if (record.code == materialWorkshop)
        return record.finishIds.empty() && record.materialIds.empty() ? Kind::None : Kind::Materials;
    if (record.status == upgrading)
        return record.isTornDown() ? Kind::Destroy : record.level > 0 ? Kind::Upgrade : Kind::Build;
    if (record.status != working) return Kind::None;
    if (record.code == blacksmith) return Kind::Forge;
    if (record.code == college) return Kind::Study;
    if (record.code == hospital) return Kind::Heal;
    return BuildingProxy::isArmsBuilding(record.code) || record.code == trapWorkshop ? Kind::Train : Kind::None;
}

// No job gives 0 to 0, which reads as long over, so canFinish() and finishInTime() check the kind
// first.
jobs::Span jobs::spanOf(const Building& record) {
    switch (kindOf(record)) {
        case Kind::None: return {};
        case Kind::Build:
        case Kind::Upgrade: return {record.beginUpgradeTime, record.endUpgradeTime};
        case Kind::Destroy: return {record.beginDestroyTime, record.endDestroyTime};
        case Kind::Study: return {record.studyBeginTime, record.studyEndTime};
        case Kind::Heal: return {proxy::healProxy.getTreatBeginTime(), proxy::healProxy.getTreatEndTime()};
        case Kind::Forge: return {record.workBeginTime, record.workEndTime};
        case Kind::Train:
            if (record.code == trapWorkshop) return {record.productBeginTime, record.productEndTime};
            return {record.trainningBeginTime, record.trainningEndTime};
        case Kind::Materials:
            if (record.materialIds.empty()) return {};
            // Only the front of the queue is being made; the start time belongs to it.
            return {record.startProduceTime, record.startProduceTime + record.materialIds.front().needTime};
    }
    return {};
}

bool jobs::canFinish(const Building& record) {
    Kind kind = kindOf(record);
    if (kind == Kind::None) return false;
    if (kind == Kind::Materials) return !record.finishIds.empty();
    int64_t left = spanOf(record).end - proxy::now();
    // With 300 s of free time a building job can be ended from 300 s before its end, the other
    // timed jobs only at the end.
    return left <= (isBuilding(kind) ? proxy::buffProxy.getBuildFreeTime() : 0);
}

static bool isByItself = false;  // it goes by the clock, nobody has tapped

// One request at a time for a job. Only who has tapped hears that it failed.
static void ask(std::string_view message, int64_t job, const Value& content, Request::Callbacks callbacks) {
    // A key is present while its request is under way. If the clock asks first and the player taps
    // before the answer, no second request goes out, but the value turns true and a failure is
    // shown.
    static std::map<int64_t, bool> asked;  // whether by the player
    // Read before the next line, because operator[] inserts the key.
    const bool isUnderWay = asked.contains(job);
    asked[job] |= !isByItself;
    if (isUnderWay) return;
    callbacks.failure = [job](const Value& refusal) {
        if (asked[job]) Request::showRefusal(refusal);
    };
    callbacks.error = [job](int) {
        if (asked[job]) Toast::show(text(101202));
    };
    // Only this lets the job be asked again; failure and error need the entry until then.
    callbacks.finished = [job] { asked.erase(job); };
    Request::send(message, content, std::move(callbacks));
}

static void refresh(int site) {
    if (City* city = City::live()) city->refreshBuilding(site);
}

static void storeRise(const Building& before, const Value& reply) {
    // The old maximum has to be read before the reply is applied: the wall's defense is raised by
    // the difference, such as 200 when 1000 becomes 1200.
    const int site = before.location, defense = buildingProxy.getMaxDefenseValue();
    proxy::workerProxy.finishWork(before.id);
    applyWithLevel(reply);
    // A reply without the building still counts as one level more.
    if (!reply["building"]) buildingProxy.setLv(site, before.level + 1);
    // A new building starts collecting from now, unless it already has a time.
    if (auto* field = buildingProxy.getBuilding(site); field && before.level == 0 && !field->lastCollectTime)
        field->lastCollectTime = proxy::now();
    if (buildingProxy.statusAt(site) == upgrading) buildingProxy.setStatus(site, idle);  // else its own work goes on
    if (before.code == wall) {
        if (before.level == 0) proxy::defenseProxy.restoreDefense();
        else proxy::defenseProxy.raise(buildingProxy.getMaxDefenseValue() - defense);
    }
    if (before.level == 0 && site > BuildingProxy::locationMaxInner) buildingProxy.preBuiltCode = before.code;
    if (before.level == 0 && before.code == college) proxy::guideProxy.finishStep(Guide::RESEARCH - 1);
}

static void celebrate(const Building& before, const Value& reply, int64_t exp, int64_t power) {
    refresh(before.location);
    // The player may look elsewhere, also in the city.
    Toast::show(text(before.level == 0 ? 102116 : 102115, text(config::tempBuilding[before.code].name)));
    City* city = City::live();
    if (city && city->awake())
        celebrateLevel(*city, before.location, broughtBy(reply["exp"], exp, reply["force"], power));
}

void jobs::rise(const Building& before, const Value& reply, int64_t power) {
    // Read before storeRise() changes the state, so that celebrate() has the old value beside the
    // new one.
    const int64_t exp = userProxy.getExp();
    storeRise(before, reply);
    celebrate(before, reply, exp, power);
}

static void finishRise(const Building& before) {
    // The record is copied because the live one can change before the answer, and the level before
    // the rise decides what follows.
    ask(before.level == 0 ? "Building_Complete" : "Building_Upgrade_Complete", before.id, {{"id", before.id}},
        {.success = [before, power = userProxy.getPower()](const Value& reply) { jobs::rise(before, reply, power); }});
}

static void finishDestroy(const Building& before) {
    ask("Building_Destroy_Complete", before.id, {{"id", before.id}},
        {.success =
                [id = before.id](const Value& reply) {
                    proxy::workerProxy.finishWork(id);
                    // The id finds the record to remove; the map is refreshed by site, since the
                    // record is gone by then.
                    buildingProxy.removeBuildingById(id);
                    applyWithLevel(reply);
                },
            .screen = [site = before.location](const Value&) { refresh(site); }});
}

static void finishStudy(const Building& before) {
    ask("Building_College_Study_Complete", before.id, {},
        {.success =
                [](const Value& reply) {
                    applyReply(reply);
                    proxy::studyProxy.setAfterStudy(reply);
                },
            .screen =
                [](const Value& reply) {
                    Toast::show(text(102115, text(config::tempCollegeBuff[int(reply["code"].num())].name)));
                }});
}

// All hospitals share one treatment.
static void finishHeal() {
    // The key is the building code, not an id. With three hospitals, the first bar to reach the
    // end sends the request and the other two find it under way.
    ask("Building_Firstaid_Treat_Complete", hospital, {},
        {.success =
                [](const Value& reply) {
                    applyReply(reply);
                    proxy::healProxy.setData(reply);
                    HealProxy::setHospitals(idle);
                },
            .screen =
                [](const Value&) {
                    Toast::show(text(103678));
                    for (auto* each : buildingProxy.getBuildingByCodeList(hospital)) refresh(each->location);
                }});
}

static void collectTroops(const Building& before) {
    static const std::map<int, const char*> sounds = {{trapWorkshop, "sound13"}, {barracks, "sound32"},
        {stable, "sound33"}, {archeryRange, "sound34"}, {chariotWorkshop, "sound35"}};
    const bool traps = before.code == trapWorkshop;
    ask(traps ? "Building_Fortress_Make_Complete" : "Building_Training_Complete", before.id, {{"id", before.id}},
        {.success = applyWithLevel, .screen = [before, traps](const Value&) {
             const int site = before.location;
             refresh(site);
             // The copy names the batch that was finished, even if the reply has changed the
             // record.
             Toast::show(text(102117, text(config::tempArms[traps ? before.productId : before.trainningCode].name)));
             // at() throws for a missing code, so a new kind of troop building needs a sound
             // above.
             Audio::playEffect(sounds.at(before.code));
             if (City* city = City::live()) sendPower(*city, site);
             if (!traps) fire(notice::FINISH_TRAIN, {{"location", site}, {"trainingNum", before.trainningNum}});
         }});
}

static void collectForged(const Building& before) {
    ask("CS_EQUIPMENT_MANUFACTURE_COMPLETE", before.id, {{"id", before.id}},
        {.success = applyReply, .screen = [site = before.location](const Value& reply) {
             refresh(site);
             celebrate([equip = reply["equip"]] { return cls::Layer_Obtain.show(equip); }, false);
         }});
}

static void collectMaterials(const Building& before) {
    // Keyed by code, while followWorkshop() uses the id, so collecting goods and following the
    // queue don't block each other.
    ask("CS_WORKSHOP_GET_MATERIAL", before.code, {},
        {.success =
                [](const Value& reply) {
                    applyReply(reply);
                    for (Value code : reply["goodsCodes"]) proxy::goodsProxy.addGoods({{code.text(), 1}});
                },
            .screen =
                [site = before.location](const Value& reply) {
                    refresh(site);
                    Items materials;
                    for (Value code : reply["goodsCodes"]) materials.push_back(goodsItem(int(code.num()), 1));
                    showWinnings(materials);
                }});
}

// A material is done: the next one of the queue has begun.
static void followWorkshop(const Building& before) {
    ask("CS_WORKSHOP_GET_INFO", before.id, {},
        {.success = applyReply, .screen = [site = before.location](const Value&) { refresh(site); }});
}

// Doesn't look at the clock: the callers decide when. A call for an idle or missing building does
// nothing.
void jobs::finish(int site) {
    auto* record = buildingProxy.getBuilding(site);
    if (!record) return;
    switch (kindOf(*record)) {
        case Kind::None: return;
        case Kind::Build:
        case Kind::Upgrade: return finishRise(*record);
        case Kind::Destroy: return finishDestroy(*record);
        case Kind::Study: return finishStudy(*record);
        case Kind::Heal: return finishHeal();
        case Kind::Train: return collectTroops(*record);
        case Kind::Forge: return collectForged(*record);
        case Kind::Materials: return collectMaterials(*record);
    }
}

static std::map<int, int64_t> tried;  // when, by site
// Its initialiser registers the reset at startup; the value itself carries nothing.
static const bool forgets = (onStateReset([] { tried.clear(); }), true);

void jobs::finishInTime(int site) {
    constexpr int RETRY = 5;  // seconds: a refusal or a lost connection isn't the end
    auto* record = buildingProxy.getBuilding(site);
    const Kind kind = record ? kindOf(*record) : Kind::None;
    const int64_t now = proxy::now();
    // Goods wait for a tap, but a workshop with a queue also has to learn that its next material
    // has begun.
    const bool makesMaterials = kind == Kind::Materials && !record->materialIds.empty();
    if (kind == Kind::None || (isCollected(kind) && !makesMaterials) || spanOf(*record).end > now) return;
    // A site not tried yet reads 0 and passes at once. After a try at 100 the next is at 105;
    // abs() also lets it through when the clock is set back by 5 or more.
    if (std::abs(now - tried[site]) < RETRY) return;
    tried[site] = now;
    // ask() reads this flag during the call, not in its callbacks, so it can be reset right after.
    isByItself = true;
    if (makesMaterials) followWorkshop(*record);
    else finish(site);
    isByItself = false;
}

void jobs::askForHelp(int site) {
    auto* record = buildingProxy.getBuilding(site);
    if (!record) return;
    const Kind kind = kindOf(*record);
    const char* message = kind == Kind::Study   ? "Guild_Ask_For_Help_Study"
                          : kind == Kind::Heal  ? "Guild_Ask_For_Help_Treat"
                          : kind == Kind::Forge ? "CS_GUILD_ASK_FOR_HELP_EQUIP"
                                                : "Guild_Ask_For_Help_Build";
    Value content = kind == Kind::Study  ? Value{{"collegeSkillCode", record->studyCode}}
                    : kind == Kind::Heal ? Value()
                                         : Value{{"buildingId", record->id}};
    // The id is kept instead of the pointer, as the building may be gone when the answer comes.
    Request::send(message, content, {.success = [id = record->id, kind](const Value& reply) {
        bool again = reply["canAskForHelp"].flag();
        if (auto* asking = buildingProxy.getBuildingById(id)) asking->canAskForHelp = again;
        if (kind != Kind::Heal) return;
        // One answer covers the shared treatment, so each working hospital takes it over.
        for (auto* each : buildingProxy.getBuildingByCodeList(hospital))
            if (each->status == working) each->canAskForHelp = again;
    }});
}
