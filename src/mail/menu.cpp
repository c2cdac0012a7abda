/*
 * Builds the menu of the mailbox, a row for each category with a badge for its unread mails.
 * MailMenu makes the rows, and SceneEmailNew fills it: a category of letters opens one list of all
 * its types, a category of reports the folder of its type. Rows and handlers refer to the
 * categories without copying them, so a category must outlive the menu, as the constant arrays
 * here do.
 */
#include "mail/menu.h"

#include "engine/image.h"
#include "engine/layout.h"
#include "mail/mail.h"
#include "ui/cells/tabs.h"
#include "ui/doors/mail.h"
#include "ui/keep.h"

using proxy::emailProxy;

static int unread(const MailCategory& category) {
    int sum = 0;
    for (auto type : category.types) {
        const int count = emailProxy.getUnreadNum(type);
        // With 2 unread gifts and 5 unread notices the badge says 3, not 7.
        sum += type == "mailNotice" ? std::min(count, 1) : count;  // they are one row of their list
    }
    return sum;
}

static constexpr const char* LAYOUT = "layout/Layer_Email_New.csb";

MailMenu::MailMenu(int title) : Screen(LAYOUT, title), list(layout.find<ListView>("list")) {}

void MailMenu::add(const MailCategory& category, std::function<void()> open) {
    Node& row = list.addRow(Layout::loadPart(LAYOUT, "row"));
    row.find<Image>("img_icon").setPicture(fmt::format("email/{}.png", category.icon));
    setTexts(row, {{"txt_title", category.title}});
    keep(row, [&row, &category] { setBadge(row.find("badge"), unread(category)); });
    press(row, {.sound = "sound52"}, std::move(open));
}

void MailMenu::addHeading() { list.addRow(Layout::loadPart(LAYOUT, "heading")); }

namespace {
const MailCategory LETTERS[] = {{103781, "huodong", {"mailActivity"}}, {108940, "geren", {"mailMessage"}},
    {108938, "lianmeng", {"mailGuild"}}, {108939, "hln", {"mailAJiaSha", "mailNotice"}}};
// Only the first type of a category is opened as a folder, so each of these has exactly one.
const MailCategory REPORTS[] = {{105519, "zhandou", {"mailWar"}}, {108941, "liangshi", {"mailGather"}},
    {108942, "yeshou", {"mailFightMonster"}}, {108944, "fx", {"mailExplore"}}, {109032, "ruin", {"mailSiege"}}};

class SceneEmailNew : public MailMenu {
public:
    SceneEmailNew() : MailMenu(101205) {
        for (auto& category : LETTERS) add(category, [&category] { openMails(category.types, category.title); });
        addHeading();
        for (auto& category : REPORTS) add(category, [&category] { openFolder(category.types[0]); });
    }
};
}  // namespace

static const bool opened = cls::SceneEmailNew.opens<SceneEmailNew>();
