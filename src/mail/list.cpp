// A list of mails: letters, gifts, notices, events or battles. The bar below it reads all of them, or deletes some.
#include "mail/mail.h"
#include "model/user.h"
#include "ui/alert.h"
#include "ui/cls.h"
#include "ui/colors.h"
#include "ui/mailtable.h"
#include "ui/outside.h"
#include "ui/screen.h"
#include "ui/toast.h"

#include <set>

using proxy::emailProxy, proxy::userProxy;

namespace {
class MailRow : public FormNode {
public:
    MailRow() : FormNode("layout/Node_EmailItem1.csb") {}

    void show(const Mail& mail, bool isEdited, bool isChosen) {
        const MailSummary summary = summarize(mail);
        auto& icon = find<Image>("img_icon");
        if (mail.type == "mailMessage") updateHead(icon, int(mail["image"].num()), mail["head"].text());
        else icon.setPicture(summary.icon);
        setTexts(*this, {{"txt_title", summary.title},
                         {"txt_detail", summary.detail},
                         {"txt_time", EmailProxy::formatTime(mail.recordTime)}});
        find<Text>("txt_detail").setColor(summary.isAlarming ? COLOR_RED : COLOR_SOFT);
        find("img_unread").setVisible(!mail.isRead);
        find("img_gift").setVisible(mail.hasGift() && !isEdited);
        auto& check = find<Image>("img_check");
        check.setVisible(isEdited);
        check.setPicture(isChosen ? "ui/kit/check_on.png" : "ui/kit/check_off.png");
    }
};

Value stocks() {
    return {{"food", userProxy.getFood()},
            {"wood", userProxy.getWood()},
            {"iron", userProxy.getIron()},
            {"silver", userProxy.getSilver()}};
}

// Of resources the reply tells what the player has now.
Value gainsOf(const Value& reply, const Value& before) {
    Value gains = reply["addToolMap"] ? reply["addToolMap"] : Value::map({});
    for (auto [kind, had] : before.members())
        if (const int64_t rise = reply[kind].num() - had.num(); rise > 0) gains = gains.with(kind, rise);
    for (auto [key, kind] :
         {std::pair{"eventPackageGold", "gold"}, {"allihonor", "allihonor"}, {"alliscore", "alliscore"}})
        if (Value amount = reply[key]) gains = gains.with(kind, amount);
    return gains;
}

class SceneEmailNode : public Screen {
public:
    SceneEmailNode(const std::vector<std::string_view>& types, int title)
        : Screen("layout/Layer_Mail_Message.csb", title),
          table(layout.find("mails").add<MailTable>(types, 112.f)),
          isMixed(types.size() > 1) {
        table.setMails([] { return std::make_unique<MailRow>(); },
                       [this](MailRow& row, const Mail& mail) {
                           row.show(mail, isEdited, chosen.contains(mail.id));
                           press(row.find("row"), {.sound = "sound52"}, [this, id = mail.id] {
                               if (const Mail* mail = emailProxy.getMail(id)) tap(*mail);
                           });
                       });
        table.onEmptied = [] { director().pop(); };
        setTaps(layout, {{"btn_edit", [this] { edit(!isEdited); }},
                         {"btn_all", [this] { chooseAll(); }},
                         {"btn_delete", [this] { erase(); }},
                         {"btn_read", [this] { readAll(); }}});
    }

    void entered() override {
        Screen::entered();
        edit(false);
    }

private:
    void edit(bool begins) {
        isEdited = begins;
        chosen.clear();
        for (auto* name : {"btn_all", "btn_delete"}) layout.find(name).setVisible(begins);
        layout.find("btn_read").setVisible(!begins);
        showChosen();
    }

    bool areAllChosen() const { return !chosen.empty() && chosen.size() == table.ids().size(); }
    void showChosen() {
        setTexts(layout, {{"btn_all", areAllChosen() ? text(108532) + " " + text(102145) : text(102145)}});
        table.refill();
    }

    void chooseAll() {
        if (areAllChosen()) chosen.clear();
        else chosen.insert(table.ids().begin(), table.ids().end());
        showChosen();
    }

    void tap(const Mail& mail) {
        if (isEdited) {
            if (!chosen.erase(mail.id)) chosen.insert(mail.id);
            return showChosen();
        }
        // Among gifts one notice stands for all.
        if (isMixed && mail.type == "mailNotice") openMails({"mailNotice"}, 108945);
        else openMail(mail.id);
    }

    void erase() {
        if (chosen.empty()) return Toast::show(text(105599));
        Alert::show(text(105570), on(this, [this] {
                        emailProxy.remove({chosen.begin(), chosen.end()},
                                          {.screen = on(this, [this](const Value&) { edit(true); })});
                    }));
    }

    void readAll() {
        if (table.ids().empty()) return;
        emailProxy.readAll(table.ids(), {.screen = on(this, [before = stocks()](const Value& reply) {
                                             const Value gains = gainsOf(reply, before);
                                             if (gains.size() > 0) cls::PopupRewardGoods.show(gains);
                                         })});
    }

    MailTable& table;
    const bool isMixed;
    bool isEdited = false;
    std::set<int64_t> chosen;
};
}  // namespace

void openMails(std::vector<std::string_view> types, int title) {
    director().push(std::make_unique<SceneEmailNode>(types, title));
}
