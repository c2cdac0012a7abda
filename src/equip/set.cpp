// A set of equipment, as it would be in each quality; and the bonuses of the sets that a lord wears.
#include "engine/layout.h"
#include "engine/listview.h"
#include "equip/list.h"
#include "ui/cells/tabs.h"
#include "ui/colors.h"
#include "ui/doors/equip.h"
#include "ui/format.h"
#include "ui/popups/listpopup.h"
#include "ui/screen.h"

namespace {
constexpr int BEST = 5;             // quality
constexpr int TWO_PIECES = 122681;  // text

// Choosing a tab calls show(), which writes the bonuses and the pieces anew for that quality. The
// set is held by reference to its row in the config table, so nothing here is a copy.
class LayerEquipmentSet : public ScreenLayer {
public:
    explicit LayerEquipmentSet(int setcode)
        : ScreenLayer("layout/EquipSet.csb", 109130, {.closesAll = true}),
          set(config::DB_tempEquipSets[setcode]),
          list(layout.find<ListView>("list")) {
        // Colours are numbered one above qualities, so the best quality, 5, is drawn in colour 6.
        layout.find("item").add<ItemCell>(Item{.picture = "equipcombin/" + set.pic + ".png", .color = BEST + 1});
        setTexts(layout, {{"txt_name", levelText(text(set.setcode), set.level)}, {"txt_effect", set.effectsdes.id}});
        // Qualities run from 0 to 5 but the buttons from quality_1 to quality_6. The tabs are
        // added in rising order so that the number given to onChoose is the quality itself.
        for (int quality = 0; quality <= BEST; ++quality) {
            auto& tab = layout.find<Button>(fmt::format("quality_{}", quality + 1));
            tab.setTitle(qualityName(quality));
            tabs.add(tab);
        }
        // The handler has to be in place before choose(BEST), since it is the only way to show()
        // and so to the first filling of the page.
        tabs.onChoose = [this](int quality) { show(quality); };
        tabs.choose(BEST);
    }

private:
    void show(int quality) {
        auto bonuses = bonusesOf(set, quality);
        // Each bonus is led by its own text, counted up from TWO_PIECES: the first gets 122681,
        // the third 122683.
        for (size_t i = 0; i < bonuses.size(); ++i) bonuses[i].name = text(TWO_PIECES + int(i)) + bonuses[i].name;
        showAttributes(layout.find("bonuses"), bonuses);
        list.clear();
        for (auto* piece : EquipProxy::getSet(set.setcode)) addPieceRow(list, *piece, quality);
    }

    const EquipSetRow& set;
    ListView& list;
    Tabs tabs;
};

// Without any set worn it tells of all that there are.
class Layer_EquipmentSetEffect : public ListPopup {
public:
    explicit Layer_EquipmentSetEffect(std::vector<EquipSetEffect> worn) : ListPopup(122788) {
        // Every set is then listed in the best quality with 0 pieces worn, which leaves all its
        // bonuses in the soft colour.
        if (worn.empty())
            for (auto& set : config::DB_tempEquipSets) worn.push_back({set.setcode, BEST, 0});
        for (auto& each : worn) add(each);
        fit();
    }

private:
    void add(const EquipSetEffect& worn) {
        Node& row = list.addRow(Layout::loadPart("layout/EquipParts.csb", "set_effect"));
        setTexts(row, {{"txt_set", fmt::format("{} ({})", text(worn.setcode), qualityName(worn.quality))}});
        row.find<Text>("txt_set").setColor(qualityColor(worn.quality + 1));
        auto bonuses = bonusesOf(config::DB_tempEquipSets[worn.setcode], worn.quality);
        for (size_t i = 0; i < bonuses.size(); ++i) bonuses[i].name = text(TWO_PIECES + int(i)) + bonuses[i].name;
        Node& lines = row.find("bonuses");
        showAttributes(lines, bonuses);
        for (size_t i = 0; i < bonuses.size(); ++i) {
            // Bonus i needs 2 * (i + 1) pieces. With 4 worn, the first two (2 and 4 pieces) are
            // green and the third, which needs 6, stays soft.
            const Color color = size_t(worn.num) >= 2 * (i + 1) ? COLOR_GREEN : COLOR_SOFT;
            // Child i belongs to bonus i only because showAttributes has just emptied the node and
            // added one line for each bonus in order.
            for (auto name : {"txt_attribute", "txt_value"}) lines.children()[i]->find<Text>(name).setColor(color);
        }
    }
};
const bool opened = cls::LayerEquipmentSet.opens<LayerEquipmentSet>() &&
                    cls::Layer_EquipmentSetEffect.opens<Layer_EquipmentSetEffect>();
}  // namespace
