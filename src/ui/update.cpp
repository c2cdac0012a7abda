// A newer version is in the store.
#include "link/plugin.h"
#include "ui/cls.h"
#include "ui/form.h"

// Either button closes the popup; btn_like asks the plugin for the store page first, while the
// popup is still open.
class PopupUpdate : public FormPopup {
public:
    PopupUpdate() : FormPopup("layout/Layer_Like.csb") {
        setTexts(layout, {{"txt_title", 102999}, {"txt_desc", 101459}, {"txt_goOn", 4000204}, {"txt_like", 101274}});
        setTaps(layout, {{"btn_goOn", [this] { close(); }}, {"btn_like", [this] {
                                                                 plugin::gotoAppGoogleStore();
                                                                 close();
                                                             }}});
    }
};

// Runs when the program loads: the constant exists so that the class is tied to its door.
static const bool opened = cls::PopupUpdate.opens<PopupUpdate>();
