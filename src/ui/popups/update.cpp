// A newer version is in the store.
#include "engine/layout.h"
#include "link/plugin.h"
#include "ui/doors/start.h"
#include "ui/popups/listpopup.h"

class PopupUpdate : public FormPopup {
public:
    PopupUpdate() : FormPopup("layout/Layer_Like.csb") {
        setTexts(layout, {{"txt_title", 102999}, {"txt_desc", 101459}, {"txt_goOn", 4000204}, {"txt_like", 101274}});
        setTaps(layout, {
                            {"btn_goOn", [this] { close(); }},
                            {"btn_like",
                                [this] {
                                    // The store is opened first and close() follows, so the popup
                                    // is gone from the game whether or not he updates there.
                                    plugin::gotoAppGoogleStore();
                                    close();
                                }},
                        });
    }
};

// What the new version brings.
struct LayerVerChange : ListPopup {
    LayerVerChange() : ListPopup(105569) {
        // The cast is unchecked: the part "text" of Layer_List.csb has to be a Text node.
        static_cast<Text&>(list.addRow(Layout::loadPart("layout/Layer_List.csb", "text"))).setText(text(109018));
        fit();
    }
};

// The two calls matter for their effect at program start, and the second is reached only if the
// first returns true.
static const bool opened = cls::PopupUpdate.opens<PopupUpdate>() && cls::LayerVerChange.opens<LayerVerChange>();
