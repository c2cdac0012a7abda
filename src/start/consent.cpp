// The privacy terms, once a device: only its two buttons lead on.
#include "engine/label.h"
#include "engine/listview.h"
#include "engine/store.h"
#include "link/plugin.h"
#include "ui/doors/start.h"
#include "ui/form.h"

// Both ends are included, which makes eight parts.
static constexpr int TERMS = 6544010, LAST_TERMS = 6544017;  // a text each part

class LyaerGdpr : public FormPopup {
public:
    explicit LyaerGdpr(std::function<void()> next) : FormPopup("layout/Layer_gdpr.csb", {.closesOnTap = false}) {
        auto& list = layout.find<ListView>("ListView");
        for (int part = TERMS; part <= LAST_TERMS; ++part)
            list.addRow<Text>(text(part), 20.f, Color{0x7A, 0x5C, 0x3E, 255}).setSize({list.size().width, 0});
        setTaps(layout, {{"btn_agree",
                             [this, next] {
                                 // Stored before next is called, so whatever that starts already
                                 // finds the agreement.
                                 store::set("gdpr_local", "agree");
                                 remove();
                                 if (next) next();
                             }},
                            {"btn_leave", plugin::exitGame}});
    }
    // Does nothing on purpose: together with closesOnTap being false, this keeps the form open
    // until a button is pressed.
    void onBack() override {}
};

static const bool opened = cls::LyaerGdpr.opens<LyaerGdpr>();
