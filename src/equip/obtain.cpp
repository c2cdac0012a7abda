// A piece comes out of the forge. The lord may wear it at once, or show it to his alliance.
#include "engine/particles.h"
#include "engine/sound.h"
#include "engine/timeline.h"
#include "equip/show.h"
#include "equip/wear.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/doors/equip.h"
#include "ui/say.h"

namespace {
// Plays the forging and then reveals the panel. The timeline reports named moments to happen, and
// a tap during the show skips to its end.
class Layer_Obtain : public FormPopup {
public:
    explicit Layer_Obtain(const Value& record)
        : FormPopup("layout/Obtain.csb", {.dim = 190}), record(record), panel(layout.find("panel")) {
        const auto piece = read<Equip>(record);
        const Color color = qualityColor(piece.quality + 1);
        layout.find("scene/item").add<ItemCell>(pieceItem(piece));
        layout.find("rays").setTint(color);
        setTexts(layout, {{"txt_name", nameOf(piece.row())}, {"txt_quality", qualityName(piece.quality)}});
        for (auto name : {"txt_name", "txt_quality"}) layout.find<Text>(name).setColor(color);
        // What it is compared with may not be here yet.
        proxy::equipProxy.load(on(this, [this, piece] { showPower(layout, piece); }));
        showAttributes(layout.find("attributes"), attributesOf(piece));
        // Inside the handlers record means the member; the parameter of the same name is gone when
        // they run.
        setTaps(layout,
            {{"btn_wear", [this] { wear(); }, "sound23"},
                {"btn_share",
                    [this] { share(Ear::Alliance, "equipSend|" + this->record.json(), on(this, [this] { close(); })); },
                    "sound23"}});

        // Hidden before the timeline starts. The panel also serves as the state of the show: while
        // it is hidden, a touch means skip.
        panel.setVisible(false);
        layout.timeline().play("forge", {.event = [this](std::string_view name) { happen(name); }});
        // Who has seen it often taps it away.
        layout.onTouch({.pressed = [this](const Touch&) {
            // Once the panel is visible the touch is not taken here.
            if (panel.visible()) return false;
            layout.timeline().play(65, 66);
            // Called by hand, so the panel appears without waiting for the timeline to report it.
            happen("shown");
            return true;
        }});
    }

private:
    // Three cases: "shown" reveals the panel, "last" is the strong final blow, and any other name
    // counts as an ordinary blow.
    void happen(std::string_view name) {
        if (name == "shown") {
            panel.setVisible(true);
            // Made visible at opacity 0 and then faded in, so it does not flash up at full
            // strength first.
            panel.setOpacity(0);
            panel.run(fadeIn(0.2));
            return;
        }
        const bool isLast = name == "last";
        Audio::playEffect(isLast ? "sound47" : "sound13");
        // The last blow throws 60 sparks at a speed of 420, the others 25 at 280. The negative
        // pull brings them down again.
        layout.find("sparks").add<Particles>(Particles::Style{.number = isLast ? 60 : 25,
            .duration = 0.06f,
            .life = {0.5f, 0.2f},
            .x = {0, 30},
            .angle = {90, 80},
            .speed = {isLast ? 420.f : 280.f, 140},
            .pullY = -700,
            .size = {12, 6},
            .color = {255, 210, 110, 255},
            .endColor = {230, 70, 20, 0}});
    }

    // Three steps in a chain: the player's pieces are loaded, the worn piece is changed, and then
    // the popup closes. changeWorn must not start earlier, as it deals with those pieces.
    void wear() {
        proxy::equipProxy.load(on(this, [this] { changeWorn(record["id"].num(), on(this, [this] { close(); })); }));
    }

    // Kept in raw form because sharing sends it as JSON; wearing needs just its id.
    const Value record;
    Node& panel;
};
const bool opened = cls::Layer_Obtain.opens<Layer_Obtain>();
}  // namespace
