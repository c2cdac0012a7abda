/*
 * Shows activities as a strip of buttons with the chosen one's panel in the room. list() clears
 * the room and tabs, takes over the entries and lets addEntry() make a button and a tab for each;
 * it can be called again to show everything anew. Buttons and panels refer to elements of entries,
 * so that vector must not be resized while they are in use.
 */
#include "activity/centre.h"

#include "activity/panel.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "model/notices.h"
#include "ui/colors.h"
#include "ui/keep.h"
#include "ui/outside.h"

constexpr const char* LAYOUT = "layout/Activities.csb";

CentreScreen::CentreScreen(const Words& title) : Screen(LAYOUT, title, {.closesAll = true}) {}

void CentreScreen::list(std::vector<Activity> all, int code) {
    auto& strip = layout.find<ListView>("list");
    layout.find("room").removeChildren();
    names.clear();
    tabs = {};
    tabs.onChoose = [this, &strip](int index) {
        setTitle(entries[size_t(index)].name);
        for (int i = 0; i < int(names.size()); ++i) {
            names[size_t(i)]->setColor(i == index ? COLOR_INK : COLOR_WHITE);
            names[size_t(i)]->setOutline(i == index ? 0 : 1.5f);
        }
        strip.showRow(index, 0.2);
    };
    entries = std::move(all);
    auto fill = [this, code] {
        for (auto& entry : entries) addEntry(entry);
        evenOut(names);
        const auto chosen = std::ranges::find(entries, code, &Activity::code);
        // An unknown code, such as 0, chooses the first entry.
        tabs.choose(chosen == entries.end() ? 0 : int(chosen - entries.begin()));
    };
    if (strip.rowCount()) strip.refill(fill);
    else fill();  // and rolls to the chosen one
}

void CentreScreen::addEntry(Activity& entry) {
    auto& button = static_cast<Button&>(layout.find<ListView>("list").addRow(Layout::loadPart(LAYOUT, "entry")));
    button.setName(fmt::format("entry_{}", entry.code));
    updateImgFromCDN(button.find<Image>("img_icon"), entry.icon);
    setTexts(button, {{"txt_name", entry.name}});
    names.push_back(&button.find<Text>("txt_name"));

    auto* panel = PanelCodes::find(entry.code);
    // Runs when the tab wants its content; a code without a panel gets an empty node.
    tabs.add(button, [this, panel, &entry]() -> Node& {
        return layout.find("room").add(panel ? panel->build(entry) : std::make_unique<Node>());
    });
    // Entries without a panel get no badge, as the panel's code does the counting.
    if (panel)
        keep(button, {notice::DISMISS_ACTIVITY, notice::LOGGED_IN_AGAIN}, [panel, &button, &entry] {
            panel->count(entry, on(&button, [&button](int count) { setBadge(button.find("img_icon"), count); }));
        });
}
