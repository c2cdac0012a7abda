// The ranked events: the contests of lords and of alliances. Each has five stages with a task of its own.
#pragma once
#include "model/allianceevent.h"
#include "model/reward.h"
#include "ui/form.h"

struct ContestStage {
    int name = 0;
    std::vector<int> quest;       // what earns points: codes of config::tempScore
    std::vector<int64_t> scores;  // each of them earns a reward
    std::vector<Reward> rewards;
    std::vector<std::vector<Reward>> prizes;  // for places 1 to 10, then for 11-20 to 91-100
};

struct Contest {
    static constexpr int STAGES = 5;

    int code;  // in lists of activities
    bool isOfAlliances;
    RankedEvent& state;
    struct {
        std::string_view scores, stageRanks, totalRanks;
    } messages;
    struct {  // ids
        int title, description, targets, stagePrizes, finalPrizes, history, champions;
    } texts;

    void load(std::function<void()> then) const;            // its tables, unless they are here
    void follow(std::function<void()> then = [] {}) const;  // asks the server for its stage and the own points
    // The same, for what is to be shown; `running` follows while there is a stage, else `ahead`.
    void open(std::function<void()> ahead, std::function<void()> running) const;
    void openStageRanks() const;  // asks first, too
    void openTotalRanks() const;

    ContestStage stage() const;    // the running one
    ContestStage whole() const;    // of the whole event: only its prizes
    std::string timeLeft() const;  // Begins in …, or Ends in …
};
const Contest& contestOf(bool alliances);

std::unique_ptr<Node> scoreRule(int code);  // a row, 528 by 36: a deed and the points that it earns
