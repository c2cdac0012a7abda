// The earlier way to attack in the trial of arms: a ring of buttons, then a question.
#include "engine/layout.h"
#include "engine/place.h"
#include "engine/press.h"
#include "ui/door.h"
#include "ui/popups/listpopup.h"

#include <numbers>

namespace {
class LayerTimeArrayAttack : public ListPopup {
public:
    LayerTimeArrayAttack() : ListPopup(122252) {
        addButton(103600, [] { log("The trial of arms is to be fought"); });
        fit();
    }
};

class TipArray : public Popup {
public:
    // Takes the function that is told of the choice. ring is a child added through the base class
    // and only referred to here, so it lives as long as the popup owns it.
    TipArray(std::function<void(const std::string&)> chosen, bool isWide) : Popup({.dim = 0}), ring(add<Node>()) {
        constexpr int TELEPORT = 108719, OCCUPY = 108720;
        ring.setPlacement({});
        if (isWide) addButtons({{1, TELEPORT}, {4, TELEPORT}, {6, TELEPORT}, {13, TELEPORT}}, chosen);
        else addButtons({{4, OCCUPY}, {6, TELEPORT}, {13, TELEPORT}}, chosen);
        ring.setScale(0);
        ring.run(eased(ease::backOut, scaleTo(0.2, 1)));
    }

    // Going back takes the same way as a choice, so the ring shrinks before the popup closes.
    void onBack() override { hide(); }

private:
    struct Entry {
        int slot, label;  // of sixteen slots; 1 lies to the right, 5 on top
    };

    void addButtons(std::initializer_list<Entry> entries, const std::function<void(const std::string&)>& chosen) {
        constexpr float RADIUS = 120;
        for (auto [slot, label] : entries) {
            auto button = Layout::loadPart("layout/Node_TipWorld.csb", "button");
            setTexts(*button, {{"txt_type", label}});
            button->find<Image>("img_icon").setPicture("icon/world_teleport.png");
            // chosen is copied into each button, as the reference passed in need not outlive the
            // constructor. It is called right after hide() has begun, so what it opens appears
            // while the ring is still shrinking.
            press(*button, [this, chosen] {
                hide();
                chosen("attack");
            });
            // Slots are 22.5 degrees apart. Slot 4 gives 67.5 degrees and lies at about (46, 111);
            // slot 13 gives 270 degrees and lies at (0, -120), straight below.
            const float angle = float(slot - 1) * std::numbers::pi_v<float> / 8;
            button->setPosition(RADIUS * std::cos(angle), RADIUS * std::sin(angle));
            ring.add(std::move(button));
        }
    }

    void hide() {
        // close() must come last in the sequence: called directly, it would take the ring away
        // before the 0.2 seconds of shrinking could be seen.
        ring.run(sequence(eased(ease::backIn, scaleTo(0.2, 0)), call([this] { close(); })));
    }

    Node& ring;
};

const bool opened = (addDoor("LayerTimeArrayAttack", [](const Value&) { showPopup<LayerTimeArrayAttack>(); }),
    addDoor("TipArray",
        [](const Value& isWide) {
            showPopup<TipArray>([](const std::string&) { showPopup<LayerTimeArrayAttack>(); }, isWide.flag());
        }),
    true);
}  // namespace
