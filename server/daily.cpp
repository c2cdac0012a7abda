// The quests of a day: what the player does brings points, and the points open chests.
#include "model/missions.h"
#include "server/message.h"
#include "server/missions.h"

namespace server {

static constexpr auto& boxes = DailyRewardProxy::boxes;

// Gives the stored day while its refresh time is ahead, otherwise an empty one. That new day isn't
// stored here, but by the first change that calls remember. Its end is the next multiple of DAY:
// at day 1.5 that is (1 + 1) * DAY, and exactly on a boundary it is a whole day later.
static Value today(const Player& player) {
    constexpr int64_t DAY = 86'400'000;
    Value day = player.more["today"];
    if (day["nextRefreshTime"].num() > now()) return day;
    return {{"items", Value::map({})},
            {"state", Value::list(std::vector<Value>(boxes.size(), Value(0)))},
            {"nextRefreshTime", (now() / DAY + 1) * DAY}};
}

Value dailyRecord(const Player& player) {
    Value day = today(player);
    std::vector<Value::Member> items;
    // A deque leaves its strings in place as it grows, so references to earlier codes stay valid;
    // a vector could move them.
    std::deque<std::string> codes;
    int64_t points = 0;
    for (auto& quest : config::tempDailyQuest) {
        const int64_t value = day["items"][quest.code].num();
        items.emplace_back(codes.emplace_back(std::to_string(quest.code)), Value{{"value", value}});
        // Steps beyond the quest's phase bring nothing: with phase 5 and 2 points a step, 7 steps
        // give 10 points. The value itself may go on growing.
        points += std::min(DailyRewardProxy::stepsOf(quest, value), quest.phase) * quest.point;
    }
    return day.with("items", Value::map(items)).with("points", points);
}

void countQuest(Player& player, Quest quest, int64_t count) {
    const std::string code = std::to_string(int(quest));
    if (count <= 0 || player.castleLevel() < config::tempDailyQuest[int(quest)].lv) return;
    // Taken before the count is stored, so that the client hears only of counts that changed the
    // points.
    const int64_t before = dailyRecord(player)["points"].num();
    Value day = today(player), items = day["items"];
    player.remember("today", day.with("items", items.with(code, items[code].num() + count)));
    if (int64_t points = dailyRecord(player)["points"].num(); points != before)
        player.push(18010, {{"points", points}});
}

static const Message record("Get_DailyReward_Info", [](Player& player, const Value&) -> Value {
    return {{"dailyEvents", dailyRecord(player)}};
});

static const Message open("Get_DailyReward", [](Player& player, const Value& content) -> Value {
    const int64_t box = content["index"].num();
    demand(box >= 1 && box <= int64_t(boxes.size()), "There is no such chest");
    Value day = dailyRecord(player), state = day["state"];
    // Chests are numbered from 1, their limits and states from 0. An opened chest is refused like
    // one that lacks points.
    demand(day["points"].num() >= boxes[size_t(box) - 1] && !state[size_t(box) - 1].flag(), Refusal::NotYet);
    std::vector<Value> opened(state.begin(), state.end());
    opened[size_t(box) - 1] = 1;
    // Changes the plain day from today, not the record, whose points are worked out anew each time
    // and needn't be stored.
    player.remember("today", today(player).with("state", Value::list(opened)));

    std::vector<Value::Member> rewards;
    // The contents depend on the castle's level at the time of opening. A kind that is neither
    // experience nor one of the four resources is read as the number of an item.
    for (auto& [kind, count] : config::tempDailyQuestReward[player.castleLevel()].box(int(box))) {
        rewards.emplace_back(kind, count);
        if (kind == "exp") player.gainExp(count);
        else if (kind == "food") player.food += count;
        else if (kind == "wood") player.wood += count;
        else if (kind == "iron") player.iron += count;
        else if (kind == "silver") player.silver += count;
        else player.tools[int(toNumber(kind))] += count;
    }
    return {{"dailyEvents", dailyRecord(player)}, {"reward", Value::map(rewards)}};
});

}  // namespace server
