// How far the day's quests have brought the lord, and what the last chest that he has reached holds.
#include "engine/bars.h"
#include "engine/place.h"
#include "model/missions.h"
#include "model/user.h"
#include "tables/lord.h"
#include "ui/cells/prizes.h"
#include "ui/doors/events.h"
#include "ui/form.h"
#include "ui/keep.h"

using proxy::dailyRewardProxy;

namespace {
class PopupDailyRewardTip : public FormPopup {
public:
    // The layout is built whole here and only then kept up to date by refresh; the marks are
    // placed once, as what a chest needs does not depend on the lord.
    PopupDailyRewardTip() : FormPopup("layout/Layer_DailyRewardTip.csb") {
        for (int needed : BOXES) {
            auto& mark = layout.find("bar").parent()->add<FormNode>("layout/Layer_DailyRewardTip.csb", "mark");
            mark.setAnchor({0.5f, 0.5f});
            // A mark's shift is its share of the last need, less a half: if the last chest needed
            // 100, one at 25 would get -0.25 and the last 0.5. The bar in refresh divides by the
            // same last need, so marks and filling agree.
            mark.setPlacement({.across = {.shift = Length{0, float(needed) / BOXES.back() - 0.5f}}});
            setTexts(mark, {{"txt_points", number_format(needed)}});
        }
        setTaps(layout, {{"btn_go", [this] {
                              close();
                              cls::SceneDailyReward.push();
                          }}});
        keep(*this, [this] { refresh(); });
    }

private:
    static constexpr auto& BOXES = DailyRewardProxy::boxes;

    void refresh() {
        const int points = dailyRewardProxy.getPoints();
        layout.find<Bar>("bar").setPercent(std::min(100.f, 100 * float(points) / BOXES.back()));
        // Before the first chest it is that one which beckons.
        const auto reached = std::ranges::upper_bound(BOXES, points) - BOXES.begin();
        // A level of 0 takes the row of level 1.
        const auto& row = config::tempDailyQuestReward[std::max(1, proxy::userProxy.getLevel())];
        Items items;
        // upper_bound counts the needs at or below the points, so a need met exactly is reached;
        // BOXES must ascend for it. With needs of 20, 40 and 60, 45 points give box 2, while 10
        // give 0, which is raised to 1.
        for (auto& [kind, count] : row.box(std::max(1, int(reached)))) items.push_back(itemOf(kind, count));
        auto& list = layout.find<ListView>("list");
        list.refill([&] { addGoods(list, items); });
    }
};
const bool opened = cls::PopupDailyRewardTip.opens<PopupDailyRewardTip>();
}  // namespace
