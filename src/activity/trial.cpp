/*
 * Drives the pages of a ranked event: a tap on a tab empties the page, then calls the hook of the
 * derived class that fills it through the add functions. The tabs, the list and the parts of one
 * layout file are shared by the pages, so whatever is added lasts until the next choice.
 */
#include "activity/trial.h"

#include "engine/layout.h"

static constexpr auto FILE_NAME = "layout/Trial.csb";

TrialPanel::TrialPanel(Activity& activity, int rules, const std::vector<std::string>& titles)
    : ActivityPanel(activity, FILE_NAME, rules), list(layout.find<ListView>("list")) {
    for (size_t i = 0; i < titles.size(); ++i) {
        // Buttons are named from 1 and tabs count from 0, so tab_1 is tab 0, the details.
        auto& button = layout.find<Button>(fmt::format("tab_{}", i + 1));
        button.setTitle(titles[i]);
        tabs.add(button);
    }
    tabs.onChoose = [this](int tab) {
        list.clear();
        for (auto* part : {"own", "buttons"}) layout.find(part).removeChildren();
        tab == 0 ? showDetails() : showRanking(tab);
    };
}

// Pages 1 to 3 become tabs 0 to 2; any other page opens the details. It calls virtual functions,
// so it belongs in the derived constructor, not in this class's own.
void TrialPanel::open() { tabs.choose(activity.page >= 1 && activity.page <= 3 ? activity.page - 1 : 0); }

void TrialPanel::addDetails(int title, const Words& about, const Items& prizes) {
    Node& details = list.addRow(Layout::loadPart(FILE_NAME, "details"));
    setTexts(details, {{"txt_title", title}, {"txt_about", about}});
    showItems(details.find("prizes"), prizes);
}

void TrialPanel::addNone() { list.addRow(Layout::loadPart(FILE_NAME, "none")); }

void TrialPanel::addOwn(const Rank& rank) {
    Node& own = layout.find("own");
    own.add(Layout::loadPart(FILE_NAME, "my_rank"));
    own.add<RankRow>(rank);
}

Button& TrialPanel::addButton(const char* style, const std::string& title, std::function<void()> tapped) {
    // The cast is unchecked: style must name a part whose root is a button.
    auto& button = static_cast<Button&>(layout.find("buttons").add(Layout::loadPart(FILE_NAME, style)));
    button.setTitle(title);
    button.onTap(std::move(tapped));
    return button;
}
