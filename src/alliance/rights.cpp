// Which rank may do what in an alliance.
#include "engine/listview.h"
#include "tables/realm.h"
#include "ui/colors.h"
#include "ui/doors/alliance.h"
#include "ui/screen.h"

namespace {
constexpr const char* LAYOUT = "layout/Layer_UnionPermission.csb";

// Draws a table from `config::allianceRights`, one row for each right, with a closing text row
// below. It sends no requests.
class ScenePermission : public Screen {
public:
    ScenePermission() : Screen(LAYOUT, 115904) {
        constexpr float WIDTH = 576;
        setTaps(layout, {{"btn_tech", [] { cls::SceneUnionTech.push(); }}});
        auto& list = layout.find<ListView>("list");
        for (auto& right : config::allianceRights) {
            Node& row = list.addRow<FormNode>(LAYOUT, "right");
            setTexts(row, {{"txt_name", int(right.name)}});
            // The names are those of the marks in the row's layout. Each is paired with the flag
            // of the same rank, and a missing right only turns its mark transparent, so the
            // columns stay aligned.
            for (auto [name, holds] :
                {std::pair{"R5", right.R5}, {"R4", right.R4}, {"R3", right.R3}, {"R2", right.R2}, {"R1", right.R1}})
                row.find(name).setOpacity(holds ? 255 : 0);  // its place stays
        }
        list.addRow<Text>(text(115927) + "\n" + text(115928), 20.f, COLOR_SOFT).setSize({WIDTH, 0});
    }
};
}  // namespace

static const bool opened = cls::ScenePermission.opens<ScenePermission>();
