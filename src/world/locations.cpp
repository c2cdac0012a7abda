// Places of the map: going to one by its numbers, marking one, telling others of one.
#include "engine/edit.h"
#include "engine/layout.h"
#include "link/request.h"
#include "model/global.h"
#include "model/location.h"
#include "model/user.h"
#include "ui/cells/tabs.h"
#include "ui/doors/world.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"
#include "ui/say.h"
#include "world/menu.h"

using proxy::userProxy;

namespace {
// Takes a kingdom and a tile. The two tile numbers are held within the map while he types; the
// kingdom is looked at when he confirms.
class PopupLocation : public FormPopup {
public:
    PopupLocation(int x, int y) : FormPopup("layout/Layer_Location.csb") {
        setTexts(layout, {{"txt_title", 108528}, {"txt_kingdom", 108533}, {"btn_ok", 101270}});
        fill(kingdom, global.toKingdomSid);
        for (auto [edit, start] : {std::pair{&across, x}, {&down, y}}) {
            fill(*edit, start);
            // The pointer is copied into the function, because the loop's variables are gone when
            // it is called.
            edit->changed = [edit = edit] { edit->setText(std::to_string(inside(edit->text()))); };
        }
        setTaps(layout, {{"btn_ok", [this] { go(); }}});
    }

private:
    // What he types replaces the number.
    static void fill(Edit& edit, int number) {
        edit.setText(std::to_string(number));
        edit.began = [&edit] { edit.setText(""); };
        // A field left empty gets back the number it started with, not the last one typed.
        edit.ended = [&edit, number] {
            if (edit.text().empty()) edit.setText(std::to_string(number));
        };
    }

    // Clamped as 64 bits before it becomes an int, so a very long number can't wrap round. The
    // width bounds both axes: were it 512, a typed 900 would become 511.
    static int inside(const std::string& typed) { return int(std::clamp<int64_t>(toNumber(typed), 0, worldWidth - 1)); }

    void go() {
        constexpr int64_t NONE = -1;
        const int64_t where = toNumber(kingdom.text(), NONE);
        // Without a readable kingdom nothing happens and the form stays open.
        if (where == NONE) return;
        // Read before close(), since the fields belong to the form.
        const Tile tile{inside(across.text()), inside(down.text())};
        close();
        auto* menus = TileMenus::live();
        // If a map of this kingdom is already up, moving its camera is enough; otherwise the
        // kingdom is opened at the tile.
        if (menus && where == global.toKingdomSid) menus->camera.setLocation(tile);
        else openKingdom(int(where), {.x = tile.x, .y = tile.y});
    }

    Edit &kingdom = layout.find<Edit>("edit_kingdom"), &across = layout.find<Edit>("edit_x"),
         &down = layout.find<Edit>("edit_y");
};

// A tile, some words, and one of a few choices.
class PlaceForm : public FormPopup {
protected:
    PlaceForm(int x, int y, int title, int question, std::initializer_list<int> answers)
        : FormPopup("layout/Layer_SaveLocation.csb"), x(x), y(y), words(layout.find<Edit>("edit_name")) {
        setTexts(layout, {{"txt_title", title}, {"txt_location", text(108502, placeText(x, y))}, {"txt_name", 108503},
                             {"txt_choice", question}, {"btn_ok", 101274}});
        for (int answer : answers) {
            Node& row = layout.find("choices");
            auto& button = static_cast<Button&>(row.add(Layout::loadPart("layout/Layer_SaveLocation.csb", "choice")));
            // Counted after the button has been added, so the names start at btn_choice1.
            button.setName(fmt::format("btn_choice{}", row.children().size()));
            button.setTitle(text(answer));
            choices.add(button);
        }
        // The first answer is the default; a derived form may choose another afterwards.
        choices.choose(0);
    }

    const int x, y;
    Edit& words;
    Tabs choices;
};

// Saves a bookmark for the tile, or changes the one that is there. The form stays open until the
// answer comes, then closes and tells whoever asked for it.
class PopupSaveLocation : public PlaceForm {
public:
    PopupSaveLocation(int x, int y, const std::string& name, const cls::AfterSaving& saved)
        : PlaceForm(x, y, 108501, 108504, {108505, 108506, 108520}), name(name), saved(saved) {
        words.setPlaceholder(name.empty() ? text(108503) : name);   // what is typed takes its place
        for (auto& mark : proxy::locationProxy.get(Bookmark::all))  // he changes one that is there
            if (mark.x == x && mark.y == y) {
                // A mark that bears just the general name of object kind 0 is offered the name
                // passed in instead.
                words.setText(mark.name == text(objectKind(0).name) ? name : mark.name);
                // Turns a mark's type into the index of a tab, and save() adds FIRST again. The
                // clamp keeps a type outside the three from choosing a tab that isn't there.
                choices.choose(std::clamp<int>(mark.type, FIRST, Bookmark::enemy) - FIRST);
            }
        setTaps(layout, {{"btn_ok", [this] { save(); }}});
    }

private:
    static constexpr int FIRST = Bookmark::favorite;  // friend and enemy follow

    void save() {
        // With nothing typed, the name passed in is saved, which is the one the placeholder shows
        // unless it is empty.
        const std::string chosen = words.text().empty() ? name : words.text();
        submit({.message = "World_Save_Location",
            .content = {{"x", x}, {"y", y}, {"type", choices.chosen() + FIRST}, {"name", chosen}},
            .screen = on(this, [this](const Value&) {
                close();
                Toast::show(text(108871));
                if (saved) saved();
            })});
    }

    // Copies, because the constructor gets references and both are needed long after it has
    // returned.
    const std::string name;
    const cls::AfterSaving saved;
};

class PopupShareLocation : public PlaceForm {
public:
    PopupShareLocation(int x, int y, const std::string& comment) : PlaceForm(x, y, 108507, 108509, {108533, 102161}) {
        words.setText(comment);
        setTaps(layout, {{"btn_ok", [this] { share(); }}});
    }

private:
    void share() {
        const bool isForAlliance = choices.chosen() == 1;
        // Put together before close(), while the words can still be read. Kingdom 3, tile 120, 45
        // and the word "here" give "#:3 120:45 here".
        const std::string line = fmt::format("#:{} {}:{} {}", global.toKingdomSid, x, y, words.text());
        close();
        // A player without an alliance can still pick it, so he is told here and nothing is sent.
        if (isForAlliance && !userProxy.guildId) return Toast::show(text(-2231));
        say(isForAlliance ? Ear::Alliance : Ear::Kingdom, ownLine(1, line));
    }
};
// Opening stops at the first call that returns false, so the order matters only then.
const bool opened = cls::PopupLocation.opens<PopupLocation>() && cls::PopupSaveLocation.opens<PopupSaveLocation>() &&
                    cls::PopupShareLocation.opens<PopupShareLocation>();
}  // namespace
