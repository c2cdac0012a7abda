// Events in which lords are ranked for a fight: what it is about, and two rankings.
#pragma once
#include "activity/panel.h"
#include "engine/listview.h"
#include "ui/cells/rankrow.h"
#include "ui/cells/tabs.h"

class TrialPanel : public ActivityPanel {
protected:
    TrialPanel(Activity& activity, int rules, const std::vector<std::string>& tabs);
    void open();                                  // at its first page, or the one asked for
    int chosen() const { return tabs.chosen(); }  // 0 the details, then the rankings

    virtual void showDetails() = 0;
    virtual void showRanking(int ranking) = 0;  // 1 or 2

    void addDetails(int title, const Words& about, const Items& prizes);
    void addNone();                 // nobody is ranked
    void addOwn(const Rank& rank);  // below the list
    Button& addButton(const char* style, const std::string& title, std::function<void()> tapped);

    ListView& list;

private:
    Tabs tabs;
};
