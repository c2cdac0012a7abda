/*
 * Gathers what is told of a lord and lays it out in cards and lists. ownRecord() fills from the
 * player's own proxies the same LordRecord that the server sends for others, so showLord() and
 * addStatistics() need not know whose it is. addStatistics() works out the totals and passes them
 * to addSection() as pairs of label and value. Nothing is kept here between calls.
 */
#include "lord/lordrecord.h"

#include "model/missions.h"
#include "model/user.h"
#include "ui/format.h"
#include "ui/outside.h"

using proxy::userProxy, proxy::honorProxy;

LordRecord ownRecord() {
    // The degree below is a whole percentage, cut off and not rounded: 7 of 30 gives 700 / 30 =
    // 23. If there are no achievements it is 0, which avoids a division by zero.
    const int grades = HonorProxy::getAchievementCount();
    // Designated initializers must follow the order in which LordRecord declares its fields. The
    // result is a copy of the moment and does not follow later changes of the proxies.
    return {.uid = UserProxy::uid,
        .name = userProxy.name,
        .head = userProxy.head,
        .guildShortName = userProxy.guildShortName,
        .guildId = userProxy.guildId,
        .image = userProxy.image,
        .sid = userProxy.kingdom,
        .lv = userProxy.getUserLevel(),
        .medalNum = honorProxy.getMedalCount(),
        .completedAchievementsDegree = grades ? honorProxy.getCompletedAchievementCount() * 100 / grades : 0,
        .force = userProxy.getPower(),
        .killingNum = userProxy.kills,
        .attackCityWinNum = userProxy.attackWins,
        .attackCityLoseNum = userProxy.attackLosses,
        .defenseCityWinNum = userProxy.defenseWins,
        .defenseCityLoseNum = userProxy.defenseLosses,
        .scoutNum = userProxy.scoutCount,
        .lossArmyNum = userProxy.losses,
        .treatArmyNum = userProxy.healedTroops,
        .isShowEquip = userProxy.isShowEquip};
}

void showLord(Node& card, const LordRecord& lord) {
    updateHead(card.find<Image>("img_head"), lord.image, lord.head);
    setTexts(card, {{"txt_name", lordName(lord.guildShortName, lord.name)},
                       {"txt_kingdom", text(108533) + std::to_string(lord.sid)}, {"txt_level", levelText(lord.lv)},
                       {"txt_power", text(108553) + number_format(lord.force)},
                       {"txt_kills", text(108554) + number_format(lord.killingNum)},
                       {"txt_achievement", text(137072) + ": " + percentText(lord.completedAchievementsDegree)},
                       {"txt_medal", fmt::format("{}: {}", text(137073), lord.medalNum)}});
}

void addSection(ListView& list, const Words& title, const std::vector<InfoLine>& lines) {
    constexpr const char* FILE_NAME = "layout/Node_InfoBase.csb";
    setTexts(list.addRow<FormNode>(FILE_NAME, "title"), {{"txt_title", title}});
    bool isBanded = true;
    for (auto& line : lines) {
        auto& row = list.addRow<FormNode>(FILE_NAME, "line");
        setTexts(row, {{"txt_buffitle", line.label}, {"txt_buffvalue", line.value}});
        // The exchange gives the present value and flips it, so the first, third and fifth lines
        // have a background. Each section starts anew.
        row.find("bg").setVisible(std::exchange(isBanded, !isBanded));
    }
}

void addStatistics(ListView& list, const LordRecord& lord) {
    // The share of wins below is a whole-number division: 7 wins and 2 losses give 700 / 9 = 77.
    // It is made only if there are wins, so the divisor cannot be 0 for a lord without fights.
    const int64_t wins = lord.attackCityWinNum + lord.defenseCityWinNum;
    const int64_t losses = lord.attackCityLoseNum + lord.defenseCityLoseNum;
    addSection(list, 105010,
        {{105011, number_format(wins)}, {105012, number_format(losses)}, {105013, number_format(lord.attackCityWinNum)},
            {105014, number_format(lord.attackCityLoseNum)}, {105015, number_format(lord.defenseCityWinNum)},
            {105016, percentText(wins ? double(wins * 100 / (wins + losses)) : 0)},
            {105017, number_format(lord.scoutNum)}, {105018, number_format(lord.killingNum)},
            {105019, number_format(lord.lossArmyNum)}, {105020, number_format(lord.treatArmyNum)}});
}
