#include "ui/listpopup.h"

#include "engine/layout.h"

ListPopup::ListPopup(const Words& title) : FormPopup("layout/Layer_List.csb"), list(layout.find<ListView>("list")) {
    setTexts(layout, {{"txt_title", title}});
}

void ListPopup::addHeading(const Words& words) {
    Node& heading = list.addRow(Layout::loadPart("layout/Layer_List.csb", "heading"));
    static_cast<Text&>(heading).setText(words.text);
}
