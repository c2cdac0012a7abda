/*
 * Turns the server's news of help from an ally into a new end of the job concerned and a toast
 * that names the helper. The push hands its record to toastMessage, where the type picks the job:
 * a building, the treatment of the wounded, the college or the blacksmith. The new end goes
 * straight into that job's own state, and the toast follows last.
 */
#include "model/help.h"

#include "model/alliance.h"
#include "model/building.h"
#include "model/hospital.h"
#include "model/notices.h"
#include "model/stateobject.h"
#include "model/user.h"
#include "model/worker.h"
#include "tables/city.h"
#include "tables/goods.h"
#include "tables/text.h"

template HelpProxy& stateObject<HelpProxy>();

static const PushCommand push(Push::helped, [](const Value& help) { proxy::helpProxy.toastMessage(help); });

void HelpProxy::toastMessage(const Value& help) {
    auto& buildings = proxy::buildingProxy;
    auto& user = proxy::userProxy;
    auto* member = proxy::unionMemberProxy.getMemberByUid(help["helpUid"].text());
    // A helper who isn't in the member list goes by the name of the alliance.
    std::string helper = member ? member->name : user.getGuildInfo()["name"].text();
    std::string message;
    Value time = help["time"], task = help["taskId"];
    if (!time) return;
    switch (help["type"].num()) {
        case 1:
            // Here the task is a building's id. If it isn't found, the message stays empty and no
            // toast appears; the other types tell of the help in any case.
            if (auto* building = buildings.getBuildingById(task.num())) {
                fill(building->isTornDown() ? building->endDestroyTime : building->endUpgradeTime, time);
                proxy::workerProxy.setEnd(building->id, time);
                message = text(115094, helper, help["level"].num(), text(config::tempBuilding[building->code].name));
            }
            break;
        case 2:
            proxy::healProxy.setTreatEndTime(time);
            message = text(115093, helper);
            break;
        case 3:
            if (auto* college = buildings.getBuildingByCode(building::college)) fill(college->studyEndTime, time);
            message = text(115092, helper, text(config::tempCollegeBuff[int(task.num())].name));
            break;
        case 4:
            if (auto* blacksmith = buildings.getBuildingByCode(building::blacksmith))
                fill(blacksmith->workEndTime, time);
            message = text(115095, helper, text(config::DB_tempEquips[int(help["equipCode"].num())].name));
            break;
    }
    if (!message.empty()) fire(notice::TOAST, {{"text", message}});
}
