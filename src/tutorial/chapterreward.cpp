// What the end of a chapter brings.
#include "engine/layout.h"
#include "ui/cells/items.h"
#include "ui/doors/lord.h"

namespace {
// Shows the rewards it is given on a panel that drops in and unfolds.
class LayerNewGuideReward : public SceneBase {
public:
    explicit LayerNewGuideReward(const Value& rewards) {
        Node& layout = add(Layout::loadScene("layout/Layer_Guide.csb"));
        setTaps(layout, {{"btn_confirm", [this] { onKeyBack(); }}});
        showItemRows(layout.find("rewards"), itemsOf(rewards), 4);

        Node& panel = layout.find("Panel");
        Node& button = layout.find("btn_confirm");
        // Hidden until the panel has landed.
        button.setVisible(false);
        panel.setScale(1, 0.1f);
        // The panel starts 270 higher, and the move below takes the same 270 back; change both
        // together, or it comes to rest in the wrong place.
        panel.setPosition(panel.position() + Vec2{0, 270});
        panel.run(sequence(together(moveBy(0.2, {0, -270}), scaleTo(0.2, 1)), delay(0.1),
            call([&button] { button.setVisible(true); })));
    }
};
}  // namespace

static const bool opened = cls::LayerNewGuideReward.opens<LayerNewGuideReward>();
