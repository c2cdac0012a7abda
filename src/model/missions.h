// What the lord has to do, and what he gets for it: missions, daily quests and achievements.
#pragma once
#include "model/state.h"
#include "tables/lord.h"

#include <optional>

struct Mission {
    int code = 0;
    int step = 0;  // -1: done, its reward waits
    bool isComplete() const { return step == -1; }
    const TaskRow& row() const { return config::taskConfig[code]; }
};

class MissionsProxy : public Owner {
public:
    void setData(const Value& showMissions);
    void setFinishMission(const Value& push);
    const std::vector<Mission>& getMissions() const { return missions; }  // first the one of the main line
    const Mission* getMission(int code) const;
    const Mission* getFirstComplete() const;
    int getFinishMissionsCount() const;

private:
    std::vector<Mission> missions;
};

class DailyRewardProxy : public Owner {
public:
    static constexpr std::array boxes{30, 70, 120, 180, 260, 340, 420, 500, 580};  // points for each

    void setData(const Value& dailyEvents);
    void setPoints(const Value& points);  // pushed; the quests are asked for anew
    int getPoints() const { return data.points; }
    int64_t getRefreshTime() const { return data.nextRefreshTime; }
    std::optional<int64_t> getItemByCode(int code) const;  // progress of a quest that the day has
    int getSteps(const DailyQuestRow& quest) const;        // done, of its phase
    static int stepsOf(const DailyQuestRow& quest, int64_t progress);
    bool getBoxState(int box) const;                // 1 to 9: claimed
    std::vector<int> getFinishDailyReward() const;  // boxes to claim

private:
    struct Quest {
        int64_t value = 0;
        FIELDS(value)
    };
    struct Day {
        int points = 0;
        std::map<int, Quest> items;
        std::vector<int> state;
        Seconds nextRefreshTime;
        FIELDS(points, items, state, nextRefreshTime)
    } data;
};

struct Achievement {
    int code = 0;
    int step = 0;     // READY: a grade is reached, its reward waits
    int level = 0;    // grades claimed
    int64_t num = 0;  // progress towards the next one
    FIELDS(code, step, level, num)

    enum { READY = -1, COMPLETE = -2 };
};

class HonorProxy : public Owner {
public:
    void load(std::function<void()> then);  // asks anew: their progress isn't pushed
    void setData(const Value& achievements);
    void initData(const Value& player);  // the login tells only the counts
    void updateAchievement(const Value& record);

    const Achievement* getAchievement(int code) const;
    static std::vector<const AchievementRow*> getAchievement();  // those listed at the castle level
    int getCompletedCount() const;                               // whose reward waits
    int getCompletedAchievementCount() const;                    // grades
    int getMedalCount() const;
    static int getAchievementCount();  // grades that there are

private:
    std::optional<std::map<int, Achievement>> achievements;
    int completed = 0, levels = 0, medals = 0;  // until then
};

namespace proxy {
inline MissionsProxy& missionsProxy = stateObject<MissionsProxy>();
inline DailyRewardProxy& dailyRewardProxy = stateObject<DailyRewardProxy>();
inline HonorProxy& honorProxy = stateObject<HonorProxy>();
}  // namespace proxy
