// The mailbox: each kind of mail with how many of it are unread.
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "mail/mail.h"
#include "model/notices.h"
#include "ui/cls.h"
#include "ui/keep.h"
#include "ui/screen.h"
#include "ui/tabs.h"

using proxy::emailProxy;

namespace {
struct Category {
    int title;
    const char* icon;
    std::vector<std::string_view> types;
    const ScreenDoor<>* reports = nullptr;  // those that have screens of their own
};
const Category LETTERS[] = {{103781, "huodong", {"mailActivity"}},
                            {108940, "geren", {"mailMessage"}},
                            {108938, "lianmeng", {"mailGuild"}},
                            {108939, "hln", {"mailAJiaSha", "mailNotice"}}};
const Category REPORTS[] = {{105519, "zhandou", {"mailWar"}},
                            {108941, "liangshi", {"mailGather"}, &cls::SceneResColReport},
                            {108942, "yeshou", {"mailFightMonster"}, &cls::SceneMonsterReport},
                            {108944, "fx", {"mailExplore"}, &cls::SceneExploreReport},
                            {109032, "ruin", {"mailSiege"}, &cls::SceneBlackReport}};

class SceneEmailNew : public Screen {
public:
    SceneEmailNew() : Screen("layout/Layer_Email_New.csb", 101205), list(layout.find<ListView>("list")) {
        for (auto& category : LETTERS) add(category);
        list.addRow(Layout::loadPart("layout/Layer_Email_New.csb", "heading"));
        for (auto& category : REPORTS) add(category);
    }

private:
    void add(const Category& category) {
        Node& row = list.addRow(Layout::loadPart("layout/Layer_Email_New.csb", "row"));
        row.find<Image>("img_icon").setPicture(fmt::format("email/{}.png", category.icon));
        setTexts(row, {{"txt_title", category.title}});
        keep(row, {notice::UPDATE_ALLEMAIL}, [&row, &category] { setBadge(row.find("badge"), unread(category)); });
        press(row, {.sound = "sound52"}, [&category] {
            if (category.reports) category.reports->push();
            else openMails(category.types, category.title);
        });
    }

    static int unread(const Category& category) {
        int sum = 0;
        for (auto type : category.types) {
            const int count = emailProxy.getUnreadNum(type);
            sum += type == "mailNotice" ? std::min(count, 1) : count;  // they are one row of their list
        }
        return sum;
    }

    ListView& list;
};
}  // namespace

static const bool opened = cls::SceneEmailNew.opens<SceneEmailNew>();
