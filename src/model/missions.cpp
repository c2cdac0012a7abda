/*
 * Keeps the player's missions, daily quests and achievements as the server tells them, and works
 * out what can be claimed. Keyed parts of a reply replace a proxy's data through its setData,
 * which leaves the held data alone when the value is absent. Pushes change a single record
 * instead, or set the daily points and ask for the rest. The achievement records are missing until
 * a reply brings them; up to then the counts that initData took from the login stand in for them.
 */
#include "model/missions.h"

#include "link/request.h"
#include "model/guide.h"
#include "model/stateobject.h"
#include "model/user.h"

template MissionsProxy& stateObject<MissionsProxy>();
template DailyRewardProxy& stateObject<DailyRewardProxy>();
template HonorProxy& stateObject<HonorProxy>();

using namespace proxy;

static const ReplyKey keys[] = {
    {"showMissions", [](const Value& missions) { missionsProxy.setData(missions); }},
    {"dailyEvents", [](const Value& record) { dailyRewardProxy.setData(record); }},
    {"achievements", [](const Value& achievements) { honorProxy.setData(achievements); }},
};
static const PushCommand pushes[] = {
    {Push::mission, [](const Value& mission) { missionsProxy.setFinishMission(mission); }},
    {Push::achievement, [](const Value& achievement) { honorProxy.updateAchievement(achievement); }},
    {Push::dailyPoints, [](const Value& body) { dailyRewardProxy.setPoints(body["points"]); }},
};

void MissionsProxy::setData(const Value& showMissions) {
    if (!showMissions) return;
    missions.clear();
    // A code without a row in the task table is dropped here, so row() finds a real entry for
    // every mission that is kept.
    for (auto [code, step] : showMissions.members())
        if (Mission mission{int(toNumber(code)), int(step.num())}; mission.row().code) missions.push_back(mission);
    // False sorts before true: rows of order 1 come first, then those with neither predecessor nor
    // successor, then lower levels, and the code settles ties. The step takes no part, so
    // setFinishMission can change it without sorting again.
    auto place = [](const Mission& mission) {
        auto& row = mission.row();
        return std::tuple(row.order != 1, row.lastCode || row.nextCode, row.lv, mission.code);
    };
    std::sort(missions.begin(), missions.end(), [&](auto& a, auto& b) { return place(a) < place(b); });
}

// Null when he doesn't have that mission. The pointer leads into the vector, so it must not be
// kept past the next setData.
const Mission* MissionsProxy::getMission(int code) const {
    auto mission = std::ranges::find(missions, code, &Mission::code);
    return mission == missions.end() ? nullptr : &*mission;
}

const Mission* MissionsProxy::getFirstComplete() const {
    auto first = std::find_if(missions.begin(), missions.end(), [](auto& mission) { return mission.isComplete(); });
    return first == missions.end() ? nullptr : &*first;
}

int MissionsProxy::getFinishMissionsCount() const {
    return int(std::count_if(missions.begin(), missions.end(), [](auto& mission) { return mission.isComplete(); }));
}

void MissionsProxy::setFinishMission(const Value& push) {
    Value chapter = push["capitalInfo"];
    userProxy.setCapitalInfo(chapter);
    // When the push reports a new chapter, the guide takes over and no mission is touched.
    // Otherwise its code and step update the one mission, and a code that isn't held is ignored.
    if (int reached = int(chapter["capitalChange"].num())) return guideProxy.setChapterStep(reached);
    auto mission = std::ranges::find(missions, int(push["code"].num()), &Mission::code);
    if (mission != missions.end()) mission->step = int(push["step"].num());
}

void DailyRewardProxy::setData(const Value& dailyEvents) {
    if (!dailyEvents) return;
    data = read<Day>(dailyEvents);
}

// The points count at once, while the progress of the quests follows with the reply.
void DailyRewardProxy::setPoints(const Value& points) {
    if (points) fill(data.points, points);
    Request::send("Get_DailyReward_Info", {}, {.success = applyReply});
}

std::optional<int64_t> DailyRewardProxy::getItemByCode(int code) const {
    auto quest = data.items.find(code);
    return quest == data.items.end() ? std::nullopt : std::optional(quest->second.value);
}

int DailyRewardProxy::getSteps(const DailyQuestRow& quest) const {
    return stepsOf(quest, getItemByCode(quest.code).value_or(0));
}

// A para2 sets how much progress makes one step: with para2 = 5, a progress of 12 gives 2. Without
// it each unit is a step, except for the three codes here, which need the whole of para1: 25 with
// para1 = 10 gives 2. The lower bound of 1 prevents a division by zero.
int DailyRewardProxy::stepsOf(const DailyQuestRow& quest, int64_t progress) {
    const bool countsWhole = quest.code == 5000005 || quest.code == 5000018 || quest.code == 5000019;
    const int step = quest.para2 ? quest.para2 : countsWhole ? quest.para1 : 1;
    return int(progress / std::max(step, 1));
}

// Boxes count from 1, the list from 0. A box beyond the end of the server's list is unclaimed.
bool DailyRewardProxy::getBoxState(int box) const {
    return box >= 1 && size_t(box) <= data.state.size() && data.state[box - 1];
}

// With 130 points and only box 1 claimed, the thresholds 30, 70 and 120 are reached, so the result
// is 2 and 3.
std::vector<int> DailyRewardProxy::getFinishDailyReward() const {
    std::vector<int> open;
    for (int box = 1; box <= int(boxes.size()); ++box)
        if (data.points >= boxes[box - 1] && !getBoxState(box)) open.push_back(box);
    return open;
}

void HonorProxy::load(std::function<void()> then) {
    Request::send("GET_PLAYER_INFO", {{"typeName", "achievements"}}, {.success = [then](const Value& reply) {
        // The reply has to be applied first, so that the callback already sees the new records.
        applyReply(reply);
        then();
    }});
}

void HonorProxy::setData(const Value& records) {
    if (!records) return;
    // A fresh map takes the place of the old one, which also ends the use of the login's counts.
    fill(achievements.emplace(), records);
}

void HonorProxy::initData(const Value& player) {
    completed = int(player["achieveCompletedCount"].num());
    levels = int(player["achieveLevelCount"].num());
    medals = int(player["achieveMedalCount"].num());
}

void HonorProxy::updateAchievement(const Value& record) {
    // One record alone would make the map look complete and the counts far too low, so the whole
    // set is loaded instead.
    if (!achievements) return load([] {});
    (*achievements)[int(record["code"].num())] = read<Achievement>(record);
}

const Achievement* HonorProxy::getAchievement(int code) const {
    if (!achievements) return nullptr;
    auto held = achievements->find(code);
    return held == achievements->end() ? nullptr : &held->second;
}

static bool isListed(const AchievementRow& row) { return row.level <= userProxy.getLevel(); }

std::vector<const AchievementRow*> HonorProxy::getAchievement() {
    std::vector<const AchievementRow*> rows;
    for (auto& row : config::tempAchievement)
        if (isListed(row)) rows.push_back(&row);
    return rows;
}

// An achievement counts only while its reward waits and its row is listed at the present castle
// level; codes without a row are passed over.
int HonorProxy::getCompletedCount() const {
    if (!achievements) return completed;
    return int(std::count_if(achievements->begin(), achievements->end(), [](auto& each) {
        auto* row = config::tempAchievement.find(each.first);
        return each.second.step == Achievement::READY && row && isListed(*row);
    }));
}

int HonorProxy::getCompletedAchievementCount() const {
    if (!achievements) return levels;
    int sum = 0;
    for (auto& [code, each] : *achievements) sum += each.level;
    return sum;
}

// The third grade earns the medal: step 3 with level 2 counts, and so does READY with level 3, but
// not READY with level 2.
int HonorProxy::getMedalCount() const {
    if (!achievements) return medals;
    // The step says nothing of the grades while a reward waits, nor once all are claimed.
    return int(std::ranges::count_if(
        *achievements, [](auto& each) { return std::max(each.second.step, each.second.level) >= 3; }));
}

int HonorProxy::getAchievementCount() {
    int sum = 0;
    for (auto& row : config::tempAchievement) sum += int(row.reward.size());
    return sum;
}
