// Boxes that only tell something.
#include "engine/layout.h"
#include "ui/doors/lord.h"
#include "ui/format.h"
#include "ui/popups/alert.h"
#include "ui/popups/listpopup.h"

namespace {
// Uses the list with a single row, so that rules of any length fit in.
class PopupAlert_AddHelp : public ListPopup {
public:
    explicit PopupAlert_AddHelp(const std::string& rules) : ListPopup(108541) {
        Node& row = list.addRow(Layout::loadPart("layout/Layer_List.csb", "text"));
        // The cast is unchecked: the part "text" of the layout must be a Text.
        static_cast<Text&>(row).setText(rules);
        // After the text is set, so that the row is measured with its words in it.
        fit();
    }
};

class Alert_Content : public FormPopup {
public:
    explicit Alert_Content(const std::string& message) : FormPopup("layout/Layer_Alert_Content.csb") {
        setTexts(layout, {{"txt_content", message}});
    }
};

class Alert_Daily : public FormPopup {
public:
    explicit Alert_Daily(const Value& reward) : FormPopup("layout/Layer_Alert_Daily.csb") {
        int64_t num = reward["num"].num();
        std::string kind = reward["kind"].text();
        // The number is added only above 1: a kind "Gold" with 5 reads "Gold × 5", with 1 just
        // "Gold".
        setTexts(layout,
            {{"text_info", reward["info"].text()}, {"txt_kind", num > 1 ? kind + " × " + number_format(num) : kind}});
        layout.find<Image>("icon").setPicture(reward["image"].text());
    }
};
// Only this box is opened through cls; the other two have the functions below.
const bool opened = cls::Alert_Daily.opens<Alert_Daily>();
}  // namespace

void Alert::showAddHelp(const std::string& rules) { showPopup<PopupAlert_AddHelp>(rules); }
void Alert::showContent(const std::string& message) { showPopup<Alert_Content>(message); }
