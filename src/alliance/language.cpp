// The language that an alliance speaks, so that new members find it.
#include "engine/tableview.h"
#include "link/request.h"
#include "model/user.h"
#include "tables/realm.h"
#include "ui/doors/alliance.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Node_Change5.csb";
// Stands beside the codes of the languages, and like them it is also the number of the text that
// names it.
constexpr int ANY = 115600;

int chosenLanguage() {
    // A record without a code and one with -1 both mean any language.
    const int64_t code = userProxy.getGuildInfo()["languageCode"].num(-1);
    return code == -1 ? ANY : int(code);
}

class Languages : public Screen {
public:
    explicit Languages(bool isLeader)
        : Screen(LAYOUT, 115032, {.closesAll = true, .forMembers = true}), list(layout.find<TableView>("list")) {
        constexpr float HEIGHT = 64;
        // A reference to the door itself, not to a local variable, so the tap may use it long
        // after the constructor has ended.
        auto& settings = isLeader ? cls::SceneInfoChange : cls::SceneInfoChange2;
        // The tabs replace this screen instead of opening on top of it, so going to and fro leaves
        // no pile to close.
        setTaps(layout,
            {{"heading", [&settings] { settings.replace(); }}, {"titles", [] { cls::SceneChangeTitle.replace(); }}});
        if (!isLeader) layout.find("titles").remove();
        // The order of the table becomes the order of the cells, and an index leads back to its
        // code through this list.
        for (auto& row : config::tempAllianceLanguage) codes.push_back(int(row.code));
        list.setColumns(2);
        list.setCells([] { return std::make_unique<FormNode>(LAYOUT, "language"); },
            [this](FormNode& cell, int index) {
                const int code = codes[size_t(index)];
                cell.setName(fmt::format("language_{}", code));
                setTexts(cell, {{"txt_name", code}});
                // Who speaks any language speaks all of them.
                cell.find("img_tick").setVisible(chosenLanguage() == code || chosenLanguage() == ANY);
                press(cell, {.slack = 20}, [this, code] { choose(code); });
            });
        list.reload(codes.size(), HEIGHT);
    }

private:
    void choose(int code) {
        // A tap on the language already set sends nothing. With any language set all ticks are
        // shown, yet a tap on a single one differs from ANY and is sent.
        if (code == chosenLanguage()) return;
        // What the server answers is stored, not what was tapped. The ticks and the toast read it
        // back through chosenLanguage(), so it must be stored before they are drawn.
        Request::send("Guild_Set_Lanague", {{"languageCode", code}},
            {.success = [](const Value& reply) { userProxy.changeGuildInfo("languageCode", reply["language"]); },
                .screen = on(this, [this](const Value&) {
                    // All cells are filled again, since the tick has to leave the old language
                    // too.
                    list.refill();
                    Toast::show(text(115239, text(chosenLanguage())));
                })});
    }

    TableView& list;
    std::vector<int> codes;
};

// A door opens a class without further arguments, so the leader's variant and the other each need
// a type of their own.
struct SceneChangeLanguage : Languages {
    SceneChangeLanguage() : Languages(true) {}
};
struct SceneChangeLanguage2 : Languages {
    SceneChangeLanguage2() : Languages(false) {}
};
}  // namespace

static const bool opened =
    cls::SceneChangeLanguage.opens<SceneChangeLanguage>() && cls::SceneChangeLanguage2.opens<SceneChangeLanguage2>();
