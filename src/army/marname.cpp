// A new name for a formation of troops.
#include "engine/edit.h"
#include "link/settings.h"
#include "ui/colors.h"
#include "ui/doors/army.h"
#include "ui/form.h"
#include "ui/popups/toast.h"
#include "ui/warning.h"

namespace {
// The tip line also serves as the error line: check() switches its text and colour and hides the
// button while the name is empty.
class PopupChangeArmyMarName : public FormPopup {
public:
    PopupChangeArmyMarName(const std::function<void(const std::string&)>& rename, const std::string& name)
        : FormPopup("layout/Layer_ChangeArmyMarName.csb"), edit(layout.find<Edit>("edit_name")) {
        setTexts(layout, {{"txt_title", 109333}, {"txt_tip", 109334}, {"txt_ok", 110031}, {"edit_name", 109335}});
        edit.setText(name);
        edit.ended = [this] { check(); };
        // The callback is copied, since the reference ends with the constructor and the tap comes
        // later.
        setTaps(layout, {{"btn_ok", [this, rename] {
                              // Taken before close(), so rename() doesn't depend on the edit
                              // field.
                              const std::string chosen = edit.text();
                              if (chosen.empty()) return check();
                              // On other platforms this stays empty and the name goes through
                              // without a look at its words.
                              const std::string banned =
                                  config::settings.PLATFORM == "3906" ? warningStrGsubIS(chosen) : "";
                              if (!banned.empty()) return Toast::show(banned);
                              close();
                              if (rename) rename(chosen);
                          }}});
    }

private:
    // Works both ways, so typing a name after an empty one brings back the usual tip and the
    // button.
    void check() {
        const bool isEmpty = edit.text().empty();
        setTexts(layout, {{"txt_tip", isEmpty ? 105223 : 109334}});
        layout.find<Text>("txt_tip").setColor(isEmpty ? COLOR_RED : COLOR_INK);
        layout.find("btn_ok").setVisible(!isEmpty);
    }

    Edit& edit;
};
const bool opened = cls::PopupChangeArmyMarName.opens<PopupChangeArmyMarName>();
}  // namespace
