// What the screens of the mailbox share.
#pragma once
#include "model/mail.h"

struct MailSummary {  // of a row
    std::string icon, title, detail;
    bool isAlarming = false;
};
MailSummary summarize(const Mail& mail);

void showMail(const Mail& mail);                                  // in full
void openMail(int64_t id, void (*show)(const Mail&) = showMail);  // one that is unread is read first
void openFolder(std::string_view type);                           // all that the server hands out in pages
void openMails(std::vector<std::string_view> types, int title);   // a list of them
