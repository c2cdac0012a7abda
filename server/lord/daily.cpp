// The quests of a day: what the player does brings points, and the points open chests.
#include "model/missions.h"
#include "server/lord/missions.h"
#include "server/mail/mail.h"
#include "server/message.h"

namespace server {

// Counts what a player does in a day, turns it into points and pays chests for them. The state is
// one Day kept with the player and reached through today(), which swaps in a fresh one when the
// old has ended and mails the chests he earned but left closed. The midnight beat does the same
// without a request. countQuest adds deeds, dailyRecord reports them, and Get_DailyReward opens a
// chest.
static constexpr auto& boxes = DailyRewardProxy::boxes;

namespace {
// A Day that was never used has nextRefreshTime 0, which today() takes for an end long past, so
// the first real day starts with yesterday at 0.
struct Day {
    Counts items;               // what he has done, by quest
    std::map<int, int> opened;  // chests
    int64_t nextRefreshTime = 0;
    int64_t yesterday = 0;  // his points then
    FIELDS(items, opened, nextRefreshTime, yesterday)

    int64_t points() const {
        int64_t sum = 0;
        for (auto& [code, value] : items) {
            auto& quest = config::tempDailyQuest[code];
            // Steps beyond the quest's phase bring nothing: with phase 5 and 2 points a step, 8
            // steps give 10.
            sum += std::min(DailyRewardProxy::stepsOf(quest, value), quest.phase) * quest.point;
        }
        return sum;
    }
};
}  // namespace

// Chests count from 1, and what is in them follows the castle's level at the moment of asking.
static auto& chestOf(const Player& player, int box) {
    return config::tempDailyQuestReward[player.castleLevel()].box(box);
}

// Has its own copy of the day, since the player's is already the new one and looking up opened
// adds entries.
static void sendLeft(Player& player, Day day) {
    constexpr int NAME = 108943;
    Value gift = Value::map({});
    for (int box = 1; box <= int(boxes.size()); ++box)
        if (day.points() >= boxes[size_t(box) - 1] && !day.opened[box])
            for (auto& [kind, count] : chestOf(player, box)) gift = together(gift, {{kind, count}});
    sendLeft(player, NAME, gift);
}

static Day& today(Player& player) {
    static const Part<Day> dayOf("today");
    Day& day = dayOf(player);
    if (day.nextRefreshTime > now()) return day;
    // Three hours after the end the old points were yesterday's; thirty hours after it a whole day
    // lies between, and yesterday is 0.
    const bool wasYesterday = now() - day.nextRefreshTime < DAY;
    // The old points are read before the swap, and the new day is in place before the mail goes
    // out, so a look from there finds no ended day again.
    Day last = std::exchange(day, {.nextRefreshTime = day::end(now()), .yesterday = wasYesterday ? day.points() : 0});
    sendLeft(player, std::move(last));
    return dayOf(player);
}

static const Beat midnight([](Player& player) {
    today(player);  // ends, whoever looks
    return false;
});

int64_t yesterdaysPoints(Player& player) { return today(player).yesterday; }

Value dailyRecord(Player& player) {
    Day& day = today(player);
    std::map<int, std::map<std::string_view, int64_t>> items;
    // Quests he hasn't touched are listed with 0.
    for (auto& quest : config::tempDailyQuest) items[quest.code]["value"] = day.items[quest.code];
    std::vector<Value> state;
    for (int box = 1; box <= int(boxes.size()); ++box) state.push_back(day.opened[box]);
    return {{"items", toValue(items)}, {"state", Value::list(state)}, {"points", day.points()},
        {"nextRefreshTime", day.nextRefreshTime}};
}

void countQuest(Player& player, Quest quest, int64_t count) {
    // Deeds for a quest above his castle's level are dropped, not saved up for later.
    if (count <= 0 || player.castleLevel() < config::tempDailyQuest[int(quest)].lv) return;
    // Points are compared before and after, so a deed that completes no step, or comes after the
    // last one, pushes nothing.
    const int64_t before = dailyRecord(player)["points"].num();
    today(player).items[int(quest)] += count;
    if (int64_t points = dailyRecord(player)["points"].num(); points != before)
        player.push(Push::dailyPoints, {{"points", points}});
}

static const Message record("Get_DailyReward_Info", [](Player& player, const Value&) -> Value {
    return {{"dailyEvents", dailyRecord(player)}};
});

static const Message open("Get_DailyReward", [](Player& player, const Value& content) -> Value {
    const int box = int(content["index"].num());
    demand(box >= 1 && box <= int(boxes.size()), "There is no such chest");
    int& opened = today(player).opened[box];
    const bool isReached = dailyRecord(player)["points"].num() >= boxes[size_t(box) - 1];
    demand(isReached && !opened, Refusal::NotYet);
    // The mark also keeps sendLeft from mailing this chest when the day ends.
    opened = 1;

    std::vector<Value::Member> rewards;
    for (auto& [kind, count] : chestOf(player, box)) {
        rewards.emplace_back(kind, count);
        player.gain(kind, count);
    }
    return join(player.powers(), {{"dailyEvents", dailyRecord(player)}, {"reward", Value::map(rewards)}});
});

}  // namespace server
