#include "ui/cells/mission.h"

#include "engine/image.h"
#include "engine/notice.h"
#include "link/plugin.h"
#include "link/request.h"
#include "model/equip.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/openers.h"

using proxy::buildingProxy;

std::string titleOf(const TaskRow& mission) { return text(mission.name, mission.para2); }

void showIcon(const Node& in, const TaskRow& mission) {
    const auto path = [](const std::string& icon) { return icon.empty() ? "" : "icon/" + icon + ".png"; };
    in.find<Image>("img_icon").setPicture(path(mission.icon1));
    in.find<Image>("img_icon2").setPicture(path(mission.icon2));
}

std::string progressOf(const Mission& mission) {
    const int target = mission.row().para2;
    return fmt::format("{}/{}", mission.isComplete() ? target : mission.step, target);
}

float percentOf(const Mission& mission) {
    return mission.isComplete() ? 100 : 100 * float(mission.step) / float(mission.row().para2);
}

constexpr int RATE = 2900101, FAN_PAGE = 2900102;

bool asksForVisit(const Mission& mission) {
    return !mission.isComplete() && (mission.code == RATE || mission.code == FAN_PAGE);
}

static void visitPage(int mission, std::function<void()> finished) {
    Request::send(
        "FinishFaceBookTask", {{"missionCode", mission}}, {.success = applyReply, .finished = std::move(finished)});
    if (mission == RATE) plugin::gotoAppGoogleStore();
    else plugin::openFacebookPage();
}

void claimMission(const Mission& mission, std::function<void()> finished) {
    const int code = mission.code;
    if (asksForVisit(mission)) return visitPage(code, std::move(finished));
    Request::send("Mission_Complete", {{"missionCode", code}},
        {.success =
                [](const Value& reply) {
                    applyWithLevel(reply);
                    for (Value gift : reply["addGifts"]) proxy::equipProxy.insertEquip(gift);
                },
            .screen =
                [code](const Value&) {
                    fire(notice::GET_REWARD, {{"code", code}});
                },
            .finished = std::move(finished)});
}

void goToSite(const TaskRow& mission) {
    static constexpr int BY_RING[] = {1, 2, 7, 17, 21, 62};  // done with a button of the building's ring menu
    int site = buildingProxy.getLocByTask(mission.code);
    if (site == noSite) {  // the hall for it has to be built first
        const int hall = mission.completeType == 21 ? building::college : mission.go;
        if (config::tempBuilding.find(hall)) {
            site = buildingProxy.getReferBuildingLocation(hall);
            buildingProxy.isBuildFromGuideTask = hall;
        }
    }
    const Building* building = buildingProxy.getBuilding(site);
    // The first tap on a hall whose soldiers are ready fetches them.
    const bool isTrained = building && BuildingProxy::isArmsBuilding(building->code) &&
                           building->status == building::working && building->trainningEndTime < proxy::now();
    const bool hasButton = building && !isTrained && std::ranges::count(BY_RING, mission.completeType);
    openCity(site, hasButton ? mission.completeType : 0);
}

void goToMission(int code) {
    auto& task = config::taskConfig[code];
    switch (task.completeType) {
        case 3:
            if (BuildingProxy::isOuterBuilding(task.completeValue2))
                buildingProxy.isBuildFromTask = task.completeValue2;
            return goToSite(task);
        case 6: return openWorld({.type = task.completeValue2});  // that resource
        case 7: global.trainGuideLevel = task.lv; [[fallthrough]];
        case 1:
        case 2:
        case 17:
        case 21: return goToSite(task);
        case 9:
        case 10: return isInCity() ? openWorld() : director().popToRoot();
        case 11:
        case 13: return openMonster();
        case 12:
        case 23: return openMonster(task.completeValue1);
        case 16: return openWorld({.type = 5});
        default: return buildingProxy.getLocByTask(code) > 0 ? goToSite(task) : director().popToRoot();
    }
}
