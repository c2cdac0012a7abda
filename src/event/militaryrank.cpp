// The ladder of military ranks, each with a reward, and the lords who have earned the most military points.
#include "engine/tableview.h"
#include "event/timearray.h"
#include "model/reward.h"
#include "model/user.h"
#include "ui/cells/countdown.h"
#include "ui/cells/rankrow.h"
#include "ui/cells/tabs.h"
#include "ui/doors/events.h"
#include "ui/doors/popups.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr const char* FILE_NAME = "layout/Scene_MilitaryRank.csb";

// The order matters: StepRow::show uses the value as an index into its chest pictures, so Ahead
// must stay 0, Ready 1 and Taken 2.
enum class Step { Ahead, Ready, Taken };
// The lower bound belongs to the rank: if it begins at 500, 499 points are Ahead and 500 are
// Ready. A rank whose code is absent from the claimed ones, or stands there with a false value, is
// not Taken yet.
Step stateOf(const MilitaryRankRow& rank, const Military& own) {
    if (rank.ranknum.low > own.matrixRankScore) return Step::Ahead;
    const auto claimed = own.matrixMilitaryReward.find(rank.code);
    return claimed != own.matrixMilitaryReward.end() && claimed->second ? Step::Taken : Step::Ready;
}

class StepRow : public FormNode {
public:
    StepRow() : FormNode(FILE_NAME, "step") {}

    void show(const MilitaryRankRow& rank, Step state, const std::function<void()>& open) {
        constexpr size_t SHOWN = 3;
        constexpr const char* CHESTS[] = {
            "icon/huodongbaoxianghui.png", "icon/huodongbaoxiang.png", "icon/huodongbaoxiangkai.png"};
        setName(fmt::format("rank_{}", rank.code));
        setTexts(*this, {{"txt_name", rank.name.id},
                            {"txt_need", number_format(rank.ranknum.low) + " - " + number_format(rank.ranknum.high)}});
        find<Image>("img_rank").setPicture(fmt::format("ui/MilitaryRank_{}.png", rank.code));
        // The plate stands out just for a reward that waits; the other two states differ by the
        // chest's picture and the done mark.
        find<Image>("plate").setPicture(state == Step::Ready ? "ui/kit/row_selected.png" : "ui/kit/row_light.png");
        find<Image>("btn_chest").setPicture(CHESTS[int(state)]);
        find("img_done").setVisible(state == Step::Taken);
        // The handler is set anew at each show, so a row that is filled again for another rank
        // opens that one.
        setTaps(*this, {{"btn_chest", open}});
        Items items;
        // The row shows the first three gifts in the table's order; the popup that open brings up
        // for a rank still ahead lists them all.
        for (auto& gift : rank.rewards)
            if (items.size() < SHOWN) items.push_back(goodsItem(gift.code.id, gift.count));
        showItems(find("rewards"), items);
    }
};

class PlaceRow : public FormNode {
public:
    PlaceRow() : FormNode(FILE_NAME, "place") {}

    void show(int place, const std::string& name, const std::string& alliance, int64_t points, bool isOwn) {
        showPlace(*this, place, 0, "-");
        setTexts(*this, {{"txt_name", name}, {"txt_alliance", alliance}, {"txt_military", militaryRank(points).name.id},
                            {"txt_points", number_format(points)}});
        // The label is hidden, not just emptied, when a lord has no alliance.
        find("txt_alliance").setVisible(!alliance.empty());
        find<Image>("plate").setPicture(isOwn ? "ui/kit/row_selected.png" : "ui/kit/row_light.png");
    }
};

// Both tables draw from the user's military data at the moment a row is filled, and keep no copy.
// So new data needs a redraw and nothing more: show reloads everything, claim refills the ladder.
class SceneMilitaryRank : public Screen {
public:
    SceneMilitaryRank()
        : Screen(FILE_NAME, 108100),
          ladder(layout.find<TableView>("ladder")),
          places(layout.find<TableView>("places")),
          own(layout.find("own").add<PlaceRow>()) {
        ladder.setCells([] { return std::make_unique<StepRow>(); },
            [this](StepRow& row, int index) {
                // The reference leads to the rank itself and not into the vector's slot, and the
                // state is worked out afresh at each fill, which is why a refill after a claim is
                // enough.
                auto& rank = *ranks[size_t(index)];
                row.show(rank, stateOf(rank, military()), [this, &rank] { open(rank); });
            });
        places.setCells([] { return std::make_unique<PlaceRow>(); },
            [](PlaceRow& row, int index) {
                // The row count was set from this same list in show, so the index fits as long as
                // show runs whenever the list changes.
                const Value lord = military().rankList[index];
                const std::string alliance = lord["unionName"].text();
                row.show(int(lord["rank"].num()), lord["name"].text(), alliance.empty() ? "" : "[" + alliance + "]",
                    lord["matrixRankScore"].num(), lord["rank"].num() == military().myRank);
            });
        setTaps(layout, {{"btn_prizes", [] { cls::PopupMilitaryRankRewards.show(); }}});

        keep(*this, [this] { show(); });
        tabs.add(layout.find<Button>("tab_ladder"));
        tabs.add(layout.find<Button>("tab_ranking"));
        tabs.onChoose = [this](int index) {
            ladder.setVisible(index == 0);
            layout.find("ranking").setVisible(index == 1);
        };
        // The callback is set and both tabs are added before the first choice, so that this choice
        // already has something to act on.
        tabs.choose(1);
    }

private:
    // Callers get a reference in either case: to the user's data, or to an empty record that is
    // static and so outlives the call. They need no check for missing data.
    static const Military& military() {  // as it is before the server has told it, too
        static const Military none{};
        const auto& known = userProxy.getMilitaryData();
        return known ? *known : none;
    }

    void show() {
        const Military& data = military();
        const MilitaryRankRow& rank = militaryRank(data.matrixRankScore);
        layout.find<Image>("img_rank").setPicture(fmt::format("ui/MilitaryRank_{}.png", rank.code));
        setTexts(layout, {{"txt_rankName", rank.name.id},
                             {"txt_points", fmt::format("{}: {}", text(122261), number_format(data.matrixRankScore))},
                             {"txt_place", fmt::format("{}: {}", text(105816), placeOf(data))}});
        countdown(layout.find<Text>("txt_time"), {.end = data.endTime, .asks = [] { userProxy.setMilitaryData(); }});
        // A guildId of 0 leaves the alliance empty without asking for the guild's data.
        const std::string alliance = userProxy.guildId ? userProxy.getGuildInfo()["name"].text() : "";
        own.show(
            data.myRank, userProxy.name, alliance.empty() ? "" : text(108596, alliance), data.matrixRankScore, true);
        ladder.reload(ranks.size(), 148);
        places.reload(data.rankList.size(), 84);
        showCount();
    }

    // Place 0 means not ranked and shows as a dash.
    static std::string placeOf(const Military& data) { return data.myRank ? number_format(data.myRank) : "-"; }

    // Called from show and again after a claim, which lowers the number of waiting rewards.
    void showCount() { setBadge(layout.find("tab_ladder"), userProxy.getMilitaryRankRewardCount()); }

    // The state is read at the tap and not taken from the row. A ready reward is claimed, one
    // still ahead is shown as a preview, and a taken one does nothing.
    void open(const MilitaryRankRow& rank) {
        const Step state = stateOf(rank, military());
        if (state == Step::Ready) claim(rank.code);
        if (state != Step::Ahead) return;
        Value rewards = Value::map({});
        // The result of with is assigned back, for the map is built up one gift at a time under
        // the gift's code as text.
        for (auto& gift : rank.rewards) rewards = rewards.with(std::to_string(gift.code.id), gift.count);
        cls::RewardPop.show(text(102139), rewards, nullptr);
    }

    // The two steps depend on their order: the first stores the claimed ranks with the user, and
    // the second redraws the ladder and the badge from there. Were the user's data not changed
    // first, the chest would still look ready.
    void claim(int code) {
        submit({.message = "CS_GET_MILITARY_REWARD_MATRIX",
            .content = {{"index", code}},
            .success =
                [](const Value& reply) {
                    userProxy.setMilitaryRewardData(reply["matrixMilitaryReward"]);
                    collectRewards(readRewards(reply["rewards"]));
                },
            .screen = on(this, [this](const Value& reply) {
                ladder.refill();
                showCount();
                showWinnings(itemsOf(readRewards(reply["rewards"])));
            })});
    }

    TableView &ladder, &places;
    PlaceRow& own;
    // The ranks are fetched once for the life of the screen. They are initialised before the
    // constructor's body runs, so its callbacks and the first show can use them.
    const std::vector<const MilitaryRankRow*> ranks = militaryRanks();
    Tabs tabs;
};
const bool opened = cls::SceneMilitaryRank.opens<SceneMilitaryRank>();
}  // namespace
