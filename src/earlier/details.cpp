// The earlier sheet of a building: what its level brings, without the player's bonuses, and all levels in one list.
#include "building/panel.h"
#include "engine/image.h"
#include "model/building.h"
#include "tables/war.h"
#include "ui/doors/city.h"
#include "ui/format.h"
#include "ui/popups/listpopup.h"

using proxy::buildingProxy;

namespace {
// Presents a building from its row in config::tempBuilding in two ways. The sheet shows the values
// of the present level, and its btn_moreInfo opens this list with a row for each level in the
// table.
class LayerMoreInfoBackUp : public ListPopup {
public:
    explicit LayerMoreInfoBackUp(int code) : ListPopup(text(102191, text(config::tempBuilding[code].name))) {
        auto& row = config::tempBuilding[code];
        for (int level = 0; level < int(row.information.size()); ++level) list.addRow(makeLevelRow(row, level));
        fit();
    }
};

class NodeDetails_backup : public CityPanel {
public:
    explicit NodeDetails_backup(int site) : CityPanel("layout/Details.csb", "") {
        auto* record = buildingProxy.getBuilding(site);
        if (!record) return;
        auto& row = config::tempBuilding[record->code];
        describe(*record);
        layout.find("btn_another").remove();
        // The introduction is set only for a building that has neither arms to open nor values by
        // level.
        if (row.openArms.empty() && row.currentInfo.empty())
            setTexts(layout, {{"label_introduction", text(row.destip)}});
        auto& list = layout.find<ListView>("list_info");
        // Levels count from 1 but the table from 0, so level 3 reads entry 2. Level 0, or one
        // beyond the table, adds no lines.
        if (record->level >= 1 && record->level <= int(row.currentInfo.size()))
            for (auto& value : row.currentInfo[size_t(record->level) - 1]) addValue(list, value);
        fitSheet(list);
        // The handler keeps a copy of the code, not the record, so it doesn't depend on the record
        // when the button is pressed.
        setTaps(layout, {{"bgr_full", [this] { close(); }},
                            {"btn_moreInfo", [code = record->code] { showPopup<LayerMoreInfoBackUp>(code); }}});
    }

private:
    template <class Value>
    static void addValue(ListView& list, const Value& value) {
        auto& line = list.addRow<FormNode>("layout/Details.csb", "panel_item");
        line.template find<Image>("img_icon").setPicture("icon/" + value.icon + ".png");
        setTexts(
            line, {{"text_info", text(value.label)}, {"text_num", number_format(value.value)}, {"text_bonus", ""}});
    }
};
const bool opened = cls::NodeDetails_backup.opens<NodeDetails_backup>();
}  // namespace
