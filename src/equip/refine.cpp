// Draws new values for chosen attributes of a piece. The first times of a day are free.
#include "engine/layout.h"
#include "equip/show.h"
#include "model/global.h"
#include "tables/war.h"
#include "ui/colors.h"
#include "ui/doors/equip.h"
#include "ui/dye.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"

#include <set>

using proxy::equipProxy;

namespace {
constexpr const char* LAYOUT = "layout/EquipRefine.csb";
// Compared with the number of turns already used, so turns 1 and 2 are free and the third costs.
constexpr int FREE = 2;  // a day

// Lets the player mark attributes, draw new values for them and then keep these or not. The values
// in use are in buffs and the drawn ones wait in refineBuffs; the rows show both side by side.
class Layer_Equipment_Wash : public FormPopup {
public:
    explicit Layer_Equipment_Wash(int64_t id) : FormPopup(LAYOUT), id(id) {
        setTaps(
            layout, {{"btn_refine", [this] { refine(); }, "sound23"}, {"btn_keep", [this] { keepNew(); }, "sound23"}});
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        // Looked up by id each time, because the piece may have changed or gone since the last
        // drawing. If it is gone the popup closes.
        const Equip* piece = equipProxy.getEquipById(id);
        if (!piece) return close();
        layout.find("item").removeChildren();
        layout.find("item").add<ItemCell>(pieceItem(*piece));
        // Held at 0 from below: with 3 turns used, 2 - 3 would otherwise show -1.
        setTexts(layout, {{"txt_name", nameOf(piece->row())},
                             {"txt_free", text(105876) + std::to_string(std::max(0, FREE - global.equipFreeTime))}});
        layout.find<Text>("txt_name").setColor(qualityColor(piece->quality + 1));
        // There is something to keep only while drawn values are waiting.
        layout.find<Button>("btn_keep").setEnabled(!piece->refineBuffs.empty());
        layout.find<Button>("btn_keep").setBright(!piece->refineBuffs.empty());
        layout.find("list").removeChildren();
        for (auto& [buff, value] : piece->buffs) addRow(*piece, buff, value);
        showPrice();
    }

    // Adds the row of one attribute: its possible range, the present value and the drawn one, or a
    // dash if none was drawn.
    void addRow(const Equip& piece, int buff, double value) {
        Node& row = layout.find("list").add(Layout::loadPart(LAYOUT, "row"));
        row.setName(fmt::format("buff_{}", buff));
        const auto drawn = piece.refineBuffs.find(buff);
        const bool isDrawn = drawn != piece.refineBuffs.end();
        auto& bonus = config::tempBuffList[buff];
        // Stays empty if the table names no range for this attribute at the quality of the piece.
        std::string range;
        for (auto& each : piece.row().bufflist[size_t(piece.quality)])
            if (each.buff == buff) range = bonus.written(each.low) + "~" + bonus.written(each.high);
        setTexts(row, {{"txt_attribute", bonus.name.id}, {"txt_range", range}, {"txt_now", bonus.written(value)},
                          {"txt_new", isDrawn ? bonus.written(drawn->second) : "-"}});
        row.find("img_change").setVisible(isDrawn && drawn->second != value);
        if (isDrawn) {
            // With 12 now, a drawn 15 gives an upright arrow and green text. A drawn 9 turns the
            // arrow over, greys and tints it, and makes the text red. An equal value hides the
            // arrow and stays in ink.
            const bool rises = drawn->second > value;
            row.find<Image>("img_change").setFlip(false, !rises);
            row.find("img_change").setGray(!rises);
            row.find("img_change").setTint(rises ? WHITE : COLOR_LIGHT_RED);
            row.find<Text>("txt_new").setColor(rises ? COLOR_GREEN : drawn->second < value ? COLOR_RED : COLOR_INK);
        }
        Node& mark = row.find("img_chosen");
        // The marks come from chosen and not from the old rows, so they survive a rebuilding of
        // the list.
        mark.setVisible(chosen.contains(buff));
        press(row, [this, buff, &mark] {
            // erase returns how many it removed. 0 means that the attribute was not marked, so it
            // is added: one line switches both ways.
            if (!chosen.erase(buff)) chosen.insert(buff);
            mark.setVisible(chosen.contains(buff));
            showPrice();
        });
    }

    void showPrice() {
        const Equip* piece = equipProxy.getEquipById(id);
        const bool isFree = global.equipFreeTime < FREE;
        const int each = piece->row().refinecost[size_t(piece->quality)];
        // With nothing marked the price is that of one attribute. At 200 each, no mark shows 200
        // and three marks show 600.
        setTexts(layout, {{"txt_price", number_format(each * std::max(int(chosen.size()), 1))}});
        layout.find("txt_gratis").setVisible(isFree);
        // The price is written in any case, but its node is hidden while a turn is free.
        layout.find("cost").setVisible(!isFree);
        dye(layout.find<Button>("btn_refine"), isFree ? "green" : "gold");
    }

    // Sends the marked attributes for a new draw. Without a mark no request is made, although a
    // price is on view.
    void refine() {
        if (chosen.empty()) return Toast::show(text(109246));
        std::vector<Value> codes;
        // The codes are sent as text, in rising order, since that is how the set gives them.
        for (int buff : chosen) codes.push_back(Value(std::to_string(buff)));
        submit({.message = "CS_EQUIPMENT_FORGING",
            .content = {{"id", id}, {"refineBuffCodes", Value::list(codes)}},
            .success =
                [](const Value& reply) {
                    // The number of turns used is taken from the reply and not counted here, so
                    // the free turns follow the server.
                    global.equipFreeTime = int(reply["refineInfo"]["refineNum"].num());
                    applyReply(reply);
                },
            .screen = on(this, [this](const Value&) {
                // Emptied before refresh, which would otherwise draw the old marks and their price
                // again.
                chosen.clear();
                refresh();
            })});
    }

    // Sends the id alone, without the drawn values.
    void keepNew() { submit({.message = "CS_EQUIPMENT_REFINE_REPLACE", .content = {{"id", id}}}); }

    // Kept instead of a pointer, so that each step finds the piece as it is then.
    const int64_t id;
    std::set<int> chosen;  // codes of buffs, for one turn: a second tap spends nothing
};
const bool opened = cls::Layer_Equipment_Wash.opens<Layer_Equipment_Wash>();
}  // namespace
