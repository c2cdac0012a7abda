// What the login brings, and in which order the state objects get it.
#include "engine/store.h"
#include "link/request.h"
#include "model/allianceevent.h"
#include "model/alliancewar.h"
#include "model/block.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/chat.h"
#include "model/defense.h"
#include "model/equip.h"
#include "model/global.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/hospital.h"
#include "model/location.h"
#include "model/lordskill.h"
#include "model/mail.h"
#include "model/missions.h"
#include "model/notices.h"
#include "model/notification.h"
#include "model/shop.h"
#include "model/stateobject.h"
#include "model/study.h"
#include "model/system.h"
#include "model/unlock.h"
#include "model/user.h"
#include "model/watchtower.h"
#include "model/welfare.h"
#include "model/wish.h"
#include "model/worker.h"
#include "tables/bonuses.h"

// Instantiates the state object of Globals here, so that other files can link to it.
template Globals& stateObject<Globals>();

// Hands each part of the player's record to the object that keeps it. setPlayer comes first, so
// that uid, kingdom, stocks and levels are already the new ones when the others are filled.
// Objects that need several keys, such as heroProxy and healProxy, get the whole record and pick
// them out themselves.
void UserProxy::setData(const Value& reply) {
    Value player = reply["player"];
    setPlayer(player);
    proxy::guideProxy.setData(int(player["guideID"].num()), int(player["guideChapter"].num()));
    // Has no effect while the server hasn't been told of a step, so a repeated login doesn't undo
    // what was done here meanwhile.
    proxy::guideProxy.setFlag(int(player["guideFlag"].num()));
    proxy::armsProxy.setData(player["army"], player["traps"]);
    proxy::buildingProxy.setData(player["buildings"]);
    proxy::workerProxy.setData(player["workers"]);
    proxy::missionsProxy.setData(player["showMissions"]);
    proxy::goodsProxy.setData(player["tools"]);
    proxy::equipProxy.setData(player["storage"]);
    proxy::locationProxy.setData(player["collectionCoordinates"]);
    proxy::studyProxy.setData(player["collegeBuff"]);
    proxy::wishProxy.setData(player["wishTimes"]);
    proxy::defenseProxy.setData(player);
    proxy::heroProxy.setData(player);
    proxy::dailyRewardProxy.setData(player["dailyEvents"]);
    setBattleField(player["battleField"]);
    proxy::blockProxy.setData(player["blockUsers"]);
    proxy::lordSkillProxy.setData(player["lordSkill"]);
    // A missing number must not be read as 0 points.
    if (Value points = player["skillPoint"]) proxy::lordSkillProxy.setPoints(int(points.num()));
    proxy::lordSkillProxy.setActiveSkillData(player["lordActiveSkill"]);
    proxy::notificationProxy.setData(player["messageNotification"]);
    proxy::unlockPositionProxy.setData(player["unlockPositions"]);
    proxy::honorProxy.setData(player["achievements"]);
    proxy::honorProxy.initData(player);
    proxy::watchtowerProxy.setData(player["militaryInformation"]);
    proxy::healProxy.setData(player);
    proxy::unionWarProxy.setData(player["actionList"]);
    proxy::buffProxy.setData(player["totalBuff"]);
    proxy::shopProxy.setData(player["firstCharge"]);
    proxy::shopProxy.setMonthlyCard(player["monthlyCard"]);
    proxy::shopProxy.setPackagePush(player["eventPackagePush"]);
    proxy::timeRewardProxy.setData(player["timeReward"]);
    proxy::chatRoomProxy.setData(player);
    proxy::eventProxy.setData(player["eventScoreCurrentStage"], player["eventScoreNextStageBeginTime"]);
    proxy::allianceEventProxy.setData(
        player["guildEventScoreCurrentStage"], player["guildEventScoreNextStageBeginTime"]);
    proxy::limitedActivityProxy.setData(player);
    proxy::reChargeProxy.setData(player);
    proxy::emailProxy.load({.failure = [](const Value&) {}, .needsChannel = false});  // silently
}

// What a later login lacks stays as it was.
void UserProxy::setPlayer(const Value& record) {
    auto take = [&](auto& field, std::string_view key) {
        if (Value value = record[key]) fill(field, value);
    };
    // But these are left out when they are at rest.
    nva = christmasSocksIsOpen = kingLevelState = randomDoubleType = randomDoubleCode = 0;
    sevenNumberOfDay = sevenCompleteCount = 0;
    sevenEndTime = 0;
    isShowEquip = 1;

    // Has to follow the resets, or they would wipe what the record has just brought.
    fill<Player>(*this, record);
    take(uid, "uid");
    store::set("uid", uid);
    // Lies one level deeper, in setting, and so is read apart; without it the 1 set above holds.
    if (Value show = record["setting"]["isShowEquip"]) isShowEquip = int(show.num());
    // Worked out from levelReward, so it must come after the fill.
    hasReward = !levelReward.empty();

    for (auto& resource : RESOURCES) setStock(resource, record[resource.key]);
    take(level, "lv");
    take(exp, "exp");
    take(energy, "manual");
    take(energyRefreshTime, "manualLastRefreshTime");
    take(vipLevel, "vipLevel");
    take(vipPoints, "vipPoints");
    take(vipEndTime, "vipEndTime");
    take(unreadMailNum, "unreadMailNum");
    take(firstEventPackage, "firstEventPackage");
    take(capitalInfo, "capitalInfo");

    take(donationEndTime, "guildDonationEndTime");
    take(packageNextRefreshReTime, "packageNextRefreshTime");
    take(cityBuff, "usingGoods");
    take(comment_reward, "isReceiveMarkScoreReward");
    take(invitedNum, "invitingNum");
    take(inviteCode, "myInvitationCode");

    setFigures(record);
    setGuildInfo(record["guildInfo"]);
    setGoblin(record["goblin"]);
    setRecommendedMission(record["recommendMissions"]);
    setHeavenRewards(record["heavenTreasure"]["rewards"]);
    setHeavenRewardsWon(record["heavenTreasure"]["heavenTreasureStatus"]);
    // The present language is the default, so a record without one changes nothing.
    setLanguage(record["language"].text(language));

    // Must be asked before sid overwrites kingdom. With kingdom 5 shown and a new sid of 7, both
    // become 7; if 9 was on show, toKingdomSid stays 9 and only kingdom changes.
    bool shown = global.toKingdomSid == kingdom;  // when the connection was lost, it may have been another one
    take(kingdom, "sid");
    if (shown) global.toKingdomSid = kingdom;
    // These counters aren't guarded like the fields taken above: each login writes them, whether
    // or not the record has them.
    global.equipFreeTime = int(record["refineInfo"]["refineNum"].num());
    global.taskCompleteCount = int(record["taskCompleteCount"].num());
    global.eventPackagePayCount = int(record["eventPackagePayCount"].num());
    setCoolingClock(record["coolingClock"]);
}

// Of all the clocks only that of the peace shield is used. When it is missing, the former
// peaceTime stays; it isn't set to 0.
void setCoolingClock(const Value& ends) {
    if (Value end = ends[buff::peaceShield]) global.peaceTime = secondsUp(end.num());
}

void setCastleSkin(int code) {
    // Set before the notice is fired, so that those who hear it find the new skin.
    global.castleSkin = code;
    auto* skin = config::castleSkins.find(code);
    fire(notice::REFRESH_CITY_BUILD, {{"csbFile", skin ? skin->city : ""}});
}

// Gives the requests access to the state without their knowing its classes. They get functions,
// not values, so that uid and token are read at the moment of use and a new login counts at once;
// the server's clock goes the other way, from the link to systemProxy.
void connectState() {
    Request::hooks.playerId = [] { return UserProxy::uid; };
    Request::hooks.token = [] { return proxy::userProxy.tokenId; };
    Request::hooks.stored = stateChanged;
    Request::hooks.serverTime = [](double said, double travelled) { proxy::systemProxy.hear(said, travelled); };
}
