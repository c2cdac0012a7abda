// Banners that lead to the contest of lords, and the tasks of its first stages.
#include "engine/listview.h"
#include "engine/pageview.h"
#include "event/contests.h"
#include "tables/offers.h"
#include "ui/doors/events.h"
#include "ui/screen.h"

// The banner and the task rows both end here. Contest::open() loads the tables and asks for the
// stage before it calls either function: the first when the stage is 0, the second when a stage
// runs.
static void openContest() {
    contestOf(false).open([] { cls::PopupEventPrepare.show(); }, [] { cls::PopupDailyEvent.show(); });
}

namespace {
class SceneEvent : public Screen {
public:
    SceneEvent() : Screen("layout/Scene_Event.csb", 133000) {
        auto& banners = layout.find<PageView>("banners");
        // Of the three pages the first alone answers a tap; the other two get no handler.
        for (int page = 0; page < 3; ++page) {
            Node& banner = banners.addPage<FormNode>("layout/Scene_Event.csb", "banner");
            if (page == 0) press(banner, {.slack = 10}, openContest);
        }
        auto& list = layout.find<ListView>("list");
        list.addRow<FormNode>("layout/Scene_Event.csb", "premium");
        // The same number picks the table's entry and fills the heading, so it counts from 1 here.
        for (int stage = 1; stage <= 3; ++stage) {
            Node& row = list.addRow<FormNode>("layout/Scene_Event.csb", "item");
            setTexts(row,
                {{"txt_stage", text(105826, stage)}, {"txt_name", int(config::tempLimitedCompetition[stage].name)}});
            press(row, {.slack = 20}, openContest);
        }
    }
};
const bool opened = cls::SceneEvent.opens<SceneEvent>();
}  // namespace
