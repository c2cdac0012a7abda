// A new lord's opening tasks, as long as they count.
#include "engine/label.h"
#include "hud/hud.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/events.h"
#include "ui/cells/tabs.h"
#include "ui/doors/events.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"

using proxy::userProxy;

void addOpeningTasks(Node& layout) {
    Node& button = layout.find("btn_activity");
    setTaps(layout, {{"btn_activity", [] { cls::SceneActivity.push(); }}});
    // The clock needs a tick, while the badge below is left to keep. Once the time is up, left is
    // 0 or less and the button goes, even if tasks remain; it goes as well when there are none.
    keepTicking(layout, [&button] {
        const int64_t left = userProxy.firstLoadTime + OPENING_TIME - proxy::now();
        button.setVisible(left > 0 && !userProxy.events.empty());
        button.find<Text>("txt_time").setText(clockText(left));
    });
    keep(layout, [&button] {
        // Only tasks whose value is -1 are counted.
        setBadge(button, int(std::ranges::count_if(userProxy.events, [](auto& task) { return task.second == -1; })));
    });
}
