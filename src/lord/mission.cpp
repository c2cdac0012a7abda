// The mission screen: what the lord has to do, and what each day brings anew.
#include "lord/mission.h"

#include "model/missions.h"
#include "ui/cells/tabs.h"
#include "ui/doors/lord.h"
#include "ui/keep.h"
#include "ui/screen.h"

namespace {
class SceneTask : public Screen {
public:
    explicit SceneTask(int tab) : Screen("layout/Scene_Task.csb", 107500) {
        addTab("btn_missions", "missions", addMissions);
        addTab("btn_daily", "daily", addDailyQuests);
        // The index follows the order of the addTab() calls: a tab argument of 2 opens the daily
        // page, any other value the missions.
        tabs.choose(tab == 2 ? 1 : 0);
        // The badges are read from the proxies, so they do not depend on either page having been
        // filled.
        keep(*this, [this] {
            setBadge(layout.find("btn_missions"), proxy::missionsProxy.getFinishMissionsCount());
            setBadge(layout.find("btn_daily"), int(proxy::dailyRewardProxy.getFinishDailyReward().size()));
        });
    }

private:
    void addTab(std::string_view button, std::string_view page, void (*fill)(Node&)) {
        // The page is filled when the tabs call this function, not while the tab is being added.
        tabs.add(layout.find<Button>(button), [&shown = layout.find(page), fill]() -> Node& {
            shown.setVisible(true);
            fill(shown);
            return shown;
        });
    }

    Tabs tabs;
};
}  // namespace

static const bool opened = cls::SceneTask.opens<SceneTask>();
