// The flags of all countries: for the player's own name, or for the kingdom if he is its king.
#include "engine/edit.h"
#include "engine/place.h"
#include "engine/tableview.h"
#include "link/request.h"
#include "model/user.h"
#include "tables/realm.h"
#include "ui/doors/world.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

namespace {
// Lists the countries' flags in a table, narrowed by a letter, and sends the chosen one to the
// server. search() gathers pointers to the matching rows and refresh() tells the table their
// number; the table then has show() fill cells by index. One switch, set at opening, decides
// whether the choice is for the kingdom or for the player.
constexpr const char* LAYOUT = "layout/Scene_Flag.csb";

class SceneFlag : public Screen {
public:
    explicit SceneFlag(bool isKingdoms)
        : Screen(LAYOUT, 115049), isKingdoms(isKingdoms), list(layout.find<TableView>("list")) {
        layout.find<Edit>("edit_country").setPlaceholder(text(105120));
        setTaps(layout, {{"btn_search", [this] { search(); }}});
        list.setCells([] { return std::make_unique<FormNode>(LAYOUT, "flag"); },
            [this](FormNode& cell, int index) { show(cell, *flags[size_t(index)]); });
        // The field is still empty here, so this first search brings in all flags.
        search();
    }

private:
    void refresh() {
        constexpr float HEIGHT = 128;
        list.reload(flags.size(), HEIGHT);
    }

    // Only the first letter counts; without one all are back.
    void search() {
        const std::string words = layout.find<Edit>("edit_country").text();
        // Typing "france" gives F, which is compared with the first character of enname as it
        // stands, so names must begin with a capital. The cast is needed because toupper is
        // undefined for negative characters.
        const int letter = words.empty() ? 0 : std::toupper(static_cast<unsigned char>(words[0]));
        flags.clear();
        for (auto& row : config::tempCountryFlagList)
            if (!letter || row.enname[0] == letter) flags.push_back(&row);
        refresh();
    }

    void show(Node& cell, const CountryFlagRow& row) {
        cell.setName("flag_" + row.flagpic);
        cell.find<Image>("img_flag").setPicture(fmt::format("flag/{}.png", row.flagpic));
        setTexts(cell, {{"txt_country", row.enname}});
        press(cell, {.slack = 20}, [this, code = row.code] { choose(code); });
    }

    void choose(int code) {
        submit({.question = text(105119),
            .button = text(122253),
            .message = isKingdoms ? "CS_OFFICIAL_REFLAG" : "CS_UPDATE_FLAG",
            .content = {{"code", code}},
            .success =
                [isKingdoms = isKingdoms](const Value& reply) {
                    // Only the player's own flag is stored here, and a reply without one leaves
                    // the old value.
                    if (!isKingdoms) proxy::userProxy.userflag = reply["userflag"].text(proxy::userProxy.userflag);
                },
            .screen = [](const Value&) { Toast::show(text(105151)); }});
    }

    const bool isKingdoms;
    TableView& list;
    // Points into the flag table of the configuration, so the rows must stay in place while the
    // screen is open.
    std::vector<const CountryFlagRow*> flags;
};
const bool opened = cls::SceneFlag.opens<SceneFlag>();
}  // namespace
