// A screen with a strip of entries, and below it the panel of the chosen one.
#pragma once
#include "activity/activity.h"
#include "ui/cells/tabs.h"
#include "ui/screen.h"

class CentreScreen : public Screen {
protected:
    explicit CentreScreen(const Words& title);

    // In place of those before. Shows the panel of that code, or the first one.
    void list(std::vector<Activity> entries, int code = 0);
    int shown() const { return entries[size_t(tabs.chosen())].code; }

private:
    void addEntry(Activity& entry);

    std::vector<Activity> entries;
    std::vector<Text*> names;
    Tabs tabs;
};
