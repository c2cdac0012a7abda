// Timed events: the lord's ranked event, the hunt on monsters and the spending of gold.
#pragma once
#include "model/state.h"

// A ranked event, and its results as screens have loaded them.
class RankedEvent : public Owner {
public:
    virtual void setData(const Value& stage, const Value& nextStageBeginTime) = 0;
    virtual int getStage() const = 0;  // 1 to 5; 0 between two events
    virtual int64_t getEventEndTime() const = 0;
    void setScores(const Value& reply);

    int64_t score = 0;
    int stageRank = 0, totalRank = 0;
    Value stageLordRank;    // lists of the stages: stageRank1, stageRank2, …
    Value historyLordRank;  // of past events: {time, info}
};

class EventProxy : public RankedEvent {
public:
    void setData(const Value& stage, const Value& nextStageBeginTime) override;
    int getStage() const override;
    int64_t getEventEndTime() const override;

    // Stages and prizes come from the server; `then` is called once they are here.
    void initLimitComp(std::function<void()> then);
    void initGuildLimitComp(std::function<void()> then);
    Value tempLimitedComp, tempLimitedCompReward, tempAlliLimitedComp, tempAlliLimitedCompReward;

    std::map<std::string, Value> lastReplies;  // of event pages, which show them until the next one is here

private:
    int stage = 0;
    Seconds stageEndTime;
};

struct MonsterHunt {
    int eventAttackMonsterStage = 0, eventAttackMonsterActivityType = 0;
    Seconds eventAttackMonsterBeginTime, eventAttackMonsterEndTime;
    int eventAttackMonsterDouble = 0;  // 1: with double rewards, between these times
    Seconds eventAttackMonsterDoubleBeginTime, eventAttackMonsterDoubleEndTime;
    FIELDS(eventAttackMonsterStage, eventAttackMonsterActivityType, eventAttackMonsterBeginTime,
        eventAttackMonsterEndTime, eventAttackMonsterDouble, eventAttackMonsterDoubleBeginTime,
        eventAttackMonsterDoubleEndTime)
};

class LimitedActivityProxy : public Owner, public MonsterHunt {
public:
    void setData(const Value& player) { fill<MonsterHunt>(*this, player); }
    int getActivityType() const { return eventAttackMonsterActivityType; }
};

class ReChargeProxy : public Owner {
public:
    enum BoxState { ahead = 0, claimable = 1, claimed = 2 };

    void setData(const Value& content);  // of the login, Get_ReCharge_Info and Get_ReCharge
    BoxState getBoxState(int code) const;
    int64_t getEventTotalConsumeGold() const { return data.eventTotalConsumeGold; }
    int getEventConsumeGoldStage() const { return data.eventConsumeGoldStage; }  // 1 while it runs
    int64_t getEventConsumeGoldEndTime() const { return data.eventConsumeGoldEndTime; }

private:
    struct Box {
        int state = 0;
        FIELDS(state)
    };
    struct Data {
        std::map<int, Box> consumeGold;  // by code
        int64_t eventTotalConsumeGold = 0;
        int eventConsumeGoldStage = 0;
        Seconds eventConsumeGoldEndTime;
        FIELDS(consumeGold, eventTotalConsumeGold, eventConsumeGoldStage, eventConsumeGoldEndTime)
    } data;
};

namespace proxy {
inline EventProxy& eventProxy = stateObject<EventProxy>();
inline LimitedActivityProxy& limitedActivityProxy = stateObject<LimitedActivityProxy>();
inline ReChargeProxy& reChargeProxy = stateObject<ReChargeProxy>();
}  // namespace proxy
