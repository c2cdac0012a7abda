// Three days of buying gold in a row: a reward for each that reaches its amount, and a box for all of them.
#include "server/activity/activities.h"
#include "server/activity/tasks.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "tables/offers.h"

namespace server {

// The box is row 4 of the table, but the client claims it with 6.
constexpr int DAYS = 3, BOX = 4, CLAIM_BOX = 6;

namespace {
struct Run {
    std::vector<int64_t> golds;  // bought on each of its days; the last is today, unless all are done
    int64_t day = 0;             // of the last one
    std::map<int, int> claimed;  // by the number that claims it
    FIELDS(golds, day, claimed)

    bool isReached(size_t index) const {
        return index < golds.size() && golds[index] >= config::tempRechargeRelay[int(index) + 1].gold;
    }
    // Counts from the first day up to the first gap; isReached is false past the last day, which
    // ends the loop.
    int reached() const {
        int count = 0;
        while (isReached(size_t(count))) ++count;
        return count;
    }
};
}  // namespace

// Declared ahead because `relay` names it, while its body needs `relay` by way of runOf.
static void count(const Event& event, Player& player, Deed deed, int, int64_t gold);
static const Part<Run, Parts> runIn("run");

static void sendLeft(Player& player, const Run& run) {
    constexpr int NAME = 6403023;
    Value gift = Value::map({});
    // `number` is what marks a claim and `row` is where the goods stand; they differ only for the
    // box, with 6 and 4.
    auto add = [&](int number, int row) {
        if (run.claimed.contains(number)) return;
        for (auto& [code, num] : config::tempRechargeRelay[row].content)
            gift = together(gift, {{std::to_string(code), num}});
    };
    for (int day = 1; day <= run.reached(); ++day) add(day, day);
    if (run.reached() == DAYS) add(CLAIM_BOX, BOX);
    sendLeft(player, NAME, gift);
}

static const Event relay({.code = 90029,
    .entry = {{"name", 6403023}, {"des1", 6403025}, {"icon", "limit_relay"}, {"iconbig", "relay"}},
    .did = count,
    .ended = [](const Event&, Player& player, Parts& record) { sendLeft(player, runIn(record)); }});

// A day on which too little was bought begins the run anew.
static Run& runOf(Player& player) {
    Run& run = runIn(relay.record(player));
    // A finished run stays as it is for the rest of the round, and gold bought later goes to its
    // third day.
    if (run.day == today() || run.reached() == DAYS) return run;
    // A run is dropped if a day was skipped or the last one fell short: with two days of which
    // only the first is reached, 1 < 2, so the first day's reward is mailed, unless claimed, and
    // the run starts empty.
    if (run.day < today() - 1 || run.reached() < int(run.golds.size())) {
        sendLeft(player, run);
        run = {};
    }
    // From here on `golds` has at least one entry, which count and the info message rely on when
    // they take the last one.
    run.golds.push_back(0);
    run.day = today();
    return run;
}

static void count(const Event&, Player& player, Deed deed, int, int64_t gold) {
    if (deed != Deed::BuyGold) return;
    runOf(player).golds.back() += gold;
}

static Value recordOf(const Run& run) {
    std::vector<Value> states;
    for (int day = 1; day <= DAYS; ++day) {
        const int state = run.claimed.contains(day) ? 2 : run.isReached(size_t(day) - 1) ? 1 : 0;
        states.push_back({{"state", state}, {"isToday", day == int(run.golds.size()) ? 1 : 0}});
    }
    return {{"states", Value::list(states)},
        {"weekRecords", Value::list({0, 0, 0, run.claimed.contains(CLAIM_BOX) ? 2 : 0})}};
}

static const Message info("CS_GET_CONTINUOUS_RECHARGE_INFO", [](Player& player, const Value&) -> Value {
    const Run& run = runOf(player);
    return join(recordOf(run),
        {{"continueNum", run.reached()}, {"todayNum", run.golds.back()}, {"okGolds", toValue(run.golds)}});
});

static const Message claim("CS_GET_CONTINUOUS_RECHARGE_REWARD", [](Player& player, const Value& content) -> Value {
    Run& run = runOf(player);
    const int index = int(content["index"].num());
    const bool isBox = index == CLAIM_BOX;
    demand(isBox || (index >= 1 && index <= DAYS), "There is no such reward");
    // The box needs all three days, a day only its own amount. The mark set below also keeps
    // sendLeft from mailing the same reward later.
    demand((isBox ? run.reached() == DAYS : run.isReached(size_t(index) - 1)) && !run.claimed.contains(index),
        Refusal::NotYet);
    run.claimed[index] = 1;
    Counts gifts;
    for (auto& [code, num] : config::tempRechargeRelay[isBox ? BOX : index].content) gifts[code] += num;
    payReward(player, toValue(gifts));
    player.push(Push::bag, {{"tools", player.toolList()}});
    return recordOf(run).with("rewards", toValue(gifts));
});

}  // namespace server
