// The settings: a grid of ways to all that the player can change, and to those who help him.
#include "engine/image.h"
#include "engine/press.h"
#include "engine/tableview.h"
#include "link/plugin.h"
#include "link/settings.h"
#include "model/global.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/cells/tabs.h"
#include "ui/doors/chat.h"
#include "ui/doors/events.h"
#include "ui/doors/lord.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/reboot.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Scene_Setting.csb";

struct Entry {
    const char* name;
    Words title;
    std::string icon;
    std::function<void()> open;
    bool warns = false;
};

// The door is a template argument, so push<cls::SceneFlag> is a plain function that fits
// Entry::open without a lambda.
template <auto& door>
void push() {
    door.push();
}

void howToPlay() {
    // With no page set, the game's own help opens instead.
    const std::string& page = config::settings.WEBVIEW_INSTRATION_URL;
    if (page.empty()) cls::PopupWorldHelp.show(1);
    else plugin::openWebView(page);
}

// Where there is no customer service, a moderator helps.
void contactUs() {
    // The address only decides which way is taken; showConversation isn't given it.
    if (config::settings.WEBVIEW_EMAIL_GM_URL.empty()) cls::SceneChat.push(Value{{"uid", 0}, {"name", "MOD"}});
    else plugin::showConversation();
}

// Who lives under the data protection law can ask for what is known of him.
void tellSupport(int words) { Alert::tell(text(words, config::settings.SUPPORT_EMAIL)); }

// Builds the list afresh at each call, since the flag, the warning and the data protection entries
// depend on the state at that moment. The order here is the order in the grid.
std::vector<Entry> entries() {
    // The names count up from 6510001, so DATA_BY_MAIL is 6510002 and DELETE_BY_MAIL 6510004; one
    // put in between would shift those after it onto wrong texts.
    enum { ASK_FOR_DATA = 6510001, DATA_BY_MAIL, DELETE_DATA, DELETE_BY_MAIL, OPTIONS = 6510010 };
    constexpr int LOG_IN_ANEW = 6510012;
    const std::string flag = flagPicture(userProxy.userflag);
    // The account entry opens no screen but asks and then restarts the game; it carries a warning
    // until Google or Facebook is bound.
    std::vector<Entry> all{
        {"btn_account", 105253, "ui/kit/icon_hero.png",
            [] { Alert::ask({.words = text(LOG_IN_ANEW), .button = text(115039), .then = reboot}); },
            !userProxy.isBindGoogleOrFacebook()},
        {"btn_flag", 115049, flag.empty() ? "flag/GbUs.png" : flag, push<cls::SceneFlag>},
        {"btn_notification", 101217, "ui/kit/icon_mail.png", push<cls::SceneNotification>},
        {"btn_options", OPTIONS, "ui/kit/icon_sound.png", push<cls::SceneOptions>},
        {"btn_block", 101219, "ui/kit/icon_defence.png", push<cls::SceneBlock>},
        {"btn_search", 108527, "ui/kit/icon_search.png", push<cls::SceneSearch>},
        {"btn_invite", 105075, "ui/kit/icon_friends.png", push<cls::SceneInvite>},
        {"btn_code", 101211, "ui/kit/icon_gift.png", [] { cls::PopupActivationCode.show(); }},
        {"btn_activities", 101264, "ui/kit/icon_event.png", push<cls::SceneFanActivities>},
        {"btn_instructions", 101216, "ui/kit/help.png", howToPlay},
        {"btn_service", 101203, "ui/kit/icon_chat.png", contactUs},
    };
    // Adds two to the eleven above, thirteen in all, which takes a fifth row of three.
    if (global.gdpr) {
        all.push_back({"btn_data", ASK_FOR_DATA, "ui/kit/icon_copy.png", [] { tellSupport(DATA_BY_MAIL); }});
        all.push_back({"btn_forget", DELETE_DATA, "ui/kit/no.png", [] { tellSupport(DELETE_BY_MAIL); }});
    }
    return all;
}

class SceneSetting : public Screen {
public:
    SceneSetting() : Screen(LAYOUT, 101218), list(layout.find<TableView>("list")) {
        list.setColumns(3);
        // Cells look their entry up in shown by index, so shown and the list's count have to
        // change together.
        list.setCells([] { return std::make_unique<FormNode>(LAYOUT, "entry"); },
            [this](FormNode& cell, int index) { show(cell, shown[size_t(index)]); });
        // A new flag, a bound account
        keep(*this, [this] {
            // Filled before reload, which is told how many entries there are.
            shown = entries();
            list.reload(shown.size(), 164);
        });
        showTime();
        every(this, 1, [this] { showTime(); });
    }

private:
    void showTime() {
        // Read anew at each tick rather than counted up, so a late tick doesn't make the clock
        // drift.
        const int64_t time = proxy::now();
        setTexts(layout, {{"txt_time", text(105259) + SystemProxy::formatDate(get_timezone_offset(time))}});
    }

    static void show(Node& cell, const Entry& entry) {
        cell.setName(entry.name);
        setTexts(cell, {{"txt_title", entry.title}});
        cell.find<Image>("img_icon").setPicture(entry.icon);
        press(cell.find("tile"), {.slack = 20}, entry.open);
        // Passed on when false too, so that a cell filled again loses a mark that no longer holds.
        setWarning(cell.find("tile"), entry.warns);
    }

    TableView& list;
    std::vector<Entry> shown;
};
}  // namespace

static const bool opened = cls::SceneSetting.opens<SceneSetting>();
