/*
 * Lists the missions, with the one of the main line in a row of its own and the others in a table.
 * refresh() takes them from missionsProxy, splits off the first if it is the main one and reloads
 * the table with the rest. A claim goes out from a row, and the GET_REWARD notice brings
 * showReward(), which plays the effect and folds the row. Until that row is folded up, isFolding
 * holds other refreshes back; the fold then refreshes the list itself.
 */
#include "engine/bars.h"
#include "engine/notice.h"
#include "engine/place.h"
#include "engine/sound.h"
#include "engine/tableview.h"
#include "lord/mission.h"
#include "model/notices.h"
#include "ui/cells/mission.h"
#include "ui/doors/lord.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::missionsProxy;

namespace {
class MissionRow : public FormNode {
public:
    MissionRow() : FormNode("layout/Node_TaskNormal.csb") {
        setTaps(
            *this, {{"btn_claim", [this] { claim(); }, "sound52"}, {"btn_go", [this] { goToMission(shown.code); }}});
        press(find("row"), {.scale = 0.98f, .slack = 20}, [this] { cls::TaskDetail.show(shown.code); });
    }

    void show(const Mission& mission) {
        // The row keeps a copy, because the list that it was filled from is replaced at each
        // refresh while taps still need the mission.
        shown = mission;
        auto& row = mission.row();
        // Exactly one of the two buttons is visible: claiming for a mission that is complete or
        // asks for a visit, going there for the others.
        const bool isClaimable = mission.isComplete() || asksForVisit(mission);
        showIcon(*this, row);
        setTexts(*this, {{"txt_title", titleOf(row)}, {"txt_progress", progressOf(mission)},
                            {"btn_claim", text(mission.isComplete() ? 133005 : 2000214)},
                            {"txt_exp", number_format(row.exp)}, {"txt_reward", number_format(rewardOf(row))}});
        find<Image>("icon_reward").setPicture(fmt::format("ui/kit/icon_{}.png", row.rewardshow));
        find<Bar>("bar_progress").setPercent(percentOf(mission));
        find("btn_claim").setVisible(isClaimable);
        find("btn_go").setVisible(!isClaimable);
    }
    int code() const { return shown.code; }

    // It folds up, is filled anew and unfolds.
    void fold(std::function<void()> refill) {
        // The refill runs while the height is 0, so the change of contents is not seen.
        find("row").run(sequence(eased(ease::backIn, scaleTo(0.3, 1, 0)), call(std::move(refill)),
            eased(ease::backOut, scaleTo(0.2, 1, 1))));
    }

private:
    static int rewardOf(const TaskRow& row) {
        // Anything but "gold" and "wood" falls back to food.
        return row.rewardshow == "gold" ? row.gold : row.rewardshow == "wood" ? row.wood : row.food;
    }

    void claim() {
        Alert::showLoading();
        claimMission(shown, on(this, [this] {
            // The mission is looked up anew after the reply. If it is gone, the row stays as it
            // is.
            if (auto* now = missionsProxy.getMission(shown.code)) show(*now);
        }));
    }

    Mission shown;
};

class Missions : public Node {
public:
    explicit Missions(Node& page)
        : recommended(page.find("btn_recommend").add<MissionRow>()), others(page.find<TableView>("list")) {
        recommended.setPlacement({.upright = {.fromStart = Length{2}}});
        others.setCells([] { return std::make_unique<MissionRow>(); },
            [this](MissionRow& row, int index) { row.show(side[size_t(index)]); });
        listen(this, notice::GET_REWARD, [this](const Value& data) { showReward(int(data["code"].num())); });
        keep(*this, [this] {
            // A refresh during the fold would put the next mission into the row before the claimed
            // one has left it.
            if (!isFolding) refresh();
        });
    }

private:
    void refresh() {
        side = missionsProxy.getMissions();
        // The test for an empty list must come first, as front() needs an element. Only the first
        // mission is tested, so the proxy has to put the main one there.
        const bool hasMain = !side.empty() && side.front().row().order == 1;  // it comes first
        recommended.parent()->setVisible(hasMain);
        if (hasMain) {
            recommended.show(side.front());
            // The row has made its copy by now, so the mission can leave the list and does not
            // appear twice.
            side.erase(side.begin());
        }
        others.reload(side.size(), ROW);
    }

    void showReward(int code) {
        auto& row = config::taskConfig[code];
        // rainReward() plays its own sound; the other missions get theirs here, food being tested
        // before wood.
        if (row.order == 1) rainReward(row.rewardshow);
        else Audio::playEffect(row.food ? "sound37" : row.wood ? "sound38" : "sound39");
        auto* claimed = rowOf(code);
        // A claimed mission without a row on the page has nothing to fold, and isFolding must then
        // stay false.
        if (!claimed) return;
        isFolding = true;
        claimed->fold([this] {
            // The flag is cleared first, so that later changes reach the list again.
            isFolding = false;
            refresh();
        });
    }
    MissionRow* rowOf(int code) const {
        if (recommended.code() == code) return &recommended;
        // The table may have no cell for an index, hence the test for null.
        for (int i = 0; i < others.count(); ++i)
            if (auto* row = static_cast<MissionRow*>(others.cell(i)); row && row->code() == code) return row;
        return nullptr;
    }

    static constexpr float ROW = 140;
    MissionRow& recommended;
    TableView& others;
    std::vector<Mission> side;  // those beside the main line
    bool isFolding = false;     // the mission claimed, which makes room for the next
};
}  // namespace

void addMissions(Node& page) { page.add<Missions>(page); }
