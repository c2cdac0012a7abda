// The earlier menu of the mailbox. Reports of fights and journeys stand in it once there are any.
#include "mail/mail.h"
#include "mail/menu.h"
#include "ui/doors/mail.h"

namespace {
const MailCategory LETTERS[] = {{4000187, "geren", {"mailMessage"}}, {115000, "lianmeng", {"mailGuild"}},
    {105519, "zhandou", {"mailWar"}}, {133001, "huodong", {"mailActivity"}}, {103731, "huodong", {}},
    {105305, "hln", {"mailNotice", "mailAJiaSha"}}};
const MailCategory REPORTS[] = {
    {103715, "yeshou", {"mailFightMonster"}}, {108675, "fx", {"mailExplore"}}, {105516, "liangshi", {"mailGather"}}};

class MainEmail : public MailMenu {
public:
    MainEmail() : MailMenu(105513) {}

    void entered() override {
        list.clear();
        // The rows capture their category by reference; that holds because both tables have static
        // storage and outlive the menu.
        for (auto& category : LETTERS) add(category, [&category] { open(category); });
        bool hasHeading = false;
        for (auto& category : REPORTS) {
            if (proxy::emailProxy.getData(category.types).empty()) continue;
            // std::exchange returns the old value, so the heading is added once, just before the
            // first kind of report that has mail, and not at all if none has any.
            if (!std::exchange(hasHeading, true)) addHeading();
            add(category, [&category] { openFolder(category.types[0]); });
        }
    }

private:
    static void open(const MailCategory& category) {
        // A category may have no types, as 103731 does; it then counts as "" and opens by its
        // title, while 105519 comes out as "mailWar" and goes to SceneNotice.
        const std::string type(category.types.empty() ? "" : category.types[0]);
        if (type == "mailWar" || type == "mailActivity") cls::SceneNotice.push(type);
        else cls::SceneChildEmail.push(category.title);
    }
};
const bool opened = cls::MainEmail.opens<MainEmail>();
}  // namespace
