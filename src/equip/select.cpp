// The way into the smithy: sets, or the plain pieces of one part.
#include "model/equip.h"
#include "ui/cells/touchslider.h"
#include "ui/doors/equip.h"
#include "ui/screen.h"

namespace {
// The cards stand in the order of the pages of Layer_Equipment_Part, the sets first and then parts
// 1 to 6, because the slider's page number is passed on to that layer as it is. Moving a card here
// would open the wrong page.
class Layer_Equipment_Select : public ScreenLayer {
public:
    Layer_Equipment_Select() : ScreenLayer("layout/ForgeSelect.csb", 102349, {.help = 109184}) {
        constexpr const char* PICTURES[] = {"weapon1", "helmet1", "armor1", "Shield1", "Boots1", "pants1"};
        std::vector<TouchSlider::Card> cards = {{text(109130), "EquipmentPackage/MasterSmith.png"}};
        // Parts count from 1 and PICTURES from 0: part 1 gets title text 109131 and
        // ui/weapon1.png, part 6 gets 109136 and ui/pants1.png.
        for (int part = 1; part <= 6; ++part)
            cards.push_back({text(109130 + part), fmt::format("ui/{}.png", PICTURES[part - 1])});
        auto& slider =
            layout.find("cards").add<TouchSlider>(cards, [](int page) { cls::Layer_Equipment_Part.show(page); });
        setTaps(layout, {
                            {"btn_left", [&slider] { slider.leftMove(); }},
                            {"btn_right", [&slider] { slider.rightMove(); }},
                            {"btn_storage",
                                [this] {
                                    close();
                                    cls::Layer_Equipment_Box.show();
                                }},
                        });
        proxy::equipProxy.load();
    }
};
const bool opened = cls::Layer_Equipment_Select.opens<Layer_Equipment_Select>();
}  // namespace
