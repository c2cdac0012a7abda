// Achievements: what the lord has ever done, grade by grade, each with its gold.
#include "server/activity/activities.h"
#include "server/lord/missions.h"
#include "server/message.h"
#include "server/realm.h"
#include "tables/lord.h"
#include "tables/war.h"

namespace server {

// By achievement: grades that were claimed, and those that he has heard of.
static const Part<Counts> claimedBy("honours"), toldOf("honoursTold");

static int64_t progressOf(const Player& player, int goal) {
    enum Goal {
        SAWMILLS = 137000,
        FARMS,
        SAWMILL_LEVEL,
        FARM_LEVEL,
        IRON_LEVEL,
        SILVER_LEVEL,
        RESEARCH = 137008,
        SOLDIERS = 137010,
        CASTLE_LEVEL = 137062,
        POWER = 137067,
        KILLS,
        MONSTERS = 6505106,
        GATHERED,
        HEALED,
        HELPED,
        RUINS
    };
    auto count = [&](int code) {
        return std::ranges::count_if(player.buildings, [code](auto& each) { return each.second.code == code; });
    };
    auto deeds = [&](Deed deed) { return countOf(deedsOf(player), deed); };
    int64_t sum = 0;
    switch (goal) {
        case SAWMILLS: return count(building::sawmill);
        case FARMS: return count(building::farm);
        case SAWMILL_LEVEL: return player.levelOf(building::sawmill);
        case FARM_LEVEL: return player.levelOf(building::farm);
        case IRON_LEVEL: return player.levelOf(building::ironMine);
        case SILVER_LEVEL: return player.levelOf(building::mithrilMine);
        case CASTLE_LEVEL: return player.castleLevel();
        case POWER: return player.powers()["force"].num();
        case KILLS: return realm().lords[player.uid].killingNum;
        case RESEARCH:
            for (auto& [code, level] : player.research) sum += level;
            return sum;
        case SOLDIERS:
            for (auto& [code, num] : player.army) sum = std::max<int64_t>(sum, config::tempArms[code].level);
            return sum;
        case MONSTERS: return deeds(Deed::Monsters);
        case GATHERED: return deeds(Deed::Gather);
        case HEALED: return deeds(Deed::Heal);
        case HELPED: return deeds(Deed::Help);
        case RUINS: return deeds(Deed::Ruins);
        default: return 0;
    }
}

static Value honour(const Player& player, const AchievementRow& row) {
    auto claimed = claimedBy(player).find(row.code);
    const int64_t level = claimed == claimedBy(player).end() ? 0 : std::max<int64_t>(claimed->second, 0);
    if (level >= int64_t(row.reward.size())) return {{"code", row.code}, {"level", level}, {"step", CLAIMED}};
    auto& goal = row.description[size_t(level)];
    const int64_t num = progressOf(player, goal.text);
    return {{"code", row.code}, {"level", level}, {"num", num}, {"step", num >= goal.value ? DONE : level}};
}

static std::map<int, Value> listed(const Player& player) {
    std::map<int, Value> all;
    for (auto& row : config::tempAchievement)
        if (row.level <= player.castleLevel()) all[row.code] = honour(player, row);
    return all;
}

Value honours(const Player& player) { return toValue(listed(player)); }

void tellOfHonours(Player& player) {
    for (auto& [code, record] : listed(player)) {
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
    demand(record["step"].num() == DONE && content["level"].num() == level, Refusal::NotYet);
    player.gold += row->reward[size_t(level)];
    ++claimedBy(player)[row->code];
    return {{"gold", player.gold}, {"achievements", honours(player)}};
});

}  // namespace server
