// A list of mails: letters, gifts, notices, events or battles. The bar below it reads all of them, or deletes some.
#pragma once
#include "mail/mail.h"
#include "ui/screen.h"

#include <set>

class MailTable;

struct MailKinds {
    std::vector<std::string_view> types;
    int title;
    bool isSummed = false;  // one row stands for all notices, for all reports of a kind, …
    bool readsAll = true;
    bool erasesKinds() const { return isSummed && !readsAll; }  // else the newest of them alone
};

class MailList : public Screen {
public:
    explicit MailList(const MailKinds& kinds);
    void entered() override { edit(false); }

protected:
    virtual void open(const Mail& mail);

private:
    void edit(bool begins);
    bool areAllChosen() const;
    void showChosen();
    void showButtons();
    void chooseAll();
    void tap(const Mail& mail);
    bool standsForAll(const Mail& mail) const;
    void erase();
    void tellKept(const std::set<int64_t>& ids);
    void readAll();

    const MailKinds kinds;
    MailTable& table;
    bool isEdited = false;
    std::set<int64_t> chosen;
};
