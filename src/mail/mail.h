// What the screens of the mailbox share.
#pragma once
#include "model/mail.h"

#include <memory>

class Scene;

struct MailSummary {  // of a row
    std::string icon, title, detail;
    bool isAlarming = false;
};
MailSummary summarize(const Mail& mail);

void openMail(int64_t id);  // in full; one that is unread is read
std::unique_ptr<Scene> makeMailScreen(const Mail& mail);
void openMails(std::vector<std::string_view> types, int title);  // a list of them
