/*
 * Keeps what the server tells about timed events and works out from the clock whether a stage is
 * running. Scores and stage come in one reply. The tables of stages and prizes are asked for when
 * first needed and then kept, so callers pass a function instead of reading them straight away.
 */
#include "model/event.h"

#include "link/request.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "rules/day.h"

template EventProxy& stateObject<EventProxy>();
template LimitedActivityProxy& stateObject<LimitedActivityProxy>();
template ReChargeProxy& stateObject<ReChargeProxy>();

using proxy::now;

void RankedEvent::setScores(const Value& reply) {
    setData(reply["eventScoreCurrentStage"], reply["eventScoreNextStageBeginTime"]);
    fill(score, reply["stageScore"]);
    fill(stageRank, reply["stageRank"]);
    fill(totalRank, reply["totalRank"]);
}

// The stage is the last digit of the number sent, so 23 gives 3. Unless both values are there, the
// earlier stage and its end stay.
void EventProxy::setData(const Value& newStage, const Value& nextStageBeginTime) {
    if (!newStage || !nextStageBeginTime) return;
    stage = int(newStage.num() % 10);
    fill(stageEndTime, nextStageBeginTime);
}

int EventProxy::getStage() const { return stageEndTime > now() ? stage : 0; }

// Once a stage has run out, this gives the end of the day that follows it, while getStage gives 0.
int64_t EventProxy::getEventEndTime() const { return stageEndTime + (stageEndTime > now() ? 0 : day::SECONDS); }

// With both tables here, `then` runs before this returns, else from the reply. The handler holds
// its own copy of the array, as the caller's is gone by then.
static void load(
    std::string_view message, std::array<std::pair<std::string_view, Value*>, 2> tables, std::function<void()> then) {
    if (*tables[0].second && *tables[1].second) return then();
    Request::send(message, {}, {.success = [tables, then](const Value& reply) {
        for (auto& [key, table] : tables) *table = reply[key];
        then();
    }});
}

void EventProxy::initLimitComp(std::function<void()> then) {
    load("LimitComp_Message",
        {{{"tempLimitedComp", &tempLimitedComp}, {"tempLimitedCompReward", &tempLimitedCompReward}}}, then);
}

void EventProxy::initGuildLimitComp(std::function<void()> then) {
    load("GuildLimitComp_Message",
        {{{"tempAlliLimitedComp", &tempAlliLimitedComp}, {"tempAlliLimitedCompReward", &tempAlliLimitedCompReward}}},
        then);
}

void ReChargeProxy::setData(const Value& content) { fill(data, content); }

ReChargeProxy::BoxState ReChargeProxy::getBoxState(int code) const {
    auto box = data.consumeGold.find(code);
    return box == data.consumeGold.end() ? ahead : BoxState(box->second.state);
}
