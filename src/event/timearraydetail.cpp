// The formation of the stage that is to be fought: its soldiers, what they are good at, and what beating them brings.
#include "engine/listview.h"
#include "event/timearray.h"
#include "model/army.h"
#include "model/march.h"
#include "model/reward.h"
#include "tables/war.h"
#include "ui/cells/armyrows.h"
#include "ui/doors/events.h"
#include "ui/dye.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/screen.h"

namespace {
constexpr const char* FILE_NAME = "layout/Scene_TimeArrayDetail.csb";

// Drawn at first from the state that the stage screen hands over; a change of formation later
// replaces price and army from its own reply.
class SceneTimeArrayDetail : public Screen {
public:
    SceneTimeArrayDetail(const Value& state, std::function<void(const Value&)> fought)
        : Screen(FILE_NAME, 108634),
          buffs(state["matrixData"]["curBuff"]),
          fought(std::move(fought)),
          list(layout.find<ListView>("list")) {
        showPrice(state["gold"].num());
        showArmy(state["matrixData"]["curArmy"]);
        Items rewards = itemsOf(readRewards(state["curRewards"]));
        // The points go last, after the goods, and are counted with the same pointsOfStage that
        // the win popup uses.
        rewards.push_back(militaryPoints(pointsOfStage(state["matrixData"])));
        showItems(layout.find("rewards"), rewards);
        setTaps(layout, {{"btn_attack", [this] { attack(); }}, {"btn_change", [this] { change(); }}});
    }

private:
    // The price is kept as well as shown, since change submits it. At 0 a text stands in place of
    // the number and the button turns from gold to blue.
    void showPrice(int64_t gold) {
        price = gold;
        setTexts(layout, {{"txt_price", gold ? number_format(gold) : text(115062)}});
        dye(layout.find<Button>("btn_change"), gold ? "gold" : "blue");
    }

    // Runs again after each change of formation, so the old rows are cleared first. The total is
    // taken from the whole army, also from soldiers that get no row below.
    void showArmy(const Value& army) {
        setTexts(layout, {{"txt_total", fmt::format("{}: {}", text(108638), number_format(countOf(army)))}});
        list.clear();
        for (auto [key, count] : army.members()) {
            const int code = int(toNumber(key));
            auto* soldier = config::tempArms.find(code);
            // A code that the table lacks is passed over, as the row needs the name and level from
            // there.
            if (!soldier) continue;
            Node& row = list.addRow<FormNode>(FILE_NAME, "soldiers");
            row.find<Image>("img_soldier").setPicture(TrainProxy::getArmsImage(code).icon + "_icon1.png");
            row.find<Image>("img_level").setPicture(fmt::format("ui/num_{}.png", soldier->level));
            setTexts(row, {{"txt_name", soldier->name.id}, {"txt_count", number_format(count.num())}});
            showBonuses(row, code);
        }
    }

    // Each family has a code of its own for each of the three.
    void showBonuses(Node& row, int code) {
        constexpr int FIRST = 423, FAMILIES = 4;
        // The leading digits of the code give the family: 42500003 / 100000 is 425, so family 2.
        const int family = code / 100000 - FIRST;
        // Other soldiers have no codes among these bonuses, and their row keeps the texts of the
        // layout.
        if (family < 0 || family >= FAMILIES) return;
        constexpr std::pair<const char*, int> FIGURES[] = {
            {"txt_attack", 8030}, {"txt_defence", 8037}, {"txt_life", 8042}};
        // The family is added to the first code of each figure: family 2 reads 8032, 8039 and
        // 8044. The values are fractions, so 0.15 is passed on as 15.
        for (auto [name, buff] : FIGURES)
            setTexts(row, {{name, percentText(buffs[std::to_string(buff + family)].real() * 100)}});
    }

    void attack() {
        openNetSceneMarch({{"type", March::settle}, {"toPosX", 0}, {"toPosY", 0}},
            {.isTimeArray = true, .sent = on(this, [this](const Value& result) {
                 // The stage screen is told first, while this screen with its member fought is
                 // still there; the pop comes last.
                 fought(result);
                 director().pop();
             })});
    }

    void change() {
        submit({.question = price ? text(122254) : "",
            .button = text(122253),
            .price = price,
            .message = "CS_CHANGE_MATRIX",
            .screen = on(this, [this](const Value& reply) {
                // needGold is the price of the next change. Storing it here makes the next tap
                // submit the new price, not the one just paid.
                showPrice(reply["needGold"].num());
                showArmy(reply["curArmy"]);
            })});
    }

    // The bonuses by their code as text. Declared before the other members and set ahead of the
    // constructor's body, they are ready when showArmy reads them.
    const Value buffs;
    const std::function<void(const Value&)> fought;
    ListView& list;
    int64_t price = 0;
};
const bool opened = cls::SceneTimeArrayDetail.opens<SceneTimeArrayDetail>();
}  // namespace
