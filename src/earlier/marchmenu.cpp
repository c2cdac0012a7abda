// The earlier menu of a march: a panel with what the player can do with his own.
#include "engine/action.h"
#include "model/march.h"
#include "ui/cells/countdown.h"
#include "ui/doors/world.h"
#include "ui/form.h"
#include "ui/format.h"

namespace {
class TipMarchArmy : public FormPopup {
public:
    explicit TipMarchArmy(int64_t id) : FormPopup("layout/Node_TipMarchArmy.csb", {.dim = 0}) {
        const March* found = proxy::marchProxy.getMarch(id);
        // A copy, because the handlers below use it after this constructor has returned. An id
        // that is not found gives a default March, whose empty state counts as not going.
        const March march = found ? *found : March{};
        const bool goes = march.state == "go", isScout = march.type == March::scout;
        setTexts(layout, {{"txt_name", lordName(march.guildShortName, march.userName)},
                             {"txt_action", !goes     ? 108572
                                            : isScout ? 108539
                                                      : 105150},
                             {"txt_time", placeText(march.fromPosX, march.fromPosY)}});
        setTaps(layout, {{"btn_troops",
                             [this, march] {
                                 close();
                                 cls::PopupTroopInfo.show(march.userName, Value::parse(march.army),
                                     int(Value::parse(march.hero)["code"].num()));
                             }},
                            {"btn_recall",
                                [this, id] {
                                    close();
                                    cls::SceneRecall.push(id);
                                }},
                            {"btn_speedUp", [this, id] {
                                 close();
                                 cls::SceneSpeedUp.show(id);
                             }}});
        // Removal comes after setTaps(), which names all three buttons and so needs them still in
        // the layout. For the march of another player the whole group goes, and the countdown to
        // its end takes the place of the coordinates written above.
        if (!march.isMySelf) {
            layout.find("buttons").remove();
            countdown(layout.find<Text>("txt_time"), {.end = march.endTime});
        } else {
            // One's own march keeps the speed-up button in each case; a scout loses the troops
            // button, and a march in any state but "go" loses recall.
            if (isScout) layout.find("btn_troops").remove();
            if (!goes) layout.find("btn_recall").remove();
        }
        Node& panel = layout.find("panel");
        // The panel must start at nothing for the growth to show. backOut carries it to about 1.1
        // before it settles at 1.
        panel.setScale(0);
        panel.run(eased(ease::backOut, scaleTo(0.2, 1)));
    }
};
const bool opened = cls::TipMarchArmy.opens<TipMarchArmy>();
}  // namespace
