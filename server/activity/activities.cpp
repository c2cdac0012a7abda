#include "server/activity/activities.h"

#include "rules/events.h"
#include "rules/gathering.h"
#include "server/activity/tasks.h"
#include "server/message.h"
#include "server/realm.h"

namespace server {

static auto& events() {
    static std::vector<const Event*> all;
    return all;
}
const std::vector<const Event*>& Event::all() { return events(); }

Event::Event(Plan plan) : plan(std::move(plan)) { events().push_back(this); }

const Event* Event::find(int code) {
    auto found = std::ranges::find(events(), code, [](auto* event) { return event->plan.code; });
    return found == events().end() ? nullptr : *found;
}

static Round& calendarOf(const Event::Plan& plan) {
    Round& round = realm().calendar[plan.code];
    if (!round.number) round = {1, now() - plan.since * DAY / 24};
    while (round.begin + plan.days * DAY <= now()) {
        round.begin += (plan.days + plan.pause) * DAY;
        ++round.number;
    }
    return round;
}

// Another player may have seen later ones.
static Round roundNow(const Event::Plan& plan) {
    Round round = calendarOf(plan);
    for (; round.number > 1 && round.begin - plan.pause * DAY > now(); --round.number)
        round.begin -= (plan.days + plan.pause) * DAY;
    return round;
}

int64_t Event::begin() const { return roundNow(plan).begin; }
int Event::round() const { return roundNow(plan).number; }

void tellDays(Next& next) {
    next.meet(day::end(next.after));
    for (auto* event : events()) {
        const int64_t passed = next.after - event->begin();
        next.meet(event->begin() + (passed < 0 ? 0 : passed / DAY + 1) * DAY);
    }
}

void Event::hasten(int64_t seconds) const {
    const int64_t next = now() + seconds * 1000;
    calendarOf(plan).begin = isRunning() ? next - plan.days * DAY : next;
}

Parts& Event::record(Player& player) const {
    endLastRound(player);
    Parts& record = recordOf(player);
    if (roundOf(record) == round()) return record;
    record = {};
    if (isRunning()) roundOf(record) = round();
    deedsBefore(record) = deedsOf(player);
    return record;
}

void Event::endLastRound(Player& player) const {
    Parts& record = recordOf(player);
    if (!roundOf(record) || roundOf(record) == round()) return;
    Parts last = std::exchange(record, {});
    if (plan.ended) plan.ended(*this, player, last);
}

std::string deedKey(Deed deed, int subject) {
    return subject ? fmt::format("{}:{}", int(deed), subject) : std::to_string(int(deed));
}

int64_t countOf(const Deeds& deeds, Deed deed, int subject) {
    auto found = deeds.find(deedKey(deed, subject));
    return found == deeds.end() ? 0 : found->second;
}

void openRounds(Player& player) {
    for (auto* event : events())
        if (event->isRunning()) event->record(player);
}

void tellEvents(Player& player, Deed deed, int subject, int64_t count) {
    for (auto* event : events())
        if (event->isRunning() && event->plan.did) event->plan.did(*event, player, deed, subject, count);
}

Value eventsRecord(Player& player) {
    return join(join(sevenDays(player), contestRecord()),
        {{"events", openingTasks(player)}, {"taskCompleteCount", readyTasks(player)}});
}

static const Beat calendar([](Player& player) {
    for (auto* event : events()) event->endLastRound(player);
    return tellTasks(player);
});

static const Message list("CS_GET_ACTIVITY_INFO", [](Player& player, const Value&) -> Value {
    if (!std::exchange(isEntering(player), false)) player.did(Deed::Activity);
    Value listed = Value::map({});
    for (auto* event : events()) {
        auto& plan = event->plan;
        if (!plan.entry) continue;
        Value entry = plan.entry.with("code", plan.code);
        if (!isLasting(plan.code))
            entry = join(entry, {{"beginTime", event->begin()}, {"endTime", event->end()}, {"closeTime", event->end()},
                                    {"prepareTime", plan.pause * DAY}});
        if (!plan.tasks.empty()) entry = entry.with("taskInfo", taskSteps(player, *event));
        listed = listed.with(std::to_string(plan.code), entry);
    }
    return {{"activity", listed}};
});

// --- Events that are played elsewhere: what the player does there brings him things.

static void find(Player& player, int item, int64_t count) {
    if (!count) return;
    player.tools[item] += count;
    player.push(Push::bag, {{"tools", player.toolList()}});
}

void maybeFind(Player& player, int item, size_t odds) { find(player, item, below(odds) ? 0 : 1); }

static Value entry(int name, const char* icon, const char* picture, int about) {
    return {{"name", name}, {"icon", icon}, {"iconbig", picture}, {"des1", about}, {"des4", about}};
}

constexpr size_t OFTEN = 2;
static const Event festivals[] = {
    Event({.code = 70000,
        .entry = entry(6403001, "limit_raiders", "raiders", 6403002),
        .did =
            [](const Event&, Player& player, Deed deed, int, int64_t) {
                if (deed == Deed::Monsters) maybeFind(player, 201246, OFTEN);
            }}),
    Event({.code = 90000,
        .entry = entry(6403003, "limit_clover", "clover", 6403004),
        .did =
            [](const Event&, Player& player, Deed deed, int, int64_t) {
                if (deed == Deed::Wish) maybeFind(player, 200802, OFTEN);
            }}),
    Event({.code = 90007, .entry = entry(6403005, "limit_market", "market", 6403006)}),
    Event({.code = 90008,
        .since = -20,  // it is still ahead
        .entry = entry(6403007, "limit_harvest", "harvest", 6403008),
        .did =
            [](const Event&, Player& player, Deed deed, int field, int64_t load) {
                constexpr int LOAD = 100'000;  // of food, in which one lies
                if (deed == Deed::Gather)
                    find(player, 200806, (load * gathering::weightOf(field) + below(LOAD)) / LOAD);
            }}),
};

static const Event cards({.code = 30000,
    .days = 365,
    .pause = 0,
    .entry = {{"name", 101283}, {"icon", "monthly_card_icon1"}, {"iconbig", "monthlycard"}}});

}  // namespace server
