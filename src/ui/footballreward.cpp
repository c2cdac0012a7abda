// What kicks at the cup have brought.
#include "engine/layout.h"
#include "ui/cls.h"
#include "ui/colors.h"
#include "ui/items.h"
#include "ui/listpopup.h"

namespace {
class PopupAlert_showFootballReward : public ListPopup {
public:
    PopupAlert_showFootballReward(const Value& results, const Value& goods) : ListPopup(122999) {
        // A single result is wrapped in a list, so one loop serves both forms. Goods belong to the
        // kick with the same index.
        const Value kicks = results.isList() ? results : Value::list({results});
        for (size_t i = 0; i < kicks.size(); ++i) addKick(kicks[i], goods[i]);
        fit();
    }

private:
    void addKick(const Value& result, const Value& goods) {
        // Any number but 1 gets the other text, in red.
        const bool isGoal = result.num() == 1;
        Node& row = list.addRow(Layout::loadNode("layout/Node_FootballCup_Reward_Item.csb"));
        setTexts(row, {{"txt_result", isGoal ? 122997 : 122998}});
        row.find<Text>("txt_result").setColor(isGoal ? COLOR_GREEN : COLOR_RED);
        showItems(row.find("list"), itemsOf(goods));
    }
};
// Runs while the program sets up its statics and ties the class to its entry in cls; the value
// itself isn't read here.
const bool opened = cls::PopupAlert_showFootballReward.opens<PopupAlert_showFootballReward>();
}  // namespace
