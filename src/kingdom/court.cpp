// The court: the king with his officials, the kings before him, and what he alone may do.
#include "kingdom/court.h"

#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "link/request.h"
#include "model/palace.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/captions.h"
#include "ui/cells/alliance.h"
#include "ui/cells/tabs.h"
#include "ui/doors/chat.h"
#include "ui/doors/kingdom.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

// Shows the court on three tabs that share one list. Officials and former kings are each requested
// when first needed, stored, and then drawn by calling refresh() again; management is a fixed set
// of entries for the king. The field shown names the tab on display, so a late reply can tell
// whether it may touch the list. The king's seat, which arrives with the officials, decides the
// name, the banner, the rename button and access to management.
constexpr const char* LAYOUT = "layout/Scene_PalaceRank.csb";

// The sort is stable, so seats with the same index stay in the order in which they came.
std::vector<Seat> readSeats(const Value& roles) {
    std::vector<Seat> seats;
    for (Value role : roles) seats.push_back(read<Seat>(role));
    std::ranges::stable_sort(seats, {}, &Seat::index);
    return seats;
}

// A seat counts as held only with both a uid and an image of 0 or more; a Seat starts with image
// -1. For a vacant seat with number 0, as for the king, the portrait is left as it is.
void showHolder(Image& portrait, const Seat& seat, int number) {
    if (seat.image >= 0 && !seat.uid.empty()) updateHead(portrait, seat.image, seat.head);
    else if (number) portrait.setPicture(fmt::format("post/{}.png", number));
}

namespace {
class ScenePalaceRank : public Screen {
public:
    ScenePalaceRank() : Screen(LAYOUT, 110026) {
        // Gifts can be opened before the king is known; an empty Seat then stands in for him.
        setTaps(layout,
            {{"img_king", [this] { openKing(); }}, {"btn_gifts", [this] { openGifts(king.value_or(Seat{})); }},
                {"btn_rename", [this] {
                     cls::PopupRenameKingdom.show(on(this, [this](const std::string& name) { showName(name); }));
                 }}});
        // Hidden until showKing() knows whether the player is the king.
        layout.find("btn_rename").setVisible(false);
        showName({});
        for (auto* name : {"tab_officials", "tab_kings", "tab_management"}) tabs.add(layout.find<Button>(name));
        tabs.onChoose = [this](int tab) { refresh(tab); };
        tabs.choose(Officials);
    }

private:
    enum Tab { Officials, Kings, Management };

    // False until the first reply has filled king, so management stays closed while loading.
    bool isKing() const { return king && king->uid == UserProxy::uid; }

    void refresh(int tab) {
        // Someone who is not the king is sent back to the tab he came from. This must stand before
        // shown is changed, since shown still names that tab here.
        if (tab == Management && !isKing()) {
            Toast::show(text(-2226));
            return tabs.choose(shown);
        }
        shown = tab;
        list.clear();
        // An empty king means that nothing has come yet, so the first visit asks the server and
        // later ones draw from memory.
        if (tab == Officials) king ? showOfficials() : loadOfficials();
        else if (tab == Kings) pastKings ? showKings() : loadKings();
        else showManagement();
    }

    // The first name that isn't empty wins: the one just given, then the one in the king's seat,
    // then text 108533 with the kingdom's number.
    void showName(const std::string& given) {
        const std::string own = king ? king->kingdomName : "";
        setTexts(layout, {{"txt_kingdom", !given.empty() ? given
                                          : !own.empty() ? own
                                                         : text(108533) + std::to_string(userProxy.kingdom)}});
    }

    // --- Officials

    void loadOfficials() {
        // Asks anew on every call, because it also runs after a dismissal, when the stored posts
        // are out of date.
        Alert::showLoading();
        Request::send("CS_PALACE_OFFICIAL", {}, {.screen = on(this, [this](const Value& reply) {
            king = read<Seat>(reply["king"]);
            posts = readSeats(reply["roles"]);
            showKing();
            // The player may have changed tabs while waiting. The data is kept, but the list now
            // belongs to another tab.
            if (shown != Officials) return;
            // The offset is measured from the bottom, so the top edge is noted and restored after
            // the rebuild. With offset -300 and height 1000 the top is at 700; if the new height
            // is 900, the offset becomes -200.
            const float fromTop = list.offset().y + list.innerSize().height;
            refresh(Officials);
            list.setOffset({0, fromTop - list.innerSize().height});
        })});
    }

    // Needs king to be set, as it reads the seat without a test.
    void showKing() {
        showHolder(layout.find<Image>("img_king"), *king, 0);
        showName({});
        setTexts(
            layout, {{"txt_king", king->uid.empty() ? text(110077) : king->name}, {"txt_alliance", king->guildName}});
        auto& palace = proxy::palaceProxy.getData();
        // Without palace data the flag is 0, which hides the banner; so does a king without an
        // alliance name.
        const int flag = palace ? palace->occupyInfo.flag : 0;
        auto& banner = layout.find<Image>("img_flag");
        banner.setVisible(flag && !king->guildName.empty());
        banner.setPicture(bannerPicture(flag));
        layout.find("btn_rename").setVisible(isKing());
        // The tab is only dimmed for others. The refusal itself is in refresh().
        layout.find("tab_management").setOpacity(isKing() ? 255 : 150);
    }

    void openKing() {
        if (king) openPost(*king, 0, *king);
    }

    void showOfficials() {
        // GOOD must be a multiple of ACROSS. Rows start at posts 0, 4, 8 and so on, so post 8 gets
        // a heading and then a fresh row; with GOOD at 6, post 6 would be put into the heading
        // itself.
        constexpr size_t GOOD = 8, ACROSS = 4;  // the others are a punishment
        for (size_t i = 0; i < posts.size(); ++i) {
            if (i == 0 || i == GOOD) addHeading(i ? 110027 : 110026);
            if (i % ACROSS == 0) list.addRow(Layout::loadPart(LAYOUT, "posts"));
            Node& row = *list.row(list.rowCount() - 1);
            const int number = int(i) + 1;
            auto& cell = row.add<FormNode>(LAYOUT, "post");
            cell.setName(fmt::format("post_{}", number));
            showHolder(cell.find<Image>("img_head"), posts[i], number);
            setTexts(cell, {{"txt_post", posts[i].code}, {"txt_name", posts[i].name}});
            // The tap holds the index and not the seat, so it reads posts as they are when
            // pressed. A dismissal loads the court again.
            press(cell, {.slack = 20},
                [this, i, number] { openPost(posts[i], number, *king, on(this, [this] { loadOfficials(); })); });
        }
        evenOut(list, "txt_post");
    }

    void addHeading(int words) {
        Node& heading = list.addRow(Layout::loadPart(LAYOUT, "heading"));
        setTexts(heading, {{"txt_heading", words}});
    }

    // --- Former kings

    void loadKings() {
        Alert::showLoading();
        Request::send("CS_PALACE_HALLFAME", {}, {.screen = on(this, [this](const Value& reply) {
            pastKings = reply["historyKings"];
            // Drawn only if the player is still on this tab; otherwise the kings wait in pastKings
            // for his next visit.
            if (shown == Kings) refresh(Kings);
        })});
    }

    void showKings() {
        // Counts from the size down to 1 and reads at reign - 1, so the unsigned counter can't
        // pass below zero. The same value numbers a reign that has no number: the last of 5 is
        // then the 5th.
        for (size_t reign = pastKings.size(); reign > 0; --reign) {  // the newest first
            const Value each = pastKings[reign - 1];
            Node& row = list.addRow<FormNode>(LAYOUT, "king");
            const std::string uid = each["kingId"].text();
            updateHead(row.find<Image>("img_head"), int(each["image"].num()), each["head"].text());
            setTexts(row, {{"txt_reign", text(110132, each["number"].num(int(reign)))},
                              {"txt_date", SystemProxy::formatDate(each["kingTime"].num() / 1000).substr(0, 10)},
                              {"txt_name", lordName(each["guildShortName"].text(), each["kingName"].text())}});
            // A king without an id has no lord to open, so his row takes no press.
            if (!uid.empty()) press(row, {.slack = 20}, [uid] { openNetLord(uid, {}, true); });
        }
    }

    // --- What only the king may do

    void showManagement() {
        struct Entry {
            const char *name, *icon;
            int words;
            std::function<void()> open;
        };
        // Each entry carries its own action, so a new one needs a line here and a picture: "flag"
        // leads to ui/kit/icon_flag.png.
        const Entry ENTRIES[] = {{"do_flag", "flag", 110141, [] { cls::SceneFlag.push(true); }},
            {"do_letter", "mail", 110142, [] { cls::SceneChatAlliance.push(true); }},
            {"do_tax", "gold", 110137, openTax}, {"do_look", "city", 110112, [] { Toast::show(text(4300034)); }}};
        for (auto& entry : ENTRIES) {
            Node& row = list.addRow<FormNode>(LAYOUT, "entry");
            row.setName(entry.name);
            row.find<Image>("icon").setPicture(fmt::format("ui/kit/icon_{}.png", entry.icon));
            setTexts(row, {{"txt_entry", entry.words}});
            press(row, {.slack = 20}, entry.open);
        }
    }

    ListView& list = layout.find<ListView>("list");
    Tabs tabs;
    int shown = Officials;
    // Empty until the officials' reply has come; refresh() takes that as the sign to load.
    std::optional<Seat> king;
    std::vector<Seat> posts;
    Value pastKings;
};
const bool opened = cls::ScenePalaceRank.opens<ScenePalaceRank>();
}  // namespace
