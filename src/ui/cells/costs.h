// What something costs and needs, beside what the player has.
#pragma once
#include "tables/city.h"
#include "ui/form.h"

std::map<int, int64_t> missingOf(const Costs& costs);  // by code, as a Lack takes it

// The four side by side, too little in red; what costs nothing is left out.
class CostRow : public FormNode {  // 480 by 40
public:
    CostRow();
    void show(const Costs& costs);
};

// A condition, whether it is met, and a way to meet it.
//   list.addRow<NeedRow>(Need{.icon = "goods/item009.png", .text = "Wall plan", .amount = "2/5", .button = 102153, .go
//   = …});
struct Need {
    std::string icon, text;
    bool isMet = false;
    std::string amount = {};
    Words button = "";
    std::function<void()> go = {};
};
Need resourceNeed(int code, const Costs& costs, bool tellsHeld = false);  // leads to more of it

class NeedRow : public FormNode {  // 560 by 64
public:
    explicit NeedRow(const Need& need = {});
    void show(const Need& need);
};
