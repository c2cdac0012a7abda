// The past battles of the alliance, the newest first.
#include "engine/label.h"
#include "engine/tableview.h"
#include "model/system.h"
#include "ui/colors.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/screen.h"

namespace {
constexpr const char* LAYOUT = "layout/Layer_UnionWarRecord.csb";

struct Battle {
    Seconds time;
    Value params;  // the two sides, and isWin: 1 for the attacker
    FIELDS(time, params)
};

class BattleRow : public FormNode {
public:
    BattleRow() : FormNode(LAYOUT, "row") {}

    void show(const Battle& battle) {
        // The two sides come packed inside the battle and are opened when its row is shown.
        const Value sides = unpacked(battle.params);
        // Any other number counts as a win for the defender, who then gets 115236 while the
        // attacker gets 115237.
        const bool isWon = sides["isWin"].num() == 1;
        auto name = [&](const char* alliance, const char* lord) {
            return lordName(sides[alliance].text(), sides[lord].text());
        };
        setTexts(*this,
            {{"txt_attacker", name("attackGuildShortName", "attackName")},
                {"txt_defender", name("defenseGuildShortName", "defenseName")}, {"txt_attack", isWon ? 115236 : 115237},
                {"txt_defense", isWon ? 115237 : 115236}, {"txt_age", SystemProxy::ago(battle.time)}});
        // Picture, grey and colours are set for either outcome, so a row shown again with another
        // battle keeps nothing of the last one.
        find<Image>("row").setPicture(isWon ? "ui/kit/row_light.png" : "ui/kit/row_dark.png");
        find("img_kind").setGray(!isWon);
        constexpr Color BLUE{0x2F, 0x5F, 0x9E};
        for (auto* label : {"txt_attacker", "txt_defender", "txt_attack", "txt_defense", "txt_age"})
            find<Text>(label).setColor(isWon ? BLUE : COLOR_SOFT);
    }
};

class SceneUnionWarRecord : public Screen {
public:
    explicit SceneUnionWarRecord(const Value& records) : Screen(LAYOUT, 115203) {
        // The set as a whole is packed, and so is each battle in it. The keys aren't used, as
        // `time` decides the order.
        for (auto [key, record] : unpacked(records).members()) battles.push_back(read<Battle>(unpacked(record)));
        // std::greater puts the latest time first; battles of the same time keep the order in
        // which they came.
        std::ranges::stable_sort(battles, std::greater(), [](auto& battle) { return int64_t{battle.time}; });
        auto& list = layout.find<TableView>("list");
        // The second callback looks battles up by index, so they have to be sorted before reload()
        // and stay in place afterwards.
        list.setCells([] { return std::make_unique<BattleRow>(); },
            [this](BattleRow& row, int index) { row.show(battles[size_t(index)]); });
        list.reload(battles.size(), 100);
        layout.find("txt_none").setVisible(battles.empty());
    }

private:
    std::vector<Battle> battles;
};
const bool opened = cls::SceneUnionWarRecord.opens<SceneUnionWarRecord>();
}  // namespace
