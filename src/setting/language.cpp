// The languages of the game, by their flags.
#include "model/language.h"

#include "engine/image.h"
#include "engine/press.h"
#include "engine/store.h"
#include "engine/tableview.h"
#include "ui/doors/lord.h"
#include "ui/popups/alert.h"
#include "ui/reboot.h"
#include "ui/screen.h"

namespace {
constexpr const char* LAYOUT = "layout/Scene_Language.csb";

class SceneLanguage : public Screen {
public:
    SceneLanguage() : Screen(LAYOUT, 102910) {
        auto& list = layout.find<TableView>("list");
        list.setColumns(4);
        // Cells count from 0 but the rows are fetched by keys from 1, so cell 0 shows row 1; the
        // keys must run without gaps.
        list.setCells([] { return std::make_unique<FormNode>(LAYOUT, "language"); },
            [](FormNode& cell, int index) { show(cell, config::tempLanguageList[index + 1]); });
        list.reload(config::tempLanguageList.size(), 148);
    }

private:
    static void show(Node& cell, const LanguageRow& row) {
        cell.setName(row.config);
        cell.find<Image>("img_language").setPicture("flag/" + row.flag);
        // Compares addresses, so chosenLanguage has to return the row of the table itself, not a
        // copy.
        cell.find<Image>("tile").setPicture(
            &row == &chosenLanguage() ? "ui/kit/row_selected.png" : "ui/kit/row_light.png");
        setTexts(cell, {{"txt_language", row.language}});
        // Keeps a reference to the row until he answers, so the table has to stay loaded.
        press(cell.find("tile"), {.slack = 20}, [&row] {
            Alert::ask({.words = text(113996, row.language), .button = text(105248), .then = [&row] {
                            // Chosen first, so that the restart comes up in the new language.
                            chooseLanguage(row);
                            reboot();
                        }});
        });
    }
};
}  // namespace

static const bool opened = cls::SceneLanguage.opens<SceneLanguage>();
