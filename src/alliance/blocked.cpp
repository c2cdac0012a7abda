// Whom the alliance has blocked.
#include "ui/cells/tabs.h"
#include "ui/doors/alliance.h"
#include "ui/screen.h"

namespace {
class SceneRemoveShield : public Screen {
public:
    SceneRemoveShield() : Screen("layout/Layer_RemoveShield.csb", 105315, {.closesAll = true, .forMembers = true}) {
        for (auto* name : {"tab_lords", "tab_unions"}) tabs.add(layout.find<Button>(name));
        // Either tab sets just the text for an empty page: tab 0 takes 115267, tab 1 takes 115268.
        // The handler is in place before choose(0) picks the first tab.
        tabs.onChoose = [this](int tab) { setTexts(layout, {{"txt_nobody", tab ? 115268 : 115267}}); };
        tabs.choose(0);
    }

private:
    Tabs tabs;
};
}  // namespace

static const bool opened = cls::SceneRemoveShield.opens<SceneRemoveShield>();
