/*
 * Fills a table with a row for each mail it lists and turns a tap into opening or choosing,
 * depending on isEdited. The chosen ids are shared by the buttons: edit() empties them, tap() and
 * chooseAll() change them, and showChosen() then brings buttons and check marks up to date.
 * Reading and deleting go to emailProxy by id, because a mail can vanish between a tap and its
 * reply. The replies end in a popup of gains or in a word on why some mails stayed.
 */
#include "mail/list.h"

#include "engine/place.h"
#include "link/request.h"
#include "model/user.h"
#include "ui/cells/goodslist.h"
#include "ui/cells/mailtable.h"
#include "ui/colors.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::emailProxy, proxy::userProxy;

namespace {
class MailRow : public FormNode {
public:
    MailRow() : FormNode("layout/MailRow.csb") {
        // The row holds on to the time of its mail and not to the mail, so the age can be told
        // again later even if the mail is deleted.
        keepTicking(*this, [this] { showAge(); });
    }

    // `unread`: how many of those that it stands for, or none where it is a single mail.
    void show(const Mail& mail, std::optional<int> unread, bool isEdited, bool isChosen) {
        const MailSummary summary = summarize(mail);
        auto& icon = find<Image>("img_icon");
        // The summary of a mailMessage has no icon; its sender's head is drawn instead.
        if (mail.type == "mailMessage") updateHead(icon, int(mail["image"].num()), mail["head"].text());
        else icon.setPicture(summary.icon);
        setTexts(*this, {{"txt_title", summary.title}, {"txt_detail", summary.detail}});
        time = mail.recordTime;
        showAge();
        auto& detail = find<Text>("txt_detail");
        detail.setColor(summary.isAlarming ? COLOR_RED : COLOR_SOFT);
        // The two marks exclude each other: a single mail has img_unread, a row that stands for
        // several has the number. With a count of 0 neither is seen.
        find("img_unread").setVisible(!unread && !mail.isRead);
        find("unread").setVisible(unread.value_or(0) > 0);
        setTexts(*this, {{"txt_unread", std::to_string(unread.value_or(0))}});
        find("img_gift").setVisible(mail.hasGift() && !isEdited);
        auto& check = find<Image>("img_check");
        check.setVisible(isEdited);
        check.setPicture(isChosen ? "ui/kit/check_on.png" : "ui/kit/check_off.png");
        Placement room = *detail.placement();
        room.across.size = Length{isEdited || mail.hasGift() ? 430.f : 490.f};  // beside one of them, or to the end
        detail.setPlacement(room);
    }

private:
    void showAge() { setTexts(*this, {{"txt_time", EmailProxy::formatTime(time)}}); }

    int64_t time = 0;
};

// Of some resources the reply may tell only what the player has now.
Value gainsOf(const Value& reply, const Costs& before) {
    Value gains = reply["addToolMap"] ? reply["addToolMap"] : Value::map({});
    // With 5,000 before and 5,200 in the reply the gain is 200. A resource that the reply leaves
    // out counts as 0 and so never as a rise, and one already in addToolMap keeps the amount given
    // there.
    for (auto& resource : COSTS)
        if (const int64_t rise = reply[resource.key].num() - before.*resource.amount; rise > 0 && !gains[resource.key])
            gains = gains.with(resource.key, rise);
    // These go by other keys in the reply than in the list of gains, at least for gold. An amount
    // in the reply itself goes before one in the map.
    for (auto [key, kind] :
        {std::pair{"eventPackageGold", "gold"}, {"allihonor", "allihonor"}, {"alliscore", "alliscore"}})
        if (Value amount = reply[key] ? reply[key] : gains[key]) gains = gains.with(kind, amount);
    return gains;
}
}  // namespace

MailList::MailList(const MailKinds& kinds)
    : Screen("layout/Layer_Mail_Message.csb", kinds.title),
      kinds(kinds),
      table(layout.find("mails").add<MailTable>(kinds.types, 112.f, kinds.isSummed)) {
    table.setMails([] { return std::make_unique<MailRow>(); },
        [this](MailRow& row, const Mail& mail) {
            std::optional<int> unread;
            // The parameter of the constructor hides the member here and is gone by the time rows
            // are filled, hence this->. Without a folder for the type the count stays empty, and
            // the row is marked as a single mail.
            if (auto* folder = emailProxy.getFolder(mail.type); folder && this->kinds.isSummed)
                unread = emailProxy.getUnreadNum(folder->type);
            row.show(mail, unread, isEdited, chosen.contains(mail.id));
            // One notice stands for all of them here, so its mark tells whether any is unread.
            // This must follow show(), which has set the mark by this one mail.
            if (standsForAll(mail)) row.find("img_unread").setVisible(emailProxy.getUnreadNum(mail.type) > 0);
            // The id is kept rather than the mail, which may be gone when the tap comes; then
            // nothing happens.
            press(row.find("row"), {.sound = "sound52"}, [this, id = mail.id] {
                if (const Mail* mail = emailProxy.getMail(id)) tap(*mail);
            });
        });
    table.onChanged = [this] { showButtons(); };
    table.onEmptied = [] { director().pop(); };
    setTaps(layout, {{"btn_edit", [this] { edit(!isEdited); }}, {"btn_all", [this] { chooseAll(); }},
                        {"btn_delete", [this] { erase(); }}, {"btn_read", [this] { readAll(); }}});
}

// The choice is emptied on the way in and on the way out, so that no id from an earlier round is
// deleted later. Reading all gives way to the two buttons for choosing while the list is edited.
void MailList::edit(bool begins) {
    isEdited = begins;
    chosen.clear();
    for (auto* name : {"btn_all", "btn_delete"}) layout.find(name).setVisible(begins);
    layout.find("btn_read").setVisible(kinds.readsAll && !begins);
    showChosen();
}

void MailList::showButtons() {
    for (auto* name : {"btn_edit", "btn_read", "btn_all", "btn_delete"})
        layout.find<Button>(name).setEnabled(!table.ids().empty());
    setTexts(layout, {{"btn_all", areAllChosen() ? 115260 : 102145}});
}

// Comparing the sizes is enough only while each chosen id is also in the table. An empty choice is
// never "all", not even in an empty list.
bool MailList::areAllChosen() const { return !chosen.empty() && chosen.size() == table.ids().size(); }

// The check marks are set as rows are filled, so a changed choice shows only after a refill.
void MailList::showChosen() {
    showButtons();
    table.refill();
}

void MailList::chooseAll() {
    if (areAllChosen()) chosen.clear();
    else chosen.insert(table.ids().begin(), table.ids().end());
    showChosen();
}

void MailList::tap(const Mail& mail) {
    if (!isEdited) return open(mail);
    // This toggles: erase returns 0 for an id that wasn't chosen, and only then is it added.
    if (!chosen.erase(mail.id)) chosen.insert(mail.id);
    showChosen();
}

// Among gifts one notice does.
bool MailList::standsForAll(const Mail& mail) const { return kinds.types.size() > 1 && mail.type == "mailNotice"; }

void MailList::open(const Mail& mail) {
    if (standsForAll(mail)) openFolder("mailNotice");
    else openMail(mail.id);
}

void MailList::erase() {
    if (chosen.empty()) return Toast::show(text(105599));
    Alert::ask({.words = text(105570), .button = text(108523), .isGrave = true, .then = on(this, [this] {
                    // The ids are copied because edit(true) empties the choice before tellKept
                    // needs them.
                    const Request::Callbacks then{.screen = on(this, [this, named = chosen](const Value&) {
                        edit(true);
                        tellKept(named);
                    })};
                    std::vector<int64_t> single;
                    // Walks a copy, so the loop holds even if a removal changes the choice. Where
                    // a row stands for its kind the whole folder goes; otherwise mails that aren't
                    // locked are gathered for one request.
                    for (int64_t id : std::set(chosen)) {
                        const Mail* mail = emailProxy.getMail(id);
                        auto* folder = mail && kinds.erasesKinds() ? emailProxy.getFolder(mail->type) : nullptr;
                        if (folder) emailProxy.removeFolder(folder->type, then);
                        else if (mail && !mail->isLocked) single.push_back(id);
                    }
                    if (!single.empty()) emailProxy.remove(single, then);
                    else if (!kinds.erasesKinds()) tellKept(chosen);
                })});
}

// Why some are still here.
void MailList::tellKept(const std::set<int64_t>& ids) {
    // Deleted mails are no longer found and are passed over. The first that is left and is locked
    // or has a gift gives the reason, and being locked goes before the gift.
    for (int64_t id : ids)
        if (const Mail* mail = emailProxy.getMail(id); mail && (mail->isLocked || mail->hasGift()))
            return Toast::show(text(mail->isLocked ? 105575 : -7107));
}

void MailList::readAll() {
    // The stocks are taken as the request is made, since gainsOf needs the amounts from before the
    // reply to find what rose.
    emailProxy.readAll(table.ids(), {.screen = on(this, [before = userProxy.getStocks()](const Value& reply) {
        const Value gains = gainsOf(reply, before);
        if (gains.size() > 0) showPopup<PopupGoodsList>(gains);
    })});
}

// The other fields of MailKinds keep their defaults: a row for each mail, and a button that reads
// all.
void openMails(std::vector<std::string_view> types, int title) {
    Request::Asking asking;
    director().push(std::make_unique<MailList>(MailKinds{std::move(types), title}));
}
