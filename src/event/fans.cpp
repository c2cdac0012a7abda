// What the game's fans do together: each row leads to a page of theirs.
#include "engine/app.h"
#include "engine/tableview.h"
#include "tables/offers.h"
#include "ui/doors/events.h"
#include "ui/screen.h"

namespace {
class SceneFanActivities : public Screen {
public:
    SceneFanActivities() : Screen("layout/TableScreen.csb", 101264) {
        auto& list = layout.find<TableView>("list");
        list.setCells([] { return std::make_unique<FormNode>("layout/Node_FanActivity.csb"); },
            [](FormNode& row, int index) {
                // The reference leads into the table and not to a local, so the tap may still use
                // it long after this callback has returned.
                const FanActivityRow& activity = config::fan_activities.begin()[index];
                setTexts(row, {{"txt_about", activity.desc}});
                setTaps(row, {{"btn_like", [&activity] { openPage(activity.link); }}});
            });
        // The row count comes from the same table that the callback indexes, which keeps the index
        // within it.
        list.reload(config::fan_activities.size(), 150);
    }
};
const bool opened = cls::SceneFanActivities.opens<SceneFanActivities>();
}  // namespace
