// The alliance's settings. The leader has all of them, an officer those that don't name it anew.
#include "engine/edit.h"
#include "engine/listview.h"
#include "link/request.h"
#include "model/notices.h"
#include "model/user.h"
#include "rules/alliances.h"
#include "ui/doors/alliance.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Node_InfoChangeItem.csb";

// An accordion: `rows` says what there is, `expanded` which one is open, and `refresh` builds the
// whole list anew from them. Since that destroys the fields, all that must outlast it is kept in
// members of this class.
class Settings : public Screen {
public:
    explicit Settings(bool isLeader)
        : Screen(LAYOUT, 115032, {.closesAll = true, .forMembers = true}), list(layout.find<ListView>("list")) {
        // The leader ends up with six rows, an officer with three: notice, joining and language.
        // The order of adding is the order on the screen.
        rows = {{115054, "allance_iconxiugaixuanyan", [this] { addNotice(); }},
            {115047, "allance_iconzhaomu", [this] { addJoining(); }}};
        if (isLeader) {
            rows.push_back({115048, "allance_iconxinxi", [this] { addName(); }});
            rows.push_back({115058, "allance_iconxiugaixuanyan", [this] { addShortName(); }});
        }
        // The handler captures by reference, which reaches the chosen door itself and not this
        // local name, so it still holds after the constructor.
        auto& language = isLeader ? cls::SceneChangeLanguage : cls::SceneChangeLanguage2;
        rows.push_back({115231, "common_iconyuyan2", {}, [&language] { language.replace(); }});
        if (isLeader) rows.push_back({115119, "common_iconxiugaijieji", {}, [] { cls::SceneChangeTitle.replace(); }});
        // The draft starts from the stored notice and is read from there only once; later updates
        // of the guild's data don't write over it.
        notice = userProxy.getGuildInfo()["notice"].text();
        listen(this, notice::UPDATE_GUILDINFO, [this](const Value&) {
            if (!director().typing()) refresh();  // what he is writing stays
        });
        refresh();
    }

private:
    struct RowOf {
        int title;
        const char* icon;
        // Adds the editor below the heading. Rows that have `open` leave this empty, and the tap
        // returns before `expanded` could point to them.
        std::function<void()> expand;
        std::function<void()> open = {};  // a screen of its own
    };

    void refresh() {
        list.clear();
        for (int i = 0; i < int(rows.size()); ++i) {
            Node& heading = list.addRow<FormNode>(LAYOUT, "heading");
            heading.setName(fmt::format("setting_{}", rows[size_t(i)].title));
            heading.find<Image>("img_icon").setPicture(fmt::format("icon/{}.png", rows[size_t(i)].icon));
            heading.find("img_arrow").setRotation(i == expanded ? 90 : 0);
            setTexts(heading, {{"txt_title", rows[size_t(i)].title}});
            // Only the index is captured. With row 2 open, a tap on it gives -1 and closes it,
            // while a tap on row 0 opens that and closes row 2 in the same refresh.
            press(heading, {.slack = 20}, [this, i] {
                if (rows[size_t(i)].open) return rows[size_t(i)].open();
                expanded = i == expanded ? -1 : i;
                refresh();
            });
            // Must follow the heading's own row, because the editor is simply added at the end of
            // the list so far.
            if (i == expanded) rows[size_t(i)].expand();
        }
    }

    Node& addEditor(const char* part) { return list.addRow<FormNode>(LAYOUT, part); }

    void addNotice() {
        Node& editor = addEditor("notice");
        // The handler below belongs to the field it points to, so the pointer isn't used after the
        // field has gone.
        auto &edit = editor.find<Edit>("edit_notice"), *typed = &edit;
        setTexts(editor, {{"txt_notice", notice}});
        // `isEditing` alone decides between plain text with the edit button and the field with the
        // save button. Both are always in the layout, and a refresh switches them.
        editor.find("txt_notice").setVisible(!isEditing);
        editor.find("field").setVisible(isEditing);
        edit.setText(notice);
        // Each change goes to the member at once, so a rebuilt field gets back what was typed,
        // saved or not.
        edit.changed = [this, typed] { notice = typed->text(); };
        editor.find<Button>("btn_edit").setEnabled(!isEditing);
        editor.find<Button>("btn_save").setEnabled(isEditing);
        setTaps(editor, {{"btn_edit",
                             [this] {
                                 isEditing = true;
                                 refresh();
                             }},
                            {"btn_save", [this] {
                                 submit({.message = "Guild_Change_Notice",
                                     .content = {{"guildId", userProxy.guildId}, {"notice", notice}},
                                     .screen = on(this, [this](const Value&) {
                                         // Editing ends with the reply and not with the tap, so
                                         // the field remains open until then.
                                         isEditing = false;
                                         refresh();
                                     })});
                             }}});
    }

    void addJoining() {
        Node& editor = addEditor("joining");
        // Taken as 0 or 1: the button sends `1 - verify`, so 1 asks for 0 and 0 for 1. What the
        // reply holds, not what was asked, goes into the guild's data that the row is drawn from.
        const int64_t verify = userProxy.getGuildInfo()["joinVerify"].num();
        editor.find<Button>("btn_switch")
            .setPicture(verify ? "common/notification_-message_unselected_bg.png" : "common/notification_-message.png");
        setTaps(editor,
            {{"btn_switch", [this, verify] {
                  submit({.message = "Guild_Update_Setting",
                      .content = {{"verify", 1 - verify}},
                      .success = [](const Value& reply) { userProxy.changeGuildInfo("joinVerify", reply["verify"]); },
                      .screen = on(this, [this](const Value&) { refresh(); })});
              }}});
    }

    // A field with a mark that tells whether its name will do, and the button that pays for it.
    struct Naming {
        Edit& edit;
        Image& mark;
        Button& button;
        std::string& accepted;

        // Brings back a name that had been accepted before the list was rebuilt, with its mark and
        // an enabled button. With none, the field is empty and the button disabled.
        Naming(const Node& editor, std::string& accepted)
            : edit(editor.find<Edit>("edit_name")),
              mark(editor.find<Image>("img_mark")),
              button(editor.find<Button>("btn_change")),
              accepted(accepted) {
            edit.setText(accepted);
            judge(!accepted.empty());
            // Must come after `judge`, which always shows the mark; a field with nothing accepted
            // should not open with a refusal.
            mark.setVisible(!accepted.empty());
        }
        void judge(bool isGood) const {
            // A refusal also forgets an earlier accepted name, so a refresh won't bring that one
            // back.
            accepted = isGood ? edit.text() : "";
            mark.setVisible(true);
            mark.setPicture(isGood ? "ui/kit/yes.png" : "ui/kit/no.png");
            button.setEnabled(isGood);
        }
    };

    void addName() {
        Node& editor = addEditor("name");
        const Naming naming(editor, name);
        setTexts(editor, {{"txt_price", number_format(alliances::RENAME)}});
        // Judged in two steps: the rules here first, without a request, then the server, whose
        // reply must name the very same name. Both callbacks are tied to the field and not to the
        // screen, because a refresh can remove the field while the request is under way.
        naming.edit.ended = [naming] {
            const std::string name = naming.edit.text();
            if (!alliances::isName(name)) return naming.judge(false);
            Request::send("Guild_Iscan_Create", {{"name", name}},
                {.screen = on(
                     &naming.edit, [naming, name](const Value& reply) { naming.judge(reply["name"].text() == name); }),
                    .failure = on(&naming.edit, [naming](const Value& content) {
                        naming.judge(false);
                        Request::showRefusal(content);
                    })});
        };
        naming.button.onTap([this, naming] { change("Guild_Change_Name", "name", naming, 115084); });
    }

    void addShortName() {
        // Uses the same part of the layout as the full name, with prompt and rule replaced.
        Node& editor = addEditor("name");
        const Naming naming(editor, shortName);
        naming.edit.setLimit(3);
        setTexts(editor,
            {{"txt_prompt", 115059}, {"txt_rule", 115060}, {"txt_price", number_format(alliances::ABBREVIATE)}});
        // While no change has been counted, a text takes the place of the price set just above, so
        // this has to come after it.
        if (userProxy.getGuildInfo()["changeShortNameNum"].num() == 0) {
            setTexts(editor, {{"txt_price", 115062}});
            editor.find("img_gold").remove();
        }
        // Unlike the full name, this is judged by the rules here alone and asks no server.
        naming.edit.ended = [naming] { naming.judge(alliances::isShortName(naming.edit.text())); };
        naming.button.onTap([this, naming] { change("Guild_Change_ShortName", "shortName", naming, 115064); });
    }

    // Shared by both names; `key` is the field of the request that carries the text, and `done`
    // the text shown on success.
    void change(const char* message, const char* key, const Naming& naming, int done) {
        submit({.message = message,
            .content = {{"guildId", userProxy.guildId}, {key, naming.edit.text()}},
            .success = [done](const Value&) { Toast::show(text(done)); },
            .screen = on(this, [this, &accepted = naming.accepted](const Value&) {
                // The reference is to the screen's own `name` or `shortName`, not to the field,
                // which the refresh removes. Cleared, it lets the new field start empty.
                accepted.clear();
                refresh();
            })});
    }

    ListView& list;
    std::vector<RowOf> rows;
    // Index into `rows`, or -1 when all are closed.
    int expanded = -1;
    std::string notice, name, shortName;  // as typed so far; names once they will do
    bool isEditing = false;
};

// The two doors each open a type built without arguments, so the leader's and the officer's
// screens are types that differ only in the flag.
struct SceneInfoChange : Settings {
    SceneInfoChange() : Settings(true) {}
};
struct SceneInfoChange2 : Settings {
    SceneInfoChange2() : Settings(false) {}
};
}  // namespace

static const bool opened =
    cls::SceneInfoChange.opens<SceneInfoChange>() && cls::SceneInfoChange2.opens<SceneInfoChange2>();
