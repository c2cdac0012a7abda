// What the trial of arms and the ladder of military ranks share.
#pragma once
#include "tables/lord.h"
#include "ui/cells/items.h"

const MilitaryRankRow& militaryRank(int64_t points);  // beyond the last band the highest
std::vector<const MilitaryRankRow*> militaryRanks();  // the lowest first

// The points that the running stage still earns: each lost fight costs some of them.
int64_t pointsOfStage(const Value& matrixData);
Item militaryPoints(int64_t points);

// Which five stages are in view. Those with chests left stay until they are open.
struct StageView {
    int first = 1;    // stage, from 1
    int current = 1;  // the stage to fight; those before it are beaten
};
StageView stagesInView(const Value& matrixData, int stages);
