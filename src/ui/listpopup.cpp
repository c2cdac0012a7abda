/*
 * Adds headings to a popup's list and fits the panel to the height of its rows.
 */
#include "ui/listpopup.h"

#include "engine/layout.h"
#include "engine/place.h"

ListPopup::ListPopup(const Words& title) : FormPopup("layout/Layer_List.csb"), list(layout.find<ListView>("list")) {
    setTexts(layout, {{"txt_title", title}});
}

void ListPopup::addHeading(const Words& words) {
    Node& heading = list.addRow(Layout::loadPart("layout/Layer_List.csb", "heading"));
    static_cast<Text&>(heading).setText(words.text);
}

void ListPopup::fit() {
    Node& panel = layout.find("panel");
    // The frame is what the panel has beyond its list: 800 with a list of 700 leaves 100, so rows
    // of 300 give 400, while rows of 900 stay at 800.
    const float rows = list.innerSize().height, frame = panel.size().height - list.size().height;
    Placement place = *panel.placement();
    place.upright.size = Length{std::min(rows + frame, panel.size().height)};
    panel.setPlacement(place);
}
