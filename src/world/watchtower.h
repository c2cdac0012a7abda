// A march that comes for the player, as the watchtower sees it. The higher the tower, the more it tells.
#pragma once
#include "model/watchtower.h"
#include "ui/form.h"

enum class Sight {  // and the watchtower level that it takes
    Origin = 3,
    Time = 5,
    Total = 7,
    LordLevel = 9,
    Troops = 11,
    Counts = 13,
    Buffs = 26,
    MoreBuffs = 30
};
bool sees(const IncomingMarch& march, Sight sight);

inline bool isFromRuins(const IncomingMarch& march) { return march.uid == "10006"; }
inline Value senderOf(const IncomingMarch& march) { return march.enemyInfo[march.uid]; }

class IncomingRow : public FormNode {  // 608 by 136; a rally's gathering is seen, too
public:
    IncomingRow(const IncomingMarch& march, std::function<void()> arrived);
};

std::unique_ptr<Scene> incomingDetail(const IncomingMarch& march);
