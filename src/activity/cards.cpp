// The monthly cards, in both centres.
#include "activity/panel.h"
#include "ui/cells/monthlycards.h"

namespace {
class MonthlyCards : public ActivityPanel {
public:
    explicit MonthlyCards(Activity& activity) : ActivityPanel(activity) {
        showMonthlyCards(layout.find<ListView>("list"));
    }
};
const PanelFor<MonthlyCards> benefits(1), events(30000);
}  // namespace
