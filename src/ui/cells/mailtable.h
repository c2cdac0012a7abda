// Mails one under the other. Those that the server hands out in pages are loaded as the player comes to them.
//   auto& table = layout.find("mails").add<MailTable>(std::vector<std::string_view>{"mailGather"}, 120);
//   table.setMails([] { return std::make_unique<Row>(); }, [this](Row& row, const Mail& mail) { row.show(mail); });
#pragma once
#include "model/mail.h"
#include "ui/cells/pagedlist.h"

class MailTable : public PagedList {
public:
    // Where `isSummed`, what the server hands out in pages is one row: the newest of its kind.
    MailTable(std::vector<std::string_view> types, float height, bool isSummed = false);

    template <class Make, class Fill>
    void setMails(Make make, Fill fill) {
        using Row = typename std::invoke_result_t<Make>::element_type;
        setCells(std::move(make), [this, fill = std::move(fill)](Row& row, int index) {
            // A deleted one leaves the table with the reply's end.
            if (const Mail* mail = proxy::emailProxy.getMail(shown[size_t(index)])) fill(row, *mail);
        });
    }

    const std::vector<int64_t>& ids() const { return shown; }
    void refresh();
    std::function<void()> onChanged;  // others are shown; ids() tells which
    std::function<void()> onEmptied;  // the last one is gone, and no other letter is left

private:
    void load(bool nextPage);

    const std::vector<std::string_view> types;
    const float height;
    const bool isSummed, isPaged;
    bool isLoaded, hadSome = false;
    std::vector<int64_t> shown;
    Text& nothing;
};
