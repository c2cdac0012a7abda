/*
 * Shows on the buttons how many things wait behind them. A table joins the node of a badge to the
 * door of its screen and to a function that counts; one refresh goes through the whole table. Two
 * listeners fetch counts from the server, which the badges then read from the proxies.
 */
#include "engine/label.h"
#include "engine/notice.h"
#include "hud/parts.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/alliance.h"
#include "model/alliancewar.h"
#include "model/global.h"
#include "model/goods.h"
#include "model/hero.h"
#include "model/lordskill.h"
#include "model/missions.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/doors/alliance.h"
#include "ui/doors/events.h"
#include "ui/doors/heroes.h"
#include "ui/doors/lord.h"
#include "ui/doors/mail.h"
#include "ui/doors/shop.h"
#include "ui/format.h"
#include "ui/keep.h"

using proxy::userProxy;

namespace {
// The door is held by reference, so whether it has a screen is asked at each refresh and not when
// the table is made. The count is a plain function pointer: a lambda in the table can't capture
// anything.
struct Badge {
    const char* node;
    const Door& screen;  // without it the badge would call for nothing
    int (*count)();
};
}  // namespace

static int allianceCount() {
    if (!userProxy.guildId) return 0;  // attacks on his own city are no war of an alliance
    const int calls = int(proxy::unionHelpProxy.getData().size() + proxy::unionWarProxy.getData().size() +
                          proxy::unionWarProxy.getBlackData().size());
    if (config::settings.PP) return calls;  // the other edition's alliance has no gifts or treasures
    return calls + proxy::unionGiftProxy.getUnreadSum() + userProxy.getTreasureCount();
}

static const Badge BADGES[] = {
    {"img_count", cls::SceneHead,
        [] { return proxy::lordSkillProxy.getPoints() + proxy::honorProxy.getCompletedCount() + rankRewardCount(); }},
    {"img_taskCount", cls::SceneTask,
        [] {
            return proxy::missionsProxy.getFinishMissionsCount() +
                   int(proxy::dailyRewardProxy.getFinishDailyReward().size());
        }},
    {"img_rankCount", cls::SceneRank, rankRewardCount},
    {"img_HeroCount", cls::SceneNewHeroes, [] { return proxy::heroProxy.countReadyHeroes(); }},
    {"img_bagCount", cls::SceneGoods, [] { return proxy::goodsProxy.getUpCount(); }},
    {"img_mailCount", cls::SceneEmailNew, [] { return userProxy.getUnreadMailNum(); }},
    {"img_allianceCount", cls::SceneUnion, allianceCount},
    {"img_activityCount", cls::SceneActivityCenter,
        [] { return userProxy.getSevenTaskCompleteCount() + global.taskCompleteCount; }},
    {"img_benifitCount", cls::SceneWelfareCenter,
        [] {
            // The login reward counts as one more: counts of 2, 0 and 1 with a reward waiting give
            // 4.
            return userProxy.growthFundCount + userProxy.eightLoginCount + userProxy.kingHonorCount +
                   (userProxy.canRewardLogin ? 1 : 0);
        }},
};

static void show(const Node& layout, const Badge& badge) {
    Node& node = layout.find(badge.node);
    // Without a screen the count isn't even taken, and 0 hides the badge.
    const int count = badge.screen ? badge.count() : 0;
    node.setVisible(count > 0);
    node.find<Text>("txt_count").setText(number_format(count));
}

// A higher castle brings new gifts.
static void askForWelfare() {
    // The member pointer lets one helper fill either field. A reply without the key leaves the old
    // number in place.
    auto ask = [](std::string_view message, const char* key, int Player::*count) {
        Request::send(message, {}, {.success = [key, count](const Value& reply) {
            if (auto number = reply[key]) userProxy.*count = int(number.num());
        }});
    };
    ask("CS_GIFT_GROWTH_FUNK_INFO", "growthFundCount", &Player::growthFundCount);
    // The reply's key and the field differ in name here; the badge of the welfare center adds up
    // the field.
    ask("CS_CASTLE_UPGRADE_REWARD_INFO", "kingSevenDayRewardCount", &Player::kingHonorCount);
}

void addBadges(Node& layout) {
    keep(layout, [&layout] {
        // Badges that a layout lacks are passed over, so the table may name more than a layout
        // has.
        for (auto& badge : BADGES)
            if (layout.seek(badge.node)) show(layout, badge);
    });
    listenAlways(&layout, notice::UPDATE_CASTLE_LEVEL_GIFT, [](const Value&) { askForWelfare(); });
    // The unread gifts in allianceCount() come from this proxy, so it is loaded again after a new
    // login.
    keep(layout, {notice::LOGGED_IN_AGAIN}, [] { proxy::unionGiftProxy.load(); });
}
