// Achievements: what the lord has ever done, grade by grade, each with its gold.
#include "server/lord/missions.h"
#include "server/lord/reached.h"
#include "server/message.h"
#include "server/realm.h"
#include "tables/lord.h"

namespace server {

// By achievement: grades that were claimed, and those that he has heard of.
static const Part<Counts> claimedBy("honours"), toldOf("honoursTold");

// The goal's text number tells which deed is meant, and for buildings which one. Kills come from
// the realm's own entry for the lord. A number missing from the table makes at() throw, so a new
// kind of goal needs its line here.
static int64_t progressOf(Player& player, const AchievementRow::Goal& goal) {
    constexpr int KILLS = 137068;
    static const std::map<int, std::pair<Deed, int>> ASKED = {{137000, {Deed::Build, building::sawmill}},
        {137001, {Deed::Build, building::farm}}, {137002, {Deed::Raise, building::sawmill}},
        {137003, {Deed::Raise, building::farm}}, {137004, {Deed::Raise, building::ironMine}},
        {137005, {Deed::Raise, building::mithrilMine}}, {137008, {Deed::Research, 0}}, {137010, {Deed::Rank, 0}},
        {137062, {Deed::Raise, building::castle}}, {137067, {Deed::Power, 0}}, {6505106, {Deed::Monsters, 0}},
        {6505107, {Deed::Gather, 0}}, {6505108, {Deed::Heal, 0}}, {6505109, {Deed::Help, 0}},
        {6505110, {Deed::Ruins, 0}}};
    if (goal.text == KILLS) return realm().lords[player.uid].killingNum;
    auto [deed, subject] = ASKED.at(goal.text);
    return reached(player, deed, subject, goal.value);
}

// The level is the count of claimed grades and so the index of the next one. With one claimed and
// a next goal of 100, progress 120 gives DONE and 80 gives step 1. When no grade is left, the step
// is CLAIMED and num is omitted.
static Value honour(Player& player, const AchievementRow& row) {
    auto claimed = claimedBy(player).find(row.code);
    const int64_t level = claimed == claimedBy(player).end() ? 0 : std::max<int64_t>(claimed->second, 0);
    if (level >= int64_t(row.reward.size())) return {{"code", row.code}, {"level", level}, {"step", CLAIMED}};
    auto& goal = row.description[size_t(level)];
    const int64_t num = progressOf(player, goal);
    return {{"code", row.code}, {"level", level}, {"num", num}, {"step", num >= goal.value ? DONE : level}};
}

static std::map<int, Value> listed(Player& player) {
    std::map<int, Value> all;
    // Achievements above the castle's level are left out entirely, so they aren't announced
    // either.
    for (auto& row : config::tempAchievement)
        if (row.level <= player.castleLevel()) all[row.code] = honour(player, row);
    return all;
}

Value honours(Player& player) { return toValue(listed(player)); }

void tellOfHonours(Player& player) {
    for (auto& [code, record] : listed(player)) {
        // Grades count from 1 here, since 0 in toldOf means he has heard of none. Grade 1 is told
        // once; after it is claimed, grade 2 gets its own push.
        const int64_t grade = record["level"].num() + 1;
        if (record["step"].num() != DONE || toldOf(player)[code] >= grade) continue;
        toldOf(player)[code] = grade;
        player.push(Push::achievement, record);
    }
}

static const Message complete("Achievement_Complete", [](Player& player, const Value& content) -> Value {
    auto* row = config::tempAchievement.find(int(content["achievementCode"].num()));
    demand(row, "There is no such achievement");
    const Value record = honour(player, *row);
    const int64_t level = record["level"].num();
    // The client must name the grade: a second request for level 0 finds level 1 and is refused.
    demand(record["step"].num() == DONE && content["level"].num() == level, Refusal::NotYet);
    player.gold += row->reward[size_t(level)];
    // Raised after the gold was read by the old level, and before the reply lists the
    // achievements.
    ++claimedBy(player)[row->code];
    return {{"gold", player.gold}, {"achievements", honours(player)}};
});

}  // namespace server
