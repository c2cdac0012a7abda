// The alliance's log: what it says to its members, and what has happened to them.
#include "alliance/head.h"
#include "engine/edit.h"
#include "engine/listview.h"
#include "model/alliance.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/doors/alliance.h"
#include "ui/doors/chat.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Scene_UnionEvent.csb";

// Edits the announcement. Saving is possible only after he has begun to edit, and the popup closes
// when the server has answered.
class PopupChangeWhine : public FormPopup {
public:
    PopupChangeWhine() : FormPopup("layout/Node_ChangeWhine.csb") {
        auto& save = layout.find<Button>("btn_save");
        save.setEnabled(false);
        layout.find<Edit>("edit_whine").began = [&save] { save.setEnabled(true); };
        setTaps(layout, {{"btn_save", [this] { send(); }}});
    }

private:
    void send() {
        constexpr float WIDTH = 500;  // of its lines, as every client expects them
        std::string words = layout.find<Edit>("edit_whine").text();
        // His own line breaks become blanks before the text is wrapped, so \"a\\nb\" is wrapped as
        // \"a b\" and the lines depend on WIDTH and the font size alone.
        std::replace(words.begin(), words.end(), '\n', ' ');
        submit({.message = "Guild_Update_Whine",
            .content = {{"guildId", userProxy.guildId}, {"whine", wrapText(words, WIDTH, {.size = 18})}},
            .screen = on(this, [this](const Value&) { close(); })});
    }
};

class SceneUnionEvent : public Screen {
public:
    SceneUnionEvent()
        : Screen(LAYOUT, 102161, {.closesAll = true, .forMembers = true}), list(layout.find<ListView>("list")) {
        auto goHome = [] { allianceHome().replace(); };
        setTaps(layout, {{"btn_home", goHome}, {"whine", goHome}, {"btn_chat", [] { cls::SceneChatAlliance.push(); }}});
        layout.find("whine/img_arrow").setRotation(180);
        breathe(layout.find("img_flag"));
        // The page keeps no copy of the log; refresh reads the proxies anew and builds the rows
        // from the beginning.
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        showHead(layout.find("head"));
        list.refill([this] {
            addAnnouncement();
            const Value& log = proxy::unionLists.guildActivityMap;
            // The log is a map whose keys are numbers written as text, from 1 up. It is read from
            // its highest number down: with three events \"3\", \"2\", \"1\". A number that has no
            // event is passed over.
            for (auto place = int64_t(log.size()); place > 0; --place)
                if (Value event = log[std::to_string(place)]) addEvent(event);
        });
    }

    void addAnnouncement() {
        constexpr int OFFICER = 2;
        // Roles 1 and 2 may write. The same flag decides on the pencil and on the tap, so the two
        // agree.
        const bool mayWrite = userProxy.guildRole <= OFFICER;
        Node& row = list.addRow<FormNode>(LAYOUT, "announcement");
        row.setName("announcement");
        const Value& record = userProxy.getGuildInfo();
        setTexts(row, {{"txt_words", announcementOf(record)}, {"txt_time", announcementTime(record)}});
        row.find("img_edit").setVisible(mayWrite);
        if (mayWrite) press(row, {.slack = 20}, [] { showPopup<PopupChangeWhine>(); });
    }

    void addEvent(const Value& event) {
        enum Type { JOINED = 1, LEFT, CITY, FIELD, CAMP };
        const auto type = event["type"].num();
        // `params` has two forms: for JOINED and LEFT it is the lord's name as plain text, from
        // CITY on a packed record with the place and both names. Unpacking is thus tied to the
        // type, and for the first two `fight` stays null and its fields go unused.
        const Value fight = type >= CITY ? unpacked(event["params"]) : Value();
        const int x = int(fight["x"].num()), y = int(fight["y"].num());
        const std::string who = event["params"].text(), member = fight["mname"].text(), enemy = fight["fname"].text();
        const std::string place = placeText(x, y);

        Node& row = list.addRow<FormNode>(LAYOUT, "event");
        row.find<Image>("img_icon")
            .setPicture(type == JOINED ? "icon/allance_icon06.png"
                        : type == LEFT ? "icon/allance_icon07.png"
                                       : "icon/allance_icon05.png");
        // FIELD and CAMP share the sentence 115225 and differ in the word put in second, 115307 or
        // 115308. An unknown type still gets its row and time, but with empty words, the icon of a
        // fight and no tap. The time is divided by 1000 for formatDate, so 5000 becomes 5.
        setTexts(row, {{"txt_words", type == JOINED  ? text(115228, who)
                                     : type == LEFT  ? text(115229, who)
                                     : type == CITY  ? text(115226, member, place, enemy)
                                     : type == FIELD ? text(115225, member, text(115307), place, enemy)
                                     : type == CAMP  ? text(115225, member, text(115308), place, enemy)
                                                     : ""},
                          {"txt_time", SystemProxy::formatDate(event["time"].num() / 1000)}});
        // A newcomer leads to the page of new members, a fight to its place in the world. The
        // coordinates are copied, as `fight` ends with this call.
        if (type == JOINED) press(row, {.slack = 20}, [] { cls::SceneUnionMemberNew.push(); });
        else if (type >= CITY && type <= CAMP) press(row, {.slack = 20}, [x, y] { openWorld({.x = x, .y = y}); });
    }

    ListView& list;
};
}  // namespace

static const bool opened = cls::SceneUnionEvent.opens<SceneUnionEvent>();
