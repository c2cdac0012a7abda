// The soldiers who can march, and how many of each kind shall go.
#include "army/trooprow.h"
#include "engine/listview.h"
#include "engine/notice.h"
#include "model/notices.h"
#include "ui/doors/world.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

namespace {
class SceneAttack : public Screen {
public:
    SceneAttack(int x, int y) : Screen("layout/Scene_Attack.csb", 105150), x(x), y(y) {
        keep(*this, [this] { refresh(); });
        // isCleared starts as false, so the first tap passes false and empties the rows; the flag
        // is then true and the second tap fills them.
        setTaps(layout, {{"btn_select", [this] { chooseAll(std::exchange(isCleared, !isCleared)); }},
                            {"btn_march", [this] { march(); }}});
    }

private:
    void refresh() {
        const auto inCity = proxy::armsProxy.getAvailableArms();
        layout.find("nothing").setVisible(inCity.empty());
        // While the troops are the same as those in the rows, nothing is rebuilt and the player's
        // choice stays.
        if (std::ranges::equal(inCity, rows, {}, {}, &TroopRow::inCity)) return;
        auto& list = layout.find<ListView>("list");
        list.clear();
        rows.clear();
        // counts[i] belongs to rows[i], and choose() writes to it, so it gets its size before
        // there are rows.
        counts.assign(inCity.size(), 0);
        for (auto& each : inCity) {
            auto& row = list.addRow<TroopRow>(each);
            // `i` is taken before the push_back, which makes it the index of this very row.
            row.onChange = [this, i = rows.size()](int64_t count) { choose(i, count); };
            rows.push_back(&row);
        }
        chooseAll(true);
    }

    // With 50 in the city, a count of 80 becomes 50 and the row is shown as full; -3 becomes 0.
    void choose(size_t i, int64_t count) {
        const int64_t most = rows[i]->inCity.num;
        counts[i] = std::clamp<int64_t>(count, 0, most);
        rows[i]->show(counts[i], counts[i] == most);
    }
    void chooseAll(bool areFull) {
        for (size_t i = 0; i < rows.size(); ++i) choose(i, areFull ? rows[i]->inCity.num : 0);
    }

    void march() {
        if (rows.empty()) return Toast::show(text(102506));
        if (std::ranges::count(counts, 0) == std::ssize(counts)) return Alert::tell(text(102505));
        constexpr int TYPE = 1, AIM = 2;
        // The numbers go without their codes, in the order of the rows and with the zeros, as in
        // 30, 0, 12. Leaving out a zero would shift the others to the wrong kind.
        const Value army = Value::list({counts.begin(), counts.end()});
        director().pop();
        fire(notice::WORLD_MARCH, {{"_x", x}, {"_y", y}, {"_type", TYPE}, {"_army", army}, {"_aim", AIM}});
    }

    const int x, y;
    std::vector<TroopRow*> rows;
    std::vector<int64_t> counts;
    bool isCleared = false;
};
const bool opened = cls::SceneAttack.opens<SceneAttack>();
}  // namespace
