// The player's own figures: his deeds, his power and all that strengthens him.
#include "engine/tableview.h"
#include "lord/lordrecord.h"
#include "model/army.h"
#include "model/buff.h"
#include "model/defense.h"
#include "model/march.h"
#include "model/user.h"
#include "tables/bonuses.h"
#include "tables/war.h"
#include "ui/doors/lord.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
// written adds the values of both codes under the first one, and addBuffs leaves the row of the
// second out.
constexpr int MARCH_SPEED[] = {buff::marchSpeed, buff::troopSpeed};  // two codes of one bonus, shown once

std::string written(const BuffRow& row) {
    // With 10 from the first march code and 5 from the second, the line for the first reads 15.
    // Every other code gets 0 added. If addBuffs let the second row through as well, its 5 would
    // appear twice.
    const double value = buffOf(row.code) + (row.code == MARCH_SPEED[0] ? buffOf(MARCH_SPEED[1]) : 0);
    return row.written(value);
}

class SceneMyInfo : public Screen {
public:
    SceneMyInfo() : Screen("layout/Scene_MyInfo.csb", 108742, {.closesAll = true}) {
        // One callback draws the card for both popups and for keep. It reads ownRecord() anew at
        // each call, so a name or picture changed in the meantime shows up.
        auto showCard = on(this, [this] { showLord(layout.find("node"), ownRecord()); });
        setTaps(layout, {{"img_frame", [showCard] { cls::PopupChangeHead.show(showCard); }},
                            {"txt_name", [showCard] { cls::PopupRename.show(showCard); }},
                            {"img_rename", [showCard] { cls::PopupRename.show(showCard); }}});
        keep(*this, showCard);

        addStatistics(list, ownRecord());
        addSection(list, 105034,
            {{105022, number_format(userProxy.lordPower)}, {105023, number_format(userProxy.getPower())},
                {105024, number_format(userProxy.troopPower)}, {105025, number_format(userProxy.buildingPower)},
                {105026, number_format(userProxy.sciencePower)}, {173023, number_format(userProxy.heroPower)}});
        addBuffs(
            1, 122224, {{102141, std::to_string(userProxy.getMaxAction())}, {122228, number_format(marchCapacity(0))}});
        addBuffs(2, 108958, {{105813, number_format(proxy::trainProxy.getMaxCapacity())}});
        addBuffs(3, 122225);
        addBuffs(4, 122226);
        addBuffs(5, 122227, {{102206, number_format(proxy::defenseProxy.getDefenseValue())}});
    }

private:
    // The lines are taken by value because the method appends to them. Figures handed in by the
    // caller therefore stand first, and the bonuses of the category follow in the order of the
    // table.
    void addBuffs(int category, int title, std::vector<InfoLine> lines = {}) {
        for (auto& buff : config::tempBuffList)
            if (buff.category == category && buff.show && buff.code != MARCH_SPEED[1])
                lines.push_back({buff.name.id, written(buff)});
        addSection(list, title, lines);
    }

    // Bound before the constructor's body runs, which already passes it to every section.
    ListView& list = layout.find<ListView>("list");
};

// For developers: every bonus that there is.
class SceneBuff : public Screen {
public:
    SceneBuff() : Screen("layout/TableScreen.csb", 108742) {
        auto& list = layout.find<TableView>("list");
        list.setCells([] { return std::make_unique<FormNode>("layout/Node_InfoBase.csb", "line"); },
            [](FormNode& row, int index) {
                // The index is a position in the table, not a bonus code, so the entry is reached
                // by stepping from the beginning.
                auto& buff = *std::next(config::tempBuffList.begin(), index);
                // Here each code has its own row and its own value: the two march codes are not
                // added up, and rows with show unset appear too.
                setTexts(row, {{"txt_buffitle", fmt::format("{}: {}", buff.code, text(buff.name))},
                                  {"txt_buffvalue", fmt::format("{}", buffOf(buff.code))}});
            });
        list.reload(config::tempBuffList.size(), 44);
    }
};
const bool opened = cls::SceneMyInfo.opens<SceneMyInfo>() && cls::SceneBuff.opens<SceneBuff>();
}  // namespace
