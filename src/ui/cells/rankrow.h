// Rankings: a medal for the first three, the place of the others.
#pragma once
#include "ui/form.h"

// On a row's "img_medal" and "txt_rank". With `last` it is a range of places, and 0 is no place at all.
void showPlace(Node& row, int place, int last = 0, const std::string& unplaced = "999+");

struct Rank {
    int place = 0;
    std::string name, score;
    bool isOwn = false;
    std::string unplaced = "999+";
};

class RankRow : public FormNode {  // 64 high
public:
    explicit RankRow(const Rank& rank = {}, float width = 608);
    void show(const Rank& rank);
};
