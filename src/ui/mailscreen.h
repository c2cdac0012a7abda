// A mail or a report in full: its subject, who wrote it and when, what it says, and a bar to lock and delete it.
#pragma once
#include "engine/listview.h"
#include "model/mail.h"
#include "ui/cells/items.h"
#include "ui/screen.h"

std::string wordsOf(const Value& words);  // a text's number, or the words themselves

class MailScreen : public Screen {
public:
    MailScreen(const Mail& mail, const Words& title, const Words& subject);

protected:
    static constexpr float WIDTH = 576;  // of what it says
    void addText(const std::string& words);
    void addGifts(const Items& gifts);
    void showLock();

    const int64_t id;  // the mail itself may go while the screen is open
    ListView& list;

private:
    void lock();
    void erase();
};
