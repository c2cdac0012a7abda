// The menu of a mailbox: kinds of mails, and how many of each are unread.
#pragma once
#include "engine/listview.h"
#include "ui/screen.h"

struct MailCategory {
    int title;
    const char* icon;
    std::vector<std::string_view> types;
};

class MailMenu : public Screen {
protected:
    explicit MailMenu(int title);
    void add(const MailCategory& category, std::function<void()> open);
    void addHeading();

    ListView& list;
};
