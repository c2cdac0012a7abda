/*
 * Judges how far a player is with the tasks of events, of his first week and of his first days,
 * and pays for them. Their states share one code: -2 claimed, -1 to claim, otherwise the count so
 * far. A message that claims works out the state anew, marks the claim and then calls payReward.
 * tellTasks pushes what has changed since it last told, so a claim that the client takes off by
 * itself must also lower readyTold. When the week, the opening time or an event with sendDone
 * ends, rewards that were ready but unclaimed go to sendLeft.
 */
#include "server/activity/tasks.h"

#include "rules/events.h"
#include "server/equip/equip.h"
#include "server/lord/reached.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "tables/offers.h"
#include "tables/resources.h"
#include "tables/war.h"

namespace server {

// --- How far he is

static int64_t countOf(Player& player, Goal goal, int value, int64_t target, const Deeds& before = {}) {
    // `before` holds the counts at an event's begin; the first week passes none, since its quests
    // count from the start.
    auto so = [&](Deed deed, int subject = 0) { return reached(player, deed, subject, target, before); };
    switch (goal) {
        // `value` is passed on as the subject only by goals that need one: the building for Raise
        // and for troops, as with building::barracks in QUESTS, and the level for Monster.
        case Goal::Raise: return so(Deed::Raise, value);
        case Goal::Castle: return so(Deed::Raise, building::castle);
        case Goal::Power: return so(Deed::Power);
        case Goal::Heroes: return so(Deed::Heroes);
        case Goal::GatherFood: return so(Deed::Gather, resource::food.field);
        case Goal::GatherWood: return so(Deed::Gather, resource::wood.field);
        case Goal::GatherIron: return so(Deed::Gather, resource::iron.field);
        case Goal::Infantry:
        case Goal::Cavalry:
        case Goal::Archers:
        case Goal::Engines: return so(Deed::Train, value);
        case Goal::Traps: return so(Deed::Train, building::trapWorkshop);
        case Goal::Monster: return so(Deed::Monster, value);
        case Goal::Monsters: return so(Deed::Monsters);
        case Goal::Help: return so(Deed::Help);
        case Goal::Wish: return so(Deed::Wish);
        case Goal::Donate: return so(Deed::Donate);
        case Goal::Recruit: return so(Deed::Recruit);
        // Share ends up here too; stepOf takes it from the event's record instead.
        default: return 0;
    }
}

// --- Rewards

namespace {
struct Ready {  // to claim
    int64_t taskCompleteCount = 0, sevenCompleteCount = 0;
    FIELDS(taskCompleteCount, sevenCompleteCount)
    bool operator==(const Ready&) const = default;
};
}  // namespace
static const Part<Ready> readyTold("readyTold");  // what the client shows; it takes off by itself what he claims

Value payReward(Player& player, const Value& reward) {
    Value told = Value::map({});
    for (auto [key, count] : reward.members()) {
        player.gain(key, count.num());
        // A key with a '|' is equipment, and the last piece in `equips` is taken to be the one
        // just gained, so it has to be read before the next key is gained.
        if (key.find('|') != key.npos) told = told.with("equip", toValue(player.equips.rbegin()->second));
        if (config::tempHeroDetail.find(int(toNumber(key)))) told = told.with("heros", player.herosRecord());
    }
    return told.with("tools", player.toolList());
}

// Since the last look, which found that it `ran`.
static bool hasEnded(bool& ran, bool runs) { return std::exchange(ran, runs) && !runs; }

// --- Events of tasks

static const Part<Counts, Parts> claimedIn("claimed"), sharesIn("shares");  // by task

// Works on the record it is handed and does not fetch event.record itself, because sendDone asks
// about a round that is over.
static int64_t stepOf(Player& player, const Event& event, int task, Parts& record) {
    auto& row = config::operateTaskConfig[task];
    if (claimedIn(record).contains(task)) return -2;
    const int64_t shares = sharesIn(record)[task];
    const bool isShare = Goal(row.completeType) == Goal::Share;
    const int64_t done =
        isShare ? shares
                : countOf(player, Goal(row.completeType), row.completeValue2, row.completeValue1, deedsBefore(record));
    // Where isLasting holds, reaching the target is not enough: a task that is not itself a share
    // also needs one share. With 5 of 5 done and no share this gives 5, after one share -1.
    if (done >= row.completeValue1 && (!isLasting(event.plan.code) || isShare || shares)) return -1;
    return done;
}

Value taskSteps(Player& player, const Event& event) {
    Parts& record = event.record(player);
    Counts steps;
    for (int task : event.plan.tasks) steps[task] = stepOf(player, event, task, record);
    return toValue(steps);
}

// Events that last are left out here, so `claim` does not lower the told count for them either.
int readyTasks(Player& player) {
    int ready = 0;
    for (auto* event : Event::all())
        if (!event->plan.tasks.empty() && !isLasting(event->plan.code) && event->isRunning())
            for (auto [task, step] : taskSteps(player, *event).members()) ready += step.num() == -1;
    return ready;
}

static const Event& eventOf(const Value& content) {
    auto* event = Event::find(int(content["activityCode"].num()));
    // An unknown code gives null, so this has to come before the plan is looked into.
    demand(event && event->isRunning(), Refusal::NotYet);
    demand(std::ranges::count(event->plan.tasks, int(content["code"].num())) > 0, "It has no such task");
    return *event;
}

static const Message claim("CS_REWARD_OPERATE_TASK", [](Player& player, const Value& content) -> Value {
    const Event& event = eventOf(content);
    const int task = int(content["code"].num());
    demand(stepOf(player, event, task, event.record(player)) == -1, Refusal::NotYet);
    claimedIn(event.record(player))[task] = 1;
    // The client has already taken this one off its count; lowering the told number as well keeps
    // tellTasks from pushing the same count again.
    if (!isLasting(event.plan.code)) --readyTold(player).taskCompleteCount;
    return payReward(player, rewardOf(config::operateTaskConfig[task]));
});

static const Message share("CS_FACEBOOK_SHARE", [](Player& player, const Value& content) -> Value {
    // A share pays nothing by itself; it lets stepOf reach -1, and the reward is claimed
    // afterwards.
    ++sharesIn(eventOf(content).record(player))[int(content["code"].num())];
    return Value::map({});
});

static void sendDone(const Event& event, Player& player, Parts& record) {
    Value gift = Value::map({});
    for (int task : event.plan.tasks)
        if (stepOf(player, event, task, record) == -1) gift = together(gift, rewardOf(config::operateTaskConfig[task]));
    sendLeft(player, event.plan.entry["name"], gift);
}

static const Event tasks[] = {
    Event({.code = 100001,
        .entry = {{"name", 6403011}, {"des1", 6403027}, {"icon", "limit_hunt"}, {"iconbig", "hunt"},
            {"cndes", 6403012}},
        .tasks = {1, 2, 3, 4, 5, 13, 14, 15},
        .ended = sendDone}),
    Event({.code = 100002,
        .entry = {{"name", 6403013}, {"des1", 6403028}, {"icon", "limit_muster"}, {"iconbig", "muster"},
            {"cndes", 6403014}},
        .tasks = {34, 36, 38, 42, 44, 45, 46, 47, 48},
        .ended = sendDone}),
    Event({.code = 900001,
        .days = 100'000,  // it never ends
        .pause = 0,
        .entry = {{"name", 6403015}, {"icon", "limit_rise"}, {"iconbig", "rise"}, {"cndes", 6403016}},
        .tasks = {16, 18, 19, 20, 21, 23, 24, 25, 31, 32, 33, 49, 50, 51, 52}}),
};

// --- The first week: some tasks a day, which count from the start.

namespace {
struct Quest {
    int day;
    Goal goal;
    int target, value, name;
    Value reward;
    int code() const;
};
}  // namespace
// A quest's code is its place in this table, and claims are kept by it. New rows belong at the
// end: one put in between shifts the codes after it, and what was claimed would count for another
// quest. The rows need not be sorted by day, as the day is looked up in each.
static const Quest QUESTS[] = {
    {1, Goal::Castle, 2, 0, 6402002, {{"200201", 5}, {"200300", 1}}},
    {1, Goal::Monsters, 3, 0, 109471, {{"200330", 2}}},
    {1, Goal::GatherWood, 1000, 0, 6402008, {{"200031", 1}}},
    {1, Goal::Infantry, 20, building::barracks, 6402012, {{"200203", 2}}},
    {2, Goal::Castle, 3, 0, 6402002, {{"200201", 8}, {"200330", 2}}},
    {2, Goal::GatherFood, 2000, 0, 6402007, {{"200331", 1}}},
    {2, Goal::Recruit, 1, 0, 6402004, {{"201270", 1}}},
    {2, Goal::Infantry, 60, building::barracks, 6402012, {{"200203", 3}}},
    {3, Goal::Castle, 4, 0, 6402002, {{"200202", 1}, {"200300", 3}}},
    {3, Goal::Monsters, 5, 0, 109471, {{"200061", 5}}},
    {3, Goal::Heroes, 3, 0, 6402006, {{"201270", 1}, {"200061", 3}}},
    {4, Goal::Castle, 5, 0, 6402002, {{"200202", 1}, {"200301", 1}}},
    {4, Goal::GatherWood, 5000, 0, 6402008, {{"200301", 1}}},
    {4, Goal::Raise, 3, building::college, 6402017, {{"200206", 2}}},
    {4, Goal::Help, 5, 0, 6402010, {{"200201", 10}}},
    {5, Goal::Castle, 6, 0, 6402002, {{"200202", 1}, {"200350", 1}}},
    {5, Goal::Power, 20000, 0, 6402003, {{"200203", 10}}},
    {5, Goal::Wish, 3, 0, 6402011, {{"200062", 2}}},
    {6, Goal::Castle, 7, 0, 6402002, {{"200202", 2}}},
    {6, Goal::Recruit, 3, 0, 6402004, {{"201270", 2}}},
    {6, Goal::Wish, 20, 0, 6402011, {{"200031", 2}}},
    {7, Goal::Castle, 8, 0, 6402002, {{"200202", 3}, {"200302", 1}}},
    {7, Goal::Heroes, 4, 0, 6402006, {{"201271", 1}}},
    {7, Goal::Monsters, 30, 0, 109471, {{"200063", 1}, {"200562", 1}}},
};
// Reckons from its own address, so it holds only for the entries of QUESTS themselves and not for
// a copy; loops that need the code must take them by reference.
int Quest::code() const { return int(this - QUESTS) + 1; }

// What a whole day brings.
static const Value DAY_REWARDS[] = {{{"200201", 10}}, {{"200300", 5}}, {{"200331", 2}}, {{"200202", 2}},
    {{"200350", 2}}, {{"201271", 1}}, {{"200063", 5}, {"200202", 3}}};
constexpr int DAYS = int(std::size(DAY_REWARDS));

static const Part<Counts> claimedQuests("questsClaimed"), claimedDays("daysClaimed"), claimedOpening("openingClaimed");

static int dayOf(const Player& player) {
    // The day of the first load is day 1. If that was day 100, he has day 7 on 106, and on 107 the
    // 8 becomes 0, which means that the week is over.
    const int64_t day = today() - day::of(player.firstLoadTime) + 1;
    return day <= DAYS ? int(day) : 0;
}

static int stateOf(Player& player, const Quest& quest) {
    if (claimedQuests(player).contains(quest.code())) return -2;
    const int64_t done = countOf(player, quest.goal, quest.value, quest.target);
    return done >= quest.target ? -1 : int(done);
}

static Counts readyQuests(Player& player) {  // by day
    Counts ready;
    // Open days are entered with 0, so that the client is also told of a day with nothing to
    // claim. After the week the list is empty.
    for (int day = 1; day <= dayOf(player); ++day) ready[day] = 0;
    for (auto& quest : QUESTS)
        if (quest.day <= dayOf(player)) ready[quest.day] += stateOf(player, quest) == -1;
    return ready;
}

static int64_t sum(const Counts& counts) {
    int64_t sum = 0;
    for (auto& [day, count] : counts) sum += count;
    return sum;
}

Value sevenDays(Player& player) {
    const int day = dayOf(player);
    // The week ends at the midnight that begins the eighth day; after it 0 is told.
    return {{"sevenNumberOfDay", day}, {"sevenFirstLoadTime", player.firstLoadTime},
        {"sevenEndTime", day ? day::midnight(day::of(player.firstLoadTime) + DAYS) : 0},
        {"sevenCompleteCount", sum(readyQuests(player))}};
}

// Without a day it is asked for the page on which each day has one chest.
static const Message quests("CS_SEVENDAY_TASK_INFO", [](Player& player, const Value& content) -> Value {
    const int day = int(content["numberDay"].num(dayOf(player)));
    // After the week dayOf is 0, and no day can pass this.
    demand(day >= 1 && day <= dayOf(player), Refusal::NotYet);
    std::vector<Value> list, rewards;
    for (auto& quest : QUESTS)
        if (quest.day == day)
            list.push_back({{"code", quest.code()}, {"state", stateOf(player, quest)}, {"name", quest.name},
                {"completeType", int(quest.goal)}, {"completeValue1", quest.target}, {"completeValue2", quest.value},
                {"reward", quest.reward}});
    for (int each = 1; each <= DAYS; ++each)
        rewards.push_back(DAY_REWARDS[each - 1].with("open", int(claimedDays(player).contains(each))));
    const Counts ready = readyQuests(player);
    return {{"numberOfDay", day}, {"taskList", Value::list(list)}, {"rewardList", Value::list(rewards)},
        {"sevenCompleteCount", sum(ready)}, {"sevenCompleteMap", toValue(ready)}};
});

static const Message questReward("CS_SEVENDAY_REWARD", [](Player& player, const Value& content) -> Value {
    Value reward;
    int day = int(content["numberOfDay"].num());
    // A day claims the chest for the whole day; 0 claims a single quest by its taskCode.
    if (day) {
        // Quests ready and quests already claimed both count as done, as both states are below 0.
        // For a day that is not in the table this is true as well, and the range in the next check
        // is what refuses it.
        const bool isDone =
            std::ranges::all_of(QUESTS, [&](auto& quest) { return quest.day != day || stateOf(player, quest) < 0; });
        demand(day >= 1 && day <= dayOf(player) && isDone && !claimedDays(player).contains(day), Refusal::NotYet);
        reward = DAY_REWARDS[day - 1];
        claimedDays(player)[day] = 1;
    } else {
        auto quest = std::ranges::find(QUESTS, int(content["taskCode"].num()), &Quest::code);
        demand(
            quest != std::end(QUESTS) && quest->day <= dayOf(player) && stateOf(player, *quest) == -1, Refusal::NotYet);
        reward = quest->reward, day = quest->day;
        claimedQuests(player)[quest->code()] = 1;
        // Day chests are not part of this count, so only this branch lowers it.
        --readyTold(player).sevenCompleteCount;
    }
    payReward(player, reward);
    const Value powers = player.powers();
    return {{"rewardItem", reward}, {"tools", player.toolList()}, {"heros", player.herosRecord()},
        {"force", powers["force"]}, {"heroForce", powers["heroForce"]}, {"numberDay", day}};
});

static const Beat lastDay([](Player& player) {
    static const Part<bool> hasQuests("hasQuests");
    // hasEnded stores whether the week runs and is true at the first beat after its end, however
    // long he was away. If no beat ever saw the week running, nothing is sent.
    if (!hasEnded(hasQuests(player), dayOf(player) > 0)) return false;
    constexpr int NAME = 133218;
    Value left = Value::map({});
    // stateOf does not ask for the day, so it still answers once the week is over.
    for (auto& quest : QUESTS)
        if (stateOf(player, quest) == -1) left = together(left, quest.reward);
    sendLeft(player, NAME, left);
    return true;
});

// --- The opening tasks of a lord's first three days

static int64_t openingCount(Player& player, int index, int64_t target) {
    auto so = [&](Deed deed, int subject = 0) { return reached(player, deed, subject, target); };
    // `index` comes from the row of config::tempEvent; whatever is not 1 to 6 counts gathered
    // wood.
    switch (index) {
        case 1: return so(Deed::Raise, building::castle);
        case 2: return so(Deed::Alliance);
        case 3: return so(Deed::Raid);
        case 4: return so(Deed::Harvest, building::farm);
        case 5: return so(Deed::Harvest, building::hospital);  // its beds
        case 6: return so(Deed::Army);
        default: return so(Deed::Gather, resource::wood.field);
    }
}

static int64_t stepOf(Player& player, const EventRow& task) {
    if (claimedOpening(player).contains(task.code)) return -2;
    // A row with an amount of 0 gets a target of 1; otherwise the task would be ready before he
    // did anything.
    const int64_t target = std::max(task.para2, 1), count = openingCount(player, task.index, target);
    return count >= target ? -1 : count;
}

static Value rewardOf(const EventRow& task) {
    Value reward = Value::map({});
    for (auto [kind, count] : {std::pair{"gold", task.gold}, {"food", task.food}, {"wood", task.wood}})
        if (count) reward = reward.with(kind, count);
    for (auto& goods : task.goods) reward = reward.with(std::to_string(goods.code), goods.count);
    return reward;
}

// now() counts in milliseconds, OPENING_TIME in seconds.
static bool isOpening(const Player& player) { return now() - player.firstLoadTime < OPENING_TIME * 1000LL; }

Value openingTasks(Player& player) {
    Counts steps;
    // Once the time is over the list stays empty, and Activity_Finish then finds no task to claim.
    if (isOpening(player))
        for (auto& task : config::tempEvent) steps[task.code] = stepOf(player, task);
    return toValue(steps);
}

static const Beat lastHour([](Player& player) {
    static const Part<bool> hasTasks("hasOpeningTasks");
    // Closes the opening tasks in the way lastDay closes the week; stepOf does not look at the
    // time, so it can still judge them afterwards.
    if (!hasEnded(hasTasks(player), isOpening(player))) return false;
    constexpr int NAME = 2000288;
    Value left = Value::map({});
    for (auto& task : config::tempEvent)
        if (stepOf(player, task) == -1) left = together(left, rewardOf(task));
    sendLeft(player, NAME, left);
    return true;
});

static const Message finish("Activity_Finish", [](Player& player, const Value& content) -> Value {
    const int code = int(content["eventCode"].num());
    auto task = std::ranges::find(config::tempEvent, code, &EventRow::code);
    demand(task != config::tempEvent.end() && openingTasks(player)[code].num() == -1, Refusal::NotYet);
    claimedOpening(player)[code] = 1;
    payReward(player, rewardOf(*task));
    return join(player.stocks(), {{"events", openingTasks(player)}, {"tools", player.toolList()}});
});

// --- What the player hears while he plays

bool tellTasks(Player& player) {
    static const Part<Value> stepsTold("stepsTold");
    const Value before = stepsTold(player), steps = openingTasks(player);
    const Ready ready{readyTasks(player), sum(readyQuests(player))};
    const bool isReadyTold = ready == readyTold(player);
    // Without a change nothing is pushed or stored, and the caller gets false.
    if (isReadyTold && steps.json() == before.json()) return false;
    for (auto [code, step] : steps.members())
        if (step.num() != before[code].num())
            player.push(Push::openingTask, {{"code", toNumber(code)}, {"step", step}});
    if (!isReadyTold) player.push(Push::readyTasks, toValue(ready));
    // What was told becomes the base of the next comparison; without this the same steps would be
    // pushed again at the next call.
    stepsTold(player) = steps;
    readyTold(player) = ready;
    return true;
}

}  // namespace server
