/*
 * Turns a mission's table row and its progress into texts and pictures, claims its reward, and
 * leads the player to where it is done. A claim goes to the server, and its reply is applied to
 * the model before the winnings are shown, since these are worked out from the changed model. The
 * way to a mission depends on the deed of its row: some open a screen or the world map, the rest
 * go through goToSite() to a building in the city.
 */
#include "ui/cells/mission.h"

#include "engine/image.h"
#include "engine/notice.h"
#include "link/plugin.h"
#include "link/request.h"
#include "model/equip.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "model/world.h"
#include "tables/text.h"
#include "ui/doors/alliance.h"
#include "ui/doors/equip.h"
#include "ui/doors/events.h"
#include "ui/doors/lord.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/openers.h"

using proxy::buildingProxy;

std::string titleOf(const TaskRow& mission) { return text(mission.name, mission.para2); }

void showIcon(const Node& in, const TaskRow& mission) {
    const auto path = [](const std::string& icon) { return icon.empty() ? "" : "icon/" + icon + ".png"; };
    in.find<Image>("img_icon").setPicture(path(mission.icon1));
    in.find<Image>("img_icon2").setPicture(path(mission.icon2));
}

// A complete mission shows the full target whatever its step says, so with a target of 5 it reads
// as 5 of 5.
std::string progressOf(const Mission& mission) {
    const int target = mission.row().para2;
    return shareText(mission.isComplete() ? target : mission.step, target);
}

// Step 3 of 5 gives 100 * 3 / 5 = 60; the conversion to float keeps the fraction, as with 1 of 3.
float percentOf(const Mission& mission) {
    return mission.isComplete() ? 100 : 100 * float(mission.step) / float(mission.row().para2);
}

constexpr int RATE = 2900101, FAN_PAGE = 2900102;

bool asksForVisit(const Mission& mission) {
    return !mission.isComplete() && (mission.code == RATE || mission.code == FAN_PAGE);
}

// The request goes out first and the page opens without waiting for the reply; `finished` belongs
// to the request, not to the visit.
static void visitPage(int mission, std::function<void()> finished) {
    Request::send(
        "FinishFaceBookTask", {{"missionCode", mission}}, {.success = applyReply, .finished = std::move(finished)});
    if (mission == RATE) plugin::gotoAppGoogleStore();
    else plugin::openFacebookPage();
}

// Amounts of zero or less are left out, so a reward without wood has no entry for it. The quality
// in the row is one higher than the one equipItem() takes: 3 there is passed as 2.
static Items gainsOf(const TaskRow& mission, int64_t exp) {
    Items gains;
    for (auto [kind, amount] :
        {std::pair{"exp", exp}, {"food", mission.food}, {"wood", mission.wood}, {"gold", mission.gold}})
        if (amount > 0) gains.push_back(itemOf(kind, amount));
    for (auto& gift : mission.rewards) gains.push_back(equipItem(gift.code, gift.quality - 1, 1));
    return gains;
}

void claimMission(const Mission& mission, std::function<void()> finished) {
    // The callbacks keep this copy of the code and look the row up again, so they don't depend on
    // the caller's mission still being there when the reply comes.
    const int code = mission.code;
    if (asksForVisit(mission)) return visitPage(code, std::move(finished));
    Request::send("Mission_Complete", {{"missionCode", code}},
        {.success =
                [](const Value& reply) {
                    // This must run before the screen callback: `before` was read when the request
                    // was made, and only the applied reply makes the difference the gained
                    // experience. From 1000 to 1200 shows 200.
                    applyWithLevel(reply);
                    for (Value gift : reply["addGifts"]) proxy::equipProxy.insertEquip(gift);
                },
            .screen =
                [code, before = proxy::userProxy.getWholeExp()](const Value&) {
                    // Good counsel doubles it.
                    showWinnings(gainsOf(config::taskConfig[code], proxy::userProxy.getWholeExp() - before));
                    fire(notice::GET_REWARD, {{"code", code}});
                },
            .finished = std::move(finished)});
}

// In the city, where it is done. What isn't built there yet is to be built first.
static void goToSite(const TaskRow& mission) {
    static constexpr Deed BY_RING[] = {Deed::Raise, Deed::Harvest, Deed::Train, Deed::Rebuild, Deed::Research,
        Deed::Forge};  // done with a button of the building's ring menu
    const Deed deed = mission.deed();
    CityVisit visit{.site = buildingProxy.siteForMission(mission.code), .level = deed == Deed::Train ? mission.lv : 0};
    // Research is always done in the college. For other deeds the row's `go` names the building,
    // and completeValue2 does so where `go` is 0.
    const int hall = deed == Deed::Research ? building::college : mission.go ? mission.go : mission.completeValue2;
    if (config::tempBuilding.find(hall)) {
        visit.build = hall;
        // The site found for the mission itself has precedence; the hall's own site is only looked
        // up when there is none.
        if (visit.site == noSite) visit.site = buildingProxy.siteFor(hall);
    }
    const Building* building = buildingProxy.getBuilding(visit.site);
    // The first tap on a hall whose work is done fetches what it has made.
    const bool isDone =
        building && building->status == building::working && buildingProxy.getTimeLeft(*building).seconds <= 0;
    // The deed is passed on only for a building that stands, has no finished work waiting, and
    // offers the deed in its ring menu; otherwise the visit just leads to the site.
    if (building && !isDone && std::ranges::count(BY_RING, deed)) visit.deed = deed;
    openCity(visit);
}

void goToMission(int code) {
    auto& mission = config::taskConfig[code];
    switch (mission.deed()) {
        case Deed::Gather: return openWorld({.type = mission.completeValue2});  // that resource
        case Deed::World: return openWorld({.type = resource::food.field});
        // Both deeds start from the world map: from the city it is opened, from elsewhere the
        // screens above the root are closed.
        case Deed::Raid:
        case Deed::Scout: return isInCity() ? openWorld() : director().popToRoot();
        case Deed::Monsters:
        case Deed::Hunt: return openMonster();
        case Deed::Monster:
        case Deed::StrongMonster: return openMonster(mission.completeValue1);
        case Deed::Ruins: return openWorld({.type = MapObject::ruins});
        case Deed::Donate: return proxy::userProxy.guildId ? cls::SceneUnionTech.push() : cls::SceneJoinUnion.push();
        case Deed::Alliance: return cls::SceneJoinUnion.push();
        case Deed::Talents: return cls::SceneLordSkill.push();
        case Deed::Activity: return cls::SceneActivityCenter.push();
        // Where openForge() returns false, the player is led to the building instead.
        case Deed::Forge: return openForge() ? void() : goToSite(mission);
        default: return goToSite(mission);
    }
}
