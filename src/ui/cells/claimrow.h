// A task with what it brings: how far the player is, then a button to claim it.
#pragma once
#include "ui/cells/items.h"

struct Claim {
    enum State { Open, Ready, Taken };
    std::string title, progress;
    Items rewards = {};
    State state = Open;
    std::function<void()> claim = {};
    std::string claimTitle = {};    // "Claim" unless given
    std::function<void()> go = {};  // leads to where the task is done
    std::string goTitle = {};       // "Go" unless given; a row that leads nowhere says it all the same
};

class ClaimRow : public FormNode {  // 608 by 180
public:
    explicit ClaimRow(const Claim& claim = {});
    void show(const Claim& claim);
    void showTaken();  // it has just been claimed
};
