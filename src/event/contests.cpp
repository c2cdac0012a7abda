/*
 * Holds the two ranked contests, turns their packed tables into stages and prizes, and asks the
 * server for scores and rankings. Opening a contest goes in a fixed order: load() gets the tables,
 * follow() stores the scores and the stage in the contest's state, and that stage decides which of
 * two functions runs. Rankings take the same path: the reply is stored in the state first, and the
 * popup then reads it from there. The tables of both contests lie in eventProxy, while each
 * contest has a state of its own.
 */
#include "event/contests.h"

#include "link/request.h"
#include "model/system.h"
#include "tables/table.h"
#include "tables/text.h"
#include "ui/doors/events.h"
#include "ui/format.h"
#include "ui/popups/alert.h"

using proxy::eventProxy;

const Contest& contestOf(bool alliances) {
    // Both contests are made at the first call and last until the program ends, so callbacks may
    // keep pointers to them. They are const, but `state` is a reference, which lets const methods
    // store replies through it. The seven texts follow the order of the fields in the header.
    static const Contest lords{.code = 50000,
        .isOfAlliances = false,
        .state = eventProxy,
        .messages = {"Event_Get_Score", "Event_Get_Stage_Rank", "Event_Get_Total_Rank"},
        .texts = {105842, 105809, 105843, 105821, 105822, 105827, 105836}};
    static const Contest ofAlliances{.code = 60000,
        .isOfAlliances = true,
        .state = proxy::allianceEventProxy,
        .messages = {"Alliance_Event_Get_Score", "Alliance_Event_Get_Stage_Rank", "Alliance_Event_Get_Total_Rank"},
        .texts = {4301001, 4301002, 4301006, 4301008, 4301004, 4301005, 4301011}};
    return alliances ? ofAlliances : lords;
}

// --- The tables, as the server sends them: "170000,510000", or "gold,4000;200028,30|gold,2000;200028,20"

template <class F>
static void eachPart(std::string_view packed, char separator, F f) {
    while (!packed.empty()) f(Cell::cut(packed, separator));
}

static ContestStage readStage(const Value& row, bool isOfAlliances) {
    // The cells are packed with up to three separators. In "gold,4000;200028,30|gold,2000" the bar
    // parts two bands, and each band is left to readRewards().
    ContestStage stage{.name = int(row["name"].num()), .rewards = readRewards(row["rewards"].view())};
    eachPart(row["quest"].text(), ',', [&](auto code) { stage.quest.push_back(int(toNumber(code))); });
    eachPart(row["scores"].text(), ',', [&](auto score) { stage.scores.push_back(toNumber(score)); });
    eachPart(row["rankreward1"].view(), '|', [&](auto band) { stage.prizes.push_back(readRewards(band)); });
    // The second list of bands is read for the lords alone, and only if the row has one.
    if (isOfAlliances || !row["rankreward2"]) return stage;
    // Makes the single places exactly ten, so that the band for 11 to 20 lands at index 10. If the
    // first list has seven bands, three empty ones fill places 8 to 10.
    stage.prizes.resize(10);
    eachPart(row["rankreward2"].view(), '|', [&](auto band) { stage.prizes.push_back(readRewards(band)); });
    return stage;
}

ContestStage Contest::stage() const {
    // Stages count from 1 and rows from 0. With no stage running the index would be -1, so callers
    // must know that getStage() is at least 1.
    return readStage(
        (isOfAlliances ? eventProxy.tempAlliLimitedComp : eventProxy.tempLimitedComp)[state.getStage() - 1],
        isOfAlliances);
}
ContestStage Contest::whole() const {
    // Row 0 holds the prizes of the whole event and does not depend on the stage, so this also
    // works before the event begins.
    return readStage(
        (isOfAlliances ? eventProxy.tempAlliLimitedCompReward : eventProxy.tempLimitedCompReward)[0], isOfAlliances);
}

std::string Contest::timeLeft() const {
    const int64_t left = state.getEventEndTime() - proxy::now();
    // Stage 0 means that the end time is that of the wait, and picks the other text. Once the time
    // has passed, the clock stays at zero.
    return text(state.getStage() ? 4000225 : 105855, clockText(std::max<int64_t>(left, 0)));
}

// --- What the server is asked

void Contest::load(std::function<void()> then) const {
    isOfAlliances ? eventProxy.initGuildLimitComp(std::move(then)) : eventProxy.initLimitComp(std::move(then));
}

void Contest::follow(std::function<void()> then) const {
    // The scores must be stored before `then` runs: open() reads the stage there, and would else
    // judge by the old one.
    Request::send(messages.scores, {},
        {.success = [this](const Value& reply) { state.setScores(reply); },
            .screen = [then = std::move(then)](const Value&) { then(); }});
}

// Neither function is called before both steps are done: the popups read the tables, and the
// choice needs the fresh stage.
void Contest::open(std::function<void()> ahead, std::function<void()> running) const {
    Alert::showLoading();
    load([this, ahead = std::move(ahead), running = std::move(running)] {
        Alert::showLoading();
        follow([this, ahead, running] { state.getStage() ? running() : ahead(); });
    });
}

// The popup gets just the flag and finds the reply in the state. It is bound to the scene that
// runs at the time of asking, not to the popup whose button was tapped.
void Contest::openStageRanks() const {
    Alert::showLoading();
    Request::send(messages.stageRanks, {},
        {.success = [this](const Value& reply) { state.stageLordRank = reply; },
            .screen =
                on(director().running(), [this](const Value&) { cls::PopupEventStageRank.show(isOfAlliances); })});
}

void Contest::openTotalRanks() const {
    Alert::showLoading();
    // Works as for the stages, but keeps only the "rankInfo" part of the reply, the list that
    // PopupEventLordRank walks through.
    Request::send(messages.totalRanks, {},
        {.success = [this](const Value& reply) { state.historyLordRank = reply["rankInfo"]; },
            .screen = on(director().running(), [this](const Value&) { cls::PopupEventLordRank.show(isOfAlliances); })});
}
