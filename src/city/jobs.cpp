#include "city/jobs.h"

#include <set>

#include "city/city.h"
#include "engine/layout.h"
#include "engine/sound.h"
#include "engine/timeline.h"
#include "link/request.h"
#include "model/defense.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "model/worker.h"
#include "tables/city.h"
#include "tables/text.h"
#include "tables/war.h"
#include "ui/cls.h"
#include "ui/toast.h"

using namespace building;
using proxy::buildingProxy;
using proxy::userProxy;

using Reply = std::function<void(const Value&)>;

// One request at a time for a building.
static void ask(std::string_view message, int64_t id, Reply success, Reply screen) {
    static std::set<int64_t> asked;
    if (!asked.insert(id).second) return;
    Request::send(message, {{"id", id}},
                  {.success = std::move(success), .screen = std::move(screen), .finished = [id] { asked.erase(id); }});
}

static void refresh(int site) {
    if (City* city = City::live()) city->refreshBuilding(site);
}

static void applyPower(const Value& reply) {
    applyReply(reply, {"force"});
    userProxy.updateExp(reply["exp"], reply["lv"]);
}

static void store(const Building& before, const Value& reply) {
    proxy::workerProxy.finishWork(before.id);
    int wallBefore = buildingProxy.getMaxDefenseValue();
    if (reply["building"]) {
        buildingProxy.setDataAfterTask(reply);
    } else {
        buildingProxy.setLv(before.location, before.level + 1);
    }
    buildingProxy.setStatus(before.location, idle);
    if (before.code == wall && before.level == 0) proxy::defenseProxy.upLevelDefenseValue();
    if (before.code == wall && before.level > 0)
        proxy::defenseProxy.updateDefense(proxy::defenseProxy.getDefenseValue() + buildingProxy.getMaxDefenseValue() -
                                          wallBefore);
    if (before.level == 0 && before.location > BuildingProxy::locationMaxInner)
        buildingProxy.preBuiltCode = before.code;
    applyPower(reply);
    fire(notice::UPDATE_JIANTOU);
}

static void celebrate(const Building& before, const Value& reply, int64_t exp, int64_t power) {
    Toast::show(text(before.level == 0 ? 102116 : 102115, text(config::tempBuilding[before.code].name)));
    refresh(before.location);
    City* city = City::live();
    auto* node = city ? city->building(before.location) : nullptr;
    if (!node) return;
    Toast::showReward(reply["exp"], exp, reply["force"].num(power), power, before.location, city->buildBgr);
    if (before.level == 0) return;
    Node& effect = node->add(Layout::loadNode("city/Upgrade_effects.csb"));
    effect.setScale(before.code == castle ? 2 : 1);
    effect.timeline().play(0, 60, {.ended = [&effect] { effect.remove(); }});
}

static void tearDown(const Building& before) {
    ask("Building_Destroy_Complete", before.id,
        [id = before.id](const Value& reply) {
            proxy::workerProxy.finishWork(id);
            buildingProxy.removeBuildingById(id);
            applyReply(reply, {"worker"});
            applyPower(reply);
        },
        [site = before.location](const Value&) { refresh(site); });
}

void jobs::finish(int site) {
    auto* record = buildingProxy.getBuilding(site);
    if (!record || record->status != upgrading) return;
    const Building before = *record;
    if (before.endDestroyTime > before.endUpgradeTime) return tearDown(before);
    ask(before.level == 0 ? "Building_Complete" : "Building_Upgrade_Complete", before.id,
        [before](const Value& reply) { store(before, reply); },
        [before, exp = userProxy.getExp(), power = userProxy.getPower()](const Value& reply) {
            celebrate(before, reply, exp, power);
        });
}

static void collectForged(const Building& smithy) {
    ask("CS_EQUIPMENT_MANUFACTURE_COMPLETE", smithy.id,
        [](const Value& reply) { applyReply(reply, {"smithy", "equip"}); },
        [site = smithy.location](const Value& reply) {
            refresh(site);
            cls::Layer_Obtain.show(reply["equip"]);
        });
}

void jobs::collect(int site) {
    auto* record = buildingProxy.getBuilding(site);
    if (!record || record->status != working) return;
    const Building before = *record;
    if (before.code == blacksmith) return collectForged(before);
    static const std::map<int, const char*> sounds = {{trapWorkshop, "sound13"},
                                                      {barracks, "sound32"},
                                                      {stable, "sound33"},
                                                      {archeryRange, "sound34"},
                                                      {chariotWorkshop, "sound35"}};
    bool traps = before.code == trapWorkshop;
    ask(traps ? "Building_Fortress_Make_Complete" : "Building_Training_Complete", before.id,
        [traps](const Value& reply) {
            applyReply(reply, {traps ? "traps" : "army", "building"});
            applyPower(reply);
        },
        [before, traps](const Value&) {
            refresh(before.location);
            int made = traps ? before.productId : before.trainningCode;
            Toast::show(text(102117, text(config::tempArms[made].name)));
            Audio::playEffect(sounds.at(before.code));
            if (City* city = City::live()) Toast::addForceParticle(city->buildBgr, before.location);
            if (!traps)
                fire(notice::FINISH_TRAIN, {{"location", before.location}, {"trainingNum", before.trainningNum}});
        });
}
