#include "building/panel.h"

#include "engine/notice.h"
#include "model/notices.h"
#include "ui/costs.h"

CityPanel::CityPanel(std::string_view file, const Words& title) : ScreenLayer(file, title, {.seesThrough = true}) {}

void CityPanel::left() { fire(notice::GO_BACK); }

void addCosts(ListView& to, const Costs& costs, bool tellHeld) {
    for (auto [code, cost] :
         {std::pair{300002, costs.food}, {300001, costs.wood}, {300003, costs.iron}, {300004, costs.silver}})
        if (cost > 0) to.addRow<NeedRow>(resourceNeed(code, cost, tellHeld));
}
