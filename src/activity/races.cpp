// Events that have a page of their own: races for power, the growing castle and the flower festival.
#include "activity/panel.h"
#include "tables/text.h"
#include "ui/doors/events.h"
#include "ui/outside.h"

namespace {
constexpr int FLOWERS = 40004;

class RacePanel : public ActivityPanel {
public:
    explicit RacePanel(Activity& activity) : ActivityPanel(activity, "layout/Festival.csb") {
        const int about = int(toNumber(activity.des4));
        setTexts(layout, {{"txt_about", about ? text(about) : ""}});
        updateImgFromCDN(layout.find<Image>("img_event"), activity.icon);
        for (auto* part : {"reward", "btn_wish", "btn_harvest"}) layout.find(part).remove();
        if (activity.code == FLOWERS) coverUntilBegin();  // nobody takes a flower before
        layout.find<Button>("btn_go").onTap([code = activity.code, about] {
            switch (code) {
                case 40001: cls::Layer_New_archon.show(about); break;
                case 40002: cls::LayerNewAlliance.show(about); break;
                case 40003: cls::LayerNewCastle.show(); break;
                default: cls::LayerNewFlower.show(about);
            }
        });
    }
};
const PanelFor<RacePanel> codes(40001, FLOWERS);
}  // namespace
